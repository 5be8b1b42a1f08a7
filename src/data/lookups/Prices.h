#pragma once

// Prices that stand in no table. The server takes them, and the client shows them and books them.
namespace Prices {

// In soul stones.
inline constexpr int32_t kStageBoost = 10, kPlayerShopRefresh = 100;
// In gold.
inline constexpr int32_t kTailor = 1000;

}  // namespace Prices
