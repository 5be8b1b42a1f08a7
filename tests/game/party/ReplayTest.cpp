/*
 * Feeds messages in JSON to NetPlayerClient::ParseMessage and checks what they do to avatars,
 * monsters, shots, areas and doors. A message has a "list" of entries, each with its type under
 * "ak" or "rk", and may carry a command under "cmd" too. The replay has to cope with whatever
 * arrives: a bad entry is dropped and the next one is handled. Monsters and moves take frames to
 * show, so several tests let time pass before they look.
 */
#include "engine/value/Json.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/party/messages/PacketHandlers.h"
#include "tests/game/party/InParty.h"
#include "ui/framework/panels/UIPanel_Loading.h"

namespace {

using NetRooms::PacketType;

struct Replay : InParty {
  // The text must be a well-formed JSON object, as the result is unwrapped without a check.
  static engine::ValueMap MapOf(std::string_view json) { return *engine::ReadJson(json).value().Map(); }
  static void RoomSends(std::string_view json) { NetPlayerClient::Instance().ParseMessage(MapOf(json)); }
  // Wraps one entry in a list. `fields` are JSON members without braces, such as "i": "8", and
  // must not be empty, because a comma is put before them.
  static void RoomSends(PacketType type, const std::string& fields) {
    RoomSends(R"({"list": [{"rk": )" + std::to_string(static_cast<int32_t>(type)) + ", " + fields + "}]}");
  }
  static ColliderEntity* Area(const std::string& id) {
    return ColliderEntityManager::Instance()->GetColliderEntity(id);
  }

  void BringBoss(int32_t room_id) {
    const DungeonInfo::MonsterInfo info{._tableInfo = Table_Character_Monster::GetItem(19991), ._level = 1};
    MonsterManager::Instance()->Spawn(info, room_id, -1, 6, 0, false);
    // A failed ASSERT leaves only this helper; the calling test goes on.
    ASSERT_TRUE(PassUntil([] { return !MonsterManager::Instance()->pBosses().empty(); }));
  }
};

TEST_F(Replay, ABadEntryIsSkippedAndTheRestGoesOn) {
  const Ear ear{EType::OnAddedMonsterOnNet, EType::OnStageClearAsked, EType::OnStageClearAnswered,
                EType::OnStageClearComplete, EType::OnNetClientFinish};
  NetPlayerClient::Instance()._channelType = EChannelType::Arena_1vs1;
  // Only the last four entries are good, and each raises one of the expected events in turn.
  // Before them come a missing type, a type under the wrong key, missing or mistyped fields, a
  // number too large and a door in a room that does not exist. Numbers written as text, like "31",
  // are accepted. The finish command lacks its losers and is dropped, but the list beside it is
  // still read.
  RoomSends(R"({"cmd": "finish", "winners": [], "list": [
      7, {}, {"rk": "x"}, {"rk": 85}, {"rk": 35}, {"ak": 19}, {"rk": 18, "mid": "1"}, {"ak": 31, "i": "a", "t": 1},
      {"rk": 31, "i": "a"}, {"rk": 31, "i": [], "t": 1}, {"rk": 31, "i": "a", "t": 1e12}, {"rk": 34, "r": 9, "c": 0},
      {"ak": 18, "mid": 5}, {"rk": "31", "i": "a", "t": "1"}, {"rk": 32, "i": "a", "t": 2},
      {"rk": 33, "i": "a", "c": "False", "t": 1}]})");
  RoomSends(R"({"list": 3})");
  EXPECT_EQ(ear.heard, (std::vector{EType::OnAddedMonsterOnNet, EType::OnStageClearAsked, EType::OnStageClearAnswered,
                                    EType::OnStageClearComplete}));
}

