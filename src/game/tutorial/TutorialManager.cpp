/*
 * Runs the tutorial dungeon: builds it, drives its managers each frame and decides what each of
 * the player's orders may do. CoSetUp makes map, hero, monster and panels in that order, then
 * starts the scenes as routines side by side. Orders arrive in OnEvent, which drops them until
 * both _me and _uiTutorial are set. A press of the action button goes on to Interaction, where a
 * door may refuse it, a waiting _onAction may take it, or the hero acts as usual. Items are used
 * here on the local Inventory, and Exit sets its slots up again.
 */
#include "game/tutorial/TutorialManager.h"

#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "core/GPGSAchievement.h"
#include "core/GameOption.h"
#include "core/UtilsScene.h"
#include "data/GlobalData.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Tools.h"
#include "data/lookups/Tutorial.h"
#include "engine/storage/Preferences.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/HitManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/modes/Modes.h"
#include "game/monsters/MonsterManager.h"
#include "tables/Item.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

using namespace engine;
using ObserverSystem::Handler;
using Utils::CreateGameObjWithComponent;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(TutorialManager);

namespace {

constexpr sound MO_Repeat_DevilStatue_EnteredPlayer{252000}, MO_Repeat_DevilStatue_Release{252001};

// The scenes that keep the hero from a door.
constexpr int32_t kNoWayBack = -1, kLeftOnTheFloor = -2, kLeftToOpen = -3;

// Doors of other types skip MeetDoor, so none of its refusals apply to them.
bool IsPlainDoor(const MapObject& thing) {
  using enum EMapObjectType;
  return std::ranges::count(std::array{Door_Up, Door_Down, Door_Inside, Door_Outside}, thing.pType()) > 0;
}

bool IsClosedContainer(const MapObject* thing) {
  using Type = EMapObjectType;
  constexpr std::array kContainers{Type::TreasureBox, Type::BookShelf, Type::Shelf,
                                   Type::Stuff,       Type::Sack,      Type::Books};
  // The cast is unchecked and relies on the type test before it. A type added to the list must
  // belong to a LootProp.
  return std::ranges::count(kContainers, thing->pType()) > 0 && !static_cast<const LootProp*>(thing)->pIsOpen();
}

}  // namespace

std::vector<std::string> TutorialManager::GetTalks(int32_t scene) { return TutorialTalk(scene); }

// ---- Coming and going ----

Task<> TutorialManager::CoSetUp() {
  using enum EType;
  Analytics::LogEvent("tutorial_begin");
  Analytics::LogEvent("tuto_start");
  Modes::ListenToSteering(this);
  // Events can arrive from here on, long before the hero exists; OnEvent ignores them until the
  // setup has come far enough.
  for (const EType type : {OnBtnAction, EType::OnUseItem, OnUseSkill, OnUsedItem, EType::OnChangeEndedPlayerMapRoom})
    Handler::RegListner(this, type);
  GameSoundManager::Instance().StopAllMusic(1);
  _container = &Modes::MakeMapAndManagers(object());
  _itemCoolTimeManager = ItemCoolTimeManager::Instance();
  co_await MakeMap();
  // The last room loses its first door before the hero enters. A missing room or one without doors
  // is passed over.
  if (const MapRoom* road = Map::Instance()->GetRoom(kLastRoom); road && !road->pDoors().empty())
    road->pDoors().front()->Despawn();
  RedistributeItems();
  co_await MakeHero();
  co_await MakeMonster();
  _container->AddComponent<HitManager>();
  // Needs _me, which MakeHero has set by now.
  Modes::ShowRoomOf(*_me);
  co_await ShowPanels();

  // The scenes start last, when hero, monster and panels have had their turn, and none waits for
  // another to end.
  StartRoutine(CoUpdate_Scene_Floor01_100());
  StartRoutine(CoUpdate_Scene_800_GetItem_Weapon());
  StartRoutine(CoUpdate_Scene_900_GetItem_Map());
  StartRoutine(CoUpdate_Scene_1000_GetItem_Shovel());
  StartRoutine(CoUpdate_Scene_1200_GetItem_SkillBook());
  StartRoutine(CoUpdate_Scene_1300_GetItem_Potion());
  UIManager::Instance()->FadeIn(1, false);
}

