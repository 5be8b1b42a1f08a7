/*
 * Keeps a limited run of chat lines and feeds them to a list view. The list asks for its rows by
 * index and reads the lines straight from the store, so after each change it must be told the new
 * count.
 */
#include "ui/social/chat/ChatLines.h"

#include "core/EditorDebug.h"
#include "ui/hud/Log_TextElement.h"

REGISTER_COMPONENT(UIPanel_Chat);

bool ChatLines::Add(std::string line) {
  if (line.empty()) {
    EditorDebug::LogWarning("WRITE LOG ERROR");
    return false;
  }
  _lines.push_back(std::move(line));
  if (_lines.size() > _most) _lines.pop_front();
  return true;
}

void ChatLines::ShowIn(ListView& list) const {
  if (list.IsInitialized()) return;
  list.Init(Count(), [this](ListView& rows, int32_t index) -> SceneObject* {
    if (index >= Count()) return nullptr;
    SceneObject* row = rows.NewRow("Item_Source");
    row->GetComponent<Log_TextElement>()->_text_log->SetText(_lines[static_cast<size_t>(index)]);
    return row;
  });
}

void UIPanel_Chat::WriteChat(std::string chat) {
  _logs.ShowIn(*_listView);
  // Asked before the line is added; afterwards the last index would mean the new line, which has
  // no row yet.
  const bool shows_newest = _logs.Count() == 0 || _listView->ShownRow(_logs.Count() - 1);
  if (!_logs.Add(std::move(chat))) return;
  _listView->SetCount(_logs.Count(), false);
  if (shows_newest) _listView->MoveTo(_logs.Count() - 1);
}

void UIPanel_Chat::FadePanel() { FadeTo(*GetComponent<CanvasGroup>(), 0, 1); }
