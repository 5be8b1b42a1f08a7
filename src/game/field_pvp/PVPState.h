#pragma once
#include "core/FSM.h"

class Hero;
class Player;
class UIManager;
class UIPanel_Loading;

enum class EPVPState : int32_t { Enter, Game, Result };

// What the states of both kinds of duel have at hand.
class PVPState : public FSMState<EPVPState> {
 protected:
  // The hero is there once the arena has been built.
  static Player& Me();
  static UIManager& UI();

  // Fades the music out in a second, so that the same track can be begun again.
  static void StopMusic();
  // Begins the music of the fight after so many seconds, unless the state is left before.
  void PlayDungeonBGM(float delay);
  static void GoToVillage();
};

// A state that builds the arena in an empty scene, behind the loading screen.
class PVPState_Building : public PVPState {
 protected:
  static constexpr int32_t kArena = 1;  // the row of Table_FriendlyPVP_Map in which all duels are fought

  // Begins the music of the preparations, and makes the map and the managers that every duel needs.
  void MakeManagers();
  // Shows the loading screen.
  engine::Task<> ShowLoading();
  // Builds the arena of that row of Table_FriendlyPVP_Map; without the row the map stays empty.
  engine::Task<> BuildMap(int32_t mapKey);
  // Puts a fighter so far from the middle of the arena.
  static void PlaceInArena(Hero& fighter, float x);
  // Moves the loading screen on, with the text of that key.
  engine::Task<> Advance(int32_t text_key);
  // Fills its bar, which stays for so many seconds.
  engine::Task<> SayReady(float seconds);
  // Takes it down, and shows the arena with the HUD.
  engine::Task<> ShowArena();
  // Shows the hero from close by for a second, and then the usual view.
  static void ZoomOutFromHero();

  engine::Ref<engine::SceneObject> _poolTrans;  // far out of sight
  engine::Ref<UIPanel_Loading> _loadingPanel;
};
