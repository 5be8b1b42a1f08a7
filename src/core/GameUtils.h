#pragma once
#include "engine/value/DateTime.h"

// Times as the servers count them, in seconds since 1970 of world time, and who this device is. `Utils` has
// timestamps of the same names that follow the local clock.
namespace GameUtils {

int32_t GetCurrentTimestamp();
// A date is taken as it is written, whatever its time zone.
int32_t ToTimestamp(const engine::DateTime& value);
// In local time.
engine::DateTime ToDateTime(int32_t seconds);

// "Android", "IPhonePlayer" or "undefined".
std::string GetPlatformName();
// Made at the first call, or when asked for, and kept among the preferences.
std::string GetUniqueID(bool force_regen = false);

}  // namespace GameUtils
