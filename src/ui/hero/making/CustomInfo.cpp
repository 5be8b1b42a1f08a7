/*
 * Holds the changes that can be made to a hero's looks, which are pointers to table rows plus one
 * hair colour. WearRandom, StepHairColor and StepPart each write a place through Part. The first
 * two change _hair_color and so end in DyeHair, which looks for the same hairstyles in the new
 * colour; StepPart instead passes over hair rows of another colour.
 */
#include "ui/hero/making/CustomInfo.h"

#include "data/lookups/Looks.h"
#include "engine/core/Random.h"

static constexpr ECharPartsType kHairPlaces[] = {ECharPartsType::Hair_Front, ECharPartsType::Hair_Mid,
                                                 ECharPartsType::Hair_Back};
static constexpr ECharPartsType kAllPlaces[] = {
    ECharPartsType::Hair_Front, ECharPartsType::Hair_Mid, ECharPartsType::Hair_Back, ECharPartsType::Eye,
    ECharPartsType::Mouth,      ECharPartsType::Upper,    ECharPartsType::Lower};

// The next one around the list that fits; `now` if there is none, or if that is not in the list.
template <class T>
static T Around(const std::vector<T>& list, T now, int32_t step, auto fits) {
  // An empty list also returns here, since find then gives 0 and the size is 0, so the modulo
  // below cannot divide by zero.
  size_t at = std::ranges::find(list, now) - list.begin();
  if (at == list.size()) return now;
  for (size_t tried = 0; tried < list.size(); ++tried) {
    // The size is added so that a step back from the start wraps: with 5 entries, (0 + 5 - 1) % 5
    // is 4.
    at = (at + list.size() + step) % list.size();
    if (fits(list[at])) return list[at];
  }
  return now;
}

std::vector<int32_t> CustomInfo::Keys() const {
  std::vector<int32_t> keys;
  for (const Row row : {_hair_front, _hair_mid, _hair_back, _eye, _mouth, _upper, _lower})
    keys.push_back(row ? row->_key : 0);
  return keys;
}

CustomInfo::Row& CustomInfo::Part(ECharPartsType place) {
  // The order must match ECharPartsType, whose places count from 1; at() throws for a value
  // outside 1 to 7.
  return *std::array{&_hair_front, &_hair_mid, &_hair_back, &_eye, &_mouth, &_upper, &_lower}.at(
      static_cast<size_t>(place) - 1);
}

void CustomInfo::WearRandom(engine::Random& random) {
  const auto one_of = [&]<class T>(const std::vector<T>& list) {
    // An empty list gives colour 0 or a null row.
    return list.empty() ? T() : list[random.Range(0, static_cast<int32_t>(list.size()))];
  };
  _hair_color = one_of(HairColors());
  for (const ECharPartsType place : kAllPlaces) Part(place) = one_of(HeroParts(place));
  DyeHair();
}

void CustomInfo::DyeHair() {
  // _Group identifies the style across colours. Where the style has no row in this colour, the old
  // row stays.
  for (const ECharPartsType place : kHairPlaces)
    if (const Row dyed = Part(place) ? FindHeroPart(place, _hair_color, Part(place)->_Group) : nullptr)
      Part(place) = dyed;
}

void CustomInfo::StepHairColor(int32_t step) {
  _hair_color = Around(HairColors(), _hair_color, step, [](int32_t) { return true; });
  DyeHair();
}

void CustomInfo::StepPart(ECharPartsType place, int32_t step) {
  const bool is_hair = std::ranges::count(kHairPlaces, place) > 0;
  // A hair row with _Color 0 goes with every hair colour.
  Part(place) = Around(HeroParts(place), Part(place), step,
                       [&](Row row) { return !is_hair || row->_Color == 0 || row->_Color == _hair_color; });
}
