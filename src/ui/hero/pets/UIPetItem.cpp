#include "data/lookups/Constants.h"
#include "engine/value/TextFormat.h"
#include "ui/hero/portraits/UIPortrait_Pet.h"
#include "ui/shop/cells/UICashShopBasicItem.h"

namespace {

// A tile of the cash shop with a live pet, and the price of its shortest rental. Layouts have it as the widget <PetTile>.
class UIPetItem final : public UICashShopBasicItem {
 public:
  void UpdateInfo() override {
    UICashShopBasicItem::UpdateInfo();
    if (_icon) _icon->object().SetActive(false);  // the pet itself stands there
    _portrait->Init(GetKey());
    _text_price->SetText(engine::Format("{0:N0}", Constants::PetFor6Hours.Whole()));
  }

  FIELDS(UICashShopBasicItem, _portrait)

 private:
  Ref<UIPortrait_Pet> _portrait;
};

}  // namespace

REGISTER_COMPONENT(UIPetItem);
