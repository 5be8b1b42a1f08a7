/*
 * Holds the single set of text hooks that the whole process shares, made at the first call.
 */
#include "core/text/Wording.h"

Wording& Wording::Instance() {
  static Wording wording;
  return wording;
}
