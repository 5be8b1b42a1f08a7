// How a hero's numbers are built from its table row, its record, what it wears, its collection and its upgrades.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Guild.h"
#include "game/combat/HeroStatus.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"

namespace {

// Equipment options and the chances of the collection are stored in thousandths: 250 stands for
// 0.25.
constexpr float kThousandth = 0.001f;

// Where the value of an equipment option goes: whole points to one or two fields, or a rate to one.
struct OptionTarget {
  EEquipOption option;
  // A null member pointer means that the option has no such target; SetOption tests each of the
  // three by itself.
  int32_t HeroStatus::*points = nullptr;
  int32_t HeroStatus::*more_points = nullptr;
  float HeroStatus::*rate = nullptr;
};
// SetOption takes the first entry that matches, so a second one for the same option would have no
// effect. An option without an entry is ignored. Attack options name two fields because they raise
// the low and the high end alike.
constexpr OptionTarget kOptionTargets[] = {
    {.option = EEquipOption::Str, .points = &HeroStatus::_str},
    {.option = EEquipOption::Dex, .points = &HeroStatus::_dex},
    {.option = EEquipOption::Int, .points = &HeroStatus::_int},
    {.option = EEquipOption::Wis, .points = &HeroStatus::_wis},
    {.option = EEquipOption::Con, .points = &HeroStatus::_con},
    {.option = EEquipOption::Luk, .points = &HeroStatus::_luk},
    {.option = EEquipOption::StrRate, .rate = &HeroStatus::_str_rate},
    {.option = EEquipOption::DexRate, .rate = &HeroStatus::_dex_rate},
    {.option = EEquipOption::IntRate, .rate = &HeroStatus::_int_rate},
    {.option = EEquipOption::WisRate, .rate = &HeroStatus::_wis_rate},
    {.option = EEquipOption::ConRate, .rate = &HeroStatus::_con_rate},
    {.option = EEquipOption::LukRate, .rate = &HeroStatus::_luk_rate},
    {.option = EEquipOption::Phy_Att, .points = &HeroStatus::_att_min_phy, .more_points = &HeroStatus::_att_max_phy},
    {.option = EEquipOption::Mag_Att, .points = &HeroStatus::_att_min_mag, .more_points = &HeroStatus::_att_max_mag},
    {.option = EEquipOption::Phy_AttRate, .rate = &HeroStatus::_att_rate_phy},
    {.option = EEquipOption::Mag_AttRate, .rate = &HeroStatus::_att_rate_mag},
    {.option = EEquipOption::CriChance, .rate = &HeroStatus::_cri_chance},
    {.option = EEquipOption::CriDmgRate, .rate = &HeroStatus::_cri_dmg_rate},
    {.option = EEquipOption::Phy_PieRate, .rate = &HeroStatus::_pie_rate_phy},
    {.option = EEquipOption::Mag_PieRate, .rate = &HeroStatus::_pie_rate_mag},
    {.option = EEquipOption::Hp, .points = &HeroStatus::_hp_max},
    {.option = EEquipOption::HpRate, .rate = &HeroStatus::_hp_rate},
    {.option = EEquipOption::DodChance, .rate = &HeroStatus::_dod_chance},
    {.option = EEquipOption::Phy_Def, .points = &HeroStatus::_def_phy},
    {.option = EEquipOption::Mag_Def, .points = &HeroStatus::_def_mag},
    {.option = EEquipOption::Phy_DefRate, .rate = &HeroStatus::_def_rate_phy},
    {.option = EEquipOption::Mag_DefRate, .rate = &HeroStatus::_def_rate_mag},
    {.option = EEquipOption::ReduceDmgRate, .rate = &HeroStatus::_reduce_dmg_rate},
    {.option = EEquipOption::Mp, .points = &HeroStatus::_mp_max},
    {.option = EEquipOption::MpRate, .rate = &HeroStatus::_mp_rate},
    {.option = EEquipOption::MoveSpeedRate, .rate = &HeroStatus::_move_speed_rate},
    {.option = EEquipOption::ReduceSTimeRate, .rate = &HeroStatus::_reduce_skill_time_rate},
    {.option = EEquipOption::ReduceSMpRate, .rate = &HeroStatus::_reduce_skill_mp_rate},
    {.option = EEquipOption::Accuracy, .rate = &HeroStatus::_accuracy},
    {.option = EEquipOption::CriDodChance, .rate = &HeroStatus::_cri_dod_chance},
    {.option = EEquipOption::CriDmgReduceRate, .rate = &HeroStatus::_cri_dmg_reduce_rate},
};

// The column `_effect` of Table_Encyclopedia_Main.
enum class CollectionEffect : int32_t { Attack = 1, Accuracy, Dodge, Critical, CriticalDodge, DefPhy, DefMag, Hp, Mp };

// Adds one group's level to the totals that SetCollection has cleared. The same number counts as
// whole points or as a chance, depending on the effect: 15 gives 15 attack, but 0.015 accuracy.
void AddCollectionLevel(HeroStatus& status, const CollectionLevel& level) {
  const int32_t points = level._value;
  const float chance = static_cast<float>(points) * kThousandth;
  // A number outside the enum matches no case and adds nothing.
  switch (static_cast<CollectionEffect>(level._effect)) {
    case CollectionEffect::Attack: status.collectionAttack += points; break;
    case CollectionEffect::Accuracy: status.collectionAccuracy += chance; break;
    case CollectionEffect::Dodge: status.collectionDodchance += chance; break;
    case CollectionEffect::Critical: status.collectionCrichance += chance; break;
    case CollectionEffect::CriticalDodge: status.collectionCriDodChance += chance; break;
    case CollectionEffect::DefPhy: status.collectionDef_phy += points; break;
    case CollectionEffect::DefMag: status.collectionDef_mag += points; break;
    case CollectionEffect::Hp: status.collectionHp += points; break;
    case CollectionEffect::Mp: status.collectionMp = points; break;  // the last group alone counts
  }
}

// These bonuses add to the rates that equipment has already raised, and do not compound with them:
// 0.1 from equipment and 0.05 from the guild make a factor of 1.15. Calling this without
// ResetModifiers before it would stack the bonus again.
void AddGuildSkills(HeroStatus& status, const DBGame_tb_player& player) {
  // One defence skill serves both kinds of defence.
  const float defence = GuildSkillBonus(EGuildSkill::Defence, player);
  status._att_rate_phy += GuildSkillBonus(EGuildSkill::PhysicalAttack, player);
  status._att_rate_mag += GuildSkillBonus(EGuildSkill::MagicAttack, player);
  status._hp_rate += GuildSkillBonus(EGuildSkill::Hp, player);
  status._def_rate_phy += defence;
  status._def_rate_mag += defence;
}

}  // namespace

