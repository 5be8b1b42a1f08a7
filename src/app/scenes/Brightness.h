#pragma once

// How bright the player wants it where no light falls. It is put over the light that each scene comes with.
namespace Brightness {

inline constexpr float kUsual = 0.3f;  // the scene's own light

// Shows the scene in that brightness, without keeping the choice.
void Show(float brightness);
// A scene has begun with its own light; it is over.
void Begin();
void End();

}  // namespace Brightness
