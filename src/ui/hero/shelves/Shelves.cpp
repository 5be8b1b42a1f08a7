/*
 * Runs a window that shows the same keys as a list or as a grid. Redraw asks the derived class for
 * the keys, fills the list, scrolls it to the chosen key, and passes both on to the grid if that
 * is open. The grid lays its keys out in rows of cells between spacers. A tap on a cell goes
 * through the row's callback back to the window, which closes the grid and scrolls the list to
 * that key.
 */
#include "ui/hero/shelves/Shelves.h"

#include "ui/hero/HeroScreens.h"
#include "ui/shop/UIPanel_CashShop.h"

using namespace HeroScreens;

OPERATIONS(UIShelfCell, OnBtnSelected);
REGISTER_COMPONENT(UIShelfRow);
OPERATIONS(UIPanel_Shelf, OnBtnClose, OnBtnGridView, OnBtnDefaultView, OnBtnShop);

// The place of a key among others; 0 if it is not there.
static int32_t PlaceOnShelf(const std::vector<int32_t>& keys, int32_t key) {
  const auto found = std::ranges::find(keys, key);
  return found == keys.end() ? 0 : static_cast<int32_t>(found - keys.begin());
}

// ---- Items and cells ----

void UIShelfItem::Flash(int32_t key) {
  constexpr Color kGreen{0, 1, 0};
  for (UIShelfItem* item : object().Parent()->GetComponentsInChildren<UIShelfItem>()) {
    if (item->_key != key) continue;
    // The fade ends at the colour saved on creation, not at the present one, so a second flash
    // during the first still ends in the normal colour.
    TweenValue<Color>(item, kGreen, item->_default_color1, 1, [item](Color color) {
      item->_gradient_back->effects.gradient_bottom = color;
    }).RealTime();
  }
}

void UIShelfCell::Init(int32_t key, Callback onSelectedGridItem) {
  _key = key;
  _onSelectedGridItem = std::move(onSelectedGridItem);
  _btn->interactable = true;
  // Comes last, so that a derived cell finds its key set when it draws itself.
  Fill();
}

void UIShelfCell::OnBtnSelected() {
  if (_onSelectedGridItem) _onSelectedGridItem(*this);
}

void UIShelfRow::AllHide() {
  for (const auto& cell : _items) {
    cell->Release();
    ShowPart(cell, false);
  }
}

void UIShelfRow::Show(size_t index, int32_t key, UIShelfCell::Callback onSelectedGridItem) {
  if (index >= _items.size()) return;
  ShowPart(_items[index], true);
  _items[index]->Init(key, std::move(onSelectedGridItem));
}

// ---- The grid ----

void UIShelfGrid::Show(std::vector<int32_t> keys, int32_t chosen_key, UIShelfCell::Callback onSelectedGridItem) {
  object().SetActive(true);
  _onSelectedGridItem = std::move(onSelectedGridItem);
  Refresh(std::move(keys), chosen_key);
}

void UIShelfGrid::Refresh(std::vector<int32_t> keys, int32_t chosen_key) {
  _keys = std::move(keys);
  // Rounds up: 7 keys make (7 + 3 - 1) / 3 = 3 rows, and no keys make none.
  _gridItemCount = (static_cast<int32_t>(_keys.size()) + UIShelfRow::kCells - 1) / UIShelfRow::kCells;
  _listView->Init(_gridItemCount + (_ends_with_spacer ? 2 : 1), Bind(this, &UIShelfGrid::OnGetItemByIndex));
  SelectGridItem(chosen_key);
}

void UIShelfGrid::Hide() {
  for (UIShelfRow* row : object().GetComponentsInChildren<UIShelfRow>(true)) row->AllHide();
  object().SetActive(false);
}

// The spacer at index 0 is not counted here, which puts the row before the wanted one on top: the
// key at place 4 is in list row 2, and the list moves to 1.
void UIShelfGrid::SelectGridItem(int32_t key) { _listView->MoveTo(PlaceOnShelf(_keys, key) / UIShelfRow::kCells); }

SceneObject* UIShelfGrid::OnGetItemByIndex(ListView& list, int32_t index) {
  if (index == 0 || index > _gridItemCount) return list.NewRow("Empty");
  SceneObject* made = list.NewRow(_row_template);
  UIShelfRow& row = *made->GetComponent<UIShelfRow>();
  row.AllHide();
  // With 7 keys, list row 3 begins at place 6 and fills one cell; AllHide has already hidden the
  // other two.
  const int32_t first = (index - 1) * UIShelfRow::kCells;
  for (int32_t cell = 0; cell < UIShelfRow::kCells && first + cell < std::ssize(_keys); ++cell)
    row.Show(cell, _keys[first + cell], _onSelectedGridItem);
  return made;
}

// ---- The window ----

void UIPanel_Shelf::Show() {
  UIPanel_Base::Show();
  ShowList();
  Redraw();
}

void UIPanel_Shelf::Hide() {
  UIPanel_Base::Hide();
  // This drops the registration for events, so a derived class has to register at each showing,
  // not once at creation.
  ObserverSystem::Handler::RemoveListner(this);
  for (UIShelfItem* item : object().GetComponentsInChildren<UIShelfItem>(true)) item->Release();
  _gridView->Hide();
}

void UIPanel_Shelf::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_Shelf::Redraw() {
  _keys = RefreshItemInfos();
  ShowPart(_empty, _keys.empty());
  _listView->Init(static_cast<int32_t>(_keys.size()), Bind(this, &UIPanel_Shelf::OnGetItemByIndex));
  SelectItem(ChosenKey());
  // A closed grid needs no refresh, because OnBtnGridView hands it the current keys when it opens.
  if (_gridView->object().IsActive()) _gridView->Refresh(_keys, ChosenKey());
}

void UIPanel_Shelf::SelectItem(int32_t key) { _listView->MoveTo(PlaceOnShelf(_keys, key)); }

void UIPanel_Shelf::ShowList() {
  _container->SetActive(true);
  _gridView->Hide();
}

void UIPanel_Shelf::OnBtnDefaultView() {
  PlayButtonSound();
  ShowList();
}

void UIPanel_Shelf::OnBtnGridView() {
  PlayButtonSound();
  _container->SetActive(false);
  _gridView->Show(_keys, ChosenKey(), Bind(this, &UIPanel_Shelf::OnSelectedGridItem));
}

void UIPanel_Shelf::OnSelectedGridItem(UIShelfCell& cell) {
  OnBtnDefaultView();
  // Closing the grid has released the cell by now, but Release cannot touch the private key, which
  // stays readable.
  SelectItem(cell.Key());
}

void UIPanel_Shelf::OnBtnShop() {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, Bind(this, [this](UIPanel_CashShop& shop) {
                                GoToShelf(shop);
                                StartRoutine(CoCheckShopClosed(&shop));
                              }));
}

Task<> UIPanel_Shelf::CoCheckShopClosed(Ref<UIPanel_Base> shop) {
  while (shop && shop->object().IsActive()) co_await engine::NextFrame();
  // What the hero owns may have changed in the shop, so the keys are looked up again once it is
  // closed or gone.
  Redraw();
}
