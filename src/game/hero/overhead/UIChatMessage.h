#pragma once
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

enum class prefab : int32_t;

// A speech bubble as large as its text. It bounces in, stays for as long as the text takes to read, fades, and is
// free for its pool again.
class UIChatMessage final : public engine::Component {
 public:
  // Shows a bubble of that template over `speaker`, its lower edge `height` units of the UI above the speaker's
  // feet. None if either is missing.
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
  void FitBackground();

  engine::Ref<engine::Text> _text_comment;
  engine::Ref<engine::CanvasGroup> _wrapper;  // what bounces
  engine::Ref<engine::RectTransform> _bgWrapper;
};
