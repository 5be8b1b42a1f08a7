#pragma once
#include "ui/framework/UIPanel_Base.h"

struct DBCMS_ServerGroup;

// Where the player wants to play: one step at a time through the groups of servers. It is not seen when there is
// nothing to choose; eventHide_End comes in any case.
class UIPanel_SelectServer final : public UIPanel_Base {
 public:
  void Show() override;
  // Makes the group on display, and its servers, those of this session and of the next.
  void SetServer();

  void OnClick_SelectServer();
  void OnClick_NextServer() { Turn(1); }
  void OnClick_PrevServer() { Turn(-1); }

  FIELDS(UIPanel_Base, _button_server, _text_server_name)

 private:
  void UpdateServerName();
  // Lets the name leave on one side and the next one come in on the other.
  void Turn(int step);

  Ref<SceneObject> _button_server;
  Ref<Text> _text_server_name;
  std::shared_ptr<DBCMS_ServerGroup> _selected_server_group;  // on display
};
