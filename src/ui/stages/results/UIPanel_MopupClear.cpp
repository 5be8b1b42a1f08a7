/*
 * Shows what a mop-up gave and lets the experience bar climb level by level. Init has to come
 * before Show, which reads the gains and the stage that Init stores. Show starts two routines side
 * by side, one counting the experience labels and one moving the bar, and Hide stops them.
 */
#include "ui/stages/results/UIPanel_MopupClear.h"

#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/party/NetPlayerClient.h"
#include "tables/Character.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/stages/results/Results.h"

REGISTER_COMPONENT(UIPanel_MopupClear);
OPERATIONS(UIPanel_MopupClear, OnBtnConfirm, OnBtnRetry);

void UIPanel_MopupClear::Init(MopupGains gains, const StageRules::Stage& stage) {
  // The gains are moved into the panel, but the stage is kept by address and must outlive the
  // panel's use of it, a retry included.
  _gains = std::move(gains);
  stageInfo = &stage;
}

void UIPanel_MopupClear::Show() {
  UIPanel_Base::Show();
  UseMenuStep(true);
  UIManager::Instance()->FadeIn(0);
  GameSoundManager::Instance().StopAllMusic(0.5f);
  _top_name->SetText(TableManager::GetString(stageInfo->_stage_name));
  // Showing the panel again would otherwise leave the old routines writing to the same labels as
  // the new ones.
  StopRoutines();
  StartRoutine(CoUpdateExp());
  StartRoutine(CoUpdatePlayerStat());
  Results::TellHudOfNewLevel();
  _gold_amount->SetText(engine::Format("{0:N0}", _gains.amount_gold));

  _booty_wrapper->Clear();
  for (const SlotPointer& slot : _gains.slots) {
    FadeTo(*_booty_wrapper->Add(slot).GetComponent<CanvasGroup>(), 1, 0.7f).From(0).RealTime();
    Inventory::Instance().AlertCollection(slot->ItemKey(), slot->_item_count, slot->_itemInfo->Type());
  }
  const NetPlayerClient& room = NetPlayerClient::Instance();
  // A party with a single member doesn't count as company, so the retry button stays.
  const bool has_company =
      room.pJoinedRoom() && room.pChannelType() == EChannelType::Party && room.pMembers().size() > 1;
  _btnRetry->object().SetActive(stageInfo->_dungeon_id >= kFirstFieldId && !has_company);
  _btnRetry->interactable = true;
  _uiPortrait->Refresh(Player::Instance(), true, true);
}

void UIPanel_MopupClear::Hide() {
  UIPanel_Base::Hide();
  // Show stopped all music, so it is started again when the map is what the player returns to.
  if (UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MyDungeonList)) {
    GameSoundManager::Instance().Init();
    GameSoundManager::Instance().PlayMusic(sound::BGM_Worldmap);
  }
  StopRoutines();
  UseMenuStep(false);
}

Task<> UIPanel_MopupClear::CoUpdateExp() {
  const std::array rows{_exp_monster_amount, _exp_total_amount};
  for (const auto& row : rows) row->SetText("0");
  co_await engine::RealSeconds(1);
  if (_gains.amount_exp < 1) co_return;
  // Each count is awaited before the next begins, so the total starts a second after the first
  // row.
  for (const auto& row : rows)
    co_await Results::CountUp(*row, _gains.amount_exp).With(Ease::Linear).OnStep([this] { SoundCounting(); });
}

void UIPanel_MopupClear::SoundCounting() {
  constexpr double kSecondsBetweenTicks = 0.08;
  // Steps may come faster than the sound should. At 60 frames a second, about every fifth one is
  // heard.
  if (engine().clock.real_time < _next_tick) return;
  _next_tick = engine().clock.real_time + kSecondsBetweenTicks;
  PlayUISound(Results::kUI_StageResult_ExpCounting);
}

// Fills the bar in about four seconds, and stops at each new level.
Task<> UIPanel_MopupClear::CoUpdatePlayerStat() {
  const Results::Growth growth = Results::GrowthOfHero();
  Results::Standing now = growth.before;
  const auto is_behind = [&] { return std::tie(now.level, now.exp) < std::tie(growth.after.level, growth.after.exp); };
  // The sum is kept as a double because a frame's part can be less than one point: a gain of 100
  // at 0.016 seconds a frame adds 0.4, which an integer would lose each time.
  for (double exp = static_cast<double>(now.exp); _gains.amount_exp > 0 && is_behind();) {
    now.Show(*_character_level, *_character_exp);
    co_await engine::NextFrame();
    // A quarter of the gain each second. From 900 of 1,000 with a gain of 400, the next level
    // comes after one second, and its 300 points take three more.
    exp += static_cast<double>(_gains.amount_exp) / 4 * engine().clock.real_frame_time;
    now.exp = static_cast<int64_t>(exp);
    // At the final level the bar isn't allowed to roll over, and is_behind ends the loop.
    if (now.exp < now.exp_max || now.level >= growth.after.level) continue;
    const auto* next = Table_Character_LevelExp::GetItem(now.level + 1);
    // A level without a table row gets a maximum of 0, which Share shows as an empty bar.
    now = {now.level + 1, 0, next ? next->_need_exp : 0};
    exp = 0;
    // The bar stands still until the level-up panel has been closed, or goes straight on if there
    // is none.
    co_await CoLevelUp(now.level);
  }
  // Overshoot and dropped fractions end here, as the exact standing is written last. It is also
  // the only thing shown when nothing was gained.
  growth.after.Show(*_character_level, *_character_exp);
}

Task<> UIPanel_MopupClear::CoLevelUp(int32_t level) {
  PlayUISound(sound::UI_StageResult_LevelUp);
  Analytics::LogEvent("level_up", {{"level", level}});
  const Ref<UIPanel_Base> cheer = co_await UIManager::Instance()->GetPanel(EUIPanelType::Panel_PlayerLevelUp);
  if (!cheer) co_return;
  cheer->Show();
  co_await cheer->Closed();
}

void UIPanel_MopupClear::OnBtnConfirm() {
  PlayButtonSound();
  Hide();
}

Task<bool> UIPanel_MopupClear::HideByBackButton() {
  OnBtnConfirm();
  co_return true;
}

void UIPanel_MopupClear::OnBtnRetry() {
  // Stays off while the entry is under way, and comes back only if the hero has to stay.
  _btnRetry->interactable = false;
  Results::Retry(*stageInfo, Bind(this, [this] { _btnRetry->interactable = true; }));
}
