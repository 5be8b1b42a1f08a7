#pragma once
#include "app/logo/Scene_Logo.h"

namespace engine {
struct HttpResponse;
}

using LogoState = FSMState<ESceneLogoState>;

// Loads what everything else needs, behind a progress bar.
class Scene_LogoState_Loading final : public LogoState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoLoading()); }

 private:
  engine::Task<> CoLoading();
};

// Waits for the tables that screens need, and asks whether the channel server is there.
class Scene_LogoState_Init final : public LogoState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoInit()); }

 private:
  engine::Task<> CoInit();
  void OnHealthChecked(const engine::HttpResponse& response);
};

// Waits until players can be signed in.
class Scene_LogoState_InitSignIn final : public LogoState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoSignIn()); }

 private:
  engine::Task<> CoSignIn();
};

// Never entered: servers are chosen during the login.
class Scene_LogoState_SelectServer final : public LogoState {};
