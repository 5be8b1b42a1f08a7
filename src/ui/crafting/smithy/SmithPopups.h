#pragma once
#include "engine/skeleton/SkeletonRenderer.h"
#include "ui/crafting/bench/WorkPopups.h"
#include "ui/items/cells/UIItemSlot.h"

// ---- The smith at work ----

// Its bar slows down towards the end, and never gets there. It stays until it is hidden.
class SmithProgressPopup : public ProgressPopup {
 public:
  // `onEnd` runs once, when the bar has run.
  void Show(const Table_Item_Base::Values& baseInfo, sound beat, std::function<void()> onEnd);
  void DoProgress();

  FIELDS(ProgressPopup, aniObject)

 protected:
  // The seconds of the bar's first stretch; the others follow from it.
  virtual float Pace() const = 0;
  void OnBeat() override;
  void End();

 private:
  Ref<engine::SkeletonRenderer> aniObject;
  std::function<void()> _onEnd;
};

// For reinforcing and grading up. A tap skips the wait.
class UIPanel_EquipUpgrade_Popup_Progress final : public SmithProgressPopup {
 public:
  void OnClick_ProgressBackground();

 private:
  float Pace() const override { return 1; }
};

// For mending, which takes longer. A tap only lends a hand.
class UIPanel_EquipFix_Popup_Progress final : public SmithProgressPopup {
 public:
  void OnClick_ProgressBackground();

 private:
  float Pace() const override { return 2; }
};

// ---- What has come of reinforcing ----

// Shows the new level, and what has grown.
class UIPanel_EquipUpgrade_Popup_Success final : public StatSheetPopup {
 public:
  void Show(const SlotPointer& slot, std::function<void()> onEnd, const EquipInfo& prevItemInfo);

  Ref<SceneObject> btnClose;

  FIELDS(StatSheetPopup, btnClose, aniObject)

 private:
  static void ShowOption(Text& line, EEquipOption type, const EquipInfo& equip, const EquipInfo& before);

  Ref<engine::SkeletonRenderer> aniObject;
};

// Shows the piece as it was: whole, or breaking in two above what is left of it.
class UIPanel_EquipUpgrade_Popup_Failed final : public ResultPopup {
 public:
  // `is_protected`: a scroll has been used up to keep it whole.
  void Show(const EquipInfo& itemInfo, bool destoryItem, bool is_protected, std::function<void()> onEnd);

  FIELDS(ResultPopup, _icons, _destoryText, slotParent, _compensation, aniObject)

 private:
  // Lets the two halves of the icon drift apart by so much.
  void FailedIconSetting(float animXValue);

  std::vector<Ref<Image>> _icons;
  Ref<Text> _destoryText;
  Ref<SceneObject> slotParent;
  Ref<UIItemSlot> _compensation;
  Ref<engine::SkeletonRenderer> aniObject;
};

// ---- What has come of mending and unsealing ----

// Lists the piece that the slot holds.
class SmithSheet : public StatSheetPopup {
 public:
  void Show(const SlotPointer& slot, std::function<void()> onEnd);

 protected:
  SmithSheet(bool is_success, bool names_level) : _is_success(is_success), _names_level(names_level) {}

 private:
  bool _is_success;
  bool _names_level;  // tells how far the piece is reinforced
};

struct UIPanel_EquipFix_Popup_Success final : SmithSheet {
  UIPanel_EquipFix_Popup_Success() : SmithSheet(true, true) {}
};
struct UIPanel_EquipFix_Popup_Failed final : SmithSheet {
  UIPanel_EquipFix_Popup_Failed() : SmithSheet(false, true) {}
};
struct UIPanel_EquipUnseal_Popup_Success final : SmithSheet {
  UIPanel_EquipUnseal_Popup_Success() : SmithSheet(true, false) {}
};
struct UIPanel_EquipUnseal_Popup_Failed final : SmithSheet {
  UIPanel_EquipUnseal_Popup_Failed() : SmithSheet(false, false) {}
};
