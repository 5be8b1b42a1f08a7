#pragma once
#include "ui/framework/Widgets.h"

class DungeonClearManager;

// Says what the stage asks for and counts along. When that is done it tells everybody, once, and becomes the button
// that ends the stage.
class UIHUD_ClearInfo final : public Component {
 public:
  // Begins anew, for the stage being played.
  void Refresh();
  void OnBtnClear();

  void OnFrame() override;
  FIELDS(Component, _clear_condition_container, _clear_effect_container, _clearCondition, _cur, _target,
         _perfectIcon)

 private:
  // The stage's score; none where there is no goal to show.
  static const DungeonClearManager* Tracker();
  void ShowCounter(const DungeonClearManager& score);
  void ShowRate(int32_t kills, size_t monsters, float wanted);
  Task<> CoAnnounce();
  void ShowClearEffect();

  Ref<SceneObject> _clear_condition_container, _clear_effect_container, _perfectIcon;
  Ref<Text> _clearCondition, _cur, _target;
  bool _isClear = false, _isPerfect = false;
  float _until_pass = 10;  // seconds until it next looks at the score
};
