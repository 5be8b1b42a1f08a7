#pragma once
#include "engine/core/Component.h"

// Owns the speed of game time: pauses held by owners, slow motion, and the short freeze of a heavy hit. Durations
// count real time.
class TimeScaler : public engine::Component {
 public:
  enum class EPauseOwnerType : int32_t {
    Door,
    MessageBox,
    Option,
    SkillManage,
    Inventory,
    MailBox,
    HeroInformation,
    MonsterInformation,
    Stiffen,
    BossKill,
    UserDieInPVP,
    QuestProbe,
    CashShop,
    QuestLog,
    RequestDungeonResult,
    DungeonResult,
    BattleSetting,
    Tutorial_LevelUp,
    Chat,
    Disconnected,
    DungeonStateNextLevel,
    AskEscape,
    AskEnableAutoPotion,
    Tutorial_AttDesc,
    Tutorial_UseSkill,
    FieldSpeedUpAD,
    End
  };

  // What the game around it decides: in the village time never stops, and while others play along only owners that
  // insist may stop it. app/Connections.cpp sets both.
  struct Surroundings {
    std::function<bool()> in_village = [] { return false; };
    std::function<bool()> is_net_playing = [] { return false; };
  };
  static Surroundings& Around();

  static TimeScaler* Instance();
  void OnCreated() override;

  void Pause(EPauseOwnerType ownerType, bool onNetPlay = false);
  // Time runs again when the last owner resumes, also if this one never paused.
  void Resume(EPauseOwnerType ownerType);
  bool GetIsPause(EPauseOwnerType ownerType) const;
  bool IsPoase() const;
  // For a new scene: nobody holds a pause any more.
  void ClearPauses();

  // At once, whatever pauses are held.
  void Set_AtDefalut();
  // Slow motion. Only one timed request runs at a time; it waits while a pause is held.
  void Set_ForDuration(float timeScale, float duration);
  void Set_ForDuration_Slowly(float timeScale, float duration, float returnDuraion);
  // Freezes the game for a moment.
  void Stiffen(float delay);

  float DefaultTimeScale() const { return _defaultTimeScale; }
  void DefaultTimeScale(float scale) { _defaultTimeScale = scale; }

 private:
  engine::Task<> CoSlowMotion(float timeScale, float duration, float returnDuraion);
  engine::Task<> CoStiffen(float delay);
  void StopTimed();
  void SetScale(float scale);

  float _defaultTimeScale = 1;
  std::map<EPauseOwnerType, bool> _pauseSwitches;
};
