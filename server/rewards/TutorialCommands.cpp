// The progress of the tutorial, and what it gives: once a hero, its soul stones once an account.
#include "core/AtStart.h"
#include "data/records/RecordReader.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Ranking.h"
#include "server/rules/Wealth.h"
#include "tables/Tutorial.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// A step enters the set when its reward is taken, and from then on ChoicesOfStep gives nothing for
// it.
struct TutorialGifts {
  std::set<int32_t> steps;  // whose reward the hero has chosen
  BOOK("tutorial", steps)
};

// Booked under the account and not the hero, so a second hero of the same account finds it
// claimed.
struct FreeCash {
  bool is_claimed = false;
  BOOK("free cash", is_claimed)
};

Answer SaveTutorial(const Call& call) {
  const ValueList* steps = call.data.FindList("tutorial");
  if (!steps) return Result(0);
  std::vector<int32_t>& kept = call.hero->tutorial;
  // The shorter of the two lists sets the limit, so the hero's list never changes its length. If 3
  // values come for 10 kept ones, the last 7 stay as they were.
  for (size_t i = 0; i < std::min(steps->size(), kept.size()); ++i) kept[i] = AsInt32((*steps)[i]);
  return Result(1);
}

// The three items among which the hero may still choose for a step; else none.
std::vector<Item> ChoicesOfStep(const Call& call) {
  const auto* row = Table_Tutorial_Reward::GetItem(call.Int("step"));
  if (!row || call.world.Book<TutorialGifts>(*call.hero).steps.contains(row->_key)) return {};
  engine::Random fate = FateOf(*call.hero, row->_key);  // what is given is what was shown
  // The braces evaluate from left to right, and all three draw from the same fate. Changing their
  // order or leaving one out would change the items drawn after it.
  return {MakeItem(fate, row->_item_id1, row->_item_count1, row->_item_options1),
          MakeItem(fate, row->_item_id2, row->_item_count2, row->_item_options2),
          MakeItem(fate, row->_item_id3, row->_item_count3, row->_item_options3)};
}

Answer ShowChoices(const Call& call) {
  ValueMap choices;
  int32_t count = 0;
  for (const Item& item : ChoicesOfStep(call)) {
    // Numbers start at 1, as in "item_id1", and are the ones that TakeChoice expects in "select".
    const std::string number = std::to_string(++count);
    choices["item_id" + number] = item.id;
    choices["item_count" + number] = item.count;
    choices["item_options" + number] = Pack(item.options);
  }
  return count == 0 ? Result(0) : ValueMap{{"result", 1}, {"rewards", std::move(choices)}};
}

Answer TakeChoice(const Call& call) {
  const std::vector<Item> choices = ChoicesOfStep(call);
  const int32_t chosen = call.Int("select");
  // For an unknown step or one already rewarded the list is empty, so no number passes.
  if (chosen < 1 || chosen > std::ssize(choices)) return Result(0);
  // The choices had to be made before this, since ChoicesOfStep returns none once the step is
  // noted.
  call.world.Book<TutorialGifts>(*call.hero).steps.insert(call.Int("step"));
  GiveByBagsOrMail(call.world, *call.hero, choices[static_cast<size_t>(chosen - 1)], Letter::GuideMission);
  return Result(1);
}

// Answers 1 while the gift can still be claimed, and 0 afterwards; asking doesn't change the flag.
Answer HasFreeCash(const Call& call) { return Result(call.world.Book<FreeCash>(call.account).is_claimed ? 0 : 1); }

Answer ClaimFreeCash(const Call& call) {
  constexpr int32_t kSoulStones = 500;
  // Sets the flag and reads its old value in one step, so a repeated claim ends here before any
  // soul stones are added.
  if (std::exchange(call.world.Book<FreeCash>(call.account).is_claimed, true)) return Result(0);
  AddSoulStones(call.account, kSoulStones);
  return ValueMap{{"result", 1}, {"cash_bonus", kSoulStones}};
}

// The free cash commands are registered without ForHero, as they use only the account of the call.
AT_START {
  AddCommands({
      {"/player/tutorial/step", ForHero(SaveTutorial)},
      {"/tutorial/load_reward", ForHero(ShowChoices)},
      {"/tutorial/get_reward", ForHero(TakeChoice)},
      {"/tutorial/load_free_cash", HasFreeCash},
      {"/tutorial/claim_free_cash", ClaimFreeCash},
  });
}

}  // namespace
}  // namespace server
