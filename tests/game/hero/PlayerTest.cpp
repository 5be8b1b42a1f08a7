/*
 * Tests the hero in the arena, first under direct control and then in automatic battle. The first
 * part sends broadcasts or calls the hero and checks its speed, skin, runs between rounds and
 * choice of feather. The second part switches automatic battle on, arranges monsters, objects,
 * items or health, and lets frames pass until the hero has acted by itself. Whether a skill was
 * cast is read from its remaining time, and whether an item was wanted from the OnUseItem event.
 */
#include "data/lookups/Guild.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/dungeon/ActionTarget.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Revival.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Obstacle.h"
#include "game/map/objects/Props.h"
#include "records/Guild.h"
#include "tests/game/hero/HeroTest.h"

namespace {

using ObserverSystem::Handler;

struct ThePlayer : HeroTest {};

TEST_F(ThePlayer, GetsItsGuildsSpeedOnceHoweverOftenItIsTold) {
  const auto guild = record().guild_info = std::make_shared<DBGame_GuildInfo>();
  guild->guild->id = 1;
  guild->member_me = std::make_shared<DBGame_tb_guild_member>();
  guild->member_me->grade = 1;
  const auto skill = guild->skills.emplace_back(std::make_shared<DBGame_tb_guild_skill>());
  skill->skill_id = 4;
  skill->skill_level = 2;
  skill->remain_sec = 3600;
  // Counted before the guild is announced, so that buffs the hero already had do not matter.
  const size_t others = buffs().pBuffs().size();
  for (int told = 0; told < 3; ++told) Handler::Broadcast(ObserverSystem::Msg::PlayerUpdateGuildBuff());
  EXPECT_LE(buffs().pBuffs().size(), others + 2);
  EXPECT_GE(status()._move_speed_rate, GuildSkillBonus(EGuildSkill::Speed, 2));
  // Added anew at each of the three tellings, the bonus would come to at least three times its
  // value. The bound of twice catches that and still leaves room for speed from elsewhere.
  EXPECT_LE(status()._move_speed_rate, 2 * GuildSkillBonus(EGuildSkill::Speed, 2));

  hero().Kill(false);
  hero().ChangeStateIdle(true);
  EXPECT_GE(status()._move_speed_rate, GuildSkillBonus(EGuildSkill::Speed, 2)) << "also after a fall";
}

TEST_F(ThePlayer, KeepsItsFacingAndBoxesInAnotherSkin) {
  // A copy, so the later comparison is with the box from before the change of skin.
  const Box body = hero().pBox_Body();
  hero().SetDirection(-1);
  hero().ChangeSkin(2001, true, true);
  EXPECT_EQ(hero().GetDirection(), -1);
  EXPECT_EQ(hero().pBox_Body(), body);
  EXPECT_EQ(hero().pAnimator()->skeleton().Attachment("body")->name, "MothCloak");

  // Hiding the skin changes only what is drawn: the attachment is another one, while pSkinInfo
  // still names 2001.
  GameOption::Instance()._hide_skin = true;
  Handler::Broadcast(ObserverSystem::Msg::OnChangedSkinOption());
  EXPECT_NE(hero().pAnimator()->skeleton().Attachment("body")->name, "MothCloak");
  EXPECT_EQ(hero().pSkinInfo()->_key, 2001);
}

TEST_F(ThePlayer, RunsOutOfAFieldsRoundAndIntoTheNext) {
  DungeonInfo::Instance()._dungeonEndType = EDungeonEndType::Endress;
  Handler::Broadcast(ObserverSystem::Msg::OnStageClear());
  ASSERT_TRUE(PassUntilIdle());
  // With the round cleared the hero runs 3 beyond the right edge by itself. The restart puts it
  // left of the left edge, from where it runs in to cell 3.
  EXPECT_FLOAT_EQ(x(), room().pRight() + 3);
  Handler::Broadcast(ObserverSystem::Msg::OnStageRestart());
  EXPECT_LT(x(), room().pLeft());
  ASSERT_TRUE(PassUntilIdle());
  EXPECT_EQ(hero().GetPosV2(), room().GetCellPos(3));
}

TEST_F(ThePlayer, GetsUpForABoundFeatherBeforeOneThatCouldBeSold) {
  constexpr int32_t kFeather = 1321, kBoundFeather = 1352;
  // The feather that could be sold goes in first and so lies in the earlier slot. The bound one is
  // still chosen afterwards, so its kind decides and not its place in the bag.
  PutInBag(kFeather);
  EXPECT_EQ(Revival::FeatherInBags(), kFeather);
  PutInBag(kBoundFeather);
  EXPECT_EQ(Revival::FeatherInBags(), kBoundFeather);
}

TEST_F(ThePlayer, IsLookedAt) {
  engine::SceneObject& villager = engine.Create("Villager");
  villager.SetPosition({5, 0});
  auto& figure = villager.AddComponent<engine::SkeletonRenderer>();
  // The component is found by its class name. A scale of -1 in x mirrors the figure, which turns
  // it round.
  villager.AddComponent(*engine::FindComponentClass("LookAtPlayer"));
  Pass(1.1f);
  EXPECT_EQ(figure.skeleton().scale.x, -1);
}

// ---- Automatic play ----

struct AutoPlay : HeroTest {
  // Automatic battle is on from the start. A test that must set up its room undisturbed switches
  // it off first.
  AutoPlay() {
    engine.Create("Clocks").AddComponent<ItemCoolTimeManager>();
    DungeonInfo::Instance()._dungeonEndType = EDungeonEndType::Instance;
    GameOption::Instance()._isAutoBattle = true;
  }
  PlayerAutoOption& options = PlayerAutoOption::Instance();
  // The share is of the calculated maximum, and the cast drops the fraction, so the result is
  // never above the share asked for.
  void SetHpShare(float share) {
    status().SetHp(static_cast<int32_t>(share * static_cast<float>(status().pHpMax_Calculated())));
  }
};

TEST_F(AutoPlay, ClearsARoomOpensItsChestAndGoesOnToTheNext) {
  PutOnButton(0, 3001);  // a heal that is ready and not needed holds nothing up
  const SkillQuick* cleave = PutOnButton(1, 1001);
  Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 20, 0, 1, 0, false, false, true, {0, -2});
  MapObjectManager::Instance()->SpawnDoor(209, 0, 2, 1, 2, false);
  auto& chest = dynamic_cast<TreasureBox&>(*MapObjectManager::Instance()->Spawn(401).Result().value());
  chest.SetMapRoomID_CellID(0, 14);
  chest.SetItems({MapObjItemInfo{}});
  // Switched off while the monsters are placed: the far one appears in the hero's room and is
  // moved to room 1 only afterwards, and the hero must not go for it in between.
  GameOption::Instance()._isAutoBattle = false;
  const engine::Spawned<Monster> near = &MonsterAt(4), far = &MonsterAt(5);
  far->SetMapRoom(1);
  far->SetPos(5, Map::Instance()->GetRoom(1)->GetPos_Bottom());
  GameOption::Instance()._isAutoBattle = true;

