// Choosing and making a hero; the resource bar.
#include "data/GlobalData.h"
#include "data/records/NewRecords.h"
#include "records/Database.h"
#include "records/Player.h"
#include "tools/shot/Sample.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/hero/making/UIPanel_PlayerBuildDetail.h"

static Sample select_hero("Panel_PlayerSelect", "set server_heroes=seasoned\ndo gate\npanel Panel_PlayerSelect");
static Sample select_rich("Panel_PlayerSelect:crowded", "set server_heroes=seasoned\ndo gate\npanel Panel_PlayerSelect",
                          [](UIManager& ui) {
                            // Every hero in the database gets a name of 16 characters, a two-digit
                            // level and 9,876,543,210 gold, a sum too large for a 32-bit field.
                            for (const auto& [id, hero] : GlobalData::Instance()._database->players) {
                              hero->name = "Wilhelmina Woodm";
                              hero->gold = 9'876'543'210;
                              hero->stat->level = 99;
                            }
                            // The loop writes into the records alone, so the panel is shown again
                            // after it, to take up the new values.
                            ui.ShowPanel(EUIPanelType::Panel_PlayerSelect);
                          });
static Sample delete_hero("Panel_PlayerDelete", "set server_heroes=seasoned\ndo gate\ntap Delete");
static Sample choose_class("Panel_PlayerBuildDetail", "do gate\ntap NewHero\ntap Knight");
static Sample rename_hero("Panel_ChangeName", "do hero-sheet",
                          [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_ChangeName); });

static Sample interview("Panel_PlayerBuildDetail:question", [](UIManager& ui) {
  // This sample has no script to bring in a hero, so one is made and selected by hand. That comes
  // before the panel is fetched and rebuilt, and Rebuild in turn comes before Show.
  GlobalData::Instance()._selected_player = MakeNewHero(1, "Pip", EClass::Knight);
  auto& panel = Get<UIPanel_PlayerBuildDetail>(ui, EUIPanelType::Panel_PlayerBuildDetail);
  panel.Rebuild();
  panel.Show();
});

static Sample resource_bar("Panel_PlayerProperty", [](UIManager&) {
  GlobalData::Instance()._selected_player = MakeNewHero(1, "Pip", EClass::Knight);
  // The six amounts mix gains, a zero, a loss of 300 and a ten-digit sum, so that a single call
  // covers them together.
  UIPanel_PlayerProperty::ShowAllChangeAmount(12, 0, 12'500, -300, 1'234'567'890, 25'000);
  UIPanel_PlayerProperty::ShowCollectingEffect(600, 400, 25'000);
});
