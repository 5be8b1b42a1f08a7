#pragma once
#include "engine/skeleton/SkeletonRenderer.h"
#include "enums/Combat.h"
#include "enums/Resource.h"
#include "ui/framework/UIPanel_Base.h"

// What there is to know about a monster. Names and texts are keys of the string table, rates parts of 1.
struct MonsterInformation {
  struct Skill {
    int32_t _name = 0;
    float _att_tot = 0;  // times the base attack
    EAttType _att_type{};
  };
  int32_t _name = 0, _description = 0;
  prefab _res{};  // what it looks like
  std::vector<Skill> _skills;
  int32_t _att_min_phy = 0, _att_min_mag = 0;  // together the base attack
  float _accuracy = 0, _pie_rate_phy = 0, _pie_rate_mag = 0, _cri_chance = 0, _cri_dmg_rate = 0;
  int32_t _hp_max = 0, _def_phy = 0, _def_mag = 0;
  float _dod_chance = 0, _cri_dod_chance = 0, _cri_dmg_reduce_rate = 0, _move_speed = 0;
};

// A line with a name and a number.
class UIStatLine final : public Component {
 public:
  void Set(const std::string& title, std::string value);
  FIELDS(Component, _title, _value)

 private:
  Ref<Text> _title, _value;
};

// Tells about the monster that the player has touched; the game waits meanwhile.
class UIPanel_MonsterInformation final : public UIPanel_Base {
 public:
  // Before each Show.
  void pMonster(MonsterInformation monster) { _monster = std::move(monster); }
  void Show() override;
  void Hide() override;
  void OnClick_Close();

  FIELDS(UIPanel_Base, _text_name, _text_desc, _portrait, _attributes_1, _attributes_2)

 private:
  void ShowPortrait();
  void ShowAttack();
  void ShowDefence();

  Ref<Text> _text_name, _text_desc;
  Ref<engine::SkeletonRenderer> _portrait;                    // as large as fits its parent
  std::vector<Ref<UIStatLine>> _attributes_1, _attributes_2;  // attack and defence
  std::optional<MonsterInformation> _monster;
};
