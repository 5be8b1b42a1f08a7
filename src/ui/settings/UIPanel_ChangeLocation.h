#pragma once
#include "ui/framework/UIPanel_Base.h"

namespace PlayerEvent {
class MapChannel;
}

// The channels of the village, busiest first. A tap moves the hero to one of them.
class UIPanel_ChangeLocation final : public UIPanel_Base {
 public:
  using Channel = std::shared_ptr<const PlayerEvent::MapChannel>;

  // For a change of channel by name, which the realtime server does not offer: it never runs.
  std::function<void(const std::string& channel)> eventchangeLocation;

  void Show() override;
  Task<bool> HideByBackButton() override;
  void OnBtnClose();
  // Asks for the list anew; then the button rests for ten seconds, also while the panel is away.
  void OnClick_RefreshRooms();

  // ---- A channel by its name. The realtime server has no such move, so the layout has no buttons for these. ----

  // Cuts a name that is too long.
  void OnClick_Change();
  void OnClick_DefaultChannel();
  // Writes the name of the party's channel into the field.
  void OnClick_PartyChannel();

  FIELDS(UIPanel_Base, _input_channel_name, _scrollrect_channels, _no_channels, _btn_refresh)

 private:
  void AllowRefresh(bool allowed);
  void AskForRooms();
  Task<> CoRefreshRooms();

  Ref<Text> _input_channel_name;
  Ref<ListView> _scrollrect_channels;
  Ref<SceneObject> _no_channels;
  Ref<Button> _btn_refresh;
  bool _interactable_btn_refresh = true;
};
