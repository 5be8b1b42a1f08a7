/*
 * Replaces those states of the hero that must work differently in a friendly match. Enter builds
 * the fighter from the row chosen in FriendlyPVPInfo, so the choice must be made before the
 * fighter begins to play. Idle asks the room whether the match is on, and both Idle and Move take
 * the default blow from the fighter's own equipment. The states find their fighter as a component
 * on the object that they share with it.
 */
#include "game/field_pvp/friendly/FriendlyPlayerStates.h"

#include "app/assets/ResourceManager.h"
#include "data/PlayedHero.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/skills/SkillManager.h"
#include "game/field_pvp/friendly/FriendlyPVPInfo.h"
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/items/ItemInfo.h"
#include "game/party/NetPlayerClient.h"
#include "records/Player.h"

using namespace engine;

static Player_FriendlyPVP& FighterOf(const Component& state) { return *state.GetComponent<Player_FriendlyPVP>(); }

// Shared by Idle and Move, which have different bases. Without a weapon it passes null.
static std::shared_ptr<SkillInfo> BlowOfOwnWeapon(const Player_FriendlyPVP& fighter) {
  return fighter._skillmanager->GetDefaultSkill(fighter.Weapon().get());
}

Task<> PlayerState_FriendlyPVP_Enter::Prepare() {
  Player_FriendlyPVP& fighter = FighterOf(*this);
  const auto* row = fighter._friendPVPInfo = FriendlyPVPInfo::Instance().pCharacterInfo();
  // Stops before anything is built, so the fighter then has no weapon and no mark, and
  // `_playerInfoPVP` stays null.
  if (!row) co_return LogError("pvp", "no character was chosen");
  fighter._life = row->_life;
  // Weapon() searches this list, so the weapon must be in it before a default skill is asked for.
  fighter._equips.push_back(std::make_shared<EquipInfo>(row->_weapon));

  auto* record = HeroOrNull();
  // Cleared before AddSavedBuffs, as clearing later would take the saved buffs away again.
  fighter.pBuffs().Clear();
  HeroSetUp::TakeReadyMade(fighter, record ? record->name : "", *row);
  fighter.AddSavedBuffs();

  co_await fighter.WearSkin(row->_skin);
  fighter.RefreshPassiveAllSkills();
  FillUp();

  // The mark may fail to spawn. The fighter then goes on without one, which is why its users test
  // it for null.
  if (SceneObject* mark = ResourceManager::Instance().SpawnNow(prefab::PlayerInfo_FriendlyPVP, &object())) {
    fighter._playerInfoPVP = mark->GetComponent<PlayerInfo_FriendlyPVP>();
    fighter._playerInfoPVP->Init(&fighter);
  }
  TakePlaceInFront();
}

void PlayerState_FriendlyPVP_Idle::Tick() {
  if (NetPlayerClient::Instance().pGameState() == ENetGameState::NETGAMESTATE_PLAYING)
    PlayerState_Idle::Tick();
  else
    TakeDirection();
}

std::shared_ptr<SkillInfo> PlayerState_FriendlyPVP_Idle::GetDefaultSkill() { return BlowOfOwnWeapon(FighterOf(*this)); }

std::shared_ptr<SkillInfo> PlayerState_FriendlyPVP_Move::GetDefaultSkill() { return BlowOfOwnWeapon(FighterOf(*this)); }

void PlayerState_FriendlyPVP_Acrobatics::Enter(const StateParameters& parameters) {
  if (const auto& mark = FighterOf(*this)._playerInfoPVP) mark->Hide();
  PlayerState_Acrobatics::Enter(parameters);
}

void PlayerState_FriendlyPVP_Acrobatics::Exit() {
  PlayerState_Acrobatics::Exit();
  // Shown again only after the base state has finished its own exit, the reverse of the order in
  // Enter.
  if (const auto& mark = FighterOf(*this)._playerInfoPVP) mark->Show();
}

void PlayerState_FriendlyPVP_Die::Enter(const StateParameters&) {
  _player->pBuffs().Remove_Debuffs();
  _player->PlayAnim(ECharacterAnimType::Die, true);
}

void PlayerState_FriendlyPVP_Down::Enter(const StateParameters& parameters) {
  PlayerState_FriendlyPVP_Die::Enter(parameters);
  CallLater("get up", 2, [this] { Go(EPlayerState::Idle); });
}
