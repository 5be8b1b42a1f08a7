#pragma once
#include "game/party/avatars/NetPlayer.h"
#include "tables/Pvp.h"

class NetPlayerInfo_FriendlyPVP;

// The opponent in a friendly match: a ready-made character with several lives. The room says when it loses one.
class NetPlayer_FriendlyPVP final : public NetPlayer {
 public:
  using Preset = Table_FriendlyPVP_Character::Values;

  using Hero::Init;
  void Init(int32_t player_id, std::string client_id, const Preset& preset, std::string name);

  // It only dies when it has no life left.
  void SynchronizeHP(int32_t hp) override;
  // Knocks it down for a while when the number has changed.
  void SynchronizeLife(int32_t life);

  // A ready-made character always shows its skin.
  void SetHideSkinAndHelm(bool /*hideSkin*/, bool /*hideHelm*/) override {}
  void ResetSetSortingLayerAndOrder() override;
  void Despawn() override;

  const Preset* _friendPVPInfo = nullptr;
  engine::Spawned<NetPlayerInfo_FriendlyPVP> _netPlayerInfoPVP;  // once it has entered
  int32_t _life = 0;                                             // how often it may still get up again

 private:
  friend class NetPlayerState_FriendlyPVP_Enter;
  void InitStates() override;
};
