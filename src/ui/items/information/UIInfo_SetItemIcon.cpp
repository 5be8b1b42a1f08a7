/*
 * Shows a piece of a set as an icon and, when it is tapped, opens a small panel about it. Init
 * keeps the key, which is all that OnBtn hands on; the panel makes an item from it, as the hero
 * need not own the piece.
 */
#include "ui/items/information/UIInfo_SetItemIcon.h"

#include "data/GlobalColors.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemScreens.h"

using namespace ItemScreens;

namespace {

// A few words about an item that is known only by its key.
class UIPanel_SetItemInfo final : public UIPanel_Base {
 public:
  void Init(int32_t itemKey) {
    const auto item = ItemTool::CreateItem(itemKey);
    // A key that makes no item closes the panel before anything is read from it.
    if (!item) return Hide();
    const auto& row = *item->_baseInfo;
    ItemTool::SetItemText(*_textItemName, TableManager::GetItemName(itemKey), item.get());
    // The level is added to the text that SetItemText left in the label, so this has to come
    // second.
    _textItemName->SetText(engine::Format("{0} LV.{1}", _textItemName->GetText(), row._item_level));
    ItemTool::SetItemIcon(_imgItemIconBack.get(), _imgItemIcon.get(), item.get());
    _textItemType->SetText(ItemTool::GetItemTypeString(row._item_type));
    _textItemRarity->SetText(ItemTool::GetRarityString(row._rarity));
    _textItemRarity->color = GlobalColors::OfRarity(row._rarity).value_or(GlobalColors::Rarity_Common);
    _textItemDesc->SetText(TableManager::GetItemDesc(itemKey));
  }

  void OnClick_Close() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _textItemName, _textItemType, _textItemRarity, _textItemDesc, _imgItemIconBack, _imgItemIcon)

 private:
  Ref<Text> _textItemName, _textItemType, _textItemRarity, _textItemDesc;
  Ref<Image> _imgItemIconBack, _imgItemIcon;
};

}  // namespace

REGISTER_COMPONENT(UIPanel_SetItemInfo);
OPERATIONS(UIPanel_SetItemInfo, OnClick_Close);
REGISTER_COMPONENT(UIInfo_SetItemIcon);
OPERATIONS(UIInfo_SetItemIcon, OnBtn);

void UIInfo_SetItemIcon::Init(int32_t itemKey) {
  _itemKey = itemKey;
  ItemTool::SetItemIcon(_iconBack.get(), _icon.get(), itemKey);
  const auto worn = Inventory::Instance().GetEquipInfo(itemKey);
  // Both cases are written, so the icon is also right when Init runs again for another key.
  _iconBack->effects.grey = _icon->effects.grey = worn ? 0 : 1;
  _iconSealed->SetActive(worn && worn->_is_sealed);
}

void UIInfo_SetItemIcon::OnBtn() {
  // The key is copied, so the panel does not depend on this icon staying alive.
  OpenPanel<UIPanel_SetItemInfo>(EUIPanelType::Panel_SetItemInfo, [key = _itemKey](auto& panel) { panel.Init(key); });
}
