/*
 * Runs the league lobby on top of the selected hero's record: server answers are written there,
 * and the Update methods draw from it. Opening the panel leads to RefreshPanel, which draws a
 * fresh record or loads a new one, reports a finished match, claims old rewards and restarts the
 * day's countdown. Buttons check their conditions locally before they ask the server, and an
 * answer redraws only the parts it changed. Three flags keep a challenge from starting while a
 * report, a reroll or another challenge is under way. An accepted challenge hands the offer and
 * the rival to PVPSystemManager and changes the scene.
 */
#include "ui/stages/pvp/UIPanel_PVPLobby.h"

#include "app/scenes/SceneController.h"
#include "core/time/SecondsSinceStart.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/commands/Command.h"
#include "game/commands/account/AccountCommands.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/arena/UIPvPLog_Popup.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UIPanel_RankReward.h"

REGISTER_COMPONENT(UIPanel_PVPLobby);
OPERATIONS(UIPanel_PVPLobby, OnClick_Close, OnClick_ShowInformation, OnClick_ShowExchange, OnClick_ShowRank,
           OnClick_ShowFights, OnClick_RefreshChallengers_Free, OnClick_RefreshChallengers_Paid, OnClick_ResetTryCount,
           UpdateHonorMedalCount);

static constexpr int32_t kTriesADay = 10, kResetsADay = 10;
static constexpr char kClaiming[] = "COGetPrevWeekReward";

static int32_t RerollPrice() { return Constants::PvpChallengersRefresh.Whole(); }

// Each reset already bought adds one base price. With a base of 50 the first reset costs 50 and
// the third, after two bought, 150. The clamp keeps the factor between 1 and 11 whatever count the
// record holds.
static int32_t ResetPrice(const DBGame_tb_player_pvp_normal& standing) {
  return Constants::PvpMoreTries.Whole() * (std::clamp(standing.increase_try_count, 0, kResetsADay) + 1);
}

// The league rests for the last ten minutes of the server's day; this tells the player so.
static bool CheckLeagueOpen() {
  if (GlobalData::Instance().pRemainTimeOfToday() >= 600) return true;
  Tell(312 /* Please come back a little later. */);
  return false;
}

static std::string FreeInText(int32_t seconds) {
  return TableManager::GetString(2397 /* Free in {0} */, TimeUtils::GetRemainTimeString_5(seconds));
}

void UIPanel_PVPLobby::Show() {
  UIPanel_Base::Show();
  CancelTween();
  pCanvasGroup().alpha = 0;  // until there is something to show
  StopRoutines();
  // A flight cut short by StopRoutines does not get to hide its own image, so leftovers from the
  // last opening are put away here.
  for (const auto& image : _trans_image_scores) image->SetActive(false);
  for (const auto& image : _trans_image_arena_medals) image->SetActive(false);
  RefreshPanel();
  if (_go_exchange->object().IsActive()) _go_exchange->Show();  // left open by the back key, with an old stock
}

void UIPanel_PVPLobby::Hide() {
  StopRoutines();
  UIPanel_Base::Hide();
}

// Runs on opening, and again from the two countdowns when a free reroll is due or a new day has
// begun. It must therefore bear being called while the panel is already open.
void UIPanel_PVPLobby::RefreshPanel() {
  UpdateHonorMedalCount();
  // A hero without a loaded round always goes to the server, however recent the last request was.
  if (TheHero().pvp_normal_info && SecondsSinceStart() < _last_update_time) {
    UpdateAll();
    FadeIn();
  } else {
    LoadInfo();
  }
  ReportMatch();
  // A repeated refresh must not start a second claim while the first is still waiting.
  if (!IsCallPending(kClaiming)) StartRoutine(COGetPrevWeekReward(), kClaiming);
  // The old countdown is stopped first, or each refresh would add another one writing to the same
  // label and asking for the time at midnight.
  _day_timer.Stop();
  _day_timer = StartRoutine(COResetTimer_ForTryCount());
}

Task<> UIPanel_PVPLobby::COGetPrevWeekReward() {
  return UIPanel_RankReward::ClaimAll<DBGame_tb_pvp_normal_rankreward>(
      this, EUIPanelType::Panel_PVPNormalReward, WebClientController::PVPNormal_GetPrevWeekReward);
}

