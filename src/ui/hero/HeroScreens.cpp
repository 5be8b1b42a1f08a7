/*
 * Small helpers for icons, listed names, a pulse of widgets and the notice of a changed status.
 * They keep no state of their own.
 */
#include "ui/hero/HeroScreens.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "engine/text/Markup.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/shop/UIPanel_CashShop.h"

namespace HeroScreens {

bool SetIcon(Image& image, texture icon) {
  engine::SpritePointer sprite = icon == texture{} ? nullptr : ResourceManager::Instance().LoadSprite(icon);
  if (!sprite) return false;
  image.SetSprite(std::move(sprite));
  return true;
}

std::string ListedName(const DBGame_tb_player& hero) {
  // Escaped before the colour tag is put around it, so that tags inside a name show as plain text.
  const std::string name = engine::EscapeMarkup(hero.name);
  return hero.is_gm ? engine::Format("<color=#33ff99>GM {0}</color>", name) : name;
}

engine::Tween Pulse(SceneObject& widget, float more, float seconds, float vibrato) {
  // Ends a pulse still under way and restores the size, or the new one would start from a swollen
  // widget.
  KillTweens(widget);
  widget.SetLocalScale({1, 1, 1});
  return PunchScale(widget, {more, more, more}, seconds, vibrato, 1).RealTime();
}

void AnnounceStatus() {
  const HeroStatus* status = PlayedStatus();
  if (!status) return;
  // The village is told only while the hero is there and connected; the other client is told
  // either way.
  QvClient* village = IsInVillage() ? QvClient::Instance() : nullptr;
  if (village && village->IsConnected()) village->PlayerEvent_ChangeStatus(*status);
  NetPlayerClient::Instance().PlayerEvent_ChangeStatus(status);
}

}  // namespace HeroScreens
