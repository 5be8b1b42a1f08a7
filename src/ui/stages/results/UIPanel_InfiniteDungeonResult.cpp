/*
 * Shows the final standing of a tower run and leaves it at the press of a button. Init only fills
 * the widgets. CoLeave then fades out, hides the panel, lifts the pause and broadcasts, in that
 * order.
 */
#include "ui/stages/results/UIPanel_InfiniteDungeonResult.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/stages/StageWidgets.h"
#include "ui/stages/results/Results.h"

REGISTER_COMPONENT(UIPanel_InfiniteDungeonResult);
OPERATIONS(UIPanel_InfiniteDungeonResult, OnBtnConfirm);

void UIPanel_InfiniteDungeonResult::Init(int32_t level, bool isNewRecord, int32_t curRanking, int64_t curScore,
                                         int32_t bestRanking, int64_t bestScore) {
  ShowDungeonPicture(*_picture, DungeonInfo::Instance()._dungeonID);
  _new_records->SetActive(isNewRecord);
  _bestRanking->SetText(engine::Format("{0:N0}", bestRanking));
  _bestScores->SetText(engine::Format("{0:N0}", bestScore));
  _curRanking->SetText(engine::Format("{0:N0}", curRanking));
  _curScores->SetText(engine::Format("{0:N0}", curScore));
  // The name is chosen by a player, so its markup is escaped before it goes into the formatted
  // line.
  const std::string name = engine::EscapeMarkup(TheHero().name);
  _finish_level->SetText(TableManager::GetString(598 /* {0} reached floor {1}! */, name, level));
}

Task<> UIPanel_InfiniteDungeonResult::CoLeave() {
  // Without this a second press during the fade would start the routine again.
  SetButtonInteraction(false);
  co_await Results::CoFadeAway(UIManager::Instance());
  Hide();
  // Releases the pause held in the name of DungeonResult before the listeners of the broadcast
  // run.
  TimeScaler::Instance()->Resume(TimeScaler::EPauseOwnerType::DungeonResult);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnConfirmResult());
}
