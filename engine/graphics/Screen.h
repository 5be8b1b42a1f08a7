#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Ref.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Painter.h"

namespace engine {

class Camera;
class Engine;
class Light;
class Renderer;
class SceneObject;

// What the player looks at: in every frame the picture of each camera, and above them the UI. A service:
// engine.Get<Screen>(). Without a painter nothing is drawn, but all sizes hold.
class Screen {
 public:
  Screen();

  Vec2 Size() const { return _size; }  // in pixels
  void SetSize(Vec2 pixels);
  // Lives longer than its use here; none ends it.
  void SetPainter(Painter* painter);
  Painter* painter() const { return _painter; }

  // Makes something that will be seen ready to be drawn, while there is time for it.
  void Prepare(const Texture& texture);

  // Whether every frame is drawn. While nobody sees them, only those need be that `DrawFrame` is asked for.
  bool draws_frames = true;
  void DrawFrame();
  // Takes each finished list in the painter's place, to measure frames without the graphics driver.
  std::function<void(DrawList&)> stand_in;

  // How lit things look where no light falls.
  Color ambient;
  // Fills what lies above all cameras, in pixels from the lower left corner; called in each frame.
  std::function<void(DrawList&)> overlay;

  // The front-most object of the world that hears fingers and has its BoxCollider under a point of the screen; or none.
  SceneObject* Touched(Vec2 pixel) const;

  // The frame just drawn; empty without a painter.
  Picture Shot() const;
  // Draws what a camera sees at once, to its own target: for portraits and single pictures.
  void Draw(const Camera& camera);

  // Components announce themselves.
  void Add(Renderer& renderer);
  void Remove(Renderer& renderer);
  void Add(Camera& camera) { _cameras.push_back(&camera); }
  void Remove(Camera& camera) { std::erase(_cameras, &camera); }
  void Add(Light& light) { _lights.push_back(&light); }
  void Remove(Light& light) { std::erase(_lights, &light); }

 private:
  void Paint(DrawList& list, const View& view) { stand_in ? stand_in(list) : _painter->Draw(list, view); }
  bool CoverWithOverlay(const Camera& camera);

  Vec2 _size{720, 1280};
  Painter* _painter = nullptr;
  std::vector<Renderer*> _renderers;  // oldest first
  std::vector<Camera*> _cameras;
  std::vector<Light*> _lights;
  DrawList _list, _overlay_list;
  std::vector<LightSpot> _spots;
};

}  // namespace engine
