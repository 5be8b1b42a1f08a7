/*
 * Settles a finished league match. ReportMatch sends the result that PVPSystemManager still holds,
 * and a good answer goes to OnFinishPvpNormal, which updates the record, clears the match and
 * redraws the lobby. The two Collect methods then present the gains, with CoFly moving one image
 * at a time into its counter. The match is kept until the server has answered, which is what
 * allows a lost report to be repeated.
 */
#include "core/Analytics.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/pvp/UIPanel_PVPLobby.h"

// A draw counts as a loss. A report that is lost on the way is sent again at the next opening; a refused one is not.
void UIPanel_PVPLobby::ReportMatch() {
  const PVPSystemManager& match = PVPSystemManager::Instance();
  // The flag is exchanged last, so it is set only when there really is a result to send. An
  // opening without a match leaves challenges unblocked.
  if (match._result_type == PVPSystemManager::EPVPResult::None || !match._challengerInfo ||
      std::exchange(_is_reporting, true))
    return;
  const auto answered = [this](bool is_win, bool is_in_bags, Standing standing, int32_t medals, int32_t scores) {
    _is_reporting = false;
    if (standing) OnFinishPvpNormal(is_win, is_in_bags, standing, medals, scores);
  };
  const auto refused = [this] {
    PVPSystemManager::Instance().Reset();
    LoadInfo();
  };
  WebClientController::PVPNormal_FinishChallenge(match._challengerInfo->challenger_id,
                                                 match._result_type == PVPSystemManager::EPVPResult::Win,
                                                 Bind(this, answered), Bind(this, refused));
}

void UIPanel_PVPLobby::OnFinishPvpNormal(bool is_win, bool is_in_bags, Standing standing, int32_t medals,
                                         int32_t scores) {
  Analytics::LogEvent("clear_pvp");
  DBGame_tb_player& hero = TheHero();
  PVPSystemManager& match = PVPSystemManager::Instance();
  // Has to come before the match is reset, since it looks for the rival there. Any winner other
  // than 0 closes the offer: the hero's id after a win, the rival's own after a loss.
  for (const auto& offer : hero.pvp_normal_challengers)
    if (match._challengerInfo && offer->challenger_id == match._challengerInfo->challenger_id)
      offer->winner_id = is_win ? hero.id : offer->challenger_id;
  hero.pvp_normal_my_info = standing;
  match.Reset();
  UpdateChallengers();
  UpdateMyPvpInfo();

  if (is_in_bags) {
    CollectMedals(medals);
  } else {
    const std::string& medal = TableManager::GetItemName(Constants::HonorMedal.Whole());
    Tell(358 /* You received {0}. */, medal);
  }
  // Comes after UpdateMyPvpInfo, which has already written the final score. CollectScores sets the
  // label back to the old score and counts up from there, and the other order would spoil that.
  if (scores > 0) CollectScores(scores, standing->scores);
  UpdateHonorMedalCount();
}

void UIPanel_PVPLobby::CollectMedals(int32_t count) {
  const auto medal = ItemTool::CreateItem(Constants::HonorMedal.Whole());
  if (medal && count > 0 && Inventory::Instance().InsertAllItemToInventory(medal, count, false))
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven(true));
  // The images are only for show: with 30 medals and ten images, ten fly, though all 30 have been
  // handed to the inventory in one go above.
  for (int32_t i = 0; i < count && i < std::ssize(_trans_image_arena_medals); ++i)
    StartRoutine(CoFly(_trans_image_arena_medals[i], i, 300, _trans_image_arena_medal,
                       [this] { HeroScreens::Pulse(*_trans_image_arena_medal, 0.05f, 0.025f, 1); }));
}

void UIPanel_PVPLobby::CollectScores(int32_t gained, int32_t total) {
  // Widened before subtracting, so that extreme values cannot overflow.
  const int64_t before = int64_t{total} - gained;
  const auto show = [this](int64_t score) { _text_my_scores->SetText(Lobby::Grouped(std::max<int64_t>(score, 0))); };
  show(before);
  const auto flights = static_cast<int32_t>(std::min<int64_t>(gained, std::ssize(_trans_image_scores)));
  for (int32_t i = 0; i < flights; ++i) {
    // Each arrival adds one point, and the last one jumps to the total. With ten images, 25 points
    // gained and a total of 1025, the label goes from 1000 over 1001 to 1009 and then to 1025.
    const auto arrived = [this, show, score = i + 1 == flights ? total : before + i + 1] {
      show(score);
      HeroScreens::Pulse(_text_my_scores->object(), 0.1f, 0.2f, 1);
      // A flash still running is finished first. Otherwise the next line would read a half-faded
      // colour as its goal, and the label would keep it.
      CompleteTweens(*_text_my_scores);
      ColorTo(*_text_my_scores, _text_my_scores->color, 1).From(Color::Hex(0xFFFFFF)).With(Ease::InQuad).RealTime();
    };
    StartRoutine(CoFly(_trans_image_scores[i], i, 15, _trans_image_score, arrived));
  }
}

// Bursts from the middle of the screen, and flies into its counter a little after the one before it.
Task<> UIPanel_PVPLobby::CoFly(Ref<SceneObject> image, int32_t index, int32_t spread, Ref<SceneObject> counter,
                               std::function<void()> arrived) {
  const auto aside = [&] { return static_cast<float>(engine().effect_random.Range(-spread, spread)); };
  co_await engine::RealSeconds(1);
  // The previous flight left the image at the counter, so it goes back to the middle before it is
  // shown.
  image->SetLocalPosition({});
  image->SetActive(true);
  ScaleTo(*image, 1.0f, 0.66f).From(0).With(Ease::OutBack).RealTime();
  LocalMoveTo(*image, {aside(), aside(), 0}, 0.66f).With(Ease::OutBack).RealTime();
  // Covers the burst of 0.66 seconds, a rest of 0.33 and 0.06 more per image. The third image,
  // with index 2, waits 1.11 seconds.
  co_await engine::RealSeconds(0.66 + 0.33 + index * 0.06);
  co_await MoveTo(*image, counter->Position(), 0.33f).RealTime();
  image->SetActive(false);
  PlayUISound(sound::Quest_Reward);
  arrived();
}