  // A skill's remaining time rises above zero when it is cast, so this waits for the first cleave.
  ASSERT_TRUE(PassUntil([&] { return cleave->Skill()->_remainTime > 0; }));
  ASSERT_TRUE(PassUntil([&] { return hero().pRoomID() == 1; }, 60));
  // Checked on arrival in room 1: the near monster must be gone and the chest open by then, not at
  // some later time.
  EXPECT_FALSE(near);
  EXPECT_TRUE(chest.pIsOpen());
  ASSERT_TRUE(PassUntil([&] { return !far; }, 60));
  Pass(1);
  EXPECT_EQ(hero().CurAnimType(), ECharacterAnimType::Idle) << "with nothing left to do it stands";
}

TEST_F(AutoPlay, DigsItsWayToAnEnemyThatIsInRangeBehindAHeap) {
  Wield(kStaff);
  auto& heap = dynamic_cast<Obstacle&>(*MapObjectManager::Instance()->Spawn(431).Result().value());
  heap.CreateColliderEntity(20);
  heap.SetMapRoomID_CellID(0, 9);
  // The hero stands 0.3 left of the heap and the dummy 0.1 right of it, so the heap lies between
  // them. Damage to the dummy shows that the hero got past this.
  hero().SetPos(heap.pLeft() - 0.3f, hero().GetPosV2().y);
  const Monster& dummy = DummyAt(heap.pRight() + 0.1f);
  const int32_t health = dummy.pStatus()._hp;
  EXPECT_TRUE(PassUntil([&] { return dummy.pStatus()._hp < health; }, 60));
}

TEST_F(AutoPlay, StrikesAtTheHeapInItsWayBeforeItListensToAStatueOrTakesADoor) {
  GameOption::Instance()._isAutoBattle = false;
  auto& heap = dynamic_cast<Obstacle&>(*MapObjectManager::Instance()->Spawn(431).Result().value());
  heap.CreateColliderEntity(20);
  heap.SetMapRoomID_CellID(0, 9);
  MapObject& statue = *MapObjectManager::Instance()->Spawn(435).Result().value();
  hero().SetPos(heap.pLeft() - 0.1f, hero().GetPosV2().y);
  statue.SetMapRoomID_CellID(0, 8);
  const engine::Ref<Door> door = MapObjectManager::Instance()->SpawnDoor(200, 0, 8, 1, 0, false, 1).Result().value();
  // Nothing but the hero's direction changes between the two checks. Statue and door share cell 8,
  // and the heap is in cell 9. Turned away from the heap, the hero is called by both.
  EXPECT_FALSE(CallsForAction(&statue) || CallsForAction(door.get()));
  hero().SetDirection(-1);
  EXPECT_TRUE(CallsForAction(&statue) && CallsForAction(door.get()));

  auto& chest = dynamic_cast<TreasureBox&>(*MapObjectManager::Instance()->Spawn(401).Result().value());
  // Cell 14 lies behind the heap in cell 9, so the chest can be opened only once the way is clear.
  chest.SetMapRoomID_CellID(0, 14);
  chest.SetItems({MapObjItemInfo{}});
  GameOption::Instance()._isAutoBattle = true;
  EXPECT_TRUE(PassUntil([&] { return chest.pIsOpen(); }, 60)) << "automatic battle gets through, too";
}

