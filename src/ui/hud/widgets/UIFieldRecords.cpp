/*
 * Keeps one record for each player reported in the field and shows how many there are. Join and
 * Update reports go through Note, Leave removes the record, and CORemoveOldRecords drops those
 * that have gone silent.
 */
#include "ui/hud/widgets/UIFieldRecords.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/value/TextFormat.h"
#include "records/Player.h"

using FieldReport = ObserverSystem::Msg::OnNetwork_FieldRecord;

REGISTER_COMPONENT(UIFieldRecords);
REGISTER_COMPONENT(UIFieldRecordItem);

static constexpr double kRecordLife = 60;  // seconds

void UIFieldRecords::UpdateFieldRecord(const FieldReport& report) {
  if (report._notice_type == FieldReport::Join || report._notice_type == FieldReport::Update) Note(report);
  if (report._notice_type == FieldReport::Leave)
    std::erase_if(_records, [&](const FieldRecords& record) { return record.player_id == report.player_id; });
  _text_records_count->SetText(engine::Format("{0:N0}", _records.size()));
}

void UIFieldRecords::Note(const FieldReport& report) {
  auto record = std::ranges::find(_records, report.player_id, &FieldRecords::player_id);
  if (record == _records.end()) record = _records.emplace(record);
  record->player_id = report.player_id;
  // An empty name or a level of 0 leaves the known value alone, while the round is always taken
  // over.
  if (!report.player_name.empty()) record->player_name = report.player_name;
  if (report.player_level > 0) record->player_level = report.player_level;
  record->player_round = report.round;
  record->latest_update_time = engine().clock.real_time + kRecordLife;

  auto* hero = HeroOrNull();
  // Only the hero's own report fills and reveals the personal line.
  if (!hero || hero->id != report.player_id) return;
  _rect_my_record->object().SetActive(true);
  _rect_my_record->UpdateRecords(*record);
}

void UIFieldRecordItem::UpdateRecords(const UIFieldRecords::FieldRecords& record) {
  _text_player_name->SetText(record.player_name);
  _text_player_round->SetText(std::to_string(record.player_round));
}

Task<> UIFieldRecords::CORemoveOldRecords() {
  for (;;) {
    std::erase_if(_records,
                  [this](const auto& record) { return record.latest_update_time < engine().clock.real_time; });
    // Expiry is checked once a minute, so a record can outlast its 60 seconds: one due at 70
    // survives the sweep at 60 and goes at 120.
    co_await engine::Seconds(kRecordLife);
  }
}
