#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/EventCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/stages/arena/UIPanel_ArenaRank.h"

namespace {

// The knight keeps the lists of the great tournament, which has a game for each band of levels.
class UIPanel_Knight final : public UIPanel_NpcMenu {
 public:
  void Show() override {
    rankingPanel->object().SetActive(false);
    HistoryPanel->object().SetActive(false);
    UIPanel_NpcMenu::Show();
    WebClientController::ArenaNvsNGetRules(0, Bind(this, [this](Rules rules, auto) { Refresh(std::move(rules)); }));
  }

  void OnClick_ArenaRegister() {
    const std::shared_ptr<Rule> band = BandRule();
    if (!band) return NpcTalk(2407 /* No tournament for you today */);
    const std::string question = TableManager::GetString(2408 /* The entry fee is {0} gold */, band->need_gold,
                                                         Standing(2409 /* Heroes entered … */, *band));
    const auto answered = Bind(this, [this, band](int32_t result) { OnRegistered(*band, result); });
    UIManager::PopupMessageBox(question, EMessageBoxType::ConfirmCancel, [answered](bool confirmed) {
      if (confirmed) WebClientController::ArenaNvsNRegister(answered);
    });
  }

  void OnClick_ArenaReward() {
    NpcSounds::Touch();
    WebClientController::ArenaNvsNGetReward(Bind(this, [this](bool is_given) {
      NpcTalk(is_given ? 2413 /* Honour to whom honour is due! */ : 2414 /* Nothing in your name */);
    }));
  }

  void OnClick_ArenaTopRank() {
    NpcSounds::Touch();
    WebClientController::ArenaNvsNGetRank(Bind(this, [this](auto rankers, int32_t own_rank) {
      rankingPanel->Refresh(std::move(rankers), own_rank);
      rankingPanel->Show();
    }));
  }

  void OnClick_ArenaHistory() {
    NpcSounds::Touch();
    WebClientController::ArenaNvsNGetHistory(Bind(this, [this](auto history) {
      HistoryPanel->Refresh(std::move(history));
      HistoryPanel->Show();
    }));
  }

  void OnClick_Close() override {
    NpcSounds::Touch();
    Hide();
  }

  FIELDS(UIPanel_NpcMenu, rankingPanel, HistoryPanel)

 private:
  using Rule = DBGame_tb_pvp_nvsn_rule;
  using Rules = std::vector<std::shared_ptr<Rule>>;

  // Fills a text with the entries, the two prizes and the time to the start.
  static std::string Standing(int32_t text, const Rule& band) {
    return TableManager::GetString(text, band.entry_count, band.total_prize_gold, band.total_prize_guild,
                                   Utils::GetRemainTimeString_2(band.remain_start));
  }

  std::shared_ptr<Rule> BandRule() const {
    const int32_t level = TheHero().stat->level;
    for (const auto& rule : _rules)
      if (rule->level_min <= level && level <= rule->level_max) return rule;
    return nullptr;
  }

  void Refresh(Rules rules) {
    _rules = std::move(rules);
    const std::shared_ptr<Rule> band = BandRule();
    if (!band) return;
    if (band->remain_start <= 0) return NpcTalk(band->entry_count > 0 ? 2405 /* It is on! */ : 2407 /* None for you */);
    if (band->entry_count > 0) return NpcTalk(Standing(2404 /* {0} heroes have entered */, *band));
    NpcTalk(
        TableManager::GetString(2406 /* Nobody has entered yet */, Utils::GetRemainTimeString_2(band->remain_start)));
  }

  void OnRegistered(Rule& band, int32_t result) {
    constexpr int64_t kMarksForAnEntry = 10;
    NpcTalk(WebClientController::TextOfRefusal(result,
                                               {{1, 2410 /* Your name is on the board */},
                                                {-1, 207 /* Not enough gold */},
                                                {-2, 2411 /* On the board already */},
                                                {-3, 2412 /* The gates are shut */}},
                                               420 /* That didn't work */));
    if (result != 1) return;
    engine::Increase(band.entry_count);
    const auto fees = static_cast<float>(int64_t{band.need_gold} * band.entry_count);
    band.total_prize_gold = engine::ToInt32(engine::RoundToEven(fees * 0.5f));
    band.total_prize_guild = engine::ToInt32(static_cast<double>(band.entry_count * kMarksForAnEntry));
    WebClientController::ShowChange({.gold = -int64_t{band.need_gold}});
    TheHero().AddGold(-int64_t{band.need_gold});
  }

  Ref<UIPanel_ArenaRank> rankingPanel;
  Ref<UIPanel_ArenaHistory> HistoryPanel;
  Rules _rules;
};
REGISTER_COMPONENT(UIPanel_Knight);
OPERATIONS(UIPanel_Knight, OnClick_ArenaRegister, OnClick_ArenaReward, OnClick_ArenaTopRank, OnClick_ArenaHistory);

}  // namespace
