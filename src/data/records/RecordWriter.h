/*
 * Gathers the fields of one record in a single map, reply, which the caller takes once the fields
 * are written. The overloads accept the same keys and field types as those of RecordReader, so
 * that what is written here can be read there. Nested records are turned into maps through their
 * own ToMap.
 */
#pragma once
#include "data/records/Record.h"

// The reverse of RecordReader: writes the fields of a record as the servers send them. The local server
// answers with such maps.
class RecordWriter {
 public:
  void operator()(std::string_view key, int32_t field) { reply[key] = field; }
  void operator()(std::string_view key, int64_t field) { reply[key] = field; }
  void operator()(std::string_view key, float field) { reply[key] = field; }
  // Written as a number, because the reader takes 1 for true.
  void operator()(std::string_view key, bool field) { reply[key] = field ? 1 : 0; }
  void operator()(std::string_view key, const std::string& field) { reply[key] = field; }
  void operator()(std::string_view key, const engine::DateTime& field) { reply[key] = field.Format(); }
  void Flag(std::string_view key, bool field) { reply[key] = field ? 1 : 0; }
  void UnixDate(std::string_view key, const engine::DateTime& field);
  void Stamp(std::string_view key, int32_t field);

  void operator()(std::string_view key, const std::vector<int32_t>& field);
  void operator()(std::string_view key, std::span<const int32_t> fields);

  // What is absent is not written.
  template <class Record>
  void operator()(std::string_view key, const std::shared_ptr<Record>& field) {
    if (field) reply[key] = field->ToMap();
  }
  template <class Record>
  void operator()(std::string_view key, const std::vector<std::shared_ptr<Record>>& field) {
    engine::ValueList list;
    // The records in the list must not be null: unlike a single record, they are not checked.
    for (const auto& record : field) list.push_back(record->ToMap());
    reply[key] = std::move(list);
  }
  // Keeps the order of the map. The number is not written apart, since the reader takes it from a
  // member of the record; that member is passed here only to match the reader's call.
  template <class Record>
  void operator()(std::string_view key, const RecordMap<Record>& field, int32_t Record::*) {
    engine::ValueList list;
    for (const auto& [number, record] : field) list.push_back(record->ToMap());
    reply[key] = std::move(list);
  }

  engine::ValueMap reply;
};
