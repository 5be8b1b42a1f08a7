/*
 * Replaces a text by its ICU skeleton so that lookalikes can be found by plain comparison; where
 * ICU reports an error, the text comes back unchanged.
 */
#include "engine/value/Lookalikes.h"

#include <unicode/uspoof.h>

namespace engine {

std::string Outline(std::string_view text) {
  UErrorCode status = U_ZERO_ERROR;
  static USpoofChecker* const kChecker = uspoof_open(&status);
  icu::UnicodeString outline;
  uspoof_getSkeletonUnicodeString(
      kChecker, 0, icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())}), outline, &status);
  std::string result;
  return U_SUCCESS(status) ? outline.toUTF8String(result) : std::string(text);
}

}  // namespace engine
