/*
 * Supplies the buff tests with a prepared arena and a way to compare a fighter before and after.
 * NumbersOf flattens a status into a map from names to numbers, so two snapshots can be compared
 * as wholes or entry by entry. BuffTest starts with a hero whose buffs are cleared, and its
 * helpers place sturdy monsters, light a lantern and give buffs. SetOff then broadcasts the events
 * that buffs may listen for, and TypesOn reads back what a fighter carries.
 */
#pragma once
#include "core/Messages.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/LayoutFiles.h"
#include "game/buffs/Buff_Creator.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/Lantern.h"
#include "tests/game/Arena.h"

using namespace ObserverSystem;
using enum EBufType;

using Numbers = std::map<std::string, double>;

// All that buffs may change for a while.
inline Numbers NumbersOf(const Character& fighter) {
  Numbers numbers;
// The text of the argument becomes the key, so a call is stored with its parentheses, as
// "pHpMax_Calculated()". The macro reads whichever variable named `status` is in scope.
#define NOTE(field) numbers[#field] = status.field
  const CharacterStatus& status = fighter.pStatus();
  NOTE(pHpMax_Calculated()), NOTE(pAttMin_Calculated()), NOTE(pAttMax_Calculated()), NOTE(_att_rate_phy);
  NOTE(_att_rate_mag), NOTE(_def_phy), NOTE(_def_mag), NOTE(_def_rate_phy), NOTE(_def_rate_mag), NOTE(_move_speed_rate);
  NOTE(_skill_anim_speed_rate), NOTE(_pie_rate_phy), NOTE(_pie_rate_mag), NOTE(_pie_rate_reduce_phy);
  NOTE(_pie_rate_reduce_mag), NOTE(pCriChance_Calculated()), NOTE(_cri_dod_chance_rate), NOTE(pAccuracy_Calculated());
  NOTE(_dod_chance), NOTE(_dod_chance_rate), NOTE(_reduce_dot_dmg_rate), NOTE(_resistant_dot), NOTE(_resistant_CC);
  NOTE(_reduce_CC), NOTE(_electricDmgRate), NOTE(_blindMissChance);
  if (fighter.IsHero()) {
    // Hides the outer `status` on purpose of the macro: from here NOTE reads the hero's own
    // fields.
    const HeroStatus& status = *fighter.pHeroStatus();
    NOTE(pStrTot()), NOTE(pIntTot()), NOTE(pDexTot()), NOTE(pConTot()), NOTE(pWisTot()), NOTE(pLukTot());
    NOTE(_str_rate), NOTE(_int_rate), NOTE(pMpMax_Calculated()), NOTE(pShieldMax()), NOTE(_default_skill_speed);
    NOTE(_skill_dmg_rate_phy), NOTE(_skill_dmg_rate_mag), NOTE(_skill_cri_chance_rate_phy);
    NOTE(_skill_cri_chance_rate_mag), NOTE(_lukAddCriChance), NOTE(_lukAddDodChance), NOTE(_withstand_chance);
    NOTE(_withstand_reduce_dmg_rate), NOTE(_reduce_dmg_rate), NOTE(_hp_potion_rate), NOTE(_mp_potion_rate);
    NOTE(_food_rate), NOTE(_heal_rate), NOTE(_heal_single_rate), NOTE(_heal_range_rate), NOTE(_add_mp_in_heal);
    NOTE(_item_getting_range_ratio), NOTE(_actiontime_all_reduce_ratio), NOTE(_actiontime_stuff_reduce_ratio);
    NOTE(_mana_zero), NOTE(_cri_chance_fury), NOTE(_reflexInfos.size()), NOTE(_cc_resistant_tough);
    NOTE(_reduce_dot_dmg_rate_calm), NOTE(_is_justics_1_0), NOTE(_is_justics_1_1), NOTE(pCriDmgRate_Calculated());
    NOTE(pCriDodChance_Calculated()), NOTE(_cri_dmg_reduce_rate), NOTE(_reduce_skill_time_rate);
    NOTE(_reduce_skill_mp_rate);
  } else {
    // The cast relies on a fighter that is not a hero having a MonsterStatus.
    const auto& status = static_cast<const MonsterStatus&>(fighter.pStatus());
    NOTE(_attack_speed_rate);
  }
#undef NOTE
  numbers["is a chicken"] = fighter.pGbjPolymorph() != nullptr;
  numbers["things to see on it"] = fighter.object().GetComponentsInChildren<engine::Renderer>().size();
  // Counts over the whole engine, not just this fighter. One-shot sounds are left out because they
  // end by themselves, while a loop that outlives its buff shows up as a difference.
  numbers["sounds"] = std::ranges::count_if(engine::Engine::Current().FindAll<engine::AudioSource>(),
                                            [](auto* source) { return source->loop && source->IsPlaying(); });
  return numbers;
}

