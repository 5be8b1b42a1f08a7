#pragma once
#include "engine/graphics/Sprite.h"
#include "engine/ui/Widget.h"

namespace engine {

// From which side a partly filled image grows; `Around` goes like the hand of a clock, from above.
enum class FillFrom { Left, Right, Bottom, Top, Around };
bool FromText(std::string_view text, FillFrom& from);

// A sprite in a rectangle. One with borders is stretched between them (nine-slice), any other as a whole.
// Without a sprite it is a plain area of its colour.
class Image final : public Graphic {
 public:
  const SpritePointer& GetSprite() const { return _sprite; }
  void SetSprite(SpritePointer sprite);
  // Shows it once it is loaded; a sprite set or asked for later wins.
  template <class Loading>
  requires requires(Loading loading) { std::move(loading).operator co_await(); }
  void SetSprite(Loading loading) {
    ++_request;
    Detach(ShowWhenLoaded(std::move(loading)));
  }
  // The size of its own in units.
  Vec2 NativeSize() const;
  void SetNativeSize() { rect().SetSize(NativeSize()); }

  // Shown in its place on a control that is pressed, or off; none: always the same.
  SpritePointer pressed, disabled;

  float fill = 1;  // 0..1: how much of it shows
  FillFrom fill_from = FillFrom::Left;
  bool keeps_aspect = false;  // as large as fits, never out of shape
  bool tiled = false;         // repeated instead of stretched

  void Draw(const Brush& brush) override;
  float PreferredWidth() const override { return NativeSize().x; }
  float PreferredHeight(float /*width*/) const override { return NativeSize().y; }
  void ListFields(FieldList& fields) override;

 private:
  template <class Loading>
  Task<> ShowWhenLoaded(Loading loading) {
    const uint32_t request = _request;
    SpritePointer sprite = co_await std::move(loading);
    if (request == _request) SetSprite(std::move(sprite));
  }
  SpritePointer _sprite;
  uint32_t _request = 0;
};

// A texture in a rectangle: what was drawn by a camera, or came from the network.
class RawImage final : public Graphic {
 public:
  std::shared_ptr<const Texture> texture;
  Rect part{0, 0, 1, 1};  // what of it shows, 0..1 from its lower left corner

  void Draw(const Brush& brush) override;
};

}  // namespace engine