void UIPanel_PVPLobby::LoadInfo() {
  constexpr double kFreshSeconds = 600;
  // The ten minutes run from the request, not from its answer: asked for at second 100, the record
  // is reused until second 700. The ReportMatch and midnight paths do not wait for that.
  _last_update_time = SecondsSinceStart() + kFreshSeconds;
  WebClientController::PVPNormal_GetInfo(
      Bind(this, [this](auto round, auto standing, auto challengers, auto players, auto rankers, auto my_rank) {
        DBGame_tb_player& hero = TheHero();
        // The round is kept only together with a standing, because RefreshPanel takes a stored
        // round as the sign that the record can be drawn. Half an answer thus leads to another
        // load at the next refresh.
        hero.pvp_normal_info = standing ? round : nullptr;
        hero.pvp_normal_my_info = standing;
        hero.pvp_normal_challengers = challengers;
        hero.pvp_normal_players = players;
        hero.pvp_normal_rankers = rankers;
        hero.pvp_normal_my_rank = my_rank;
        // Show made the panel transparent, so it has to appear on a failed answer too, or the
        // player would face an invisible lobby.
        FadeIn();
        if (!round || !standing) return Tell(312 /* Nothing to see right now. */);
        // A standing without a rank of its own borrows the one from the ranking entry, if there is
        // one.
        if (standing->rank_current < 1 && my_rank) standing->rank_current = my_rank->rank;
        UpdateAll();
      }));
}

// ---- What is shown ----

void UIPanel_PVPLobby::FadeIn() { FadeTo(pCanvasGroup(), 1, 0.5f).RealTime(); }

void UIPanel_PVPLobby::UpdateAll() {
  UpdatePVPInfo();
  UpdateMyPvpInfo();
  UpdateChallengers();
  UpdateRankers();
}

// Needs a loaded round and does not test for it. Both ways here make sure of that: RefreshPanel
// checks the record, and LoadInfo returns early on an incomplete answer.
void UIPanel_PVPLobby::UpdatePVPInfo() {
  const auto& round = *TheHero().pvp_normal_info;
  _text_season_duration->SetText(
      engine::Format("ROUND #{0}\n{1}", round.round_no, TimeUtils::GetRemainTimeString(round.remains_timeend)));
  _text_need_item_count_for_changing_paid_challenger->SetText(std::to_string(RerollPrice()));
}

void UIPanel_PVPLobby::UpdateHonorMedalCount() {
  const int32_t medal = Constants::HonorMedal.Whole();
  _text_honor_medal_count->SetText(Lobby::Grouped(Inventory::Instance().GetItemCountInInventory(medal)));
}

void UIPanel_PVPLobby::UpdateMyPvpInfo() {
  const Standing mine = TheHero().pvp_normal_my_info;
  if (!mine) return;
  _text_my_scores->SetText(Lobby::Grouped(mine->scores));
  _text_highest_rank->SetText(Lobby::Grouped(mine->rank_highest));
  _text_current_rank->SetText(Lobby::Grouped(mine->rank_current));
  _text_total_wins->SetText(Lobby::Grouped(mine->total_wins));
  _text_current_continue_wins->SetText(Lobby::Grouped(mine->winning_streak));

  _text_remain_try_count->SetText(engine::Format("{0}/{1}", mine->try_count_remains, kTriesADay));
  // More tries are offered only once the current ones are used up, and only while fewer than ten
  // resets have been bought.
  _go_btn_reset_try_count->SetActive(mine->try_count_remains == 0 && mine->increase_try_count < kResetsADay);
  _text_need_itemcount_increase_try_count->SetText(std::to_string(ResetPrice(*mine)));
  _go_in_batch_battle->SetActive(mine->current_try_count < kTriesADay);
  _text_batch_battle_count->SetText(engine::Format("{0} / {1}", mine->current_try_count, kTriesADay));

  const bool is_free = mine->refresh_remainsec_free < 1;
  _btn_changing_free_challenger->SetActive(is_free);
  _btn_changing_paid_challenger->SetActive(!is_free);
  _text_remain_changing_free_challenger->SetText("");
  // The running countdown holds the standing it was started with. After an answer has replaced
  // that standing, it would go on counting the old one, so it is stopped and started anew.
  _reroll_timer.Stop();
  if (!is_free) _reroll_timer = StartRoutine(COResetTimer_ForFreeChallengers(mine));
}

// Fills the rows from the top and hides the rest. An offer whose player is not in the list takes
// up no row, so five offers with one unknown player fill four rows without a gap.
void UIPanel_PVPLobby::UpdateChallengers() {
  const DBGame_tb_player& hero = TheHero();
  size_t shown = 0;
  bool all_fought = true;
  for (const auto& offer : hero.pvp_normal_challengers) {
    const auto player = std::ranges::find(hero.pvp_normal_players, offer->challenger_id, &DBGame_tb_player::id);
    if (player == hero.pvp_normal_players.end() || shown == _challenger_select_items.size()) continue;
    UIChallengerSelectItem& row = *_challenger_select_items[shown++];
    row.object().SetActive(true);
    row.Setup(offer, *player);
    row.eventEnter = [this](UIChallengerSelectItem& chosen) { OnClick_Challenger(chosen); };
    row.FadeIn();
    // A winner of 0 means that the fight is still open. One open fight among the rows shown is
    // enough to keep the shine off.
    all_fought &= offer->winner_id != 0;
  }
  for (; shown < _challenger_select_items.size(); ++shown) _challenger_select_items[shown]->object().SetActive(false);
  _shine->SetActive(all_fought && hero.pvp_normal_my_info && hero.pvp_normal_my_info->increase_try_count < kResetsADay);
}

