#pragma once
#include "engine/core/Geometry.h"

namespace engine {
class ScrollView;
class SceneObject;
}  // namespace engine

enum class EUIPanelType : int32_t;

// What the player sees of the running game, and where a finger can get.
namespace journey {

// Every panel that the game knows, in their order.
std::vector<EUIPanelType> AllPanels();
// The panel of that name; none if there is none.
std::optional<EUIPanelType> PanelNamed(std::string_view name);

// The texts on screen, without their markup.
std::vector<std::string> Labels();
std::vector<std::string> OpenPanels();
// Names the spinner, loading screen or black screen that keeps the player out; empty if there is none.
std::string Curtain();
// Scene, panels, labels and what can be tapped, a line each.
std::string DescribeScreen();

// Where to put a finger to reach something, or why there is no such place.
struct Target {
  engine::SceneObject* object = nullptr;
  engine::Vec2 point;                       // in pixels
  std::string lack;                         // empty: it can be reached
  engine::ScrollView* hidden_in = nullptr;  // the view that has to be scrolled first
};
// Finds a widget or a thing of the world by its name, by the names of some of its parents and its own ("Panel_Well/OK"),
// or by its label. "NAME#2" is the second that can be reached. Without `to_press` it only has to be on screen.
Target FindTarget(std::string_view name, bool to_press = true);
// All that answers to a finger now.
std::vector<Target> Tappables();

}  // namespace journey
