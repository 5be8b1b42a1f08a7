/*
 * Takes one reading of the time, real or pretended, and works out calendar months from it. _local
 * is _now shifted by the UTC offset, and the month methods use _local alone.
 */
#include "server/Clock.h"

#include <atomic>
#include <ctime>

#include "engine/value/DateTime.h"

using engine::DateTime;

namespace server {

static std::atomic<std::time_t> g_pretended_time = 0;
static std::atomic<int32_t> g_pretended_offset = 0;

void PretendTime(int64_t now, int32_t utc_offset) {
  // Stored before the time, so a Clock that sees the new time does not pair it with the earlier
  // offset.
  g_pretended_offset = utc_offset;
  g_pretended_time = now;
}

Clock::Clock(int32_t ahead) {
  const std::time_t pretended = g_pretended_time;
  const std::time_t now = (pretended != 0 ? pretended : std::time(nullptr)) + ahead;
  std::tm local{};
  if (pretended == 0) localtime_r(&now, &local);
  _now = static_cast<int32_t>(now);
  _local = now + (pretended == 0 ? local.tm_gmtoff : g_pretended_offset.load());
}

int32_t Clock::Month() const {
  const DateTime date = DateTime::FromSeconds(static_cast<double>(_local));
  // Numbers months without a gap between years: December 2024 is 24299, and 24300 splits back into
  // 2025 and month 1.
  return date.Year() * 12 + date.Month() - 1;
}

int32_t Clock::SecondsLeftOfMonth() const {
  const int32_t next = Month() + 1;
  return static_cast<int32_t>(DateTime(next / 12, next % 12 + 1, 1).Seconds() - static_cast<double>(_local));
}

}  // namespace server
