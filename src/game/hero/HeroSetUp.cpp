/*
 * Turns a hero's gear, saved record, perks and passive skills into buffs, and a ready-made row
 * into status numbers. The functions keep no state of their own; they write to the hero that they
 * are given. Its buffs, managers and status must therefore exist before the calls that use them.
 */
#include "game/hero/HeroSetUp.h"

#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Hero.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"

namespace HeroSetUp {

// A piece without _baseInfo is dropped like an empty place, so the other functions can read the
// pieces without a check.
Equips WornItems(const EquipMap& equips) {
  Equips worn;
  for (const auto& [place, equip] : equips)
    if (equip && equip->_baseInfo) worn.push_back(equip);
  return worn;
}

// Reads the type through each pointer, so the list must hold no nulls, as WornItems ensures.
std::shared_ptr<EquipInfo> WeaponAmong(const Equips& worn) {
  const auto weapon = std::ranges::find(worn, EItemType::Weapon, &ItemInfo::Type);
  return weapon == worn.end() ? nullptr : *weapon;
}

void AddEquipBuffs(Hero& hero, const Equips& worn) {
  for (const ItemTool::EquipBuff& buff : ItemTool::GetEquipBuffs(worn))
    hero.pBuffs().Add({}, buff._buffType, buff._parameters, &hero);
}

void AddSavedBuffs(Hero& hero, const DBGame_tb_player& record) {
  for (const auto& [id, saved] : record.buffs) hero.pBuffs().Add(&hero, *saved);
}

void AddPerkBuffs(Hero& hero) {
  CharacterBuffs& buffs = hero.pBuffs();
  // A perk with 3 points adds its buff three times; a slot without a perk fails the loop's
  // condition at once. Nothing is removed beforehand.
  for (const auto& slot : hero._perkmanager->pSlots()) {
    for (int32_t point = 0; slot->_info && point < slot->_point; ++point)
      buffs.Add({}, slot->_info->_buf, slot->_info->_buf_p, &hero);
  }
  // These two depend on what the other perks have added.
  buffs.Reapply(EBufType::Perk_14_Temperance_1_0);
  buffs.Reapply(EBufType::Perk_14_Temperance_1_1);
}

void RefreshPassiveSkills(Hero& hero) {
  CharacterBuffs& buffs = hero.pBuffs();
  // Clears the old ones first, so that calling this again after a change of buttons does not pile
  // buffs up.
  buffs.Remove_HeroPassive();
  for (const auto& quick : hero._skillmanager->pQuicks()) {
    const auto* passive = quick->Skill() ? quick->Skill()->_passiveInfo : nullptr;
    if (!passive) continue;
    // A passive skill has up to two buffs; None marks an unused place.
    if (passive->_buf[0] != EBufType::None) buffs.Add({}, passive->_buf[0], passive->_buf0_p, &hero);
    if (passive->_buf[1] != EBufType::None) buffs.Add({}, passive->_buf[1], passive->_buf1_p, &hero);
  }
}

// The level is fixed at 1, whatever the row says; attributes, class and introduction come from the
// row.
static std::shared_ptr<DBStat> PointsOf(const Table_FriendlyPVP_Character::Values& row) {
  auto stat = std::make_shared<DBStat>();
  stat->_level = 1;
  stat->_str = row._str;
  stat->_int = row._int;
  stat->_dex = row._dex;
  stat->_con = row._con;
  stat->_wis = row._wis;
  stat->_luk = row._luk;
  stat->_class = row._class;
  stat->_introduction = TableManager::GetString(row._introduction);
  return stat;
}

void TakeReadyMade(Hero& hero, std::string name, const Table_FriendlyPVP_Character::Values& row) {
  constexpr int32_t kHeroRow = 1;
  HeroStatus& status = *hero.pHeroStatus();
  status.Init(std::move(name), kHeroRow, PointsOf(row));
  // Added after Init, on top of what it leaves there: a row with 500 hit points raises _add_hp by
  // 500.
  status._add_hp += row._hp;
  status._add_mp += row._mp;
  hero._customizingKeys = {1, 14, 18, 29, 37, 39, 57};
}

}  // namespace HeroSetUp
