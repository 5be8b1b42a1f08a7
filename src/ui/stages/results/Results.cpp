/*
 * Shared steps of the panels that end a run. GrowthOfHero turns the hero's stat records into a
 * before and an after, from which TellHudOfNewLevel decides whether to notify the HUD and the
 * panels draw their experience bars. Retry puts the spinner up, and its callback takes it down
 * again before it runs `stayed`.
 */
#include "ui/stages/results/Results.h"

#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/stages/entry/StageEntry.h"

namespace Results {

float Standing::Share() const {
  return exp_max > 0 ? std::clamp(static_cast<float>(exp) / static_cast<float>(exp_max), 0.0f, 1.0f) : 0;
}

void Standing::Show(Text& level_label, Image& bar) const {
  level_label.SetText(engine::Format("{0:N0}", level));
  bar.fill = Share();
}

// With no backup of the stats, both halves come from the present ones, so no growth is seen.
Growth GrowthOfHero() {
  const DBGame_tb_player& hero = TheHero();
  const auto of = [](const DBGame_tb_player_stat& stat) { return Standing{stat.level, stat.exp, stat.exp_max}; };
  return {of(hero.backupdata_stat ? *hero.backupdata_stat : *hero.stat), of(*hero.stat)};
}

void TellHudOfNewLevel() {
  using ObserverSystem::Msg::OnHUDNotice;
  if (const Growth growth = GrowthOfHero(); growth.before.level >= growth.after.level) return;
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Information));
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Skill));
}

engine::Tween CountUp(Text& label, int64_t amount) {
  const auto write = [&label, amount](float part) {
    // Half of 1,001 shows as 500. The last step writes the amount itself, so that no rounding of
    // the product can remain on the label.
    label.SetText(
        engine::Format("{0:N0}", part < 1 ? static_cast<int64_t>(static_cast<double>(amount) * part) : amount));
  };
  return engine::TweenValue(&label, 0.0f, 1.0f, 1, write).RealTime();
}

Task<> CoFadeAway(Ref<UIManager> ui) {
  PlayButtonSound();
  ui->FadeOut(0.5f);
  co_await engine::RealSeconds(0.5f);
}

void Retry(const StageRules::Stage& stage, std::function<void()> stayed) {
  PlayButtonSound();
  UIManager::Instance()->ShowWaitGlobal(true);
  StageEntry::Enter(stage, GameOption::Instance().last_dungeon_boost, [stayed = std::move(stayed)] {
    UIManager::Instance()->ShowWaitGlobal(false);
    stayed();
  });
}

}  // namespace Results
