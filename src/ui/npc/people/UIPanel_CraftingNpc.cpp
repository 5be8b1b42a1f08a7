// The menus that lead to workbenches.
#include "ui/npc/people/UIPanel_CraftingNpc.h"

#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/people/UIPanel_Smith.h"

using enum EUIPanelType;

// Level 2 hears the refusal and returns to the main menu; level 3 passes. The caller must stop on
// false, because the refusal is already being spoken.
bool UIPanel_CraftingNpc::RequireLevel(int32_t refusal) {
  constexpr int32_t kLeastLevel = 3;
  if (TheHero().stat->level >= kLeastLevel) return true;
  NpcTalk(refusal, ThenMainMenu());
  return false;
}

// Checks nothing itself, so conditions belong in the caller. The touch sound is made here, which
// is why callers don't play it.
void UIPanel_CraftingNpc::OpenBench(EUIPanelType bench) {
  NpcSounds::Touch();
  OpenPanel(bench);
}

void UIPanel_CraftingNpc::OpenRecipes(EUIPanelType bench, Owner owner) {
  NpcSounds::Touch();
  // The recipe panel has to be told whose recipes to show, so it is shown through its own Show
  // rather than OpenPanel. The owner is captured by value because the panel may be ready only
  // after this returns.
  UsePanel<UIPanel_ItemProduct>(bench, [owner](UIPanel_ItemProduct& recipes) { recipes.Show(owner); });
}

// Goes by crafting level, not by the hero's level: 9 gets the remark, 10 opens the bench. Whoever
// calls it, the recipes are the town alchemist's.
void UIPanel_CraftingNpc::OpenPotions(int32_t refusal) {
  constexpr int32_t kLeastProductionLevel = 10;
  if (TheHero().stat->produce_level < kLeastProductionLevel) return OnClick_Remark(refusal);
  OpenRecipes(Panel_PotionProduct, Owner::Town_Alchemist);
}

// ---- Wickhollow ----

REGISTER_COMPONENT(UIPanel_Smith);
OPERATIONS(UIPanel_Smith, OnClick_MakeNew, OnClick_Reinforce, OnClick_GradeUp, OnClick_Remake, OnClick_Disassemble);

void UIPanel_Smith::OnClick_MakeNew() {
  // Asks for the lessons instead of a level; without them the recipes stay closed.
  if (RequireLessons()) OpenRecipes(Panel_ItemProduct, Owner::Town_Smith);
}

void UIPanel_Smith::OnClick_GradeUp() {
  // The same condition as for making new items, but it leads to a plain bench without an owner.
  if (RequireLessons()) OpenBench(Panel_EquipGradeUp);
}

// The level gate for the smith's benches. OpenBench runs only after it passes, so a refusal comes
// without that function's touch sound.
void UIPanel_Smith::OpenAnvil(EUIPanelType bench) {
  if (RequireLevel(810 /* Reach level 3 first, sprout */)) OpenBench(bench);
}

namespace {

// Her kettle benches need level 3, potions need crafting level 10, and the ranking is open to all.
// Making items only gets a remark.
class UIPanel_Alchemist final : public UIPanel_CraftingNpc {
 public:
  void OnClick_MakeItem() { OnClick_Remark(706 /* My kettle needs something */); }
  void OnClick_MakePotion() { OpenPotions(707 /* Reach crafting level 10 first */); }
  void OnClick_EquipAlchemy() { OpenKettle(Panel_EquipAlchemy); }
  void OnClick_EquipCombine() { OpenKettle(Panel_EquipCombine); }
  void OnClick_Unseal() { OpenKettle(Panel_EquipUnseal); }
  void OnClick_MakeRedSoul() { OpenKettle(Panel_MakeRedSoul); }
  void OnClick_Rank() {
    NpcSounds::Touch();
    OpenPanel(Panel_Rank);
  }

