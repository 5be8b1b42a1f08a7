#pragma once
#include "core/Handler.h"
#include "ui/framework/Widgets.h"

class Hero;

// One fighter of a duel: its name, its lives, and a bar that flashes at a hit and drains after it.
class UIHUD_DuelSide final : public Component {
 public:
  // Shows it unhurt; without a fighter the name stays.
  void Reset(const Hero* fighter, bool has_lives);
  // Lets the bar drain from far beyond full, as the fight begins.
  void Begin(const Hero* fighter);
  void Update_Status(const Hero* fighter);
  void ShowLives(int32_t lives);

  FIELDS(Component, _textName, _slider, _imgHighlight, _lifes)

 private:
  static constexpr int32_t kLives = 2;

  Ref<Text> _textName;
  Ref<Image> _slider, _imgHighlight;
  std::vector<Ref<Image>> _lifes;
  int32_t _life = kLives, _hp_target = -1;
  float _hp = -1;  // as drawn
};

// What the HUD shows of a fight of one against one: both sides, the count-down, the clock and the outcome.
class UIHUD_DuelInfo : public Component {
 public:
  void SetFinish(bool isDraw, int32_t winTeam);
  FIELDS(Component, _hpbar_me, _hpbar_enemy, _countDown, _textRemainTime, _resultWin, _resultLose, _resultDraw)

 protected:
  void Open(const Hero* enemy, int32_t seconds, bool has_lives);
  void ShowCountDown(int32_t number);
  void BeginFight(const Hero* enemy);
  // Ticks aloud in the last seconds.
  void ShowRemainTime(int32_t seconds);

  Ref<UIHUD_DuelSide> _hpbar_me, _hpbar_enemy;
  Job<> _counting, _playing;  // they go on behind a screen that hides the HUD

 private:
  Ref<Text> _countDown, _textRemainTime;
  Ref<CanvasGroup> _resultWin, _resultLose, _resultDraw;
};

// A duel with another player. It follows the room's client.
class UIHUD_FriendlyPVPInfo final : public UIHUD_DuelInfo, public ObserverSystem::Listener {
 public:
  void Show();
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void OnChangedNetClientState_Ready();
  void OnChangedNetClientState_Playing();
  Task<> CoUpdate_CountDown();
  Task<> CoUpdate();

  int32_t _remainTime = 0;
};

// A duel with the copy of a rival. It is what makes the match's clock run.
class UIHUD_PVPNormalInfo final : public UIHUD_DuelInfo {
 public:
  void Show();

 private:
  Task<> CoUpdate_CountDown();
  void CoUpdate_Playing();
  Task<> COUpdate();
  Task<> COUpdateRemainTime();

  Job<> _timing;
};
