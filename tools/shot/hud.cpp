// The HUD in each kind of scene.
#include "tools/shot/Sample.h"
#include "ui/hud/UIPanel_HUD.h"

namespace {

Sample hud_village("Panel_HUD:village", "do village");
Sample hud_town("Panel_HUD:town", "do village\ntap Btn_Town");
Sample hud_picker("Panel_HUD:picker", "do village\ntap Button_Picker");
Sample hud_dungeon("Panel_HUD:dungeon", "do village\nenter 6001\nrun Game\nwait 8");
Sample hud_boss("Panel_HUD:boss", "do village\nenter 501\nrun Game\nwait 14");
Sample hud_duel("Panel_HUD:duel", "do village", [](UIManager&) { UIPanel_HUD::_Instance()->ShowFriendlyPVPInfo(); });
Sample hud_top("Panel_HUDTop", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_HUDTop); });
Sample hud_street("Panel_HUDUserPositionsMinimap", "do village",
                  [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_HUDUserPositionsMinimap); });
Sample hud_potions("Panel_AskEnableAutoPotion", "do village",
                   [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_AskEnableAutoPotion); });

}  // namespace
