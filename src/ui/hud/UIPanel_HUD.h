#pragma once
#include "core/Handler.h"
#include "core/Messages.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/controls/DirectionState.h"

class MapRoom;
class UIBuffIcons;
class UIHUD_ActionButton;
class UIHUD_BossInfo;
class UIHUD_ClearInfo;
class UIHUD_FriendlyPVPInfo;
class UIHUD_GuideMission;
class UIHUD_PVPNormalInfo;
class UIHUD_Party;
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
  // Closes the list of the village's people.
  Task<bool> HideByBackButton() override;

  // While it is set, the controls and most of the menu ignore the player.
  bool _lock_controller = false;
  bool LockController() const { return _lock_controller; }
  void LockController(bool locked) { _lock_controller = locked; }
  // False freezes bars and controls.
  void pIsUpdate(bool updates) { _isUpdate = updates; }

  // ---- Controls ----

  void OnPointerDown_Left() { Steer(false, true); }
  void OnPointerUp_Left() { Steer(false, false); }
  void OnPointerDown_Right() { Steer(true, true); }
  void OnPointerUp_Right() { Steer(true, false); }
  // Acts; in a dungeon again and again until OnBtnActionUp.
  void OnBtnActionDown();
  void OnBtnActionUp();
  void OnClick_PadKeyA();
  // Lets go of all controls without telling the hero.
  void CancelPadEvent();
  // Uses the skill of a button, 0 to 4.
  void OnBtnSkill(int32_t index);
  void OnBtnSkill_1() { OnBtnSkill(0); }
  void OnBtnSkill_2() { OnBtnSkill(1); }
  void OnBtnSkill_3() { OnBtnSkill(2); }
  void OnBtnSkill_4() { OnBtnSkill(3); }
  void OnBtnSkill_5() { OnBtnSkill(4); }
  void OnBtnFieldSpeed2X();
  void UpdateSkillSlotsPublic() { UpdateSkillSlots(); }
  // What the action button serves now.
  EMapObjectType CurrentMapObjecType() const { return _mapObjType; }

  std::function<void()> _onBtnFieldSpeed2X;  // its button shows only while this is set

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
  // Shows the sheet of the hero being played, whatever the controls' lock says.
  static void ShowHeroInformation();
  void Click_PlayerSkill();
  void Click_PlayerMailBox();
  void Click_Location();
  // Opens the map of stages in the village, and asks for a portal elsewhere.
  void Click_Portal();
  void Click_BattleSetting();
  void Click_OpenCashShop();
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

  void ShowFriendlyPVPInfo();
  void ShowPVPNormalInfo();
  void SetPVPNormalResult(bool draw, int32_t win_team_id);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnFixedStep() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 private:
  // The dots on menu buttons, in the order of their table in UIPanel_HUD_Badges.cpp.
  enum class Badge {
    Information,
    Inventory,
    Skill,
    Mail,
    Shop,
    Setting,
    BonusCash,
    Collection,
    DailyCheck,
    Roulette,
    GuideMission,
    Pass,
    GlobalEvent,
    Quest,
  };

  void ShowForMode();
  void ShowMiniMap();
  void HideForDuel();
  Task<> CoServerNotice();
  void ShowServerNotice(bool show);
  void OnUpdateNpcQuest(const ObserverSystem::Msg::OnUpdateNpcQuest& update);

  void Steer(bool right, bool down);
  void PollControls();
  void Update_ActionInfo(bool force);
  void UpdateSkillSlots();
  void UpdateSkillIcons();

  void FindBadges();
  // Whether a badge is lit; that outlives scenes.
  static bool& NoticeFlag(Badge badge);
  SceneObject& BadgeObject(Badge badge) const { return *_badges[static_cast<size_t>(badge)]; }
  // Shows or hides a badge, and remembers that.
  void SetNotice(Badge badge, bool show);
  void RestoreBadges();
  void UpdateRoulette();
  void UpdateQuestBadge();
  // Asks the server what waits behind the buttons, once the scene has settled.
  void StartNoticeChecks();
  Task<> CoCheckMail();
  Task<> CoCheckRouletteInfo();
  Task<> CoCheckGlobalEventPanelAndRoulette();
  Task<> CoCheckCashShop();
  Task<> CoCheckSeasonPass();

  // Sounds the button, and tells whether the player may use it.
  bool Pressed() const;
  void ShowNpcButtonByTown();

  void ShowStageTitle(int32_t dungeon_id, int32_t stage_no);
  void UpdateExitCountDown();
  void ShowBoast(const std::string& text);

  Ref<SceneObject> _top, _leftTop, _rightUp, _rightTop;
  Ref<UIHUD_Status> _status;
  Ref<UIBuffIcons> _buffIcons;
  Ref<Text> _text_server_notice;
  bool _isUpdate = true;

  std::vector<Ref<UIHUD_SkillButton>> _skill_buttons;
  Ref<UIHUD_ActionButton> _action_button;
  Ref<engine::Animator> aniAction, aniMoveLeft, aniMoveRight;
  DirectionKeyState _key_state;
  DirectionButtonState _btn_state;
  bool pressActionButton = false;
  bool _is_action_by_key = false;
  float curPressActionTime = 0;
  EMapObjectType _mapObjType{}, _prev_mapObjType{};

  std::vector<Ref<SceneObject>> _menu_items;  // by EHudMenuItem
  std::vector<Ref<SceneObject>> _badges;      // by Badge
  Ref<SceneObject> _go_event, _btn_speed, _btnExitTutorial, questGuideCoursor;
  Ref<SceneObject> _img_player_battle, _img_player_home, _go_autobattle_on;
  Ref<Text> _roulette_cooltime;
  std::optional<int32_t> _roulette_seconds;  // as last written
  Ref<engine::Animator> townAni;
  std::vector<Ref<SceneObject>> _town_button_array;
  std::vector<Job<>> _notice_checks;

  Ref<CanvasGroup> _imgStageClear, _imgStageFailed;
  Ref<SceneObject> stageClearIcon, _go_quest_new, _you_win, _you_lose, _pvp_begin;
  Ref<Text> textStageClearCountDown, _field_round, _text_boast_item;
  Job<> _boast_timer;
  int32_t _new_quest = 0;  // the one that the marker announces; 0 for none

  Ref<UIHUD_Quest> _hud_quest;
  Ref<UIHUD_StageInfo> _stage_info;
  Ref<UIHUD_ClearInfo> _clearInfo;
  Ref<UIHUD_BossInfo> _bossInfo;
  Ref<UIHUD_FriendlyPVPInfo> _pvpInfo;
  Ref<UIHUD_PVPNormalInfo> _pvp_normal_Info;
  Ref<UIHUD_GuideMission> guideMissionItem;
  Ref<UIFieldRecords> _uifieldrecords;
  Ref<UIHUD_Party> _party;
  Ref<RawImage> _minimap;
  Ref<MapRoom> _mapped_room;  // the first of the map that it shows
};
