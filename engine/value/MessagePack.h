#pragma once

#include "engine/value/Value.h"

namespace engine {

// How much a reader takes from outside before it refuses the whole.
struct ReadLimits {
  int depth = 64;           // lists and maps within each other
  size_t bytes = 16 << 20;  // length of the input
  size_t values = 1 << 20;  // all values together
};

// One whole value; dates and other extension types are read as their bytes. Broken input, anything after the
// value, or more than the limits allow gives none.
std::optional<Value> ReadMessagePack(ByteView bytes, const ReadLimits& limits = {});
// Each value in its own type and its shortest form, maps in their own order.
Bytes WriteMessagePack(const Value& value);

}  // namespace engine
