#pragma once
#include "game/hero/Player.h"
#include "tables/Pvp.h"

class PlayerInfo_FriendlyPVP;

// The player's fighter in a friendly match: the ready-made character of FriendlyPVPInfo, with several lives. The room
// says when it loses one, and when it is dead.
class Player_FriendlyPVP final : public Player {
 public:
  // Builds the character; it has the selected hero's skills until the match replaces them.
  void Init(int32_t index, EEntityType entityType) override;

  void SynchronizeHP(int32_t hp) override;
  // Knocks it down for a while when the number has changed.
  void SynchronizeLife(int32_t life);

  void DoSkill(SkillQuick* quick) override;
  void RefreshParts() override;
  void ResetSetSortingLayerAndOrder() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

  // The first of `_equips` that is a weapon; none if there is none.
  std::shared_ptr<EquipInfo> Weapon() const;

  const Table_FriendlyPVP_Character::Values* _friendPVPInfo = nullptr;
  engine::Ref<PlayerInfo_FriendlyPVP> _playerInfoPVP;
  std::vector<std::shared_ptr<EquipInfo>> _equips;
  int32_t _life = 0;

 private:
  void InitStates() override;
};
