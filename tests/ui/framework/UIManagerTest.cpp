/*
 * Checks how UIManager loads, orders, covers and hides panels. The fixture describes bare panels
 * in one-line layouts, whose attributes such as kind, backdrop, top_bar and closes_by_back give
 * them their behaviour; types without a layout here come from the game's own templates. Order
 * reads the panels of a canvas from back to front, and TestTemplates can hold a load back or count
 * it.
 */
#include "engine/ui/Control.h"
#include "tests/ui/framework/PanelTest.h"
#include "ui/framework/Screens.h"

namespace {

// Counts what it is told.
class TestPanel : public UIPanel_Base {};
REGISTER_COMPONENT(TestPanel);

struct UIManagerTest : PanelTest {
  UIManagerTest() {
    for (const EUIPanelType type : {Panel_Black, Panel_LetterBox, Panel_Loading, Panel_PartyJoin})
      templates.xml[type] = "<TestPanel/>";
    for (const EUIPanelType type : {Panel_HUD, Panel_Dim})
      templates.xml[type] = "<TestPanel backdrop='true' fades='false'/>";
    for (const EUIPanelType type : {Panel_Inventory_WithEquipment, Panel_Market})
      templates.xml[type] = "<TestPanel kind='Screen'><Image name='Button' with='Button'/></TestPanel>";
    templates.xml[Panel_Option] = "<TestPanel closes_by_back='true'/>";
    templates.xml[Panel_MessageBox] = "<TestPanel kind='Box'/>";
    // Has no panel component, so this type can be loaded but never found as a panel.
    templates.xml[Panel_Review] = "<Node/>";
  }
  // Reads the result at once, so the load must not be held back when this is called.
  UIPanel_Base& Get(EUIPanelType type) { return *ui.GetPanel(type).Result()->get(); }
  std::vector<EUIPanelType> Order(const SceneObject& canvas) const {
    std::vector<EUIPanelType> order;
    for (const auto& child : canvas.Children())
      if (const auto* panel = child->GetComponent<UIPanel_Base>()) order.push_back(panel->PanelType());
    return order;
  }
};

TEST_F(UIManagerTest, APanelIsLoadedOnceAndShownInTheSameFrame) {
  // Keeps the first load open while the second request arrives, so both have to share one panel.
  templates.holds = true;
  ui.ShowPanel(Panel_Market);
  ui.ShowPanel(Panel_Market);
  EXPECT_FALSE(ui.GetShowingPanel(Panel_Market));
  templates.Release();
  Wait(0.01);
  ASSERT_EQ(Order(ui.object()), (std::vector{Panel_Market})) << "two requests, one copy";
  EXPECT_FALSE(ui.IsShowingPanel(Panel_Market)) << "it fades in";
  Wait(0.2);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Market));

  ui.HidePanel(Panel_Market);
  Wait(0.2);
  EXPECT_FALSE(Get(Panel_Market).object().IsActive());
  const int loads = templates.loads;
  // Without a fade the panel counts as showing within the same call.
  Get(Panel_Market).pTweenFade(false);
  ui.ShowPanel(Panel_Market);
  EXPECT_TRUE(ui.IsShowingPanel(Panel_Market));
  EXPECT_EQ(templates.loads, loads) << "nothing is read again";
}

TEST_F(UIManagerTest, PanelsCoverEachOtherInTheOrderOfTheirTypes) {
  // Requested out of order, they are still sorted by type, and Panel_Black and Panel_HUD go to the
  // canvas of the HUD.
  for (const EUIPanelType type : {Panel_Option, Panel_Dim, Panel_HUD, Panel_Market, Panel_Black}) ui.GetPanel(type);
  EXPECT_EQ(Order(ui.object()), (std::vector{Panel_Dim, Panel_Market, Panel_Option}));
  EXPECT_EQ(Order(*UIManager::HUD()), (std::vector{Panel_Black, Panel_HUD}));
  ui.SetAsLastSibling(Get(Panel_Dim).object());
  // The true sends the panel back to the place of its type after it was moved to the front by
  // hand.
  ui.GetPanel(Panel_Dim, true);
  EXPECT_EQ(Order(ui.object()), (std::vector{Panel_Dim, Panel_Market, Panel_Option}));
}

