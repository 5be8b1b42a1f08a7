/*
 * Finds the quest that a talk or a probe concerns, sends the server its command, and carries the
 * outcome into the hero's records, bags and notices. FindQuest is the common search over the
 * records, and its callers narrow it with a condition of their own. Completing and claiming run as
 * coroutines started as jobs: they wait for the answer to one command before they go on, and a
 * refused claim turns into an attempt to complete something else. The items of a quest move by
 * separate calls, ProcessQuestBegin and ProcessQuestComplete, while TakeReward itself takes a gift
 * back.
 */
#include "game/quests/NpcQuestChecker.h"

#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/tables/TableManager.h"
#include "engine/value/Json.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/objects/MapObject.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"

using engine::Engine;
using engine::Format;
using engine::Job;
using engine::Task;
using engine::Unowned;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

namespace NpcQuestChecker {
namespace {

using QuestItem = Table_NpcQuest_QuestItem::Values;
using Record = DBGame_tb_player_npcquest;

constexpr int32_t kTailorsCure = 4150;
constexpr int32_t kUnitHandedOver = 2085, kUnitAtBegin = 2088, kUnitAtCompletion = 2089;  // texts: " pieces"

void Play(sound id) { GameSoundManager::Instance().PlaySFXWithTableNoTask(id); }

// Calls later, in real time, unless the scene ends first.
void After(double seconds, std::function<void()> call) {
  Engine& engine = Engine::Current();
  // The task hangs on the scene root, which is what ends it with the scene. The caller's frame is
  // gone when `call` runs, so callers capture values and no references.
  engine.scheduler.CallLater(&engine.SceneRoot(), seconds, std::move(call), 0, true);
}

// The first quest that the hero has begun, that is not left out, and for which `fits` holds.
const Quest* FindQuest(const std::vector<int32_t>& except, const Quest* selected,
                       const std::function<bool(const Record&, const Quest&)>& fits) {
  if (!HeroOrNull()) return nullptr;
  for (const auto& [id, record] : TheHero().npcquests) {
    // `except` holds what the server has already refused in this talk. Without `selected` every
    // begun quest may match; with it, only the record of that key.
    if (!record->is_begin || std::ranges::count(except, id) > 0 || (selected && selected->_key != id)) continue;
    // A record whose key the table doesn't know is passed over, so `fits` can count on a valid
    // row. The search stops at the first match, on which ProcessQuestProbe relies.
    if (const Quest* quest = Table_NpcQuest::GetItem(id); quest && fits(*record, *quest)) return quest;
  }
  return nullptr;
}

void AnnounceCompletion(const Quest& quest) {
  Play(sound::Quest_Complete);
  Tell(124 /* {0} is done */, TableManager::GetString(quest._quest_title));
}

// ---- Quest items ----

const QuestItem* ItemOf(int32_t key) { return key > 0 ? Table_NpcQuest_QuestItem::GetItem(key) : nullptr; }

// The unit text brings its own leading space, which is why nothing stands between count and unit:
// three of an item read "Name 3 pieces". In simplified Chinese the count goes into the text itself
// as a parameter.
std::string ItemLine(const QuestItem& item, int32_t unit) {
  const std::string name = TableManager::GetItemName(item._item_id);
  if (TableManager::pLanguageType() == ELanguage::Chinese_Simplified)
    return Format("{0} {1}", name, TableManager::GetString(unit, item._item_count));
  return Format("{0} {1}{2}", name, item._item_count, TableManager::GetString(unit));
}

void AnnounceItems(const std::string& lines) {
  Tell(Format("<color=#00cc00><{0}>\n{1}</color>", TableManager::GetString(66 /* Quest */), lines));
}

std::shared_ptr<ItemInfo> WithItsOptions(const QuestItem& item) {
  // Empty options skip the parser, and JSON that is no map leaves `map` null; either way the item
  // is made without options. `map` points into `options`, which must therefore live until the item
  // is built.
  const auto options = item._item_options.empty() ? std::nullopt : engine::ReadJson(item._item_options);
  const engine::ValueMap* map = options ? options->Map() : nullptr;
  return ItemTool::CreateItem(item._item_id, map ? std::make_shared<DBGame_tb_item_option>(map) : nullptr);
}

bool ReceiveItem(std::shared_ptr<ItemInfo> item, int32_t count) {
  // A null item and a refused insert both end here, before any sound or broadcast, so the caller
  // alone decides what the player is told.
  if (!item || !Inventory::Instance().InsertAllItemToInventory(std::move(item), count, false)) return false;
  Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Inventory, true));
  Handler::Broadcast(Msg::OnChangedInven());
  Play(sound::Quest_GetItem);
  return true;
}

