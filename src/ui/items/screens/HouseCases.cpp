// The bookcase and the display case of the hero's house.
#include "data/PlayedHero.h"
#include "data/lookups/House.h"
#include "game/commands/Command.h"
#include "game/commands/items/HouseCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/screens/UIPanel_WithBags.h"

namespace {

// All in which the two differ.
struct Furniture {
  // The roles of the cells in the case and in the bags below it, given to CellRole in MakeSlots.
  SlotType case_type, bag_type;
  // Member pointers, so the shared panel can call the right request on the one Inventory without
  // knowing which case it shows.
  Job<> (Inventory::*put)(SlotPointer);
  Job<> (Inventory::*take)(SlotPointer);
  void (*buy_shelf)(std::function<void(bool)>);
  // Points to the flag in the hero's house record that is set once a shelf has been bought.
  bool DBGame_tb_player_house::*is_owned;
  int32_t ask_to_buy, bought, moved, full;  // texts
};
// The initializers must follow the order of the fields. The constant has static storage, which
// lets it serve as a reference argument of the panel template.
constexpr Furniture kBookcase{.case_type = SlotType::HouseBookcase,
                              .bag_type = SlotType::HouseBookcase_Inventory,
                              .put = &Inventory::RequestPacket_PutHouseBookcase,
                              .take = &Inventory::RequestPacket_GetHouseBookcase,
                              .buy_shelf = WebClientController::House_BuyBookcase,
                              .is_owned = &DBGame_tb_player_house::village_1_bookcase,
                              .ask_to_buy = 1062 /* Add a shelf? */,
                              .bought = 1063 /* Your bookcase has grown! */,
                              .moved = 1064 /* Moved to {0} */,
                              .full = 1074 /* That shelf is full */};
constexpr Furniture kDecocase{.case_type = SlotType::HouseDecocase,
                              .bag_type = SlotType::HouseDecocase_Inventory,
                              .put = &Inventory::RequestPacket_PutHouseDecocase,
                              .take = &Inventory::RequestPacket_GetHouseDecocase,
                              .buy_shelf = WebClientController::House_BuyDecocase,
                              .is_owned = &DBGame_tb_player_house::village_1_decocase,
                              .ask_to_buy = 1075 /* Add a case? */,
                              .bought = 1076 /* Your display room has grown! */,
                              .moved = 1077 /* Moved to {0} */,
                              .full = 1078 /* That case is full */};

// The shelves of a case, and the button that buys one more.
class UICaseSlots : public UIPagedSlots {
 public:
  void Refresh() override {
    // The base goes first, so the button is judged by the page count as it stands after its
    // refresh.
    UIPagedSlots::Refresh();
    _addBagBtn->SetActive(_bagCount < kMostCasePages);
  }

  void OnBtnAddBag() {
    // The limit is tested again on the press, so a button left visible from an earlier refresh
    // can't lead past it.
    if (_bagCount < kMostCasePages)
      AskThen(TableManager::GetString(_kind.ask_to_buy), Bind(this, &UICaseSlots::BuyShelf));
  }

  FIELDS(UIPagedSlots, _addBagBtn)

 protected:
  explicit UICaseSlots(const Furniture& kind) : _kind(kind) {}

 private:
  std::optional<MoveTexts> TextsOfMoving() const override { return MoveTexts{_kind.moved, _kind.full}; }

  // Runs once the question is answered. The balance is checked first, and without enough soul
  // stones no request is sent.
  void BuyShelf() {
    if (TheAccount().Cash() < kCasePagePrice) return Tell(306 /* Not enough soul stones */);
    // Captures only the furniture constant and not this grid, so the reply may arrive after the
    // panel is gone. Payment, ownership flag and message follow only on success.
    _kind.buy_shelf([&kind = _kind](bool is_bought) {
      if (!is_bought) return;
      WebClientController::PaySoulStones(kCasePagePrice);
      (*TheHero().house).*kind.is_owned = true;
      Tell(kind.bought);
    });
  }

  // A reference, not a copy: what is passed in must outlive the grid, as the two constants do.
  const Furniture& _kind;
  Ref<SceneObject> _addBagBtn;
};

// Differs from the display case only in its constant and in the list of slots from which OnPage
// picks a page.
struct UIBookcaseSlots final : UICaseSlots {
  UIBookcaseSlots() : UICaseSlots(kBookcase) {}
  std::vector<SlotPointer> SlotsOfPage(int32_t bagID) const override {
    return OnPage(Inventory::Instance().pHouseBookcaseSlots(), bagID);
  }
};

struct UIDecocaseSlots final : UICaseSlots {
  UIDecocaseSlots() : UICaseSlots(kDecocase) {}
  std::vector<SlotPointer> SlotsOfPage(int32_t bagID) const override {
    return OnPage(Inventory::Instance().pHouseDecocaseSlots(), bagID);
  }
};

// A case above the hero's bags.
template <const Furniture& kKind>
class UIPanel_WithCase final : public UIPanel_WithBags {
 public:
  void Refresh() override {
    _case_slots->Refresh();
    UIPanel_WithBags::Refresh();
  }

  FIELDS(UIPanel_WithBags, _case_slots)

 private:
  void MakeSlots() override {
    // The grids are set up crosswise: each gets its own slot type together with the area of the
    // other. Both must therefore exist before either is initialized.
    _inventory_slots->Init(CellRole(kKind.bag_type, _case_slots->pInArea()));
    _case_slots->Init(CellRole(kKind.case_type, _inventory_slots->pInArea()));
  }

  // Put and Get go to the requests of this kind of furniture, and Discard to the shared bag panel.
  // Other buttons do nothing here.
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override {
    if (button == EItemButtonType::Put) (Inventory::Instance().*kKind.put)(slot);
    if (button == EItemButtonType::Get) (Inventory::Instance().*kKind.take)(slot);
    if (button == EItemButtonType::Discard) UIPanel_WithBags::OnItemBtn(button, slot);
  }

  // Typed as the common base, so it accepts either grid; it has to be the one that belongs to
  // kKind.
  Ref<UICaseSlots> _case_slots;
};
using UIPanel_Inventory_WithHouseBookcase = UIPanel_WithCase<kBookcase>;
using UIPanel_Inventory_WithHouseDecocase = UIPanel_WithCase<kDecocase>;

}  // namespace

REGISTER_COMPONENT(UIBookcaseSlots);
REGISTER_COMPONENT(UIDecocaseSlots);
// Listed once for the common base, where the method that both grids inherit is defined.
OPERATIONS(UICaseSlots, OnBtnAddBag);
REGISTER_COMPONENT(UIPanel_Inventory_WithHouseBookcase);
REGISTER_COMPONENT(UIPanel_Inventory_WithHouseDecocase);
