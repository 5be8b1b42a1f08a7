#pragma once
#include "app/scenes/Scene_Base.h"
#include "engine/ui/LayoutFiles.h"

// The first scene of all: tells a short story at the very first launch, then goes on to the logo.
class Scene_Start final : public engine::Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

  FIELDS(engine::Component, _first_story)

 private:
  engine::Task<> CoFirstRun();
  void LoadLogo();

  engine::LayoutRef _first_story;  // a canvas with a CanvasGroup
};

// The village.
class Scene_WorldRegion final : public Scene_Base {
 public:
  void OnCreated() override;
  void OnStarted() override;
};

class Scene_Dungeon final : public Scene_Base {};

// Open country, which several players share.
class Scene_FieldStage final : public Scene_Base {
 public:
  void OnCreated() override;
  void OnStarted() override;
};

class Scene_PVPNormal final : public Scene_Base {
 public:
  void OnCreated() override;
};

class Scene_FriendlyPVP final : public Scene_Base {
 public:
  void OnCreated() override;
};

class Scene_Tutorial final : public Scene_Base {
 public:
  void OnStarted() override;
};

class Scene_Maintenance final : public Scene_Base {
 public:
  void OnStarted() override;
};

// Both only lead back to the village.
class Scene_Restart final : public Scene_Base {
 public:
  void OnStarted() override;
};

class Scene_LoadVillage final : public engine::Component {
 public:
  void OnCreated() override;
  void OnStarted() override;
};

// Tells whether the hero is in the village, not in a stage.
inline bool IsInVillage() { return Scene_Base::Is<Scene_WorldRegion>(); }
