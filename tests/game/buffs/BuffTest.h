#pragma once
#include "core/Messages.h"
#include "engine/ui/LayoutFiles.h"
#include "game/buffs/Buff_Creator.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/Lantern.h"
#include "tests/game/Arena.h"

using namespace ObserverSystem;
using enum EBufType;

// The arena, with a hero who keeps still and has no buffs yet, and monsters who can take a lot.
struct BuffTest : Arena {
  SkillInfo blow{1}, spell{2071};

  BuffTest() {
    hero().ChangeStateWaiting();
    hero().pBuffs().Clear();
  }

  HeroStatus& stats() const { return *hero().pHeroStatus(); }
  void RebuildStats() const {
    stats().Refresh({}, &record());
    hero().pBuffs().Reapply();
  }
  Monster& MonsterAhead(float distance) {
    Monster& monster = MonsterAt(hero().GetPosV2().x + distance);
    monster.pStatus()._hp_max = monster.pStatus()._hp = 100'000;
    return monster;
  }
  void LightLantern(float oil) {
    engine::Instantiate(engine.Get<engine::LayoutFiles>().Read("<Object><HeroLantern/></Object>", "test").root());
    Lantern& lantern = *Lantern::Instance();
    lantern.Init();
    lantern.SubOil(lantern.pOil() - oil, true);
  }

  // Gives a fighter a buff, as its own caster.
  static std::shared_ptr<Buff> Give(Character& fighter, EBufType type, const BuffParameters& parameters) {
    return fighter.pBuffs().Add({}, type, parameters, &fighter);
  }
  static std::vector<EBufType> TypesOn(const Character& fighter) {
    std::vector<EBufType> types;
    for (const auto& buff : fighter.pBuffs().pBuffs()) types.push_back(buff->Type());
    return types;
  }
};

inline void Tell(const Msg::Base& msg) { Handler::Broadcast(msg); }
