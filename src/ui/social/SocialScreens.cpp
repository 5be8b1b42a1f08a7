/*
 * Small helpers for the social screens: dates as text, cutting and cleaning typed lines, and
 * looking up values in maps from outside.
 */
#include "ui/social/SocialScreens.h"

#include "core/GameUtils.h"

namespace Social {

std::string DayText(const engine::DateTime& date) { return date.Format("yyyy-MM-dd"); }
std::string DayText(int32_t seconds) { return DayText(GameUtils::ToDateTime(seconds)); }

std::string Cut(std::string_view text, size_t longest) { return std::string(engine::CutText(text, 0, longest)); }

std::string CleanSpeech(std::string_view typed) {
  constexpr size_t kLongestSpeech = 128;
  return Utils::CleanWords(Cut(typed, kLongestSpeech));
}

const engine::Value& ValueAt(const engine::Value& map, std::string_view key) {
  // Shared and static, so that the reference returned for a missing key stays valid after the
  // call.
  static const engine::Value nothing;
  const engine::Value* found = map.Map() ? map.Map()->Find(key) : nullptr;
  return found ? *found : nothing;
}

}  // namespace Social
