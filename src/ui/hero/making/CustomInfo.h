#pragma once
#include "tables/Character.h"

// A hero's looks: seven rows of the customizing table, and the colour that the three of hair share.
struct CustomInfo {
  using Row = const Table_Character_Customizing::Values*;

  int32_t _hair_color = 0;
  Row _hair_front = nullptr, _hair_mid = nullptr, _hair_back = nullptr;
  Row _eye = nullptr, _mouth = nullptr, _upper = nullptr, _lower = nullptr;

  // Gives the rows' keys in that order, which is the server's deco1 to deco7; 0 for a missing one.
  std::vector<int32_t> Keys() const;
};
