#include "game/hero/states/PlayerState_Auto.h"

#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/lookups/Tools.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/ActionTarget.h"
#include "game/dungeon/DoorLocks.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/hero/Player.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Props.h"
#include "game/monsters/Monster.h"
#include "game/motion/Motion.h"

using namespace engine;

bool PlayerState_Auto::IsWanted() {
  if (!GameOption::Instance()._isAutoBattle) return false;
  return Scene_Base::Is<Scene_Dungeon>() ||
         (Scene_Base::Is<Scene_PVPNormal>() && PVPSystemManager::Instance()._is_begin);
}

// It keeps the pose that it has until it really walks: with nothing to do it comes here anew in every frame.
void PlayerState_Auto::Enter(const StateParameters&) {
  StartRoutine(ActingAfterWaiting(0.11f));
  _footsteps.WaitFirst(kFirstStepSeconds);
}

void PlayerState_Auto::Tick() {
  if (TakeRequest() || TakeDirection()) return;
  if (!IsWanted() || !Room()) return Go(EPlayerState::Idle);
  AutoBattle();
  if (_footsteps.IsDue(*_player, kStride)) Footsteps::Play();
}

void PlayerState_Auto::AutoBattle() {
  const EDungeonEndType end = DungeonInfo::Instance()._dungeonEndType;
  const bool has_more_rooms =
      !Scene_Base::Is<Scene_PVPNormal>() && (end == EDungeonEndType::Instance || end == EDungeonEndType::Raid1);
  if (has_more_rooms && Room()->pMonsters().empty()) return ImprovedAutoBattle();
  AutoBattleProcess();
}

void PlayerState_Auto::Approach(float x, float near) {
  const float direction = Motion::Side(x - X());
  if (IsBarred(*_player, x - X())) return Dig(direction);
  std::abs(x - X()) < near ? Go(EPlayerState::Interaction) : Update_Move(direction);
}

void PlayerState_Auto::Dig(float direction) {
  _player->SetDirection(direction);
  const std::shared_ptr<SkillInfo> attack = GetDefaultSkill();
  attack && attack->_activeInfo && attack->_remainTime <= 0 ? Go(EPlayerState::Skill, attack) : Stand();
}

void PlayerState_Auto::Stand() {
  _player->PlayAnim(ECharacterAnimType::Idle);
  Motion::SetAnimSpeed(*_player, 1);
}

// ---- Fighting ----

// Finds the living enemy that is nearest along the floor; of two as near, the first.
static const Character* NearestEnemy(const Character& hero, const auto& fighters) {
  const Character* nearest = nullptr;
  const auto distance = [&](const Character* other) { return std::abs(other->GetPosV2().x - hero.GetPosV2().x); };
  for (const Character* other : fighters) {
    if (other->IsDied_EnterPortal() || (other->IsHero() && other->pTeam() == hero.pTeam())) continue;
    if (!nearest || distance(other) < distance(nearest)) nearest = other;
  }
  return nearest;
}

const Character* PlayerState_Auto::FindNearestMonster() const { return NearestEnemy(*_player, Room()->pMonsters()); }

const Character* PlayerState_Auto::FindNearestAIEnemyPlayer() const {
  return NearestEnemy(*_player, Room()->pAIPlayers());
}

void PlayerState_Auto::AutoBattleProcess() {
  const Character* monster = FindNearestMonster();
  const Character* rival = FindNearestAIEnemyPlayer();
  if (!monster && !rival) return Go(EPlayerState::Idle);
  const auto distance = [&](const Character* other) {
    return (other->object().Position() - object().Position()).Length();
  };
  monster && (!rival || distance(monster) < distance(rival)) ? AutoBattleMonster(*monster) : AutoBattleHero(*rival);
}

void PlayerState_Auto::AutoBattleHero(const Character& rival) {
  constexpr int32_t kBareHandedBlow = 1;  // never used on a rival
  const std::shared_ptr<SkillInfo> attack = GetDefaultSkill();
  if (!attack || rival.pStatus()._hp == 0) return Stand();
  Fight(rival, attack, attack->_baseInfo->_key != kBareHandedBlow);
}

// Towards the middle of the room, unless a heap is in the way.
static float SideWithRoom(const Character& hero, const MapRoom& room) {
  const float x = hero.GetPosV2().x, inwards = Motion::Side(room.pLeft() + room.pRight() - 2 * x);
  return IsBarred(hero, inwards) ? -inwards : inwards;
}

