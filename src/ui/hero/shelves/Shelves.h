#pragma once
#include "core/Handler.h"
#include "enums/Resource.h"
#include "ui/framework/UIPanel_Base.h"

class UIPanel_CashShop;

// A shelf is a window of things that the hero owns and of which it uses one at a time: skins, or pets. It shows them as
// a list of large items or as a grid of small cells, and knows each by its item key.

// A large item of the list.
class UIShelfItem : public Component {
 public:
  // Gives its figure back to the pool.
  virtual void Release() = 0;

  void OnCreated() override { _default_color1 = _gradient_back->effects.gradient_bottom; }
  FIELDS(Component, _gradient_back)

 protected:
  static constexpr sound kEquip_Armor_Cloth{232};  // what choosing one sounds like

  // Lets the item that now shows that key light up in green: the list may have given it another row.
  void Flash(int32_t key);

  int32_t _key = 0;

 private:
  Ref<Image> _gradient_back;
  Color _default_color1;
};

// A small cell of the grid.
class UIShelfCell : public Component {
 public:
  using Callback = std::function<void(UIShelfCell&)>;

  void Init(int32_t key, Callback onSelectedGridItem);
  virtual void Release() = 0;
  void OnBtnSelected();
  int32_t Key() const { return _key; }

  FIELDS(Component, _container, _btn, _frameEquip, _name)

 protected:
  virtual void Fill() = 0;

  Ref<SceneObject> _container, _frameEquip;
  Ref<Text> _name;

 private:
  Ref<Button> _btn;
  Callback _onSelectedGridItem;
  int32_t _key = 0;
};

// A row of cells.
class UIShelfRow : public Component {
 public:
  static constexpr int32_t kCells = 3;

  void AllHide();
  void Show(size_t index, int32_t key, UIShelfCell::Callback onSelectedGridItem);

  FIELDS(Component, _items)

 private:
  std::vector<Ref<UIShelfCell>> _items;
};

// The grid: a spacer, the rows, and on request another spacer.
class UIShelfGrid : public Component {
 public:
  void Show(std::vector<int32_t> keys, int32_t chosen_key, UIShelfCell::Callback onSelectedGridItem);
  void Refresh(std::vector<int32_t> keys, int32_t chosen_key);
  void Hide();
  // Scrolls so that its row is the second from the top.
  void SelectGridItem(int32_t key);

  FIELDS(Component, _listView)

 protected:
  UIShelfGrid(std::string row_template, bool ends_with_spacer)
      : _row_template(std::move(row_template)), _ends_with_spacer(ends_with_spacer) {}

 private:
  SceneObject* OnGetItemByIndex(ListView& list, int32_t index);

  Ref<ListView> _listView;
  const std::string _row_template;  // the name of a row in the layout
  const bool _ends_with_spacer;
  std::vector<int32_t> _keys;
  int32_t _gridItemCount = 0;  // rows of cells
  UIShelfCell::Callback _onSelectedGridItem;
};

// The window. It redraws itself at every event for which a derived class has registered it.
class UIPanel_Shelf : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  void OnBtnClose(bool isSound = true);

  // Scrolls the list to that thing, or to its top.
  void SelectItem(int32_t key);
  void OnBtnGridView();
  void OnBtnDefaultView();
  void OnBtnShop();

  void OnEvent(const ObserverSystem::Msg::Base&) override { Redraw(); }
  FIELDS(UIPanel_Base, _listView, _container, _gridView, _empty)

 protected:
  // Looks up what the hero owns, and gives the keys in the order in which they are shown.
  virtual std::vector<int32_t> RefreshItemInfos() = 0;
  virtual int32_t ChosenKey() const = 0;
  virtual SceneObject* OnGetItemByIndex(ListView& list, int32_t index) = 0;
  // Turns the cash shop's page to such things, for a layout with a button that leads there.
  virtual void GoToShelf(UIPanel_CashShop& /*shop*/) {}

  std::vector<int32_t> _keys;

 private:
  void Redraw();
  void ShowList();
  void OnSelectedGridItem(UIShelfCell& cell);
  Task<> CoCheckShopClosed(Ref<UIPanel_Base> shop);

  Ref<ListView> _listView;
  Ref<SceneObject> _container;  // of the list
  Ref<UIShelfGrid> _gridView;
  Ref<SceneObject> _empty;  // says that there is nothing
};
