#pragma once
#include "enums/Combat.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/making/CustomInfo.h"

// Gives a new hero its class, looks and name; or asks an old one five questions to roll its stats anew.
class UIPanel_PlayerBuildDetail final : public UIPanel_Base {
 public:
  std::function<void()> eventFinish, eventCancel;
  EClass choiceClass = EClass::None;
  CustomInfo _customInfo;
  std::string playerName;

  // Chooses the questions if a hero is being played. Call it before Show.
  void Rebuild();
  // Puts a name back into the field, after the server has refused it.
  void RemainedName(const std::string& name);
  void HideGoPreviusButton() {}
};
