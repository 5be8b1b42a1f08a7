/*
 * Completes the quest tied to a searched thing: it shows the quest's panel, reports the quest, and
 * refreshes the marks once that is confirmed.
 */
#include "game/hero/travel/QuestProbe.h"

#include "core/Messages.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/map/objects/MapObjectManager.h"
#include "ui/framework/UIManager.h"
#include "ui/quests/UIPanel_QuestProbe.h"

static Task<> ShowQuestProbePanel(Ref<UIManager> panels, int32_t quest_id) {
  co_await panels->ShowPanel(EUIPanelType::Panel_QuestProbe);
  if (const auto panel = co_await panels->GetPanel<UIPanel_QuestProbe>(EUIPanelType::Panel_QuestProbe))
    panel->Init(quest_id);
}

void CompleteQuestProbe(MapObject& searched) {
  const int32_t quest_id = searched.GetQuestProbeKey();
  if (quest_id == 0) return;
  // Cleared before the request goes out, so searching again while the answer is pending doesn't
  // report the quest twice.
  searched.SetQuestProbeKey(0);
  if (UIManager* panels = UIManager::Instance()) Detach(ShowQuestProbePanel(panels, quest_id));
  // Captures only the id, as the thing may be gone when the answer comes.
  WebClientController::NpcQuest_Complete(quest_id, [quest_id](bool completed) {
    if (!completed) return;
    if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUpdateNpcQuest(0, quest_id));
  });
}
