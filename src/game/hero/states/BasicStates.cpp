/*
 * The plain states of a hero: set-up on entering, standing, walking while a direction is held, and
 * running to a point. Clicks wait as fields on the player until TakeRequest picks them up in the
 * ticks of Idle and Walk, ahead of any held direction. The direction switches between Idle and
 * Walk, and Idle passes on to automatic play when nothing else is asked. Footsteps is a countdown
 * used by both walking and running, which turns a stride into a time by the hero's move speed.
 */
#include "game/hero/states/BasicStates.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/hero/states/PlayerState_Auto.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "game/motion/Motion.h"
#include "game/realtime/QvClient.h"
#include "game/village/SharedPlaceManager.h"
#include "records/Player.h"

using namespace engine;

// ---- Enter ----

void PlayerState_Enter::Enter(const StateParameters&) { Detach(CoEnter()); }

Task<> PlayerState_Enter::CoEnter() {
  try {
    co_await Prepare();
  } catch (...) {
    LogException("hero");  // the scene waits for it all the same
  }
  // Reached after success and failure alike. Idle comes before Finish, so that whoever waits for
  // Entered finds the hero out of this state.
  Go(EPlayerState::Idle);
  _player->Entered().Finish();
}

Task<> PlayerState_Enter::Prepare() {
  constexpr int32_t kHeroRow = 1, kFrighteningLevels = 14;
  // The local shared pointer keeps the record alive across the wait for the skin.
  const std::shared_ptr<DBGame_tb_player> record = GlobalData::Instance()._selected_player;
  // Without a selected player nothing is set up, and CoEnter still goes on to Idle.
  if (!record) co_return;
  const std::shared_ptr<DBStat> stat = record->GetDBStat();
  // Must come before the buffs of equipment, saves, guild, passive skills and perks are added
  // below, or it would wipe them.
  _player->pBuffs().Clear();
  _player->pHeroStatus()->Init(record->name, kHeroRow, stat, Inventory::Instance().GetEquipItems());
  co_await _player->WearSkinItem(record->skin_id);
  TakePlaceInFront();

  _player->AddEquipBuffs();
  _player->AddSavedBuffs();
  _player->RefreshGuildBuffs();
  _player->RefreshPassiveAllSkills();
  HeroSetUp::AddPerkBuffs(*_player);

  // The bars are created only in a dungeon; elsewhere _playerInfo is not set here, hence the test
  // before its Init.
  if (Scene_Base::Is<Scene_Dungeon>()) {
    SceneObject* bars = ResourceManager::Instance().SpawnNow(prefab::PlayerInfo, &object());
    if (bars) _player->_playerInfo = bars->GetComponent<PlayerInfo>();
  }
  const DungeonInfo& run = DungeonInfo::Instance();
  // At level 10 this is true from a cover level of 24 on.
  _player->_isEnterHighLevel =
      run._dungeonType == EDungeonType::Dungeon && run._cover_level >= stat->_level + kFrighteningLevels;
  // The order matters: the status is refreshed once the buffs are in place, then HP and MP are
  // filled to its maxima, and only then are the bars set up.
  _player->RefreshStatus(stat);
  FillUp();
  if (_player->_playerInfo) _player->_playerInfo->Init(_player);
  _player->ResetSetSortingLayerAndOrder();
  _player->RefreshAutoSkills();
}

void PlayerState_Enter::TakePlaceInFront() {
  _player->SetZOrder(-0.5f);
  _player->SetSortingLayerAndOrder(SpriteOrderLayer::Player, 0);
}

void PlayerState_Enter::FillUp() {
  _player->pHeroStatus()->MaxHp();
  _player->pHeroStatus()->MaxMp();
}

// ---- Free states ----

bool PlayerState_Free::TakeRequest() {
  // Each request is cleared as it is read, so it is served once. Only one is taken per call: if a
  // skill and a portal are both waiting, the skill goes first and the portal stays for a later
  // call.
  if (auto skill = std::exchange(_player->_clickedSkillInfo, nullptr))
    Go(EPlayerState::Skill, std::move(skill));
  else if (std::exchange(_player->_isClickedInteraction, false))
    Go(EPlayerState::Interaction);
  else if (std::exchange(_player->_isClickedCreatePortal, false))
    Go(EPlayerState::CreatePortal);
  else
    return false;
  return true;
}

bool PlayerState_Free::TakeDirection() {
  if (_player->HeldDirection() == 0) return false;
  Go(EPlayerState::Walk);
  // The state that is now current ticks at once, so the hero does not lose a frame before its
  // first step.
  pFsm().GetCurrentState()->Tick();
  return true;
}

std::shared_ptr<SkillInfo> PlayerState_Free::GetDefaultSkill() { return _player->_skillmanager->GetDefaultSkill(); }

// ---- Idle ----

void PlayerState_Idle::Enter(const StateParameters&) {
  // A direction that is still held skips the idle animation altogether.
  if (_player->HeldDirection() != 0) return Go(EPlayerState::Walk);
  _player->PlayAnim(ECharacterAnimType::Idle);
  if (PlayerState_Auto::IsWanted()) Go(EPlayerState::Auto);
}

void PlayerState_Idle::Tick() {
  // After a successful request or direction this state has been left, so automatic play is
  // considered only if the player wants nothing.
  if (!IsCurrent() || TakeRequest() || TakeDirection()) return;
  if (PlayerState_Auto::IsWanted()) Go(EPlayerState::Auto);
}

bool PlayerState_Idle::IsFindMonster() const {
  // all_of is true for an empty list, so a room without monsters gives false, as does having no
  // room.
  return Room() && !std::ranges::all_of(Room()->pMonsters(), &Monster::IsDied_EnterPortal);
}

