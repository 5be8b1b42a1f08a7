/*
 * Picks the badge for a rank and opens the hero behind a tapped row. If that hero's avatar is at
 * hand it is opened directly; otherwise the record is fetched by id behind a wait screen, which
 * ShowRankedHero takes down.
 */
#include "engine/graphics/Drawings.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "ui/framework/Screens.h"
#include "ui/hero/sheet/UIPanel_NetPlayerInformation.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/ranks/UIPanel_Rank.h"

REGISTER_COMPONENT(UIRankItem);
OPERATIONS(UIRankItem, OnClick_View);

std::optional<size_t> RankIconIndex(int32_t rank) {
  // Each number is the last rank of its badge, in rising order as the binary search needs. Rank 1
  // gets badge 0, ranks 2 to 10 badge 1, rank 11 badge 2, and all beyond a million badge 17.
  static constexpr int32_t kLastRanks[] = {1,    10,     30,     50,     100,     300,     500,     1000,     3000,
                                           5000, 10'000, 20'000, 50'000, 100'000, 250'000, 500'000, 1'000'000};
  if (rank < 0) return std::nullopt;
  // Rank 0 is set apart because the search would give it badge 0, the one for first place.
  return rank == 0 ? 1 : static_cast<size_t>(std::ranges::lower_bound(kLastRanks, rank) - kLastRanks);
}

void UIRankItem::UpdateRankImage(int32_t rank) {
  const auto index = RankIconIndex(rank);
  _image_rank->SetEnabled(index.has_value());
  if (index) _image_rank->SetSprite(engine().Get<engine::Drawings>().Find("rank-" + std::to_string(*index)));
}

static void ShowRankedHero(std::shared_ptr<DBGame_tb_player> player) {
  // Comes down before the outcome is looked at, so a failed fetch doesn't leave it up.
  if (UIManager* panels = UIManager::Instance()) panels->ShowWaitGlobal(false);
  player ? UIPanel_NetPlayerInformation::Open(std::move(player)) : Tell(Social::kSomethingWentWrong);
}

void UIRankItem::OnClick_View() {
  PlayButtonSound();
  const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  if (SCNetPlayer* avatar = avatars ? avatars->GetPlayer(player_id) : nullptr)
    return UIPanel_NetPlayerInformation::Open(*avatar);
  // Raised before the request, so that the answer can't try to lower it too early.
  UIManager::Instance()->ShowWaitGlobal(true);
  WebClientController::SelectViewPlayer(player_id, ShowRankedHero);
}
