#pragma once
#include "engine/value/TextFormat.h"
#include "ui/framework/Widgets.h"

// The HUD's list of game and chat lines, and the way to the hero's thoughts. Without a HUD a line is dropped.
//
// A text is a format only when arguments follow it. What other players wrote is always an argument, or stands alone.
class UIPanel_Log final : public Component {
 public:
  static constexpr size_t MAX_LOGCOUNT = 64;

  static void WriteLogStatic(std::string_view log, const auto&... args) { WriteLog({}, Filled(log, args...)); }
  static void MegaPhone(std::string_view log, const auto&... args) { WriteLog("#FA65F3", Filled(log, args...)); }
  static void WriteFriendChat(std::string_view log, const auto&... args) { WriteLog("#008CFF", Filled(log, args...)); }
  static void WritePartyChat(std::string_view log, const auto&... args) { WriteLog("#00d200", Filled(log, args...)); }
  static void WriteGuildChat(std::string_view log, const auto&... args) { WriteLog("#AF00CE", Filled(log, args...)); }

  // Shows a thought in a bubble over the hero, without the brackets around it; as a notice when a screen lies before him.
  static void Monologue(std::string_view log, const auto&... args) { Think(Filled(log, args...)); }
  // Lets the hero sigh about full bags.
  static void WriteLog_InventoryFull();

  // Brings the list back to its newest line.
  static void UpdateCanvas();
  void Show();
  void FadePanel();
  // The newest first.
  const std::deque<std::string>& pLogs() const { return _logs; }

  void OnCreated() override;
  FIELDS(Component, _listView)

 private:
  static std::string Filled(std::string_view log, const auto&... args) {
    return sizeof...(args) == 0 ? std::string(log) : engine::Format(log, args...);
  }
  static void WriteLog(std::string_view color, std::string line);
  static void Think(std::string_view thought);
  SceneObject* MakeRow(ListView& list, int32_t index);

  Ref<ListView> _listView;
  std::deque<std::string> _logs;
};