void PlayerState_Auto::Fight(const Character& enemy, const std::shared_ptr<SkillInfo>& attack, bool may_strike) {
  if (!attack || !attack->_activeInfo) return Stand();

  float range = attack->_activeInfo->_range;
  const auto* legend = _player->pBuffs().GetBuff<Buff_Legend_SkillRange>();
  if (legend && attack->_activeInfo->_range_type != ERangeType::Projectile) range *= 1 + legend->_rangeRate;

  // Who stands on the hero's very spot is ahead on neither side, until the hero steps aside.
  if (enemy.GetPosV2().x == X()) return Update_Move(SideWithRoom(*_player, *Room()));

  const float direction = Motion::Side(enemy.GetPosV2().x - X());
  if (CollisionManager::TestCollisionEnemy(_player, Room(), range, direction, true)) {
    _player->SetDirection(direction);
    if (may_strike && attack->_remainTime <= 0 && !IsSkillReadyWithin(range)) return Go(EPlayerState::Skill, attack);
  }
  // No range is near enough to an enemy behind a heap: the hero walks up to that, and digs.
  const float way = enemy.GetPosV2().x - X();
  const Box between{.min_x = std::min(way, 0.0f), .max_x = std::max(way, 0.0f)};
  const bool is_cut_off = Room()->IsCollisionObstacle(EEntityType::Player, _player->pTeam(), X(), between);
  Approach(enemy.GetPosV2().x, is_cut_off ? 0 : range);
}

// Only what it will really cast by itself counts: the hero would wait for any other skill for ever.
bool PlayerState_Auto::IsSkillReadyWithin(float range) const {
  return AutoChoices::FindAutoSkill(*_player, [&](const SkillInfo& skill) {
    return HeroSkills::IsWorthCastingAtEnemy(*_player, *skill._activeInfo) && skill._activeInfo->_range >= range;
  });
}

// ---- In a room that is clear ----

Task<> PlayerState_Auto::ActingAfterWaiting(float seconds) {
  doWaiting = true;
  co_await Seconds(seconds);
  doWaiting = false;
}

void PlayerState_Auto::ImprovedAutoBattle() {
  DebuffRemover();
  if (!IsCurrent()) return;
  if (doWaiting || !(AutoObject() || AutoGoDoor())) Stand();
}

// Cures one ailment at a time: the first that the remedies name.
void PlayerState_Auto::DebuffRemover() {
  std::optional<EBufType> ailment;
  for (const ToolRule& tool : ToolRules()) {
    if (tool.use != ToolUse::Remedy || !_player->pBuffs().HasBuff(tool.cures)) continue;
    if (ailment.value_or(tool.cures) != tool.cures) continue;
    ailment = tool.cures;
    if (Inventory::Instance().GetInvenSlotByItemId(tool.first))
      return ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUseItem(tool.first));
  }
}

bool PlayerState_Auto::AutoObject() {
  constexpr float kNear = 0.1f;
  AvailableInterativeMapObject* thing = FindThingToSearch(Room());
  if (!thing) return false;
  const float x = thing->GetPosV2().x;
  const bool is_near = std::abs(x - X()) < kNear;
  is_near && thing->pType() == EMapObjectType::DungeonNpc_GoblinShop ? StopAt(*thing) : Approach(x, kNear);
  return true;
}

// Whether there is a trade is up to the player, who has some seconds to tap.
void PlayerState_Auto::StopAt(AvailableInterativeMapObject& goblin) {
  goblin.UseItem();
  StartRoutine(ActingAfterWaiting(5));
  Stand();
}

static bool HasMonsters(const MapRoom* room) { return room && !room->pMonsters().empty(); }

// In a parade the treasure lies behind the boss, where nobody is left to fight.
static bool IsOpenToWorkLeft(const Door* door) {
  if (door->pIsLock()) return false;
  const bool is_parade = DungeonInfo::Instance()._dungeonType == EDungeonType::BossRush;
  return LeadsToWorkLeft(*door) || (is_parade && FindThingToSearch(Map::Instance()->FindRoom(door->pLinkedRoomID())));
}

bool PlayerState_Auto::AutoGoDoor() {
  // The last rooms may be empty, and still count where the goal is to see them all.
  if (std::ranges::none_of(Map::Instance()->pRooms(), HasMonsters, &Ref<MapRoom>::get) &&
      std::ranges::none_of(Room()->pDoors(), IsOpenToWorkLeft))
    return false;
  const Door* door = FindDoor();
  door ? Approach(door->GetPosV2().x, 0.07f) : Go(EPlayerState::Idle);
  return true;
}

// Takes an open door to monsters along the way, else one to what the goal still needs, else the one that leads deepest.
const Door* PlayerState_Auto::FindDoor() const {
  const std::vector<Door*>& doors = Room()->pDoors();
  for (const Door* door : doors) {
    const MapRoom* behind = Map::Instance()->FindRoom(door->pLinkedRoomID());
    if (HasMonsters(behind) && !behind->pIsExtra() && !door->pIsLock()) return door;
  }
  if (const auto door = std::ranges::find_if(doors, IsOpenToWorkLeft); door != doors.end()) return *door;
  if (doors.empty() || Room()->pIsLastRoom()) return nullptr;
  return std::ranges::max(doors, {}, [](const Door* door) { return door->pLinkedRoomID(); });
}
