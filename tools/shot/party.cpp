// The avatars of a party with their plates, beside the hero in a dungeon.
#include "data/records/NewRecords.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/party/RoomMember.h"
#include "game/party/avatars/NetPlayerInfo.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "tools/shot/Sample.h"

namespace {

NetPlayer& BringMember(int32_t index, EClass hero_class, int32_t weapon, float hp_share) {
  const auto record = MakeNewHero(100 + index, "Member", hero_class);
  NetPlayerClient::Member member;
  member._id = record->id;
  member._clientID = std::to_string(index);
  member._dbStat = record->GetDBStat();
  member._decos = record->GetDeco();
  member._equips[0] = std::make_shared<EquipInfo>(weapon);

  const Player& hero = *Player::Instance();
  // The avatar takes its team, room and place from the hero, so a hero must already stand in the
  // dungeon. The script of the sample enters one first.
  NetPlayer& avatar = *NetPlayerManager::Instance()->Spawn(member, hero.pTeam());
  avatar._memberIndex = index;
  avatar.pNetPlayerInfo()->Init(&avatar);
  avatar.SetMapRoom(hero.pRoomID());
  avatar.SetPos(hero.GetPosV2() + engine::Vec2{0.45f * static_cast<float>(index), 0});
  // The synchronised x is set to the place where the avatar now stands, so that the two agree from
  // the start.
  avatar._synchronizeInfo._x = avatar.GetPosV2().x;
  // The share is taken of the avatar's own health and rounded down: 0.4 of 251 gives 100.
  avatar.SynchronizeHP(FloorToInt(hp_share * static_cast<float>(avatar.pStatus()._hp)));
  return avatar;
}

void ShowParty(UIManager&) {
  BringMember(1, EClass::Wizard, 11410, 0.4f).ShowPortalIcon(true);
  NetPlayer& knight = BringMember(2, EClass::Knight, 11400, 0.1f);
  knight.ShowInteractionIcon(true);
  knight._isChoicingReiveScroll = true;
}

}  // namespace

static Sample party("Hero:party", "do village\nenter 6001\nrun Game\nwait 1", ShowParty);
