#pragma once
#include "enums/Resource.h"
#include "ui/framework/Widgets.h"
#include "ui/items/ItemButton.h"

// The moment of suspense: an item that is being worked on, a bar, and a sound every second.
class ProgressPopup : public Component {
 public:
  bool IsOpen() const { return object().IsActive(); }
  void Hide() { object().SetActive(false); }

  FIELDS(Component, _icon, _progress, _effect_Progress)

 protected:
  void Open(const Table_Item_Base::Values& baseInfo, sound beat);
  // Runs with each sound.
  virtual void OnBeat() {}
  // Sparks fly, and the item gives way.
  void Strike();

  Ref<Image> _progress;
  Ref<SceneObject> _effect_Progress;
  engine::Tween _run;  // of the bar

 private:
  Task<> CoPlayEffect(sound beat);

  Ref<Image> _icon;
};

// Tells what has come of the work, and stays until it is closed.
class ResultPopup : public Component {
 public:
  bool IsOpen() const { return object().IsActive(); }
  // Hides it, and runs the action that it was shown with.
  void OnBtnClose(bool isSound = true);

  FIELDS(Component, _icon, _effect_Success)

 protected:
  void Open(std::function<void()> onEnd);
  // Lets the icon spring up in a burst of light.
  void Celebrate(float seconds = 1);

  Ref<Image> _icon;
  Ref<SceneObject> _effect_Success;

 private:
  std::function<void()> _onEnd;
};

// A result that lists the values of a piece of equipment. Layouts have it as the widget <StatSheet>.
class StatSheetPopup : public ResultPopup {
 public:
  FIELDS(ResultPopup, _name, _upgradeLevel, _att_phy, _att_mag, _def_phy, _def_mag, _hp, _mp, _options, _option_legend)

 protected:
  // Opens it on what the slot holds, and gives that. For anything but equipment it gives none, and `onEnd` runs at once.
  std::shared_ptr<EquipInfo> OpenOn(const SlotPointer& slot, std::function<void()> onEnd);
  void ShowStats(const EquipInfo& equip) { ShowStats(equip, equip); }
  // Each value is followed by how far it is from what it was before.
  void ShowStats(const EquipInfo& equip, const EquipInfo& before);
  // Lists its options, its runes, and what it does as a legend.
  void ShowOptions(const EquipInfo& equip);
  // Fills the lines for options, as many as there are.
  void ShowLines(const std::vector<std::string>& lines);

  Ref<Text> _upgradeLevel;
  std::vector<Ref<Text>> _options;

 private:
  Ref<Text> _name, _att_phy, _att_mag, _def_phy, _def_mag, _hp, _mp, _option_legend;
};
