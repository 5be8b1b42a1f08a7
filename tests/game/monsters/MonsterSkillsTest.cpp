#include "app/assets/ResourceManager.h"
#include "engine/core/Log.h"
#include "game/combat/skills/SkillInfo.h"
#include "tests/game/Arena.h"

namespace {

// Casts the skills of every monster at a hero who outlives them, at so many frames a second.
struct MonsterSkillsTest : Arena, testing::WithParamInterface<int>, ObserverSystem::Listener {
  MonsterSkillsTest() {
    for (const EType type : {EType::OnDamaged, EType::OnCharacterDodge})
      ObserverSystem::Handler::RegListner(this, type);
    DungeonInfo::Instance()._monPowerRate = 100;  // so that every blow gets through
  }
  void OnEvent(const ObserverSystem::Msg::Base&) override { ++blows; }

  void Frame() {
    hero().pStatus()._hp = 1'000'000;
    hero().pBuffs().Remove_WithType(EBufType::Stun);  // a boss would follow up on it
    engine.Advance(1.0 / GetParam());
  }
  bool FramesUntil(float seconds, const std::function<bool()>& condition) {
    for (int frames = 0; frames < seconds * GetParam() && !condition(); ++frames) Frame();
    return condition();
  }
  static bool AreEffectsBack() {
    return std::ranges::none_of(ResourceManager::Instance().pTransPool().Children(), &engine::SceneObject::IsActive);
  }

  // The hero stands as far away as the monster would cast it from.
  void Cast(int32_t monster_key, size_t index) {
    hero().pBuffs().Remove_Debuffs();
    hero().ChangeStateWaiting();
    hero().SetPos(2, room().GetPos_Bottom());
    Monster& monster = MonsterAt(4, monster_key);
    if (!monster.pFsm().GetState(EMonsterState::Chase)) return MonsterManager::Instance()->Clear();  // it never casts
    const auto skill = monster._skills[index];
    const SkillInfo::ActiveRow& row = *skill->_activeInfo;
    SCOPED_TRACE(row._key);
    monster.SetPos(4 - monster.Gap(&hero()) + std::min(row._range, 3.0f) - 0.01f, room().GetPos_Bottom());
    const float start_x = monster.GetPosV2().x;
    blows = 0;

    monster.DoSkill(row._key, -1);
    EXPECT_EQ(monster.CurAnimType(), ECharacterAnimType::Skill);
    EXPECT_EQ(skill->_curCoolTime, 0);
    bool has_moved = false, has_buff = false;
    EXPECT_TRUE(FramesUntil(8, [&] {
      const bool is_over = monster.GetCurrentStateId() != EMonsterState::Skill;
      has_moved |= !is_over && monster.GetPosV2().x != start_x;
      has_buff |= monster.pBuffs().HasBuff(row._self_buf[0]);
      return is_over;
    }));
    monster.ChangeStateWaiting();
    EXPECT_EQ(has_moved, std::ranges::any_of(row._ani_move, [](float speed) { return speed != 0; }));
    EXPECT_EQ(has_buff, row._self_buf[0] != EBufType::None);
    // A skill without weight is never cast like this: it only lends its numbers to a boss's own move.
    const bool strikes = row._att_type != EAttType::None && skill->_weight > 0;
    EXPECT_TRUE(!strikes || FramesUntil(3, [this] { return blows > 0; }))
        << "its range is " << row._range << ", its reach " << Reach(monster, row);

    EXPECT_TRUE(FramesUntil(8, [this] { return hits().CountRecords() == 0; }));
    MonsterManager::Instance()->Clear();
    ColliderEntityManager::Instance()->DespawnAll();
  }

  // The widest gap over which the box of a skill still touches the hero.
  float Reach(const Monster& monster, const SkillInfo::ActiveRow& row) const {
    const auto* hit = row._hit_type == EHitType::Range ? Table_Skill_HitRange::GetItem(row._hit_id) : nullptr;
    if (!hit) return 0;
    const float beyond_body = monster.pBox_Body().min_x - monster.GetBox(hit->_hit_collider).min_x;
    return beyond_body + hero().pBox_Def().max_x - hero().pBox_Body().max_x;
  }

  int32_t blows = 0;
};

TEST_P(MonsterSkillsTest, EachDoesWhatItsRowSaysAndLeavesNothingBehind) {
  const engine::LogCapture log;
  std::set<int32_t> cast;
  for (const auto* row : Table_Character_Monster::_list) {
    SCOPED_TRACE(row->_key);
    size_t index = 0;
    for (const int32_t key : row->_aSkill)
      if (key != 0 && cast.insert(key).second) Cast(row->_key, index++);
  }
  hero().pBuffs().Remove_Debuffs();
  EXPECT_TRUE(FramesUntil(10, AreEffectsBack));
  EXPECT_FALSE(log.Contains("not found")) << testing::PrintToString(log.Lines());
}

INSTANTIATE_TEST_SUITE_P(FramesASecond, MonsterSkillsTest, testing::Values(30, 60), testing::PrintToStringParamName());

}  // namespace
