// Pets, which are rented for soul stones.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "server/Command.h"
#include "server/rules/Pets.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

namespace server {
namespace {

// The book holds just a time of ending for each pet, so the records are built for the answer and
// not stored. Pets whose time is over are listed too.
engine::ValueList ListPets(World& world, const HeroRecord& hero) {
  engine::ValueList list;
  for (const auto& [pet_id, until] : world.Book<Pets>(hero).until) {
    DBGame_tb_player_pet pet;
    pet.id = pet.pet_id = pet_id;
    pet.player_id = hero.id;
    // The book's times are on the scale of clock.Now(); the date alone is turned into local time.
    pet.finish_date = engine::DateTime::FromSeconds(world.clock.ToLocal(until));
    pet.remainsec = world.clock.SecondsUntil(until);
    list.push_back(pet.ToMap());
  }
  return list;
}

Answer GetPets(const Call& call) { return Result(ListPets(call.world, *call.hero)); }

Answer CallPet(const Call& call) {
  constexpr int32_t kNotRented = 0, kTimeIsOver = -1;
  const int32_t pet_id = call.Int("pet_id");
  const auto& pets = call.world.Book<Pets>(*call.hero).until;
  // A pet_id of 0 skips both tests and leaves the hero without a pet. For others this test must
  // come first, as at() throws for a pet that is not in the book.
  if (pet_id != 0 && !pets.contains(pet_id)) return Result(kNotRented);
  if (pet_id != 0 && pets.at(pet_id) <= call.world.clock.Now()) return Result(kTimeIsOver);
  call.hero->pet_id = pet_id;
  return Result(1);
}

Answer RentPet(const Call& call) {
  constexpr int32_t kNotOnOffer = -2, kLongEnough = -3, kLacksSoulStones = -4;
  static const std::map<int32_t, GlobalConstant> kPrices{{6, Constants::PetFor6Hours},
                                                         {10 * 24, Constants::PetFor10Days},
                                                         {30 * 24, Constants::PetFor30Days}};  // by hours
  const auto* pet = Table_Item_Pet::GetItem(call.Int("item_id"));
  // The duration must be exactly one of the keys: 6, 240 or 720 hours. A price below 1 takes that
  // duration off offer.
  const auto price = kPrices.find(call.Int("duration_hour"));
  if (!pet || price == kPrices.end() || price->second.Whole() < 1) return Result(kNotOnOffer);
  const auto& pets = call.world.Book<Pets>(*call.hero).until;
  // What counts is the time left before this rental: with 364 days left, another 30 can still be
  // rented.
  if (pets.contains(pet->_key) && call.world.clock.SecondsUntil(pets.at(pet->_key)) > 365 * kDay)
    return Result(kLongEnough);
  // Paying is the last check, so the refusals above cost nothing.
  if (!SpendSoulStones(call.account, price->second.Whole())) return Result(kLacksSoulStones);
  KeepPet(call.world, *call.hero, pet->_key, price->first);
  return Result(1);
}

AT_START {
  AddCommands({{"/pets", ForHero(GetPets)}, {"/pet/set", ForHero(CallPet)}, {"/item/soulpaid/buy", ForHero(RentPet)}});
  Whenever().loading.Add(
      [](World& world, HeroRecord& hero, engine::ValueMap& map) { map["pets"] = ListPets(world, hero); });
  Whenever().seasoning.Add([](World& world, HeroRecord& hero) {
    // The time is set, not added, so whatever the pet had left is replaced by 30 days from now.
    world.Book<Pets>(hero).until[9102 /* The Inn's Cat */] = world.clock.Now() + 30 * kDay;
  });
}

}  // namespace
}  // namespace server