// Every type of entry, with all its keys holding the same value.
TEST_F(Replay, NoValueHarmsAnyHandler) {
  // Some handlers do nothing without a boss, so one is there to let them run to their end.
  BringBoss(0);
  constexpr const char* kKeys[] = {
      "0",  "1",  "2",  "3",  "4",  "5",  "6", "7",  "8",   "9",   "a",  "ab", "b",  "bl", "c",   "ci", "cr", "ct",
      "d",  "d1", "d2", "dd", "di", "dt", "e", "ep", "f",   "h",   "id", "k",  "ky", "l",  "mid", "o",  "po", "pp",
      "ro", "s",  "s2", "s3", "sa", "sk", "t", "ti", "s2v", "s3v", "tr", "tt", "v",  "wc", "ws",  "x",  "y"};
  // Sends one entry and tells whether it got through, judged by the word "skipped" in the log. The
  // keys "i" and "r" are not in kKeys, so they keep a real avatar and room 0 and the handler gets
  // past its first lookups.
  const auto send = [&](int32_t type, const engine::Value& value) {
    engine::ValueMap entry{{type < 27 ? "ak" : "rk", type}, {"i", value.IsNothing() ? value : "maren"}, {"r", 0}};
    for (const char* key : kKeys) entry[key] = value;
    const engine::LogCapture log;
    NetPlayerClient::Instance().ParseMessage({{"list", engine::ValueList{entry}}});
    Pass(kFrame);
    return !log.Contains("skipped");
  };
  int32_t handlers = 0;
  for (int32_t type = 1; type <= 84; ++type) {
    const bool is_handled = NetRooms::HandlerOf(static_cast<PacketType>(type));
    handlers += is_handled;
    // Without values a handled type must be skipped, so send gives false where is_handled is true.
    // A type without a handler is passed over and logs no skip.
    EXPECT_NE(send(type, {}), is_handled) << type;
    const bool wants_more = type == 27 || type == 34 || type == 47 || type == 52;  // a plan, a door, an obstacle
    EXPECT_NE(send(type, 1), wants_more) << type;
    // The outcome of these does not matter, only that the game survives them: six awkward values
    // for each of 84 types.
    for (const engine::Value& value :
         engine::ValueList{-1, INT32_MAX, INT32_MIN, 3e38, std::nan(""), engine::ValueList{}})
      send(type, value);
  }
  // Has to be changed whenever a handler is added or removed.
  EXPECT_EQ(handlers, 51);
}

TEST_F(Replay, TheFirstWholePlanHolds) {
  DungeonSpawnInfo& plan = DungeonSpawnInfo::Instance();
  // A room that is no object spoils the whole plan, so it is not marked as finished and a later
  // one can still be taken.
  RoomSends(PacketType::SpawnInfo, R"("ro": [1], "po": [])");
  EXPECT_FALSE(plan._isFinished);
  RoomSends(PacketType::SpawnInfo,
            R"("ro": [{"ce": "12", "ms": [{"id": "1", "r": 0, "ky": 10001}]}], "po": ["maren"])");
  // This plan is well formed but comes too late: the one room with 12 cells stays.
  RoomSends(PacketType::SpawnInfo, R"("ro": [{"ce": 5}, {"ce": 5}], "po": [])");
  ASSERT_EQ(plan._rooms.size(), 1u);
  EXPECT_EQ(plan._rooms[0]._cellCount, 12);
  EXPECT_EQ(plan._rooms[0]._monsters.at(0)._key, kPudding);
}

TEST_F(Replay, SpawnsAMonsterUnderItsId) {
  RoomSends(PacketType::MonsterSpawn_2,
            R"("ky": 10001, "id": "40", "r": 0, "l": 3, "x": 6, "d": -1, "s": true, "sk": "", "sa": false)");
  // The id came as the text "40" and is looked up as a number.
  ASSERT_TRUE(PassUntil([] { return MonsterManager::Instance()->GetMonster(40) != nullptr; }));
  EXPECT_EQ(MonsterManager::Instance()->GetMonster(40)->pStatus()._level, 3);
}

