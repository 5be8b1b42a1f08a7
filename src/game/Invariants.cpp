/*
 * Checks the state of the running game and gathers a line of text for each rule that doesn't hold.
 * `Check` looks at the records, the bags, the hero and the fighters of each room, while blows are
 * judged in `OnEvent` as their messages come in. Both report through `Expect`, which adds to
 * `_breaches`; `Check` hands that text over at its end, so a breach found between two looks waits
 * for the next one. Rules that may be broken for a moment go through `HasLasted` first, which
 * keeps its times in `_spans` from look to look.
 */
#include "game/Invariants.h"

#include "app/scenes/Scenes.h"
#include "core/EnumName.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"

namespace Msg = ObserverSystem::Msg;

std::string Invariants::Check() {
  ListenToBlows();
  CheckSums();
  CheckBags();
  CheckHero();
  if (const Map* map = Map::Instance())
    for (const auto& room : map->pRooms())
      for (const Character* fighter : room->pCharacters()) CheckFighter(*fighter, *room);
  // Leaves `_breaches` empty for the next look. `_told` stays as it is, so a breach that goes on
  // doesn't come up again.
  return std::exchange(_breaches, {});
}

// The finished line, details included, is what counts as one breach: -5 gold and then -6 gold give
// two lines, while -5 in a hundred looks gives one. The text is put together only when the rule is
// broken.
void Invariants::Expect(bool holds, std::string_view breach, const auto&... details) {
  if (holds) return;
  std::string line = engine::Format(breach, details...);
  if (_told.insert(line).second) _breaches += (_breaches.empty() ? "" : "\n") + line;
}

// Needs a call in every look, also with false, since that is what ends a span. With `seconds` at 1
// and looks at 10, 10.5, 11 and 11.1, only the last gives true, as 1.1 is the first span above 1.
bool Invariants::HasLasted(const std::string& subject, bool holds, float seconds) {
  const double now = engine::Engine::Current().clock.time;
  if (!holds) return _spans.erase(subject), false;
  constexpr double kOneLook = 1;
  // A span that is there already keeps its start; a new one starts now and so has lasted 0
  // seconds.
  Span& span = _spans.try_emplace(subject, now, now).first->second;
  // The exchange notes this look and yields the one before. After a gap of more than a second
  // nobody knows what held in between, so the span starts anew.
  if (now - std::exchange(span.last, now) > kOneLook) span.from = now;  // another monster of the same name and number
  return now - span.from > seconds;
}

// ---- Blows ----

// A change of the scene clears the event bus.
void Invariants::ListenToBlows() {
  // For that reason every look registers again. Messages sent after such a change and before the
  // next look are not judged.
  for (const EType type : {EType::OnPlayerSkill, EType::OnSkillHit, EType::OnCharacterKill})
    ObserverSystem::Handler::RegListner(this, type);
}

// The last branch takes whatever is neither of the first two types as a kill. A further type in
// `ListenToBlows` therefore needs a branch of its own here, or its message would be read as the
// wrong class.
void Invariants::OnEvent(const Msg::Base& msg) {
  if (msg._type == EType::OnPlayerSkill) {
    const SkillInfo& skill = *msg.As<Msg::OnPlayerSkill>()._skillInfo;
    // The weapon sets the pace of default attacks.
    Expect(skill.IsDefaultSkill() || skill._remainTime <= skill._coolTime,
           "skill {0} cools down for {1} of {2} seconds", skill._baseInfo->_key, skill._remainTime, skill._coolTime);
  } else if (msg._type == EType::OnSkillHit) {
    const auto& hit = msg.As<Msg::OnSkillHit>();
    // The target must still be alive when this message arrives, so a deadly blow has to be
    // announced before the death counts.
    Expect(!hit._target->IsDied_EnterPortal(), "a blow of skill {0} falls on the dead", hit._skillKey);
    Expect(hit._target->pTeam() != hit._caster->pTeam(), "a blow of skill {0} falls on a friend", hit._skillKey);
  } else {
    Expect(msg.As<Msg::OnCharacterKill>()._target->IsDied_EnterPortal(), "somebody counts as killed and lives");
  }
}

// ---- What the hero has ----

void Invariants::CheckSums() {
  const GlobalData& global = GlobalData::Instance();
  const DBGame_tb_player* hero = global._selected_player.get();
  const auto* account = global._database ? global._database->account.get() : nullptr;
  // Before a hero is selected and an account is there, no sums exist to look at.
  if (!hero || !hero->stat || !account) return;
  // All sums are widened to 64 bits, so that numbers of different sizes fit into one list. Zero is
  // allowed for each of them.
  const std::pair<const char*, int64_t> sums[] = {
      {"gold", hero->gold},
      {"red soul stones", hero->redsoulstone},
      {"bought soul stones", account->user_cash},
      {"given soul stones", account->user_cash_bonus},
      {"experience", hero->stat->exp},
      {"points for stats", hero->stat->remain_stat},
      {"points for perks", hero->stat->remain_skill_point},
      {"tickets of the boss rush", hero->tickets->bossrush_remains},
      {"tickets for entries", hero->stages_extra_enter_ticket->stage_limit_ticket},
      {"tickets for sweeps", hero->stages_mopping_ticket->stage_mopping_ticket}};
  for (const auto& [what, sum] : sums) Expect(sum >= 0, "there are {0} {1}", sum, what);
}