// ---- Footsteps ----

bool Footsteps::IsDue(const Hero& hero, float stride) {
  // The countdown runs on every call, even while the hero cannot move. A stride of 0.3 at a speed
  // of 1.5 sets the next wait to 0.2 s, and the test for a speed above 0 guards that division.
  _walk_sound_delay -= hero.engine().clock.frame_time;
  const float speed = hero.pStatus().pMoveSpeed_Calculated();
  if (_walk_sound_delay >= 0 || speed <= 0) return false;
  _walk_sound_delay = stride / speed;
  return true;
}

void Footsteps::Play() { GameSoundManager::Instance().PlaySFX(GameSound::sfx_hero_walk, 0, 1, 0.5f); }

void Footsteps::Tick(const Hero& hero, float stride) {
  // IsDue is asked first, so the countdown also runs for skins that make no sound.
  if (IsDue(hero, stride) && hero._skinInfo && hero._skinInfo->__is_sound_walk) Play();
}

// ---- Walk ----

// In a stage or a duel there are none. Automatic battle, which may have nothing to do there, would tell it in every
// frame.
static void TellPlayersAround(EMoveType move) {
  if (!SharedPlaceManager::Instance()) return;
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_Move(static_cast<int32_t>(move));
}

void PlayerState_Move::Enter(const StateParameters&) {
  if (_player->HeldDirection() == 0) return Go(EPlayerState::Idle);
  _player->PlayAnim(ECharacterAnimType::Walk);
  _footsteps.WaitFirst(kFirstStepSeconds);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerMove(_player->_clickedMoveType));
}

void PlayerState_Move::Tick() {
  // The exchange stores the new type and yields the old one, so others are told only when it
  // changes.
  if (std::exchange(_current_move_type, _player->_clickedMoveType) != _player->_clickedMoveType)
    TellPlayersAround(_current_move_type);
  // A request that was taken has left this state, so no step may follow.
  if (!TakeRequest()) WalkOn();
}

void PlayerState_Move::WalkOn() {
  if (_player->HeldDirection() == 0) return Go(EPlayerState::Idle);
  Update_Move(_player->HeldDirection());
  _footsteps.Tick(*_player, kStride);
}

void PlayerState_Move::Update_Move(float direction) {
  Motion::Walk(*_player, direction, _player->pStatus().pMoveSpeed_Calculated());
  FollowX();
}

void PlayerState_Move::Exit() {
  StopWalking();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerMove(EMoveType::None));
}

void PlayerState_Move::StopWalking() {
  HeroState::Exit();
  Motion::SetAnimSpeed(*_player, 1);
  // Forgetting the type makes the next walk count as a change, even in the same direction, so it
  // is told again.
  _current_move_type = EMoveType::None;
  TellPlayersAround(EMoveType::None);
}

// The centre tells on which side an obstacle lies, the near edge how far off it is. Going right
// from 2 with a range of 1, one centred at 4 with its left edge at 2.8 counts, as 3 > 2.8. A
// direction of 0 is treated as left.
bool PlayerState_Move::TestCollisionObstacle(const MapRoom& room, float range, float direction) const {
  return std::ranges::any_of(room.pObstacles(), [&](const ColliderEntity_Obstacle* obstacle) {
    const int32_t team = _player->pTeam();
    // An obstacle counts only if it can be destroyed by both entity types of this team.
    if (!obstacle->CanDestroy(EEntityType::Player, team) || !obstacle->CanDestroy(EEntityType::NetPlayer, team))
      return false;
    const float x = obstacle->GetPosV2().x;
    return direction > 0 ? x > X() && X() + range > obstacle->pLeft() : x < X() && X() - range < obstacle->pRight();
  });
}

// ---- RunTo ----

void PlayerState_RunTo::Enter(const StateParameters& parameters) {
  _target_pos = parameters.Get<Vec3>(0);
  // Distance and side are fixed here. Tick counts the distance down and does not compare
  // positions, so the hero never turns back after overshooting.
  _remain_dist = std::abs(_target_pos.x - X());
  _direction = Motion::Side(_target_pos.x - X());
  _footsteps.WaitFirst(0);
  _hero->PlayAnim(ECharacterAnimType::Run, true);
}

void PlayerState_RunTo::Tick() {
  // Footsteps divides by the walking speed while the run goes twice as fast, so this stride sounds
  // about every 0.36 of ground.
  constexpr float kRunningStride = 0.18f;
  // Arrival is noticed in the tick after the last step. The steps change only x, so the target is
  // now set in full.
  if (_remain_dist <= 0) {
    object().SetPosition(_target_pos);
    FollowX();
    return Go(EPlayerState::Idle);
  }
  const float speed = 2 * _hero->pStatus().pMoveSpeed_Calculated();
  // The last step is cut to what is left: at a speed of 3 and a frame of 0.02 s a step is 0.06,
  // but with 0.04 to go it is 0.04.
  const float step = std::min(speed * FrameTime(), _remain_dist);
  _remain_dist -= step;
  _hero->PlayAnim(ECharacterAnimType::Run);
  _hero->SetDirection(_direction);
  Motion::MatchPace(*_hero, speed);
  _hero->SetPos(X() + step * _direction, _hero->GetPosV2().y);
  FollowX();
  _footsteps.Tick(*_hero, kRunningStride);
}

void PlayerState_RunTo::Exit() {
  HeroState::Exit();
  // The run matched the animation to its speed; the next state should start at the normal one.
  Motion::SetAnimSpeed(*_hero, 1);
}
