#pragma once
#include "ui/crafting/production/UIPanel_ItemProduct.h"
#include "ui/npc/UIPanel_NpcMenu.h"

// The menu of somebody with workbenches. They open over the talk, which goes on when they close.
class UIPanel_CraftingNpc : public UIPanel_NpcMenu {
 protected:
  using Owner = UIPanel_ItemProduct::EOwnerType;

  // Turns the hero away, with the text of that key, if it answers false.
  bool RequireLevel(int32_t refusal);

  void OpenBench(EUIPanelType bench);
  void OpenRecipes(EUIPanelType bench, Owner owner);
  // Opens the alchemist's recipes for a practised hero, and says `refusal` to others.
  void OpenPotions(int32_t refusal);
};
