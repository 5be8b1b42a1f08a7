#pragma once

#include "engine/value/MessagePack.h"

namespace engine {

// As `ReadMessagePack`. When it gives none and `error` is asked for, that says where and why.
std::optional<Value> ReadJson(std::string_view text, const ReadLimits& limits = {}, std::string* error = nullptr);
// Without blanks, maps in their own order. Bytes are written as Base64 text; what JSON has no number for, as
// null.
std::string WriteJson(const Value& value);

}  // namespace engine
