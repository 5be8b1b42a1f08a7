#pragma once
#include "ui/hud/WorldAnchor.h"

// A name that stays over somebody or something in the world, with a guild and a medal. Its template is
// prefab::UIPlayerName; it belongs below UIManager::HUDRoot.
class UIPlayerName final : public Component {
 public:
  // Shows the name over an object's place, or over the top of a skeleton or a character, `shift` units of the UI
  // further. Medal, guild and colour begin anew.
  void Init(WorldAnchor anchor, std::string name, Vec2 shift = {});
  // Hides it without giving it back to its pool, as switching its object off would.
  void Show(bool show) { _is_shown = show; }

  // The first three of a ranking have one.
  void SetMedal(int32_t rank);
  void SetGuildName(std::string_view guildName);
  void SetColor(Color color);
  void SetOutline(bool on);
  void OnClick_Medal();

  Vec2 offset;

  static constexpr int16_t kOrder = WorldAnchor::kAfterCamera;
  void OnLateFrame() override;
  FIELDS(Component, _plate, _text, _text_guild_name, _medal, _medal_1, _medal_2, _medal_3)

 private:
  Ref<RectTransform> _plate;
  Ref<Text> _text, _text_guild_name;
  Ref<Image> _medal;
  engine::SpritePointer _medal_1, _medal_2, _medal_3;
  WorldAnchor _anchor;
  bool _is_shown = true;
};
