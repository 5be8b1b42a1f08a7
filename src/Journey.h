#pragma once
#include "Game.h"
#include "Options.h"
#include "ui/framework/EUIPanelType.h"

// The game plays itself: from launch to the village as a new player would, and once through every way in which that
// can fail. Each leg starts afresh on a server of its own, and saves pictures on its way.
class Journey {
 public:
  struct Leg {
    std::string name, troubles;  // of the local server
    void (*play)(Journey&);
  };
  static const std::vector<Leg>& Legs();

  // Empty when all went well; else what did not.
  static std::string Play(const Leg& leg, const Options& options);
  // Every leg, with a line each. False if one did not go well.
  static bool PlayAll(const Options& options);

  // ---- For the legs. All give up the leg when what they wait for does not come. ----
  void Until(const std::string& what, const std::function<bool()>& condition);
  void UntilScene(const std::string& name);
  void UntilPanel(EUIPanelType panel);
  void Tap(const std::string& widget);
  void Wait(double seconds);
  void Shoot(const std::string& name);
  void PressBack();
  void Start() { game.engine().LoadScene("Start"); }

  Game game;

 private:
  Journey(const Leg& leg, const Options& options);
  std::string _name;
  int _shots = 0;
};
