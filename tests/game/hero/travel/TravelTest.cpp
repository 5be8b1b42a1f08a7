/*
 * Lets the hero use things, doors, portals and warps and checks what opens, what it costs and
 * where the hero ends up. The helpers put a thing or a door into cell 5 of room 0 and the hero in
 * front of it, so that Interact can reach it; questions on screen are answered through the UI
 * driver. Several tests also ask that a changed size or colour and a stopped clock are put right
 * again, even after an interruption.
 */
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/UiDriver.h"
#include "game/dungeon/ActionTarget.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/map/Lantern.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Props.h"
#include "tests/game/hero/HeroTest.h"

namespace {

using enum EPlayerState;

struct Travel : HeroTest {
  static constexpr int32_t kStairs = 209, kGate = 210, kCell = 5;

  // Puts a thing that is full under the hero.
  template <class Thing>
  Thing& StandAt(int32_t key) {
    // The cast to a reference throws if the key belongs to another class, which fails the test at
    // once.
    auto& thing = dynamic_cast<Thing&>(*MapObjectManager::Instance()->Spawn(key).Result().value());
    thing.SetMapRoomID_CellID(0, kCell);
    thing.SetItems({MapObjItemInfo{}});
    hero().SetPos(thing.GetPosV2().x, room().GetPos_Bottom());
    return thing;
  }
  // The door leads into a new room: the one below, or the one behind.
  ::Door& StandAtDoor(int32_t key, int32_t depth = 0, bool to_boss = false) {
    // The new room becomes room 1 and is added before the door that leads to it. Without depth it
    // lies 2 lower. The class is written ::Door, as Door alone is the state from EPlayerState.
    Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 20, depth, 1, 0, to_boss, false, false, {0, depth ? 0 : -2.0f});
    ::Door& door = *MapObjectManager::Instance()->SpawnDoor(key, 0, kCell, 1, kCell, false).Result().value();
    hero().SetPos(door.GetPosV2().x, room().GetPos_Bottom());
    return door;
  }
  void Interact() {
    hero().DoInteraction();
    Pass(kFrame);
  }
  EPlayerState OpenPortal() {
    hero().DoCreatePortal();
    // These frames start the portal. The loop after them advances by no time at all, so the result
    // does not depend on how long the reading takes.
    Pass(3 * kFrame);
    while (state() == CreatePortal) engine.Advance(0);  // its sound is read on another thread
    return state();
  }
  void Answer(const char* button) {
    engine::UiDriver player(engine);
    player.Wait(0.5);
    // A failed assertion leaves only this helper, and the calling test goes on.
    ASSERT_TRUE(player.Tap(button));
    player.Wait(0.1);
  }
  Pet& BringPet() { return *engine.Create("Pets").AddComponent<PetManager>().Spawn(&hero(), 9102); }
  bool IsInFullSight() {
    return hero().pAnimator()->skeleton().color == engine::Color() && hero().pAnimator()->object().Scale().y == 1;
  }

  DungeonInfo& run = DungeonInfo::Instance();
};

// ---- Things ----

TEST_F(Travel, EverythingThatHoldsLootOpensAtATouch) {
  for (const auto* row : Table_MapObject::_list) {
    // Spawned only to learn its class and then cleared away; StandAt makes another one that is
    // full.
    const engine::Ref<MapObject> thing = MapObjectManager::Instance()->Spawn(row->_key).Result().value();
    const bool is_loot = dynamic_cast<LootProp*>(thing.get());
    MapObjectManager::Instance()->DespawnAll();
    // The platinum box asks first and the gem needs a tool, so both have tests of their own.
    if (!is_loot || row->_type == EMapObjectType::TreasureBox_Platinum || row->_type == EMapObjectType::GemInBrick)
      continue;
    const LootProp& prop = StandAt<LootProp>(row->_key);
    ASSERT_FALSE(prop.pIsOpen()) << row->_key;
    Interact();
    EXPECT_TRUE(prop.pIsOpen()) << row->_key;
    buffs().Clear();  // it may have been cursed
    EXPECT_TRUE(PassUntilIdle()) << row->_key;
    MapObjectManager::Instance()->DespawnAll();
  }
}

