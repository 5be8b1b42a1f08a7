#include "game/buffs/BuffActions.h"

#include "app/scenes/Scenes.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "game/party/NetPlayerClient.h"

namespace BuffActions {

bool IsLocalHero(const Character& fighter) { return fighter.pEntityType() == EEntityType::Player; }

std::optional<int32_t> CountMonstersNear(const Character& fighter, float range) {
  const MapRoom* room = fighter.FindRoom();
  if (!room) return std::nullopt;
  const float x = fighter.GetPosV2().x;
  return static_cast<int32_t>(std::ranges::count_if(room->pMonsters(), [&](const Monster* monster) {
    return std::abs(monster->GetPosV2().x - x) < range && !monster->IsDied_EnterPortal();
  }));
}

Lantern::EDarknessLevel DarknessLevel() {
  const Lantern* lantern = Lantern::Instance();
  return lantern ? lantern->pDarknessLevel() : Lantern::EDarknessLevel::None;
}

float DirectionAway(const Character& source, const Character& target) {
  return target.GetPosV2().x < source.GetPosV2().x ? -1 : 1;
}

int32_t RollAttack(const CharacterStatus& status) {
  return engine::Engine::Current().random.RangeInclusive(status.pAttMin_Calculated(), status.pAttMax_Calculated());
}

void GiveHp(Character& hero, int32_t amount) {
  if (NetPlayerClient::pIsNetPlaying())
    NetPlayerClient::Instance().AddPacket_Player_AdjustHP(hero.pClientID(), amount);
  else
    hero.pStatus().AddHp(amount);
}

void GiveMp(Character& hero, int32_t amount) {
  if (NetPlayerClient::pIsNetPlaying())
    NetPlayerClient::Instance().AddPacket_Player_AdjustMP(hero.pClientID(), amount);
  else if (HeroStatus* status = hero.pHeroStatus())
    status->AddMp(amount);
}

ECharacTextType DamageText(const Character& target) {
  return target.IsMonster() ? ECharacTextType::MonsterDamage : ECharacTextType::PlayerDamage;
}

void DealDamage(Character& target, int32_t damage, const DamageNumber& number) {
  if (NetPlayerClient::pIsNetPlaying()) {
    NetPlayerClient::Instance().Add_RP_Damage(target.pEntityType(), target.pClientID(), target.pRoomID(), damage,
                                              number.type, number.seconds, number.direction, number.shakesInRoom);
    return;
  }
  target.ShowText(number.type, std::to_string(damage), number.seconds, number.direction);
  target.Damage(damage);
}

void ShowBurst(Character& target, prefab effect) {
  if (NetPlayerClient::pIsNetPlaying()) {
    NetPlayerClient::Instance().Add_RP_CharacterEffect(target.pEntityType(), target.pClientID(), target.pRoomID(),
                                                       effect, ECharBoneType::Body_Center, false);
  } else {
    target.ShowEffectWithoutReturn(effect, ECharBoneType::Body_Center, false);
  }
}

}  // namespace BuffActions
