// Doing as the guided play says.
#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "game/combat/CharacterStatus.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/hero/states/PlayerState_Auto.h"
#include "game/items/inventory/Inventory.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "journey/words/Story.h"
#include "records/Player.h"
#include "ui/items/grids/UIEquipmentSlots.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"
#include "ui/tutorial/panels/UIPanel_Tutorial_AttDisc.h"

namespace journey {

static std::optional<engine::Vec2> Fingertip() {
  const Target tip = FindTarget("Fingertip", false);
  return tip.lack.empty() ? std::optional(tip.point) : std::nullopt;
}

static bool HasReached(const std::string& goal) {
  const auto holds = [&](const std::string& label) { return label.find(goal) != label.npos; };
  return engine::Engine::Current().SceneName() == goal || std::ranges::count(OpenPanels(), goal) > 0 ||
         std::ranges::any_of(Labels(), holds);
}

static bool IsHeldByGuide() { return engine::Engine::Current().FindFirst<TutorialButtonGuideWindow>() != nullptr; }

static bool HasToFight() {
  return DungeonManager::Instance() && DungeonManager::Instance()->GetCurrentStateId() == EDungeonState::Game &&
         Player::Instance()->GetCurrentStatePlayer() != EPlayerState::CreatePortal;
}

static void FightAndDrink(Journey& journey) {
  const CharacterStatus& hero = Player::Instance()->pStatus();
  if (hero._hp < hero.pHpMax_Calculated() / 2)
    if (const Target potion = FindTarget("QuickSlot_Source0"); potion.lack.empty()) Press(journey, potion.point);
  // Automatic battle goes its own way: whoever pulls the hero another one at the same time makes him stand still.
  PlayerState_Auto::IsWanted() ? journey.Wait(0.1) : PressOneKey(journey);
}

// The finger shows the way home also in the middle of a field's round.
static void AgreeToLoseRound(Journey& journey) {
  const auto asks = [](const std::string& label) { return label.starts_with("Leave in the middle of a round?"); };
  if (std::ranges::any_of(Labels(), asks)) TapIfThere(journey, "Panel_MessageBox/_btnConfirm");
}

// Patience is for each step, not for the whole way.
static void FollowFinger(Journey& journey, double taps, const std::string& goal) {
  for (; taps > 0; --taps) {
    std::optional<engine::Vec2> tip;
    journey.Until("a finger that leads to " + goal, [&] {
      const auto before = std::exchange(tip, Fingertip());
      if (HasReached(goal) || (tip && before && (*tip - *before).Length() < 1)) return true;
      if (!tip) AgreeToLoseRound(journey);
      HasToFight() && !tip && !IsHeldByGuide() ? FightAndDrink(journey) : journey.Wait(0.1);
      return false;
    });
    if (HasReached(goal)) return;
    if (IsHeldByGuide()) journey.Shoot("step");
    Press(journey, *tip);
    journey.Wait(0.1);
  }
}

// Starts a mission that is no part of the chain, for a hero who has not had it and has bare hands.
static void StartSideMission(Journey& journey, Arguments arguments) {
  using enum ETutorialMission;
  const std::string name = arguments.Word();
  auto& guide = *engine::Ref(journey.engine().FindFirst<UIPanel_SmartTutorial>());
  const auto take_off = [](EItemType type) {
    Inventory::Instance().RequestPacket_Unequip(Inventory::Instance().GetEquipSlot(type));
  };
  const auto start = [&](ETutorialMission mission, engine::Task<> routine) {
    TheHero().SetTutorialStep(mission, 0);
    guide.StopAll();
    guide.StartRoutine(guide.Attempt(std::move(routine)));
  };
  if (name == "Mail") return start(Mail, guide.PlayStateHelper_Tutorial_MailBox());
  if (name == "NewQuest") return start(NewQuest3, guide.PlayStateHelper_Tutorial_NewQuest3());
  if (name == "Town") return guide.StopAll(), void(guide.StartRoutine(guide.NavigationGuide()));
  if (name == "Stage") return guide.EnterStage(kFirstDungeonId, 1);
  if (name == "Present")
    return start(Tutorial_Reward1, guide.PlayStateHelper_Tutorial_TutorialReward(1, Mail, Tutorial_Reward1));
  if (name != "Weapon" && name != "Ring") throw Failure("there is no such mission");
  take_off(name == "Ring" ? EItemType::Ring : EItemType::Weapon);
  if (name == "Weapon") return start(ItemEquip_Weapon, guide.PlayStateHelper_Tutorial_CheckItemEquipment_Weapon());
  start(ItemEquip_Ring,
        guide.PlayStateHelper_Tutorial_CheckItemEquipment(ItemEquip_Ring, EItemType::Ring, EEquipment::Ring));
}

// Starts one of the lessons in fighting that their panel does not give by itself.
static void StartFightLesson(Journey& journey, Arguments arguments) {
  using Teacher = UIPanel_Tutorial_AttDisc;
  static const std::map<std::string, engine::Task<> (Teacher::*)()> kLessons{
      {"QuickSlots", &Teacher::CoHowToUseQuickSlot},
      {"AutoBattle", &Teacher::CoHowToSwitchOnAutoBattle},
      {"Settings", &Teacher::CoNoticeAttackSettings}};
  const auto lesson = kLessons.find(arguments.Word());
  if (lesson == kLessons.end()) throw Failure("there is no such lesson");
  Lesson::Screens().ShowPanel(EUIPanelType::Panel_Tutorial_AttDesc);
  engine::Ref<Teacher> teacher;
  journey.Until("the lesson's panel", [&] { return bool(teacher = journey.engine().FindFirst<Teacher>()); });
  teacher->StartRoutine((*teacher.*lesson->second)());
}

// Asks for the way as a button of a guide mission would: to the stage of that key, or to "pvp".
static void AskTheWay(Journey& journey, Arguments goal) {
  const std::string name = goal.Word();
  const auto* stage = Table_Stage_Stage::GetItem(engine::ParseInt32(name).value_or(0));
  if (!stage && name != "pvp") throw Failure("there is no such stage");
  engine::Ref(journey.engine().FindFirst<UIPanel_SmartTutorial>())->GuideStage(stage, !stage);
}

AT_START {
  AddShortcut("fight-lesson", StartFightLesson);
  AddShortcut("way-to", AskTheWay);
  AddShortcut("mission", StartSideMission);
  AddWord("follow", [](Journey& journey, Arguments goal) { FollowFinger(journey, HUGE_VAL, goal.Rest()); });
  AddWord("follow-for",
          [](Journey& journey, Arguments taps) { FollowFinger(journey, taps.Number(), "Panel_TutorialComplete"); });
}

}  // namespace journey
