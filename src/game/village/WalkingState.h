#pragma once
#include "core/FSM.h"

class MapObject;
class Player;

// The state in which the hero walks about a place that players share: a village, or a field. It hands the ticks to the
// hero, its pet and the realtime server's monsters, and lets villagers call after the hero.
template <class EState>
class WalkingState : public FSMState<EState> {
 public:
  void Tick() override;
  void Tick_Slow() override;
  void Tick_VerySlow() override;

 protected:
  // Takes the hero of the scene, as whom the player walks from now on.
  void TakeHero();
  bool IsPlaying() const;
  // Gives what the hero stands in front of; none if there is nothing.
  MapObject* ObjectAtHero() const;
  // Gives who may call after the hero now; none if nobody may.
  virtual MapObject* WhoCalls() { return ObjectAtHero(); }

  engine::Ref<Player> _me;

 private:
  void ShowNPCChatWhenWalk();
  engine::Task<> CoShowNPCChatWhenWalk(engine::Ref<MapObject> npc);

  double _last_map_object_chat_time = 0;  // real time before which nobody calls after the hero
  int32_t _player_level = -1;             // as its name plate has it
};
