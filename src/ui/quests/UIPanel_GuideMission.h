#pragma once
#include "data/lookups/Missions.h"
#include "tables/Production.h"
#include "ui/framework/UIPanel_Base.h"

class UIGuideMissionButton;

// The chain of guide missions: a bar with a chest for each section, and the missions of one section.
class UIPanel_GuideMission final : public UIPanel_Base {
 public:
  // Opens the screen, or begins the guidance, that leads to where a mission can be done.
  static void GoToPlaceOf(const GuideMission& mission);
  // Tells whether the bags hold all materials of a recipe.
  static bool CheckAvailableProduct(const Table_Item_Production::Values& recipe);

  void Show() override;
  Task<bool> HideByBackButton() override;
  void OnBtnClose(bool with_sound = true);
  void OnBtnSection(int32_t section);
  // `reorder` also redraws the missions, the current one first.
  void Refresh(bool reorder);

  void OnCreated() override;
  FIELDS(UIPanel_Base, _text_progress, _slider_progress, _chest, _tab, _list)

 private:
  void AddSection(int32_t section);
  void SelectCurrentSection();
  void SelectSectionRefresh();

  Ref<Text> _text_progress;
  Ref<Image> _slider_progress;
  Ref<SceneObject> _chest, _tab;  // templates
  Ref<ListView> _list;
  std::vector<Ref<UIGuideMissionButton>> _chests;
  std::vector<Ref<Toggle>> _tabs;
  std::vector<const GuideMission*> _missions;  // of the selected section, as they are listed
  int32_t selectedSection = 1, maxSection = 0, maxMission = 0;
};
