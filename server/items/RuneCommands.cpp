// Engraving, and what each rune does to a piece.
#include "core/AtStart.h"
#include "data/lookups/Production.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Json.h"
#include "server/Command.h"
#include "server/items/Piece.h"
#include "server/rules/Wealth.h"

namespace server {
namespace {

// clang-format off
enum class Rune : int32_t {
  // The numbers run on from 7001 without a gap, up to Crown at 7017. `Engrave` casts an item key
  // to this type, so a name put in the middle would shift all that follow it.
  Room = 7001, Rain, Thorns, Bark, Roots, Anvil, Name, Blank, Forgetting, Morning, Storms, Brambles, CurseBreaker,
  Freedom, Fang, SecondFang, Crown
};
// clang-format on

// One rune being worked into one piece. Each of its operations gives false, and changes nothing, when the rune would
// be of no use.
struct Engraving {
  engine::Random& random;
  const Piece& piece;
  Rune rune;

  bool Has(Rune other) const { return piece.options.runes->HasRune(static_cast<int32_t>(other)); }
  // The two fangs are drawn anew in their old place.
  bool TakesRoom() const { return !((rune == Rune::Fang || rune == Rune::SecondFang) && Has(rune)); }

  bool Remove(Rune other) const {
    return std::erase_if(piece.options.runes->options,
                         [&](const auto& each) { return each->_rune == static_cast<int32_t>(other); }) > 0;
  }

  // True in every case, so that it can close a chain of conditions in `Apply`.
  bool Add(const Table_Item_Equipment_RandOption::Values* option = nullptr, int32_t value = 0) const {
    // The old fang goes first, or the piece would bear the same rune twice.
    if (!TakesRoom()) Remove(rune);
    auto engraved = std::make_shared<DBRuneOption>();
    engraved->_rune = static_cast<int32_t>(rune);
    engraved->_tableInfo = option;
    engraved->_value = value;
    piece.options.runes->options.push_back(std::move(engraved));
    return true;
  }

  // Draws one of these kinds, `times` as strong as a piece could have it by itself.
  bool AddOption(std::initializer_list<EEquipOption> kinds, int32_t times = 1) const {
    std::vector<const Table_Item_Equipment_RandOption::Values*> rows;
    for (const auto* row : Table_Item_Equipment_RandOption::_list)
      if (std::ranges::count(kinds, row->_equip_option) > 0) rows.push_back(row);
    const auto* row = DrawOne(rows, random);
    // Without a drawn row nothing is added, and the rune counts as useless. Otherwise a drawn 4
    // with `times` 3 is engraved as 12.
    return row && Add(row, times * DrawOptionValue(random, row->_key, piece.item._key));
  }

  bool Apply(const HeroRecord& hero) const {
    using enum EEquipOption;
    constexpr int32_t kMostRoom = 20, kAsForged = 7;
    // Stores the value and tells whether it differs from the old one. At a `rune_cost` of 20, Room
    // draws 21 or 22, is held to 20, and so gives false.
    const auto change = [](auto& field, auto value) { return std::exchange(field, value) != value; };
    DBGame_tb_item_option& options = piece.options;
    switch (rune) {
      case Rune::Room:
        return change(options.rune_cost, std::min(options.rune_cost + random.RangeInclusive(1, 2), kMostRoom));
      case Rune::Rain: return !std::exchange(options.runes->options, {}).empty();
      case Rune::Thorns: return AddOption({Phy_Att, Mag_Att, CriChance, Accuracy});
      case Rune::Bark: return AddOption({Phy_Def, Mag_Def, Hp, DodChance});
      case Rune::Roots: return AddOption({Str, Wis, Luk});
      case Rune::Storms: return AddOption({Phy_Att, Mag_Att, Str, Int, Hp}, 3);
      case Rune::Fang: return AddOption({Phy_AttRate, Mag_AttRate, CriDmgRate, HpRate}, 3);
      case Rune::SecondFang: return Has(Rune::Fang) && Add(nullptr, random.RangeInclusive(10, 50));  // percent
      case Rune::Name: return change(options.maker, hero.name);
      case Rune::Blank: return change(options.maker, std::string());
      // Never falls below 0: a count of 3 less a drawn 5 becomes 0, and at 0 the rune is of no
      // use.
      case Rune::Forgetting: return change(options.reform, std::max(options.reform - random.RangeInclusive(1, 5), 0));
      // Only a status above 7 is brought down to it; a lower one stays, and the rune is refused.
      case Rune::Morning: return change(options.status, std::min(options.status, kAsForged));
      // The chain stops at its first success, so one rune lifts one thing: the Crown, else the
      // Brambles, else the curse.
      case Rune::CurseBreaker: return Remove(Rune::Crown) || Remove(Rune::Brambles) || change(options.cursed, 0);
      case Rune::Anvil:
      case Rune::Brambles:
      case Rune::Freedom:
      // These four carry neither option nor value, and a piece takes each of them once.
      case Rune::Crown: return !Has(rune) && Add();
    }
    return false;
  }
};

// Gold and rune are taken only after `Apply` has succeeded, so a refusal costs nothing. The gold
// is therefore compared beforehand and spent at the end.
Answer Engrave(const Call& call) {
  constexpr int32_t kNoPiece = -1, kNoRune = -2, kTooDear = -4, kNoRoom = -5, kOfNoUse = -6;
  HeroRecord& hero = *call.hero;
  const auto piece = Piece::Named(call);
  if (!piece) return Result(kNoPiece);
  const auto* rune = Table_Item_Rune::GetItem(call.Int("rune_id"));
  if (!rune || CountInBags(hero, rune->_key) < 1) return Result(kNoRune);
  if (hero.gold < EngraveGold(piece->item)) return Result(kTooDear);

  const Engraving engraving{call.world.random, *piece, static_cast<Rune>(rune->_key)};
  const int32_t room = piece->options.rune_cost - piece->options.runes->Cost();
  // A fang that is drawn anew needs no further room. Room below zero counts as zero: with a
  // `rune_cost` of 5 and runes worth 7, a rune that costs 0 still fits, one that costs 1 does not.
  if (engraving.TakesRoom() && rune->_cost > std::max(room, 0)) return Result(kNoRoom);
  if (!engraving.Apply(hero)) return Result(kOfNoUse);
  SpendGold(call.world, hero, EngraveGold(piece->item));
  TakeFromBags(hero, rune->_key, 1);
  NoteService(hero, EQuestType::Item_Use, rune->_key);
  return engine::ValueMap{{"result", 1}, {"item_options", engine::WriteJson(piece->options.ToMap())}};
}

AT_START { AddCommands({{"/item/engrave", ForHero(Engrave)}}); }

}  // namespace
}  // namespace server
