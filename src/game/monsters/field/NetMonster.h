#pragma once
#include "game/monsters/Monster.h"

class Hero;

// A monster that the realtime server steers. It decides nothing, suffers no crowd control, and dies only when it is
// told to; its blows come by a message of their own. One that is dying takes no more orders.
class NetMonster final : public Monster {
 public:
  using Monster::Init;
  // Puts it at `spawn.x`, under the server's id. It can take orders at once, also before its body is there.
  void Init(int32_t id, const MonsterSpawn& spawn);

  // Walks there.
  void Move(float x);
  void DoSkill(int32_t skillKey, Hero& target);
  // Only lowers its bar.
  void Damage(int32_t damage) override;
  // Takes it away without a death.
  void DespawnForce() { Release(); }

 private:
  void InitStates() override;
  void AddNamePlate(const std::string& name);
};
