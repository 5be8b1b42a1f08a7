#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "engine/value/TextFormat.h"
#include "game/commands/adventures/RaidCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/UILobbyExchange.h"

namespace {

// An offer of the raid's store, where every good has stars.
class UIRaidTicketItem final : public UILobbyGood {
  bool HasStars(int32_t) const override { return true; }
};
REGISTER_COMPONENT(UIRaidTicketItem);

// Trades raid stones for goods.
class UIRaidLobby_Exchange final : public UILobbyExchange {
  Terms GetTerms() const override {
    return {.currency = Constants::RaidStone.Whole(),
            .refresh_price = Constants::RaidStoreRefresh.Whole(),
            .stock = &DBGame_tb_player::raid_store,
            .load = WebClientController::RaidStore_GetItems,
            .refresh = WebClientController::RaidStore_Refresh,
            .buy = WebClientController::RaidStore_Buy,
            .countdown_text = [](int32_t left) {
              return engine::Format("Refresh Free : {0}", Utils::GetRemainTimeString_4(left));
            }};
  }
};
REGISTER_COMPONENT(UIRaidLobby_Exchange);

// A hero's place in the raid, and the damage that it has done.
class UIRaidRankItem final : public UILobbyRankItem {
 public:
  void UpdateRank(const DBGame_tb_raid_rank& ranker) {
    ShowPlace(ranker.rank, ranker.player_level, ranker.player_name, ranker.total_damage);
  }
};
REGISTER_COMPONENT(UIRaidRankItem);

// Who has hurt the raid boss most.
class UIRaidLobby_Rank final : public UILobbyRank {
  void Load() override {
    WebClientController::Raid_GetRank(Bind(this, [this](bool loaded) {
      if (!loaded) return;
      UpdateRanker<UIRaidRankItem>(TheHero().raid_rank);
      UpdateMyRank();
    }));
  }

  void UpdateMyRank() {
    const auto& mine = TheHero().raid_rank_myinfo;
    _go_my_rankitem->SetActive(mine && mine->rank > 0);
    if (mine) _go_my_rankitem->GetComponent<UIRaidRankItem>()->UpdateRank(*mine);
  }
};
REGISTER_COMPONENT(UIRaidLobby_Rank);

// The raid's rules, and what each rank earns.
class UIRaidLobby_Information final : public UILobbyInformation {
 public:
  void OnStarted() override {
    for (const auto* tier : Table_Item_RaidReward_RankReward::_list) AddTier(*tier);
  }
};
REGISTER_COMPONENT(UIRaidLobby_Information);

}  // namespace