Task<> TutorialManager::MakeHero() {
  const Ref<Player> hero = &CreateGameObjWithComponent<Player>("Player", _container.get());
  hero->Init(GlobalData::Instance()._selected_player, EEntityType::Player);
  hero->pUIHelper();
  hero->SetMapRoom(0);
  co_await hero->Entered();
  // The place depends on the room, so SetMapRoom has to come first.
  hero->SetPos(Map::Instance()->GetPos(hero->pRoomID(), 1));
  hero->SetDirection(1);
  // Set last on purpose: OnFrame and OnEvent test _me, and so leave the hero alone until it has
  // entered and stands in its place.
  _me = hero;
}

Task<> TutorialManager::MakeMonster() {
  constexpr int32_t kPudding = 10001, kHitPoints = 20;
  const float x = Map::Instance()->GetPos(kMonsterRoom, 3).x;
  _monster = co_await MonsterManager::Instance()->SpawnMonster(kPudding, "", 1, kMonsterRoom, x, -1, true, "", false);
  // A failed spawn ends only this step; the setup goes on without the monster.
  if (!_monster) co_return;
  _monster->pStatus()._hp_max = kHitPoints;
  _monster->pStatus().MaxHp();
  _monster->ChangeStateWaiting(true);
}

Task<> TutorialManager::ShowPanels() {
  _panel_hud = co_await UIManager::Instance()->GetPanel<UIPanel_HUD>(EUIPanelType::Panel_HUD);
  _panel_hud->Show();
  _panel_hud->HideButtonInTutorial();
  GameOption::Instance()._isAutoBattle = true;
  // From this assignment on OnEvent lets orders through, as the hero is already there.
  _uiTutorial = co_await UIManager::Instance()->GetPanel<UIPanel_Tutorial>(EUIPanelType::Panel_Tutorial);
  _uiTutorial->Show();
}

void TutorialManager::Exit() {
  // Consume has been taking items out of this same Inventory, so both kinds of slots are set up
  // anew before the world scene loads.
  Inventory::Instance().Init_EquipSlots_WithDB();
  Inventory::Instance().Init_InvenSlots_WithDB();
  Analytics::LogEvent("tutorial_complete");
  GPGSAchievement::TutorialComplete();
  engine().Get<Preferences>().SetInt("TutorialComplete", 1);
  SceneController::LoadScene("WorldRegion");
}

void TutorialManager::OnDestroyed() {
  // OnFrame sets the other step every frame, so it has to be put back when the tutorial goes.
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
  Handler::RemoveListner(this);
  Singleton::OnDestroyed();
}

// ---- Frames ----

void TutorialManager::OnFrame() {
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
  // Frames already run while CoSetUp is still waiting, so each manager and the hero may be missing
  // and is tested.
  if (MapObjectManager* things = MapObjectManager::Instance()) things->CountDownSounds(engine().clock.frame_time);
  if (_me) {
    _me->Tick();
    _me->Tick_Slow();
    _me->Tick_VerySlow();
  }
  if (DropItemManager* drops = DropItemManager::Instance()) drops->Tick();
}

void TutorialManager::OnLateFrame() {
  // Hits are settled in the late frame, after OnFrame has ticked the hero.
  if (HitManager* hits = HitManager::Instance()) hits->LateTick();
  if (_itemCoolTimeManager) _itemCoolTimeManager->Tick(1);
}

// ---- The player's orders ----