void Invariants::CheckBags() {
  const Inventory& bags = Inventory::Instance();
  // Bag and slot number together make a place: slot 3 may exist in bag 1 and in bag 2, but not
  // twice in bag 1.
  std::set<std::pair<int32_t, int32_t>> places;
  // Filled by both loops below, so a piece that lies in a bag and is worn as well is found too.
  // Pieces are told apart by their address, not by their key, since a hero may own two of the same
  // kind.
  std::set<const ItemInfo*> pieces;
  const auto check = [&](const Slot& slot) {
    const ItemInfo* item = slot._itemInfo.get();
    // Works in both directions: an item with a count of 0 is a breach, and so is a count of 3
    // without an item.
    Expect(item ? slot._item_count > 0 : slot._item_count == 0, "slot {0} holds {1} of item {2}", slot._id,
           slot._item_count, slot.ItemKey());
    // The largest stack is known only from the item's base row, so the remaining rules are left
    // out without one.
    if (!item || !item->_baseInfo) return;
    Expect(slot._item_count <= item->_baseInfo->_item_max, "{0} of item {1} lie on one stack", slot._item_count,
           slot.ItemKey());
    if (slot.Equip()) Expect(pieces.insert(item).second, "item {0} lies in two slots", slot.ItemKey());
  };
  for (const auto& slot : bags.pInvenSlots()) {
    check(*slot);
    Expect(places.emplace(slot->_bag_id, slot->_slot_id).second, "there are two slots {0} in bag {1}", slot->_slot_id,
           slot->_bag_id);
    // Exactly one is asked for, so a bag that is listed twice is told as well as one that is
    // missing.
    Expect(std::ranges::count(bags.pInvenBagIDs(), slot->_bag_id) == 1, "slot {0} is in no bag", slot->_id);
  }
  for (const auto& slot : bags.pEquipSlots()) {
    check(*slot);
    Expect(!slot->_itemInfo || slot->_itemInfo->Type() == slot->Type(), "item {0} is worn in the wrong place",
           slot->ItemKey());
  }
}

// ---- Fighters ----

// Nobody moves a hero or counts its points while it is dead or gone, while a stage is got ready or its end is told, and
// once a match of the league is decided.
static bool IsInPlay(const Player& hero) {
  const DungeonManager* run = DungeonManager::Instance();
  // The scene is asked first, so a result counts only while the league is being fought.
  const bool is_decided = Scene_Base::Is<Scene_PVPNormal>() &&
                          PVPSystemManager::Instance().GetPVPNormalResult() != PVPSystemManager::EPVPResult::None;
  // Without a dungeon manager there is no stage to wait for, and a living hero counts as in play.
  return !hero.IsDied_EnterPortal() && !is_decided && (!run || run->GetCurrentStateId() == EDungeonState::Game);
}

void Invariants::CheckHero() {
  const Player* hero = Player::Instance();
  const HeroStatus* status = hero ? hero->pHeroStatus() : nullptr;
  if (!status) return;
  const bool is_in_play = IsInPlay(*hero);
  // The upper limit is the calculated maximum, buffs included, so mana has to be cut down when
  // that maximum falls.
  Expect(!is_in_play || (status->_mp >= 0 && status->_mp <= status->pMpMax_Calculated()),
         "the hero has {0} of {1} mana", status->_mp, status->pMpMax_Calculated());
  // The state may trail behind the option for a moment after the player switches it off, which is
  // why it has to last more than a second before it is told.
  const bool acts_unasked =
      is_in_play && hero->GetCurrentStatePlayer() == EPlayerState::Auto && !GameOption::Instance()._isAutoBattle;
  Expect(!HasLasted("auto", acts_unasked, 1), "the hero fights by itself, and automatic battle is off");
  Expect(!hero->pAnimator() || hero->pAnimator()->material.grey == 0, "the hero is grey");
  Expect(!Scene_Base::Is<Scene_PVPNormal>() || DungeonInfo::Instance()._dungeonID == 0,
         "the league is fought in dungeon {0}", DungeonInfo::Instance()._dungeonID);
}

void Invariants::CheckFighter(const Character& fighter, const MapRoom& room) {
  constexpr float kPatience = 10, kSlack = 0.5f;
  // The key tells monsters of the same name apart, both in the lines and in the spans of
  // `HasLasted`.
  const std::string name = fighter.object().name + " " + std::to_string(fighter.pUniqueKey());
  const CharacterStatus& status = fighter.pStatus();
  Expect(status._hp >= 0 && status._hp <= status.pHpMax_Calculated(), "{0} has {1} of {2} hit points", name, status._hp,
         status.pHpMax_Calculated());
  const float x = fighter.GetPosV2().x;
  // Asks for "not inside" rather than "left or right of it", because comparisons with a position
  // that is not a number are false: such a fighter counts as outside. A room from 0 to 20 reaches
  // from -0.5 to 20.5 here.
  const bool is_outside = !(x > room.pLeft() - kSlack && x < room.pRight() + kSlack);
  const auto* monster = fighter.IsMonster() ? dynamic_cast<const Monster*>(&fighter) : nullptr;
  // One boss waits far off for the hero to come in, and leaps in then. So does a hero who hears its first lesson outside.
  const bool may_be = fighter.IsDied_EnterPortal() ||
                      (monster && monster->GetCurrentStateId() == EMonsterState::Waiting) ||
                      (&fighter == Player::Instance() && !IsInPlay(*Player::Instance()));
  Expect(!HasLasted(name, is_outside && !may_be, kPatience), "{0} is outside of its room", name);
  // The longer subject gives this rule its own span. With the bare name, the call above would
  // erase it in each look in which the fighter is inside.
  Expect(!HasLasted(name + " lies dead", monster && monster->IsDied(), 2 * kPatience), "{0} lies dead for ever", name);
  // A buff may be up to 10 seconds past its end before it is told, and one on a dead fighter is
  // excused.
  for (const auto& buff : fighter.pBuffs().pBuffs())
    Expect(buff->pRemainTime() > -kPatience || fighter.IsDied_EnterPortal(), "{0} keeps a buff that has ended: {1}",
           name, EnumName(buff->Type()));
}