TEST_F(UIManagerTest, BoxesCoverWhatComesLaterInTheList) {
  for (const EUIPanelType type : {Panel_MessageBox, Panel_LetterBox, Panel_Market}) ui.GetPanel(type);
  EXPECT_EQ(Order(ui.object()), (std::vector{Panel_Market, Panel_LetterBox, Panel_MessageBox}));
  ui.ShowPanel(Panel_MessageBox);
  ui.ShowPanel(Panel_LetterBox);
  // Opening puts the market in front of the letter box, but the message box, being of kind Box,
  // stays in front of both.
  OpenPanel(Panel_Market);
  EXPECT_EQ(Order(ui.object()), (std::vector{Panel_LetterBox, Panel_Market, Panel_MessageBox}))
      << "what opens is in front";
}

TEST_F(UIManagerTest, TheFrontmostScreenHasTheDarkAndTheBarThatItAsksFor) {
  templates.xml[Panel_HeroInfo] = "<TestPanel top_bar='Purse'/>";
  templates.xml[Panel_PlayerSkin] = "<TestPanel top_bar='Purse' dim='true'/>";
  templates.xml[Panel_Guild] = "<TestPanel top_bar='None'/>";
  templates.xml[Panel_MyDungeonList] = "<TestPanel top_bar='Tickets'/>";
  const auto around = [this] {
    // The dark and the bar follow the panels a little later, so some time has to pass before
    // looking.
    Wait(0.02);
    std::string seen = ui.IsShowingPanel(Panel_Dim) ? "dark" : "";
    const UIPanel_Base* bar = ui.GetShowingPanel(Panel_HUDTop);
    if (!bar || !bar->IsShow()) return seen;
    return seen + (bar->object().FindDeep("goldObject")->IsActive() ? " purse" : " tickets");
  };
  // The comma opens the panel first and then returns what around sees.
  const auto after_opening = [&](EUIPanelType type) { return OpenPanel(type), around(); };
  const auto after_hiding = [&](EUIPanelType type) { return ui.HidePanel(type), around(); };
  EXPECT_EQ(after_opening(Panel_HeroInfo), " purse");
  EXPECT_EQ(after_opening(Panel_PlayerSkin), "dark purse");
  // The dark lies directly behind the panel that asked for it, and so covers the sheet that was
  // opened before.
  EXPECT_EQ(Order(ui.object()), (std::vector{Panel_HeroInfo, Panel_Dim, Panel_PlayerSkin, Panel_HUDTop}));
  EXPECT_EQ(after_hiding(Panel_PlayerSkin), " purse") << "the sheet has its own again";
  EXPECT_EQ(after_opening(Panel_Guild), "");
  // Panel_PartyJoin names no top_bar, so the None of the guild behind it still holds.
  EXPECT_EQ(after_opening(Panel_PartyJoin), "") << "a popup does not mind";
  EXPECT_EQ(after_hiding(Panel_Guild), " purse");
  EXPECT_EQ(after_opening(Panel_MyDungeonList), " tickets");
  ui.HideAllPanel(false, false);
  EXPECT_EQ(around(), "");
}

TEST_F(UIManagerTest, FullScreenPanelsSwitchTheHudOff) {
  ui.ShowPanel(Panel_Inventory_WithEquipment);
  // The HUD stays on until the screen has faded in, as it can be seen through it until then.
  EXPECT_TRUE(UIManager::HUD()->IsActive());
  Wait(0.2);
  EXPECT_FALSE(UIManager::HUD()->IsActive());
  ui.ShowPanel(Panel_Market);
  Wait(0.2);
  ui.HidePanel(Panel_Market);
  EXPECT_FALSE(UIManager::HUD()->IsActive()) << "the inventory is still open";
  ui.HidePanel(Panel_Inventory_WithEquipment);
  // No waiting here: the HUD is back as soon as the last full screen begins to hide, so it is
  // there behind the fade.
  EXPECT_TRUE(UIManager::HUD()->IsActive());
}

