#pragma once
#include "game/dungeon/DungeonInfo.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/party/RoomMember.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "tests/game/Arena.h"

// The arena with the avatar of a second member in it, Maren, who stands at x = 4.
struct InParty : Arena {
  static constexpr int32_t kStaff = 11210, kFireSkill = 22102;
  static constexpr int32_t kStairs = 209, kPlainDoor = 210;

  // Notes the types of the events that it is registered for.
  struct Ear : ObserverSystem::Listener {
    Ear(std::initializer_list<EType> types) {
      for (const EType type : types) ObserverSystem::Handler::RegListner(this, type);
    }
    void OnEvent(const ObserverSystem::Msg::Base& msg) override { heard.push_back(msg._type); }
    std::vector<EType> heard;
  };

  InParty() {
    engine.Create("Party").AddComponent<MapObjectManager>();
    engine.Create("Party").AddComponent<NetPlayerManager>();
    engine.On(engine::Phase::LateFrame, [] { avatars().Tick(); });
    maren = &Bring(MemberNamed("maren", 2));
  }

  static NetPlayerManager& avatars() { return *NetPlayerManager::Instance(); }

  static NetPlayerClient::Member MemberNamed(const std::string& name, int32_t id) {
    const auto record = MakeNewHero(id, name, EClass::Wizard);
    NetPlayerClient::Member member;
    member._id = id;
    member._clientID = member._name = name;
    member._dbStat = record->GetDBStat();
    member._decos = record->GetDeco();
    member._equips[0] = std::make_shared<EquipInfo>(kStaff);
    return member;
  }

  NetPlayer& Bring(const NetPlayerClient::Member& member) {
    NetPlayer& avatar = *avatars().Spawn(member, hero().pTeam());
    avatar.SetMapRoom(0);
    avatar.SetPos(avatar._synchronizeInfo._x = 4, room().GetPos_Bottom());
    while (!avatar.Entered().Done()) engine.Advance(0);
    return avatar;
  }

  // Adds a room above the others, and a door that leads from cell `cell` of room 0 to its cell 3.
  Door& DoorToNewRoom(int32_t door_key, int32_t cell, int32_t depth = 0) {
    const int32_t id = Map::Instance()->pRoomCount();
    const auto built = Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 20, depth, 1, 0, false, false, false,
                                                {0, 2.0f * static_cast<float>(id)});
    PassUntil([&] { return built.Done(); });
    const auto door = MapObjectManager::Instance()->SpawnDoor(door_key, 0, cell, id, 3, false);
    PassUntil([&] { return door.Done(); });
    return *door.Result().value();
  }

  float x() const { return maren->GetPosV2().x; }
  EPlayerState state() const { return maren->GetCurrentStatePlayer(); }
  // Lets frames pass until Maren has left that state.
  void PassWhile(EPlayerState lasting) {
    EXPECT_EQ(state(), lasting);
    EXPECT_TRUE(PassUntil([&] { return state() != lasting; }));
  }
  bool Shows(std::string_view sign) const { return maren->object().FindDeep(sign)->IsActiveInScene(); }

  NetPlayer* maren = nullptr;
};