void TutorialManager::OnEvent(const Msg::Base& msg) {
  if (!_me || !_uiTutorial) return;
  // What keeps fingers off the HUD does not reach the keys.
  const bool is_press =
      msg._type == EType::OnBtnLeft_Down || msg._type == EType::OnBtnRight_Down || msg._type == EType::OnBtnAction;
  // Only presses are held back, during a blocking panel or the dark passage. Releases still reach
  // Steer, so a button that was held can be let go. Steer returns true for what it has dealt with,
  // and the switch sees the rest.
  if ((is_press && (_uiTutorial->IsBlocking() || _is_passing)) || Modes::Steer(*_me, msg)) return;
  switch (msg._type) {
    case EType::OnBtnAction: return Interaction();
    case EType::OnUseItem: return OnUseItem(msg.As<Msg::OnUseItem>()._itemKey);
    case EType::OnUseSkill: return _me->DoSkill(msg.As<Msg::OnUseSkill>()._quick);
    case EType::OnUsedItem: return _me->ShowUseItemEffect(msg.As<Msg::OnUsedItem>()._itemKey, false);
    case EType::OnChangeEndedPlayerMapRoom:
      // The room is read when the change has ended, so it is the one the hero has arrived in.
      if (_me->pRoomID() == kMonsterRoom) OnChangeEndedPlayerMapRoom(kMonsterRoom);
      if (_me->pRoomID() == kLastRoom) StopScrollers(*_me->FindRoom(), false);
      return;
    default: return;
  }
}

MapObject* TutorialManager::Touched() const {
  const MapRoom* room = _me->FindRoom();
  return room ? room->GetCollisionMapObj_WithPlayer() : nullptr;
}

// Goes from the special to the plain. With no room, or with nothing touched and no monsters about,
// the press is ignored. A plain open door asks MeetDoor first, then a waiting scene gets its turn,
// and last the hero uses the open door or strikes.
void TutorialManager::Interaction() {
  const MapRoom* room = _me->FindRoom();
  if (!room || (!Touched() && room->pMonsters().empty())) return;
  const auto* door = dynamic_cast<const Door*>(Touched());
  // A locked or stopped door does not count, so while a fight keeps the doors shut a press beside
  // one is still a strike.
  const bool is_at_open_door = door && !door->pIsLock() && !door->pIsStop();
  if (is_at_open_door && IsPlainDoor(*door) && MeetDoor(*room, *door)) return;
  // Emptied before it runs, so an action may set the next one without having it wiped out
  // afterwards.
  if (_onAction) return std::exchange(_onAction, nullptr)();
  is_at_open_door ? _me->DoInteraction() : _me->DOSkillDefault();
}

// Returns true when the press is used up, by a talk or by the dark passage; false lets Interaction
// carry on. The order of the tests decides which reason the player hears first: the way back, then
// closed containers, then things on the floor.
bool TutorialManager::MeetDoor(const MapRoom& room, const Door& door) {
  // Rooms are numbered along the way. From room 2 a door to room 1, or to 2 itself, is refused,
  // and one to room 3 goes on to the next tests.
  if (door.pLinkedRoomID() <= room.pID()) {
    Talk(kNoWayBack);
  } else if (std::ranges::any_of(room.pMapObjects(), IsClosedContainer)) {
    // The action set below is run by the next press that MeetDoor does not take, such as one
    // beside the container.
    Talk(kLeftToOpen);
    // Only scenes let the hero open things, and none may be waiting for this one.
    if (!_onAction) _onAction = [this] { _me->DoInteraction(); };
  } else if (!DropItemManager::Instance()->pEntities().empty()) {
    Talk(kLeftOnTheFloor);
  } else if (room.pID() == kMonsterRoom && door.pType() == EMapObjectType::Door_Inside) {
    // Played now because CoPassInTheDark has muted the effects by the time the hero goes through.
    GameSoundManager::Instance().PlaySFXWithTableNoTask(door.pTableInfo()->_sound);
    StartRoutine(CoPassInTheDark());
  } else {
    return false;
  }
  return true;
}

// Fades for 2 seconds, sends the hero through the door unheard and stays mute for another half
// second. The muting is tied to the life of a local object, so leaving the routine at any point
// ends it.
Task<> TutorialManager::CoPassInTheDark() {
  // The player's own setting comes back, also when the scene ends first.
  struct Silence {
    // Read before the constructor's body mutes; read any later it would be true for every player.
    const bool was_muted = GameOption::Instance()._mute_sfx;
    Ref<GameSoundManager> sounds = &GameSoundManager::Instance();
    Silence() { Mute(true); }
    ~Silence() { Mute(was_muted); }
    void Mute(bool mute) const {
      if (sounds) sounds->MuteSfx(GameOption::Instance()._mute_sfx = mute);
    }
  };
  _is_passing = true;
  // The flag above stops new presses only, so a walk already under way is ended here.
  _me->ChangeMoveType(EMoveType::None);
  _uiTutorial->StartFadeOut(2);
  co_await Seconds(2);
  // Made after the fade, so that effects can still be heard while the screen goes dark.
  const Silence silence;
  _me->DoInteraction();
  co_await Seconds(0.5f);
}

