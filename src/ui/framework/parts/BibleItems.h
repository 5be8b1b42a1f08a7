#pragma once
#include "ui/framework/Widgets.h"

// A picture among the lines of a story.
class BibleItems final : public Component {
 public:
  void texture(std::shared_ptr<const engine::Texture> picture) { _rawimage->texture = std::move(picture); }
  FIELDS(Component, _rawimage)

 private:
  Ref<RawImage> _rawimage;
};
