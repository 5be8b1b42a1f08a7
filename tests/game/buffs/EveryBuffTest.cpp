#include "engine/audio/AudioSource.h"
#include "engine/graphics/Renderer.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

using Numbers = std::map<std::string, double>;

// All that buffs may change for a while.
Numbers NumbersOf(const Character& fighter) {
  Numbers numbers;
#define NOTE(field) numbers[#field] = status.field
  const CharacterStatus& status = fighter.pStatus();
  NOTE(pHpMax_Calculated()), NOTE(pAttMin_Calculated()), NOTE(pAttMax_Calculated()), NOTE(_att_rate_phy);
  NOTE(_att_rate_mag), NOTE(_def_phy), NOTE(_def_mag), NOTE(_def_rate_phy), NOTE(_def_rate_mag), NOTE(_move_speed_rate);
  NOTE(_skill_anim_speed_rate), NOTE(_pie_rate_phy), NOTE(_pie_rate_mag), NOTE(_pie_rate_reduce_phy);
  NOTE(_pie_rate_reduce_mag), NOTE(pCriChance_Calculated()), NOTE(_cri_dod_chance_rate), NOTE(pAccuracy_Calculated());
  NOTE(_dod_chance), NOTE(_dod_chance_rate), NOTE(_reduce_dot_dmg_rate), NOTE(_resistant_dot), NOTE(_resistant_CC);
  NOTE(_reduce_CC), NOTE(_electricDmgRate), NOTE(_blindMissChance);
  if (fighter.IsHero()) {
    const HeroStatus& status = *fighter.pHeroStatus();
    NOTE(pStrTot()), NOTE(pIntTot()), NOTE(pDexTot()), NOTE(pConTot()), NOTE(pWisTot()), NOTE(pLukTot());
    NOTE(_str_rate), NOTE(_int_rate), NOTE(pMpMax_Calculated()), NOTE(pShieldMax()), NOTE(_default_skill_speed);
    NOTE(_skill_dmg_rate_phy), NOTE(_skill_dmg_rate_mag), NOTE(_skill_cri_chance_rate_phy);
    NOTE(_skill_cri_chance_rate_mag), NOTE(_lukAddCriChance), NOTE(_lukAddDodChance), NOTE(_withstand_chance);
    NOTE(_withstand_reduce_dmg_rate), NOTE(_reduce_dmg_rate), NOTE(_hp_potion_rate), NOTE(_mp_potion_rate);
    NOTE(_food_rate), NOTE(_heal_rate), NOTE(_heal_single_rate), NOTE(_heal_range_rate), NOTE(_add_mp_in_heal);
    NOTE(_item_getting_range_ratio), NOTE(_actiontime_all_reduce_ratio), NOTE(_actiontime_stuff_reduce_ratio);
    NOTE(_mana_zero), NOTE(_cri_chance_fury), NOTE(_reflexInfos.size()), NOTE(_cc_resistant_tough);
    NOTE(_reduce_dot_dmg_rate_calm), NOTE(_is_justics_1_0), NOTE(_is_justics_1_1);
  } else {
    const auto& status = static_cast<const MonsterStatus&>(fighter.pStatus());
    NOTE(_attack_speed_rate);
  }
#undef NOTE
  numbers["is a chicken"] = fighter.pGbjPolymorph() != nullptr;
  numbers["things to see on it"] = fighter.object().GetComponentsInChildren<engine::Renderer>().size();
  numbers["sounds"] = std::ranges::count_if(engine::Engine::Current().FindAll<engine::AudioSource>(),
                                            [](auto* source) { return source->loop && source->IsPlaying(); });
  return numbers;
}

bool HasNoClass(EBufType type) {
  return type <= AbsorbHp || IsBetween(type, Set_StrRate, Set_ReduceCastMp) || type == Bf_Immune_All ||
         type == Bf_DodgeRate || type == Summon_BlackHole || IsBetween(type, Skin_CriChance, Skin_ReduceCastMp);
}

struct EveryBuffTest : BuffTest {
  Monster& monster = MonsterAhead(2);

  EveryBuffTest() { hero().ChangeStateIdle(true); }  // so that crowd control takes hold of it

  // Sets off whatever a buff of `owner` may be waiting for.
  void Fight(Character& owner, Character& enemy) {
    for (SkillInfo* skill : {&blow, &spell}) {
      Tell(Msg::OnPlayerSkill(skill));
      Tell(Msg::OnPlayerSkillEnded(skill));
    }
    Tell(Msg::OnPlayerSkillCri());
    Tell(Msg::OnPlayerDamaged());
    Tell(Msg::OnSkillHit(&owner, &enemy, 0, blow._baseInfo->_key));
    Tell(Msg::OnDamaged(&enemy, &owner, 10));
    Tell(Msg::OnCharacterDodge(EDodgeType::LukDodge, &enemy, &owner));
    Tell(Msg::OnMonsterDodgedDefaultSkill(&monster));
    Tell(Msg::OnCharacterKill(&owner, &enemy));
    Tell(Msg::OnAddedHP_ByPotion(&owner));
    Tell(Msg::OnPlayerLevelUp());
  }

  // Some types are made only from saved records, or not at all: those run outside the list.
  void LetRunAndEnd(EBufType type, Character& owner, Character& enemy) {
    Give(enemy, Bf_Invincibility, {});
    const float chance = type == Perk_17_Star_2_1 ? 0 : 0.5f;  // that one would kill the enemy all the same
    const BuffParameters parameters{chance, 1, 1, 2, 0.1f, 1};
    std::shared_ptr<Buff> buff = Give(owner, type, parameters);
    const bool is_listed = buff != nullptr;
    if (!is_listed) buff = Buff_Creator::Construct({type, *Buff::GetBuff(type), owner.pBuffs(), &owner, parameters});
    ASSERT_TRUE(buff);

    Fight(owner, enemy);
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
      for (int second = 0; second < 3 && NumbersOf(owner) != before; ++second) Pass(1);  // what burns out may do so

      if (status._reduce_CC == 0.7f) {  // the nature of a boss is for life
        status._reduce_CC = born_with._reduce_CC;
        status._reduce_dot_dmg_rate = born_with._reduce_dot_dmg_rate;
        if (type == Ps_GiantRat) status._skill_anim_speed_rate -= 1.5f;
      }
      status.TickDetermination(60);
      for (const auto& [name, value] : NumbersOf(owner)) EXPECT_NEAR(value, before.at(name), 1e-4) << name;
      ASSERT_FALSE(owner.IsDied_EnterPortal() || enemy.IsDied_EnterPortal());
      status.MaxHp();
      enemy.pStatus().MaxHp();
    }
  }
};

TEST_F(EveryBuffTest, LeavesAHeroAsItWas) { TryAllOn(hero(), monster); }
TEST_F(EveryBuffTest, LeavesAMonsterAsItWas) { TryAllOn(monster, hero()); }

}  // namespace
