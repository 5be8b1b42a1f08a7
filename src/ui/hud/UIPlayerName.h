#pragma once
#include "ui/framework/Widgets.h"

class Character;
namespace engine {
class SkeletonRenderer;
}

// A name that stays over somebody or something in the world, with a guild and a medal. Its template is
// prefab::UIPlayerName; it belongs below UIManager::HUDRoot.
class UIPlayerName final : public Component {
 public:
  // Each shows the name over what is given, `offset` units of the UI further: the object's place, or the bone "top".
  void Init(SceneObject* target, std::string name, Vec2 offset = {});
  void Init(engine::SkeletonRenderer* skeleton, std::string name, Vec2 offset = {});
  void Init(Character* character, std::string name, Vec2 offset = {});

  // The first three of a ranking have one.
  void SetMedal(int32_t rank);
  void SetGuildName(std::string_view guildName);
  void SetColor(Color color);
  void SetOutline(bool on);
  void OnClick_Medal();

  Vec2 offset;

  void OnCreated() override;
  void OnLateFrame() override;
  FIELDS(Component, _text, _text_guild_name, _medal, _medal_1, _medal_2, _medal_3)

 private:
  void Begin(std::string name, Vec2 shift);
  // Where in the world it points; none while that is out of sight.
  std::optional<Vec2> Followed() const;

  Ref<Text> _text, _text_guild_name;
  Ref<Image> _medal;
  engine::SpritePointer _medal_1, _medal_2, _medal_3;
  Ref<SceneObject> _target;
  Ref<Character> _character;
  Ref<engine::SkeletonRenderer> _skeletonAnimator;
};
