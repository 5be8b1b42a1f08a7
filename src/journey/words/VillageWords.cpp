// Getting about in a village, and what the hero does and sees among other players.
#include "core/EnumName.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/UIChatMessage.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/realtime/QvClient.h"
#include "game/tutorial/TutorialManager.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/parts/UIFollowTarget.h"

namespace journey {

// Waits until the hero can be moved, then hands out whoever is the hero at that moment. WalkUpTo
// and TravelToVillage turn the reference into an engine::Ref, because they go on waiting while the
// hero may change or vanish.
static Player& HeroAtPlay(Journey& journey) {
  journey.Until("the hero to be free to walk", [] {
    // In a tutorial or a dungeon the region's state isn't asked; there an idle hero is the sign.
    if (TutorialManager::Instance() || DungeonManager::Instance())
      return Player::Instance() && Player::Instance()->IsIdle();
    return RegionManager::Instance() && RegionManager::Instance()->GetState() == ERegionState::Play;
  });
  return *Player::Instance();
}

// Compares enum names, so `kind` must be spelled like the enum value. The first match in the
// room's order wins; without one, the failure names the kinds that are there.
static float PlaceOfKind(const MapRoom& room, const std::string& kind) {
  std::string others;
  for (const MapObject* object : room.pMapObjects()) {
    if (EnumName(object->pType()) == kind) return object->GetPosV2().x;
    others += " " + EnumName(object->pType());
  }
  throw Failure("this room has only" + others);
}

static void WalkUpTo(Journey& journey, Arguments kind) {
  const engine::Ref<Player> hero = &HeroAtPlay(journey);
  const float goal = PlaceOfKind(*hero->FindRoom(), kind.Word());
  // The sign lets one test serve both ways: from 2 to 5 the distance is 3 * 1, from 5 to 2 it is
  // -3 * -1, so it starts at 3 either way. A hero who overshoots makes it negative, which ends the
  // walk too.
  const float direction = goal < hero->GetPosV2().x ? -1 : 1;
  const engine::Key key = direction < 0 ? engine::Key::Left : engine::Key::Right;
  constexpr double kLongestWalk = 30;
  // Raises the patience to at least 30 for the walk and keeps the former value: 10 becomes 30,
  // while 60 stays 60.
  const double patience = std::exchange(journey.patience, std::max(journey.patience, kLongestWalk));
  {
    // The block ends the life of `held` before the patience is put back and the pause begins.
    const HeldKey held(journey, key);
    journey.Until("the hero to get there", [&] { return (goal - hero->GetPosV2().x) * direction < 0.05f; });
  }
  journey.patience = patience;
  journey.Wait(0.3);
}

// Arriving isn't enough: the Up key is held only once Curtain() comes back empty.
static void WalkUpAndUse(Journey& journey, Arguments kind) {
  WalkUpTo(journey, kind);
  journey.Until("the button to be within reach", [] { return Curtain().empty(); });
  Hold(journey, engine::Key::Up);
}

// Uses whatever stands in the hero's room, but for doors. Each thing has to open something, or get a remark.
static void TouchAll(Journey& journey, Arguments) {
  // The kinds are gathered as names before anything is used, so no pointer into the room's list
  // has to outlast the panels and scenes that a use may open.
  std::vector<std::string> kinds;
  for (const MapObject* thing : HeroAtPlay(journey).FindRoom()->pMapObjects())
    if (thing->object().IsActive() && thing->pTableInfo()->_door_move_type == EDoorMoveType::None)
      kinds.push_back(EnumName(thing->pType()));
  const auto is_playing = [] { return RegionManager::Instance()->GetState() == ERegionState::Play; };
  // False as soon as one panel outside the set is open, the HUD is hidden or the region leaves
  // Play. TouchAll takes that as an answer.
  const auto is_in_the_open = [&] {
    const std::set<std::string> in_the_street{"Panel_HUD", "Panel_PlayerProperty", "Panel_SmartTutorial",
                                              "Panel_LetterBox"};
    return is_playing() && UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_HUD) &&
           std::ranges::all_of(OpenPanels(), [&](const auto& panel) { return in_the_street.contains(panel); });
  };
  // Only a bubble that follows the hero's own object counts, not one over somebody else.
  const auto has_thought = [&] {
    return std::ranges::any_of(journey.engine().FindAll<UIChatMessage>(), [](const UIChatMessage* bubble) {
      return bubble->GetComponent<UIFollowTarget>()->target == &Player::Instance()->object();
    });
  };
  for (const std::string& kind : kinds) {
    journey.Do("use " + kind);
    journey.Until("an answer from " + kind, [&] { return !is_in_the_open() || has_thought(); });
    // The menu of an NPC is left by its own word, before the general way back below.
    if (UIManager::Instance()->IsShowNpcMenu()) journey.Do("do leave");
    // This condition acts as well as tests. With a panel open during Play it goes back, waits and
    // returns false, so that it is asked again. In the open it waits for the hero's bubble to
    // vanish, or else the next thing would seem to have answered already.
    journey.Until("the hero to go on", [&] {
      if (!is_playing() || is_in_the_open()) return is_playing() && !has_thought();
      journey.Do("back");
      journey.Wait(1);
      return false;
    });
  }
}

