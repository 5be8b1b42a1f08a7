#pragma once
#include "game/items/ItemInfo.h"
#include "ui/framework/UIPanel_Base.h"

class Hero;
class UIItemSlot;
class UIPortrait;

// A window about one hero, the player's or another's: its name and class, its portrait, what it wears, and the skills on
// its buttons. Layouts have these parts as the widgets <HeroHeader>, <HeroOutfit> and <HeroSkills>.
class UIPanel_WithHero : public UIPanel_Base {
 public:
  void ListFields(engine::FieldList& fields) override;

 protected:
  // `equips` are only needed for another player's hero.
  void SetHero(Hero* hero, const EquipMap* equips, std::function<void()> onHide);
  bool IsOwnHero() const;
  void ShowHeader();
  void ShowEquipment();
  void ShowSkills();
  void HideSkills();
  void ShowPortrait();
  void RunOnHide();

  engine::Spawned<Hero> _hero;  // another player may leave while the window is open
  EquipMap _equipInfos;
  std::function<void()> _onHide;

  std::vector<Ref<UIItemSlot>> _equipSlots;
  std::vector<Ref<Image>> _skillIcons;
  std::vector<Ref<Text>> _skillLevels;
  Ref<UIPortrait> _uiPortrait;
  Ref<Text> _text_level_name, _text_class_name;
};
