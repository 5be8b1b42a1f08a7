// Which menu buttons show, and the dots that tell that something waits behind them.
#include "app/scenes/Scenes.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "enums/Tutorial.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/commands/rewards/RouletteCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/quests/UITodayQuest.h"

// ---- Menu items ----

void UIPanel_HUD::ShowHudMenuItem(EHudMenuItem item, bool show) {
  // _menu_items is indexed by the value of the enum. An index past its end is ignored, so calls
  // made while the list is still empty do nothing.
  const auto index = static_cast<size_t>(item);
  if (index < _menu_items.size()) _menu_items[index]->SetActive(show);
}

void UIPanel_HUD::MenuBtnEnable(Button& btn, bool enable) {
  // Locking the button and tinting its images are separate steps, and both are done so that the
  // look follows the state.
  btn.interactable = enable;
  const std::vector<Image*> images = btn.object().GetComponentsInChildren<Image>(true);
  for (Image* image : images) image->color = enable ? Color() : Color{0.3f, 0.3f, 0.3f};
  // The first image found gets its own pair of tints, written over what the loop has just given
  // it. The test for an empty list is needed, as front() of an empty vector is undefined.
  if (!images.empty()) images.front()->color = enable ? Color::Hex(0x737481) : Color{0.1f, 0.1f, 0.1f};
}

// Hides these twelve items and leaves the others, such as Town, Chat and Event, as they are.
// Nothing is shown from here; each item comes back through its own call of ShowHudMenuItem.
void UIPanel_HUD::UpdateHudMenuByTutorialStep() {
  using enum EHudMenuItem;
  for (const EHudMenuItem item : {Attendance, Collection, Mail, Quest, Roulette, Setting, GuideMission, Shop, Inventory,
                                  HeroInformation, Skill, BattleHome})
    ShowHudMenuItem(item, false);
}

static void HideAfterMission(UIPanel_HUD& hud, UIPanel_HUD::EHudMenuItem item, ETutorialMission mission) {
  // This can only hide. With no hero, or with the mission still open, the item keeps the state it
  // had.
  if (HeroOrNull() && TheHero().IsTutorialCompleted(mission)) hud.ShowHudMenuItem(item, false);
}

void UIPanel_HUD::UpdateHudMenuByTutorialStep_InWorldRegion() {
  HideAfterMission(*this, EHudMenuItem::Skill, ETutorialMission::SkillAndPerk);
  HideAfterMission(*this, EHudMenuItem::BattleHome, ETutorialMission::Quest4020_Rewarded);
  HideAfterMission(*this, EHudMenuItem::Inventory, ETutorialMission::ItemEquip_Ring);
}

void UIPanel_HUD::UpdateHudMenuByTutorialStep_InDungeon() {
  UpdateHudMenuByTutorialStep_InWorldRegion();
  HideAfterMission(*this, EHudMenuItem::HeroInformation, ETutorialMission::PlayerStat);
}

// Switches the parent of _go_event rather than the object itself, so what else lies under that
// parent goes with it.
void UIPanel_HUD::ShowEventsWrapper(bool show) { _go_event->Parent()->SetActive(show); }
void UIPanel_HUD::HideExitButton() { _btnExitTutorial->SetActive(false); }
void UIPanel_HUD::QuestGuideCoursorSetActive(bool sign) { questGuideCoursor->SetActive(sign); }

// ---- Badges ----

namespace {

// Fetched by type from the engine in NoticeFlag and not held by the panel, so a badge lit under
// one HUD can be put back by RestoreBadges under the next. All start dark.
struct NoticeFlags {
  bool _is_notice_player_info = false;
  bool _is_notice_player_inventory = false;
  bool _is_notice_player_skill = false;
  bool _is_notice_player_mail = false;
  bool _is_notice_player_shop = false;
  bool _is_notice_player_setting = false;
  bool _is_notice_player_bonus_cash = false;
  bool _is_notice_player_collection = false;
  bool _is_notice_player_daily = false;
  bool _is_notice_player_roulette = false;
  bool _is_notice_player_guide_Mission = false;
  bool _is_notice_player_pass = false;
};

// The name of each badge in the layout, and the flag that remembers it.
constexpr std::pair<std::string_view, bool NoticeFlags::*> kBadges[] = {
    {"_notice_player_info", &NoticeFlags::_is_notice_player_info},
    {"_notice_player_inventory", &NoticeFlags::_is_notice_player_inventory},
    {"_notice_player_skill", &NoticeFlags::_is_notice_player_skill},
    {"_notice_player_mail", &NoticeFlags::_is_notice_player_mail},
    {"_notice_player_shop", &NoticeFlags::_is_notice_player_shop},
    {"_notice_player_setting", &NoticeFlags::_is_notice_player_setting},
    {"_notice_player_bonus_cash", &NoticeFlags::_is_notice_player_bonus_cash},
    {"_notice_OpenColletcion", &NoticeFlags::_is_notice_player_collection},
    {"_notice_attendance_reward_loop", &NoticeFlags::_is_notice_player_daily},
    {"_notice_player_roulette", &NoticeFlags::_is_notice_player_roulette},
    {"_notice_player_guide_mission", &NoticeFlags::_is_notice_player_guide_Mission},
    {"_notice_player_pass", &NoticeFlags::_is_notice_player_pass},
    {"_notice_player_global_event", nullptr},  // follows from the others
    {"_notice_player_quest", nullptr},         // follows from the hero's record
};

}  // namespace

