#pragma once
#include "app/camera/CameraManager.h"
#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/records/NewRecords.h"
#include "data/tables/TableFolder.h"
#include "engine/storage/Settings.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/hero/Player.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"

// One room of a dungeon, made from the game's own tables and content, with a new hero in it and without a server.
// Frames tick the hero, the monsters and the hits as a run does.
//
// The room is number 0 and reaches from x = 0 to about 7. The hero stands at x = 2 and faces right.
struct Arena : testing::Test {
  static constexpr float kFrame = 1.0f / 64;  // so that seconds add up exactly
  static constexpr int32_t kPudding = 10001;  // the plainest monster

  explicit Arena(EClass hero_class = EClass::Knight) {
    [[maybe_unused]] static const bool tables_read = (TableFolder::ReadAll(), true);
    engine.Provide(std::make_unique<engine::Settings>("content/settings.conf", testing::TempDir() + "arena_settings"));
    engine.Get<engine::Assets>().DoWithoutWorkers();  // so that loads take the same frames on a busy machine
    GlobalData::Instance()._selected_player = MakeNewHero(1, "Tester", hero_class);
    AddToScene<Scene_Dungeon, CameraManager, TimeScaler, UIManager, Map, HitManager, ProjectileManager,
               ColliderEntityManager, MonsterManager>();
    GameOption::Instance()._isAutoBattle = false;  // the scene has switched it on
    PlayerAutoOption::Instance().Init();
    const auto room_built = Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 20);
    PassUntil([&] { return room_built.Done(); });
    BringHero();
    engine.On(engine::Phase::Frame, [this] { TickFighters(); });
    engine.On(engine::Phase::LateFrame, [this] { hits().LateTick(); });
  }

  Player& hero() const { return *Player::Instance(); }
  DBGame_tb_player& record() const { return *GlobalData::Instance()._selected_player; }
  MapRoom& room() const { return *Map::Instance()->GetRoom(0); }
  HitManager& hits() const { return *HitManager::Instance(); }

  // Spawns a monster that faces left, and waits until it is told to ChangeState on its pFsm().
  Monster& MonsterAt(float x, int32_t key = kPudding) {
    const DungeonInfo::MonsterInfo info{._tableInfo = Table_Character_Monster::GetItem(key), ._level = 1};
    const auto spawned = MonsterManager::Instance()->Spawn(info, 0, -1, x, 0, false);
    PassUntil([&] { return spawned.Done(); });
    Monster& monster = *spawned.Result().value();
    monster.ChangeStateWaiting(true);
    monster.SetPos(x, room().GetPos_Bottom());
    monster.SetDirection(-1);
    return monster;
  }

  // Lets so many real seconds pass, in whole frames.
  void Pass(float seconds) {
    for (float passed = 0; passed < seconds; passed += kFrame) engine.Advance(kFrame);
  }
  // Lets frames pass until the condition holds; false if it does not within the time.
  bool PassUntil(const std::function<bool()>& condition, float seconds = 10) {
    for (float passed = 0; passed < seconds && !condition(); passed += kFrame) engine.Advance(kFrame);
    return condition();
  }

  engine::Engine engine;

 private:
  template <class... Components>
  void AddToScene() {
    (engine.Create("Arena").AddComponent<Components>(), ...);
  }

  void BringHero() {
    Player& player = engine.Create("Player").AddComponent<Player>();
    player.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
    while (!player.Entered().Done()) engine.Advance(0);
    player.SetMapRoom(0);
    player.SetPos(2, room().GetPos_Bottom());
    player.SetDirection(1);
    Map::Instance()->RefreshMapRect();
  }

  void TickFighters() {
    const bool is_slow = engine.clock.frame % 6 == 0, is_very_slow = engine.clock.frame % 64 == 0;
    const auto tick = [&](auto* fighters) {
      if (!fighters) return;
      fighters->Tick();
      if (is_slow) fighters->Tick_Slow();
      if (is_very_slow) fighters->Tick_VerySlow();
    };
    tick(Player::Instance());
    tick(MonsterManager::Instance());
  }
};
