#pragma once
#include "tables/Character.h"

namespace engine {
class Random;
}

// A hero's looks: seven rows of the customizing table, and the colour that the three of hair share.
struct CustomInfo {
  using Row = const Table_Character_Customizing::Values*;

  int32_t _hair_color = 0;
  Row _hair_front = nullptr, _hair_mid = nullptr, _hair_back = nullptr;
  Row _eye = nullptr, _mouth = nullptr, _upper = nullptr, _lower = nullptr;

  // Gives the rows' keys in that order, which is the server's deco1 to deco7; 0 for a missing one.
  std::vector<int32_t> Keys() const;
  Row& Part(ECharPartsType place);

  // Draws a colour, and a style for every place; hair takes that colour where its style comes in it.
  void WearRandom(engine::Random& random);
  // Goes to the next (1) or the previous (-1) colour, around the list; the hair keeps its styles.
  void StepHairColor(int32_t step);
  // The same for the rows of one place. Hair skips what does not come in its colour.
  void StepPart(ECharPartsType place, int32_t step);

 private:
  void DyeHair();
};
