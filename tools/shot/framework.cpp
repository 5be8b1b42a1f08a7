#include "tools/shot/Sample.h"

using enum EMessageBoxType;

static Sample question("Panel_MessageBox", [](UIManager& ui) {
  ui.ShowMessageBox("Sell the rusty sword for <color=#FFC857>120 gold</color>?", ConfirmCancel);
});
static Sample told("Panel_MessageBox:ok", [](UIManager& ui) { ui.ShowMessageBox("Done!"); });
static Sample long_question("Panel_MessageBox:long", [](UIManager& ui) {
  ui.ShowMessageBoxWithCheckbox(
      "The old well goes deeper than anybody has ever been. Whoever climbs down leaves the village's light behind, "
      "and does not come back before the bell has rung three times.\n\nYour potions: 3\nYour pet: asleep\n\n"
      "Do you want to go down there all the same?",
      "Don't ask again today", ConfirmCancel, {}, "Into the well", "Stay in the village");
});
static Sample item_list("Panel_ItemListBox", [](UIManager& ui) { ui.OpenMessageBox(EUIPanelType::Panel_ItemListBox); });
static Sample wait("Panel_Wait", [](UIManager& ui) { ui.ShowWait(true); });
static Sample notice("UIOneLineNotice", [](UIManager& ui) { ui.ShowSimpleErrorMsg("Your bag is full."); });