void HeroStatus::Init(std::string name, int32_t characterKey, std::shared_ptr<DBStat> dbStat, const Equips& equips) {
  _name = std::move(name);
  // Has to come before Refresh and the two Max calls, which all work with the coefficients.
  LoadFormulas();
  _tableInfo = Table_Character_Hero::GetItem(characterKey);
  // _tableInfo stays null here, so that a later full Refresh returns at once.
  if (!_tableInfo) {
    return EditorDebug::LogError("Table_Character_Hero table not found, key = " + std::to_string(characterKey));
  }
  // From here on _dbStat is not null; a missing record is replaced by a default one.
  _dbStat = dbStat ? std::move(dbStat) : std::make_shared<DBStat>();
  _introduction = _dbStat->_introduction;
  _class = _dbStat->_class;

  // Refresh leaves these timed and special effects alone, so they are cleared here, or they would
  // carry over from the hero's earlier use.
  _mana_zero = _transcendence_reduceDmgRate = _judgement_2_0_reduceDmgRate = false;
  _cri_chance_fury = _cc_resistant_tough = _reduce_dot_dmg_rate_calm = 0;
  _transcendence_reduceDmgRate_time = _transcendence_reduceDmgRate_value = 0;
  _judgement_2_0_reduceDmgRate_time = _judgement_2_0_reduceDmgRate_value = 0;
  _reflexInfos.clear();

  // Filling up comes last because both maximums depend on the rebuilt numbers. Without a player
  // they contain neither upgrades nor guild skills, so a later Refresh with one can raise the
  // maximum above the current value.
  Refresh(equips, nullptr);
  MaxHp();
  MaxMp();
}

void HeroStatus::Refresh(const Equips& equips, const DBGame_tb_player* player) {
  // Does nothing until Init has found the hero's row.
  if (!_tableInfo || !_dbStat) return;
  ++_rebuilds;
  // These three come first and assign, while the steps after them add. Skipping a reset would
  // count equipment and upgrades once more at every rebuild. The copy also sets _level, which the
  // worth of equipment depends on.
  CopyStatRecord();
  ResetToTable();
  ResetModifiers();
  // Taken before the equipment and without the collection. The next call of pAttDefault replaces
  // it with the value of that moment.
  _att_default = BareAttack();
  // Empty places in the list are allowed.
  for (const auto& equip : equips)
    if (equip) AddEquipment(*equip);
  // Returning before SetCollection is what keeps the collection's earlier numbers.
  if (!player) return;
  SetCollection(*player);
  AddUpgrades(*player);
  AddGuildSkills(*this, *player);
}

