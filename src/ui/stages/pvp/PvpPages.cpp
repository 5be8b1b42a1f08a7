/*
 * Supplies the league's lobby pages with what is particular to them: the store's terms, the
 * ranking and the reward tiers. The layout and the flow belong to the shared lobby classes, which
 * these override or call into. The classes stay local to this file and are made known through
 * REGISTER_COMPONENT, so no header declares them.
 */
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/PvpCommands.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UILobbyExchange.h"

namespace {

// An offer of the league's store, where only equipment has stars.
class UIPVPNormalMedalItem final : public UILobbyGood {
  bool HasStars(int32_t item_id) const override { return ItemTool::IsEquipItem(item_id); }
};
REGISTER_COMPONENT(UIPVPNormalMedalItem);

// Trades honour medals for goods.
class UIPVPNormalLobby_Exchange final : public UILobbyExchange {
  Terms GetTerms() const override {
    // The terms bundle prices, the three store commands and the text of the countdown. `stock` is
    // a pointer to a member: it names the field of the player record that holds the offers,
    // without needing a player here.
    return {.currency = Constants::HonorMedal.Whole(),
            .refresh_price = Constants::PvpStoreRefresh.Whole(),
            .stock = &DBGame_tb_player::pvpnormal_store,
            .load = WebClientController::PVPNormal_Store_GetItems,
            .refresh = WebClientController::PVPNormal_Store_Refresh,
            .buy = WebClientController::PVPNormal_Store_Buy,
            .countdown_text = [](int32_t left) {
              return TableManager::GetString(2397 /* Free in {0} */, Utils::GetRemainTimeString(left, ""));
            }};
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Exchange);

// A hero's place in the league, and its points.
class UIPVPRankItem final : public UILobbyRankItem {
 public:
  void UpdateRank(const DBGame_tb_pvp_normal_rank& ranker) {
    ShowPlace(ranker.rank, ranker.player_level, ranker.player_name, ranker.scores);
  }
};
REGISTER_COMPONENT(UIPVPRankItem);

// The best of the league.
class UIPVPNormalLobby_Rank final : public UILobbyRank {
  void Load() override {
    WebClientController::PVPNormal_GetRank(Bind(this, [this](std::optional<WebClientController::PvpRanking> ranking) {
      // After a failed request the list and the hero's stored ranking stay as they were.
      if (!ranking) return;
      // Copied and not moved, because the rows are built from the same ranking on the next line.
      TheHero().pvp_normal_ranker_top100 = *ranking;
      UpdateRanker<UIPVPRankItem>(*ranking);
    }));
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Rank);

// The league's rules, and what each rank earns.
class UIPVPNormalLobby_Information final : public UILobbyInformation {
 public:
  void OnStarted() override {
    // Adds one entry per table row, in the table's order, so a new tier in the table needs no
    // change here.
    for (const auto* tier : Table_Item_PvpNormalReward_RankReward::_list) AddTier(*tier);
  }
};
REGISTER_COMPONENT(UIPVPNormalLobby_Information);

}  // namespace