void TutorialManager::OnChangeEndedPlayerMapRoom(int32_t roomID) {
  MapRoom* room = Map::Instance()->GetRoom(roomID);
  // A room without monsters keeps its doors open, since there would be no fight to release them.
  if (!room || room->pMonsters().empty()) return;
  GameSoundManager::Instance().PlaySFXWithTableNoTask(MO_Repeat_DevilStatue_EnteredPlayer);
  // A stopped door no longer counts as open in Interaction, which keeps the hero in the room.
  for (Door* door : room->pDoors()) door->Stop(true);
  // Coming in again replaces the watcher, so the release happens and sounds once.
  StopRoutine("CoCheckRelease");
  StartRoutine(CoCheckRelease(room), "CoCheckRelease");
}

Task<> TutorialManager::CoCheckRelease(Ref<MapRoom> room) {
  // An empty list passes as well, so monsters that have been removed do not keep the doors shut.
  co_await Until([&] { return std::ranges::all_of(room->pMonsters(), &Monster::IsDied_EnterPortal); });
  GameSoundManager::Instance().PlaySFXWithTableNoTask(MO_Repeat_DevilStatue_Release);
  for (Door* door : room->pDoors()) door->Stop(false);
}

// ---- Items ----

void TutorialManager::OnUseItem(int32_t itemKey) {
  // Beyond this only potions and lantern oil have an effect; any other item is ignored and not
  // used up.
  if (_me->IsDied_EnterPortal()) return;
  const auto* item = Table_Item_Base::GetItem(itemKey);
  if (item && item->_item_type == EItemType::Potion) return DrinkPotion(itemKey);
  if (itemKey == ItemId::kLanternOil) PourOil();
}

void TutorialManager::DrinkPotion(int32_t itemKey) {
  const auto* potion = RowOf<Table_Item_Potion>(itemKey);
  if (!potion) return;
  // Both refusals return before the sound, the buff and Consume, so a potion that would do nothing
  // is kept. Potions with other buffs have no such test.
  if (potion->_buf_id == EBufType::Bf_HP_Potion && _me->pStatus().pIsHpMax())
    return UIPanel_Log::Monologue(TableManager::GetString(256011 /* I'm not hurt */));
  if (potion->_buf_id == EBufType::Bf_MP_Potion && _me->pHeroStatus()->pIsMpMax())
    return UIPanel_Log::Monologue(TableManager::GetString(256012 /* My mana is full */));
  GameSoundManager::Instance().PlaySFX(potion->_sound);
  _me->pBuffs().Add({}, potion->_buf_id, potion->_params, _me.get());
  Consume(itemKey);
}

void TutorialManager::PourOil() {
  const auto* oil = RowOf<Table_Item_Tool>(ItemId::kLanternOil);
  Lantern* lantern = Lantern::Instance();
  // A full lantern returns without a word, and the oil stays in the bags.
  if (!oil || !lantern || lantern->IsFull()) return;
  lantern->AddOil(true);
  GameSoundManager::Instance().PlaySFX(oil->_sound);
  Consume(ItemId::kLanternOil);
}

// Called by DrinkPotion and PourOil after the effect has been applied. The count drops before the
// broadcasts, so listeners already see the new one. OnUsedItem also comes back to this class,
// where OnEvent shows the effect on the hero.
void TutorialManager::Consume(int32_t itemKey) {
  Inventory::Instance().ReduceInvenItem(itemKey, 1);
  Handler::Broadcast(Msg::OnChangedInven());
  Handler::Broadcast(Msg::OnUsedItem(itemKey));
  _usedItemKey = itemKey;
}
