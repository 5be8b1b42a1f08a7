#pragma once
#include "game/commands/Callbacks.h"
#include "ui/stages/lobby/LobbyPages.h"

struct DBGame_tb_log_pvp;

// One fight between heroes: when, against whom, and how it went for the selected hero.
class UIPvpLogItem final : public Component {
 public:
  void Set(const DBGame_tb_log_pvp& fight);

  FIELDS(Component, _text_occur_time, _text_target, _win, _lose)

 private:
  Ref<Text> _text_occur_time, _text_target;
  Ref<SceneObject> _win, _lose;
};

// Lists whom the hero has lately defeated, and who the hero. It asks the server as soon as it is made.
class UIPvPLog_Popup final : public UILobbyPage {
 public:
  void UpdateLog();
  void ShowLog(const WebClientController::Records<DBGame_tb_log_pvp>& fights);

  void OnStarted() override { UpdateLog(); }
  FIELDS(UILobbyPage, _list, _row, _nobody)

 private:
  Ref<ScrollView> _list;
  Ref<UIPvpLogItem> _row;  // the hidden one that is copied
  Ref<SceneObject> _nobody;
};
