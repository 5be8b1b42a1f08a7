#pragma once

// What a house costs, and with which of the two cases it comes.
struct HouseOffer {
  int32_t gold, soul_stones;
  bool has_bookcase, has_decocase;
};
// By their types, from 0.
inline constexpr HouseOffer kHouseOffers[] = {
    {220'000, 500, true, true}, {240'000, 300, true, false}, {240'000, 300, false, true}, {250'000, 0, false, false}};

// A case grows by pages, which are bought with soul stones.
inline constexpr int32_t kCasePagePrice = 300, kMostCasePages = 9;
