#pragma once

enum class EClass : int32_t;

// The numbers of a fighter that combat reads and buffs change. Rates and chances are fractions: 0.1 is 10 %. Whoever
// wants a value as it counts in a fight asks for the calculated one, which heroes work out in their own way.
class CharacterStatus {
 public:
  virtual ~CharacterStatus() = default;

  EClass _class{};
  int32_t _level = 1;
  int32_t _hp = 0;
  int32_t _hp_max = 0;

  float _move_speed = 0;  // units a second
  float _move_speed_rate = 0;
  float _move_anim_default = 0;      // the speed at which the walk plays as it was drawn
  float _skill_anim_speed_rate = 0;  // 1 plays skills as they were drawn

  // ---- Attack and defence, physical and magical ----
  int32_t _att_min_phy = 0, _att_max_phy = 0;
  float _att_rate_phy = 0;
  int32_t _att_min_mag = 0, _att_max_mag = 0;
  float _att_rate_mag = 0;
  int32_t _def_phy = 0;
  float _def_rate_phy = 0;
  int32_t _def_mag = 0;
  float _def_rate_mag = 0;
  float _pie_rate_phy = 0, _pie_rate_mag = 0;                // the share of a target's defence that is ignored
  float _pie_rate_reduce_phy = 0, _pie_rate_reduce_mag = 0;  // taken off an attacker's pierce

  // ---- Opposed rolls: a chance is weighed against its opposite ----
  float _cri_chance = 0, _cri_chance_rate = 0;
  float _cri_dod_chance = 0, _cri_dod_chance_rate = 0;  // against an attacker's critical chance
  float _cri_dmg_rate = 0;                              // extra damage of its critical hits
  float _cri_dmg_reduce_rate = 0;                       // taken off the extra damage of those it suffers
  float _accuracy = 0, _accuracy_rate = 0;              // against a target's dodge chance
  float _dod_chance = 0, _dod_chance_rate = 0;
  float _resistLukCri = 0;    // against an attacker's lucky critical hits
  float _resistLukDodge = 0;  // against its own lucky dodges

  // ---- Ailments ----
  float _debuff_resist = 0;
  float _inc_dot_dmg_rate = 0;     // extra damage over time that it deals
  float _reduce_dot_dmg_rate = 0;  // less damage over time that it takes
  float _resistant_dot = 0;        // extra chance to resist damage over time
  float _resistant_CC = 0;         // chance to resist crowd control
  float _reduce_CC = 0;            // shortens crowd control
  float _electricDmgRate = 0;      // extra damage taken while electrified
  float _blindMissChance = 0;

  // While it is weakened by a hero's determination: the seconds left, and the attack that it gets back then.
  bool _determination = false;
  float _determination_time = 0;
  int32_t _determination_phy_min = 0, _determination_phy_max = 0;
  int32_t _determination_mag_min = 0, _determination_mag_max = 0;

  // Counts how often it was rebuilt from its sources, which drops what buffs have added: they tell by this.
  uint32_t _rebuilds = 0;

  // ---- Hit points, always between 0 and the calculated maximum ----
  void MaxHp() { _hp = pHpMax_Calculated(); }
  virtual void Damage(int32_t damage);
  void AddHp(int32_t hp);
  void SetHp(int32_t hp);
  // 0 to 1.
  float pHpPercent() const;
  bool pIsHpMax() const { return _hp == pHpMax_Calculated(); }

  // Counts the weakening of determination down, and gives the attack back at its end.
  void TickDetermination(float seconds);
  virtual void OnDestroy() {}

  // ---- Values as they count in a fight ----
  virtual int32_t pHpMax_Calculated() const { return _hp_max; }
  virtual float pMoveSpeed_Calculated() const;
  virtual float pSkillAnimSpeed_Calculated() const;
  virtual int32_t pAttMinPhy_Calculated() const;
  virtual int32_t pAttMaxPhy_Calculated() const;
  virtual int32_t pAttMinMag_Calculated() const;
  virtual int32_t pAttMaxMag_Calculated() const;
  virtual int32_t pAttMin_Calculated() const { return pAttMinPhy_Calculated() + pAttMinMag_Calculated(); }
  virtual int32_t pAttMax_Calculated() const { return pAttMaxPhy_Calculated() + pAttMaxMag_Calculated(); }
  virtual int32_t pDefPhy_Calculated() const;
  virtual int32_t pDefMag_Calculated() const;
  virtual float pCriChance_Calculated() const { return _cri_chance * (1 + _cri_chance_rate); }
  virtual float pCriDodChance_Calculated() const { return _cri_dod_chance * (1 + _cri_dod_chance_rate); }
  virtual float pCriDmgRate_Calculated() const { return _cri_dmg_rate; }
  virtual float pCriDmgReduceRate_Calculated() const { return _cri_dmg_reduce_rate; }
  virtual float pAccuracy_Calculated() const { return _accuracy * (1 + _accuracy_rate); }
  virtual float pDodChance_Calculated() const { return _dod_chance * (1 + _dod_chance_rate); }

  // A hero's pierce includes a share of its strength or intelligence.
  virtual float pPieRatePhy() const { return _pie_rate_phy; }
  virtual void pPieRatePhy(float rate) { _pie_rate_phy = rate; }
  virtual float pPieRateMag() const { return _pie_rate_mag; }
  virtual void pPieRateMag(float rate) { _pie_rate_mag = rate; }
};

// Rounds towards minus infinity, as every amount that comes from a rate does.
int32_t FloorToInt(float value);
