#include "core/time/TimeUtils.h"
#include "engine/value/TextFormat.h"
#include "game/commands/adventures/RaidCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UILobbyExchange.h"

namespace {

// Trades raid stones for goods.
class UIRaidLobby_Exchange final : public UILobbyExchange {
  Terms GetTerms() const override {
    return {.currency = Constants::RaidStone.Whole(),
            .refresh_price = Constants::RaidStoreRefresh.Whole(),
            .stock = &DBGame_tb_player::raid_store,
            .load = WebClientController::RaidStore_GetItems,
            .refresh = WebClientController::RaidStore_Refresh,
            .buy = WebClientController::RaidStore_Buy,
            .countdown_text =
                [](int32_t left) { return engine::Format("Refresh Free : {0}", Utils::GetRemainTimeString_4(left)); },
            .stars_for_all = true};
  }
};
REGISTER_COMPONENT(UIRaidLobby_Exchange);

// Who has hurt the raid boss most.
class UIRaidLobby_Rank final : public UILobbyRank {
  static RankLine LineOf(const DBGame_tb_raid_rank& ranker) {
    return {ranker.rank, ranker.player_level, ranker.player_name, ranker.total_damage};
  }

  void Load() override {
    WebClientController::Raid_GetRank(Bind(this, [this](bool loaded) {
      if (!loaded) return;
      const DBGame_tb_player& hero = StageRules::SelectedHero();
      std::vector<RankLine> lines;
      for (const auto& ranker : hero.raid_rank) lines.push_back(LineOf(*ranker));
      UpdateRanker(std::move(lines));
      if (hero.raid_rank_myinfo) UpdateMyRank(LineOf(*hero.raid_rank_myinfo));
    }));
  }
};
REGISTER_COMPONENT(UIRaidLobby_Rank);

class UIRaidLobby_Information final : public UILobbyInformation {
 public:
  void OnStarted() override {
    for (const auto* tier : Table_Item_RaidReward_RankReward::_list) AddTier(*tier);
  }
};
REGISTER_COMPONENT(UIRaidLobby_Information);

}  // namespace
