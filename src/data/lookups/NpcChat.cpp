/*
 * Picks an NPC's words from the chat tables and decides which quests the hero is offered. Words
 * and offers pass the same test, Fits, which holds three counters of the relationship record
 * against those a row asks for. An offer also needs a quest not yet begun, paid forerunners and a
 * level that the hero has reached. QuestOffers gathers such offers, and HasNewQuest and
 * OfferToAnnounce hold them back while certain other quests are under way. Random choices draw
 * from the generator that the caller hands in.
 */
#include "data/lookups/NpcChat.h"

#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "records/Quest.h"
#include "tables/NpcQuest.h"

namespace {

// An NPC hesitates when it has nothing fitting to say.
std::string GetNoFriendString() { return "..."; }

template <class Row>
bool IsForStrangers(const Row& row) {
  // A negative count fails this test, so the fallback rows of DialogLine, marked by an interaction
  // count below 0, never reach a stranger.
  return row._open_dialog_count == 0 && row._conversation_count == 0 && row._interaction_count == 0;
}

// Whether the hero and the NPC know each other as well as the row asks.
template <class Row>
bool Fits(const Row& row, const DBGame_tb_player_relationship_with_objects* known) {
  if (!known) return IsForStrangers(row);
  return known->open_dialog_count >= row._open_dialog_count && known->conversation_count >= row._conversation_count &&
         known->interaction_count >= row._interaction_count;
}

template <class Table>
std::vector<const typename Table::Values*> FittingRows(const DBGame_tb_player& player, EMapObjectType npc) {
  // Being static in a template, the groups exist once for each table and are shared by later
  // calls.
  static RowGroups<Table, &Table::Values::_mapobject_id> npcs;
  const auto known = player.GetRelationship(npc);
  std::vector<const typename Table::Values*> rows;
  for (const auto* row : npcs[npc]) {
    if (Fits(*row, known.get())) rows.push_back(row);
  }
  return rows;
}

bool IsPaid(const DBGame_tb_player& player, int32_t quest_id) {
  const auto quest = player.GetNpcQuest(quest_id);
  return quest && quest->is_complete && quest->is_taken_reward;
}

// Whether nothing but the hero's level may stand in the way.
bool IsDue(const DBGame_tb_player& player, const QuestOffer& offer) {
  const auto quest = player.GetNpcQuest(offer._start_quest_id);
  // A record with none of the three flags set leaves the offer open, just as a missing record
  // does.
  if (quest && (quest->is_begin || quest->is_complete || quest->is_taken_reward)) return false;
  for (const int32_t needed : offer._need_quest_complete) {
    // 0 is an unused slot. A forerunner counts once its reward is taken, not when it is merely
    // complete.
    if (needed != 0 && !IsPaid(player, needed)) return false;
  }
  return Fits(offer, player.GetRelationship(offer._mapobject_id).get());
}

// The level is tested apart from IsDue so that NextOfferToGrowInto can find offers that fail on
// the level alone.
bool IsOpen(const DBGame_tb_player& player, const QuestOffer& offer) {
  return player.stat && player.stat->level >= offer._need_level && IsDue(player, offer);
}

}  // namespace

std::string DialogLine(const DBGame_tb_player& player, EMapObjectType npc, DialogMoment moment,
                       engine::Random& random) {
  const bool is_stranger = !player.GetRelationship(npc);
  std::vector<const Table_NpcChat_Dialog::Values*> lines, fallbacks;
  for (const auto* row : FittingRows<Table_NpcChat_Dialog>(player, npc)) {
    // Whom the NPC knows never hears again what it says to strangers.
    if (!is_stranger && IsForStrangers(*row)) continue;
    (row->_interaction_count < 0 ? fallbacks : lines).push_back(row);
  }
  // Fallbacks get their turn only when no ordinary line is left. For a hero with 5 opened dialogs,
  // a row that asks for 3 of them is ordinary and shuts out a row that asks for -1 interactions.
  const auto* line = DrawOne(lines.empty() ? fallbacks : lines, random);
  if (!line) return GetNoFriendString();
  const int32_t text = moment == DialogMoment::Open ? line->_dialog_open : line->_dialog_close;
  // If `lines` is empty here, the text came from a fallback row, and it trails off.
  return TableManager::GetString(text) + (lines.empty() ? GetNoFriendString() : "");
}

// Unlike DialogLine, this keeps the rows for strangers in the draw after the two have met.
std::string ConversationLine(const DBGame_tb_player& player, EMapObjectType npc, engine::Random& random) {
  const auto* row = DrawOne(FittingRows<Table_NpcChat_Conversation>(player, npc), random);
  if (!row) return "(...)" + GetNoFriendString();
  return TableManager::GetString(row->_conversation[random.Below(row->_conversation.size())]);
}

std::string WalkLine(const DBGame_tb_player& player, EMapObjectType npc, engine::Random& random) {
  const auto* row = DrawOne(FittingRows<Table_NpcChat_InWalk>(player, npc), random);
  return row ? TableManager::GetString(row->_InWalk) : "";
}