void UIPanel_PVPLobby::UpdateRankers() {
  const auto& rankers = TheHero().pvp_normal_rankers;
  // Labels are matched by rank and not by position in the list. With only ranks 1 and 3 present,
  // the second label shows "-" and the third still gets the right name.
  for (int32_t place = 1; const auto& text : _text_rankers) {
    const auto one = std::ranges::find(rankers, place++, &DBGame_tb_pvp_normal_rank::rank);
    text->SetText(one == rankers.end()
                      ? "-"
                      : engine::Format("[Lv{0}] {1}", (*one)->player_level, engine::EscapeMarkup((*one)->player_name)));
  }
}

Task<> UIPanel_PVPLobby::COResetTimer_ForTryCount() {
  for (const int64_t end = Lobby::EndOfToday(); Lobby::IsStillToday(end);) {
    const double left = GlobalData::Instance().pRemainTimeOfToday();
    // Rounded up, so 59.2 seconds left are shown as 60 and the label does not reach zero before
    // the day is over.
    _text_try_count_reset_timer->SetText(FreeInText(engine::ToInt32(std::ceil(left))));
    co_await engine::RealSeconds(1);
  }
  // The server's time is fetched anew before anything is reloaded, because the remaining time
  // known here has just run out.
  WebClientController::GetRemainTime(Bind(this, [this] {
    _last_update_time = 0;  // the new day has brought new tries
    // RefreshPanel starts this countdown again, so it is called only when the new day has time
    // left to count and the panel is still shown.
    if (IsShow() && GlobalData::Instance().pRemainTimeOfToday() > 0) RefreshPanel();
  }));
}

Task<> UIPanel_PVPLobby::COResetTimer_ForFreeChallengers(Standing standing) {
  // Counts down in the standing itself, so the free button's own check sees the same number. From
  // 2 the label shows 2, 1 and 0 for a second each, and the count is left at -1, which passes as
  // free.
  for (; standing->refresh_remainsec_free >= 0; --standing->refresh_remainsec_free) {
    _text_remain_changing_free_challenger->SetText(FreeInText(standing->refresh_remainsec_free));
    co_await engine::RealSeconds(1);
  }
  // Lets go of this routine's own handle first. RefreshPanel can reach UpdateMyPvpInfo, which
  // stops whatever _reroll_timer holds, and that would be the routine now running.
  _reroll_timer = {};
  RefreshPanel();
}

// ---- Buttons ----

void UIPanel_PVPLobby::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

void UIPanel_PVPLobby::OnClick_ShowInformation() {
  PlayButtonSound();
  _go_info->SetActive(true);
}

void UIPanel_PVPLobby::OnClick_ShowExchange() {
  PlayButtonSound();
  _go_exchange->Show();
}

void UIPanel_PVPLobby::OnClick_ShowRank() {
  PlayButtonSound();
  if (CheckLeagueOpen()) _go_rank->ShowRank();
}

void UIPanel_PVPLobby::OnClick_ShowFights() {
  PlayButtonSound();
  if (_fights) {
    _fights->object().SetActive(true);
    return _fights->UpdateLog();
  }
  _fights = LayoutRef{"UIPvPLog_Popup"}.Make(&object())->GetComponent<UIPvPLog_Popup>();
}

void UIPanel_PVPLobby::OnClick_RefreshChallengers_Free() {
  PlayButtonSound();
  const Standing mine = TheHero().pvp_normal_my_info;
  // The league check comes last because it speaks to the player, who should hear of the closing
  // time only when nothing else stands in the way.
  if (mine && mine->refresh_remainsec_free < 1 && CheckLeagueOpen()) Detach(CORefreshChallengers());
}

void UIPanel_PVPLobby::OnClick_RefreshChallengers_Paid() {
  PlayButtonSound();
  // This price serves the check and the question. What is taken off in the end is the price that
  // the server's answer names.
  if (Lobby::CheckSoulStones(RerollPrice()) && CheckLeagueOpen())
    AskThen(TableManager::GetString(233643 /* New rivals for {0} soul stones? */, RerollPrice()),
            Bind(this, [this] { Detach(CORefreshChallengers()); }));
}