// Takes the items of these keys out of the bags, and says so. False if they name none.
bool HandOver(std::span<const int32_t> keys) {
  std::string lines;
  // By reference, since the address of `key` tells below whether it is the first of the span. A
  // copy would have an address of its own and match nothing.
  for (const int32_t& key : keys) {
    const QuestItem* item = ItemOf(key);
    if (!item) continue;
    Inventory::Instance().ReduceInvenItem(item->_item_id, item->_item_count);
    Play(sound::Quest_Complete);
    lines += (&key == keys.data() ? "" : "\n") + ItemLine(*item, kUnitHandedOver);
  }
  // Each item found adds at least a line of text, so empty text means that no key named an item.
  if (lines.empty()) return false;
  AnnounceItems(lines);
  Handler::Broadcast(Msg::OnChangedInven());
  return true;
}

// The server does not say why a quest can't be completed yet.
void TellIfGiftLacksRoom(const Quest& quest) {
  // Looks for the likeliest reason on this side: for a quest that gives an item, the first
  // parameter is the key of that item. For other quests, or when there is room, nothing is said.
  const QuestItem* gift = quest._quest_type == EQuestType::TakeItem_FromNpc ? ItemOf(quest._params[0]) : nullptr;
  if (gift && !Inventory::Instance().CheckInsertAllItemToInventory(gift->_item_id, gift->_item_count))
    TellOfFullBags(201 /* Your bags are full */);
}

void ReceiveFromNpc(const QuestItem& item) {
  if (ReceiveItem(WithItsOptions(item), item._item_count))
    AnnounceItems(ItemLine(item, kUnitAtCompletion));
  else
    TellOfFullBags(201 /* The bags are full */);
}

// Behind a short fade, the enchanted tailor becomes himself again.
void CureTailor() {
  if (UIManager* panels = UIManager::Instance()) panels->FadeOut(0.5f);
  if (const auto* objects = MapObjectManager::Instance())
    for (const EMapObjectType type : {EMapObjectType::Tailor, EMapObjectType::Tailor_Normal})
      if (MapObject* tailor = objects->GetStaticRegionObject(type))
        tailor->object().SetActive(type == EMapObjectType::Tailor_Normal);
  // The wait is as long as the fade-out, so the marks change and the picture returns once the
  // screen is dark. Both managers are looked up again, because half a second later the old
  // pointers may no longer hold.
  After(0.5, [] {
    if (auto* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
    if (UIManager* panels = UIManager::Instance()) panels->FadeIn(0.5f);
  });
}

// ---- Rewards ----

void GainExperience(int32_t amount) {
  DBGame_tb_player* hero = HeroOrNull();
  if (!hero) return;
  // Both values are read before AddExp changes them: the panel shows the gain from the old
  // experience, and the last step compares the levels.
  const int64_t exp_before = hero->stat->exp;
  const int32_t level_before = hero->stat->level;
  // A copy of the values and not a second pointer to them, or the backup would change along with
  // the gain.
  hero->backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*hero->stat);
  hero->AddExp(amount);
  const auto& account = GlobalData::Instance()._database->account;
  // Cash and gold go in with a change of 0, as only experience is gained here. Without an account
  // the cash counts as 0.
  UIPanel_PlayerProperty::ShowAllChangeAmount(exp_before, amount, account ? account->Cash() : 0, 0, hero->gold, 0);
  Tell(158 /* {0} experience */, amount);
  Play(sound::Quest_GetItem);
  hero->UpdatePlayerStat();
  Handler::Broadcast(Msg::OnChangedPlayerExp());
  if (const HeroStatus* status = Player::Instance() ? Player::Instance()->pHeroStatus() : nullptr) {
    // The village hears of the new status only while the hero is there; the party client is told
    // wherever the hero is.
    if (IsInVillage()) QvClient::Instance()->PlayerEvent_ChangeStatus(*status);
    NetPlayerClient::Instance().PlayerEvent_ChangeStatus(status);
  }
  // What follows is for a new level only. A gain that stays within the level ends here.
  if (hero->stat->level == level_before) return;
  Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Information, true));
  Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Skill, true));
  Handler::Broadcast(Msg::OnPlayerLevelUp());
}

