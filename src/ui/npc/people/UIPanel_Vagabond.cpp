/*
 * Runs the talk with the vagabond, who shows the map or resets the hero's stats or perks for soul
 * stones or gold. Both resets share one path, from the menu of ways to pay through QuotePrice, and
 * a Reset record supplies the counter and the lines that differ. After a yes the perks are reset
 * straight away, while the stats first need the answers from the build panel. The price travels
 * along by value and is taken in FinishReset, once the request has succeeded.
 */
#include "ui/npc/people/UIPanel_Vagabond.h"

#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Heroes.h"
#include "data/tables/TableManager.h"
#include "game/combat/skills/PerkManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/making/UIPanel_PlayerBuildDetail.h"
#include "ui/npc/NpcSounds.h"

namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(UIPanel_Vagabond);
OPERATIONS(UIPanel_Vagabond, OnClick_ShowMap, OnClick_ResetStat, OnClick_ResetPerk);

// Drops a lock left from an earlier visit, so whoever wants the map locked has to set it again
// after each Show.
void UIPanel_Vagabond::Show() {
  UIPanel_NpcMenu::Show();
  _isLockMap = false;
  _lockMapMessage.clear();
}

Task<bool> UIPanel_Vagabond::HideByBackButton() {
  const auto interviews = UIManager::Instance()->GetShowingPanels<UIPanel_PlayerBuildDetail>();
  interviews.empty() ? Hide() : interviews.front()->OnClick_Previous();
  co_return true;
}

void UIPanel_Vagabond::OnClick_ShowMap() {
  NpcSounds::Touch();
  if (_isLockMap) return NpcTalk(_lockMapMessage);
  NpcTalk(842 /* Let's see... here is up */);
  if (eventShowMap) eventShowMap();
}

// ---- Forgetting ----

// A kind of reset: where it is counted, what tells of it, and the keys of what he says.
struct UIPanel_Vagabond::Reset {
  // A pointer to member, so that QuotePrice can read the right counter from the hero's current
  // stat record.
  int32_t DBGame_tb_player_stat::*count;
  Msg::OnHUDNotice::NoticeType badge;
  int32_t first_time, for_nothing, price_in_souls, price_in_gold, lacks_gold, accepted, declined, waiting;
};

// QuotePrice keeps a reference to this record in callbacks that run later, and tells the two
// records apart by address. They have to stay static objects, and a copy of kPerkReset would be
// handled as a stat reset.
const UIPanel_Vagabond::Reset UIPanel_Vagabond::kStatReset{
    .count = &DBGame_tb_player_stat::reset_count_stat,
    .badge = Msg::OnHUDNotice::Information,
    .first_time = 849,
    .for_nothing = 851,
    .price_in_souls = 850,
    .price_in_gold = 855,
    .lacks_gold = 856,
    .accepted = 853,
    .declined = 854,
    .waiting = 857,
};

const UIPanel_Vagabond::Reset UIPanel_Vagabond::kPerkReset{
    .count = &DBGame_tb_player_stat::reset_count_perk,
    .badge = Msg::OnHUDNotice::Skill,
    .first_time = 861,
    .for_nothing = 863,
    .price_in_souls = 862,
    .price_in_gold = 866,
    .lacks_gold = 867,
    .accepted = 864,
    .declined = 865,
    .waiting = 868,
};

void UIPanel_Vagabond::OnClick_ResetStat() {
  NpcSounds::Touch();
  NpcTalk(843 /* You want to unlearn who you are? */, [this] { ShowResetStatMenu(); });
}

void UIPanel_Vagabond::OnClick_ResetPerk() {
  NpcSounds::Touch();
  NpcTalk(860 /* Your signs, then */, [this] { ShowResetPerkMenu(); });
}

void UIPanel_Vagabond::ShowResetStatMenu() {
  ShowWaysToPay([this] { ResetStatBySoulStone(); }, [this] { ResetStatByGold(); });
}

void UIPanel_Vagabond::ShowResetPerkMenu() {
  ShowWaysToPay([this] { ResetPerkBySoulStone(); }, [this] { ResetPerkByGold(); });
}

void UIPanel_Vagabond::ShowWaysToPay(const Step& by_soul_stone, const Step& by_gold) {
  const Step leave = [this] { NpcTalk(848 /* You're fine as you are */, ThenMainMenu()); };
  ShowAnswers({{TableManager::GetString(844 /* Pay in soul stones */), by_soul_stone},
               {TableManager::GetString(845 /* Pay in gold */), by_gold},
               {TableManager::GetString(846 /* Pay in gold, quietly */), by_gold},
               {TableManager::GetString(847 /* Never mind */), leave}});
}

