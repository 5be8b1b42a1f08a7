#include "tools/shot/Sample.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonClear.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonResult.h"

static Sample world_map("Panel_MyDungeonList", "do map");
static Sample stage_doors("Panel_MyDungeonList:dungeons", "do map\ntap World_Dungeon");
static Sample stage_bosses("Panel_MyDungeonList:bosses", "do map\ntap World_Boss");
static Sample stage_fields("Panel_MyDungeonList:fields", "do map\ntap World_Field");
static Sample stage_entry("Panel_AskEnterStage", "do map\ntap World_Dungeon\ntap 1 - 1");
static Sample stage_swept("Panel_MopupClear", "do map\ntap World_Dungeon\ntap 1 - 1\ntap Sweep\nwait 4");
static Sample stage_cleared("Panel_DungeonClear", "do village\nenter 6001\npatience 300\npanel Panel_DungeonClear\nwait 4");
static Sample stage_failed("Panel_StageFailed", "do village\nenter 6001\nrun Game\nfall\npanel Panel_StageFailed");

static Sample floor_cleared("Panel_InfiniteDungeonClear", [](UIManager& ui) {
  auto& panel = Get<UIPanel_InfiniteDungeonClear>(ui, EUIPanelType::Panel_InfiniteDungeonClear);
  panel.Show();
  panel.Init(128, 41, 2350, 1800, false);
});

static Sample climb_over("Panel_InfiniteDungeonResult", "do village", [](UIManager& ui) {
  auto& panel = Get<UIPanel_InfiniteDungeonResult>(ui, EUIPanelType::Panel_InfiniteDungeonResult);
  panel.Show();
  panel.Init(12, true, 41, 18250, 41, 18250);
});