void TakeReward(const Quest& quest) {
  // The record is marked before the broadcast, because listeners read it at once: ShownAfterQuest,
  // for one, looks at is_taken_reward when the event arrives.
  if (HeroOrNull()) TheHero().SetQuestTakenReward(quest._key);
  Handler::Broadcast(Msg::OnUpdateNpcQuest(0, 0, quest._key));
  // The gift that such a quest gave on completion is taken back when the reward is paid. Only the
  // first parameter counts, as in ProcessQuestComplete, hence the span of one.
  const bool has_handed_over =
      quest._quest_type == EQuestType::TakeItem_FromNpc && HandOver(std::span(quest._params).first(1));
  // After a handover the experience waits two seconds, so that its notice follows that of the
  // items; otherwise the delay is 0. A quest without experience schedules nothing.
  if (quest._reward_exp > 0) After(has_handed_over ? 2 : 0, [amount = quest._reward_exp] { GainExperience(amount); });
}

// A talk is complete as soon as it is held; should the server not agree, it is open again.
void CompleteTalk(const Quest& quest) {
  // The record is set before the command goes out, and the completion is announced without waiting
  // for the answer. The callback holds the record itself, so it needs no second search when the
  // answer comes.
  TheHero().SetQuestComplete(quest._key);
  WebClientController::NpcQuest_Complete(quest._key, [record = TheHero().GetNpcQuest(quest._key)](bool is_done) {
    // A refusal reopens the talk only while its reward is not taken; a paid quest must not become
    // open again.
    if (!is_done && !record->is_taken_reward) record->is_complete = false;
  });
  AnnounceCompletion(quest);
}

int64_t CountInBags(int32_t item_id) { return Inventory::Instance().GetItemCountInInventory(item_id); }

// Sends the command, and waits for whether it went well.
Job<bool> Ask(void (*command)(int32_t quest_id, WebClientController::Callback<bool> answer), const Quest& quest) {
  // The job in the callback and the one returned stand for the same answer: the callback finishes
  // it, and whoever awaits the other goes on. Until the server answers, the waiting coroutine
  // stays where it is.
  Job<bool> answered;
  command(quest._key, [answered](bool is_done) mutable { answered.Finish(is_done); });
  return answered;
}

const Quest* FindCompletable(EMapObjectType npc, const std::vector<int32_t>& refused, const Quest* selected) {
  return FindQuest(refused, selected, [npc](const Record& record, const Quest& row) {
    // A `_need_complete` of 0 means that no other quest comes first. Otherwise the hero must have
    // a record of that quest and it must be complete, though its reward may still be waiting.
    const auto needed = TheHero().GetNpcQuest(row._need_complete);
    return !record.is_complete && (row._need_complete == 0 || (needed && needed->is_complete)) &&
           row._complete_npc == npc && IsCompletedByTalking(row._quest_type);
  });
}

