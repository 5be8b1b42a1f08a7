#pragma once
#include "game/dungeon/states/DungeonState.h"

class Character;
class MapObject;
class MapRoom;

// The stage is played: this ticks all who are in it, hands the player's orders to the hero, locks the doors of a room
// until it is cleared, and sees the hero out. Items have a source file of their own, and so have the rounds of a field.
class DungeonState_Game final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void OnFrame() override;
  void Tick() override;
  void Tick_Slow() override;
  void Tick_VerySlow() override;
  void LateTick() override;

  // Lets the hero use a potion, a food or a tool, or say why it would be of no use. True if it was used.
  static bool OnUseItem(int32_t itemKey);

  // Whether the goal has been reached, and the seconds until the portal then opens.
  bool pClearDungeon() const { return clearDungeon; }
  float pCurTimeAfterClearDungeon() const { return curTimeAfterClearDungeon; }

  // Waits for the hero's first new level, and has it explained. No run starts this at present.
  engine::Task<> CoCheckLevelUpTutorial();

 private:
  void GoOnFighting();
  void BringHeroIn();
  void BeginToPlay();
  void ShowMenu();
  void ShowNameBetweenFights();
  void PlayDungeonBGM(float delay);
  // Both hand one kind of other players' boasts to the HUD. No run starts the second: those wait for the village.
  engine::Task<> CoShowBoastMessage();
  engine::Task<> CoShowBoastReinforceMessage();
  engine::Task<> CoShowBoasts(std::function<bool()> show_next, std::function<bool()> is_none_left);

  // The player's orders; false for a message that is none.
  bool TakeOrder(const ObserverSystem::Msg::Base& msg);
  void OnBtnAction();
  static MapObject* WhatHeroStandsAt();

  void OnAllPlayerDied();
  void OnCharacterDie(Character* character);
  engine::Task<> CoAfterBoss();
  void OnChangeEndedPlayerMapRoom(int32_t roomID);
  engine::Task<> CoCheckRelease(engine::Ref<MapRoom> room);
  void OnAchieveGoal();
  void CountDownToPortal();

  engine::Task<> CoCheckStageClear();
  // Both are false when no further round follows.
  engine::Task<bool> CoRequestEndlessFieldInfo();
  engine::Task<bool> CoEnterToEndlessStage();
  void CelebrateRound(const DBGame_DungeonClear_Result& result);

  bool _tick_process = false;  // from a moment after the first entry on
  bool clearDungeon = false;
  float curTimeAfterClearDungeon = 0;
  bool _has_asked_for_portal = false;
  bool _awaits_goblin = false;  // he turns up in the next room that is cleared
  engine::Job<> _release;       // watches the room whose doors are locked, also while the hero lies dead
};
