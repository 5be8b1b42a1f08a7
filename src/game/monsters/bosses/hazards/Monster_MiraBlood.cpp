#include "core/AtStart.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossStates.h"
#include "game/monsters/states/MonsterState_Skill.h"

using namespace engine;

namespace {

// Follows up with her second skill for as long as the hero is stunned.
class MonsterState_MiraBlood_Skill final : public StateOfBoss<BossMonster, MonsterState_Skill> {
  void ChangeStateToNext() override {
    const Player* hero = Player::Instance();
    if (hero && hero->pBuffs().HasBuff(EBufType::Stun))
      StartRoutine(ChangeStateTo_Skill_1());
    else if (!boss().IsDied())
      ChangeTo(EMonsterState::Chase);
  }

  Task<> ChangeStateTo_Skill_1() {
    boss().Perform(ECharacterAnimType::Idle);
    co_await Seconds(0.5f);
    boss()._skillSelected = nullptr;
    ChangeTo(EMonsterState::Skill, boss().SkillAt(1));
  }
};

class MonsterState_MiraBlood_Die final : public MonsterState_Boss_Die {
  void ClearHazards() override {
    for (const auto& storm : All<ColliderEntity_Sandstorm>()) storm->Despawn();
  }
};

// Hangs above her room until her entrance, and fills it with storms, which are her fourth skill.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 storms at the beginning, 3 seconds that a storm lasts, 4 seconds
// between further ones.
class Monster_MiraBlood final : public BossMonster {
  void InitStates() override {
    BossMonster::InitStates();
    SetState<MonsterState_MiraBlood_Skill>(EMonsterState::Skill);
    SetState<MonsterState_MiraBlood_Die>(EMonsterState::Die);
  }

  void TakePlace(const MonsterSpawn&) override {
    StandAtCell(5);
    SetPos(GetPosV2() + Vec2{0, 2.3f});
  }

  // The first storms stand in a row, to the right of the hero.
  void BeginFight() override {
    _fsm.ChangeState(EMonsterState::Idle);
    float x = HeroX() + Around(0.5f, 0.1f);
    for (int32_t left = WholeParam(2); left > 0; --left) {
      x += Around(0.5f, 0.1f);
      GenerateSandstorm(x, DrawLifeTime());
    }
    StartRoutine(CoGenerateSandstorm());
  }

  Task<> CoGenerateSandstorm() {
    return CoEvery(Interval(4), 0.5f, [this] {
      const float lifeTime = DrawLifeTime();
      GenerateSandstorm(DrawX(0.5f), lifeTime);
    });
  }

  void GenerateSandstorm(float x, float lifeTime) {
    const SkillPointer skill = SkillAt(3);
    if (!skill) return;
    auto& storm = ColliderEntityManager::Instance()->Spawn<ColliderEntity_Sandstorm>(EEntityType::Monster);
    storm.Init(Buff::NewUniqueKey(), skill->_baseInfo->_key, _roomID, x, lifeTime);
  }

  float DrawLifeTime() const { return Around(Param(3), 2); }
};

}  // namespace

AT_START { MonsterManager::RegisterClass<Monster_MiraBlood>(99995); }
