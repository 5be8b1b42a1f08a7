#pragma once
#include "game/combat/Text_Effect.h"
#include "tests/game/Arena.h"

// The arena with fighters whose numbers are plain, and skills of a test's own.
struct CombatTest : Arena {
  static constexpr int32_t kHp = 1000;

  CombatTest() {
    MakePlain(hero());
    engine.random.Script({0.5});
  }

  // Takes all defence and luck from it: nothing is critical, and nothing dodged.
  static void MakePlain(Character& fighter) {
    CharacterStatus& status = fighter.pStatus();
    if (HeroStatus* hero = fighter.pHeroStatus())
      hero->_str = hero->_int = hero->_dex = hero->_con = hero->_wis = hero->_luk = 0;
    status._hp = status._hp_max = kHp;
    status._def_phy = status._def_mag = 0;
    status._cri_chance = status._dod_chance = status._cri_dmg_rate = status._cri_dmg_reduce_rate = 0;
    status._accuracy = status._cri_dod_chance = status._resistLukCri = 1;
  }
  Monster& DummyAt(float x) {
    Monster& monster = MonsterAt(x);
    MakePlain(monster);
    return monster;
  }
  static int32_t Lost(const Character& fighter) { return kHp - fighter.pStatus()._hp; }

  // Strikes at once with `skill`, and tells whether it landed.
  bool Strike(Character& caster, Character& target, ECriType critical = ECriType::None) {
    HitManager::HitInfo& info = hits().AddHitTarget(caster, skill, target);
    info._criType = critical;
    info._isOver = true;
    return hits().Hit(info, &target);
  }
  std::vector<std::string> ShownTexts() const {
    std::vector<std::string> texts;
    for (const Text_Effect* text : engine.FindAll<Text_Effect>()) texts.push_back(text->text());
    return texts;
  }
  template <class Area>
  static Area& Spawn() {
    return ColliderEntityManager::Instance()->Spawn<Area>(EEntityType::Monster);
  }
  engine::Vec3 FloorAt(float x) const { return {x, room().GetPos_Bottom()}; }

  // A skill, and no default attack, that does exactly 80.
  Table_Skill_Active::Values skill{._key = 1001, ._att_type = EAttType::Physics, ._att_fix = 80};
};