// Fills _badges in the order of the table, which is what lets BadgeObject use a Badge as an index.
// It has to run before any badge is touched, and only once for a panel: a second run would append
// objects that no index reaches.
void UIPanel_HUD::FindBadges() {
  for (const auto& [name, flag] : kBadges) _badges.push_back(object().FindDeep(name));
}

// Must not be called for GlobalEvent or Quest. Their rows hold a null member pointer, and reading
// through it is undefined; those two are switched through BadgeObject alone.
bool& UIPanel_HUD::NoticeFlag(Badge badge) {
  return engine::Engine::Current().Get<NoticeFlags>().*kBadges[static_cast<size_t>(badge)].second;
}

bool UIPanel_HUD::_p_is_notice_player_roulette() { return NoticeFlag(Badge::Roulette); }

// The assignment inside the argument stores the flag first and passes the stored value on, so flag
// and object cannot differ after this call.
void UIPanel_HUD::SetNotice(Badge badge, bool show) { BadgeObject(badge).SetActive(NoticeFlag(badge) = show); }

// Lights the object without writing the flag, so the next RestoreBadges sets the dot by whatever
// the flag holds.
void UIPanel_HUD::ShowMailNoti() { BadgeObject(Badge::Mail).SetActive(true); }

// Needs a hero. Eight dots are put back from their flags, while DailyCheck and GuideMission are
// worked out anew from the hero's record. Roulette, Pass, GlobalEvent and Quest are left to their
// own checks.
void UIPanel_HUD::RestoreBadges() {
  using enum Badge;
  for (const Badge badge : {Information, Inventory, Skill, Mail, Shop, Setting, BonusCash, Collection})
    SetNotice(badge, NoticeFlag(badge));
  // Set past its flag, because the record itself tells whether a day waits.
  BadgeObject(DailyCheck).SetActive(WaitingDay(TheHero().attendance_reward_loop) != 0);
  const auto& missions = TheHero().guide_mission;
  // Lit while the two section numbers differ: 4 against 3 lights it, 3 against 3 does not, and
  // neither does a hero without a guide mission.
  SetNotice(GuideMission, missions && missions->section != missions->get_section);
}

// Shows a banner of a duel, or hides it; five seconds later the other way round.
static void FlashBanner(SceneObject& banner, bool show) {
  banner.SetActive(show);
  // The value of show is captured by copy, since this function has long returned when the timer
  // runs.
  banner.engine().scheduler.CallLater(
      &banner, 5, [&banner, show] { banner.SetActive(!show); }, 0, true);
}

// Some kinds take noti_show at its word. CashShop, SeasonPass and GlobalEvent ignore it and look
// for themselves, so for these a notice means only that something may have changed.
void UIPanel_HUD::UpdateButtonStateByNotice(NoticeType notice_type, bool noti_show) {
  switch (notice_type) {
    case NoticeType::Information: return SetNotice(Badge::Information, noti_show);
    case NoticeType::Inventory: return SetNotice(Badge::Inventory, noti_show);
    case NoticeType::Mail: return SetNotice(Badge::Mail, noti_show);
    case NoticeType::Setting: return SetNotice(Badge::Setting, noti_show);
    case NoticeType::BonusCash: return SetNotice(Badge::BonusCash, noti_show);
    case NoticeType::Collection: return SetNotice(Badge::Collection, noti_show);
    case NoticeType::GuideMission: return SetNotice(Badge::GuideMission, noti_show);
    case NoticeType::Skill:
      if (HeroOrNull() && TheHero().stat->remain_skill_point >= 1) SetNotice(Badge::Skill, noti_show);
      return;
    case NoticeType::Roulette:
    case NoticeType::DailyCheck:
      SetNotice(notice_type == NoticeType::Roulette ? Badge::Roulette : Badge::DailyCheck, noti_show);
      // Has to follow SetNotice, because the dot of the events button is derived from these two
      // badges and reads whether their objects are active. With true, the server is also asked
      // about offline rewards when nothing else waits.
      return CheckGlobalEventPanel(true);
    case NoticeType::CashShop: return CheckCashShop();
    case NoticeType::SeasonPass: return CheckSeasonPass();
    case NoticeType::GlobalEvent: return CheckGlobalEventPanel(false);
    case NoticeType::Win: return FlashBanner(*_you_win, noti_show);
    case NoticeType::Lose: return FlashBanner(*_you_lose, noti_show);
    case NoticeType::BeginPvpNvsn: return FlashBanner(*_pvp_begin, noti_show);
    default: return;
  }
}

