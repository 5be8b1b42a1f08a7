/*
 * Keeps the latest game and chat lines and shows them in a list, newest on top. The static writers
 * reach the panel through a reference held by the engine, which OnCreated sets, so lines written
 * before that are dropped with a warning. Each new line goes to the front of _logs, and Show then
 * has the list ask MakeRow for its rows. Thoughts take another path and are never stored: they
 * become a bubble over the hero or a notice.
 */
#include "ui/hud/UIPanel_Log.h"

#include "core/EditorDebug.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/Log_TextElement.h"

REGISTER_COMPONENT(Log_TextElement);
REGISTER_COMPONENT(UIPanel_Log);
OPERATIONS(UIPanel_Log, Show);

namespace {

struct LiveLog {
  Ref<UIPanel_Log> _logPanel;
};

Ref<UIPanel_Log>& TheLog() { return engine::Engine::Current().Get<LiveLog>()._logPanel; }

}  // namespace

void UIPanel_Log::OnCreated() {
  TheLog() = this;
  // The list starts empty and calls MakeRow for a row when it needs one.
  _listView->Init(0, [this](ListView& list, int32_t index) { return MakeRow(list, index); });
}

SceneObject* UIPanel_Log::MakeRow(ListView& list, int32_t index) {
  // An index outside _logs gets no row.
  if (index < 0 || index >= std::ssize(_logs)) return nullptr;
  SceneObject* row = list.NewRow("Item_Source");
  Log_TextElement& line = *row->GetComponent<Log_TextElement>();
  line._text_log->SetText(_logs[static_cast<size_t>(index)]);
  line.UpdateSizeFitter();
  return row;
}

void UIPanel_Log::UpdateCanvas() {
  if (TheLog()) TheLog()->Show();
}

void UIPanel_Log::Show() {
  CanvasGroup& group = *GetComponent<CanvasGroup>();
  // A fade begun by FadePanel must end first, or it would go on pulling alpha down after the next
  // line sets it to 1.
  KillTweens(group);
  group.alpha = 1;
  _listView->SetCount(static_cast<int32_t>(_logs.size()));
}

void UIPanel_Log::FadePanel() { FadeTo(*GetComponent<CanvasGroup>(), 0, 1); }

void UIPanel_Log::WriteLog(std::string_view color, std::string line) {
  const Ref<UIPanel_Log> log = TheLog();
  if (!log) return EditorDebug::LogWarning("log panel not found.");
  if (line.empty()) return EditorDebug::LogWarning("WRITE LOG ERROR");
  // Without a colour the line is stored as it came; otherwise the tag is stored with it, so pLogs
  // gives back marked-up text.
  log->_logs.push_front(color.empty() ? std::move(line) : engine::Format("<color={0}>{1}</color>", color, line));
  // The 65th line pushes out the oldest, at the back.
  if (log->_logs.size() > MAX_LOGCOUNT) log->_logs.pop_back();
  log->Show();
}

void UIPanel_Log::Think(std::string_view thought) {
  if (!TheLog()) return;
  if (thought.empty()) return EditorDebug::LogWarning("WRITE LOG ERROR");
  while (thought.starts_with('(')) thought.remove_prefix(1);
  while (thought.ends_with(')')) thought.remove_suffix(1);
  const UIManager* screens = UIManager::Instance();
  // An open top panel takes the thought as a notice, and the bubble is then left out.
  if (screens && screens->GetShowingTopPanel()) return Tell(std::string(thought));
  if (Player* hero = Player::Instance()) hero->pUIHelper().ShowMonolog(std::string(thought));
}

void UIPanel_Log::WriteLog_InventoryFull() {
  constexpr int32_t kFirstSigh = 606, kSighs = 10;
  Monologue(TableManager::GetString(kFirstSigh + engine::Engine::Current().random.Range(0, kSighs)));
}
