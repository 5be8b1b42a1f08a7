#include "server/Clock.h"

#include <ctime>

#include "engine/value/DateTime.h"

using engine::DateTime;

namespace server {

Clock::Clock(int32_t ahead) {
  const std::time_t now = std::time(nullptr) + ahead;
  std::tm local{};
  localtime_r(&now, &local);
  _now = static_cast<int32_t>(now);
  _local = now + local.tm_gmtoff;
}

int32_t Clock::Month() const {
  const DateTime date = DateTime::FromSeconds(static_cast<double>(_local));
  return date.Year() * 12 + date.Month() - 1;
}

int32_t Clock::SecondsLeftOfMonth() const {
  const int32_t next = Month() + 1;
  return static_cast<int32_t>(DateTime(next / 12, next % 12 + 1, 1).Seconds() - static_cast<double>(_local));
}

}  // namespace server
