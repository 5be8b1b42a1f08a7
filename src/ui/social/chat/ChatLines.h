#pragma once
#include <deque>

#include "ui/framework/Widgets.h"

// The latest lines of a chat, the oldest first.
class ChatLines {
 public:
  explicit ChatLines(size_t most) : _most(most) {}

  // False, with a warning, for an empty line.
  bool Add(std::string line);
  void Clear() { _lines.clear(); }
  int32_t Count() const { return static_cast<int32_t>(_lines.size()); }
  // Lets a list show them in its rows "Item_Source", unless it does already. They must outlast it.
  void ShowIn(ListView& list) const;

 private:
  std::deque<std::string> _lines;
  size_t _most;
};

// A plain log of chat lines, for a screen that wants one of its own. Its layout has its name.
class UIPanel_Chat final : public Component {
 public:
  // The view follows only while it rests at the newest line.
  void WriteChat(std::string chat);
  void WriteChat(std::string_view format, const auto& first, const auto&... others) {
    WriteChat(engine::Format(format, first, others...));
  }
  void FadePanel();

  void OnEnabled() override { _logs.ShowIn(*_listView); }
  FIELDS(Component, _listView)

 private:
  Ref<ListView> _listView;
  ChatLines _logs{512};
};
