/*
 * Draws the cells that quest screens are built from: a painting of a map object, a row for a
 * quest, and a message that somebody speaks. Row and message both hand an object type to the
 * painting, which shows a skeleton, the statue or a placeholder. Skeletons load asynchronously, so
 * the painting remembers the look it last asked for and drops a load that comes too late.
 */
#include "ui/quests/QuestCells.h"

#include "data/lookups/MapObjects.h"
#include "data/lookups/NpcChat.h"
#include "data/tables/TableManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "records/Quest.h"
#include "tables/Resource.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UINpcPainting);
REGISTER_COMPONENT(UIQuestItem);
OPERATIONS(UIQuestItem, OnClick_Item);
REGISTER_COMPONENT(UIQuestDetail);

static std::string OnOneLine(std::string text) {
  std::ranges::replace(text, '\n', ' ');
  return text;
}

// ---- A painting ----

void UINpcPainting::Paint(EMapObjectType npc) {
  const Table_MapObject::Values* row = FindMapObject(npc);
  const auto* resource = row ? Table_Resource_Prefab::GetItem(row->_resource) : nullptr;
  const bool is_person = resource && resource->_path.starts_with("MO/Npc_");
  // Off until CoLoad has the new skeleton, so the previous figure doesn't show in the meantime.
  _figure->SetEnabled(false);
  _statue->SetEnabled(npc == EMapObjectType::Statue_Town);
  _nobody->SetEnabled(!is_person && !_statue->IsEnabled());
  // Emptied for whoever is no person, so that a load still under way finds another look and gives
  // up.
  _look = is_person ? resource->_path : "";
  if (is_person) Detach(CoLoad(_look));
}

Task<> UINpcPainting::CoLoad(std::string look) {
  engine::SkeletonLook loaded = co_await engine::SkeletonLook::Load({}, look);
  // Paint may have run again during the load: if A was asked for and then B, A ends here.
  if (look != _look) co_return;
  _figure->SetLook(std::move(loaded));
  _figure->FitInto(RectTransform::Of(object())->Size());
  _figure->SetEnabled(true);
}

void UINpcPainting::SetGrayScale(bool is_grey) { _figure->material.grey = _statue->effects.grey = is_grey ? 1 : 0; }

// ---- A row ----

void UIQuestItem::Init(const DBGame_tb_player_npcquest& record, const Table_NpcQuest::Values* quest) {
  // While a finished quest still has its reward, the row shows `_reward_npc`; before and after
  // that, `_quest_npc`.
  const bool is_to_report = record.is_complete && !record.is_taken_reward;
  const EMapObjectType npc = !quest ? EMapObjectType::None : is_to_report ? quest->_reward_npc : quest->_quest_npc;
  _quest_title->SetText(TableManager::GetString(quest ? quest->_quest_title : 665 /* Nobody remembers this quest. */));
  _quest_npc_name->SetText(quest ? OnOneLine(NpcName(npc)) : "");
  _quest_npc_icon->Paint(npc);
  _go_complete->SetActive(is_to_report);
}

void UIQuestItem::OnClick_Item() {
  PlayButtonSound();
  if (_eventClick) _eventClick();
}

// ---- A message ----

bool UIQuestDetail::InitChatMessage(const Table_NpcQuest::Values& quest) {
  const QuestOffer* offer = OfferOfQuest(quest._key);
  return offer &&
         Write("\n<color=#777777>{0} : {1}</color>", offer->_mapobject_id, TableManager::GetString(offer->_question));
}

bool UIQuestDetail::Tell(const Table_NpcQuest::Values& quest, EMapObjectType npc, int32_t message) {
  std::string words = TableManager::GetString(message);
  // A blank message gives way to the quest's question. The loop has no break, so the last matching
  // row wins.
  if (words.find_first_not_of(" \t\n") == std::string::npos)
    for (const auto* question : Table_NpcQuest_Question::_list)
      if (question->_quest_id == quest._key) words = TableManager::GetString(question->_question);
  return !words.empty() && Write("\n<color=#efefef>{0}</color> : {1}", npc, std::move(words));
}

bool UIQuestDetail::Write(std::string_view format, EMapObjectType npc, std::string words) {
  // Checked before anything is drawn, so false leaves painting and text as they were.
  if (!FindMapObject(npc)) return false;
  UpdateNpc(npc);
  _text_message->SetText(engine::Format(format, OnOneLine(NpcName(npc)), OnOneLine(std::move(words))));
  return true;
}
