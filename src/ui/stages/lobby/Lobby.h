#pragma once
#include "data/lookups/Constants.h"
#include "ui/framework/Widgets.h"

// What the lobbies of the league, the raid and the mine have in common. Their widgets stand in
// content/ui/widgets/lobbies.xml.
namespace Lobby {

// What slides in from the side or from below starts so far away.
inline constexpr float kScreenWidth = 720, kScreenHeight = 1280;

// Writes a number with its thousands apart.
std::string Grouped(int64_t number);
// Tells whether the hero has the level that a mode asks for.
bool HasLevel(const GlobalConstant& level);
// The same, and tells the player when it has not.
bool CheckLevel(const GlobalConstant& level);
// Tells whether the account has so many soul stones, and tells the player when it has not.
bool CheckSoulStones(int32_t price);
// Tells whether the bags hold so many of an item, and tells the player when they do not.
bool CheckItems(int32_t item_id, int32_t count);

// Lets a widget hop where it stands.
engine::Tween Hop(SceneObject& widget, int32_t times);

// When the day ends, in the server's time.
int64_t EndOfToday();
// Whether the day with this end still goes on, however long the device has slept.
bool IsStillToday(int64_t end);

// Lays a list out, and scrolls it: 1 is its top, 0 its end.
void ScrollTo(ScrollView& list, float position);

}  // namespace Lobby
