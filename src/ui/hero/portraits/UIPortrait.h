#pragma once
#include "enums/Resource.h"
#include "tables/Character.h"
#include "ui/framework/Widgets.h"

class Hero;
struct DBGame_tb_player;

// A live hero among widgets, dressed, and on request with its pet. It moves on while the game is paused.
class UIPortrait : public Component {
 public:
  // Shows a hero of the server's lists.
  void Refresh(const DBGame_tb_player& player, bool hideHelmet, bool hideSkin, bool isPet = false,
               bool isPetFrontAtPlayer = false);
  // Shows a hero that is yet to be made.
  void Refresh(std::vector<int32_t> customizingKeys, std::vector<int32_t> equipKeys, bool hideHelmet);
  // Shows the bare body with its looks.
  void Refresh(std::vector<int32_t> customizingKeys);
  // Shows a hero of the scene as it is, or in another skin.
  void Refresh(Hero* hero, bool isPet = false, bool isPetFrontAtPlayer = false);
  void Refresh(Hero* hero, const Table_Character_Skin::Values* skinInfo, bool isPet, bool isPetFrontAtPlayer);
  void Refresh(Hero* hero, int32_t skinKey, bool hideSkin, bool isPet, bool isPetFrontAtPlayer);
  // Gives hero and pet back to their pools. Owners call it when they hide.
  void Release();

  void ShowLevelEffect();
  // Greys and freezes the figure.
  void SetGrayScale(bool on);
  void SetLight(bool on);
  void StopAnim();
};
