#pragma once
#include "engine/core/SceneObject.h"

class UIChatMessage;

// What a hero says: bubbles and emoticons over its head, and the line into which the player types. It stands on the
// local player and on other players' avatars.
class PlayerUIHelper final : public engine::Component {
 public:
  // The one on that object; it is added if there is none.
  static PlayerUIHelper& Of(engine::SceneObject& hero);

  // Shows a thought and moves the older ones up. Dropped within a second of the last, and during automatic battle.
  void ShowMonolog(std::string text);
  void ShowChat(std::string text);
  // Hides the thoughts that show now, for so many real seconds.
  void InstantHideAllDialogs(float seconds);

  void ShowEmoticon(int32_t emoticon_id);
  // Tells the players around.
  void SendEmoticon(int32_t emoticon_id);

  // Both clean the text first; an empty one is dropped. False, and a notice, if the line to the others is cut.
  bool SendRegionChat(const std::string& text);
  bool SendPartyChat(const std::string& text);
  // Lets the player type a line and sends it. OnShowKeyboard tells when that begins and when it ends.
  void ShowChatKeyboard();
  void ShowPartyChatKeyboard();

  void OnFixedStep() override;
  void OnDisabled() override;

 private:
  using Sink = bool (PlayerUIHelper::*)(const std::string&);
  engine::Task<> CoShowMonolog(std::string text);
  engine::Task<> CoShowEmoticon(int32_t emoticon_id);
  void CloseEmoticon();
  void OpenKeyboard(Sink sink);
  engine::Task<> CoKeyboard(Sink sink);

  std::vector<engine::Spawned<UIChatMessage>> _monologs;  // the oldest first
  float _monolog_delay = -1;                              // seconds; the next one may show below 0
  engine::Spawned<engine::SceneObject> _popupEmoji;
  engine::Ref<engine::SceneObject> _chat_line;  // while the player types
};
