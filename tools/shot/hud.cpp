// The HUD in each kind of scene.
#include "app/camera/CameraManager.h"
#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/records/NewRecords.h"
#include "engine/ui/LayoutFiles.h"
#include "game/hero/Player.h"
#include "game/items/Inventory.h"
#include "game/items/ItemInfo.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "tables/Monster.h"
#include "tables/Pvp.h"
#include "tables/Resource.h"
#include "tools/shot/Sample.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;

namespace {

prefab TemplateAt(std::string_view path) {
  return (*std::ranges::find(Table_Resource_Prefab::_list, path, &Table_Resource_Prefab::Values::_path))->_key;
}

// A map with a hero in its first room and the HUD over it, without a server or a run.
class HudStage {
 public:
  explicit HudStage(UIManager& ui) : _ui(ui) {
    GlobalData::Instance()._selected_player = MakeNewHero(1, "Rowan", EClass::Knight);
    GlobalData::Instance()._selected_player->tutorial_complete = true;
    Inventory::Instance().Init();
    for (const auto* potion : Table_Item_Potion::_list | std::views::take(3))
      Inventory::Instance().InsertAllItemToInventory(std::make_shared<ItemInfo>(potion->_key), 12, false);
    Add<Scene_Dungeon, CameraManager, TimeScaler, Map, MapObjectManager, MonsterManager>();
    Await(Map::Instance()->AddBackground(TemplateAt("Background/Undercroft")));
  }

  void AddRoom(prefab look, int32_t cells, Vec2 pos = {}) {
    Await(Map::Instance()->AddRoom(0, look, cells, 0, 0, 0, false, false, false, pos));
  }

  void AddObject(int32_t key, int32_t room, int32_t cell) {
    const auto spawned = MapObjectManager::Instance()->Spawn(key);
    Await(spawned);
    spawned.Result().value()->SetMapRoomID_CellID(room, cell);
  }

  void AddMonster(const Table_Character_Monster::Values* row, float x) {
    const auto spawned = MonsterManager::Instance()->Spawn({._tableInfo = row, ._level = 1}, 0, -1, x, 0, false);
    Await(spawned);
    spawned.Result().value()->SetDirection(-1);
  }

  UIPanel_HUD& Enter(float x) {
    Player& hero = _engine.Create("Player").AddComponent<Player>();
    hero.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
    Await(hero.Entered());
    hero.SetMapRoom(0);
    hero.SetPos(x, 0);
    Map::Instance()->RefreshMapRect();
    Instantiate(_engine.Get<LayoutFiles>().Read("<HeroLantern/>", "sample").root(), nullptr);
    Await(_ui.ShowPanel(EUIPanelType::Panel_HUD));
    return *UIPanel_HUD::_Instance();
  }

 private:
  template <class... Components>
  void Add() {
    (_engine.Create("Stage").AddComponent<Components>(), ...);
  }
  void Await(const auto& job) {
    while (!job.Done()) _engine.Advance(1.0 / 60);
  }

  UIManager& _ui;
  Engine& _engine = Engine::Current();
};

Sample hud_village("Panel_HUD:village", "do village");
Sample hud_town("Panel_HUD:town", "do village\ntap Btn_Town");
Sample hud_top("Panel_HUDTop", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_HUDTop); });
Sample hud_potions("Panel_AskEnableAutoPotion", "do village",
                   [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_AskEnableAutoPotion); });

Sample hud_dungeon("Panel_HUD:dungeon", [](UIManager& ui) {
  HudStage stage(ui);
  stage.AddRoom(prefab::Dungeon_Tomb1, 20);
  stage.AddRoom(prefab::Dungeon_Tomb1, 14, {1.08f, 1.3f});
  stage.AddObject(static_cast<int32_t>(EMapObjectKey::Door_Up), 0, 5);
  stage.AddObject(static_cast<int32_t>(EMapObjectKey::Door_Down), 1, 2);
  stage.AddMonster(Table_Character_Monster::GetItem(10001), 3.8f);
  stage.Enter(3);
  UIPanel_Log::WriteLogStatic("Wren: anyone for the Undercroft?");
  UIPanel_Log::WritePartyChat("Bram: right behind you");
});

Sample hud_boss("Panel_HUD:boss", [](UIManager& ui) {
  HudStage stage(ui);
  stage.AddRoom(TemplateAt("Dungeon/Undercroft_Boss"), 16);
  const auto& monsters = Table_Character_Monster::_list;
  stage.AddMonster(*std::ranges::find(monsters, EMonsterType::Boss, &Table_Character_Monster::Values::_monster_type),
                   3.6f);
  stage.Enter(2.6f);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnBossRoomEnter());
});

Sample hud_duel("Panel_HUD:duel", [](UIManager& ui) {
  HudStage stage(ui);
  stage.AddRoom(Table_FriendlyPVP_Map::_list.front()->_res, 16);
  stage.Enter(2.6f).ShowFriendlyPVPInfo();
});

}  // namespace
