/*
 * Shows the state of the shared raid boss and keeps it current while the lobby is open. Show joins
 * the realtime channel, starts the routines and asks the server for the raid, which is stored in
 * the selected hero's record and drawn from there. Hits of other heroes arrive through OnEvent,
 * wait in a queue and are played one after another, each lowering the boss's life in that record.
 * A second routine follows the clock and asks again when a new day begins. Hide stops the
 * routines, leaves the channel and empties the queue.
 */
#include <deque>

#include "core/GameOption.h"
#include "core/Messages.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/text/Markup.h"
#include "game/commands/adventures/RaidCommands.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UILobbyExchange.h"
#include "ui/stages/lobby/UIPanel_RankReward.h"

namespace {

// The lobby of the one boss that all heroes of a server fight in turns. It shows the hits of the others as they land.
class UIPanel_RaidLobby final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  // Covers a panel that is destroyed without having been hidden. After a normal Hide this does
  // nothing, because Watch ignores a state it is already in.
  void OnDestroyed() override { Watch(false); }

  void OnClick_Try();
  void OnClick_Close();
  void OnClick_Exchange();
  void OnClick_Records();
  void OnClick_Information();

  FIELDS(UIPanel_Base, _go_boss_wrapper, _boss, _go_boss_dead, _go_exchange_wrapper, _go_ranking_wrapper,
         _go_information_wrapper, _text_boss_name, _img_hp_progress, _text_hp, _text_round, _text_event_duration,
         _text_event_remains, _text_total_damage, _text_my_rank, _text_remain_enter_ticket, _text_remain_nexttime,
         _go_keys, _go_network_record, _text_network_record)

 private:
  using Hit = ObserverSystem::Msg::OnNetwork_WorldRaidRecord;
  // At three seconds for each hit, a full queue is already five minutes behind.
  static constexpr size_t kMostHitsWaiting = 100;

  // Null until the raid has been loaded, so code that can run before the answer has to test it.
  static DBGame_tb_raid* Raid() { return TheHero().raid.get(); }
  static int64_t ServerNow() { return GlobalData::Instance()._database->account->current_time; }
  static int32_t EntriesLeft(const DBGame_tb_raid& raid);
  void AskForRaid();
  void Watch(bool watch);
  void UpdateRaidInfo(const DBGame_tb_raid& raid, const DBGame_tb_raid_myinfo& mine);
  void ShowEntries(int32_t seconds_to_new);
  void ShowBoss(const DBGame_tb_raid& raid);
  void ShowHp(const DBGame_tb_raid& raid, int32_t hp_before);
  void TakeHit(const Hit& hit);
  void DamageAnim();
  Task<> COGetPrevWeekReward();
  Task<> COProcessQueue();
  Task<> CoFollowDay();
  Task<> CoLetBossFall();

  Ref<SceneObject> _go_boss_wrapper, _go_boss_dead, _go_information_wrapper, _go_network_record;
  Ref<UIPortrait_Monster> _boss;
  Ref<UILobbyExchange> _go_exchange_wrapper;
  Ref<UILobbyRank> _go_ranking_wrapper;
  Ref<Image> _img_hp_progress;
  Ref<Text> _text_boss_name, _text_hp, _text_round, _text_event_duration, _text_event_remains, _text_total_damage;
  Ref<Text> _text_my_rank, _text_remain_enter_ticket, _text_remain_nexttime, _text_network_record;
  std::vector<Ref<SceneObject>> _go_keys;
  // Hits that have arrived but are not yet taken off the boss's life in the record.
  std::deque<Hit> _queue_raid_record;
  bool _is_watching = false;
};
REGISTER_COMPONENT(UIPanel_RaidLobby);
OPERATIONS(UIPanel_RaidLobby, OnClick_Try, OnClick_Close, OnClick_Exchange, OnClick_Records, OnClick_Information);