void HeroStatus::Refresh(std::shared_ptr<DBStat> dbStat, const Equips& equips, const DBGame_tb_player* player) {
  // Without a new record the old one is used again, and the rebuild still takes place.
  if (dbStat) _dbStat = std::move(dbStat);
  Refresh(equips, player);
}

// Leaves table values, equipment rates and modifiers as they are. The six primary stats are
// overwritten by the record, so points that SetOption had added to them are gone until the next
// full rebuild.
void HeroStatus::Refresh(std::shared_ptr<DBStat> dbStat) {
  if (!dbStat) return;
  _dbStat = std::move(dbStat);
  CopyStatRecord();
  // Runs after the copy, because the new stats change both maximums. Outside the village the
  // current hit points and mana are kept.
  if (IsInVillage()) {
    MaxHp();
    MaxMp();
  }
  // Only Init and this overload take over introduction and class; the full rebuilds leave both as
  // they were.
  _introduction = _dbStat->_introduction;
  _class = _dbStat->_class;
}

// Rebuilds nothing: the worth of equipment still follows the old level until the next full
// Refresh. _exp_max and the record stay as they are.
void HeroStatus::ChangeExp(int32_t level, int64_t exp) {
  _level = level;
  _exp = exp;
}

void HeroStatus::LoadFormulas() {
  // The key is checked as an unsigned number, so a negative one turns into a huge one and is
  // skipped like any other beyond the array. A key without a row keeps its coefficients, which are
  // 0 at first.
  for (const auto* row : Table_Status_Hero::_list)
    if (const auto place = static_cast<size_t>(row->_key); place < _formulas.size()) _formulas[place] = row->_parms;
}

// Needs a record, which the callers make sure of. It assigns, and so drops the points that
// equipment had added to the primary stats.
void HeroStatus::CopyStatRecord() {
  const DBStat& record = *_dbStat;
  ChangeExp(record._level, record._exp);
  _exp_max = record._expMax;
  _str = record._str;
  _int = record._int;
  _dex = record._dex;
  _con = record._con;
  _wis = record._wis;
  _luk = record._luk;
}

// Assigns every base value to which AddEquipment and SetOption add later, so it has to run before
// them. _tableInfo must not be null.
void HeroStatus::ResetToTable() {
  const Table_Character_Hero::Values& row = *_tableInfo;
  _move_speed = row._move_speed;
  _move_anim_default = row._move_anim;
  _hp_max = row._hp;
  _mp_max = row._mp;
  _restore_hp = row._restoreHp;
  _restore_mp = row._restoreMp;
  // Both ends of the attack start equal; equipment with different minimum and maximum values, or
  // _att_max_rate_phy, draws them apart.
  _att_min_phy = _att_max_phy = row._att_phy;
  _att_min_mag = _att_max_mag = row._att_mag;
  _def_phy = row._def_phy;
  _def_mag = row._def_mag;
  _cri_chance = row._criChance;
  _cri_dod_chance = row._criDodChance;
  _cri_dmg_rate = row._criDmgRate;
  _cri_dmg_reduce_rate = row._criDmgReduce;
  _accuracy = row._accuracy;
  _dod_chance = row._dodChance;
}

// A field that equipment, upgrades, guild skills or buffs add to needs its reset here or in
// ResetToTable; otherwise it grows with every rebuild.
void HeroStatus::ResetModifiers() {
  // These start at 1, unlike the rates below.
  _skill_anim_speed_rate = _resistLukCri = _resistLukDodge = 1;
  // Withstanding takes off half by default, though its chance starts at 0 below.
  _withstand_reduce_dmg_rate = 0.5f;

  // A rate of 0 means a factor of 1 in StatTotal, so the totals start out as the plain stats.
  _str_rate = _int_rate = _dex_rate = _con_rate = _wis_rate = _luk_rate = 0;
  _str_rate_set = _int_rate_set = _dex_rate_set = _con_rate_set = _wid_rate_set = _luk_rate_set = 0;
  _str_add = _int_add = _dex_add = _con_add = _wis_add = _luk_add = 0;
  _add_hp = _add_mp = _add_def_phy = _add_def_mag = 0;
  _move_speed_rate = _hp_rate = _mp_rate = _default_skill_speed = 0;

  // With all of these at 0, the attack comes from the base values and the primary stats alone.
  _att_rate_phy = _att_rate_mag = _att_max_rate_phy = _att_max_rate_mag = 0;
  _pie_rate_phy = _pie_rate_mag = _pie_rate_reduce_phy = _pie_rate_reduce_mag = 0;
  _skill_dmg_rate_phy = _skill_dmg_rate_mag = _skill_cri_chance_rate_phy = _skill_cri_chance_rate_mag = 0;
  _reduce_skill_time_rate = _reduce_skill_mp_rate = 0;
  _def_rate_phy = _def_rate_mag = _defence_chance = _withstand_chance = _reduce_dmg_rate = 0;
  _cri_chance_rate = _cri_dod_chance_rate = _accuracy_rate = _dod_chance_rate = 0;
  _lukAddCriChance = _lukAddDodChance = 0;
  _debuff_resist = _inc_dot_dmg_rate = _reduce_dot_dmg_rate = _resistant_dot = _resistant_CC = _reduce_CC = 0;

  _hp_potion_rate = _mp_potion_rate = _food_rate = 0;
  _heal_rate = _heal_single_rate = _heal_range_rate = _add_mp_in_heal = 0;
  _item_getting_range_ratio = 0;
  _actiontime_all_reduce_ratio = _actiontime_elderbook_reduce_ratio = _actiontime_geminbrick_reduce_ratio = 0;
  _actiontime_pyramidcoffin_reduce_ratio = _actiontime_stuff_reduce_ratio = _actiontime_treasurebox_reduce_ratio = 0;
}

