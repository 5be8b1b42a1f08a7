#pragma once
#include "ui/framework/Widgets.h"

// A line of text that fades in, rises a little and is gone after two seconds: feedback that needs no answer.
// It goes on while the game is paused.
class UIOneLineNotice final : public Component {
 public:
  // One after the other, 1.5 s apart. The same text is not repeated within a second, nor while it waits for its turn.
  static void Spawn_UIOneLineNotice(std::string text, float startY = 0);
  static void Spawn_CollectingGoldNotice(int64_t gold);
  static void Spawn_CollectingExpNotice(int64_t exp);
  // With its sound, and the badge of the mailbox.
  static void Noti_Received_Mailitem();

  const std::string& pText() const;
  // Starts it, `notice_count` places down the queue.
  void SetText(std::string text, float startY = 0, int32_t notice_count = 0);

  void OnDestroyed() override;
  FIELDS(Component, _rect_wrapper, _text, _shine)

 private:
  static UIOneLineNotice* Make(std::string_view layout);
  static bool IsWaiting(std::string_view text);
  void PlayShine();

  Ref<RectTransform> _rect_wrapper;  // what moves, with the text in it
  Ref<Text> _text;
  Ref<Image> _shine;   // may glint when it is there; none: it does not
  double _begins = 0;  // real time at which it fades in
};
