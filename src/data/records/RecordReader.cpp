/*
 * Turns the values of a reply into the fields of a record. The typed readers get their value
 * through Find, which remembers the entry after the last one it found, so that keys asked for in
 * the reply's order need no search. When Find gives none, the field stays as it was. The free
 * functions do the same conversions for code that has no reader.
 */
#include "data/records/RecordReader.h"

#include "core/EditorDebug.h"
#include "core/ScriptExtensions.h"
#include "engine/value/Json.h"
#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

int64_t AsInt64(const engine::Value& value) {
  if (const int64_t* number = value.Int()) return *number;
  return ScriptExtensions::AsInt64(value.ToText());
}

// A number beyond 32 bits gives 0 instead of its low bits: 4294967297 would be cut to 1, which
// differs from it, so the result is 0.
int32_t AsInt32(const engine::Value& value) {
  const int64_t number = AsInt64(value);
  return number == static_cast<int32_t>(number) ? static_cast<int32_t>(number) : 0;
}

bool Holds(const engine::ValueMap& reply, std::string_view key) {
  const engine::Value* value = reply.Find(key);
  return value && !value->IsNothing();
}

std::string TextOf(const engine::ValueMap& reply, std::string_view key) {
  const engine::Value* value = reply.Find(key);
  return value ? value->ToText() : std::string();
}

engine::Value ReadJsonOf(const engine::ValueMap& reply, std::string_view key) {
  return engine::ReadJson(TextOf(reply, key)).value_or(engine::Value());
}

void RecordReader::SayMissing(std::string_view text) { EditorDebug::LogError(text); }
void RecordReader::NoteMissing(std::string_view text) { EditorDebug::Log(text); }

const engine::Value* RecordReader::Find(std::string_view key) {
  const engine::Value* value;
  if (_next != _reply.end() && _next->key == key) {
    value = &_next->value;
    ++_next;
  } else {
    value = _reply.Find(key);
    if (!value) return nullptr;
    // The place moves forward only. A key that lies before it is still found by the search, but
    // leaves the place where it is.
    for (const auto* entry = _next; entry != _reply.end(); ++entry) {
      if (&entry->value != value) continue;
      _next = entry + 1;
      break;
    }
  }
  // An entry that holds nothing has moved the place on all the same; it just counts as missing.
  return value->IsNothing() ? nullptr : value;
}

const engine::ValueList* RecordReader::FindList(std::string_view key) {
  const engine::Value* value = Find(key);
  return value ? value->List() : nullptr;
}

void RecordReader::operator()(std::string_view key, int32_t& field) {
  if (const engine::Value* value = Find(key)) field = AsInt32(*value);
}

void RecordReader::operator()(std::string_view key, int64_t& field) {
  if (const engine::Value* value = Find(key)) field = AsInt64(*value);
}

void RecordReader::operator()(std::string_view key, float& field) {
  const engine::Value* value = Find(key);
  if (!value) return;
  // NAN fails the comparison below, so a value without a number takes the same way through its
  // text as one too large for a float.
  const double number = value->Number().value_or(NAN);
  const bool fits = std::abs(number) <= std::numeric_limits<float>::max();
  field = fits ? static_cast<float>(number) : ScriptExtensions::AsFloat(value->ToText());
}

void RecordReader::operator()(std::string_view key, bool& field) {
  if (const engine::Value* value = Find(key)) field = AsInt32(*value) == 1;
}

void RecordReader::Flag(std::string_view key, bool& field) {
  if (const engine::Value* value = Find(key)) field = AsInt32(*value) != 0;
}

void RecordReader::operator()(std::string_view key, std::string& field) {
  if (const engine::Value* value = Find(key)) field = value->Text() ? *value->Text() : value->ToText();
}

void RecordReader::operator()(std::string_view key, engine::DateTime& field) {
  const engine::Value* value = Find(key);
  // A text that is no date leaves the field alone, just like a missing key.
  if (const auto date = value ? engine::DateTime::Parse(value->ToText()) : std::nullopt) field = *date;
}

void RecordReader::UnixDate(std::string_view key, engine::DateTime& field) {
  const engine::Value* value = Find(key);
  if (value) field = engine::DateTime::FromSeconds(static_cast<double>(AsInt64(*value))).ToLocal();
}

void RecordReader::Stamp(std::string_view key, int32_t& field) {
  // The field's present value goes in as the date, so that a missing or unreadable one writes the
  // same seconds back.
  engine::DateTime date = engine::DateTime::FromSeconds(field);
  (*this)(key, date);
  field = engine::ToInt32(date.Seconds());
}

void RecordReader::operator()(std::string_view key, std::vector<int32_t>& field) {
  const engine::ValueList* list = FindList(key);
  if (!list) return;
  // The elements are added after those the field already has; nothing is cleared first.
  field.reserve(list->size());
  for (const engine::Value& element : *list) {
    const std::optional<double> number = element.Number();
    // Fractions go to the nearest whole number and halves to the even one: 2.5 gives 2 and 3.5
    // gives 4.
    field.push_back(number ? engine::ToInt32(engine::RoundToEven(*number)) : AsInt32(element));
  }
}

void RecordReader::operator()(std::string_view key, std::span<int32_t> fields) {
  for (size_t i = 0; i < fields.size(); ++i) {
    (*this)(engine::ReplaceAll(key, "#", std::to_string(i + 1)), fields[i]);
  }
}