// Three counters and one finished quest give up to 25 points each. Counts of 40, 200 and 10 give
// 10 + 25 + 2.5 = 37.5; with a quest done it is 62.5, which rounds to the even 62.
std::optional<int32_t> RelationshipScore(const DBGame_tb_player& player, EMapObjectType npc) {
  constexpr float kQuarter = 25;
  const auto known = player.GetRelationship(npc);
  if (!known) return {};
  float score = 0;
  for (const int32_t count : {known->interaction_count, known->open_dialog_count, known->conversation_count})
    score += std::clamp(static_cast<float>(count) / 100 * kQuarter, 0.0f, kQuarter);
  // One kindness is enough, and taking on the next never lowers the score.
  const bool has_helped = std::ranges::any_of(player.GetRelatedNpcQuest(npc), [&](const auto* quest) {
    const auto record = player.GetNpcQuest(quest->_key);
    return record->is_complete || record->complete_count > 0;
  });
  if (has_helped) score += kQuarter;
  return engine::ToInt32(engine::RoundToEven(score));
}

std::vector<const QuestOffer*> QuestOffers(const DBGame_tb_player& player, EMapObjectType npc) {
  std::vector<const QuestOffer*> offers;
  for (const QuestOffer* offer : Table_NpcChat_Quest::_list) {
    const bool is_asked = npc == EMapObjectType::None || offer->_mapobject_id == npc;
    if (is_asked && IsOpen(player, *offer)) offers.push_back(offer);
  }
  // The lowest key comes first, and OfferToAnnounce relies on this order when it takes the first
  // match.
  std::sort(offers.begin(), offers.end(), [](auto* a, auto* b) { return a->_key < b->_key; });
  return offers;
}

const QuestOffer* NextOfferToGrowInto(const DBGame_tb_player& player) {
  const QuestOffer* next = nullptr;
  for (const QuestOffer* offer : Table_NpcChat_Quest::_list) {
    const bool is_later = offer->_need_level > player.stat->level && IsDue(player, *offer);
    // The strict comparison keeps the earlier row on a tie: at level 12, offers for 20, 15 and 15
    // yield the first one for 15.
    if (is_later && (!next || offer->_need_level < next->_need_level)) next = offer;
  }
  return next;
}

bool HasNewQuest(const DBGame_tb_player& player, EMapObjectType npc) {
  constexpr int64_t kMostAtOnce = 2;
  const auto holds_back = [](const NpcQuest* quest) { return HoldsOthersBack(*quest); };
  // Two such quests still let new ones show; the third silences every NPC, whoever gave the
  // quests.
  if (std::ranges::count_if(player.GetBeganNpcQuestAll(), holds_back) > kMostAtOnce) return false;
  return std::ranges::none_of(player.GetBeganNpcQuest(npc), holds_back) && !QuestOffers(player, npc).empty();
}

const QuestOffer* OfferToAnnounce(const DBGame_tb_player& player) {
  const std::vector<const QuestOffer*> offers = QuestOffers(player, EMapObjectType::None);
  const bool is_busy = std::ranges::any_of(player.GetBeganNpcQuestAll(), [&](const auto* quest) {
    return HoldsOthersBack(*quest) && !player.GetNpcQuest(quest->_key)->is_complete;
  });
  const NpcQuest* tale = CurrentMainQuest(player);
  // An idle hero gets the first offer, whether or not it belongs to the main tale. A busy one gets
  // the tale's offer or nothing.
  const auto found = std::ranges::find_if(
      offers, [&](const auto* offer) { return !is_busy || (tale && offer->_start_quest_id == tale->_key); });
  return found == offers.end() ? nullptr : *found;
}

const QuestOffer* OfferOfQuest(int32_t quest_id) {
  static RowGroups<Table_NpcChat_Quest, &QuestOffer::_start_quest_id> offers;
  const auto& rows = offers[quest_id];
  return rows.empty() ? nullptr : rows.back();
}

std::optional<Rumor> DrawRumor(const DBGame_tb_stats_famous& famous, engine::Random& random) {
  static RowGroups<Table_NpcChat_Rumor, &Table_NpcChat_Rumor::Values::_rumor_type> rumors;
  using Players = std::vector<std::shared_ptr<DBGame_tb_stats_famous_item>>;
  // Rebuilt on each call because the pointers lead into the `famous` of this call. The names must
  // match the rumour types in the table.
  const std::vector<std::pair<const char*, const Players*>> kinds = {
      {"none", nullptr},       {"cash", &famous._cash},   {"fame", &famous._fame},
      {"gold", &famous._gold}, {"level", &famous._level}, {"str", &famous._str},
      {"dex", &famous._dex},   {"int", &famous._int},     {"con", &famous._con},
      {"wis", &famous._wis},   {"luk", &famous._luk},     {"produce_level", &famous._produce_level}};
  const auto& [kind, players] = kinds[random.Below(kinds.size())];
  // A kind without famous players ends the try instead of drawing another kind.
  if (players && players->empty()) return {};
  const std::string name = players ? DrawOne(*players, random)->player_name : "";
  const auto* rumor = DrawOne(rumors[kind], random);
  if (!rumor) return {};
  return Rumor{rumor->_message, name};
}
