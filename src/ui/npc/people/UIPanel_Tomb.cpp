#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/party/NetPlayerClient.h"
#include "game/village/RegionManager.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "tables/Mine.h"
#include "tables/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/npc/people/UITombRanking.h"

namespace {

// The undertaker keeps the way into the catacombs, the endless one and that of the week, and their rankings.
class UIPanel_Tomb final : public UIPanel_NpcMenu {
 public:
  void OnStarted() override {
    _text_reward->SetText(WeeklyRewards());
    _btn_infinitytomb->SetActive(IsOpen(kEndless));
    _btn_weeklytomb->SetActive(IsOpen(kWeekly));
  }

  void Show() override {
    UIPanel_NpcMenu::Show();
    _rankwindow->Reset();
    _rank_window_weekly->Reset();
    _reward_window_weekly->SetActive(false);
  }

  void OnClick_Conversation() override { OnClick_Remark(826 /* They used to be so quiet */); }

  void OnClick_Use() {
    constexpr int32_t kLeastLevel = 10;
    NpcSounds::Touch();
    if (engine().random.Range(0, 10) == 0 || TheHero().stat->level < kLeastLevel)
      return NpcTalk(827 /* Not just now */, ThenMainMenu());
    const DBGame_tb_player_tomb_raider& record = *TheHero().tomb_dungeon;
    const bool has_been_down = record.current_level > 1 || record.max_level > 1;
    NpcTalk(832 /* Where to? */, [this, ways = has_been_down ? WaysOn(record) : FirstWays()] { ShowAnswers(ways); });
  }

  void OnClick_Rank() { _rankwindow->OnClick_Rank(); }
  void OnClick_Rank_Weekly() { _rank_window_weekly->OnClick_Rank(); }
  void OnClick_ShowReward_Weekly() { NpcSounds::Touch(), _reward_window_weekly->SetActive(true); }
  void OnClick_CloseReward_Weekly() { NpcSounds::Touch(), _reward_window_weekly->SetActive(false); }

  FIELDS(UIPanel_NpcMenu, _rankwindow, _rank_window_weekly, _reward_window_weekly, _text_reward, _btn_infinitytomb,
         _btn_weeklytomb)

 private:
  static constexpr char kEndless[] = "infinitetomb", kWeekly[] = "weeklytomb";
  static constexpr int32_t kTower = 900, kWeeklyTower = 901;

  static bool IsOpen(const char* catacomb) {
    return GlobalData::Instance()._database->cmsDB->Config(catacomb) == "true";
  }

  static std::string WeeklyRewards() {
    std::string text = TableManager::GetString(821 /* This week's rewards: */);
    for (const auto* row : Table_Infinite_Dungeon_WeeklyReward::_list)
      text += engine::Format("{0} {1}{2} {3}\n", TableManager::GetString(822 /* Floor */), row->_stage_level,
                             TableManager::GetString(823 /* : */), TableManager::GetString(row->_name));
    return text + "\n" + TableManager::GetString(824 /* Each comes by letter */);
  }

  // ---- The ways down. They stay on screen, should the hero not get in. ----

  static Choice Way(std::string text, Step enter) { return {std::move(text), std::move(enter), true}; }
  // Says for heroes of which level that dungeon is made.
  static std::string WithLevel(int32_t text, int32_t dungeon_id) {
    return TableManager::GetString(text, Table_Stage_Dungeon::GetItem(dungeon_id)->_open_condition_player_level);
  }
  Choice WeeklyWay() {
    return Way(WithLevel(828 /* The catacomb of the week */, kWeeklyTower), [this] { CheckEnterCatacombWeekly(); });
  }
  Choice WayTo(int32_t level, std::string text) {
    return Way(std::move(text), [this, level] { EnterCatacomb(level); });
  }
  Choice NotToday(int32_t reply) {
    return {TableManager::GetString(830 /* Not today */), [this, reply] { NpcTalk(reply, ThenMainMenu()); }};
  }

  std::vector<Choice> FirstWays() {
    return {IsOpen(kWeekly) ? WeeklyWay() : Choice(),
            IsOpen(kEndless) ? WayTo(1, WithLevel(829 /* The Crooked Tower */, kTower)) : Choice(),
            NotToday(831 /* The dead can wait */)};
  }

  std::vector<Choice> WaysOn(const DBGame_tb_player_tomb_raider& record) {
    const int32_t start = record.GetStartLevelInMaxGroup();
    const std::string from_the_top = WithLevel(833 /* The tower, floor 1 */, kTower);
    const Choice leave = NotToday(835 /* I've only just swept */);
    if (start <= 1) return {WeeklyWay(), WayTo(1, from_the_top), {}, leave};
    return {WeeklyWay(), Way(from_the_top, [this] { AskToStartOver(); }),
            WayTo(start, TableManager::GetString(834 /* The tower, floor {0} */, start)), leave};
  }

  // Tells who is in a party or an arena to leave that first.
  static bool RequireSolitude() {
    const NetPlayerClient& room = NetPlayerClient::Instance();
    if (room._joined_room)
      TellInBox(room._channelType == EChannelType::Party ? 837 /* Leave your party */ : 838 /* the arena */);
    return !room._joined_room;
  }

  void AskToStartOver() {
    if (!RequireSolitude()) return;
    UIManager::PopupMessageBox(TableManager::GetString(841 /* Start over? */), EMessageBoxType::ConfirmCancel,
                               Bind(this, [this](bool confirmed) {
                                 if (confirmed) EnterCatacomb(1);
                               }));
  }

  void EnterCatacomb(int32_t level) {
    if (!RequireSolitude()) return;
    WebClientController::Infinite_EnterStage(
        level, Bind(this, [this](WebClientRespose answer) {
          answer == WebClientRespose::Success ? GoDown() : TellInBox(840 /* The way is blocked */);
        }));
  }

  // Each way down there costs one of the few of a week, so only a yes goes.
  void CheckEnterCatacombWeekly() {
    if (!RequireSolitude()) return;
    WebClientController::Infinite_GetClimbsLeft_Weekly(Bind(this, [this](int32_t left) {
      if (left < 1) return TellWayIsShut(left < 0);
      AskThen(TableManager::GetString(836 /* Times left this week: {0} */, left),
              Bind(this, &UIPanel_Tomb::EnterCatacombWeekly));
    }));
  }

  void EnterCatacombWeekly() {
    WebClientController::Infinite_EnterStage_Weekly(
        1, Bind(this, [this](WebClientRespose answer) {
          answer == WebClientRespose::Success ? GoDown() : TellWayIsShut(answer == WebClientRespose::NotAvailable);
        }));
  }

  static void TellWayIsShut(bool for_this_week) {
    TellInBox(for_this_week ? 167 /* Not any more this week */ : 168 /* The way is blocked */);
  }

  void GoDown() {
    eventHide_End = nullptr;
    if (RegionManager* village = RegionManager::Instance()) village->GoToDungeon(false, false);
  }

  Ref<UITombRanking> _rankwindow, _rank_window_weekly;
  Ref<SceneObject> _reward_window_weekly;
  Ref<Text> _text_reward;
  Ref<SceneObject> _btn_infinitytomb, _btn_weeklytomb;  // to the two rankings
};
REGISTER_COMPONENT(UIPanel_Tomb);
OPERATIONS(UIPanel_Tomb, OnClick_Use, OnClick_Rank, OnClick_Rank_Weekly, OnClick_ShowReward_Weekly,
           OnClick_CloseReward_Weekly);

}  // namespace
