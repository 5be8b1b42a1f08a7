#pragma once
#include "core/Handler.h"
#include "enums/Tutorial.h"
#include "tables/NpcQuest.h"
#include "tables/Stage.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"

class UIBaseItemSlot;
class UIPanel_AskEnterStage;
class UIPanel_CashShop;
class UIPanel_HUD;
class UIPanel_HeroInformation;
class UIPanel_Inventory_WithEquipment;
class UIPanel_ItemInformation;
class UIPanel_ItemMerchant;
class UIPanel_MyDungeonList;
class UIPanel_NpcMenu;
class UIPanel_QuestGuide;
class UIPanel_Smith;
class UIPanel_TodayQuestComplete;
class Slot;
struct DBGame_tb_player_npcquest;
enum class EEquipment : int32_t;
enum class EItemType : int32_t;

// Guided play: it leads a new hero through a chain of missions (missions/), and later points at whatever a quest asks
// for (guides/). All of that runs in routines of this panel, and ends with StopAll. docs/tutorial.md tells more.
class UIPanel_SmartTutorial final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  using Quest = Table_NpcQuest::Values;
  using QuestRecord = std::shared_ptr<DBGame_tb_player_npcquest>;

  void Show() override;
  void Hide() override;

  // ---- Starting and stopping ----

  // Ends all guidance, and takes its marks off the screen.
  void StopAll();
  // Starts the missions anew at once, and the guides after so many seconds.
  void RestartHelperProcess(float delay);
  void ForceRestartTutorial() { RestartHelperProcess(1); }
  // Begins the missions again from the first; for the operators.
  void ResetTutorial();

  // ---- Fingers ----

  enum Finger : size_t { kOnYes, kOnAnswer, kOnNewQuest, kOnWayOn, kOnWay, kSpare, kFingers };
  void ShowFinger(size_t index, const SceneObject* target);
  void ShowFinger(size_t index, engine::Vec3 local_position);
  void HideFinger(size_t index);
  void HideAllFinger();
  bool IsExistVisibleFinger() const;
  // Whether the HUD is there, with no screen over it.
  bool IsHudVisible() const;
  // Finds it by its name in any letter case, also while it is hidden.
  SceneObject* GetObjectInHud(std::string_view name) const;

  // ---- Walking, and following quests ----

  // Walks the hero to somebody, in whichever village, and begins a talk.
  void QuestTrackingStart(EMapObjectType npc);
  // Leads to what the quest needs next.
  void QuestTrackingStart(const Quest* quest);
  // The same at the player's wish, after which the guides take an active part.
  void ClickQuestTrackingStart(const Quest* quest);
  // Does that for whoever has not got the guide at hand.
  static void ShowTheWay(const Quest& quest);
  void QuestTrackingStop();
  void MoveToOtherVillage(int32_t region);
  // Takes up a walk that had to change the village.
  void MoveToSavedNpcForce();
  Task<> COPlayerMoveToNpcForce(EMapObjectType npc, bool opens_menu);

  // ---- The way over the screens. Stages are given by their keys; 0 is none. ----

  // Leads over the world map to a stage, or to the PvP lobby, until the player follows something else; without either,
  // the guides go on as they were. For a stage that is still locked, all of these lead to the open one before it.
  void GuideStage(const Table_Stage_Stage::Values* stage, bool is_pvp);
  Task<> PlayStateHelper_GotoDungeon(int32_t stage_key, bool is_pvp = false, bool is_forced = false);
  Task<> GuideMission(int32_t stage_key, bool is_pvp);
  Task<> PlayStateHelper_GotoHome();
  Task<> PlayStateHelper_TutorialFieldGuide();
  Task<> MineDungeonGuide();
  Task<> PlayStateHelper_TodayQuestChecker();
  // Nothing starts these at present.
  void EnterStage(int32_t dungeon_id, int32_t stage_no);
  void GoToDungeon();
  Task<> NavigationGuide();
  Task<> PlayStateHelper_SkillInfo();
  Task<> PlaySteteHelper_PerkInfo() { co_return; }

  // ---- The guides of quests ----

  Task<> PlayStateHelper_GoToNpc_ForQuest(float period);
  // Announces the next quest and, unless the guides are busy with another one, leads there.
  Task<> PlayStateHelper_GoToNpc_ForNew(bool only_marks);
  Task<> PlayerStateHelper_CompleteChecker(QuestRecord record);
  Task<> PlayStateHelper_GoToNpc_ForProgress(QuestRecord record);
  Task<> PlayStateHelper_GoToNpc_ForReward(QuestRecord record);
  Task<> PlayStateHelper_CheckNpcQuestYes();

  // ---- The chain. Each mission tells from the hero's records whether it is due, and where to go on. ----

  Task<> PlayStateHelper_TutorialChapter();
  // Runs a mission. If it loses its way, the screen is cleared so that it can be run again.
  Task<> Attempt(Task<> mission);
  void TutorialComplete();

  Task<> PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step1();
  Task<> PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step3();
  Task<> PlayStateHelper_Tutorial_FirstDungeon();
  Task<> PlayStateHelper_Tutorial_HeroInformation();
  Task<> PlayStateHelper_Tutorial_NewQuest1();
  Task<> PlayStateHelper_Tutorial_MoveToNpcForQuest3010();
  Task<> PlayStateHelper_Tutorial_NewQuest2();
  Task<> PlayStateHelper_Tutorial_MoveToNpcForQuest4020();
  Task<> PlayStateHelper_Tutorial_MoveToNpcForQuest3080();
  Task<> PlayStateHelper_Tutorial_SkillAndPerk();
  Task<> PlayStateHelper_Tutorial_FirstField();
  Task<> PlayStateHelper_Tutorial_CashShop();
  Task<> PlayStateHelper_Tutorial_CheckAllItemEquipment();
  Task<> PlayStateHelper_Tutorial_BossBattle();
  // Closes the vagabond's menu once he has paid.
  Task<> CheckNPCPanel();
  // Brings the guide window back whenever it has been taken away.
  Task<> ShowTutorialGuideField();

  // ---- Missions that are no part of the chain ----

  Task<> PlayStateHelper_Tutorial_CheckItemEquipment_Weapon();
  Task<> PlayStateHelper_Tutorial_CheckItemEquipment(ETutorialMission mission, EItemType type, EEquipment position);
  Task<> PlayStateHelper_Tutorial_MailBox();
  Task<> PlayStateHelper_Tutorial_NewQuest3();
  // Offers three presents to choose from, between two missions.
  Task<> PlayStateHelper_Tutorial_TutorialReward(int32_t step, ETutorialMission after, ETutorialMission unless);
  // Done when the server has answered.
  Job<> ShowTutorialReward(int32_t step);
  void OnClick_TutorialRewardItem(UIBaseItemSlot& slot);

  Ref<TutorialButtonGuideWindow> _tutorial_guide_window;
  bool processGuide = false;  // the guides lead; else they only mark what is new

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 private:
  using Target = TutorialButtonGuideWindow::Target;
  using Hint = TutorialButtonGuideWindow::Hint;
  using Condition = std::function<bool()>;
  struct StageWay;
  struct DressingHints;

  Task<> COStart();
  Task<> COShow();
  Task<> StartPlayStateHelper(float delay);
  void StartQuestGuides();
  Task<> CoShowCompletion();
  void PayCompletion();

  // ---- The steps of which missions are made. All but `Comes` end the attempt when they fail. ----

  // Waits for the player to tap it; doing what the tap stands for is the caller's part.
  Task<> Point(Target target, Hint hint = {});
  Task<> Say(int32_t text) { return _tutorial_guide_window->AwaitReading(text); }
  // Waits for something to come about, for as long as the server or the player is waited for and `patience` more
  // real seconds.
  Task<bool> Comes(Condition condition, float patience = 2);
  Task<> Expect(Condition condition, float patience = 2);
  Task<> ExpectShown(Ref<UIPanel_Base> panel);
  // Waits until nothing is asked of the server or of the player any more.
  Task<> Settle();
  // Settles, and hides all but the HUD.
  Task<> ClearScreen();
  // For a mission that cannot go on now, and has not failed: says why, and lets the hero roam until it can.
  Task<> RoamUntil(Condition can_go_on, int32_t why);
  // Does that while the bags are too full, and shows their button.
  Task<> AwaitRoom(Condition has_room);
  Task<> Frames(int32_t count);
  template <class Panel>
  Task<Ref<Panel>> Fetch(EUIPanelType type) {
    const Ref<UIPanel_Base> panel = co_await FetchPanel(type);
    co_return dynamic_cast<Panel*>(panel.get());
  }
  Task<Ref<UIPanel_Base>> FetchPanel(EUIPanelType type);
  // Keeps a finger on whatever waits for a tap between two steps.
  Task<> CoPointAtWayOn();

  // Walks up to the menu's owner, and has the player begin the talk.
  Task<> Visit(Ref<UIPanel_NpcMenu> menu);
  Task<> Greet(Ref<UIPanel_NpcMenu> menu, Hint hint = {});
  Task<> Listen(Ref<UIPanel_NpcMenu> menu);
  Task<> ChooseQuest(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint = {});
  Task<> SayYes(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint = {});
  // Leads through the talk until the quest is paid for.
  Task<> Report(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint = {});
  Task<> SeeReward(Ref<UIPanel_NpcMenu> menu);
  Task<> OpenWorldMap(Hint hint = {});
  Task<> PointAtEntrance(size_t index, Hint hint);
  // Presses the button of the question before a stage. If the hero leaves, all routines end within it.
  Task<> Depart();
  // Keeps a finger on the way out of a stage, until the hero has taken it.
  Task<> KeepPointingHome();

  // ---- Parts of single missions ----

  Task<> TeachWalking();
  Task<> ShowWayBackToPantry();
  Task<> ExplainLevelUp();
  Task<> SpendStatPoints(Ref<UIPanel_HeroInformation> panel_heroinfo);
  Task<> PointAtNewQuest(Hint hint);
  Task<> BuyPotions(Ref<UIPanel_ItemMerchant> panel_npc);
  Task<> EmptyMailbox();
  Task<> ReinforceWeapon(Ref<UIPanel_Smith> panel_npc);
  Task<> AwaitEntry(int32_t stage_key);
  Task<> LeadToFirstStage();
  Task<> LeadToFirstField();
  Task<> LeadThroughFirstField();
  Task<> Draw(Ref<UIPanel_CashShop> panel_shop, size_t entry, int32_t step, Hint hint);
  Task<> OpenBags(ETutorialMission mission, Hint hint);
  // Has the player open a present that lies in the bags.
  Task<> Unwrap(ETutorialMission mission, Hint bags);
  Task<bool> PutOn(ETutorialMission mission, std::shared_ptr<Slot> target_slot, EEquipment position,
                   DressingHints hints);
  Task<> CloseBags(ETutorialMission mission, Hint hint);

  // ---- Parts of the guides ----

  Task<bool> PassDoor(Ref<Component> door);
  Task<> RunTo(float x);
  static bool IsRunningTo();
  Task<> CoHeedPlayer();
  StageWay WayTo(int32_t stage_key, bool is_pvp) const;
  bool IsAnyListOpen() const;
  SceneObject* NextInList(const StageWay& way) const;
  void ShowDirection(EMapObjectType npc);
  using InMenu = std::function<const Component*(const UIPanel_NpcMenu& menu)>;
  Task<> LeadToNpc(EMapObjectType npc, InMenu target, Condition is_over);
  Task<> PointAtAnswer(EMapObjectType npc, InMenu target, Condition may_point);
  Task<> GuideDelivery(QuestRecord record);
  bool IsWindowUp() const { return _tutorial_guide_window->IsRunning(); }

  Ref<SceneObject> _finger_rect, _go_wrapper_tutorial_reward;
  std::vector<Ref<UIBaseItemSlot>> _reward_item_slots;
  std::array<Ref<SceneObject>, kFingers> _fingers;

  Ref<SceneObject> _go_hud;
  Ref<UIPanel_HUD> _panel_hud;
  Ref<UIPanel_TodayQuestComplete> _panel_todayquestcomplete;
  Ref<UIPanel_QuestGuide> _panel_questguide;
  Ref<UIPanel_MyDungeonList> _panel_mydungeonlist;
  Ref<UIPanel_Base> _panel_raidlobby, _panel_pvpnormallobby;
  Ref<UIPanel_AskEnterStage> _panel_askenterstage;
  Ref<UIPanel_ItemInformation> _panel_iteminformation;

  const Quest* _quest_for_tracking = nullptr;
  double _next_card_at = 0;   // in real time
  bool _init_system = false;  // the panels above are there
  bool initShow = false;
  Job<> _routine_40001;  // the finger's way to the mine
  Job<> _routine_move_to_npc_force, _routine_new;
};
