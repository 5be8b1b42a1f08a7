/*
 * Decides whether an item is of use to the hero at this moment, and if so takes it from the bag
 * and lets it work. OnUseItem sorts by the type of the item, UseAs fetches the row from that
 * type's own table, and a function for the type does the rest. Potions, foods and tools look for a
 * reason to refuse before they call Spend, because Spend asks the server to remove the item and
 * tells the party. The result goes back to the caller, which shows the effect of use only on true.
 */
#include "app/sound/GameSoundManager.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Tools.h"
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/effects/PotionBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/MiniMap.h"
#include "game/party/Together.h"
#include "tables/Item.h"
#include "ui/hud/UIPanel_Log.h"

namespace {

// What the hero says when an item would be of no use, as keys of texts.
enum Refusal : int32_t {
  // This has to be 0, because the callers test a Refusal as a condition.
  kNoRefusal = 0,
  kHpIsFull = 161,
  kMpIsFull = 162,
  kSamePotionWorks = 163,
  kStrongerPotionWorks = 164,
  kBothAreFull = 165,
};

// All that use an item tell whether it was used.
bool Refuse(int32_t text_key) {
  // The result is always false, so that a caller can refuse and return in one statement.
  UIPanel_Log::Monologue(TableManager::GetString(text_key));
  return false;
}

// Takes one out of the bag. Its effect does not wait for the server.
void Spend(int32_t key, sound heard, float delay = 0) {
  // Nothing in here can be taken back, so callers must have finished their checks before they come
  // here.
  Inventory::Instance().RequestPacket_UseItem(key, 1);
  GameSoundManager::Instance().PlaySFX(heard, 1, 1, delay);
  Together::Tell(&RoomSender::Add_RP_UseItem, key);
}

Refusal RefusalOfPotion(const Player& hero, const Table_Item_Potion::Values& potion) {
  // The two potions that fill a bar are judged by that bar alone; the others are compared with a
  // potion of the same kind that is still working.
  if (potion._buf_id == EBufType::Bf_HP_Potion) return hero.pStatus().pIsHpMax() ? kHpIsFull : kNoRefusal;
  if (potion._buf_id == EBufType::Bf_MP_Potion) return hero.pHeroStatus()->pIsMpMax() ? kMpIsFull : kNoRefusal;
  const auto* working = hero.pBuffs().GetBuff<Buff_StatPotion>(potion._buf_id);
  if (!working) return kNoRefusal;
  const float strength = potion._params[1], present = static_cast<float>(working->pValue());
  // While a potion of strength 20 works, another of 20 is refused as the same and one of 10 as
  // weaker, but one of 30 is drunk.
  return strength == present ? kSamePotionWorks : strength < present ? kStrongerPotionWorks : kNoRefusal;
}

bool DrinkPotion(Player& hero, const Table_Item_Potion::Values& potion) {
  if (const Refusal refusal = RefusalOfPotion(hero, potion)) return Refuse(refusal);
  Spend(potion._key, potion._sound);
  hero.pBuffs().Add({}, potion._buf_id, potion._params, &hero);
  // For potions that fill a bar the party gets only the message from Spend; a lasting effect is
  // also announced as a buff with a key of its own.
  if (potion._buf_id == EBufType::Bf_HP_Potion || potion._buf_id == EBufType::Bf_MP_Potion) return true;
  Together::Tell(&RoomSender::Add_RP_Buff, EEntityType::Player, hero.pClientID(), hero.pRoomID(), EEntityType::Player,
                 hero.pClientID(), hero.pRoomID(), true, Buff::NewUniqueKey(), potion._buf_id, potion._params);
  return true;
}

// A food that does more than fill the bars is always eaten.
Refusal RefusalOfFood(const Player& hero, const Table_Item_Food::Values& food) {
  const auto count = [&food](EBufType type) { return std::ranges::count(food._buf_id, type); };
  const auto for_hp = count(EBufType::Bf_HP_Food), for_mp = count(EBufType::Bf_MP_Food);
  // If HP, MP and empty slots don't add up to all slots, some slot does something else. HP with an
  // empty slot gives 2 of 2 and goes on to the bars, while HP with another effect gives 1 of 2 and
  // is eaten at once.
  if (for_hp + for_mp + count(EBufType::None) < std::ssize(food._buf_id)) return kNoRefusal;
  // One bar with room in it is enough, so a food for both is refused only when both are full.
  if ((for_hp && !hero.pStatus().pIsHpMax()) || (for_mp && !hero.pHeroStatus()->pIsMpMax())) return kNoRefusal;
  return for_hp && for_mp ? kBothAreFull : for_hp ? kHpIsFull : for_mp ? kMpIsFull : kNoRefusal;
}

bool EatFood(Player& hero, const Table_Item_Food::Values& food) {
  if (const Refusal refusal = RefusalOfFood(hero, food)) return Refuse(refusal);
  Spend(food._key, food._sound, 0.3f);
  // Each slot has its own parameters, and an empty one is skipped, so a food may add two buffs,
  // one or none.
  if (food._buf_id[0] != EBufType::None) hero.pBuffs().Add({}, food._buf_id[0], food._params_1, &hero);
  if (food._buf_id[1] != EBufType::None) hero.pBuffs().Add({}, food._buf_id[1], food._params_2, &hero);
  return true;
}

bool PourOil(const Table_Item_Tool::Values& oil) {
  Lantern* lantern = Lantern::Instance();
  // The tool's first text is for a full lantern, the second for having none.
  if (!lantern || lantern->IsFull()) return Refuse(oil._logs[lantern ? 0 : 1]);
  Spend(oil._key, oil._sound);
  lantern->AddOil(true);
  return true;
}

// A fallen member of a party can still keep the light burning for the others.
bool PourOilForTheOthers() {
  Lantern* lantern = Lantern::Instance();
  const auto* oil = lantern ? RowOf<Table_Item_Tool>(ItemId::kLanternOil) : nullptr;
  // Here a failure stays silent: the fallen hero says nothing, unlike in PourOil.
  if (!oil || lantern->IsFull()) return false;
  lantern->AddOil(false);
  Spend(oil->_key, oil->_sound);
  return true;
}

bool TakeRemedy(Player& hero, const Table_Item_Tool::Values& remedy, EBufType ailment) {
  if (!hero.pBuffs().HasBuff(ailment)) return Refuse(remedy._logs[0]);
  // One remedy ends all buffs of its ailment, and the party is told of each by its key.
  const std::vector<std::string> cured = hero.pBuffs().Remove_WithType(ailment);
  Spend(remedy._key, remedy._sound);
  for (const std::string& key : cured) Together::TellBuffGone(hero, key);
  return true;
}

bool ReadMap(const Table_Item_Tool::Values& map) {
  // Uncover is check and effect in one, so it has to run before Spend; if it reports false, the
  // map stays in the bag.
  if (!MiniMap::Instance() || !MiniMap::Instance()->Uncover()) return Refuse(map._logs[0]);
  Spend(map._key, map._sound);
  return true;
}

bool UseTool(Player& hero, const Table_Item_Tool::Values& tool) {
  const ToolRule rule = RuleOfTool(tool._key);
  switch (rule.use) {
    case ToolUse::LanternOil: return PourOil(tool);
    case ToolUse::Map: return ReadMap(tool);
    case ToolUse::Remedy: return TakeRemedy(hero, tool, rule.cures);
    default: return false;
  }
}

// The cast uses the scroll up, once the hero gets to it.
bool ReadScroll(Player& hero, const Table_Item_Scroll::Values& scroll) {
  const auto skill = std::make_shared<SkillInfo>(scroll._skill_key);
  hero.SkillProcess(skill);
  // SkillProcess reports nothing, so success is read from the hero: the SkillInfo is new with each
  // call, and finding this very object there means that this cast was accepted.
  return hero._clickedSkillInfo == skill;
}

template <class Table>
bool UseAs(bool (*use)(Player&, const typename Table::Values&), Player& hero, int32_t key) {
  const auto* row = RowOf<Table>(key);
  // A key that has no row in the table of its type counts as not used.
  return row && use(hero, *row);
}

}  // namespace

bool DungeonState_Game::OnUseItem(int32_t itemKey) {
  Player& hero = Me();
  // This has to come before the next line, which turns a fallen hero away whatever the item is.
  if (hero.IsDied_EnterPortal() && Together::IsOn() && itemKey == ItemId::kLanternOil) return PourOilForTheOthers();
  if (hero.IsDied_EnterPortal() || hero.IsWaiting() || hero.pBuffs().HasControlCC()) return false;
  const auto* item = RowOf<Table_Item_Base>(itemKey);
  // An unknown key is treated as type None and falls through to the default.
  switch (item ? item->_item_type : EItemType::None) {
    case EItemType::Potion: return UseAs<Table_Item_Potion>(DrinkPotion, hero, itemKey);
    case EItemType::Food: return UseAs<Table_Item_Food>(EatFood, hero, itemKey);
    case EItemType::Tool: return UseAs<Table_Item_Tool>(UseTool, hero, itemKey);
    case EItemType::Scroll: return UseAs<Table_Item_Scroll>(ReadScroll, hero, itemKey);
    default: return false;
  }
}
