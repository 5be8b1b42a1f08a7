// The lessons about skills, perks and stats.
#include "core/EditorDebug.h"
#include "core/ScriptExtensions.h"
#include "data/PlayedHero.h"
#include "engine/core/Finisher.h"
#include "engine/storage/Preferences.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/hero/skills/UIPanel_SkillManage.h"
#include "ui/hero/skills/UIPanel_SkillManage_Perk_Detail.h"
#include "ui/hero/skills/UIPanel_SkillManage_Skill_Detail.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/steps/StepPanels.h"

using namespace Lesson;
using engine::Until;
using enum EUIPanelType;

static const SkillManager& Skills() { return *Ref(Player::Instance())->_skillmanager; }

// Returns the key of the first active skill that is learned, within the hero's level and not yet
// on a quick slot. A hero of level 5 may get a skill that requires 5, but not one that requires 6.
// 0 means that there is none, so callers must check for it.
int32_t SpareSkill() {
  for (const auto& slot : Skills().pSlots()) {
    const auto& skill = *slot->_skillInfo->_baseInfo;
    const bool is_usable = skill._level > 0 && skill._require_level <= TheHero().stat->level;
    if (skill._skillType == ESkillType::Active && is_usable && !Skills().GetQuick(slot)) return skill._key;
  }
  return 0;
}

namespace {

// The lock's function keeps its own Ref to the window and tests it on every call, as the lock may
// be released when the window is gone.
Lock LockScrolling(Ref<UIPanel_SkillManage> window) {
  return Lock([window](bool locked) {
    if (window) window->LockScroll(locked);
  });
}

// ---- Skills ----

class UIPanel_Tutorial_Skill_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_Skill_1() : LeadInPanel({Panel_SkillManage, Panel_Tutorial_Skill_2, "tuto_skill_start"}) {}

  void OnCreated() override {
    LeadInPanel::OnCreated();
    ChooseListView();
  }

 private:
  void ChooseListView() { engine().Get<engine::Preferences>().SetInt("_setSkillView", 0); }

  // Takes the place of the base's wait instead of adding to it. The view is set again here because
  // the player may have changed it since the panel was created.
  Task<> AwaitMoment() override {
    ChooseListView();
    co_await AwaitEndOfTalk();
    co_await engine::Seconds(2);
  }
};
REGISTER_COMPONENT(UIPanel_Tutorial_Skill_1);

// Has the player put a skill on a button.
class UIPanel_Tutorial_Skill_2 final : public StepPanel {
 public:
  UIPanel_Tutorial_Skill_2() : StepPanel({ETutorialMission::Skill, "tuto_skill"}) {}
  FIELDS(StepPanel, _gbjTabBtn, _gbjSkillCursor, _gbjSkillCursor_2, _gbjEquip_1, _gbjEquip_2)

 private:
  Task<> CoSteps() override {
    _uiSkillManage = co_await Screens().GetPanel<UIPanel_SkillManage>(Panel_SkillManage);
    _uiDetail = co_await Screens().GetPanel<UIPanel_SkillManage_Skill_Detail>(Panel_SkillManage_Skill_Detail);
    // These last until the coroutine ends, the early return below included, so no path out of the
    // lesson has to release them by hand.
    const Lock locks[] = {LockBackKeyOf(_uiSkillManage), LockScrolling(_uiSkillManage), LockBackKeyOf(_uiDetail)};
    // Chosen once, before the first step: steps 3 and 5 must speak of the same skill. Without a
    // spare skill the lesson ends here and no step is taken.
    _skillKey = SpareSkill();
    if (_skillKey == 0) co_return;

    co_await Take(1, CoStep_1());
    co_await Take(2, CoStep_2());
    co_await Take(3, CoStep_3());
    co_await Take(4, CoStep_4());
    co_await Take(5, CoStep_5());
    co_await Take(6, CoStep_6());
  }

  Task<> CoStep_1() { return Explain(1401 /* Here are all the skills you know. */); }

  Task<> CoStep_2() {
    co_await PointUntil(_gbjTabBtn, [this] { return _uiSkillManage->pIsShowSkills(); });
    // The lock from CoSteps was set before the player came to this tab, so scrolling is locked
    // once more now that the skills show.
    _uiSkillManage->LockScroll(true);
  }

  // The player opens the skill's details. The list has not all of them in view; the grid has.
  Task<> CoStep_3() {
    // A zero position stands for a slot that is not in view.
    if (_uiSkillManage->GetSlotPosition(_skillKey) == engine::Vec3{}) _uiSkillManage->pSkill()->OnBtnGridView();
    // This condition also does work each time it is checked: it moves the second cursor along with
    // the slot, and hides it while the slot is out of view or the window is closed. The step ends
    // when the details open.
    co_await PointUntil(_gbjSkillCursor, [this] {
      const engine::Vec3 place = _uiSkillManage->GetSlotPosition(_skillKey);
      const bool is_in_view = _uiSkillManage->IsShow() && place != engine::Vec3{};
      _gbjSkillCursor_2->SetActive(is_in_view);
      _gbjSkillCursor_2->SetPosition(place);
      if (!is_in_view) _uiSkillManage->LockScroll(false);  // or the player could never get there
      return _uiDetail->IsShow();
    });
    _uiDetail->_isBackButton = false;
  }