// The first reset is free at any level and later ones are free up to level 30, so the coin matters
// only above that. At level 31 gold costs 31 * 2000 = 62000, while soul stones stay at 100
// whatever the level.
void UIPanel_Vagabond::QuotePrice(const Reset& reset, Coin coin) {
  constexpr int32_t kLastFreeLevel = 30, kSoulStones = 100, kGoldForALevel = 2000;
  const DBGame_tb_player_stat& stat = *TheHero().stat;
  Price price;
  std::string quote;
  // Who has put no points into his stats may still want to answer the questions anew.
  if (&reset == &kPerkReset && PointsInPerks(TheHero()) == 0)
    return NpcTalk(260200 /* There's nothing to forget */, ThenMainMenu());
  if (stat.*reset.count == 0) {
    quote = TableManager::GetString(reset.first_time);
  } else if (stat.level <= kLastFreeLevel) {
    quote = TableManager::GetString(reset.for_nothing);
  } else if (coin == Coin::Gold) {
    price.gold = stat.level * kGoldForALevel;
    quote = TableManager::GetString(reset.price_in_gold, price.gold);
  } else {
    price.soul_stones = kSoulStones;
    quote = TableManager::GetString(reset.price_in_souls, price.soul_stones);
  }
  // The price is copied, as the answer comes after this method has returned. At most one of its
  // two amounts is above zero, so a paid reset is held back only by its own coin.
  Ask(quote, [this, &reset, price](bool yes) {
    if (!yes) return NpcTalk(reset.declined, ThenMainMenu());
    if (TheAccount().Cash() < price.soul_stones) return NpcTalk(852 /* Not enough soul stones */, ThenMainMenu());
    if (TheHero().gold < price.gold) return NpcTalk(reset.lacks_gold, ThenMainMenu());
    NpcTalk(reset.accepted,
            [this, &reset, price] { Detach(&reset == &kPerkReset ? CoResetPerk(price) : RebuildPlayerDetail(price)); });
  });
}

// Asks the five questions of a new hero. The menu waits behind them, for who thinks better of it.
Task<> UIPanel_Vagabond::RebuildPlayerDetail(Price price) {
  const auto interview =
      co_await UIManager::Instance()->GetPanel<UIPanel_PlayerBuildDetail>(EUIPanelType::Panel_PlayerBuildDetail);
  // The menu comes back before the null check, so the player still has it if the panel can't be
  // had.
  ShowMainMenu();
  if (!interview) co_return;
  interview->Rebuild();
  interview->Show();
  interview->HideGoPreviusButton();
  // The reset starts only when the questions are finished; until then nothing is sent or paid.
  interview->eventFinish = Bind(this, [this, interview, price] {
    interview->eventFinish = nullptr;
    HideMainMenu();
    Detach(CoResetStat(price, interview->pAnswers()));
  });
}

// Takes the answers by value, as the coroutine has to keep them while it waits. An answer missing
// from the map is sent as 0, because operator[] adds it.
Task<> UIPanel_Vagabond::CoResetStat(Price price, std::map<int32_t, int32_t> answers) {
  const auto send = [&](std::function<void(bool)> done) {
    // The first argument is true when no soul stones are due: a price of 100 stones gives false,
    // while 62000 gold or a free reset gives true.
    WebClientController::Reset_PlayerStat(price.soul_stones < 1, answers[0], answers[1], answers[2], answers[3],
                                          answers[4], done);
  };
  const bool is_done = co_await CoWorkInTheDark(kStatReset.waiting, send);
  if (!is_done) co_return NpcTalk(859 /* It won't come loose */, ThenMainMenu());
  FinishReset(kStatReset, price);
  const HeroStatus* status = Player::Instance() ? Player::Instance()->pHeroStatus() : nullptr;
  if (status && QvClient::Instance()) QvClient::Instance()->PlayerEvent_ChangeStatus(*status);
  NetPlayerClient::Instance().PlayerEvent_ChangeStatus(status);
}

Task<> UIPanel_Vagabond::CoResetPerk(Price price) {
  const auto send = [&](std::function<void(bool)> done) {
    WebClientController::Reset_PlayerPerk(price.soul_stones < 1, done);
  };
  const bool is_done = co_await CoWorkInTheDark(kPerkReset.waiting, send);
  if (!is_done) co_return NpcTalk(859 /* It won't come loose */, ThenMainMenu());
  // The local perks are reset before the notice and the realtime events go out, so that these
  // don't announce the old ones.
  if (Player* hero = Player::Instance(); hero && hero->_perkmanager) hero->_perkmanager->Reset();
  FinishReset(kPerkReset, price);
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_SetPerks();
  NetPlayerClient::Instance().PlayerEvent_SetPerks();
}

void UIPanel_Vagabond::FinishReset(const Reset& reset, Price price) {
  // A free reset has both amounts at zero and skips both payments, but still raises the badge and
  // ends the talk.
  if (price.gold > 0) {
    WebClientController::ShowChange({.gold = -price.gold});
    TheHero().AddGold(-price.gold);
  }
  if (price.soul_stones > 0) WebClientController::PaySoulStones(price.soul_stones);
  ObserverSystem::Handler::Broadcast(Msg::OnHUDNotice(reset.badge));
  NpcTalk(858 /* You're a clean page */, ThenHide());
}
