#pragma once
#include "core/Handler.h"
#include "core/Messages.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/controls/DirectionState.h"

class Player;
class UIBuffIcons;
class UIHUD_BossInfo;
class UIHUD_ClearInfo;
class UIHUD_FriendlyPVPInfo;
class UIHUD_GuideMission;
class UIHUD_PVPNormalInfo;
class UIHUD_Quest;
class UIHUD_SkillButton;
class UIHUD_StageInfo;
class UIHUD_Status;
class UIFieldRecords;
enum class EMapObjectType : int32_t;
namespace engine {
class Animator;
}

// What lies over every scene of play: the hero's bars, the controls, the menu with its badges, and the widgets of each
// mode. Its sources are one a topic: UIPanel_HUD_Controls, _Badges, _Menu and _Banners.
class UIPanel_HUD final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  enum class EHudMenuItem : int32_t {
    Event,
    Pass,
    Roulette,
    Attendance,
    Collection,
    Quest,
    Mail,
    Setting,
    HeroInformation,
    Skill,
    BattleHome,
    Shop,
    Inventory,
    Town,
    AutoBattle,
    Emoji,
    Chat,
    GuideMission,
    QuestList,
  };
  using NoticeType = ObserverSystem::Msg::OnHUDNotice::NoticeType;

  // The HUD of this scene; none before it has been loaded.
  static UIPanel_HUD* _Instance();

  // Shows it for the current scene. The hero and the map must be there.
  void Show() override;
  void Hide() override;

  // While it is set, the controls and most of the menu ignore the player.
  bool _lock_controller = false;
  bool LockController() const { return _lock_controller; }
  void LockController(bool locked) { _lock_controller = locked; }
  // False freezes bars and controls.
  void pIsUpdate(bool updates) { _isUpdate = updates; }

  // ---- Controls ----

  void OnPointerDown_Left();
  void OnPointerUp_Left();
  void OnPointerDown_Right();
  void OnPointerUp_Right();
  // Acts; in a dungeon again and again until OnBtnActionUp.
  void OnBtnActionDown();
  void OnBtnActionUp();
  void OnClick_PadKeyA();
  // Lets go of all controls without telling the hero.
  void CancelPadEvent();
  // Uses the skill of a button, 0 to 4.
  void OnBtnSkill(int32_t index);
  void OnBtnSkill_1() { OnBtnSkill(0); }
  void OnBtnFieldSpeed2X();
  void UpdateSkillSlotsPublic() { UpdateSkillSlots(); }
  // What the action button serves now.
  EMapObjectType CurrentMapObjecType() const { return _mapObjType; }

  std::function<void()> _onBtnFieldSpeed2X;

  // ---- Menu items and badges ----

  void ShowHudMenuItem(EHudMenuItem item, bool show);
  // Greys a button in or out.
  static void MenuBtnEnable(Button& btn, bool enable);
  // Hides what the tutorial brings back one by one.
  void UpdateHudMenuByTutorialStep();
  void UpdateHudMenuByTutorialStep_InWorldRegion();
  void UpdateHudMenuByTutorialStep_InDungeon();
  void ShowEventsWrapper(bool show);
  void HideButtonInTutorial() { HideExitButton(); }
  void HideExitButton();
  void QuestGuideCoursorSetActive(bool sign);

  void UpdateButtonStateByNotice(NoticeType notice_type, bool noti_show);
  void ShowMailNoti();
  void CheckGlobalEventPanel(bool offlineRewardCheck);
  void CheckCashShop();
  void CheckSeasonPass();
  void CheckCollection();
  // Whether a free turn of the roulette waits.
  static bool _p_is_notice_player_roulette();

  // ---- Menu buttons ----

  void OnBtnOpenOptionWindow();
  void OnClick_QuestWindow();
  void Click_OpenQuestLog();
  void Click_Chat();
  void Click_Emoji();
  void Click_Inventory();
  void Click_PlayerInformation();
  void Click_PlayerSkill();
  void Click_PlayerMailBox();
  void Click_Location();
  // Opens the map of stages in the village, and asks for a portal elsewhere.
  void Click_Portal();
  void Click_BattleSetting();
  void Click_OpenCashShop_Soul();
  void Click_OpenCashShop_Gold();
  void OnBtnOpenAttendanceReward();
  void OnBtnOpenAttendanceRewardLoop();
  void OnBtnOpenAttendanceEvent();
  void OnBtnOpenRoulette();
  void OnClick_Event();
  void OnClick_Pass();
  void OnBtnCollection();
  void OnBtnExitTutorial();
  void OnClick_NewQuest();
  void OnClick_CloseLogBig();

  // ---- The short cuts to the people of the village ----

  void OnClick_Town();
  void DropDownOnOff();
  void HideTown();
  void OnBtnTownNpc(int32_t index);
  // Opens the map of stages; `eventHide` runs when it has been closed.
  static void SelectDungeon(std::function<void()> eventHide);

  // ---- Banners and duels ----

  void ShowStageClear();
  void ShowImgStagePerfect() { ShowStageClear(); }
  void ShowImgStageFailed();
  void UpdateFieldRoundValue();
  void UpdateFieldRecord(const ObserverSystem::Msg::OnNetwork_FieldRecord& data);
  void ShowNewQuest(const ObserverSystem::Msg::OnNpcQuestNew& data);
  UIHUD_StageInfo& pStageInfo() const;

  void ShowFriendlyPVPInfo();
  void ShowPVPNormalInfo();
  void SetPVPNormalResult(bool draw, int32_t win_team_id);

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnFixedStep() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void UpdateSkillSlots();

  EMapObjectType _mapObjType{};
  bool _isUpdate = true;
};