inline void Tell(const Msg::Base& msg) { Handler::Broadcast(msg); }

// The arena, with a hero who keeps still and has no buffs yet, and monsters who can take a lot.
struct BuffTest : Arena {
  SkillInfo blow{1}, spell{2071};

  BuffTest() {
    hero().ChangeStateWaiting();
    hero().pBuffs().Clear();
  }

  HeroStatus& stats() const { return *hero().pHeroStatus(); }
  // The refresh comes first and the buffs are applied again on top of its result, so a caller may
  // change the saved stats and still keep the buffs' share.
  void RebuildStats() const {
    stats().Refresh({}, &record());
    hero().pBuffs().Reapply();
  }
  Monster& MonsterAhead(float distance) {
    Monster& monster = MonsterAt(hero().GetPosV2().x + distance);
    // Maximum and current health are raised together, so the monster starts whole.
    monster.pStatus()._hp_max = monster.pStatus()._hp = 100'000;
    return monster;
  }
  void LightLantern(float oil) {
    engine::Instantiate(engine.Get<engine::LayoutFiles>().Read("<Object><HeroLantern/></Object>", "test").root());
    Lantern& lantern = *Lantern::Instance();
    lantern.Init();
    // Takes away the difference to the wanted amount: with 1000 in the lantern and 300 wanted, 700
    // is subtracted.
    lantern.SubOil(lantern.pOil() - oil, true);
  }

  // Gives a fighter a buff, as its own caster.
  static std::shared_ptr<Buff> Give(Character& fighter, EBufType type, const BuffParameters& parameters) {
    // The result can be null, as when the type has no row, so callers that are unsure must test
    // it.
    return fighter.pBuffs().Add({}, type, parameters, &fighter);
  }
  // Sets off whatever a buff of `owner` may be waiting for.
  void SetOff(Character& owner, Character& enemy) {
    for (SkillInfo* skill : {&blow, &spell}) {
      Tell(Msg::OnPlayerSkill(skill));
      Tell(Msg::OnPlayerSkillEnded(skill));
    }
    Tell(Msg::OnPlayerSkillCri());
    Tell(Msg::OnPlayerDamaged());
    // The owner stands first in the hit and second in the damage and the dodge below, so it takes
    // part on both sides of a fight.
    Tell(Msg::OnSkillHit(&owner, &enemy, 0, blow._baseInfo->_key));
    Tell(Msg::OnDamaged(&enemy, &owner, 10));
    Tell(Msg::OnCharacterDodge(EDodgeType::LukDodge, &enemy, &owner));
    Tell(Msg::OnMonsterDodgedDefaultSkill(nullptr));
    Tell(Msg::OnCharacterKill(&owner, &enemy));
    Tell(Msg::OnAddedHP_ByPotion(&owner));
    Tell(Msg::OnPlayerLevelUp());
  }

  static std::vector<EBufType> TypesOn(const Character& fighter) {
    std::vector<EBufType> types;
    for (const auto& buff : fighter.pBuffs().pBuffs()) types.push_back(buff->Type());
    return types;
  }
};
