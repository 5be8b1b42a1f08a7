// The wardrobe: the window of the hero's skins, with its items and cells.
#include "data/PlayedHero.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/shelves/Shelves.h"
#include "ui/hero/skins/SkinDisplay.h"
#include "ui/hero/skins/UIPanel_SkinItemPopup.h"
#include "ui/shop/UIPanel_CashShop.h"

using namespace HeroScreens;

namespace {

// An entry of the list. It remembers how the player wanted to see it, whichever item shows it.
struct SkinItemInfo {
  const SkinRow* _skinInfo = nullptr;
  SkinDisplay::EViewType _viewType = SkinDisplay::EViewType::_1;
};

// A skin in the list, with the button that puts it on.
class UISkinItem final : public UIShelfItem, public SkinDisplay {
 public:
  // None stands for the plain look.
  void Init(std::shared_ptr<SkinItemInfo> itemInfo) {
    // An entry without a skin row is the plain look, and so is an item that has no entry. Its key
    // is 0, the same key that RefreshItemInfos puts first in the list, so Flash can find it too.
    _itemInfo = std::move(itemInfo);
    _key = Skin() ? Skin()->_key : 0;
    if (!Skin()) {
      ShowPlainLook();
    } else if (!ShowSkin(*Skin(), _itemInfo->_viewType)) {
      // ShowSkin has found a row missing. The rest is skipped, as there is no skin to mark as worn
      // or to offer.
      return;
    }
    // IsSkinWorn is asked even with a null row, which is how the plain look gets its frame when
    // the hero wears no skin.
    const bool is_worn = IsSkinWorn(Skin());
    _frameEquip->SetActive(is_worn);
    _equipIcon->SetActive(is_worn);
    _btnEquip->SetActive(!is_worn);
    // The plain look has no page of its own, so the item itself cannot be pressed. Its equip
    // button still works.
    GetComponent<Button>()->interactable = Skin() != nullptr;
  }

  void Release() override { _uiPortrait->Release(); }

  // Opens the skin's own page.
  void OnBtnPage() {
    PlayButtonSound();
    if (Skin())
      OpenPanel<UIPanel_SkinItemPopup>(EUIPanelType::Panel_SkinItemPopup,
                                       [skin = Skin()](UIPanel_SkinItemPopup& page) { page.Init(skin); });
  }

  void OnBtnEquip() {
    PlayUISound(kEquip_Armor_Cloth);
    // The key is copied at the press because the answer comes later, when this item may already
    // show another entry. Reading _key then could flash the wrong row.
    WearSkin(Skin(), Bind(this, [this, key = _key] {
               Tell(1957 /* A perfect fit! */);
               Flash(key);
             }));
  }

  void ListFields(engine::FieldList& fields) override {
    UIShelfItem::ListFields(fields);
    ListDisplayFields(fields);
    fields.AddAll("_frameEquip, _btnEquip", _frameEquip, _btnEquip);
  }

 private:
  // Null means either that Init has not run or that the entry is the plain look. Callers treat
  // both alike.
  const SkinRow* Skin() const { return _itemInfo ? _itemInfo->_skinInfo : nullptr; }
  void OnViewChosen(EViewType view) override {
    // The choice goes into the shared entry, not into the item, so the next Init with that entry
    // opens in the same view.
    if (_itemInfo) _itemInfo->_viewType = view;
  }

  Ref<SceneObject> _frameEquip, _btnEquip;
  std::shared_ptr<SkinItemInfo> _itemInfo;
};

// A skin in the grid, as the hero looks in it.
class UISkinGridItem final : public UIShelfCell {
 public:
  void Release() override { _uiPortrait->Release(); }

  FIELDS(UIShelfCell, _textPurchased, _uiPortrait)

 private:
  // A key without a skin row, such as 0, is drawn as the plain look. A skin whose base item row is
  // missing hides the whole cell instead, because the name is looked up under that same key.
  void Fill() override {
    const SkinRow* skin = Table_Item_Skin::GetItem(Key());
    const bool is_known = !skin || Table_Item_Base::GetItem(Key());
    _container->SetActive(is_known);
    if (!is_known) return;
    _uiPortrait->Refresh(Player::Instance(), LookOfSkin(skin), false, false, false);
    ShowLabel(_name, skin ? TableManager::GetItemName(Key()) : "");
    _textPurchased->SetActive(skin && IsSkinOwned(*skin));
    _frameEquip->SetActive(IsSkinWorn(skin));
  }

  Ref<SceneObject> _textPurchased;
  Ref<UIPortrait> _uiPortrait;
};

class UISkinGridView final : public UIShelfGrid {
 public:
  UISkinGridView() : UIShelfGrid("UISkinGridItems", true) {}
};

// The plain look, and the skins that the hero owns.
class UIPanel_PlayerSkin final : public UIPanel_Shelf {
 public:
  void Show() override {
    // During the tutorial the window only tells why it stays shut. Leaving here, before the
    // listeners and the base Show, means that nothing has to be undone.
    if (Scene_Base::Is<Scene_Tutorial>()) return TellInBox(1040 /* After the lesson */);
    ObserverSystem::Handler::RegListner(this, EType::OnChangedSkin);
    ObserverSystem::Handler::RegListner(this, EType::OnUpdatePlayerSkin);
    // A picture left enlarged at the last visit would otherwise still cover the list.
    _zoomView->SetActive(false);
    UIPanel_Shelf::Show();
  }

  void OnBtnCloseZoomView() {
    PlayButtonSound();
    _zoomView->SetActive(false);
  }

  FIELDS(UIPanel_Shelf, _zoomView)

 private:
  // Builds two lists in step: the keys for the shelf and the entries for the rows. With owned
  // skins 501 and 502 the keys are 0, 501, 502 and the entries are null, 501, 502, so index 2 is
  // skin 502 in both. Whatever adds to one must add to the other.
  std::vector<int32_t> RefreshItemInfos() override {
    std::vector<int32_t> keys{0};
    _skinItemInfos = {nullptr};
    for (const SkinRow* skin : Table_Item_Skin::_list) {
      // A skin that is switched off in the table stays out of the list even if the hero owns it.
      if (!skin->_use || !IsSkinOwned(*skin)) continue;
      keys.push_back(skin->_key);
      // Entries are made anew at each refresh, so every skin goes back to its picture view.
      _skinItemInfos.push_back(std::make_shared<SkinItemInfo>(skin));
    }
    return keys;
  }

  SceneObject* OnGetItemByIndex(ListView& list, int32_t index) override {
    SceneObject* item = list.NewRow("UISkinItem");
    // The index counts from the plain look at 0. An index past the entries throws, as `at` checks
    // the range.
    item->GetComponent<UISkinItem>()->Init(_skinItemInfos.at(index));
    return item;
  }

  int32_t ChosenKey() const override { return TheHero().skin_id; }
  void GoToShelf(UIPanel_CashShop& shop) override { shop.GoToSkin(); }

  Ref<SceneObject> _zoomView;
  std::vector<std::shared_ptr<SkinItemInfo>> _skinItemInfos;  // one for each key
};

}  // namespace

REGISTER_COMPONENT(UISkinItem);
OPERATIONS(UISkinItem, OnBtnPage, OnBtnEquip, OnBtnZoom, BtnViewType_1, BtnViewType_2);
REGISTER_COMPONENT(UISkinGridItem);
REGISTER_COMPONENT(UISkinGridView);
REGISTER_COMPONENT(UIPanel_PlayerSkin);
OPERATIONS(UIPanel_PlayerSkin, OnBtnCloseZoomView);
