// The lessons that a player may have shown again.
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/UISound.h"
#include "ui/hero/skills/UIPanel_SkillManage.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/steps/StepPanels.h"

using namespace Lesson;
using enum EUIPanelType;

namespace {

// A button for each lesson. Those that would have nothing to point at are left out.
class LessonsAgain final : public Component {
 public:
  void OnEnabled() override {
    constexpr int32_t kQuestOfGrowing = 4390;
    const auto is_in_log = [](const auto& entry) { return entry.second->is_begin && !entry.second->is_taken_reward; };
    _skills->SetActive(SpareSkill() != 0);
    _perks->SetActive(TheHero().stat->level >= UIPanel_SkillManage::kPerkLevel);
    _stats->SetActive(WasPaid(kQuestOfGrowing));
    _quests->SetActive(std::ranges::any_of(TheHero().npcquests, is_in_log));
  }

  void OnClick_Skills() { Begin(Panel_Tutorial_Skill_1); }
  void OnClick_Perks() { Begin(Panel_Tutorial_Perk_1); }
  void OnClick_Letters() { Begin(Panel_Tutorial_PostBox_1); }
  void OnClick_Story() { Begin(Panel_Tutorial_TrackingQuest_1); }
  void OnClick_Stats() { Begin(Panel_Tutorial_Stat_1); }
  void OnClick_Quests() { Begin(Panel_Tutorial_TrackingQuestDetail_1); }

  FIELDS(Component, _skills, _perks, _stats, _quests)

 private:
  void Begin(EUIPanelType lesson) {
    PlayButtonSound();
    object().GetComponentInParent<UIPanel_Base>()->Hide();
    // The last choice counts, also while the finger of another still waits.
    for (UIPanel_TutorialBase* running : Screens().GetShowingPanels<UIPanel_TutorialBase>()) running->Hide();
    Screens().ShowPanel(lesson);
  }

  Ref<SceneObject> _skills, _perks, _stats, _quests;
};

}  // namespace

REGISTER_COMPONENT(LessonsAgain);
OPERATIONS(LessonsAgain, OnClick_Skills, OnClick_Perks, OnClick_Letters, OnClick_Story, OnClick_Stats, OnClick_Quests);