TEST_F(Travel, AnEmptyChestBurnsNoOilButRummagingAlwaysDoes) {
  const engine::Template lit = engine.Get<engine::LayoutFiles>().Read("<HeroLantern/>", "test");
  Lantern& lantern = *engine::Instantiate(lit.root(), nullptr).GetComponent<Lantern>();
  lantern.Init();
  const auto oil_burnt = [&] {
    const float before = lantern.pOil();
    Interact();
    EXPECT_TRUE(PassUntilIdle());
    buffs().Clear();
    return before > lantern.pOil();
  };
  // The second value tells whether another touch of the same thing burns oil again.
  for (const auto& [key, burns_again] : {std::pair(401 /* Chest */, false), {402, false}, {404, false}, {411, true}}) {
    StandAt<LootProp>(key);
    EXPECT_TRUE(oil_burnt()) << key;
    EXPECT_EQ(oil_burnt(), burns_again) << key;
    MapObjectManager::Instance()->DespawnAll();
  }
}

TEST_F(Travel, TheActionButtonIsForWhatIsOfUseAndElseForABlow) {
  ::Door& door = StandAtDoor(kStairs);
  const auto& chest = StandAt<TreasureBox>(401);
  EXPECT_TRUE(CallsForAction(&door));
  EXPECT_TRUE(CallsForAction(&chest));
  EXPECT_FALSE(CallsForAction(nullptr));
  const ::Door& entrance = *MapObjectManager::Instance()->SpawnDoor(kStairs, 0, kCell, -1, 0, false).Result().value();
  EXPECT_FALSE(CallsForAction(&entrance));
  door.Lock(true);
  // The chest has not changed since it called for action above; only the foe makes the difference.
  DummyAt(5);
  EXPECT_FALSE(CallsForAction(&door));
  EXPECT_FALSE(CallsForAction(&chest)) << "while there is somebody to fight";
}

TEST_F(Travel, AGemStaysInItsBrickWithoutATool) {
  const auto& gem = StandAt<GemInBrick>(417);
  Interact();
  EXPECT_FALSE(gem.pIsTaken());
  EXPECT_TRUE(gem.pIsUsed());
}

TEST_F(Travel, AnElderBookBlessesOnce) {
  const auto& book = StandAt<ElderBook>(419);
  const size_t before = buffs().pBuffs().size();
  Interact();
  Interact();
  EXPECT_FALSE(book.pIsOpen());
  EXPECT_EQ(buffs().pBuffs().size(), before + 1);
}

TEST_F(Travel, APlatinumBoxAsksFirstAndABlowEndsTheQuestion) {
  const auto& box = StandAt<TreasureBox_Platinum>(403);
  Interact();
  ASSERT_EQ(state(), Interaction);
  // The message alone ends the question. The button can still be tapped after it, but confirming
  // opens nothing.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnDamaged(nullptr, &hero(), 1));
  Answer("_btnConfirm");
  EXPECT_FALSE(box.pIsOpen());

  EXPECT_TRUE(box._isAsked) << "automatic play does not ask again";

  Interact();
  Answer("_btnConfirm");
  EXPECT_TRUE(box.pIsOpen());
  EXPECT_EQ(state(), Idle);
}

// ---- Doors ----

TEST_F(Travel, StairsTakeHalfASecondWhileTheGameStandsStillAndThePetComesAlong) {
  StandAtDoor(kStairs);
  const Pet& pet = BringPet();
  const Heard heard{EType::OnChangeStartedPlayerMapRoom, EType::OnChangeEndedPlayerMapRoom};
  const float before = x();
  Interact();
  EXPECT_EQ(engine.clock.time_scale, 0);
  // A push during the passage must not throw the hero out of it.
  hero().Knockback(1, 1);
  // Pass goes on although the game's time scale is 0. The passage has to end between 0.45 and 0.55
  // seconds.
  Pass(0.45f);
  EXPECT_EQ(state(), Door);
  Pass(0.1f);
  EXPECT_EQ(state(), Idle);
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_EQ(hero().GetPosV2(), engine::Vec2(before, Map::Instance()->GetRoom(1)->GetPos_Bottom()));
  EXPECT_TRUE(heard.Were({EType::OnChangeStartedPlayerMapRoom, EType::OnChangeEndedPlayerMapRoom}));
  EXPECT_EQ(pet.pRoomID(), 1);
  EXPECT_EQ(pet.GetPosV2().y, hero().GetPosV2().y);
}

