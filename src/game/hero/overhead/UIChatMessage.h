#pragma once
#include "engine/core/SceneObject.h"

enum class prefab : int32_t;
namespace engine {
class CanvasGroup;
class RectTransform;
class Text;
}  // namespace engine

// A speech bubble as large as its text. It bounces in, stays for as long as the text takes to read, fades, and is
// free for its pool again.
class UIChatMessage final : public engine::Component {
 public:
  // Shows a bubble of that template over `speaker`, with its foot `height` units of the UI above the speaker's. None
  // if either is missing.
  static engine::Task<engine::Ref<UIChatMessage>> Say(engine::Ref<engine::SceneObject> speaker, prefab bubble,
                                                      std::string text, float height);

  void SetText(const std::string& text);
  // Of its background; right as soon as the text is set.
  engine::Vec2 RectSize() const;
  // Keeps it out of sight while its time runs on.
  void Conceal(bool concealed);

  void OnEnabled() override;
  FIELDS(engine::Component, _text_comment, _wrapper, _bgWrapper)

 private:
  engine::Ref<engine::Text> _text_comment;
  engine::Ref<engine::CanvasGroup> _wrapper;  // what bounces
  engine::Ref<engine::RectTransform> _bgWrapper;
};
