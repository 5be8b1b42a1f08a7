#pragma once

namespace server {

inline constexpr int32_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour, kWeek = 7 * kDay;  // seconds

// The time of a world: this machine's, and ahead of it by what journeys and tests have skipped. Days begin at local
// midnight, weeks on Monday.
class Clock {
 public:
  explicit Clock(int32_t ahead = 0);

  int32_t Now() const { return _now; }  // seconds since 1970
  // Each counts up by one, from some time long ago.
  int32_t Day() const { return static_cast<int32_t>(_local / kDay); }
  int32_t Week() const { return (Day() + kDaysBeforeThursday) / 7; }
  int32_t Month() const;

  int32_t SecondsOfToday() const { return static_cast<int32_t>(_local % kDay); }
  int32_t SecondsLeftOfDay() const { return kDay - SecondsOfToday(); }
  int32_t SecondsLeftOfWeek() const { return (6 - (Day() + kDaysBeforeThursday) % 7) * kDay + SecondsLeftOfDay(); }
  int32_t SecondsLeftOfMonth() const;
  // A time as a clock in this machine's time zone shows it.
  int32_t ToLocal(int32_t time) const { return static_cast<int32_t>(time + _local - _now); }
  // 0 for a time that has passed.
  int32_t SecondsUntil(int32_t time) const { return std::max(time, _now) - _now; }
  // The same for the end of a wait that lasts no longer than `pause`. One that is further off was set by a clock that
  // went wrong and has been put right: nobody waits for that.
  int32_t SecondsUntil(int32_t time, int32_t pause) const {
    return SecondsUntil(time) > pause ? 0 : SecondsUntil(time);
  }

 private:
  static constexpr int32_t kDaysBeforeThursday = 3;  // the first day of 1970 was one

  int32_t _now;
  int64_t _local;  // the same in this machine's time zone
};

// Has all clocks take this for the machine's time, in seconds since 1970, and its time zone to lie so many seconds east
// of UTC; 0 ends it. For journeys and tests, which must not depend on when and where they run.
void PretendTime(int64_t now, int32_t utc_offset = 0);
// The time at which they begin: far from the end of a day, a week and a month.
inline constexpr int64_t kWednesdayNoon = 1'773'230'400;

}  // namespace server
