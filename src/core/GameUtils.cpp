/*
 * Turns clock readings and dates into whole seconds and back, and makes the id of this device. The
 * id joins language, platform, time, engine clock and a random number, and is saved at once, so
 * that later calls return the same text until a new one is forced.
 */
#include "core/GameUtils.h"

#include "engine/core/Engine.h"
#include "engine/crypto/Digest.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"

using engine::Engine;

namespace GameUtils {
namespace {

// Halves go to the even neighbour: 2.5 gives 2, and 3.5 gives 4.
int32_t Rounded(double seconds) { return engine::ToInt32(engine::RoundToEven(seconds)); }

// Only the first two letters count, so "ko_KR.UTF-8" gives Korean. An unset variable or another
// language gives English.
std::string_view SystemLanguage() {
  const char* locale = std::getenv("LANG");
  const std::string_view code = std::string_view(locale ? locale : "").substr(0, 2);
  if (code == "ko") return "Korean";
  if (code == "ja") return "Japanese";
  if (code == "zh") return "Chinese";
  if (code == "de") return "German";
  return "English";
}

// Upper-case digits of the low 32 bits.
std::string Hex(int64_t number) {
  // Highest byte first: 255 becomes "000000FF" and then "FF". For 0 no other digit is found, and
  // the minimum keeps the last "0".
  std::array<uint8_t, 4> bytes{};
  for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<uint8_t>(number >> (24 - 8 * i));
  const std::string digits = engine::UpperCase(engine::HexText(bytes));
  return digits.substr(std::min(digits.find_first_not_of('0'), digits.size() - 1));
}

}  // namespace

int32_t GetCurrentTimestamp() { return Rounded(static_cast<double>(Engine::Current().clock.UtcMilliseconds()) / 1000); }
int32_t ToTimestamp(const engine::DateTime& value) { return Rounded(value.Seconds()); }
engine::DateTime ToDateTime(int32_t seconds) { return engine::DateTime::FromSeconds(seconds).ToLocal(); }

std::string GetPlatformName() {
  const std::string& platform = Engine::Current().Get<engine::Settings>().Text("platform");
  return platform == "android" ? "Android" : platform == "ios" ? "IPhonePlayer" : "undefined";
}

std::string GetUniqueID(bool force_regen) {
  auto& preferences = Engine::Current().Get<engine::Preferences>();
  if (!force_regen && preferences.HasKey("UUID")) return preferences.GetString("UUID");
  uint32_t drawn;
  // The temporary bytes live until the end of this statement, long enough for the copy.
  std::memcpy(&drawn, engine::SecureRandomBytes(sizeof(drawn)).data(), sizeof(drawn));
  // The random part stays below 1000000000, so it has at most eight digits.
  const std::string id =
      engine::Format("{0}-{1}-{2}-{3}-{4}", SystemLanguage(), GetPlatformName(), Hex(GetCurrentTimestamp() - 3600),
                     Hex(engine::ToInt64(Engine::Current().clock.time * 1000000)), Hex(drawn % 1000000000));
  preferences.SetString("UUID", id);
  preferences.Save();
  return id;
}

}  // namespace GameUtils
