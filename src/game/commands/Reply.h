#pragma once
#include "data/records/Record.h"
#include "game/commands/Callbacks.h"

namespace WebClientController {

// Reads the data of a reply, or a map within it. What is missing or of the wrong kind reads as 0, empty or none, and
// so does everything when no map came. It is good while the reply is being handled.
class Reply {
 public:
  explicit Reply(const engine::ValueMap* map = nullptr) : _map(map) {}

  // Whether a map came at all.
  explicit operator bool() const { return _map != nullptr; }
  const engine::ValueMap* map() const { return _map; }

  // None when the key is missing or holds nothing.
  const engine::Value* Find(std::string_view key) const;
  bool Has(std::string_view key) const { return Find(key) != nullptr; }
  // Whether it holds a whole number, or the text of one.
  bool HasNumber(std::string_view key) const;

  int32_t Int(std::string_view key) const;
  int64_t Int64(std::string_view key) const;
  float Float(std::string_view key) const;
  std::string Text(std::string_view key) const;
  Reply Map(std::string_view key) const { return Reply(_map ? _map->FindMap(key) : nullptr); }
  const engine::ValueList* List(std::string_view key) const { return _map ? _map->FindList(key) : nullptr; }

  // "result" is a code, where 1 is success, or a map, which may have a code of its own: `reply.Result().IsSuccess()`.
  int32_t Code() const { return Int("result"); }
  bool IsSuccess() const { return Code() == 1; }
  Reply Result() const { return Map("result"); }
  // Whether "result" is a code, a map or a list, and no code is negative.
  bool IsAccepted() const;
  // Whether "result" is there. If not, the log tells the reply's "error".
  bool ExpectResult() const;

  // The record that this map describes; none without a map.
  template <class Record>
  std::shared_ptr<Record> As() const {
    return _map ? std::make_shared<Record>(_map) : nullptr;
  }
  // The record that "result" describes; none when that is missing or a refusal.
  template <class Record>
  std::shared_ptr<Record> ResultAs() const {
    return ExpectResult() && IsAccepted() ? Result().As<Record>() : nullptr;
  }
  // The record under `key`; a blank one when there is none.
  template <class Record>
  std::shared_ptr<Record> RecordOf(std::string_view key) const {
    return Map(key) ? Map(key).As<Record>() : std::make_shared<Record>();
  }
  // A record for each map of the list under `key`.
  template <class Record>
  Records<Record> ListOf(std::string_view key) const {
    Records<Record> records;
    if (const engine::ValueList* list = List(key))
      for (const engine::Value& element : *list)
        if (element.Map()) records.push_back(std::make_shared<Record>(element.Map()));
    return records;
  }

  // Each replaces `field` by what stands under `key`. False, and it stays as it is, when nothing of its kind does.
  template <class Record>
  bool Update(std::string_view key, std::shared_ptr<Record>& field) const {
    auto record = Map(key).As<Record>();
    if (record) field = record;
    return record != nullptr;
  }
  template <class Record>
  bool Update(std::string_view key, Records<Record>& field) const {
    if (List(key)) field = ListOf<Record>(key);
    return List(key) != nullptr;
  }
  template <class Record>
  bool Update(std::string_view key, RecordMap<Record>& field, int32_t Record::*number) const {
    if (!List(key)) return false;
    field.Clear();
    for (const auto& record : ListOf<Record>(key)) field.Set((*record).*number, record);
    return true;
  }
  template <std::integral Number>
  bool Update(std::string_view key, Number& field) const {
    if (HasNumber(key)) field = static_cast<Number>(sizeof(Number) > 4 ? Int64(key) : Int(key));
    return HasNumber(key);
  }

 private:
  const engine::ValueMap* _map;
};

}  // namespace WebClientController
