#include "core/time/TimeUtils.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/PvpCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UILobbyExchange.h"

namespace {

// Trades honour medals for goods.
class UIPVPNormalLobby_Exchange final : public UILobbyExchange {
  Terms GetTerms() const override {
    return {.currency = Constants::HonorMedal.Whole(),
            .refresh_price = Constants::PvpStoreRefresh.Whole(),
            .stock = &DBGame_tb_player::pvpnormal_store,
            .load = WebClientController::PVPNormal_Store_GetItems,
            .refresh = WebClientController::PVPNormal_Store_Refresh,
            .buy = WebClientController::PVPNormal_Store_Buy,
            .countdown_text =
                [](int32_t left) {
                  return TableManager::GetString(2397 /* Free in {0} */, Utils::GetRemainTimeString(left, ""));
                },
            .stars_for_all = false};
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Exchange);

// The best of the league.
class UIPVPNormalLobby_Rank final : public UILobbyRank {
  void Load() override {
    WebClientController::PVPNormal_GetRank(Bind(this, [this](std::optional<WebClientController::PvpRanking> ranking) {
      if (!ranking) return;
      StageRules::SelectedHero().pvp_normal_ranker_top100 = *ranking;
      std::vector<RankLine> lines;
      for (const auto& one : *ranking) lines.push_back({one->rank, one->player_level, one->player_name, one->scores});
      UpdateRanker(std::move(lines));
    }));
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Rank);

class UIPVPNormalLobby_Information final : public UILobbyInformation {
 public:
  void OnStarted() override {
    for (const auto* tier : Table_Item_PvpNormalReward_RankReward::_list) AddTier(*tier);
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Information);

}  // namespace
