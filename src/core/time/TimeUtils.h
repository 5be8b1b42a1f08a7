#pragma once
#include "engine/core/Task.h"
#include "engine/value/DateTime.h"

// Countdowns as panels show them, timestamps, and waits. Every countdown is one fixed layout: "3 days" stands
// for the largest unit that fits, with its word from the text tables. All take seconds.
//
// There are two families with the same names and different results: mind which one a panel asks for.

namespace TimeUtils {

// On this device's own clock, not in world time: seconds since 1970-01-01 00:00:00.
int32_t GetCurrentTimestamp();
int32_t GetTimestamp(const engine::DateTime& dateTime);
int32_t GetTimestampSubtract(const engine::DateTime& date_1, const engine::DateTime& date_2);

// "3 days left"; without the last word if there is any `postString`.
std::string GetRemainTimeString(int64_t tick, std::optional<std::string_view> postString = {});
std::string GetRemainTimeString(int32_t start, int32_t end);  // until the timestamp `end`
std::string GetRemainTimeString_2(int32_t tick);              // "3 days", below an hour "59:59"
std::string GetRemainTimeString_3(int32_t tick);              // "3 days", below an hour "59 : 59"
std::string GetRemainTimeString_4(int32_t tick);              // "59:59" without the hours
std::string GetRemainTimeString_5(int32_t tick);              // "59:59", from an hour on "01:59:59"
std::string GetRemainTimeString_6(int32_t tick);              // "3days", below an hour "59:59", then empty
std::string GetRemainTimeString_7(int32_t tick);              // "00 : 59 : 59"
std::string GetRemainTimeString_8(int32_t tick);              // "00:59:59"
std::string GetRemainTimeString_9(int32_t tick);              // "59 : 59" without the hours
std::string GetRemainTimeString_10(int64_t tick);             // "3 days", below a minute empty
std::string GetRemainTimeString_11(int64_t tick);             // "3 days", also "-5 seconds"
std::string GetRemainTimeString_12(int32_t tick);             // minutes "59", from an hour on "01:59"

}  // namespace TimeUtils

namespace ConvertTimeString {

std::string ConvertToTimeString(int32_t time);           // minutes and seconds: "60:00"
std::string ConvertToTimeStringWithHours(int32_t time);  // hours and minutes: "01:01"
std::string ConvertToTimeStringWithHours(float time);

}  // namespace ConvertTimeString

namespace Utils {

using TimeUtils::GetCurrentTimestamp;
int32_t ToTimestamp(const engine::DateTime& value);
engine::DateTime ToDateTime(double unixTimeStamp);  // in world time

// In these a unit begins only after its own length: an hour is still 60 minutes.

// "3days left", or with `postString` as the last word.
std::string GetRemainTimeString(int64_t tick, std::optional<std::string_view> postString = {});
std::string GetRemainTimeString(int32_t start, int32_t end, std::string_view postString);  // until `end`
std::string GetRemainTimeString_2(int32_t tick);  // "3days", up to an hour "60:00"
std::string GetRemainTimeString_3(int32_t tick);  // "3days", up to an hour "60 : 00"
std::string GetRemainTimeString_4(int32_t tick);  // always "120:00"
std::string GetRemainTimeString_5(int32_t tick);  // "59:59", from an hour on "1:59:59"

// For whoever starts them: they wait, then call `onEvent`, which may be none.
engine::Task<> DelayCall(float delay, std::function<void()> onEvent);
engine::Task<> DelayCall_RealTime(float delay, std::function<void()> onEvent);
engine::Task<> WaitForRealSeconds(float time);

}  // namespace Utils