// The parameters are values because the coroutine outlives the call that started it, and `refused`
// grows while it runs. A `selected_id` of 0 stands for no selection.
Task<const Quest*> CoComplete(Unowned, EMapObjectType npc, std::vector<int32_t> refused, int32_t selected_id) {
  const Quest* selected = Table_NpcQuest::GetItem(selected_id);
  // The loop ends because every refused quest joins `refused` and FindQuest then skips it. With
  // quest 12 selected and refused, the next search wants key 12 and excludes it too, so the result
  // is null after one command.
  while (const Quest* quest = FindCompletable(npc, refused, selected)) {
    // A talk returns at once, without waiting for the server, so it does not get into `refused`
    // here.
    if (quest->_quest_type == EQuestType::Talk_Npc) {
      CompleteTalk(*quest);
      co_return quest;
    }
    if (co_await Ask(WebClientController::NpcQuest_Complete, *quest)) {
      AnnounceCompletion(*quest);
      co_return quest;
    }
    TellIfGiftLacksRoom(*quest);
    refused.push_back(quest->_key);
  }
  co_return nullptr;
}

Task<const Quest*> CoTakeReward(Unowned, EMapObjectType npc, int32_t selected_id) {
  const Quest* quest =
      FindQuest({}, Table_NpcQuest::GetItem(selected_id), [npc](const Record& record, const Quest& row) {
        return record.is_complete && !record.is_taken_reward && row._reward_npc == npc;
      });
  // With no reward to claim, nothing is completed either; only a refused claim leads on to
  // CoComplete.
  if (!quest) co_return nullptr;
  if (!co_await Ask(WebClientController::NpcQuest_GetReward, *quest)) {
    // The selection is dropped, so any quest that ends at this NPC may follow. Naming the refused
    // one keeps it out even if CompleteTalk's callback has reopened it in the meantime.
    std::vector<int32_t> refused{quest->_key};
    co_return co_await CoComplete({}, npc, std::move(refused), 0);
  }
  TakeReward(*quest);
  co_return quest;
}

}  // namespace

// The `::` names the global function of the same name, which gets the hero and the bag counter
// from here. This and Progress need a played hero; HasQuestItem looks at the bags alone.
QuestStep NextStep(const Quest& quest) { return ::NextStep(TheHero(), quest, CountInBags); }
float Progress(const Quest& quest) { return ProgressOfQuest(TheHero(), quest, CountInBags); }
bool HasQuestItem(const Quest& quest) { return HasItemsOfQuest(quest, CountInBags); }

void NoteService(EQuestType service, int32_t item_id) {
  if (::NoteService(TheHero(), service, item_id)) Handler::Broadcast(Msg::OnUpdateNpcQuest());
}

Job<const Quest*> CheckComplete_Converstation(EMapObjectType npc, const Quest* selected_quest) {
  return Start(CoComplete({}, npc, {}, selected_quest ? selected_quest->_key : 0));
}

Job<const Quest*> CheckReward_Converstation(EMapObjectType npc, const Quest* selected_quest) {
  return Start(CoTakeReward({}, npc, selected_quest ? selected_quest->_key : 0));
}

void ProcessQuestBegin(const Quest& quest) {
  const bool is_reinforce = quest._quest_type == EQuestType::Item_Reinforce;
  // Only these two types hand out items at the beginning; for the others the call does nothing.
  if (!HeroOrNull() || (!is_reinforce && quest._quest_type != EQuestType::TransportItem_ToNpc)) return;
  const auto hero_class = static_cast<EClass>(TheHero().player_class);
  for (const int32_t key : quest._params) {
    const QuestItem* item = ItemOf(key);
    const auto* row = item ? Table_Item_Base::GetItem(item->_item_id) : nullptr;
    if (!row) continue;
    // A reinforcing quest may name equipment for several classes, and the hero gets only what its
    // class can wear. Items that are no equipment pass this test.
    if (is_reinforce && ItemTool::IsEquipItem(row->_key) && !ItemTool::IsAbleToEquipForPlayer(*row, hero_class))
      continue;
    GetQuestItem(key);
  }
}