// Puts the map object of that key where the hero stands, in place of what is there, and uses it.
static void PlaceAtHero(Journey& journey, Arguments key) {
  // Nothing here turns auto battle on again afterwards.
  GameOption::Instance()._isAutoBattle = false;
  journey.Wait(1);
  // Spawning takes a while, so the result is read only after Done() says so.
  const auto spawning = MapObjectManager::Instance()->Spawn(static_cast<int32_t>(key.Number()));
  journey.Until("it to appear", [&] { return spawning.Done(); });
  const engine::Ref<MapObject> thing = *spawning.Result();
  if (!thing) throw Failure("there is no such map object");
  // The hero's surroundings are cleared first, because the search below needs the collision lookup
  // to return `thing` itself, and another object there could be returned instead.
  const Player& hero = *Player::Instance();
  while (MapObject* other = hero.FindRoom()->GetCollisionMapObj_WithPlayer()) other->Despawn();
  // Tries the cells from 0 upwards and lets the game's own collision lookup decide. In a room of 4
  // cells it tries 0 to 3 and then fails.
  for (int32_t cell = 0; cell < hero.FindRoom()->pCellCount(); ++cell) {
    thing->SetMapRoomID_CellID(hero.pRoomID(), cell);
    if (hero.FindRoom()->GetCollisionMapObj_WithPlayer() == thing.get()) return Hold(journey, engine::Key::Up);
  }
  throw Failure("it finds no place there");
}

// An unknown name fails before anything is shown. Otherwise the same name goes on to the word
// "panel".
static void OpenPanelByName(Journey& journey, Arguments arguments) {
  const std::string name = arguments.Word();
  const auto panel = PanelNamed(name);
  if (!panel) throw Failure("there is no such panel");
  UIManager::Instance()->ShowPanel(*panel);
  journey.Do("panel " + name);
}

// Without an argument the generator is seeded with 1, so that a journey's draws repeat; with a
// number it gets a script of that one value.
static void FixLuck(Journey& journey, Arguments arguments) {
  engine::Random& random = journey.engine().random;
  arguments.IsEmpty() ? random.Seed(1) : random.Script({arguments.Number()});
}

// Each check fetches the hero anew through HeroAtPlay, which itself waits until he is free to
// walk. Being in the room during a change of scene is therefore not enough.
static void WaitForRoom(Journey& journey, Arguments arguments) {
  const auto room = static_cast<int32_t>(arguments.Number());
  journey.Until("the hero to be in that room", [&] { return HeroAtPlay(journey).pRoomID() == room; });
}

static void TravelToVillage(Journey& journey, Arguments arguments) {
  const auto region = static_cast<int32_t>(arguments.Number());
  // Taken before the broadcast, while the old hero is still the current one. The word ends when
  // this reference turns empty, so the next word can't mistake him for the hero of the new
  // village.
  const engine::Ref<Player> leaving = &HeroAtPlay(journey);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangeRegion(region, 0));
  journey.Until("the hero to leave", [&] { return !leaving; });
}

// Asks for the item to be put on and lets one frame pass, without checking that it is worn.
static void WearFromBags(Journey& journey, Arguments key) {
  const auto slot = Inventory::Instance().GetInvenSlotByItemId(static_cast<int32_t>(key.Number()));
  if (!slot) throw Failure("the bags hold no such item");
  Inventory::Instance().RequestPacket_Equip(slot);
  journey.Frame();
}

static void SayToVillage(Journey& journey, Arguments line) {
  // Called for its waiting alone; the hero himself isn't needed.
  HeroAtPlay(journey);
  if (!QvClient::Instance()->PlayerEvent_Chat_ForRegion(line.Rest())) throw Failure("nobody can hear it");
}

// The number has to match exactly: with 3 wanted, a fourth player keeps it waiting, and 0 waits
// for an empty list.
static void WaitForAvatars(Journey& journey, Arguments arguments) {
  const auto count = static_cast<size_t>(arguments.Number());
  journey.Until("so many other players", [&] {
    return SCNetPlayerManager::Instance() && SCNetPlayerManager::Instance()->pEntities().size() == count;
  });
}

// Takes the name first, then the item's key. The avatar is looked up at each check, so one who
// hasn't appeared yet is simply waited for.
static void WaitUntilAvatarWears(Journey& journey, Arguments arguments) {
  const std::string name = arguments.Word();
  const auto key = static_cast<int32_t>(arguments.Number());
  journey.Until(name + " to wear it", [&] {
    const SCNetPlayer* avatar = SCNetPlayerManager::Instance()->GetPlayer(name);
    return avatar && std::ranges::count(avatar->GetEquipsForDouble(), key, &ItemInfo::Key) > 0;
  });
}

// These names are also what Do() understands: the "use " that TouchAll puts before a kind leads to
// WalkUpAndUse.
AT_START {
  AddWord("walk", WalkUpTo);
  AddWord("use", WalkUpAndUse);
  AddWord("touch-all", TouchAll);
  AddShortcut("meet", PlaceAtHero);
  AddShortcut("open", OpenPanelByName);
  AddWord("luck", FixLuck);
  AddWord("room", WaitForRoom);
  AddShortcut("travel", TravelToVillage);
  AddWord("wear", WearFromBags);
  AddWord("say", SayToVillage);
  AddWord("others", WaitForAvatars);
  AddWord("wears", WaitUntilAvatarWears);
}

}  // namespace journey