void UIPanel_RaidLobby::Show() {
  UIPanel_Base::Show();
  // Listening starts before the raid is asked for, so hits that land during the loading are queued
  // as well.
  Watch(true);
  _go_exchange_wrapper->object().SetActive(false);
  _go_ranking_wrapper->object().SetActive(false);
  _go_information_wrapper->SetActive(false);
  ScaleTo(*_go_boss_wrapper, 1.0f, 1).From(0).With(Ease::OutBack).RealTime();

  // Opening the lobby twice without hiding it must not leave two routines draining the same queue,
  // so the old ones end before the new ones start.
  StopRoutines();
  StartRoutine(COGetPrevWeekReward());
  StartRoutine(COProcessQueue());
  StartRoutine(CoFollowDay());
  AskForRaid();

  UIManager& ui = *UIManager::Instance();
  if (ui.IsShowingPanel(EUIPanelType::Panel_PlayerProperty)) ui.HidePanel(EUIPanelType::Panel_PlayerProperty);
}

void UIPanel_RaidLobby::AskForRaid() {
  WebClientController::Raid_GetInfo(0, 0, Bind(this, [this](bool loaded) {
                                      const DBGame_tb_player& hero = TheHero();
                                      // Both parts are needed for drawing: the raid itself and the
                                      // hero's own share in it. If either is missing, the player
                                      // gets a message and the page keeps what it shows.
                                      if (loaded && hero.raid && hero.raid_myinfo)
                                        return UpdateRaidInfo(*hero.raid, *hero.raid_myinfo);
                                      Tell(312 /* Nothing to see right now. */);
                                    }));
}

Task<> UIPanel_RaidLobby::COGetPrevWeekReward() {
  return UIPanel_RankReward::ClaimAll<DBGame_tb_raid_rankreward>(this, EUIPanelType::Panel_RankReward,
                                                                 WebClientController::RaidStore_GetPrevWeekReward);
}

void UIPanel_RaidLobby::Hide() {
  StopRoutines();
  Watch(false);
  UIPanel_Base::Hide();
}

Task<bool> UIPanel_RaidLobby::HideByBackButton() {
  // The lobby itself hides only when CloseOpenOne reports that it had no page to close, so the
  // back key goes back one step at a time.
  if (!UILobbyPage::CloseOpenOne(object())) Hide();
  co_return true;
}

void UIPanel_RaidLobby::Watch(bool watch) {
  // Joining and leaving stay paired however often this is called, for instance by Hide and then by
  // OnDestroyed.
  if (std::exchange(_is_watching, watch) == watch) return;
  // The realtime client may be absent. The listener is still registered or removed then, so the
  // two sides do not depend on each other.
  if (QvClient* realtime = QvClient::Instance()) realtime->WorldRaidChannel_Join(watch);
  if (watch) return ObserverSystem::Handler::RegListner(this, EType::OnNetwork_WorldRaidRecord);
  ObserverSystem::Handler::RemoveListner(this);
  _queue_raid_record.clear();  // the next opening asks for the boss's life, which has these hits taken off
}

// An unknown stage and a stage without a limit both count as no entries. OnClick_Try relies on
// this: one entry or more proves that the stage exists.
int32_t UIPanel_RaidLobby::EntriesLeft(const DBGame_tb_raid& raid) {
  const auto* stage = FindStage(raid.dungeon_id, raid.stage_no);
  const auto* limit = stage ? StageRules::EnterLimit(*stage) : nullptr;
  return limit ? limit->stage_remain_limit : 0;
}

void UIPanel_RaidLobby::UpdateRaidInfo(const DBGame_tb_raid& raid, const DBGame_tb_raid_myinfo& mine) {
  constexpr int32_t kLastRank = 999998;
  const auto day = [](int32_t time) { return engine::DateTime::FromSeconds(time).Format("yyyy-MM-dd"); };
  ShowBoss(raid);
  // Starting from 0 lets the bar fill up from empty each time the raid is loaded.
  ShowHp(raid, 0);
  _text_round->SetText(engine::Format("ROUND #{0:N0}", raid.round_no));
  _text_event_duration->SetText(engine::Format("{0} ~ {1} ", day(raid.time_begin), day(raid.time_end)));
  // Widened before the subtraction, and held at zero once the round's end has passed.
  _text_event_remains->SetText(Utils::GetRemainTimeString(std::max<int64_t>(int64_t{raid.time_end} - ServerNow(), 0)));
  _text_total_damage->SetText(Lobby::Grouped(mine.total_damage));
  // A rank counts only with damage behind it, so a hero at rank 12 who has done none still sees
  // "-".
  _text_my_rank->SetText(mine.rank <= kLastRank && mine.total_damage != 0 ? Lobby::Grouped(mine.rank) : "-");
  ShowEntries(mine.remain_refresh_sec);
}