TEST_F(Replay, EndsAShotByItsId) {
  const auto& skills = Table_Skill_Active::_list;
  // Takes the first projectile skill in the table, which must have at least one.
  const auto* skill = *std::ranges::find(skills, EHitType::Projectile, &Table_Skill_Active::Values::_hit_type);
  ProjectileManager& shots = *ProjectileManager::Instance();
  shots.Spawn("7", *maren, *skill, *Table_Skill_HitProjectile::GetItem(skill->_hit_id), 0, {4, 0.2f}, 1, false, false);
  RoomSends(PacketType::ProjectileDestroy, R"("i": "8")");
  EXPECT_TRUE(shots.GetProjectile("7"));
  RoomSends(PacketType::ProjectileDestroy, R"("i": "7")");
  EXPECT_FALSE(shots.GetProjectile("7"));
}

TEST_F(Replay, ADoorTakesThePartyToTheBossOnce) {
  DoorToNewRoom(kStairs, 5);
  // Room 1 exists only once the door has been made, so the boss comes second.
  BringBoss(1);
  const Ear ear{EType::OnChangeStartedNetPlayerMapRoom, EType::OnBossRoomEnter};
  RoomSends(PacketType::Door, R"("r": 0, "c": 5)");
  // The same door again must neither move anyone nor repeat the two events.
  RoomSends(PacketType::Door, R"("r": 0, "c": 5)");
  Pass(0.6f);
  EXPECT_EQ(std::pair(hero().pRoomID(), maren->pRoomID()), std::pair(1, 1));
  EXPECT_EQ(ear.heard, (std::vector{EType::OnChangeStartedNetPlayerMapRoom, EType::OnBossRoomEnter}));
}

TEST_F(Replay, AnAvatarDoesWhatItsPlayerDid) {
  RoomSends(PacketType::PortalIcon, R"("i": "maren", "s": 1)");
  EXPECT_TRUE(Shows("_portalIcon"));
  // "True" as text counts like the 1 above, and this icon takes the place of the portal's.
  RoomSends(PacketType::InteractionIcon, R"("i": "maren", "s": "True")");
  EXPECT_TRUE(Shows("_interactionIcon") && !Shows("_portalIcon"));

  RoomSends(PacketType::Skill, R"("i": "maren", "k": 22102, "d": 1, "c": false, "a": 1)");
  // The one to be stopped is named under "c", so "i" has no effect here and the skill goes on.
  RoomSends(PacketType::skillCancel, R"("i": "maren", "c": "nobody")");
  EXPECT_EQ(state(), EPlayerState::Skill);
  RoomSends(PacketType::skillCancel, R"("c": "maren")");
  EXPECT_TRUE(maren->IsIdle());

  // The 77 under "2" becomes the id of the obstacle left in the room, by which the later entries
  // find it.
  RoomSends(PacketType::Skill_Theotherself,
            R"("i": "maren", "0": 6, "1": 0, "2": 77, "3": 0, "4": 0, "5": 0, "6": 0, "7": 0, "8": 0, "9": 0, "d": 1)");
  EXPECT_TRUE(maren->pBuffs().HasBuff(EBufType::Bf_Disappear));
  ASSERT_EQ(room().pObstacles().size(), 1u);
  // Neither a dodge by 77 nor damage to the unknown 78 may remove the obstacle. Only the damage to
  // 77 does, and it takes some frames to vanish.
  RoomSends(PacketType::CE_Dodge, R"("i": 77, "r": 0)");
  RoomSends(PacketType::Damage_CE, R"("i": 78, "r": 0, "d": 99999, "s": true, "e": 0)");
  EXPECT_TRUE(room().HasObstacle());
  RoomSends(PacketType::Damage_CE, R"("i": 77, "r": 0, "d": 99999, "s": true, "e": 0)");
  EXPECT_TRUE(PassUntil([&] { return !room().HasObstacle(); }, 2));
}

