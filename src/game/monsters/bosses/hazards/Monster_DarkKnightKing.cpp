/*
 * Adds two hazards to a plain boss: black holes, opened by a routine that starts with the fight,
 * and a darkness that is started from outside. The darkness runs as a named routine, so that his
 * death can break it off and bring the picture back.
 */
#include "game/monsters/bosses/hazards/Monster_DarkKnightKing.h"

#include "core/AtStart.h"
#include "game/combat/areas/ColliderEntity_Pulling.h"
#include "game/map/Lantern.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossStates.h"
#include "ui/framework/UIManager.h"

using namespace engine;

namespace {

// Starting and stopping must use the same name, or StopDarkness would miss the routine.
constexpr char kDarknessRoutine[] = "CoDarkness";

class MonsterState_DarkKnightKing_Die final : public StateOfBoss<Monster_DarkKnightKing, MonsterState_Boss_Die> {
  void ClearHazards() override {
    for (const auto& hole : All<ColliderEntity_BlackHole>()) hole->Despawn();
    boss().StopDarkness();
  }
};

}  // namespace

void Monster_DarkKnightKing::InitStates() {
  BossMonster::InitStates();
  SetState<MonsterState_DarkKnightKing_Die>(EMonsterState::Die);
}

void Monster_DarkKnightKing::BeginFight() {
  BossMonster::BeginFight();
  StartRoutine(CoEvery(Interval(2), 1, [this] { DoBlackHole_1(); }), "CoBlack");
}

void Monster_DarkKnightKing::DoBlackHole_2(float x) {
  auto& hole = ColliderEntityManager::Instance()->Spawn<ColliderEntity_BlackHole>(EEntityType::Monster);
  hole.Init(*this, _roomID, {x, Room()->GetPos_CenterBottom().y, object().Position().z});
}

void Monster_DarkKnightKing::DoDarkness() { StartRoutine(CoDarkness(), kDarknessRoutine); }

void Monster_DarkKnightKing::StopDarkness() {
  StopRoutine(kDarknessRoutine);
  // A routine stopped halfway never reaches its own FadeIn, and the screen would stay black
  // without this one.
  UIManager::Instance()->FadeIn(0.1f, true);
}

Task<> Monster_DarkKnightKing::CoDarkness() {
  constexpr float kAllOil = 600;
  UIManager::Instance()->FadeOut(0.5f, true);
  co_await Seconds(0.5f);
  // The oil goes once the screen has had its half second to darken.
  if (Lantern* lantern = Lantern::Instance()) lantern->SubOil(kAllOil, true);
  co_await Seconds(1.5f);
  UIManager::Instance()->FadeIn(0.5f, true);
}

AT_START { MonsterManager::RegisterClass<Monster_DarkKnightKing>(109995); }