void UIPanel_RaidLobby::ShowEntries(int32_t seconds_to_new) {
  _text_remain_nexttime->SetText(engine::Format("{0} : {1}", TableManager::GetString(1826 /* Until new entries */),
                                                Utils::GetRemainTimeString(seconds_to_new)));
  // Dereferenced without a test, because both callers have already made sure that a raid is there.
  int32_t entries = EntriesLeft(*Raid());
  _text_remain_enter_ticket->SetText(engine::Format("{0}/3", entries));
  // The count goes down with each key. Two entries and three keys give on, on, off.
  for (const auto& key : _go_keys) key->SetActive(entries-- > 0);
}

// At midnight the entries come back, and once a week another round begins.
Task<> UIPanel_RaidLobby::CoFollowDay() {
  // Does not end by itself; StopRoutines ends it when the lobby is hidden or opened again.
  for (int64_t end = Lobby::EndOfToday();;) {
    co_await engine::RealSeconds(1);
    const double left = GlobalData::Instance().pRemainTimeOfToday();
    // While no time is left on the day's clock or no raid is loaded, nothing is drawn, and the
    // next second tries again.
    if (left <= 0 || !Raid()) continue;
    if (!Lobby::IsStillToday(end)) {
      // Moved on before asking, so a new day causes one request and not one every second.
      end = Lobby::EndOfToday();
      AskForRaid();
    }
    ShowEntries(engine::ToInt32(std::ceil(left)));
  }
}

void UIPanel_RaidLobby::ShowBoss(const DBGame_tb_raid& raid) {
  // The boss's row id is the sum of both numbers, so dungeon 7000 with stage 3 is row 7003. The
  // addition stops at the limit instead of overflowing.
  const auto* stage = RowOf<Table_Stage_Monster_Boss>(engine::SaturatingAdd(raid.dungeon_id, raid.stage_no));
  const auto* monster = stage ? RowOf<Table_Character_Monster>(stage->_id[0]) : nullptr;
  // Without a known monster the name, the portrait and the sign of death all stay as they were.
  if (!monster) return;
  _text_boss_name->SetText(TableManager::GetString(monster->_name));
  _boss->Init(monster->_res);
  _go_boss_dead->SetActive(raid.custom_hp < 1);
  if (raid.custom_hp < 1) StartRoutine(CoLetBossFall());
}

Task<> UIPanel_RaidLobby::CoLetBossFall() {
  co_await engine::RealSeconds(1);
  if (auto* figure = _boss->object().GetComponentInChildren<engine::SkeletonRenderer>())
    figure->skeleton().Play("down", false);
}

void UIPanel_RaidLobby::ShowHp(const DBGame_tb_raid& raid, int32_t hp_before) {
  const auto part = [&](int32_t hp) {
    // A maximum of zero would mean a division by zero, so it counts as an empty bar. The clamp
    // keeps odd values within the bar.
    return raid.custom_hp_max > 0 ? std::clamp(static_cast<double>(hp) / raid.custom_hp_max, 0.0, 1.0) : 0.0;
  };
  _text_hp->SetText(engine::Format("{0:N0} / {1}% ", raid.custom_hp, engine::ToInt32(part(raid.custom_hp) * 100)));
  // The bar runs from the old share to the new one: a hit that takes the boss from 400 to 250 of
  // 1000 moves it from 0.4 to 0.25.
  TweenTo(*_img_hp_progress, &Image::fill, static_cast<float>(part(raid.custom_hp)), 1)
      .From(static_cast<float>(part(hp_before)))
      .With(Ease::OutBounce)
      .RealTime();
}

