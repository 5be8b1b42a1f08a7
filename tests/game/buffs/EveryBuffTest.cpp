#include "game/combat/areas/ColliderEntityManager.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

bool IsBetween(EBufType type, EBufType first, EBufType last) { return first <= type && type <= last; }

bool HasNoClass(EBufType type) {
  return type <= AbsorbHp || IsBetween(type, Set_StrRate, Set_ReduceCastMp) || type == Bf_Immune_All ||
         type == Bf_DodgeRate || type == Summon_BlackHole || IsBetween(type, Skin_CriChance, Skin_ReduceCastMp);
}

struct EveryBuffTest : BuffTest {
  Monster& monster = MonsterAhead(2);

  EveryBuffTest() { hero().ChangeStateIdle(true); }  // so that crowd control takes hold of it

  // Some types are made only from saved records, or not at all: those run outside the list.
  void LetRunAndEnd(EBufType type, Character& owner, Character& enemy) {
    Give(enemy, Bf_Invincibility, {});
    const float chance = type == Perk_17_Star_2_1 ? 0 : 0.5f;  // that one would kill the enemy all the same
    const BuffParameters parameters{chance, 1, 1, 2, 0.1f, 1};
    std::shared_ptr<Buff> buff = Give(owner, type, parameters);
    const bool is_listed = buff != nullptr;
    if (!is_listed) buff = Buff_Creator::Construct({type, *Buff::GetBuff(type), owner.pBuffs(), &owner, parameters});
    ASSERT_TRUE(buff);

    SetOff(owner, enemy);
    Pass(0.25f);
    if (!is_listed) buff->Tick(), buff->OnDestroy();
    owner.pBuffs().Clear();
    enemy.pBuffs().Clear();
    EXPECT_FALSE(Handler::HasListner(buff.get()));
  }

  void TryAllOn(Character& owner, Character& enemy) {
    for (const auto* row : Table_Buff::_list) {
      const EBufType type = row->_type;
      if (HasNoClass(type)) continue;
      SCOPED_TRACE("buff type " + std::to_string(row->_key));
      CharacterStatus& status = owner.pStatus();
      const CharacterStatus born_with = status;
      const Numbers before = NumbersOf(owner);

      LetRunAndEnd(type, owner, enemy);
      ColliderEntityManager::Instance()->DespawnAll();
      status.MaxHp();  // a monster that is whole has no bar
      enemy.pStatus().MaxHp();
      for (int second = 0; second < 3 && NumbersOf(owner) != before; ++second) Pass(1);  // what burns out may do so

      if (status._reduce_CC == 0.7f) {  // the nature of a boss is for life
        status._reduce_CC = born_with._reduce_CC;
        status._reduce_dot_dmg_rate = born_with._reduce_dot_dmg_rate;
        if (type == Ps_GiantRat) status._skill_anim_speed_rate -= 1.5f;
      }
      status.TickDetermination(60);
      for (const auto& [name, value] : NumbersOf(owner)) EXPECT_NEAR(value, before.at(name), 1e-4) << name;
      ASSERT_FALSE(owner.IsDied_EnterPortal() || enemy.IsDied_EnterPortal());
    }
  }
};

TEST_F(EveryBuffTest, LeavesAHeroAsItWas) { TryAllOn(hero(), monster); }
TEST_F(EveryBuffTest, LeavesAMonsterAsItWas) { TryAllOn(monster, hero()); }

}  // namespace