TEST_F(Travel, ADoorIntoTheDepthAnnouncesTheBoss) {
  StandAtDoor(kGate, 1, true);
  const Heard heard{EType::OnBossRoomEnter};
  Interact();
  ASSERT_TRUE(PassUntilIdle());
  EXPECT_EQ(hero().pRoomID(), 1);
  EXPECT_EQ(heard.size(), 1u);
  EXPECT_TRUE(IsInFullSight());
}

TEST_F(Travel, ALockTakesTheKeyButABarKeepsIt) {
  ::Door& door = StandAtDoor(kGate);
  door.Lock(true);
  Interact();
  EXPECT_EQ(state(), Idle);

  // The key is in hand now, but the barred door must not take it, since it stays shut.
  run._haveDoorKey = true;
  door.Stop(true);
  Interact();
  EXPECT_TRUE(run._haveDoorKey);

  door.Stop(false);
  Interact();
  EXPECT_EQ(state(), Door);
  EXPECT_FALSE(run._haveDoorKey);
  // Leaving the state midway has to set the clock going again, or the game would go on standing
  // still.
  hero().ChangeStateIdle();
  EXPECT_TRUE(IsInFullSight()) << "also when the passage is cut short";
  EXPECT_EQ(engine.clock.time_scale, 1);
}

// ---- Portals and warps ----

TEST_F(Travel, ThePortalOfARunThatIsNotWonGivesItUp) {
  run._dungeonType = EDungeonType::Dungeon;
  run._dungeonEndType = EDungeonEndType::Instance;
  const Heard heard{EType::OnClearDungeon, EType::OnGiveUpDungeon};
  ASSERT_EQ(OpenPortal(), EnterPortal);
  EXPECT_TRUE(heard.Were({EType::OnGiveUpDungeon}));
  Pass(1);
  EXPECT_EQ(hero().object().Scale().y, 0);
}

TEST_F(Travel, TheTowerAsksBeforeItIsLeftAndTheDeadDoNotAnswer) {
  run._dungeonEndType = EDungeonEndType::Infinite_Instance;
  ASSERT_EQ(OpenPortal(), Interaction);
  Answer("_btnCancel");
  EXPECT_EQ(state(), Idle);

  ASSERT_EQ(OpenPortal(), Interaction);
  // The hero dies while the question is open. The late answer must not turn Die into Idle, as the
  // same answer did above.
  hero().Kill(false);
  Answer("_btnCancel");
  EXPECT_EQ(state(), Die);
}

TEST_F(Travel, APortalToNowhereGivesHeroAndPetBack) {
  const Pet& pet = BringPet();
  hero().ChangeStateEnterPortal(EPortalEndType::None);
  Pass(1.5f);
  EXPECT_TRUE(IsInFullSight());
  EXPECT_EQ(hero().GetPosV2().y, room().GetPos_Bottom());
  EXPECT_EQ(pet.object().Scale().y, 1);
}

TEST_F(Travel, AnArrivalEndsInFullSizeAlsoWhenItIsCutShort) {
  // The push comes at three different moments, since each part of the arrival could leave the hero
  // with another size or colour.
  for (const float undisturbed : {0.1f, 0.5f, 1.3f}) {
    hero().ChangeStateLoginWarp();
    EXPECT_FALSE(IsInFullSight());
    Pass(undisturbed);
    hero().Knockback(0.1f, 1);
    Pass(1);
    EXPECT_TRUE(IsInFullSight()) << undisturbed;
  }
}

TEST_F(Travel, AWarpBringsItToThePartysDoor) {
  StandAtDoor(kStairs);
  // The party's place lies in the room beyond the stairs and in another cell than the door's, so
  // neither staying nor walking through would give the expected position.
  run._roomId = 1;
  run._cellId = 9;
  hero().pFsm().ChangeState(Warp);
  ASSERT_TRUE(PassUntilIdle());
  EXPECT_EQ(hero().pRoomID(), 1);
  EXPECT_EQ(hero().GetPosV2(), Map::Instance()->GetPos(1, 9));
  EXPECT_TRUE(IsInFullSight());
}

}  // namespace