TEST_F(UIManagerTest, ShowAndHideTellTheirCallbacksAndGuardTheButtons) {
  UIPanel_Base& panel = Get(Panel_Market);
  std::string told;
  panel.eventShow = [&] { told += "show "; };
  panel.eventHide_Start = [&] { told += "start "; };
  panel.eventHide_End = [&] { told += "end "; };
  engine.clock.time_scale = 0;  // fades go on while the game is paused
  panel.Show();
  Wait(0.05);
  panel.Hide();
  const Button& button = *panel.object().GetComponentInChildren<Button>(true);
  // A panel on its way out must not take another tap; the next Show makes its buttons work again.
  EXPECT_FALSE(button.interactable);
  EXPECT_EQ(told, "show start ");
  // eventHide_Start is told within Hide, eventHide_End only once the fade is over.
  Wait(0.2);
  EXPECT_EQ(told, "show start end ");
  panel.Hide();
  Wait(0.2);
  EXPECT_EQ(told, "show start end ") << "it was hidden already";
  panel.Show();
  EXPECT_TRUE(button.interactable);
}

TEST_F(UIManagerTest, WhatFollowsAShowingIsSaidOnce) {
  UIPanel_Base& panel = Get(Panel_Market);
  int told = 0;
  const auto show = [&](bool listens) {
    panel.Show();
    // Asked for after Show, and valid for this one showing only.
    if (listens) panel.AfterClose([&] { ++told; });
  };
  show(true);
  panel.Hide();
  EXPECT_EQ(told, 0) << "it still fades";
  Wait(0.2);
  show(false);
  panel.Hide();
  Wait(0.2);
  EXPECT_EQ(told, 1) << "the next showing is nobody else's business";
  show(true);
  panel.Hide();
  // Showing the panel again in the middle of its fade ends the earlier showing: its callback is
  // told now, which makes 2, while the new one waits.
  show(true);
  EXPECT_EQ(told, 2) << "it comes back before it was out of sight";
  // Drops the waiting callback without calling it, so the later hide adds nothing.
  ui.HideAllPanel(false, false);
  show(false);
  panel.Hide();
  Wait(0.2);
  EXPECT_EQ(told, 2) << "put away with its scene";
}

TEST_F(UIManagerTest, WhatIsOnScreen) {
  ui.ShowPanel(Panel_HUD);
  ui.ShowPanel(Panel_Dim);
  EXPECT_EQ(ui.GetShowingTopPanel(), nullptr) << "only backdrops";
  ui.ShowPanel(Panel_Option);
  ui.ShowPanel(Panel_Inventory_WithEquipment);
  // The inventory was opened last but lies behind Panel_Option, and the search goes from the back,
  // passing over backdrops.
  EXPECT_EQ(ui.GetShowingTopPanel(), &Get(Panel_Inventory_WithEquipment)) << "the hindmost";
  Wait(0.2);
  EXPECT_EQ(ui.GetShowingPanels<TestPanel>().size(), 2u) << "the HUD is off, and nobody asks for the dark";
  ui.HideAllPanel(false, false);
  // Putting everything away also brings back the HUD that the inventory had switched off.
  EXPECT_TRUE(Get(Panel_HUD).object().IsActive());
  EXPECT_FALSE(Get(Panel_Option).object().IsActive());
}

TEST_F(UIManagerTest, DestroyAllLeavesTheLoadingScreen) {
  // Held as Refs, so that it can be asked after DestroyAll whether they are still there.
  const Ref<UIPanel_Base> loading = &Get(Panel_Loading), market = &Get(Panel_Market);
  ui.DestroyAll();
  EXPECT_TRUE(loading);
  EXPECT_TRUE(market->object().IsDestroyed());
  EXPECT_FALSE(ui.GetShowingPanel(Panel_Loading)) << "nobody counts it any more";
  EXPECT_EQ(UIManager::HUD(), nullptr);
}

TEST_F(UIManagerTest, MissingPanelsAreReported) {
  LogCapture log;
  ui.ShowPanel(Panel_Review);
  EXPECT_TRUE(log.Contains("Cannot find panel Panel_Review"));
  EXPECT_TRUE(log.Contains("ShowPanel Error, Can not find panel = Panel_Review"));
  // Hiding a panel that could not be made must simply pass.
  ui.HidePanel(Panel_Review);
}

}  // namespace
