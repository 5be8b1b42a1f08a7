/*
 * Keeps the hero's lantern overhead and turns the oil left in it into how dark the dungeon looks.
 * Init, AddOil and SubOil change the oil and then call UpdateDarknessLevel, which looks the level
 * up in one table; only a change of level speaks, restyles and broadcasts. UpdateSprites works
 * from the stored level, so the level has to be set before the looks are refreshed. Boss events
 * change nothing but the hanging height. Pouring and spending also report the oil to the party.
 */
#include "game/map/Lantern.h"

#include "app/camera/CameraManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "data/tables/TableManager.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/tween/Moves.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;
using ObserverSystem::Handler;

REGISTER_COMPONENT(Lantern);

namespace {

// How one level of darkness looks.
struct Darkness {
  // A strict bound: exactly 120 is not above 120 and falls to the next row.
  float oil_above;
  float range, intensity;
  Color color;
  float cone_from, cone_to;   // degrees between which the light pulses
  float height, boss_height;  // of the lantern
  float view;                 // half the height that the camera shows; 0: as usual
  float flame;                // 0 to 1
  int32_t darker, brighter;   // what the hero says on coming to it; 0: nothing
};
// Sorted from most oil to least, since the first match wins. Row i belongs to the enum value i +
// 1, so a new level needs both a row and an enumerator in the same place. The -1 at the end
// catches an empty lantern.
constexpr Darkness kDarkness[] = {
    {290, 10, 1.25f, Color::Hex(0xFFFFFF), 85, 90, 2, 1.7f, 0, 1, 0, 245},
    {170, 10, 1, Color::Hex(0xE1E1E1), 85, 90, 2, 1.7f, 0, 0.9f, 0, 246},
    {120, 10, 1, Color::Hex(0xC8C8C8), 70, 75, 1.7f, 1.5f, 2.2f, 0.75f, 241, 247},
    {60, 10, 1, Color::Hex(0xAAAAAA), 61, 65, 1.5f, 1.3f, 2, 0.5f, 242, 248},
    {0, 5, 3.5f, Color::Hex(0x585376), 51.5f, 55, 1.22f, 1.08f, 1.7f, 0.25f, 243, 249},
    {-1, 3, 8, Color::Hex(0x4F4598), 38, 40, 0.75f, 0.7f, 1.2f, 0, 244, 0},
};

// None for the level None.
const Darkness* DarknessOf(Lantern::EDarknessLevel level) {
  // None is 0, and 0 - 1 wraps to the largest size_t, which fails the bounds check below.
  const size_t index = static_cast<size_t>(level) - 1;
  return index < std::size(kDarkness) ? &kDarkness[index] : nullptr;
}

bool HeroHas(EBufType buff) {
  const Player* hero = Player::Instance();
  return hero && hero->pBuffs().HasBuff(buff);
}

}  // namespace

void Lantern::OnCreated() {
  Singleton::OnCreated();
  // Kept before anything scales the particles, because SetLightIntensity overwrites their sizes
  // and needs the authored ones each time.
  _fire_size = {_partcle_fire->size.low, _partcle_fire->size.high};
  _light_size = {_partcle_light->size.low, _partcle_light->size.high};
}

void Lantern::OnLateFrame() {
  const Player* hero = Player::Instance();
  if (!hero) return;
  object().SetPosition(hero->GetPosV2());
  if (!_isInit && hero->Entered().Done()) Init();
}

void Lantern::Init() {
  // The exchange sets the flag at once, so a second call cannot register the listeners twice or
  // refill the oil.
  if (std::exchange(_isInit, true)) return;
  for (const EType type : {EType::OnBossRoomEnter, EType::OnBossRoomExit, EType::OnCharacterDie})
    Handler::RegListner(this, type);
  for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true))
    renderer->sorting_layer = renderer->sorting_order = SpriteOrderLayer::Lantern;
  // 290 is not above 290, so the lantern starts on Level_1. That row has no darker line, so the
  // hero starts in silence.
  _oil = 290;
  UpdateDarknessLevel(true);
  // Perks may have changed the rate already.
  if (HeroHas(EBufType::Ps_Lantern)) _consumeRate -= 0.2f;
}

void Lantern::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnBossRoomEnter) {
    const MonsterManager* monsters = MonsterManager::Instance();
    if (!monsters || monsters->pBosses().empty()) return;
  } else if (msg._type == EType::OnCharacterDie) {
    const auto* monster = dynamic_cast<const Monster*>(msg.As<ObserverSystem::Msg::OnCharacterDie>()._character);
    if (!monster || monster->pEntityType() != EEntityType::Monster) return;
    if (monster->pStatus().MonsterType() != EMonsterType::Boss) return;
  }
  // Leaving the room and the death of the boss both end up here as false, which lets the lantern
  // rise again.
  _isBossRoom = msg._type == EType::OnBossRoomEnter;
  UpdateSprites();
}

