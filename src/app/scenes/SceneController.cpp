#include "app/scenes/SceneController.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "app/sound/MusicTrack.h"
#include "core/Handler.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/tween/Tween.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/field_pvp/AIPlayerManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/village/SCNetPlayerManager.h"
#include "ui/framework/UIManager.h"

using namespace engine;

// The order matters: panels end before the tweens that move them, and music starts its fade after all other tweens
// have ended.
void SceneController::LoadScene(const std::string& name) {
  Engine& engine = Engine::Current();
  engine.clock.time_scale = 1;
  ResourceManager::Instance().DespawnAllGbj();
  if (UIManager* panels = UIManager::Instance()) panels->DestroyAll();
  KillAllTweens(engine);
  if (Player* player = Player::Instance()) player->pBuffs().Clear();

  if (SCNetPlayerManager* avatars = SCNetPlayerManager::Instance()) avatars->DespawnAll();
  if (AIPlayerManager* copies = AIPlayerManager::Instance()) copies->DespawnAll();
  if (ColliderEntityManager* areas = ColliderEntityManager::Instance()) areas->DespawnAll();
  if (MonsterManager* monsters = MonsterManager::Instance()) monsters->DespawnAll();
  if (PetManager* pets = PetManager::Instance()) pets->DespawnAll();

  if (IsInVillage() || Scene_Base::Is<Scene_Dungeon>()) {
    GameSoundManager::Instance().StopAllMusic(1);
    GameSoundManager::Instance().Init();  // the next scene may want the same music
  } else {
    MusicTrack::RestoreAll(2);  // what was fading in or out goes on
  }
  if (TimeScaler* scaler = TimeScaler::Instance()) scaler->ClearPauses();
  engine.clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
  ObserverSystem::Handler::ClearListener();
  engine.Get<Screen>().Prepare(GlyphAtlas::Shared().NextPage());  // no fight can spare the time for it
  engine.LoadScene(name);
}
