/*
 * Links the buttons of a smith's menu to their workbenches; three of them differ only in the panel
 * that they hand to OpenAnvil as the bench.
 */
#pragma once
#include "ui/npc/people/UIPanel_CraftingNpc.h"

// The smith's menu.
class UIPanel_Smith final : public UIPanel_CraftingNpc {
 public:
  Ref<SceneObject> _go_btn_reinforce;  // lessons point at it

  void OnClick_MakeNew();
  void OnClick_Reinforce() { OpenAnvil(EUIPanelType::Panel_EquipUpgrade); }
  void OnClick_GradeUp();
  void OnClick_Remake() { OpenAnvil(EUIPanelType::Panel_Reform); }
  void OnClick_Disassemble() { OpenAnvil(EUIPanelType::Panel_Disassemble); }

  FIELDS(UIPanel_NpcMenu, _go_btn_reinforce)

 private:
  void OpenAnvil(EUIPanelType bench);
};