// ---- Oil ----

void Lantern::AddOil(bool isUpdateSprites) {
  constexpr float kFlask = 60;
  // What does not fit is lost: 270 + 60 gives 300.
  _oil = std::min<float>(_oil + kFlask, _oilMax);
  UpdateDarknessLevel(isUpdateSprites);
  SyncOil();
}

void Lantern::SubOil(float value, bool withObstacle) {
  if (!withObstacle && HeroHas(EBufType::Perk_09_Hermit_2_1)) return;
  _oil = std::clamp<float>(_oil - _consumeRate * value, 0, _oilMax);
  UpdateDarknessLevel(true);
  // Finishes a shake that still runs, so that the new one does not start from a shifted place.
  CompleteTweens(*_swing);
  ShakePosition(*_swing, {0.05f, 0.05f}, 0.5f, 20);
  SyncOil();
}

void Lantern::SyncOil() {
  // Rounded up, so 0.4 is told as 1 and the party hears 0 only when nothing is left. The value is
  // remembered only if Tell succeeds; otherwise the next change of oil tries again.
  const auto oil = static_cast<int32_t>(std::ceil(_oil));
  if (oil != _syncOil && Together::Tell(&RoomSender::AddPacket_Player_SetLanternOil, oil)) _syncOil = oil;
}

// ---- Darkness ----

Lantern::EDarknessLevel Lantern::GetDarknessLevel() const {
  const auto level = std::ranges::find_if(kDarkness, [this](const Darkness& look) { return _oil > look.oil_above; });
  return static_cast<EDarknessLevel>(level - kDarkness + 1);
}

void Lantern::UpdateDarknessLevel(bool isUpdateSprites) {
  const EDarknessLevel level = GetDarknessLevel();
  if (level == _darknessLevel) return;
  // Has to run before the new level is stored, as it compares the two to tell darker from
  // brighter.
  SayHowDark(level);
  _darknessLevel = level;
  if (isUpdateSprites) UpdateSprites();
  Handler::Broadcast(ObserverSystem::Msg::OnChangedDarknessLevel());
}

void Lantern::SayHowDark(EDarknessLevel level) const {
  const Player* hero = Player::Instance();
  if (!Scene_Base::Is<Scene_Dungeon>() || !hero || hero->IsDied_EnterPortal()) return;
  // A higher level is a darker one. Going from Level_2 to Level_3 says 242, and coming back says
  // 247.
  const int32_t line = level > _darknessLevel ? DarknessOf(level)->darker : DarknessOf(level)->brighter;
  if (line != 0) UIPanel_Log::Monologue(TableManager::GetString(line));
}

// ---- Looks ----

void Lantern::UpdateSprites() {
  // This overload kills the old pulse first, so that the one started below is the only one.
  UpdateSprites(_darknessLevel);
  const Darkness* look = DarknessOf(_darknessLevel);
  if (!look) return;
  if (_playerLight) {
    _playerLight->range = look->range;
    _playerLight->intensity = look->intensity;
    _playerLight->color = look->color;
    _sequence =
        TweenTo(*_playerLight, &Light::cone, look->cone_to, 0.5f).From(look->cone_from).Loops(Tween::kForever, true);
  }
  if (CameraManager* cameras = CameraManager::Instance())
    look->view > 0 ? cameras->ZoomIn(look->view) : cameras->ZoomOut();
}

void Lantern::UpdateSprites(EDarknessLevel darknessLevel) {
  KillTween();
  if (const Darkness* look = DarknessOf(darknessLevel))
    LocalMoveYTo(*_container, _isBossRoom ? look->boss_height : look->height, 0.5f).With(Ease::OutQuart);
  // The flame follows the stored level even when the height is asked for another one.
  SetLanternIntensity(_darknessLevel);
}

void Lantern::SetLanternIntensity(EDarknessLevel darknessLevel) {
  const Darkness* look = DarknessOf(darknessLevel);
  SetLightIntensity(look ? look->flame : 0);
}

void Lantern::SetLightIntensity(float v) {
  _partcle_fire->size = {_fire_size.x * v, _fire_size.y * v};
  _partcle_light->size = {_light_size.x * v, _light_size.y * v};
}

void Lantern::KillTween() {
  KillTweens(*_container);
  _sequence.Kill();
}

void Lantern::StopLantern() {
  KillTweens(*_container);
  // Height 3 is above each height in the table. The pulse of the light is not stopped here.
  LocalMoveYTo(*_container, 3, 0.3f).RealTime();
  if (CameraManager* cameras = CameraManager::Instance()) cameras->ZoomOut();
  _isStopLantern = true;
}

void Lantern::HideLantern() {
  KillTweens(*_container);
  _container->SetActive(false);
}

void Lantern::ShowLantern() {
  _container->SetActive(true);
  // Starts the move to the level's height anew, since hiding has killed it.
  UpdateSprites();
}