Task<> UIPanel_PVPLobby::CORefreshChallengers() {
  // A second click ends here while the first reroll is under way. The flag also keeps
  // OnClick_Challenger from using an offer that is about to be replaced.
  if (std::exchange(_is_rerolling, true)) co_return;
  for (const auto& row : _challenger_select_items) row->FadeOut();
  Job<> answered;
  // This callback touches only the hero's record and the soul stones, not the panel, so it is not
  // bound to it as the others are.
  WebClientController::PVPNormal_RefreshChallengers(
      [answered](Standing standing, auto challengers, auto players, int32_t price) mutable {
        if (standing) {
          DBGame_tb_player& hero = TheHero();
          hero.pvp_normal_my_info = standing;
          hero.pvp_normal_challengers = challengers;
          hero.pvp_normal_players = players;
          if (price > 0) WebClientController::PaySoulStones(price);
        }
        // Finished after a failed answer as well. Otherwise the routine would wait for good, the
        // flag would stay set and the faded rows would not come back.
        answered.Finish();
      });
  // The new rows wait for both the fade and the answer, whichever takes longer, so a quick answer
  // does not cut the fade short.
  co_await engine::RealSeconds(UIChallengerSelectItem::FADE_DURATION);
  co_await answered;
  _is_rerolling = false;
  UpdateMyPvpInfo();
  UpdateChallengers();
}

void UIPanel_PVPLobby::OnClick_ResetTryCount() {
  PlayButtonSound();
  const Standing mine = TheHero().pvp_normal_my_info;
  if (!CheckLeagueOpen() || !mine || mine->increase_try_count >= kResetsADay) return;
  // Fixed before the question is asked, so the price the player agrees to is the one passed on and
  // paid.
  const int32_t price = ResetPrice(*mine);
  if (!Lobby::CheckSoulStones(price)) return;
  AskThen(TableManager::GetString(233644 /* More fights today for {0} soul stones? */, price),
          Bind(this, [this, price] { ResetTryCount(price); }));
}

void UIPanel_PVPLobby::ResetTryCount(int32_t price) {
  // They are paid for, also if the lobby has been left by then.
  WebClientController::PVPNormal_ResetTryCount(
      [price, show = Bind(this, &UIPanel_PVPLobby::UpdateMyPvpInfo)](Standing standing) mutable {
        if (!standing) return;
        TheHero().pvp_normal_my_info = standing;
        if (price > 0) WebClientController::PaySoulStones(price);
        show();
      });
}

void UIPanel_PVPLobby::OnClick_Challenger(UIChallengerSelectItem& row) {
  const Standing mine = TheHero().pvp_normal_my_info;
  // The flags close the gaps between clicks and answers: rows may be about to change, or a
  // challenge may already have been sent.
  if (!CheckLeagueOpen() || !mine || _is_reporting || _is_rerolling || _is_challenging) return;
  if (mine->try_count_remains < 1) {
    HeroScreens::Pulse(*_wrapper_remain_try_count, 0.15f, 0.33f, 3);
    return Tell(3037 /* That's all for today. */);
  }
  const auto offer = row.ChallengerInfo();
  if (offer->winner_id != 0) return;

  // Set before anything is sent, so a second click cannot begin another challenge while the rival
  // is being fetched.
  _is_challenging = true;
  // A rival whose skills are already known is used as it stands. One without skills is first asked
  // for in full, and both ways meet in BeginChallenge.
  if (!row.Challenger()->skills.empty()) return BeginChallenge(offer, row.Challenger());
  WebClientController::PVPNormal_GetChallenger(offer->challenger_id,
                                               Bind(this, [this, offer](auto rival) { BeginChallenge(offer, rival); }));
}

void UIPanel_PVPLobby::BeginChallenge(UIChallengerSelectItem::Offer offer, std::shared_ptr<DBGame_tb_player> rival) {
  const auto answered = [this, offer, rival](bool may_begin) {
    // Stays set after a yes, since the scene is about to change, and is released after a no so
    // that the player can try another rival.
    _is_challenging = may_begin;
    if (!may_begin) return Tell(312 /* Please come back a little later. */);
    PVPSystemManager::Instance().SetUp(PVPSystemManager::EPVPType::Normal, offer, rival);
    SceneController::LoadScene("PVPNormal");
  };
  // A missing rival goes straight to the refusal without asking the server, which also releases
  // the flag.
  rival ? WebClientController::PVPNormal_BeginChallenge(offer->challenger_id, Bind(this, answered)) : answered(false);
}
