/*
 * Holds the one Wording object, built at the first call of Instance and shared by all callers.
 */
#include "core/Wording.h"

Wording& Wording::Instance() {
  static Wording wording;
  return wording;
}
