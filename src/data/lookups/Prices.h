#pragma once

// Prices that stand in no table. The server takes them, and the client shows them and books them.
namespace Prices {

// In soul stones.
inline constexpr int32_t kStageBoost = 10, kPlayerShopRefresh = 100;
// In gold.
inline constexpr int32_t kTailor = 1000;
// In items. A hero's new name costs one of these scrolls.
inline constexpr int32_t kNewName[] = {1353, 1322};

}  // namespace Prices