void GetQuestItem(int32_t questItemKey) {
  const QuestItem* item = ItemOf(questItemKey);
  if (!item) return;
  std::shared_ptr<ItemInfo> made = WithItsOptions(*item);
  // Equipment is replaced by a default piece of the same id, so the options read above matter only
  // for other items.
  if (ItemTool::IsEquipItem(item->_item_id))
    made = ItemTool::DefaultEquipItemInfo(std::make_shared<EquipInfo>(item->_item_id), item->_item_id);
  // ReceiveItem comes first because it does the giving. During the tutorial the item still
  // arrives, and only the announcement is left out.
  if (ReceiveItem(std::move(made), item->_item_count) && HeroOrNull() && TheHero().tutorial_complete)
    AnnounceItems(ItemLine(*item, kUnitAtBegin));
}

void ProcessQuestComplete(const Quest& quest) {
  // Tested before the types, so this quest moves no items here, whatever its type is.
  if (quest._key == kTailorsCure)
    CureTailor();
  else if (quest._quest_type == EQuestType::Item_Collect || quest._quest_type == EQuestType::TransportItem_ToNpc)
    HandOver(quest._params);
  else if (quest._quest_type == EQuestType::TakeItem_FromNpc && ItemOf(quest._params[0]))
    ReceiveFromNpc(*ItemOf(quest._params[0]));
}

bool HasRoomForGiftsOf(int32_t quest_id) {
  constexpr int32_t kQuestWithTwoGifts = 3080;
  const auto is_free = [](const auto& slot) { return !slot->_itemInfo; };
  // Only quest 3080 is held to a condition: with one empty slot it gets false, with two true. Any
  // other id passes without a look at the bags.
  return quest_id != kQuestWithTwoGifts || std::ranges::count_if(Inventory::Instance().pInvenSlots(), is_free) >= 2;
}

bool ProcessQuestProbe(int32_t dungeon_id, int32_t stage_no, EMapObjectType mapObjectType) {
  const Table_NpcQuest_Probe::Values* probe = nullptr;
  const Quest* quest = FindQuest({}, nullptr, [&](const Record& record, const Quest& row) {
    if (record.is_complete || record.is_taken_reward || row._quest_type != EQuestType::Probe) return false;
    // The condition also keeps the row it has looked up. As the search stops at the first match,
    // `probe` belongs to the quest that is returned, and is not null when there is one.
    probe = Table_NpcQuest_Probe::GetItem(row._params[0]);
    return probe && probe->_dungeon_id == dungeon_id && probe->_stage_no == stage_no &&
           static_cast<EMapObjectType>(probe->_mapobject_id) == mapObjectType;
  });
  // The quest is tested first, since `probe` may be null without one. A ratio of 30 lets rolls
  // below 30 through, and a ratio of 0 lets none.
  if (!quest || Engine::Current().random.Range(0, 100) >= probe->_probe_success_ratio) return false;
  WebClientController::NpcQuest_Complete(quest->_key, [quest](bool is_done) {
    if (!is_done) return;
    AnnounceCompletion(*quest);
    if (auto* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
    // A completed quest goes in the second place of this message, a paid one in the third, as in
    // TakeReward.
    Handler::Broadcast(Msg::OnUpdateNpcQuest(0, quest->_key));
  });
  return true;
}

std::vector<const Table_NpcChat_Quest::Values*> GetNewTalk_in_NpcChatQuest(EMapObjectType mapObjectType) {
  if (!HeroOrNull()) return {};
  return QuestOffers(TheHero(), mapObjectType);
}

}  // namespace NpcQuestChecker