// ---- Asking what waits ----

static constexpr double kSettleSeconds = 1.5;

void UIPanel_HUD::StartNoticeChecks() {
  // The mail check loops without end, so the earlier jobs are stopped before new ones take their
  // place; otherwise each further call could leave one more loop asking every minute.
  for (Job<>& check : _notice_checks) check.Stop();
  _notice_checks = {Start(CoCheckMail()), Start(CoCheckGlobalEventPanelAndRoulette()), Start(CoCheckCashShop()),
                    Start(CoCheckSeasonPass())};
  // Runs at once, unlike the four jobs above, as it begins with what the hero's record already
  // holds.
  CheckCollection();
}

Task<> UIPanel_HUD::CoCheckCashShop() {
  co_await engine::RealSeconds(kSettleSeconds);
  // The hero is looked for after the wait and not before it, as one may be gone by then.
  if (HeroOrNull()) CheckCashShop();
}

Task<> UIPanel_HUD::CoCheckSeasonPass() {
  co_await engine::RealSeconds(kSettleSeconds);
  if (HeroOrNull()) CheckSeasonPass();
}

Task<> UIPanel_HUD::CoCheckMail() {
  co_await engine::RealSeconds(kSettleSeconds);
  if (!HeroOrNull()) co_return;
  // The dot shows if either the account or the hero has a letter. The success value is ignored and
  // the lists are read as they stand, so a failed request leaves the decision to what was there
  // before.
  const auto show = Bind(this, [this](bool) {
    const auto& account = GlobalData::Instance()._database->account;
    BadgeObject(Badge::Mail)
        .SetActive((account && !account->mails.empty()) || (HeroOrNull() && !TheHero().mails.empty()));
  });
  // The hero's letters are asked for only when the answer for the account has come, and show runs
  // after the second answer, so the dot is decided once from both lists. The inner lambda holds
  // its own copy of show, as the answers come later.
  WebClientController::GetAccountMail(Bind(this, [show](bool) { WebClientController::GetPlayerMail(show); }));

  // Nobody else tells of what friends write meanwhile, nor that midnight has brought what was left to take.
  constexpr double kAskEvery = 60;
  const auto left_of_today = [] { return GlobalData::Instance().pRemainTimeOfToday(); };
  for (double left = left_of_today();;) {
    co_await engine::RealSeconds(kAskEvery);
    // A skipped round does not refresh left. A midnight that passes during a dungeon is therefore
    // still noticed in the village, as long as more of the new day is left than was left at the
    // last look.
    if (!IsInVillage() || !HeroOrNull() || !QvClient::Instance() || !QvClient::Instance()->IsConnected()) continue;
    // The time left of a day only shrinks until midnight and then jumps up, so a smaller old value
    // means a new day. With 30 left before and 86,000 now the test holds; with 5,000 before and
    // 4,940 now it does not.
    if (std::exchange(left, left_of_today()) < left_of_today()) {
      WebClientController::Player_GetDailyQuest(EDailyQuestType::All, WebClientController::TellOfNewLetters);
      CheckSeasonPass();
    } else {
      WebClientController::TellOfNewWords();
    }
  }
}

Task<> UIPanel_HUD::CoCheckGlobalEventPanelAndRoulette() {
  // Put out first, because the check that follows may find no turn of the roulette and then leaves
  // this dot alone.
  BadgeObject(Badge::GlobalEvent).SetActive(false);
  co_await CoCheckRouletteInfo();
}

Task<> UIPanel_HUD::CoCheckRouletteInfo() {
  co_await engine::RealSeconds(kSettleSeconds);
  if (!HeroOrNull()) co_return;
  const auto show = [this](bool) {
    // Asked again, since the hero may have gone while the answer was on its way, and
    // UpdateRoulette reads the hero's record.
    if (!HeroOrNull()) return;
    UpdateRoulette();
    if (TheHero().roulette && CanSpinRoulette(TheHero().roulette->claim_count)) CheckGlobalEventPanel(true);
  };
  WebClientController::Roulette_GetInfo(Bind(this, show), /*is_tapped_for=*/false);
}

