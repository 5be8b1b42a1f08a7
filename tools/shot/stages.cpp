/*
 * Declares samples of the stage screens, each a static object that joins a name to a script, a
 * function, or both. A script is a list of steps, one to a line, that walks through the game until
 * the wanted screen is open. A function gets the UIManager instead, and fills a panel with fixed
 * values. Table lookups stand inside the functions, so they wait until a sample is shown and don't
 * run while the statics are built.
 */
#include "data/PlayedHero.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "tables/Drop.h"
#include "tables/Production.h"
#include "tools/shot/Sample.h"
#include "ui/items/ItemScreens.h"
#include "ui/spare/OlderMaps.h"
#include "ui/spare/UIDungeonStageList_Old.h"
#include "ui/stages/entry/CountPanels.h"
#include "ui/stages/finder/UIPanel_ItemDropStage.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonClear.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonResult.h"
#include "ui/stages/results/UIPanel_MopupClear.h"
#include "ui/stages/results/UIPanel_RaidReward.h"

static Sample world_map("Panel_MyDungeonList", "do map");
// The part after the colon tells apart the samples that share one panel.
static Sample stage_doors("Panel_MyDungeonList:dungeons", "do map\ntap World_Dungeon");
static Sample stage_bosses("Panel_MyDungeonList:bosses", "do map\ntap World_Boss");
static Sample stage_fields("Panel_MyDungeonList:fields", "do map\ntap World_Field");
static Sample locked_doors("Panel_MyDungeonList:locked", "do map\ntap World_Dungeon\ntap StageList_Dungeon/Tab4");
static Sample stage_entry("Panel_AskEnterStage", "do map\ntap World_Dungeon\ntap 1 - 1");
static Sample stage_swept("Panel_MopupClear", "do map\ntap World_Dungeon\ntap 1 - 1\ntap Sweep\nwait 4");
static Sample stage_cleared("Panel_DungeonClear",
                            "do village\nenter 6001\npatience 300\npanel Panel_DungeonClear\nwait 4");
static Sample stage_failed("Panel_StageFailed", "do village\nenter 6001\nrun Game\nfall\npanel Panel_StageFailed");

// Takes the same steps as the sample above, but taps Give up where that one stops at
// Panel_StageFailed.
static Sample stage_lost("Panel_DungeonClear:failed", "do village\nenter 6001\nrun Game\nfall\ntap Give up\nwait 5");

static Sample much_swept("Panel_MopupClear:crowded", "do village", [](UIManager& ui) {
  // The gold is past the 32-bit range, so its field must be wider than that; the experience would
  // still fit.
  MopupGains gains{.slots = {}, .amount_exp = 1'234'567'890, .amount_gold = 9'876'543'210};
  // The loop runs through the whole table but adds nothing after the 20th slot; if fewer keys
  // exceed 1000, the list is just shorter.
  for (const auto* item : Table_Item_Base::_list)
    if (item->_key > 1000 && gains.slots.size() < 20)
      gains.slots.push_back(ItemScreens::MakePreviewSlot(item->_key, 9999));
  auto& panel = Get<UIPanel_MopupClear>(ui, EUIPanelType::Panel_MopupClear);
  panel.Init(gains, *Table_Stage_Stage::GetItem(10019));
  panel.Show();
  // Twenty steps of 0.1 move the engine on by 2 after Show, in small frames instead of one leap.
  for (int32_t frames = 0; frames < 20; ++frames) ui.engine().Advance(0.1);
});

static Sample floor_cleared("Panel_InfiniteDungeonClear", [](UIManager& ui) {
  auto& panel = Get<UIPanel_InfiniteDungeonClear>(ui, EUIPanelType::Panel_InfiniteDungeonClear);
  panel.Show();
  panel.Init(128'450, 41, 2'350'000, 1'234'567'890, false);
});

static Sample climb_over("Panel_InfiniteDungeonResult", "do village", [](UIManager& ui) {
  auto& panel = Get<UIPanel_InfiniteDungeonResult>(ui, EUIPanelType::Panel_InfiniteDungeonResult);
  // Set before Show and Init, so that whatever they read of the hero already has this name of 16
  // characters.
  TheHero().name = "Wilhelmina Woodm";
  panel.Show();
  panel.Init(120, true, 128'450, 18'250'000, 41, 18'250'000);
});

static Sample raid_over("Panel_RaidReward", [](UIManager& ui) {
  auto& panel = Get<UIPanel_RaidReward>(ui, EUIPanelType::Panel_RaidReward);
  panel._damage = 2'000'000'069;
  // The reward has to exist before its id and count can be set.
  panel._reward = std::make_shared<DBGame_tb_dungeon_reward>();
  panel._reward->id = 1343 /* Colossus Splinter */;
  panel._reward->count = 43;
  panel.Show();
});

// Loads a panel in the running game, and hands it to `fill`.
template <class Panel>
static Sample::Show Loaded(EUIPanelType type, void (*fill)(Panel&)) {
  // Both parameters are copied into the function, because it runs long after Loaded has returned.
  return [=](UIManager&) { UsePanel<Panel>(type, fill); };
}

// The panel's type must be spelled out: it can't be deduced from a lambda that takes auto.
static Sample sweeps("Panel_MopupDungeon", "do village",
                     Loaded<UIPanel_MopupDungeon>(EUIPanelType::Panel_MopupDungeon,
                                                  [](auto& panel) { panel.Init(6000, 2, {}); }));
static Sample rounds("Panel_FieldCount", "do village",
                     Loaded<UIPanel_FieldCount>(EUIPanelType::Panel_FieldCount,
                                                [](auto& panel) { panel.Init(1000, 1, {}); }));

static Sample drops("Panel_ItemDropStage", "do village", [](UIManager&) {
  UIPanel_ItemDropStage::Open(ItemTool::CreateItem(Table_Stage_DropItem_Etc::GetItem(6001)->_id[0]), {});
});
// A production row's key serves as the item's id; the table must have at least one row.
static Sample recipe("Panel_ItemDropStage:recipe", "do village", [](UIManager&) {
  UIPanel_ItemDropStage::Open(ItemTool::CreateItem((*Table_Item_Production::_list.begin())->_key), {});
});

static Sample older_list("UIDungeonStageList_Old", "do village", [](UIManager& ui) {
  LayoutRef{"UIDungeonStageList_Old"}.Make(&ui.object())->GetComponent<UIDungeonStageList_Old>()->Init(2);
});
static Sample older_maps("UIDungeonMapList", "do village", [](UIManager& ui) {
  auto& entrance =
      *LayoutRef{"UIDungeonEnterancePointOld"}.Make(&ui.object())->GetComponent<UIDungeonEnterancePointOld>();
  // Stage 6008 gives level 8 and, being divisible by 4, is the only one of the three with a boss.
  for (const int32_t stage : {6001, 6008, 6014}) {
    const auto& map = entrance._dungeon_maps.emplace_back(std::make_shared<DBGame_tb_player_dungeon>());
    map->map_id = stage;
    map->dungeon_level = stage % 100;
    map->rewards = R"([{"id": 1, "count": 500}, {"id": 1002, "count": 3}])";
    if (stage % 4 == 0) map->boss = R"([{"id": 10001}])";
  }
  entrance.Init();
  LayoutRef{"UIDungeonMapList"}.Make(&ui.object())->GetComponent<UIDungeonMapList>()->Init(entrance);
  // The list was made after the entrance, so the entrance must be moved behind it to be the last
  // child again.
  entrance.object().SetLastSibling();
  entrance.object().SetLocalPosition({0, -340});
});
