// Equipment as other players describe it. They name options by their kind, not by a row, and give the values as rolled.
// All of it comes from outside: lists and numbers are cut to a size at which no sum overflows.
#include <ranges>

#include "game/commands/Reply.h"
#include "game/items/ItemTool.h"
#include "net/messages/ItemMessage.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Item.h"

using WebClientController::Reply;

namespace {

constexpr size_t kMostOptions = 32;
constexpr int32_t kHighestValue = 1'000'000;
constexpr size_t kMostWornItems = 16;

int32_t Bounded(int32_t value) { return std::clamp(value, -kHighestValue, kHighestValue); }

// Makes the piece without any options. Its curse has to wait for them.
std::shared_ptr<EquipInfo> MakeBare(int32_t key, std::shared_ptr<DBGame_tb_item_option> record) {
  // Cuts the numbers in the record itself, because `CreateEquip` works from it.
  for (int32_t* stat : {&record->att_min_phy, &record->att_max_phy, &record->att_min_mag, &record->att_max_mag,
                        &record->def_phy, &record->def_mag, &record->hp, &record->mp, &record->reinforce_level})
    *stat = Bounded(*stat);
  // The callers add both lists afterwards through AddOption and AddRune, which bound their length
  // and values.
  record->options = nullptr;
  record->runes = nullptr;
  return ItemTool::CreateEquip(key, std::move(record));
}

// Drops entries past the 32nd without a word. Table key 0 says that the row is not known, and the
// one value sent fills both the rolled and the current field.
void AddOption(std::vector<EquipOption>& options, int32_t kind, int32_t value) {
  if (options.size() < kMostOptions)
    options.emplace_back(0, static_cast<EEquipOption>(kind), Bounded(value), Bounded(value));
}

// Only stores the rune; it has no effect until FinishRunes is called, after the last one is in.
void AddRune(EquipInfo& equip, int32_t rune, int32_t kind, int32_t value) {
  if (equip._rune_options.size() < kMostOptions)
    equip._rune_options.emplace_back(0, rune, static_cast<EEquipOption>(kind), Bounded(value), Bounded(value));
}

// Lets the runes work, and the curse once.
void FinishRunes(EquipInfo& equip) {
  // Engraving brings the curse with it, so the call below is for pieces without runes. Making both
  // calls would apply the curse twice.
  if (equip.IsRuned()) return ItemTool::ChangeItemRuneOption(equip);
  ItemTool::CursedCalculation(equip);
}

// A missing list gives an empty result, and elements that are not maps are skipped.
std::vector<Reply> MapsUnder(const engine::ValueMap& json, std::string_view key) {
  std::vector<Reply> maps;
  if (const engine::ValueList* list = json.FindList(key)) {
    for (const engine::Value& element : *list)
      if (element.Map()) maps.emplace_back(element.Map());
  }
  return maps;
}

}  // namespace

EquipMap ItemTool::ConvertToEquipInfos(const google::protobuf::RepeatedPtrField<PlayerEvent::EquipInfo>& equips) {
  EquipMap worn;
  // The limit counts entries, not places. An entry without item info still takes its place with a
  // null piece, and so replaces an earlier piece there.
  for (const PlayerEvent::EquipInfo& equip : equips | std::views::take(kMostWornItems))
    worn[equip.equip_slot_no()] = equip.has_item_info() ? ConvertToEquipInfo(equip.item_info()) : nullptr;
  return worn;
}

std::shared_ptr<EquipInfo> ItemTool::ConvertToEquipInfo(const PlayerEvent::ItemInfo& item) {
  const std::shared_ptr<DBGame_tb_item_option> record = MakeItemOption(item);
  // MakeBare clears the options and runes but leaves this list alone, so it is taken out here and
  // refilled below within the limits.
  record->produce_options = nullptr;
  std::shared_ptr<EquipInfo> equip = MakeBare(item.key(), record);
  if (!equip) return nullptr;
  for (const auto& option : item.options()) AddOption(equip->_options, option.id(), option.value());
  for (const auto& option : item.produce_options()) AddOption(equip->_produce_options, option.id(), option.value());
  for (const auto& rune : item.runes()) AddRune(*equip, rune.rune(), rune.id(), rune.value());
  equip->_rune_cost_used = item.rune_cost_used();
  // Has to come last, since the curse needs all options in place.
  FinishRunes(*equip);
  return equip;
}

std::shared_ptr<EquipInfo> ItemTool::GetEquipItem_ByJson(const engine::ValueMap* json) {
  if (!json) return nullptr;
  // The record is built from a copy without the two lists, while the loops below read them from
  // the untouched original.
  engine::ValueMap rest = *json;
  rest.Remove("options");
  rest.Remove("runes");
  std::shared_ptr<EquipInfo> equip = MakeBare(Reply(json).Int("key"), std::make_shared<DBGame_tb_item_option>(&rest));
  if (!equip) return nullptr;
  for (const Reply& option : MapsUnder(*json, "options"))
    AddOption(equip->_options, option.Int("id"), option.Int("value"));
  for (const Reply& rune : MapsUnder(*json, "runes"))
    AddRune(*equip, rune.Int("rune"), rune.Int("id"), rune.Int("value"));
  equip->_rune_cost_used = Reply(json).Int("rune_cost_used");
  FinishRunes(*equip);
  return equip;
}