TEST_F(AutoPlay, StrikesWhileItsShieldHoldsThoughTheNextIsReady) {
  SkillInfo& shield = *PutOnButton(0, 21300)->_linkedSlot->_skillInfo;
  const Monster& dummy = DummyAt(3);
  ASSERT_TRUE(PassUntil([&] { return status()._shields[0]._value > 0; }));
  Pass(1);
  // Makes the shield ready again by hand while the first one still holds. The hero must then hit
  // the dummy within three seconds and leave the remaining time at zero, as a second cast would
  // raise it.
  shield._remainTime = 0;
  const int32_t hp = dummy.pStatus()._hp;
  EXPECT_TRUE(PassUntil([&] { return dummy.pStatus()._hp < hp; }, 3));
  EXPECT_LE(shield._remainTime, 0);
}

TEST_F(AutoPlay, DrinksBelowTheLimitThatIsShownAndHealsFromFortyPercentDown) {
  const SkillQuick* heal = PutOnButton(0, 3001);
  // Picks the first potion in the table that has the health buff, so the test needs no fixed key.
  const auto potion =
      std::ranges::find(Table_Item_Potion::_list, EBufType::Bf_HP_Potion, &Table_Item_Potion::Values::_buf_id);
  PutInBag((*potion)->_key);
  // With this off, the percentage asserted below is what decides.
  PlayerAutoOption::Instance()._isAutoPotion_HP_PotionValue = false;
  const Heard used{EType::OnUseItem};

  ASSERT_EQ(options._autoPotion_HP_Percent, EAutoPercent::_80);
  // Two points to either side of the limit of 80 percent: at 82 nothing is drunk, at 78 a potion
  // is. The heal stays unused at 78 and is cast only at 39, below its own limit of 40.
  SetHpShare(0.82f);
  Pass(0.2f);
  EXPECT_TRUE(used.empty());
  SetHpShare(0.78f);
  Pass(0.2f);
  EXPECT_FALSE(used.empty());
  EXPECT_LE(heal->Skill()->_remainTime, 0);

  SetHpShare(0.39f);
  Pass(0.2f);
  EXPECT_GT(heal->Skill()->_remainTime, 0);
}

// Hears which items the hero wants to use.
struct UsedItems : ObserverSystem::Listener {
  UsedItems() { Handler::RegListner(this, EType::OnUseItem); }
  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    // The cast holds because this listener registers for OnUseItem alone. A set counts repeated
    // use of an item once, so tests can compare which items were wanted without regard to how
    // often.
    keys.insert(msg.As<ObserverSystem::Msg::OnUseItem>()._itemKey);
  }
  std::set<int32_t> keys;
};

TEST_F(AutoPlay, DrinksAndEatsAgainstEitherLackBelowTheLimitForIt) {
  constexpr int32_t kRedPotion = 1001, kBluePotion = 1011, kFoodForHp = 1201, kFoodForMp = 1204;
  for (const int32_t item : {kRedPotion, kBluePotion, kFoodForHp, kFoodForMp}) PutInBag(item);
  options._autoFood = {true, false};
  options._isAutoPotion_HP_PotionValue = options._isAutoPotion_MP_PotionValue = false;
  const auto takes = [&](EAutoPercent below_hp, EAutoPercent below_mp) {
    options._autoPotion_HP_Percent = options._autoFood_HP_Percent = below_hp;
    options._autoPotion_MP_Percent = options._autoFood_MP_Percent = below_mp;
    // A new listener for each call, so the second result does not contain what the first one used.
    UsedItems used;
    // Health and mana both stand at half. A limit of 60 percent is therefore undercut and one of
    // 40 is not, which makes the limits alone decide between the red and the blue side.
    SetHpShare(0.5f);
    status()._mp = status().pMpMax_Calculated() / 2;
    Pass(0.2f);
    return used.keys;
  };
  EXPECT_EQ(takes(EAutoPercent::_60, EAutoPercent::_40), (std::set{kRedPotion, kFoodForHp}));
  EXPECT_EQ(takes(EAutoPercent::_40, EAutoPercent::_60), (std::set{kBluePotion, kFoodForMp}));
}

