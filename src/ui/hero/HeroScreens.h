#pragma once
#include "app/scenes/Scenes.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemScreens.h"

class UIPanel_CashShop;
enum class texture : int32_t;

// What the hero's screens have in common; only source files include this.
namespace HeroScreens {

using ItemScreens::PlayedLevel;
using ItemScreens::PlayedStatus;
using ItemScreens::ShowLabel;
using ItemScreens::ShowPart;

// Gives an image a drawing of the tables. False, and the image stays as it was, when there is none.
bool SetIcon(Image& image, texture icon);
// Gives a hero's name as lists show it, where a game master is marked.
std::string ListedName(const DBGame_tb_player& hero);
// Lets a widget swell and settle once, from its own size, also while the game is paused.
engine::Tween Pulse(SceneObject& widget, float more, float seconds, float vibrato);
// Tells the village and the room of the hero's present points and introduction.
void AnnounceStatus();

}  // namespace HeroScreens