  // The player presses Equip there.
  Task<> CoStep_4() {
    // Finished by the handler below. Setting that handler on each check means that a player who
    // closes the details and opens them again can still complete the step.
    Job<> pressed;
    co_await PointUntil(_gbjEquip_1, [&] {
      _uiDetail->_onBtnEquip = engine::Finisher(pressed);  // each show of the window forgets it
      return pressed.Done();
    });
    // Taken off again so that a later press does not reach the handler of a finished step.
    _uiDetail->_onBtnEquip = nullptr;
  }

  // The player chooses its button.
  Task<> CoStep_5() {
    // This is the reverse of the test by which SpareSkill picked the skill, so whichever button
    // the player chooses will do.
    return PointUntil(_gbjEquip_2,
                      [this] { return Skills().GetQuick(Skills().GetSlotWithSkillKey(_skillKey)) != nullptr; });
  }

  Task<> CoStep_6() { return Explain(1402 /* In the quick slots they're at hand. */); }

  Ref<SceneObject> _gbjTabBtn, _gbjSkillCursor, _gbjSkillCursor_2, _gbjEquip_1, _gbjEquip_2;
  Ref<UIPanel_SkillManage> _uiSkillManage;
  Ref<UIPanel_SkillManage_Skill_Detail> _uiDetail;
  int32_t _skillKey = 0;
};
REGISTER_COMPONENT(UIPanel_Tutorial_Skill_2);

// Stops a run behind its first door for a word about the skill buttons.
class UIPanel_Tutorial_UseSkill final : public StepPanel {
 public:
  UIPanel_Tutorial_UseSkill() : StepPanel({}) {}
  // Asks about other tutorial panels before showing itself. If one is up, this lesson gives way
  // and does not wait for its turn.
  void Show() override { Screens().IsShowingTutorialPanel() ? Hide() : StepPanel::Show(); }
  FIELDS(StepPanel, _gbjSkillCursor)

 private:
  Task<> CoSteps() override {
    co_await CoStep_1();
    co_await CoStep_2();
  }

  Task<> CoStep_1() {
    // Room 0 is where the run starts, so any other ID means that the hero went through a door. The
    // hero may not exist yet, hence the test on each check.
    co_await Until([] { return Player::Instance() && Player::Instance()->pRoomID() != 0; });
  }

  Task<> CoStep_2() {
    // Held in this step alone. Were the game stopped during the step before, the hero could not
    // walk to the door that it waits for.
    const Lock pause = StopTheGame(TimeScaler::EPauseOwnerType::Tutorial_UseSkill);
    co_await Explain(1601 /* That button is a skill. */, _gbjSkillCursor);
  }

  Ref<SceneObject> _gbjSkillCursor;
};
REGISTER_COMPONENT(UIPanel_Tutorial_UseSkill);

// ---- Perks ----

class UIPanel_Tutorial_Perk_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_Perk_1() : LeadInPanel({Panel_SkillManage, Panel_Tutorial_Perk_2, "tuto_perk_start"}) {}
};
REGISTER_COMPONENT(UIPanel_Tutorial_Perk_1);

// Has the player open a tree of perks, and explains it.
class UIPanel_Tutorial_Perk_2 final : public StepPanel {
 public:
  UIPanel_Tutorial_Perk_2() : StepPanel({ETutorialMission::Perk, "tuto_perk"}) {}
  FIELDS(StepPanel, _gbjTabBtn, _gbjPerkPoint, _gbjGroupCursor, _gbjSlotCursor)

 private:
  Task<> CoSteps() override {
    _uiSkillManage = co_await Screens().GetPanel<UIPanel_SkillManage>(Panel_SkillManage);
    _uiDetail = co_await Screens().GetPanel<UIPanel_SkillManage_Perk_Detail>(Panel_SkillManage_Perk_Detail);
    // Held through all four steps, as in the skill lesson. Step 1 locks the scrolling once more
    // after the change of tab.
    const Lock locks[] = {LockBackKeyOf(_uiSkillManage), LockScrolling(_uiSkillManage), LockBackKeyOf(_uiDetail)};
    co_await Take(1, CoStep_1());
    co_await Take(2, CoStep_2());
    co_await Take(3, CoStep_3());
    co_await Take(4, CoStep_4());
  }

  Task<> CoStep_1() {
    co_await PointUntil(_gbjTabBtn, [this] { return _uiSkillManage->pIsShowPerkGroups(); });
    _uiSkillManage->LockScroll(true);
  }

  Task<> CoStep_2() {
    co_await Explain(1301 /* Each perk costs a point. */, _gbjPerkPoint);
    co_await Explain(1302 /* Choose a sign. */);
  }

