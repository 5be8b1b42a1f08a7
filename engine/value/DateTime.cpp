/*
 * Keeps a date as one count of milliseconds and works out years, hours and the rest from it on
 * demand. Sums go through FromSeconds, which rounds to a millisecond and stays within the years 1
 * to 9999. Format and the Parse with a pattern split that pattern with the same NextField, so both
 * understand it alike; the other Parse tidies its text and tries three patterns on it.
 */
#include "engine/value/DateTime.h"

#include <ctime>

#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

namespace engine {
namespace {

using std::chrono::milliseconds;
constexpr int64_t kDay = 86400000;
constexpr int64_t kFirst = -62135596800000, kLast = 253402300799999;  // year 1 to the end of year 9999

std::chrono::year_month_day Calendar(int64_t time) {
  // Rounds down, not towards zero: -1 is still 1969-12-31.
  return std::chrono::floor<std::chrono::days>(std::chrono::sys_time<milliseconds>(milliseconds(time)));
}

// A run of one of the letters that stand for a part of the date, or any single character.
struct Field {
  char letter;
  size_t length;
};

// Takes the first field or single character off `pattern`.
Field NextField(std::string_view& pattern) {
  Field field{pattern[0], 1};
  if (std::string_view("yMdHhmstf").find(field.letter) != std::string_view::npos)
    field.length = std::min(pattern.find_first_not_of(field.letter), pattern.size());
  pattern.remove_prefix(field.length);
  return field;
}

// Takes one to `most` digits off `text`.
bool TakeNumber(std::string_view& text, size_t most, int& number) {
  // Both searches may run off the end, so the length is held to what the text has. Signs are not
  // digits, so no number comes out negative.
  const size_t length = std::min(text.substr(0, most).find_first_not_of("0123456789"), std::min(text.size(), most));
  if (length == 0) return false;
  // Callers ask for nine digits at most, which fit an int.
  number = *ParseInt32(text.substr(0, length));
  text.remove_prefix(length);
  return true;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  const std::chrono::sys_days date = std::chrono::year(year) / month / day;
  // Nothing is checked here: hour 24 is midnight of the next day. The 60ll makes the sum 64 bits
  // wide.
  _milliseconds = date.time_since_epoch().count() * kDay + ((hour * 60ll + minute) * 60 + second) * 1000;
}

DateTime DateTime::FromSeconds(double seconds) {
  DateTime time;
  time._milliseconds = std::clamp(ToInt64(RoundToEven(seconds * 1000)), kFirst, kLast);
  return time;
}

int DateTime::Year() const { return static_cast<int>(Calendar(_milliseconds).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar(_milliseconds).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(_milliseconds).day())); }
// Day 0, the first of year 1, was a Monday, hence the 1. For 1970-01-01 it is (719162 + 1) % 7 =
// 4, a Thursday.
int DateTime::DayOfWeek() const { return static_cast<int>(((_milliseconds - kFirst) / kDay + 1) % 7); }
// Counting from kFirst keeps the dividend from going negative before 1970, where / and % would
// round the wrong way.
int DateTime::Hour() const { return static_cast<int>((_milliseconds - kFirst) / 3600000 % 24); }
int DateTime::Minute() const { return static_cast<int>((_milliseconds - kFirst) / 60000 % 60); }
int DateTime::Second() const { return static_cast<int>((_milliseconds - kFirst) / 1000 % 60); }

DateTime DateTime::Date() const { return DateTime(Year(), Month(), Day()); }
DateTime DateTime::AddSeconds(double seconds) const {
  // Even in the year 9999 a double of seconds is finer than a millisecond, so rounding brings back
  // the exact count.
  return FromSeconds(static_cast<double>(_milliseconds) / 1000 + seconds);
}
double DateTime::operator-(const DateTime& other) const {
  return static_cast<double>(_milliseconds - other._milliseconds) / 1000;
}

DateTime DateTime::ToLocal() const {
  // Only the offset from UTC at this moment, summer time included, is taken from the system. It is
  // added to the full value, so the milliseconds survive.
  const time_t time = static_cast<time_t>(std::floor(Seconds()));
  tm local{};
  localtime_r(&time, &local);
  return AddSeconds(static_cast<double>(local.tm_gmtoff));
}

DateTime DateTime::ToUtc() const {
  tm local{};
  local.tm_year = Year() - 1900, local.tm_mon = Month() - 1, local.tm_mday = Day();
  // With -1, mktime itself finds out whether summer time holds, and fills in tm_gmtoff. An hour
  // that the clocks go through twice has two answers, and mktime picks one.
  local.tm_hour = Hour(), local.tm_min = Minute(), local.tm_sec = Second(), local.tm_isdst = -1;
  mktime(&local);
  return AddSeconds(-static_cast<double>(local.tm_gmtoff));
}

std::string DateTime::Format(std::string_view pattern) const {
  std::string text;
  const auto number = [&](int value, size_t digits) {
    const std::string written = std::to_string(value);
    // Pads with zeros but never cuts: 7 in two digits is "07", and 15 in one is "15".
    text.append(digits > written.size() ? digits - written.size() : 0, '0').append(written);
  };
  while (!pattern.empty()) {
    const Field field = NextField(pattern);
    switch (field.letter) {
      case 'y': number(field.length < 3 ? Year() % 100 : Year(), field.length); break;
      case 'M': number(Month(), field.length); break;
      case 'd': number(Day(), field.length); break;
      case 'H': number(Hour(), field.length); break;
      // Hour 0 gives 11 % 12 + 1 = 12, and hour 13 gives 24 % 12 + 1 = 1.
      case 'h': number((Hour() + 11) % 12 + 1, field.length); break;
      case 'm': number(Minute(), field.length); break;
      case 's': number(Second(), field.length); break;
      case 'f': number(static_cast<int>((_milliseconds - kFirst) % 1000), 3); break;
      case 't': text += Hour() < 12 ? "AM" : "PM"; break;
      default: text += field.letter;
    }
  }
  return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, thousandth = 0;
  bool afternoon = false, twelve = false;
  while (!pattern.empty()) {
    const Field field = NextField(pattern);
    // A single M must still read "12", hence at least two. The upper bound matters where fields
    // touch: in yyyyMMdd the year stops after four digits.
    const size_t digits = std::clamp(field.length, size_t{2}, size_t{9});
    bool good = true;
    switch (field.letter) {
      case 'y':
        good = TakeNumber(text, digits, year);
        // Short years belong to this century: "24" is 2024.
        if (field.length < 3) year += 2000;
        break;
      case 'M': good = TakeNumber(text, digits, month); break;
      case 'd': good = TakeNumber(text, digits, day); break;
      case 'h': twelve = true; [[fallthrough]];
      case 'H': good = TakeNumber(text, digits, hour); break;
      case 'm': good = TakeNumber(text, digits, minute); break;
      case 's': good = TakeNumber(text, digits, second); break;
      case 'f': good = TakeNumber(text, 3, thousandth); break;
      case 't':
        afternoon = text.starts_with("PM");
        good = afternoon || text.starts_with("AM");
        text.remove_prefix(good ? 2 : 0);
        break;
      default: good = text.starts_with(field.letter); text.remove_prefix(good ? 1 : 0);
    }
    if (!good) return std::nullopt;
  }
  // 12 AM becomes 0, 12 PM becomes 12 and 1 PM becomes 13.
  if (twelve) hour = hour % 12 + (afternoon ? 12 : 0);
  // Text left over is refused. The year is checked before it reaches std::chrono::year, which
  // holds only 16 bits.
  const bool valid = text.empty() && year >= 1 && year <= 9999 && (std::chrono::year(year) / month / day).ok() &&
                     hour < 24 && minute < 60 && second < 60;
  if (!valid) return std::nullopt;
  return DateTime(year, month, day, hour, minute, second).AddSeconds(thousandth / 1000.0);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  std::string plain(Trim(text));
  if (plain.ends_with('Z')) plain.pop_back();
  double fraction = 0;
  // The search starts behind the date and its T or blank, since dots may also part the date, as in
  // 2024.01.15. From "10:20:30.5" it cuts ".5" and reads "0.5".
  if (const size_t point = plain.find('.', 11); point != std::string::npos) {
    const std::optional<double> read = ParseDouble("0" + plain.substr(point));
    if (!read) return std::nullopt;
    fraction = *read;
    plain.resize(point);
  }
  for (char& letter : plain) letter = letter == '/' || letter == '.' ? '-' : letter == 'T' ? ' ' : letter;
  // A pattern must use up the whole text, so a form with more or fewer parts fails and the next is
  // tried.
  for (const char* pattern : {"yyyy-MM-dd HH:mm:ss", "yyyy-MM-dd HH:mm", "yyyy-MM-dd"})
    if (const std::optional<DateTime> time = Parse(plain, pattern)) return time->AddSeconds(fraction);
  return std::nullopt;
}

}  // namespace engine
