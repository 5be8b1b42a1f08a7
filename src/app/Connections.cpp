// What rooms below ask of the scenes.
#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "net/http/WebClient.h"
#include "net/realtime/QvClient.h"

[[maybe_unused]] static const bool registered = [] {
  QvClient::Around().in_village = [] { return Scene_Base::Is<Scene_WorldRegion>(); };
  WebClient::Around().in_dungeon = [] { return Scene_Base::Is<Scene_Dungeon>(); };
  WebClient::Around().back_to_logo = [](bool log_out) {
    if (log_out) AppInitializer::Instance().LogoutProcess();
    SceneController::LoadScene("Logo");
  };
  return true;
}();
