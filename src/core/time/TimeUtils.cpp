/*
 * Turns counts of seconds into countdown texts, and also gives timestamps and delayed calls. Both
 * families of countdowns end in the same helpers: InUnits chooses a unit and its word, while
 * MinutesAndSeconds and ClockText write digits. Where Utils passes tick - 1 as the length to
 * choose by, a larger unit starts one second later than in TimeUtils. The words are fetched
 * through Wording at each call, so the text tables must have put themselves in before.
 */
#include "core/time/TimeUtils.h"

#include "core/text/Wording.h"
#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"

using engine::Format;
using engine::Task;

namespace {

constexpr int32_t kMinute = 60, kHour = 3600, kDay = 86400;
constexpr int32_t kLeft = 534, kDays = 535, kHours = 536, kMinutes = 537, kSeconds = 538, kNoneLeft = 539;

std::string Word(int32_t key) { return Wording::Instance().GetString(key); }

// `tick` in the largest unit that fits into `length` seconds: "3", `between` and the unit's word.
std::string InUnits(int64_t tick, int64_t length, std::string_view between = "") {
  // Only the choice of the unit depends on `length`; the number comes from `tick`, and its
  // remainder is dropped: 90000 seconds give 1 and the word for days. Whatever is below a minute,
  // negative values included, counts in seconds.
  const auto [unit, word] = length >= kDay      ? std::pair(kDay, kDays)
                            : length >= kHour   ? std::pair(kHour, kHours)
                            : length >= kMinute ? std::pair(kMinute, kMinutes)
                                                : std::pair(1, kSeconds);
  return Format("{0}{1}{2}", tick / unit, between, Word(word));
}
std::string InUnits(int64_t tick) { return InUnits(tick, tick, " "); }

// "59:59"; with more than an hour in `tick` the minutes go on: "120:00".
std::string MinutesAndSeconds(int32_t tick, std::string_view between = ":") {
  // A negative tick would bring a minus sign into the text, so the functions of TimeUtils clamp or
  // sort it out before they call this.
  return Format("{0:00}{1}{2:00}", tick / kMinute, between, tick % kMinute);
}
std::string ClockText(int32_t tick, std::string_view between = ":") {
  // 5025 seconds are 1 hour and 1425 seconds, which gives "01:23:45". Hours are not wrapped into
  // days.
  return Format("{0:00}{1}{2}", tick / kHour, between, MinutesAndSeconds(tick % kHour, between));
}

}  // namespace

namespace TimeUtils {

int32_t GetCurrentTimestamp() {
  return engine::ToInt32(static_cast<double>(engine::Engine::Current().clock.LocalMilliseconds()) / 1000);
}
int32_t GetTimestamp(const engine::DateTime& dateTime) { return engine::ToInt32(dateTime.Seconds()); }
int32_t GetTimestampSubtract(const engine::DateTime& date_1, const engine::DateTime& date_2) {
  return engine::ToInt32(date_1 - date_2);
}

std::string GetRemainTimeString(int64_t tick, std::optional<std::string_view> postString) {
  // Comes before the look at postString, so at 0 or less the text is this one word either way.
  if (tick < 1) return Word(kNoneLeft);
  return postString ? InUnits(tick) : InUnits(tick) + " " + Word(kLeft);
}
std::string GetRemainTimeString(int32_t, int32_t end) {
  // The start has no influence. The subtraction is done in 64 bits, so that timestamps far apart
  // cannot overflow.
  return GetRemainTimeString(int64_t{end} - GetCurrentTimestamp());
}
std::string GetRemainTimeString_2(int32_t tick) {
  // 3600 already shows one hour in words, 3599 still "59:59", and anything negative "00:00".
  return tick >= kHour ? InUnits(tick) : MinutesAndSeconds(std::max(tick, 0));
}
std::string GetRemainTimeString_3(int32_t tick) {
  return tick >= kHour ? InUnits(tick) : MinutesAndSeconds(std::max(tick, 0), " : ");
}
// The remainder throws whole hours away: 3725 becomes 125 and shows "02:05".
std::string GetRemainTimeString_4(int32_t tick) { return MinutesAndSeconds(std::max(tick, 0) % kHour); }
std::string GetRemainTimeString_5(int32_t tick) {
  // Negative values take the long form and show "00:00:00", while 0 shows "00:00".
  return tick < 0 || tick >= kHour ? ClockText(std::max(tick, 0)) : MinutesAndSeconds(tick);
}
std::string GetRemainTimeString_6(int32_t tick) {
  if (tick < 1) return "";
  // Giving the length as well selects the overload whose `between` is empty, so number and word
  // stand without a space.
  return tick >= kHour ? InUnits(tick, tick) : MinutesAndSeconds(tick);
}
std::string GetRemainTimeString_7(int32_t tick) { return ClockText(std::max(tick, 0), " : "); }
std::string GetRemainTimeString_8(int32_t tick) { return ClockText(std::max(tick, 0)); }
std::string GetRemainTimeString_9(int32_t tick) { return MinutesAndSeconds(std::max(tick, 0) % kHour, " : "); }
std::string GetRemainTimeString_10(int64_t tick) { return tick < kMinute ? "" : InUnits(tick); }
std::string GetRemainTimeString_11(int64_t tick) { return InUnits(tick); }
std::string GetRemainTimeString_12(int32_t tick) {
  if (tick < 0) return "00:00";
  // Seconds are not shown: 1799 gives "29", and 5400 gives "01:30".
  return tick < kHour ? Format("{0:00}", tick / kMinute) : ConvertTimeString::ConvertToTimeStringWithHours(tick);
}

}  // namespace TimeUtils

