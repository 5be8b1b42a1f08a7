// The smith's work on one piece: reinforcing, repairing, unsealing, reforming. The client takes the same costs from its
// mirror, by the same look-ups.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Production.h"
#include "data/lookups/Quests.h"
#include "data/lookups/SmithStep.h"
#include "data/records/ClearCounters.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Json.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/items/Piece.h"
#include "server/rules/Wealth.h"

using engine::ValueMap;

namespace server {
namespace {

// Shared by all commands here. Most other codes belong to one command: -3 is kLacksScrolls when
// reinforcing, but kNotDamaged in `Fix`.
constexpr int32_t kNoSuchPiece = -1;

// ---- Reinforcing ----

enum ReinforceOutcome : int32_t {
  // Zero and above tell how a paid attempt ended; the negative ones are refusals, given before
  // anything is taken.
  kDestroyed = 0,
  kReinforced = 1,
  kSpared = 2,
  kLacksGold = -2,
  kLacksScrolls = -3,
  kLacksTwin = -4,
  kAtHighestLevel = -5,
  kNotThisWay = -6,
  kLacksProtection = -7
};

ValueMap Reinforced(ReinforceOutcome outcome, const Piece& piece) {
  return CodedResult(outcome,
                     {{"item_id", piece.item._key}, {"item_count", 1}, {"item_options", piece.options.ToMap()}});
}

// Takes the gold and the scrolls of a step; or nothing, and gives the refusal.
std::optional<ReinforceOutcome> PayForStep(const Call& call, const Piece& piece, const ReinforceStep& step) {
  const auto gold = ReinforceGold(step, piece.item);
  const auto scrolls = ReinforceScroll(piece.item);
  if (!gold || !scrolls) return kNotThisWay;
  // The scrolls are only looked for here and taken last. `SpendGold` takes the gold as soon as it
  // succeeds, so a lack of scrolls must be found before it.
  if (!HasInBags(*call.hero, {&*scrolls, 1})) return kLacksScrolls;
  if (!SpendGold(call.world, *call.hero, *gold)) return kLacksGold;
  TakeFromBags(*call.hero, scrolls->item_id, scrolls->count);
  return std::nullopt;
}

// Counts the attempt, whether it succeeds or not.
void CountReinforcing(const Call& call) {
  HeroRecord& hero = *call.hero;
  CountDeed(hero, Deed::Reinforcing);
  NoteService(hero, EQuestType::Item_Reinforce);
  ++hero.guide_mission->mission_reinforce;
  ++call.world.Book<Lifetime>(hero).done.stat_reinforce;
}

void Shatter(const Call& call, const Piece& piece) {
  // The level must be read before `destroy`, which ends `options`; what is given in return is
  // therefore worked out first and handed over last.
  const ItemCount splinters = DestructionCompensation(piece.item._key, piece.options.reinforce_level);
  const Item comfort{splinters.item_id, splinters.count};
  piece.destroy();
  if (comfort.count > 0) Give(call.world, *call.hero, comfort);
}

Answer Reinforce(const Call& call) {
  constexpr int32_t kMillion = 1'000'000;
  HeroRecord& hero = *call.hero;
  const auto piece = Piece::Named(call);
  if (!piece) return CodedResult(kNoSuchPiece);
  // No step means the highest level. A step with `_merge` set needs a twin and belongs to
  // `GradeUp`, which in turn refuses the steps without it.
  const ReinforceStep* step = NextReinforceStep(piece->options.reinforce_level);
  if (!step || step->_merge != 0) return CodedResult(step ? kNotThisWay : kAtHighestLevel);
  // A count of 0 means that this piece has no protection item. Asking for one is then refused, and
  // a failure without one spares the piece.
  const ItemCount protection = ItemTool::ProtectionOf(piece->options);
  const bool is_protected = call.Int("protect_slotId") != 0;
  if (is_protected && protection.count == 0) return CodedResult(kNotThisWay);
  if (is_protected && !HasInBags(hero, {&protection, 1})) return CodedResult(kLacksProtection);
  if (const auto refusal = PayForStep(call, *piece, *step)) return CodedResult(*refusal);
  CountReinforcing(call);

  // The chance is in millionths: 250,000 succeeds about one time in four.
  const bool succeeds =
      call.world.random.Range(0, kMillion) < ReinforceChance(*step, hero.upgrade->ReinforceSuccessRatioUp());
  const bool is_safe = is_protected || protection.count == 0;
  // Protection is used up by the attempt, even by one that succeeds.
  if (is_protected) TakeFromBags(hero, protection.item_id, protection.count);
  if (succeeds) ItemTool::TakeStep(piece->item._item_type, piece->options);
  // Written before `Shatter`, because the reply shows the options of the piece, and they are gone
  // afterwards.
  const ValueMap reply = Reinforced(succeeds ? kReinforced : is_safe ? kSpared : kDestroyed, *piece);
  if (!succeeds && !is_safe) Shatter(call, *piece);
  return reply;
}

// Nothing is drawn by lot here: once the step is paid for, the twin is used up and the piece takes
// the step.
Answer GradeUp(const Call& call) {
  const auto piece = Piece::Named(call), twin = Piece::Named(call, "sacrifice_");
  if (!piece) return CodedResult(kNoSuchPiece);
  const ReinforceStep* step = NextReinforceStep(piece->options.reinforce_level);
  if (!step || step->_merge == 0) return CodedResult(step ? kNotThisWay : kAtHighestLevel);
  // The twin must be another row of the same item at the same level. Comparing the addresses of
  // the options catches a call that names one row twice; without that, `destroy` would empty the
  // very piece to be raised.
  if (!twin || &twin->options == &piece->options || &twin->item != &piece->item ||
      twin->options.reinforce_level != piece->options.reinforce_level)
    return CodedResult(kLacksTwin);
  if (const auto refusal = PayForStep(call, *piece, *step)) return CodedResult(*refusal);
  twin->destroy();
  ItemTool::TakeStep(piece->item._item_type, piece->options);
  ++call.hero->guide_mission->mission_gradeup;
  NoteService(*call.hero, EQuestType::Item_Evolve);
  return Reinforced(kReinforced, *piece);
}

// ---- Repairing and unsealing ----

ValueMap WorkedOn(int32_t outcome, const Piece& piece) {
  // The options go out as JSON text here, while `Reinforced` puts them in as a map.
  return CodedResult(outcome,
                     {{"item_id", piece.item._key}, {"item_options", engine::WriteJson(piece.options.ToMap())}});
}

Answer Fix(const Call& call) {
  constexpr int32_t kNotDamaged = -3, kLacksMaterials = -4;
  const auto piece = Piece::Named(call);
  if (!piece) return CodedResult(kNoSuchPiece);
  // A higher status is worse. A weapon is mended down to 7 and anything else to 6, so a coat at 10
  // comes back at 6, and one at 6 is refused as undamaged.
  const int32_t mended = piece->item._item_type == EItemType::Weapon ? 7 : 6;
  const auto repair = FindRepair(piece->item, piece->options.status);
  if (!repair || piece->options.status <= mended) return CodedResult(kNotDamaged);
  // Materials are checked before the gold is spent and taken after it, so that neither lack leaves
  // the hero half charged.
  if (!HasInBags(*call.hero, repair->materials)) return CodedResult(kLacksMaterials);
  if (!SpendGold(call.world, *call.hero, repair->gold)) return CodedResult(kLacksGold);
  for (const ItemCount& material : repair->materials) TakeFromBags(*call.hero, material.item_id, material.count);
  // A failed repair still costs gold and materials and counts for the quest; only the status stays
  // as it was.
  const bool succeeds = call.world.random.Range(0.0f, 100.0f) <= repair->percent;
  if (succeeds) piece->options.status = mended;
  NoteService(*call.hero, EQuestType::Item_Repair);
  return WorkedOn(succeeds ? 1 : 0, *piece);
}

Answer Unseal(const Call& call) {
  constexpr int32_t kNotSealed = -2, kLacksRedSoulStones = -3, kSealHolds = -4;
  const auto piece = Piece::Named(call);
  if (!piece) return CodedResult(kNoSuchPiece);
  if (!piece->options.is_sealed) return CodedResult(kNotSealed);
  const int32_t cost = UnsealCost(piece->item._key);
  // A cost below 1 means that stones cannot break this seal, not that it opens for nothing.
  if (cost < 1) return CodedResult(kSealHolds);
  // Checks and pays in one go, so the seal is lifted only once the stones are gone.
  if (!TakeFromBags(*call.hero, kRedSoulStone, cost)) return CodedResult(kLacksRedSoulStones);
  piece->options.is_sealed = false;
  return CodedResult(1);
}

// Draws the options of a legend that has come without any.
Answer Identify(const Call& call) {
  constexpr int32_t kKnownAlready = -3, kNoLegend = -5;
  const auto piece = Piece::Named(call);
  if (!piece) return CodedResult(kNoSuchPiece);
  if (piece->item._rarity != EEquipRarity::Legend) return CodedResult(kNoLegend);
  if (!piece->options.options->options.empty()) return CodedResult(kKnownAlready);
  // A whole new item of the kind is made, but only its drawn options are used; level, status and
  // runes of the piece stay. Identifying costs nothing, and the check above keeps options that are
  // already there from being drawn again.
  piece->options.options = MakeItem(call.world.random, piece->item._key).options->options;
  return WorkedOn(1, *piece);
}

// ---- Reforming ----

Answer Reform(const Call& call) {
  constexpr int32_t kLacksDust = -2, kNoSuchOption = -3, kTooDear = -4, kNotNow = -5;
  const auto piece = Piece::Named(call);
  if (!piece) return Result(kNoSuchPiece);
  auto& options = piece->options.options->options;
  // A negative index turns into a huge number by the cast, so the one comparison below refuses it
  // too.
  const auto index = static_cast<size_t>(call.Int("option_index"));
  if (index >= options.size()) return Result(kNoSuchOption);
  const auto gold = ReformGold(piece->item._item_level, piece->options.reform);
  const auto dust = ReformMaterials();
  // Drawn before anything is paid, so that a draw without a result costs nothing.
  const auto drawn = DrawOption(call.world.random, piece->item._key);
  if (!gold || !dust || !drawn) return Result(kNotNow);
  if (CountInBags(*call.hero, DustOf(piece->item)) < *dust) return Result(kLacksDust);
  if (!SpendGold(call.world, *call.hero, *gold)) return Result(kTooDear);
  TakeFromBags(*call.hero, DustOf(piece->item), *dust);
  // The new option takes the old one's place and is brought from level 0 to the level of the
  // piece.
  options[index] = ItemTool::AtLevel(*drawn, 0, piece->options.reinforce_level);
  // The count goes into the gold for the next reform; the rune Forgetting lowers it again.
  ++piece->options.reform;
  return ValueMap{{"result", 1}, {"item_options", engine::WriteJson(piece->options.ToMap())}};
}

AT_START {
  AddCommands({
      {"/item/reinforce_v3", ForHero(Reinforce)},
      {"/item/reinforce_grade_up", ForHero(GradeUp)},
      {"/item/fix", ForHero(Fix)},
      {"/item/item_unseal", ForHero(Unseal)},
      {"/item/identify", ForHero(Identify)},
      {"/item/reform", ForHero(Reform)},
  });
}

}  // namespace
}  // namespace server
