#pragma once

// The one way to change scene.
class SceneController {
 public:
  // Takes down everything that belongs to the scene being left, and loads the named one in its place.
  static void LoadScene(const std::string& name);
};
