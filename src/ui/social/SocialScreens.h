#pragma once
#include "core/text/OthersWords.h"
#include "core/text/UtilsText.h"
#include "engine/value/DateTime.h"
#include "records/Player.h"
#include "ui/items/ItemScreens.h"

// What the screens about other players have in common; only source files include this. Whatever somebody else has
// written goes through `Shown` on its way into a line.
namespace Social {

using ItemScreens::PlayedLevel;
using ItemScreens::ShowPart;

inline constexpr int32_t kSomethingWentWrong = 113;

// The inks of rows.
inline constexpr Color kPlain = Color::Hex(0xFFF6E0), kFaded = Color::Hex(0xB4AECB), kGreen = Color::Hex(0x8FE07A);

// "2024-05-01"; the number is in seconds since 1970, and shown in local time.
std::string DayText(const engine::DateTime& date);
std::string DayText(int32_t seconds);

// Cuts and cleans a line for the chat or the megaphone.
std::string CleanSpeech(std::string_view typed);
// Keeps the first `longest` letters.
std::string Cut(std::string_view text, size_t longest);

// Gives the value under `key` of a map from outside; nothing if it has none, or is no map.
const engine::Value& ValueAt(const engine::Value& map, std::string_view key);

// Calls a callback that is good for one call, and forgets it first.
template <class... Values>
void CallOnce(std::function<void(Values...)>& callback, std::type_identity_t<Values>... values) {
  if (const auto once = std::exchange(callback, nullptr)) once(values...);
}

}  // namespace Social