namespace ConvertTimeString {

std::string ConvertToTimeString(int32_t time) { return MinutesAndSeconds(time); }
std::string ConvertToTimeStringWithHours(int32_t time) {
  return Format("{0:00}:{1:00}", time / kHour, time % kHour / kMinute);
}
std::string ConvertToTimeStringWithHours(float time) { return ConvertToTimeStringWithHours(engine::ToInt32(time)); }

}  // namespace ConvertTimeString

namespace Utils {
namespace {

// Takes onEvent by value, so that the coroutine's own frame keeps it alive until the wait is over.
// Both delayed calls below share this and differ only in how they make `delay`.
Task<> Call(engine::Unowned, engine::Seconds delay, std::function<void()> onEvent) {
  co_await delay;
  if (onEvent) onEvent();
}

Task<> Wait(engine::Unowned, float time) {
  const engine::Clock& clock = engine::Engine::Current().clock;
  // The end is fixed once, so uneven frames do not add up to an error. The lambda may refer to
  // these locals because they live in the coroutine's frame while it is suspended.
  const double end = clock.real_time + time;
  co_await engine::Until([&] { return clock.real_time >= end; });
}

}  // namespace

int32_t ToTimestamp(const engine::DateTime& value) { return TimeUtils::GetTimestamp(value); }
engine::DateTime ToDateTime(double unixTimeStamp) { return engine::DateTime::FromSeconds(unixTimeStamp); }

std::string GetRemainTimeString(int64_t tick, std::optional<std::string_view> postString) {
  if (tick < 1) return Word(kNoneLeft);
  // Exactly 86400 seconds are measured by 86399 and so read as 24 hours; 86401 is the first value
  // to read as 1 day.
  return InUnits(tick, tick - 1) + " " + (postString ? std::string(*postString) : Word(kLeft));
}
std::string GetRemainTimeString(int32_t, int32_t end, std::string_view postString) {
  return GetRemainTimeString(int64_t{end} - GetCurrentTimestamp(), postString);
}
std::string GetRemainTimeString_2(int32_t tick) {
  // The comparison has to fit the tick - 1 beside it: 3600 shows "60:00", and 3601 chooses by
  // 3600, which is just enough for the unit of hours.
  return tick > kHour ? InUnits(tick, tick - 1) : MinutesAndSeconds(tick);
}
std::string GetRemainTimeString_3(int32_t tick) {
  return tick > kHour ? InUnits(tick, tick - 1) : MinutesAndSeconds(tick, " : ");
}
std::string GetRemainTimeString_4(int32_t tick) { return MinutesAndSeconds(tick); }
std::string GetRemainTimeString_5(int32_t tick) {
  if (tick < kHour) return MinutesAndSeconds(tick);
  // Hours get no leading zero: 7325 gives "2:02:05".
  return Format("{0}:{1}", tick / kHour, MinutesAndSeconds(tick % kHour));
}

Task<> DelayCall(float delay, std::function<void()> onEvent) {
  return Call({}, engine::Seconds(delay), std::move(onEvent));
}
Task<> DelayCall_RealTime(float delay, std::function<void()> onEvent) {
  return Call({}, engine::RealSeconds(delay), std::move(onEvent));
}
Task<> WaitForRealSeconds(float time) { return Wait({}, time); }

}  // namespace Utils