void HeroStatus::AddEquipment(const EquipInfo& equip) {
  // Scales a value by the item and the hero's level, so _level must be up to date before this
  // runs.
  const auto worth = [&](int32_t value) { return ItemTool::GetValueAtCurLevel(equip, _level, value); };
  _att_min_phy += worth(equip._att_min_phy);
  _att_max_phy += worth(equip._att_max_phy);
  _att_min_mag += worth(equip._att_min_mag);
  _att_max_mag += worth(equip._att_max_mag);
  _def_phy += worth(equip._def_phy);
  _def_mag += worth(equip._def_mag);
  _hp_max += worth(equip._hp);
  _mp_max += worth(equip._mp);
  // The three lists are treated alike, and an option that occurs in several of them counts each
  // time.
  for (const BaseOption& option : equip._options) SetOption(equip, option);
  for (const BaseOption& option : equip._produce_options) SetOption(equip, option);
  for (const BaseOption& option : equip._rune_options) SetOption(equip, option);
}

void HeroStatus::SetOption(const EquipInfo& equip, const BaseOption& option) {
  const auto target = std::ranges::find(kOptionTargets, option._option, &OptionTarget::option);
  if (target == std::end(kOptionTargets)) return;
  // The level is applied to the stored number first, and only then is it turned from thousandths
  // into the real value.
  const float value = static_cast<float>(ItemTool::GetValueAtCurLevel(equip, _level, option._value)) * kThousandth;
  // Points are cut to whole numbers for each option by itself: two options of 1500 give 1 + 1 = 2
  // points, not 3. A rate keeps its fraction, so 125 adds 0.125.
  if (target->points) this->*target->points += FloorToInt(value);
  if (target->more_points) this->*target->more_points += FloorToInt(value);
  if (target->rate) this->*target->rate += value;
}

void HeroStatus::SetCollection(const DBGame_tb_player& player) {
  // Cleared here and not in ResetModifiers, because a rebuild without a player must leave these
  // numbers standing.
  collectionAttack = collectionDef_phy = collectionDef_mag = collectionHp = collectionMp = 0;
  collectionAccuracy = collectionDodchance = collectionCrichance = collectionCriDodChance = 0;
  // A group for which no level is found adds nothing.
  for (const auto& group : player.collection_stat)
    if (const CollectionLevel* level = FindCollectionLevel(group->item_type, group->level))
      AddCollectionLevel(*this, *level);
}

// Expects the modifiers to be reset and the equipment added. A player without an upgrade record
// gets nothing from here.
void HeroStatus::AddUpgrades(const DBGame_tb_player& player) {
  if (!player.upgrade) return;
  const DBGame_tb_player_upgrade& upgrade = *player.upgrade;
  _move_speed_rate += upgrade.MoveSpeedUp();
  // One upgrade raises both kinds of potion by the same rate.
  _hp_potion_rate += upgrade.PotionEffectUp();
  _mp_potion_rate += upgrade.PotionEffectUp();
  _food_rate += upgrade.FoodEffectUp();
  // This and the next rate add to what the equipment options ReduceSMpRate and ReduceSTimeRate
  // have given.
  _reduce_skill_mp_rate += upgrade.ManaDown();
  _reduce_skill_time_rate += upgrade.CoolDown();
  _default_skill_speed += upgrade.AttackDelayDown();
}
