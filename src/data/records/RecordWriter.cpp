/*
 * Writes the fields whose form in a reply differs from the one in the record: dates, lists and
 * numbered keys.
 */
#include "data/records/RecordWriter.h"

#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

void RecordWriter::UnixDate(std::string_view key, const engine::DateTime& field) {
  // RecordReader::UnixDate has made the time local, so it must go back to UTC before the seconds
  // are taken.
  reply[key] = engine::ToInt64(field.ToUtc().Seconds());
}

void RecordWriter::Stamp(std::string_view key, int32_t field) {
  reply[key] = engine::DateTime::FromSeconds(field).Format();
}

void RecordWriter::operator()(std::string_view key, const std::vector<int32_t>& field) {
  reply[key] = engine::ValueList(field.begin(), field.end());
}

void RecordWriter::operator()(std::string_view key, std::span<const int32_t> fields) {
  for (size_t i = 0; i < fields.size(); ++i) {
    reply[engine::ReplaceAll(key, "#", std::to_string(i + 1))] = fields[i];
  }
}
