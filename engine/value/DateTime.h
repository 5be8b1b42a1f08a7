#pragma once

namespace engine {

// A calendar date with a time of day, to the millisecond. It says nothing of its time zone: two are compared
// and subtracted as they are written.
class DateTime {
 public:
  DateTime() = default;  // 0001-01-01 00:00:00
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  // Seconds from 1970-01-01 00:00:00 to here.
  static DateTime FromSeconds(double seconds);
  double Seconds() const { return static_cast<double>(_milliseconds) / 1000; }

  int Year() const;
  int Month() const;      // 1 to 12
  int Day() const;        // 1 to 31
  int DayOfWeek() const;  // 0 is Sunday
  int Hour() const;
  int Minute() const;
  int Second() const;
  DateTime Date() const;  // the same day at 00:00:00

  DateTime AddSeconds(double seconds) const;
  DateTime AddDays(double days) const { return AddSeconds(days * 86400); }
  // Seconds from `other` to here.
  double operator-(const DateTime& other) const;
  auto operator<=>(const DateTime& other) const = default;

  // From world time to the device's clock and back.
  DateTime ToLocal() const;
  DateTime ToUtc() const;

  // By a pattern of yyyy, MM, dd, HH, mm and ss; also M, d, H, m and s without a leading zero, h or hh with
  // tt for clocks of twelve hours, and fff for milliseconds. Everything else stands for itself.
  std::string Format(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
  // The forms that servers send: year, month and day, by themselves or with a time of day after a blank or a
  // T.
  static std::optional<DateTime> Parse(std::string_view text);

 private:
  int64_t _milliseconds = -62135596800000;  // since 1970-01-01 00:00:00
};

}  // namespace engine
