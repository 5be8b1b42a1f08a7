// What the HUD announces: the stage, its end, its round, new quests and the luck of others.
#include "app/scenes/Scenes.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/widgets/UIFieldRecords.h"
#include "ui/hud/widgets/UIHUD_StageInfo.h"

namespace Msg = ObserverSystem::Msg;

// The floor that the hero has reached in the tower being climbed; none in other runs.
static std::optional<int32_t> EndlessLevel() {
  // Expects its caller to have made sure of a hero, as the two Infinite cases read through this
  // pointer; ShowStageTitle does so before it calls.
  auto* hero = HeroOrNull();
  // No climb gives 0, a current_level of -1 gives floor 1, and other levels stand for themselves,
  // so 7 gives 7.
  const auto floor = [](const auto& climb) {
    return !climb ? 0 : climb->current_level == -1 ? 1 : climb->current_level;
  };
  switch (DungeonInfo::Instance()._dungeonEndType) {
    case EDungeonEndType::Timelimit_Instance: return 0;
    case EDungeonEndType::Infinite_Instance: return floor(hero->tomb_dungeon);
    case EDungeonEndType::Infinite_Weekly_Instance: return floor(hero->tomb_dungeon_weekly);
    default: return {};
  }
}

void UIPanel_HUD::ShowStageTitle(int32_t dungeon_id, int32_t stage_no) {
  const auto* stage = FindStage(dungeon_id, stage_no);
  const auto* dungeon = Table_Stage_Dungeon::GetItem(dungeon_id);
  // A missing row or hero leaves the title on screen as it was.
  if (!stage || !dungeon || !HeroOrNull()) return;
  const std::string& name = TableManager::GetString(stage->_stage_name);
  std::string title;
  // Dungeons below kFirstField show the bare name of the stage. From there on the end type picks
  // the wording, and a type that matches neither branch adds no name.
  if (dungeon_id < DungeonInfo::kFirstField) {
    title = name;
  } else if (dungeon->_end_type == EDungeonEndType::Instance) {
    title = TableManager::GetString(682 /* a dungeon's title */, name);
  } else if (dungeon->_end_type == EDungeonEndType::Endress) {
    title = TableManager::GetString(681 /* a field's title */, name);
  }
  // Tests whether there is a floor, not whether it is above zero, so a floor of 0 is written too.
  // It comes from the current run in DungeonInfo, not from dungeon_id.
  if (const auto floor = EndlessLevel()) title += TableManager::GetString(683 /* : Floor {0} */, *floor);
  _stage_info->ShowStageTitleText(std::move(title), 3, 2);
}

void UIPanel_HUD::ShowStageClear() {
  SceneObject& banner = _imgStageClear->object();
  // Tweens of an earlier call would pull at the same banner, so they are ended before new ones
  // start.
  KillTweensOn(banner);
  banner.SetActive(true);
  // The banner shrinks from 1.5 to its full size while it fades in during the first half second,
  // stands until 1.5 seconds, and is faded out at 2. It stays active afterwards, merely
  // transparent.
  ScaleTo(banner, 1.0f, 0.5f).From(1.5f).With(Ease::OutCubic).RealTime();
  FadeTo(*_imgStageClear, 1, 0.5f).From(0).RealTime();
  FadeTo(*_imgStageClear, 0, 0.5f).Delay(1.5f).RealTime();
  stageClearIcon->SetActive(true);
  UpdateExitCountDown();
}

void UIPanel_HUD::UpdateExitCountDown() {
  const DungeonManager* manager = DungeonManager::Instance();
  // Without a manager the value is -1, which counts as no countdown and hides the line below.
  const float seconds = manager ? manager->ExitDungeonCountDown : -1;
  const bool counts = seconds > 0 && DungeonInfo::Instance()._dungeonID != DungeonInfo::kTutorialDungeon;
  textStageClearCountDown->object().Parent()->SetActive(counts);
  if (counts)
    textStageClearCountDown->SetText(
        TableManager::GetString(3209 /* Back to the village in {0} */, engine::ToInt32(seconds)));
}

void UIPanel_HUD::ShowImgStageFailed() {
  // The round being fought is the one that was lost, so it is taken off: a failure in round 4
  // reports 3 rounds won.
  _imgStageFailed->object().Find("Sum")->GetComponent<Text>()->SetText(TableManager::GetString(
      247081 /* Rounds won: {0}. Tap anywhere to go home. */, DungeonInfo::Instance()._field_round - 1));
  _imgStageFailed->object().SetActive(true);
  FadeTo(*_imgStageFailed, 1, 1).From(0);
}

void UIPanel_HUD::UpdateFieldRoundValue() {
  constexpr int32_t kLastField = 5999;
  const DungeonInfo& run = DungeonInfo::Instance();
  // Both ends of the range belong to the fields, and outside a dungeon scene the counter is hidden
  // whatever the last run was.
  const bool is_field =
      Scene_Base::Is<Scene_Dungeon>() && run._dungeonID >= DungeonInfo::kFirstField && run._dungeonID <= kLastField;
  _field_round->object().Parent()->SetActive(is_field);
  _field_round->SetText(engine::Format("<color=#FFFF00>{0}</color>\n {1} / {2}",
                                       TableManager::GetString(3216 /* ROUND */), run._field_round,
                                       run._field_round_max));
}

void UIPanel_HUD::UpdateFieldRecord(const Msg::OnNetwork_FieldRecord& data) {
  _uifieldrecords->UpdateFieldRecord(data);
}

void UIPanel_HUD::ShowNewQuest(const Msg::OnNpcQuestNew& data) {
  _go_quest_new->SetActive(data.show);
  // Cleared together with the marker, so no old quest stays behind once it is hidden.
  _new_quest = data.show ? data.quest_id : 0;
}

void UIPanel_HUD::ShowBoast(const std::string& text) {
  constexpr double kShownSeconds = 29;
  // An empty text leaves a banner that is already showing, and its timer, untouched.
  if (text.empty()) return;
  SceneObject* banner = _text_boast_item->object().Parent();
  _text_boast_item->SetText(text);
  banner->SetActive(true);
  // The old timer must go first. If a second text came 20 seconds after the first, that timer
  // would hide it after 9 seconds instead of 29.
  _boast_timer.Stop();
  _boast_timer = engine().scheduler.CallLater(
      banner, kShownSeconds, [banner] { banner->SetActive(false); }, 0, true);
}
