#pragma once
#include "engine/core/Component.h"

namespace engine {
class Text;
}

// For whoever works on the game.

// Shows lines on the screen, each for six seconds.
class ScreenLog final : public engine::Component {
 public:
  engine::Ref<engine::Text> logGUI;

  void ShowLog(std::string _log);
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  static constexpr float defaultTime = 6;
  struct LogString {
    std::string log;
    float remainTime = defaultTime;
  };
  std::vector<LogString> logList;
  std::vector<LogString> logBackUp;  // those that are over
};

// Shows what the game runs on and how much memory it has in use, as the text of its object.
class ShowSystemInfo final : public engine::Component {
 public:
  void OnEnabled() override;

 private:
  void Show();
};

// Writes the bones of all skeletons right below an object into the log.
class BoneNameExporter final : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> currentConfiguration_;
  void OnStarted() override;
  void ListFields(engine::FieldList& fields) override;
};

// Found in old scenes: one does nothing, the other sorts some numbers and says them in the log.
class Test final : public engine::Component {};
class CustomTest final : public engine::Component {
 public:
  void OnStarted() override;
};
