#pragma once
#include "core/Handler.h"
#include "data/lookups/Production.h"
#include "ui/crafting/production/UIItemProduct_Detail.h"
#include "ui/framework/UIPanel_Base.h"

// The recipes that an NPC offers, by kind and by crafting level. Four panels have this class.
class UIPanel_ItemProduct final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  enum class EOwnerType : int32_t {
    Town_Smith,
    Town_Tailor,
    Town_Alchemist,
    Dwarf_Makers,
    Grinery_VillageHead,
    Grinery_Alchemy
  };
  enum class ETabType : int32_t {
    None,
    Material,
    Tool,
    Weapon,
    Helm,
    Armor,
    Gloves,
    Shoes,
    Necklace,
    Earring,
    Ring,
    Potion,
    Rune,
    ExchangeMaterial,
    Booty
  };

  void Show(EOwnerType ownerType);
  // Shows it for whom it was shown last.
  void Show() override { Show(_ownerType); }
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void Refresh();
  void OnTabBtn(ETabType tab);
  void ToggleViewAvailable();
  void OnBtnClose(bool isSound = true);

  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }
  FIELDS(UIPanel_Base, _tabBtns, _force_view_available, _level, _levelProgressText, _levelProgress, itemScrollView,
         _section, _detail, _run)

 private:
  void ShowTabs();
  void OpenTab(ETabType tab);
  void RefreshLevel();
  void ClearSections();
  void AddSection(int32_t level);
  // Fills the list while the panel fades in, a section a frame, so that opening it does not hold the game up.
  Task<> CoAddSections();
  bool IsListed(const Recipe& recipe) const;
  void OnBtnProductItem(const Recipe& recipe);

  std::vector<Ref<Toggle>> _tabBtns;  // one for each tab but None, in their order
  Ref<Toggle> _force_view_available;
  Ref<Text> _level, _levelProgressText;
  Ref<Image> _levelProgress;
  Ref<ScrollView> itemScrollView;
  Ref<SceneObject> _section;  // a template
  Ref<UIItemProduct_Detail> _detail;
  Ref<ProductionRun> _run;
  EOwnerType _ownerType = EOwnerType::Town_Smith;
  ETabType _tabType = ETabType::None;
};
