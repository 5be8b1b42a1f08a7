/*
 * Looks up values in a reply's map and judges its "result". The number readers go through Find or
 * Text, so a missing key and one that holds nothing both end as 0.
 */
#include "game/commands/Reply.h"

#include "core/EditorDebug.h"
#include "core/ScriptExtensions.h"
#include "data/records/RecordReader.h"
#include "engine/value/Numbers.h"

namespace WebClientController {

const engine::Value* Reply::Find(std::string_view key) const {
  const engine::Value* value = _map ? _map->Find(key) : nullptr;
  return value && !value->IsNothing() ? value : nullptr;
}

// Goes by the text, so the number 5 and the text "5" both count.
bool Reply::HasNumber(std::string_view key) const { return engine::ParseInt64(Text(key)).has_value(); }

int32_t Reply::Int(std::string_view key) const { return Has(key) ? AsInt32(*Find(key)) : 0; }
int64_t Reply::Int64(std::string_view key) const { return Has(key) ? AsInt64(*Find(key)) : 0; }
float Reply::Float(std::string_view key) const { return ScriptExtensions::AsFloat(Text(key)); }
std::string Reply::Text(std::string_view key) const { return Has(key) ? Find(key)->ToText() : std::string(); }

bool Reply::IsAccepted() const {
  // 0 is accepted though it is no success; -1 is refused.
  if (HasNumber("result")) return Code() >= 0;
  return List("result") || (Result() && Result().Code() >= 0);
}

bool Reply::ExpectResult() const {
  if (Has("result")) return true;
  const std::string error = Map("error") ? Map("error").Text("code") : Text("error");
  // Without a map there is no error to read, so nothing is logged.
  if (_map) EditorDebug::LogError(error.empty() ? "오류 발생" : error);  // an error
  return false;
}

}  // namespace WebClientController
