#pragma once
#include "game/hero/overhead/PlayerInfo.h"

class NetPlayer;

// The plate over a party member's head: its number, what it is busy with, and a warning when it is badly hurt.
class NetPlayerInfo final : public OverheadSign {
 public:
  void Init(NetPlayer* netPlayer);
  // Each hides the other's icon.
  void ShowPortalIcon(bool isShow) { ShowIcons(isShow, false); }
  void ShowInteractionIcon(bool isShow) { ShowIcons(false, isShow); }
  void SetAlpha(float a);

  void OnLateFrame() override;
  FIELDS(engine::Component, _index_1, _index_2, _index_3, _portalIcon, _interactionIcon, _hp_50, _hp_25, _revive_scrill)

 private:
  enum class HPPercentType { _50_100, _25_50, _0_25, _0 };

  static HPPercentType BandOf(float hp_share);
  void ShowBand(HPPercentType band);
  void ShowIcons(bool portal, bool interaction);

  engine::Ref<engine::SceneObject> _index_1, _index_2, _index_3, _portalIcon, _interactionIcon;
  engine::Ref<engine::SceneObject> _hp_50, _hp_25;  // below a half, below a quarter
  engine::Ref<engine::SceneObject> _revive_scrill;
  engine::Ref<NetPlayer> _netPlayer;
  HPPercentType _hpPercentType = HPPercentType::_50_100;  // as it is shown
};

// The mark over another player's fighter in a friendly match. Only those of the hero's own team show one.
class NetPlayerInfo_FriendlyPVP final : public OverheadSign {
 public:
  void Init(NetPlayer* netPlayer);
  void Show() { _container->SetActive(true); }
  void Hide() { _container->SetActive(false); }

  FIELDS(engine::Component, _container, _mark_1)

 private:
  engine::Ref<engine::SceneObject> _container, _mark_1;
};
