/*
 * Leads the player through making items from a recipe, from the first checks to the last result.
 * OnBtnProduct checks materials and room, DoProduct takes the lock and asks for the count, and a
 * routine then runs CoProduct for each request. CoProduct waits in turn for the bar, the server's
 * answer and the closing of the result. The active `_dim` marks a run in progress, so each way out
 * of a run has to turn it off again.
 */
#include "ui/crafting/production/ProductionRun.h"

#include "data/PlayedHero.h"
#include "data/records/ClearCounters.h"
#include "game/commands/items/CraftingCommands.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

REGISTER_COMPONENT(ProductionRun);

namespace {

// The first two answers both mean that the work was done and is paid for; any other ends the run.
constexpr int32_t kMade = 1, kSpoiled = -4, kNoAnswer = 0;

bool RefuseWithoutRoom(const Recipe& recipe) {
  // Asked before the run and again before each request, because earlier pieces may have filled the
  // bags. The function returns true when it refuses.
  const bool has_room = Inventory::Instance().CheckInsertAllItemToInventory(recipe._key, recipe._product_count);
  if (!has_room) Tell(201 /* Your bags are full */);
  return !has_room;
}

int64_t GoldFor(const Recipe& recipe, int32_t count) { return int64_t{recipe._need_gold} * count; }

// Books gold and quests with the reply, whatever has become of the run by then.
Job<int32_t> RequestProduction(const Recipe& recipe, int32_t batch, bool is_all_at_once) {
  Job<int32_t> answer;
  // The gold is worked out now and held by value, so the answer can be booked even if the run that
  // asked has been stopped.
  const auto answered = [answer, gold = GoldFor(recipe, batch)](int32_t result) mutable {
    if (result == kMade || result == kSpoiled) {
      CountDeed(TheHero(), Deed::Producing);
      PayGold(gold);
      BroadcastChangedInven();
    }
    // Finished last, so the waiting run goes on with gold and quests already booked.
    answer.Finish(result);
  };
  is_all_at_once ? WebClientController::Item_Produce(recipe._key, batch, answered)
                 : WebClientController::Item_Produce_One(recipe._key, answered);
  return answer;
}

}  // namespace

int32_t MakeableCount(const Recipe& recipe) { return MostProductions(recipe, Held); }

void ProductionRun::Reset() {
  // Stopped before the popups are hidden, so that no routine goes on to open the next one.
  StopRoutines();
  for (const auto& part : object().Children()) part->SetActive(false);
}

bool ProductionRun::HideByBackButton() {
  if (_popupProgress->IsOpen()) {
    _popupProgress->CanCancel() ? _popupProgress->OnBtnCancel() : Tell(1115 /* Wait until it's done! */);
  } else if (auto* result = object().GetComponentInChildren<ResultPopup>()) {
    result->OnBtnClose(false);
  } else if (_popupItemCounting->object().IsActive()) {
    _popupItemCounting->OnClick_Close();
  } else {
    // Between two popups a run still owns the screen, so the key is swallowed while the dimming is
    // on.
    return _dim->IsActive();
  }
  return true;
}

void ProductionRun::OnBtnProduct(const Recipe& recipe) {
  const int32_t count = MakeableCount(recipe);
  if (count == 0) return Tell(1132 /* There aren't enough materials */);
  if (RefuseWithoutRoom(recipe)) return;
  auto begin = Bind(this, [this, &recipe, count] { DoProduct(recipe, count); });
  const bool takes_weapon =
      std::ranges::any_of(recipe._mat, [](int32_t key) { return key && ItemTool::IsWeapon(key); });
  takes_weapon ? AskThen(Words(1133 /* A weapon will be used up for this */), begin) : begin();
}

void ProductionRun::DoProduct(const Recipe& recipe, int32_t count) {
  // A second start during a run is ignored here.
  if (_dim->IsActive()) return;
  _dim->SetActive(true);
  _productionInfo = &recipe;
  // With materials for just one there is nothing to choose, so the question is skipped.
  if (count == 1) return void(StartRoutine(CoProduct_OneByOne(1)));
  _popupItemCounting->Init(recipe, count, Bind(this, [this](int32_t chosen) {
                             if (chosen < 1) return _dim->SetActive(false);
                             // A sure recipe needs a single request for the whole count. Below 100
                             // each piece may turn out differently, so each has its own bar,
                             // request and result.
                             const bool is_sure = _productionInfo->_success_ratio >= 100;
                             StartRoutine(is_sure ? CoProduct_AllAtOnce(chosen) : CoProduct_OneByOne(chosen));
                           }));
}

Task<> ProductionRun::CoProduct_OneByOne(int32_t count) {
  // The whole run must be affordable at the start: three pieces at 500 need 1,500. A spoiled piece
  // does not end the loop, but a cancel, full bags or any other answer does.
  bool goes_on = !RefuseWithoutGold(GoldFor(*_productionInfo, count));
  for (int32_t current = 1; goes_on && current <= count; ++current) goes_on = co_await CoProduct(current, count, false);
  _dim->SetActive(false);
}

Task<> ProductionRun::CoProduct_AllAtOnce(int32_t count) {
  // Passing the count as the current piece too makes this the last result, which has a close
  // button and waits for the player.
  if (!RefuseWithoutGold(GoldFor(*_productionInfo, count))) co_await CoProduct(count, count, true);
  _dim->SetActive(false);
}

Task<bool> ProductionRun::CoProduct(int32_t current, int32_t total, bool is_all_at_once) {
  const Recipe& recipe = *_productionInfo;
  const auto* product = ItemTool::FindItem(recipe._key);
  if (!product || RefuseWithoutRoom(recipe)) co_return false;
  // Read before the request, so that the result can show the growth from here.
  const CraftingSkill before = CraftingSkill::OfPlayedHero();

  const Job<bool> bar;
  _popupProgress->Show(*product, WorkSound(recipe._key, sound::UI_Produce_Touch), Finisher(bar));
  // This has to follow Show, which stops the old bar and sets it back to 0.
  _popupProgress->DoProgress(recipe);
  const bool has_run = co_await bar;
  if (!has_run) co_return false;

  const int32_t result = co_await RequestProduction(recipe, is_all_at_once ? total : 1, is_all_at_once);
  // Hidden only once the answer is in, so the wait for the server stays covered.
  _popupProgress->Hide();
  if (result == kNoAnswer) Tell(385 /* That can't be done right now */);
  if (result != kMade && result != kSpoiled) co_return false;

  const Job<> closed;
  ProductionResultPopup& popup = result == kMade ? *_popupSuccess : *_popupFailed;
  popup.Show({product, before, CraftingSkill::OfPlayedHero(), current, total}, Finisher(closed));
  // The next piece must not begin before this result is closed, by its timer or by the player.
  co_await closed;
  co_return true;
}