  Task<> CoStep_3() {
    // Ends when the details show, whichever group the player opened.
    return PointUntil(_gbjGroupCursor, [this] { return _uiDetail->IsShow(); });
  }

  // Only explains. No condition here looks at the points, so a hero who spends none can finish the
  // lesson too.
  Task<> CoStep_4() {
    co_await Explain(1303 /* Tap a perk to read about it. */);
    co_await Explain(1304 /* Then spend a point. */, _gbjSlotCursor);
    co_await Explain(1305 /* Fill a perk up, and the next ones open. */);
  }

  Ref<SceneObject> _gbjTabBtn, _gbjPerkPoint, _gbjGroupCursor, _gbjSlotCursor;
  Ref<UIPanel_SkillManage> _uiSkillManage;
  Ref<UIPanel_SkillManage_Perk_Detail> _uiDetail;
};
REGISTER_COMPONENT(UIPanel_Tutorial_Perk_2);

// ---- Stats ----

class UIPanel_Tutorial_Stat_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_Stat_1() : LeadInPanel({Panel_HeroInfo, Panel_Tutorial_Stat_2, "tuto_stat_start"}) {}

  void Show() override {
    constexpr int32_t kQuestOfGrowing = 4390;
    // The lesson is held back until that quest has been paid; until then each Show ends in Hide.
    WasPaid(kQuestOfGrowing) ? LeadInPanel::Show() : Hide();
  }

 private:
  Task<> AwaitMoment() override {
    const Ref<UIPanel_Base> hud = co_await Screens().GetPanel(Panel_HUD);
    // Looks the button up by its object's name, so renaming it in the layout breaks the link. The
    // button is switched on before the base's wait begins; if it is missing, that is logged and
    // the lesson goes on.
    if (SceneObject* button = ScriptExtensions::FindObject(hud->object(), "Button Player Info", true)) {
      button->SetActive(true);
    } else {
      EditorDebug::LogError("CAN NOT FIND Button Player Info!!");
    }
    co_await LeadInPanel::AwaitMoment();
  }
};
REGISTER_COMPONENT(UIPanel_Tutorial_Stat_1);

// Leads through the tabs of the hero's sheet, and out of it.
class UIPanel_Tutorial_Stat_2 final : public StepPanel {
 public:
  UIPanel_Tutorial_Stat_2() : StepPanel({ETutorialMission::PlayerStat, "tuto_stat"}) {}
  FIELDS(StepPanel, _gbjTabBtn, _gbjTabBtn_upgrade, _gbjTabBtn_Close, _gbjStatPoint, _gbjStatCursor)

 private:
  Task<> CoSteps() override {
    _uiHeroInfo = co_await Screens().GetPanel<UIPanel_HeroInformation>(Panel_HeroInfo);
    const Lock back_key = LockBackKeyOf(_uiHeroInfo);
    {
      // Spans steps 1 to 5 by means of the block around them. It puts the sheet into its first
      // tutorial stage, and into the third when the block is left, also if the lesson is broken
      // off in between. Step 6 has to stay outside, since there the player must be able to close
      // the sheet. The back key remains locked even then.
      const Lock ways_out([sheet = _uiHeroInfo](bool locked) {
        if (sheet) locked ? sheet->Tutorial_Stat_Step_1() : sheet->Tutorial_Stat_Step_3();
      });
      co_await Take(1, CoStep_1());
      co_await Take(2, CoStep_2());
      co_await Take(3, CoStep_3());
      co_await Take(4, CoStep_4());
      co_await Take(5, CoStep_5());
    }
    co_await Take(6, CoStep_6());
  }

  Task<> CoStep_1() {
    return PointUntil(_gbjTabBtn, [this] { return _uiHeroInfo->pIsShowDetail(); });
  }

  Task<> CoStep_2() { return Explain(1201 /* You may spend some points. */, _gbjStatPoint); }

  Task<> CoStep_3() {
    co_await Explain(1202 /* Strength hits harder. */, _gbjStatCursor);
    co_await Explain(1203 /* Constitution keeps you on your feet. */, _gbjStatCursor);
  }

  Task<> CoStep_4() {
    // The second stage comes between the two that `ways_out` sets, and before the finger points at
    // the upgrade tab.
    _uiHeroInfo->Tutorial_Stat_Step_2();
    co_await PointUntil(_gbjTabBtn_upgrade, [this] { return _uiHeroInfo->pIsShowUpgrade(); });
  }

  Task<> CoStep_5() { return Explain(1204 /* Here gold makes you stronger for good. */); }

  Task<> CoStep_6() {
    // The sheet counts as closed once its object is inactive, and with that the lesson is over.
    return PointUntil(_gbjTabBtn_Close, [this] { return !_uiHeroInfo->object().IsActive(); });
  }

  Ref<SceneObject> _gbjTabBtn, _gbjTabBtn_upgrade, _gbjTabBtn_Close, _gbjStatPoint, _gbjStatCursor;
  Ref<UIPanel_HeroInformation> _uiHeroInfo;
};
REGISTER_COMPONENT(UIPanel_Tutorial_Stat_2);

}  // namespace