TEST_F(Replay, TrapsNeedABossAndSandstormsDoNot) {
  // Ends right after "i": so that each use can append its own id as a number; the areas are then
  // found under the same id as text.
  const std::string trap = R"("r": 0, "x": 6, "d1": 1, "d2": 2, "d": -1, "pp": 1, "i": )";
  RoomSends(PacketType::Creationist_TrapElectric, trap + "1");
  EXPECT_FALSE(Area("1"));
  RoomSends(PacketType::Mirablood_Sandstorm, R"("i": "storm", "r": 0, "x": 5, "s": 999954, "t": 60)");
  // From 5 to 6 at speed 2 takes half a second, so it has arrived after 0.6.
  RoomSends(PacketType::Mirablood_Sandstorm_Move, R"("i": "storm", "d": 1, "s": 2, "x": 6)");
  Pass(0.6f);
  EXPECT_NEAR(Area("storm")->GetPosV2().x, 6, 0.05f);
  // Its disappearance is checked in the last line, together with that of trap 1.
  RoomSends(PacketType::Mirablood_Sandstorm_Despawn, R"("i": "storm")");

  BringBoss(0);
  RoomSends(PacketType::Creationist_TrapElectric, trap + "1");
  RoomSends(PacketType::Creationist_TrapBurn, trap + "2");
  RoomSends(PacketType::Creationist_PoisonCloud, trap + "3");
  EXPECT_TRUE(Area("1") && Area("2") && Area("3"));
  RoomSends(PacketType::Creationist_TrapElectricExplosion, R"("i": 1)");
  EXPECT_TRUE(PassUntil([] { return !Area("1") && !Area("storm"); }));
}

TEST_F(Replay, ABlowIsOnlyShown) {
  // The blow carries 12 damage, yet the hero's hit points stay full: the events are raised for
  // display, and a missing target is allowed.
  const engine::ValueMap blow = MapOf(R"({"d": 12, "c": 1, "ab": 3, "bl": true, "ws": false, "dt": 1, "dd": 1, "di": 1,
      "e": 1368, "ep": 0, "s": 0, "s2": 0, "s3": 0, "s2v": 1, "s3v": 1})");
  const Ear ear{EType::OnDamaged, EType::OnPlayerDamaged};
  ShowSkillDamage(NetRooms::RoomEntry(blow), maren, nullptr);
  ShowSkillDamage(NetRooms::RoomEntry(blow), maren, &hero());
  EXPECT_EQ(ear.heard, (std::vector{EType::OnDamaged, EType::OnPlayerDamaged}));
  EXPECT_TRUE(hero().pStatus().pIsHpMax());
}

TEST_F(Replay, CommandsCountOnlyInADuel) {
  const Ear ear{EType::OnNetClientFinish};
  // The duel comes last, so the commands after the loop are sent in the one channel that heeds
  // them. They are malformed and must not add a second event.
  for (const EChannelType channel : {EChannelType::Party, EChannelType::Arena_NvsN, EChannelType::Arena_1vs1}) {
    NetPlayerClient::Instance()._channelType = channel;
    RoomSends(R"({"cmd": "finish", "winners": [], "losers": []})");
  }
  RoomSends(R"({"cmd": "finish", "winners": [3]})");
  RoomSends(R"({"cmd": "player_added", "client_id": "a", "options": 3})");
  EXPECT_EQ(ear.heard.size(), 1u);

  RoomSends(R"({"cmd": "waiting_player", "waiting_player": "4"})");
  EXPECT_EQ(UIPanel_Loading::waiting_player(), 4);
  RoomSends(R"({"cmd": "waiting_player", "waiting_player": "many"})");
  // Text that is no number sets the count to 0 and does not leave the earlier 4 standing.
  EXPECT_EQ(UIPanel_Loading::waiting_player(), 0);
}

}  // namespace
