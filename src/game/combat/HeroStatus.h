#pragma once
#include "game/combat/CharacterStatus.h"
#include "tables/Character.h"

class BaseOption;
class EquipInfo;
struct DBGame_tb_player;
struct DBStat;

// The numbers of a hero: six primary stats, mana, shields, and what equipment, upgrades and the collection add.
//
// They are rebuilt, never patched: Refresh starts from the hero's table row again, and its owner then lets every buff
// write its share anew.
class HeroStatus final : public CharacterStatus {
 public:
  using DBStat = ::DBStat;
  using Equips = std::vector<std::shared_ptr<EquipInfo>>;

  enum class EShieldType : int32_t { Shield, Perk_1406, Max };
  struct Shield {
    int32_t _value = 0;  // the damage that it can still take
    int32_t _max = 0;
  };
  // An extra chance to dodge, for a while.
  struct ReflexInfo {
    float _leftTime = 0;
    float _dodChance = 0;
  };

  // ---- Building the numbers ----

  // Sets the hero up for a scene, with full hit points and mana. Without a row for `characterKey` it only logs.
  void Init(std::string name, int32_t characterKey, std::shared_ptr<DBStat> dbStat, const Equips& equips = {});
  // Rebuilds all base values. Without a `player` there are no upgrades, and the collection counts as before.
  void Refresh(const Equips& equips, const DBGame_tb_player* player);
  void Refresh(std::shared_ptr<DBStat> dbStat, const Equips& equips, const DBGame_tb_player* player);
  // Takes over level and primary stats only: for the avatar of another player.
  void Refresh(std::shared_ptr<DBStat> dbStat);
  void ChangeExp(int32_t level, int64_t exp);
  void SetOption(const EquipInfo& equip, const BaseOption& option);

  // ---- Who it is ----
  std::string _name, _introduction, _private_message;
  int32_t _class = 0;  // as the stat record has it; hides the base's
  const Table_Character_Hero::Values* _tableInfo = nullptr;
  int64_t _exp = 0, _exp_max = 0;
  std::shared_ptr<DBStat> _dbStat;
  EClass pClass() const { return static_cast<EClass>(_class); }

  // ---- What Refresh rebuilds ----
  int32_t _str = 0, _int = 0, _dex = 0, _con = 0, _wis = 0, _luk = 0;
  float _str_rate = 0, _int_rate = 0, _dex_rate = 0, _con_rate = 0, _wis_rate = 0, _luk_rate = 0;
  float _str_rate_set = 0, _int_rate_set = 0, _dex_rate_set = 0, _con_rate_set = 0, _wid_rate_set = 0,
        _luk_rate_set = 0;                                                                     // a second factor
  int32_t _str_add = 0, _int_add = 0, _dex_add = 0, _con_add = 0, _wis_add = 0, _luk_add = 0;  // after the factors

  int32_t _add_hp = 0;
  float _hp_rate = 0;
  int32_t _mp_max = 0, _add_mp = 0;
  float _mp_rate = 0;
  int32_t _restore_hp = 0, _restore_mp = 0;

  float _default_skill_speed = 0;                      // extra speed of default attacks
  float _att_max_rate_phy = 0, _att_max_rate_mag = 0;  // raise only the high end of the attack
  mutable int32_t _att_default = 0;                    // as last worked out
  // Of skills other than default attacks.
  float _skill_dmg_rate_phy = 0, _skill_dmg_rate_mag = 0;
  float _skill_cri_chance_rate_phy = 0, _skill_cri_chance_rate_mag = 0;
  float _reduce_skill_time_rate = 0, _reduce_skill_mp_rate = 0;
  float _lukAddCriChance = 0, _lukAddDodChance = 0;

  int32_t _add_def_phy = 0, _add_def_mag = 0;
  float _defence_chance = 0;             // to block a physical hit
  float _withstand_chance = 0;           // to withstand a magical one
  float _withstand_reduce_dmg_rate = 0;  // the share that withstanding takes off
  float _reduce_dmg_rate = 0;            // the share that is taken off every hit

  float _hp_potion_rate = 0, _mp_potion_rate = 0, _food_rate = 0;
  float _heal_rate = 0, _heal_single_rate = 0, _heal_range_rate = 0;
  float _add_mp_in_heal = 0;
  float _item_getting_range_ratio = 0;
  float _actiontime_all_reduce_ratio = 0, _actiontime_elderbook_reduce_ratio = 0,
        _actiontime_geminbrick_reduce_ratio = 0, _actiontime_pyramidcoffin_reduce_ratio = 0,
        _actiontime_stuff_reduce_ratio = 0, _actiontime_treasurebox_reduce_ratio = 0;

