#pragma once
#include "core/Messages.h"
#include "ui/framework/Widgets.h"

class UIFieldRecordItem;

// Who else is in a shared field, and at which round. It keeps count, and for now stays out of sight.
class UIFieldRecords final : public Component {
 public:
  struct FieldRecords {
    int32_t player_id = 0;
    std::string player_name;
    int32_t player_level = 0, player_round = 0;
    double latest_update_time = 0;  // the real time from which it counts as old
  };

  void UpdateFieldRecord(const ObserverSystem::Msg::OnNetwork_FieldRecord& report);
  // Forgets, once a minute, those who have not been heard of for that long.
  Task<> CORemoveOldRecords();

  void OnEnabled() override { object().SetActive(false); }
  FIELDS(Component, _text_records_count, _rect_my_record)

 private:
  void Note(const ObserverSystem::Msg::OnNetwork_FieldRecord& report);

  std::vector<FieldRecords> _records;  // in the order of their first reports
  Ref<Text> _text_records_count;
  Ref<UIFieldRecordItem> _rect_my_record;
};

// One player's name and round.
class UIFieldRecordItem final : public Component {
 public:
  void UpdateRecords(const UIFieldRecords::FieldRecords& record);
  FIELDS(Component, _text_player_name, _text_player_round)

 private:
  Ref<Text> _text_player_name, _text_player_round;
};