 private:
  // The one place that holds the level check for the four kettle benches; a new one should go
  // through it too.
  void OpenKettle(EUIPanelType bench) {
    if (RequireLevel(708 /* Come back at level 3 */)) OpenBench(bench);
  }
};
REGISTER_COMPONENT(UIPanel_Alchemist);
OPERATIONS(UIPanel_Alchemist, OnClick_MakeItem, OnClick_MakePotion, OnClick_EquipAlchemy, OnClick_EquipCombine,
           OnClick_Unseal, OnClick_MakeRedSoul, OnClick_Rank);

// ---- Coalhearth ----

class UIPanel_Dwarf_Makers final : public UIPanel_CraftingNpc {
 public:
  // Unlike in Wickhollow, the dwarves ask for neither level nor lessons here.
  void OnClick_Engrave() { OpenBench(Panel_EquipEngraveRunes); }
  void OnClick_Make() { OpenRecipes(Panel_ItemProduct, Owner::Dwarf_Makers); }
  void OnClick_Fix() { OpenBench(Panel_EquipFix); }
};
REGISTER_COMPONENT(UIPanel_Dwarf_Makers);
OPERATIONS(UIPanel_Dwarf_Makers, OnClick_Engrave, OnClick_Make, OnClick_Fix);

// ---- Greenmantle ----

class UIPanel_Grinery_AlchemistGirl final : public UIPanel_CraftingNpc {
 public:
  void OnClick_MakeItem() { OnClick_Remark(768 /* Nothing is ripe yet */); }
  // Shares its owner with the exchange of UIPanel_Grinery_Medicinalherb but opens a different
  // panel, so the two must be told apart by the panel.
  void OnClick_Exchange() { OpenRecipes(Panel_ProductAlchemy, Owner::Grinery_Alchemy); }
};
REGISTER_COMPONENT(UIPanel_Grinery_AlchemistGirl);
OPERATIONS(UIPanel_Grinery_AlchemistGirl, OnClick_MakeItem, OnClick_Exchange);

class UIPanel_Grinery_Medicinalherb final : public UIPanel_CraftingNpc {
 public:
  void OnClick_MakeItem() { OnClick_Remark(706 /* My kettle needs something */); }
  void OnClick_Exchange() { OpenRecipes(Panel_ProductExchange, Owner::Grinery_Alchemy); }
};
REGISTER_COMPONENT(UIPanel_Grinery_Medicinalherb);
OPERATIONS(UIPanel_Grinery_Medicinalherb, OnClick_MakeItem, OnClick_Exchange);

class UIPanel_Grinery_Rookiesoldier final : public UIPanel_CraftingNpc {
 public:
  void OnClick_MakeItem() { OnClick_Remark(768 /* Nothing is ripe yet */); }
  // Opens the same bench with the same recipes as the alchemist in Wickhollow; only the refusal
  // differs.
  void OnClick_MakePotion() { OpenPotions(769 /* Crafting level 10, please */); }
};
REGISTER_COMPONENT(UIPanel_Grinery_Rookiesoldier);
OPERATIONS(UIPanel_Grinery_Rookiesoldier, OnClick_MakeItem, OnClick_MakePotion);

class UIPanel_Grinery_VillageHead final : public UIPanel_CraftingNpc {
 public:
  void OnClick_MakeItem() { OnClick_Remark(768 /* Nothing is ripe yet */); }
  // The same panel as the exchange of UIPanel_Grinery_Medicinalherb, filled for another owner.
  void OnClick_Exchange() { OpenRecipes(Panel_ProductExchange, Owner::Grinery_VillageHead); }
  // OfferBed makes the touch sound, and once the line is tapped it runs the waiting sleep step, if
  // there is one, and hides the menu.
  void OnClick_Sleep() { OfferBed(TableManager::GetString(254000 /* You look tired */)); }
};
REGISTER_COMPONENT(UIPanel_Grinery_VillageHead);
OPERATIONS(UIPanel_Grinery_VillageHead, OnClick_MakeItem, OnClick_Exchange, OnClick_Sleep);

}  // namespace