// Tells three cases apart. With no turn left the dot is dark, with a turn ready it is lit, and
// with a turn that still has time to run it is dark while the button counts down.
void UIPanel_HUD::UpdateRoulette() {
  const auto& roulette = TheHero().roulette;
  const bool has_turn = roulette && CanSpinRoulette(roulette->claim_count);
  const bool must_wait = has_turn && roulette->remain_nexttime > 0;
  SetNotice(Badge::Roulette, has_turn && !must_wait);
  // The -1 stands for no countdown, whether a turn is ready or none is left; both show the same
  // text.
  const int32_t seconds = must_wait ? engine::ToInt32(roulette->remain_nexttime) : -1;
  // Stores the new value and compares the old one, so the text is written only when the whole
  // second changes. On the first call the optional is empty and equals no number, not even -1, so
  // the text is written then.
  if (std::exchange(_roulette_seconds, seconds) == seconds) return;
  _roulette_cooltime->SetText(must_wait ? TimeUtils::GetRemainTimeString(seconds, "")
                                        : TableManager::GetString(3029 /* Spin! */));
}

void UIPanel_HUD::UpdateQuestBadge() { BadgeObject(Badge::Quest).SetActive(UITodayQuest::CanGetReward()); }

// One waiting thing is enough to light the dot. If none is found and offlineRewardCheck is false,
// the dot keeps its state; only the answer about offline rewards can put it out here.
void UIPanel_HUD::CheckGlobalEventPanel(bool offlineRewardCheck) {
  if (BadgeObject(Badge::DailyCheck).IsActive() || BadgeObject(Badge::Roulette).IsActive() ||
      WaitingDay(TheHero().attendance_reward) != 0 || WaitingDay(TheHero().attendance_event) != 0)
    return BadgeObject(Badge::GlobalEvent).SetActive(true);
  if (!offlineRewardCheck) return;
  WebClientController::GetOfflineInfo(Bind(
      this, [this](const engine::Value& rewards) { BadgeObject(Badge::GlobalEvent).SetActive(!rewards.IsNothing()); }));
}

void UIPanel_HUD::CheckCashShop() {
  // Dark until the answer comes, so an old dot does not outlast its offer. An empty list, or one
  // where each offer has remains of 0 or more, leaves it dark.
  BadgeObject(Badge::Shop).SetActive(false);
  WebClientController::FreeItemWithAd_Get(Bind(this, [this](const auto& offers) {
    BadgeObject(Badge::Shop).SetActive(std::ranges::any_of(offers, [](auto& offer) { return offer->remains < 0; }));
  }));
}

// Whether a tier that the hero has reached still has a reward.
static bool HasPassReward(const WebClientController::Records<DBGame_tb_player_pass_stageclear>& tiers, bool is_paid,
                          int32_t clears) {
  for (const auto& tier : tiers) {
    const auto* row = Table_Pass_StageClear::GetItem(tier->step);
    // Relies on tiers that come in rising order of their targets: the first one out of reach ends
    // the search. With 12 clears and targets of 5, 10 and 15, the first two are examined and the
    // third returns false. A step without a table row ends it too.
    if (!row || row->_target_value2 > clears) return false;
    // The paid reward counts only for a hero with the paid pass; without this test an unpaid tier
    // would keep the dot lit for good.
    if (!tier->get_free || !tier->get_ad || (is_paid && !tier->get_paid)) return true;
  }
  return false;
}

void UIPanel_HUD::CheckSeasonPass() {
  // Goes dark, flag included, before the request, and comes back only if the answer holds both the
  // right and the season.
  SetNotice(Badge::Pass, false);
  const auto show = [this](const auto& tiers, const auto& right, const auto& season) {
    if (right && season)
      SetNotice(Badge::Pass, HasPassReward(tiers, right->paid_pass_stageclear_remains >= 1, season->clear_count));
  };
  WebClientController::PassStageClear_Get(Bind(this, show), /*is_tapped_for=*/false);
}

void UIPanel_HUD::CheckCollection() {
  if (!HeroOrNull()) return;
  const bool can_grow = std::ranges::any_of(TheHero().collection_stat, [](auto& group) { return CanLevelUp(*group); });
  SetNotice(Badge::Collection, can_grow);
  // The inventory's own check is called only when no group can level up; otherwise the dot is
  // already lit.
  if (!can_grow) ::Inventory::Instance().CheckCollection();
}
