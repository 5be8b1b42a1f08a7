#pragma once
#include "game/dungeon/DungeonManager.h"

class DungeonInfo;
class Player;
class UIManager;
struct DBGame_DungeonClear_Result;
struct DBGame_tb_player;

// What all states of a dungeon run have at hand.
class DungeonState : public FSMState<EDungeonState> {
 protected:
  static DungeonInfo& Run();
  // The hero in the scene, and its record. The first is there once the stage has been built.
  static Player& Me();
  static UIManager& UI();

  // Ends the music, so that the same track can be begun again.
  static void StopMusic(float seconds = 1);
  static void GoToVillage();
  // Takes leave of the others in a field; elsewhere nothing happens.
  static void LeaveField();
  // Shows the text of that key, and goes to the village when it has been read.
  static void LeaveWithMessage(int32_t text_key);
  // Gives what the server answers to a report. As long as it doesn't take it the run stays open there, and the player is
  // asked whether to try again. None when he has gone to the village.
  template <class T>
  engine::Task<std::shared_ptr<T>> CoReport(std::function<engine::Job<std::shared_ptr<T>>()> report) {
    std::shared_ptr<T> taken = co_await report();
    for (bool may_leave = false; !taken; may_leave = true) {
      const bool tries_again = co_await AskWhetherToReportAgain(may_leave);
      if (!tries_again) co_return nullptr;
      taken = co_await report();
    }
    co_return taken;
  }
  // Sets the run up anew, for the stage that the server has just let the hero enter. False if there is none.
  static bool TakeCurrentStage(bool useInstantPet = false);

  // Done once the server has answered all that was asked of it.
  static engine::Job<> AllRequestsDone();
  // Makes a callback for a command that hands its answer to `answer`:
  //   Job<WebClientRespose> entry;  EnterBossRushStage(Into(entry));  if (co_await entry == …)
  template <class T>
  static std::function<void(T)> Into(engine::Job<T> answer) {
    return [answer](T value) mutable { answer.Finish(std::move(value)); };
  }
  // Reports the stage as cleared, with all who were killed in it. The result is none if the server did not take it.
  static engine::Job<std::shared_ptr<DBGame_DungeonClear_Result>> ReportClear(bool is_show_loading);

  // Counts the experience and gold of a report up before the player's eyes.
  static void ShowGains(const DBGame_DungeonClear_Result& result);
  // Celebrates a level that the last report has brought; false if it has brought none.
  static bool ShowLevelUp();
  // Shows of the menu what the tutorial has explained so far.
  static void ShowMenuOfTutorial();
  // Forgets what was picked up before.
  static void BeginAfresh();

 private:
  // Whoever does not want to is sent to the village.
  static engine::Job<bool> AskWhetherToReportAgain(bool may_leave);
};
