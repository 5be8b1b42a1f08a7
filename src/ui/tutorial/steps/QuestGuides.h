#pragma once
#include "ui/tutorial/steps/GuideMark.h"
#include "ui/tutorial/steps/StepPanels.h"

enum class EMapObjectType : int32_t;

// The guides of the first quests. They remember nothing, and take no step by themselves: whoever shows one calls its steps.

// ---- Through the village ----

// Follows a house or a person along the screen, and points at the button that walks there.
class VillageGuide : public LessonPanel {
 public:
  virtual void ShowGoLeft(bool show) { _gbjGoLeft->SetActive(show); }
  virtual void ShowGoRight(bool show) { _gbjGoRight->SetActive(show); }
  void ShowGoToActionBtn() { _gbjGoActionBtn->SetActive(true); }
  void HideGoToActionBtn() { _gbjGoActionBtn->SetActive(false); }
  // Lays all hints over their buttons now. Those that show stay there by themselves.
  void UpdateButtonPosition();

  FIELDS(UIPanel_Base, _pointer, _gbjGoLeft, _gbjGoRight, _gbjGoActionBtn)

 protected:
  // Does nothing while it points, or unless the hero's room has exactly one such thing.
  void StartPointer(EMapObjectType target);
  void StopPointer();
  // Points at it wherever it stands now, in place of what it has pointed at.
  void TurnPointerTo(EMapObjectType target, float margin = GuidePointer::kMargin);
  void HidePointer();

  Ref<GuidePointer> _pointer;
  Ref<SceneObject> _gbjGoActionBtn;

 private:
  Task<> CoPoint(Vec2 place, float margin);

  Ref<SceneObject> _gbjGoLeft, _gbjGoRight;
};

// Leads out of the inn.
class InnDoorGuide : public VillageGuide {
 public:
  void ShowGoToInnDoorOut();
  void HideGoToInnDoorOut() { StopPointer(); }
};

class UIPanel_Tutorial_1010_1 final : public VillageGuide {
 public:
  void ShowGoToInnDoor();
  void HideGoToInnDoor() { StopPointer(); }
};

class UIPanel_Tutorial_1010_2 final : public VillageGuide {
 public:
  void ShowGoToInnHost();
  void HideGotoInnHost() { HidePointer(); }
  void ShowActionBtn() { ShowGoToActionBtn(); }
  void HideActionBtn() { HideGoToActionBtn(); }
};

class UIPanel_Tutorial_3010_1 final : public InnDoorGuide {
 public:
  void ShowGoToMerchant();
};

class UIPanel_Tutorial_4020_1 final : public InnDoorGuide {};

// Leads to the wanderer; but to the map of stages while the stage that he has asked for is not cleared.
class UIPanel_Tutorial_4020_2 final : public VillageGuide {
 public:
  void ShowGoToVagabond();
  void HideGoToVagabond() { StopPointer(); }
  void ShowGoLeft(bool show) override { VillageGuide::ShowGoLeft(MayWalk() && show); }
  void ShowGoRight(bool show) override { VillageGuide::ShowGoRight(MayWalk() && show); }

  void OnFixedStep() override;
  FIELDS(VillageGuide, _gbjGoHomeBtn)

 private:
  bool MayWalk() const { return !_gbjGoHomeBtn->IsActive(); }

  Ref<SceneObject> _gbjGoHomeBtn;
};

class UIPanel_Tutorial_3080_1 final : public VillageGuide {
 public:
  void ShowGoToVagabond();
  void ShowGoToSmith();
};

class UIPanel_Tutorial_5003_1 final : public InnDoorGuide {};

class UIPanel_Tutorial_5003_2 final : public VillageGuide {
 public:
  void ShowGoToWitchcraft();
};

// ---- Through menus ----

// Marks one control at a time.
class MenuGuide : public LessonPanel {
 protected:
  // Shows the child of that name alone.
  void Mark(std::string_view part);
  bool IsMarked(std::string_view part) const { return Part(part).IsActive(); }
  SceneObject& Part(std::string_view name) const { return *Ref(object().FindDeep(name)); }
};

// Leads through the talk that ends a quest.
class QuestMenuGuide : public MenuGuide {
 public:
  void ShowGoToQuestMenu() { Mark("_gbjGoToQuestMenu"); }
  void ShowGoToQuestComplete() { Mark("_gbjGoToQuestComplete"); }
  void ShowGoToQuestReward() { Mark("_gbjGoToQuestReward"); }
};

class UIPanel_Tutorial_1010_3 final : public QuestMenuGuide {};
class UIPanel_Tutorial_4020_3 final : public QuestMenuGuide {};
class UIPanel_Tutorial_5003_3 final : public QuestMenuGuide {};

class UIPanel_Tutorial_3010_2 final : public QuestMenuGuide {
 public:
  void ShowGoToShop() { Mark("_gbjGoToShop"); }
};

class UIPanel_Tutorial_3080_2 final : public QuestMenuGuide {
 public:
  void ShowGoToQuestMenu_2() { ShowGoToQuestMenu(); }
  void ShowGoToReinforce() { Mark("_gbjGoToReinforce"); }
};

class UIPanel_Tutorial_3010_3 final : public MenuGuide {
 public:
  // `position` is that of the ware's cell on the screen.
  void ShowGoToInvenSelectKey(engine::Vec3 position);
  void ShowGoToInvenBuy() { Mark("_gbjGoToBuy"); }
  void ShowGoToInvenTradeOk() { Mark("_gbjGoToTradeOk"); }
};

class UIPanel_Tutorial_4020_4 final : public MenuGuide {
 public:
  void ShowGoToDungeon() { Mark("_gbjGoToDungeon"); }
};

class UIPanel_Tutorial_5003_4 final : public MenuGuide {
 public:
  void ShowGoToLearn_1() { Mark("_gbjLearn_1"); }
  void ShowGoToLearn_2() { Mark("_gbjLearn_2"); }
};
