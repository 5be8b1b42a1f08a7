#pragma once
#include "tables/Item.h"
#include "ui/hero/portraits/UIPortrait.h"

// A skin has two keys: that of its item, which the hero owns and the server stores, and that of the look that the item
// gives. No row stands for the plain look of the hero's class.
using SkinRow = Table_Item_Skin::Values;

// The row of Table_Character_Skin that dresses the hero in it.
int32_t LookOfSkin(const SkinRow* skin);
bool IsSkinWorn(const SkinRow* skin);
bool IsSkinOwned(const SkinRow& skin);
// Asks the server; if it agrees, dresses the hero and tells everybody. `dressed` comes last.
void WearSkin(const SkinRow* skin, std::function<void()> dressed = {});

// The widgets that describe one skin, in the list and in the popup: its picture or the hero in it, its words and its
// bonuses. Layouts have them as the widget <SkinSheet>.
class SkinDisplay {
 public:
  enum class EViewType : int32_t { _1, _2 };  // the picture; the hero

  void BtnViewType_1() { ChooseView(EViewType::_1); }
  void BtnViewType_2() { ChooseView(EViewType::_2); }
  void OnBtnZoom();

 protected:
  ~SkinDisplay() = default;
  void ListDisplayFields(engine::FieldList& fields);
  // False, with nothing to see and a line in the log, when the skin lacks a row.
  bool ShowSkin(const SkinRow& skin, EViewType view);
  void ShowPlainLook();
  virtual void OnViewChosen(EViewType /*view*/) {}

  Ref<SceneObject> _container, _equipIcon, _zoomView;
  Ref<UIPortrait> _uiPortrait;

 private:
  void ChooseView(EViewType view);
  void ShowView(EViewType view, bool has_picture);
  void ShowBonuses(const SkinRow& skin, const Table_Character_Skin::Values& look);

  Ref<Text> _name, _desc, _bonusGold, _bonusSoulStone, _bonusEtc;
  Ref<Image> _illustration, _zoomView_Illustration;
  Ref<SceneObject> _bonus, _btnZoom, _btnViewType_1, _btnViewType_2;
};