TEST_F(AutoPlay, EatsBelowItsLimitUnlessThatIsSwitchedOff) {
  // Only the first buff of a food is looked at, and the list must hold one that feeds health.
  const auto feeds = [](const auto* food) { return food->_buf_id[0] == EBufType::Bf_HP_Food; };
  PutInBag((*std::ranges::find_if(Table_Item_Food::_list, feeds))->_key);
  const Heard used{EType::OnUseItem};
  options._autoFood_HP_Percent = EAutoPercent::_40;
  SetHpShare(0.41f);
  Pass(0.2f);
  EXPECT_TRUE(used.empty());
  SetHpShare(0.3f);
  // Health of 30 percent is below the limit of 40, yet nothing is eaten. The first half of the
  // pair is what counts here: {false, true} forbids the food and {true, false} allows it.
  options._autoFood = {false, true};
  Pass(0.2f);
  EXPECT_TRUE(used.empty());
  options._autoFood = {true, false};
  Pass(0.2f);
  EXPECT_FALSE(used.empty());
}

TEST_F(AutoPlay, SaysOnceThatThePotionsAreUsedUp) {
  const auto times_told = [this] {
    return std::ranges::count_if(engine.FindAll<engine::Text>(), [](const engine::Text* text) {
      return text->GetText() == TableManager::GetString(234538 /* No red potions left */);
    });
  };
  // The test puts no potion in the bag, so at a tenth of its health the hero finds none to drink.
  SetHpShare(0.1f);
  EXPECT_TRUE(PassUntil([&] { return times_told() == 1; }, 3));
  Pass(1);
  // One or none: the message may have ended by now, but a second must not have joined it.
  EXPECT_LE(times_told(), 1);
}

TEST_F(AutoPlay, CastsWhatIsSwitchedOnAlsoAfterAFall) {
  // Turns off the first button only. Both skills are ready, so after the fall just the second may
  // show a remaining time.
  options._autoSkill_1 = {false, true};
  const SkillQuick *off = PutOnButton(0, 1001), *on = PutOnButton(1, 1021);
  hero().Kill(false);
  hero().ChangeStateIdle(true);
  // Fills health again after the kill, so that the hero fights at full strength.
  status().MaxHp();
  DummyAt(2.3f);
  EXPECT_TRUE(PassUntil([&] { return on->Skill()->_remainTime > 0; }));
  EXPECT_LE(off->Skill()->_remainTime, 0);
}

TEST_F(AutoPlay, StrikesBareHandedThoughASkillIsReady) {
  // The skill on the button is ready, but without a weapon it must not keep the hero from
  // striking. Any loss of health on the dummy will do.
  Wield(0);
  PutOnButton(0, 1001);
  const Monster& dummy = DummyAt(2.3f);
  EXPECT_TRUE(PassUntil([&] { return !dummy.pStatus().pIsHpMax(); }));
}

TEST_F(AutoPlay, AHelpfulSpritePoursForWhoFightsByHand) {
  const auto sprite = std::make_shared<DBGame_tb_player_buff>();
  sprite->buff_id = Buff::GetBuff(EBufType::Bf_AutoPotion)->_key;
  sprite->endTime = 3600;
  // The buff is put into the record first. The broadcast then makes the hero take it over.
  record().buffs.Set(sprite->buff_id, sprite);
  Handler::Broadcast(ObserverSystem::Msg::OnReceivedBuffs());
  PutInBag(1001);
  Pass(0.2f);
  // Automatic battle ends before health drops and before the listener exists, so a potion heard of
  // now is owed to the sprite's buff.
  GameOption::Instance()._isAutoBattle = false;
  const Heard used{EType::OnUseItem};
  SetHpShare(0.2f);
  Pass(0.2f);
  EXPECT_FALSE(used.empty());
}

TEST_F(AutoPlay, GivesWayToThePlayerAndEndsWithItsOption) {
  DummyAt(6);
  Pass(0.5f);
  EXPECT_GT(x(), 2);
  hero().ChangeMoveType(EMoveType::Left);
  // One frame is enough for the player's own input to take over from automatic battle.
  Pass(kFrame);
  EXPECT_EQ(state(), EPlayerState::Walk);

  hero().ChangeMoveType(EMoveType::None);
  GameOption::Instance()._isAutoBattle = false;
  Pass(2 * kFrame);
  EXPECT_EQ(state(), EPlayerState::Idle);
  // Switching the option off takes away the automatic skill but leaves the picking up of dropped
  // items.
  EXPECT_FALSE(buffs().HasBuff(EBufType::Bf_AutoSkill1));
  EXPECT_TRUE(buffs().HasBuff(EBufType::Bf_AutoGetDropItem));
}

}  // namespace
