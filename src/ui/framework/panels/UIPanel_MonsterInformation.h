#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait.h"

class Monster;

// A line with a name and a number.
class UIPanel_MonsterInformation_Stat_Attribute final : public Component {
 public:
  void Set(const std::string& title, std::string value);
  FIELDS(Component, _title, _value)

 private:
  Ref<Text> _title, _value;
};

// Tells about the monster that the player has touched; the game waits meanwhile.
class UIPanel_MonsterInformation final : public UIPanel_Base {
 public:
  // Sets the monster to describe. Call it before each Show.
  void pMonster(Monster* monster);
  void Show() override;
  void Hide() override;
  void OnClick_Close();

  FIELDS(UIPanel_Base, _text_name, _text_desc, _portrait, _attributes_1, _attributes_2)

 private:
  void ShowAttack();
  void ShowDefence();

  Ref<Text> _text_name, _text_desc;
  Ref<UIPortrait_Monster> _portrait;
  std::vector<Ref<UIPanel_MonsterInformation_Stat_Attribute>> _attributes_1, _attributes_2;  // attack and defence
  engine::Spawned<Monster> _monster;
};