// ---- The hits of the others ----

void UIPanel_RaidLobby::OnEvent(const ObserverSystem::Msg::Base& msg) {
  // The cast relies on Watch having registered for this one kind of message. When the queue is
  // full, the hit is taken off at once without a banner, so its damage still counts.
  if (_queue_raid_record.size() < kMostHitsWaiting) return _queue_raid_record.push_back(msg.As<Hit>());
  TakeHit(msg.As<Hit>());
}

void UIPanel_RaidLobby::TakeHit(const Hit& hit) {
  DBGame_tb_raid* raid = Raid();
  if (!raid) return;
  const int32_t before = std::max(raid->custom_hp, 0);
  // The damage is held between 0 and the life that is left. A hit of 500 on a boss with 300 leaves
  // 0, and a negative one does not heal.
  raid->custom_hp = before - std::clamp(hit.damage, 0, before);
  ShowHp(*raid, before);
}

Task<> UIPanel_RaidLobby::COProcessQueue() {
  while (true) {
    while (_queue_raid_record.empty()) co_await engine::NextFrame();
    // Taken out as a copy of its own, because the queue may be cleared or grow while this routine
    // waits.
    const Hit hit = std::move(_queue_raid_record.front());
    _queue_raid_record.pop_front();
    // Before the raid is loaded there is no life to lower, so the hit is dropped without a banner.
    if (!Raid()) continue;
    TakeHit(hit);
    _text_network_record->SetText(TableManager::GetString(3191 /* Lv. {0} {1} dealt {2:N0} damage! */, hit.level,
                                                          engine::EscapeMarkup(hit.name), hit.damage));
    DamageAnim();
    // The banner needs 0.3 seconds to come in, 2 to stand and 0.3 to leave, so it is gone before
    // the next hit uses the same object.
    co_await engine::Seconds(3);
  }
}

void UIPanel_RaidLobby::DamageAnim() {
  _go_network_record->SetActive(true);
  // Enters from one screen width to the left, rests in the middle and leaves to the right. The
  // object is switched off only at the end of the second move.
  LocalMoveXTo(*_go_network_record, 0, 0.3f).From(-Lobby::kScreenWidth).With(Ease::OutQuart).OnEnd([this] {
    LocalMoveXTo(*_go_network_record, Lobby::kScreenWidth, 0.3f).Delay(2).OnEnd([this] {
      _go_network_record->SetActive(false);
    });
  });
}

// ---- Buttons ----

void UIPanel_RaidLobby::OnClick_Try() {
  PlayButtonSound();
  const DBGame_tb_raid* raid = Raid();
  if (!Lobby::CheckLevel(Constants::RaidLevel) || !raid) return;
  if (EntriesLeft(*raid) < 1) return Tell(StageRules::TimeToNewEntries());
  // The sign of death is set only by ShowBoss, from a loaded raid. If it is off while the life is
  // 0, the life was brought down by hits counted here, and the server is asked.
  if (raid->custom_hp < 1) {
    // That the last hits of the others were enough is only what they say.
    if (!_go_boss_dead->IsActive()) AskForRaid();
    return;
  }
  GameOption::Instance()._show_force_panel_on_regionstate_play = EUIPanelType::Panel_RaidLobby;
  // Dereferenced without a test, since EntriesLeft would have returned 0 for a stage that cannot
  // be found.
  StageEntry::Enter(*FindStage(raid->dungeon_id, raid->stage_no));
}

void UIPanel_RaidLobby::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

void UIPanel_RaidLobby::OnClick_Exchange() {
  PlayButtonSound();
  _go_exchange_wrapper->Show();
}

void UIPanel_RaidLobby::OnClick_Records() {
  PlayButtonSound();
  _go_ranking_wrapper->ShowRank();
}

void UIPanel_RaidLobby::OnClick_Information() {
  PlayButtonSound();
  _go_information_wrapper->SetActive(true);
}

}  // namespace