  // ---- What the collection gives ----
  int32_t collectionHp = 0, collectionMp = 0, collectionAttack = 0, collectionDef_phy = 0, collectionDef_mag = 0;
  float collectionCrichance = 0, collectionCriDodChance = 0, collectionAccuracy = 0, collectionDodchance = 0;

  // ---- What Refresh keeps ----
  int32_t _mp = 0;
  std::array<Shield, 2> _shields{};  // by EShieldType
  bool _mana_zero = false;           // skills cost nothing
  float _cri_chance_fury = 0;
  std::vector<ReflexInfo> _reflexInfos;
  float _cc_resistant_tough = 0;
  float _reduce_dot_dmg_rate_calm = 0;
  // Two timed reductions of damage: whether it is on, its seconds left, its rate.
  bool _transcendence_reduceDmgRate = false;
  float _transcendence_reduceDmgRate_time = 0, _transcendence_reduceDmgRate_value = 0;
  bool _judgement_2_0_reduceDmgRate = false;
  float _judgement_2_0_reduceDmgRate_time = 0, _judgement_2_0_reduceDmgRate_value = 0;
  // Two auras that slow monsters within the range by the value.
  bool _is_justics_1_0 = false, _is_justics_1_1 = false;
  float _justics_1_0_range = 0, _justics_1_0_value = 0, _justics_1_1_range = 0, _justics_1_1_value = 0;

  // ---- Mana, always between 0 and the calculated maximum ----
  // Also tells OnChangePlayerMp.
  void AddMp(int32_t amount);
  void SetMp(int32_t value);
  void MaxMp() { _mp = pMpMax_Calculated(); }
  float pMpPercent() const;
  bool pIsMpMax() const { return _mp == pMpMax_Calculated(); }

  // ---- Shields. A value or a maximum below 1 empties the slot. ----
  void SetSheld(EShieldType type, int32_t value, int32_t max);
  void SetSheldMax(EShieldType type, int32_t max);
  int32_t pShieldTot() const { return _shields[0]._value + _shields[1]._value; }
  int32_t pShieldMax() const { return _shields[0]._max + _shields[1]._max; }
  // Takes it off the shields first.
  void Damage(int32_t damage) override;

  // ---- Values as they count in a fight ----
  int32_t pStrTot() const;
  int32_t pIntTot() const;
  int32_t pDexTot() const;
  int32_t pConTot() const;
  int32_t pWisTot() const;
  int32_t pLukTot() const;

  int32_t pHpMax_Calculated() const override;
  int32_t pMpMax_Calculated() const;
  int32_t pRestoreHp_Calculated() const;
  int32_t pRestoreMp_Calculated() const;
  float pMoveSpeed_Calculated() const override;
  // The attack that the bare primary stats give.
  int32_t pAttDefault() const;
  int32_t pAttMinPhy_Calculated() const override;
  int32_t pAttMaxPhy_Calculated() const override;
  int32_t pAttMinMag_Calculated() const override;
  int32_t pAttMaxMag_Calculated() const override;
  int32_t pAttMin_Calculated() const override;
  int32_t pAttMax_Calculated() const override;
  int32_t pDefPhy_Calculated() const override;
  int32_t pDefMag_Calculated() const override;
  float pPieRatePhy() const override;
  void pPieRatePhy(float rate) override;
  float pPieRateMag() const override;
  void pPieRateMag(float rate) override;
  float pCriChance_Calculated() const override;
  float pCriDodChance_Calculated() const override;
  float pCriDmgRate_Calculated() const override;
  float pAccuracy_Calculated() const override;
  float pDodChance_Calculated() const override;

  float pLukCriChance() const;
  float pLukDodChance() const;
  float pLukCriDmgRate_Min() const;
  float pLukCriDmgRate_Max() const;
  // Draws a rate between the two, anew at each call.
  float pLukCriDmgRate() const;

 private:
  // A coefficient of a row of Table_Status_Hero; 0 before Init, and when the row is missing.
  float Formula(ETotalStatus key, size_t parameter = 0) const { return _formulas[static_cast<size_t>(key)][parameter]; }
  void LoadFormulas();
  int32_t BareAttack() const;
  void CopyStatRecord();
  void ResetToTable();
  void ResetModifiers();
  void AddEquipment(const EquipInfo& equip);
  void SetCollection(const DBGame_tb_player& player);
  void AddUpgrades(const DBGame_tb_player& player);

  std::array<std::array<float, 5>, static_cast<size_t>(ETotalStatus::Tot_ItemRate) + 1> _formulas{};
};
