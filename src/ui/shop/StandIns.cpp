/*
 * Gives the engine a store and a network of films that ask the player for their outcome on a
 * sheet. PutStandInsOnScreen registers both, and each request opens a UIStandInSheet. The sheet
 * answers when it is destroyed, so a click, a film that has run out and a vanishing scene all
 * reach the caller by the same path.
 */
#include "ui/shop/StandIns.h"

#include "data/tables/TableManager.h"
#include "engine/device/RewardedVideo.h"
#include "game/shop/InAppManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/Widgets.h"
#include "ui/items/cells/UIBaseItemSlot.h"

namespace {

// The screen of a stand-in, in front of all panels. Its buttons carry the number of the outcome that they stand for.
class UIStandInSheet final : public Component {
 public:
  // None in a scene without panels.
  template <class Outcome>
  static UIStandInSheet* Open(const char* layout, Outcome if_taken_away, std::function<void(Outcome)> answer) {
    // With nothing to hang the sheet on, the request is answered at once and null comes back, so
    // callers must test the pointer before they dress the sheet.
    if (!UIManager::GO()) return answer(if_taken_away), nullptr;
    auto* sheet = LayoutRef{layout}.Make(UIManager::GO())->GetComponent<UIStandInSheet>();
    sheet->_outcome = static_cast<int32_t>(if_taken_away);
    // The outcome travels as a plain number, so one component and its buttons serve the different
    // Outcome types.
    sheet->_answer = [answer = std::move(answer)](int32_t outcome) { answer(static_cast<Outcome>(outcome)); };
    return sheet;
  }

  void OnClick_Outcome(int32_t outcome) {
    PlayButtonSound();
    End(outcome);
  }

  // It only notes the outcome, in place of the one set in Open; the answer itself goes out from
  // OnDestroyed.
  void End(int32_t outcome) {
    _outcome = outcome;
    object().Destroy();
  }

  // Repeated in every frame, because a panel added later would otherwise lie in front.
  void OnLateFrame() override { object().SetLastSibling(); }
  // Dropped so that the destruction at the program's end doesn't call back into objects that may
  // be gone already.
  void OnQuit() override { _answer = nullptr; }
  void OnDestroyed() override {
    if (_answer) _answer(_outcome);
  }

  Ref<UIBaseItemSlot> _product;
  Ref<Image> _progress;
  FIELDS(Component, _product, _progress)

 private:
  std::function<void(int32_t)> _answer;
  int32_t _outcome = 0;
};
REGISTER_COMPONENT(UIStandInSheet);
OPERATIONS(UIStandInSheet, OnClick_Outcome);

class StoreOnScreen final : public engine::Store {
  void Ask(const Product& product, std::function<void(Outcome)> answer) override {
    UIStandInSheet* sheet = UIStandInSheet::Open("StandIn_Store", Outcome::Cancelled, std::move(answer));
    // A product without a row in the shop's table still gets its sheet, only without the item
    // shown.
    if (const auto item = InAppManager::GetCashShopItem(product.id); sheet && item)
      sheet->_product->SetItem(item->_key);
  }
};

class FilmsOnScreen final : public engine::VideoNetworks {
  using Outcome = engine::RewardedVideo::Outcome;

  void Play(std::function<void(Outcome)> ended) override {
    constexpr float kFilmSeconds = 3;
    UIStandInSheet* sheet = UIStandInSheet::Open("StandIn_Film", Outcome::Skipped, std::move(ended));
    if (!sheet) return;
    // A full bar counts as watched. A button pressed earlier destroys the sheet first and gives
    // its own outcome.
    const auto watched = Bind(sheet, [sheet] { sheet->End(static_cast<int32_t>(Outcome::Watched)); });
    TweenTo(*sheet->_progress, &Image::fill, 1, kFilmSeconds).With(Ease::Linear).RealTime().OnEnd(watched);
  }
};

}  // namespace

void PutStandInsOnScreen(engine::Engine& engine) {
  engine.Provide<engine::Store>(std::make_unique<StoreOnScreen>());
  engine.Provide<engine::VideoNetworks>(std::make_unique<FilmsOnScreen>());
}
