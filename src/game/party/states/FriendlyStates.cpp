/*
 * Runs the opponent of a friendly match through the states that differ from a party member's. The
 * entering state equips it from its preset row, then dresses it in a coroutine and hands over to
 * `Idle`. The other states wrap the shared ones, adding the mark's visibility or a timed return to
 * `Idle`.
 */
#include "game/party/states/FriendlyStates.h"

#include "app/assets/ResourceManager.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/HeroSetUp.h"
#include "game/party/avatars/NetPlayerInfo.h"
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"

using namespace engine;

static NetPlayer_FriendlyPVP& OpponentOf(const Component& state) {
  return *state.GetComponent<NetPlayer_FriendlyPVP>();
}

void NetPlayerState_FriendlyPVP_Enter::Enter(const StateParameters& parameters) {
  NetPlayer_FriendlyPVP& opponent = OpponentOf(*this);
  // The preset must be set before this state is entered, as it is read without a check.
  const NetPlayer_FriendlyPVP::Preset& row = *opponent._friendPVPInfo;
  opponent.SetEquips({{row._weapon, std::make_shared<EquipInfo>(row._weapon)}}, false, false);
  opponent.SetSkills({row._skills.begin(), row._skills.end()});
  object().SetLocalScale({1, 1, 1});
  HeroSetUp::TakeReadyMade(opponent, parameters.Get<std::string>(0), row);
  opponent._entered = Start(CoDress());
}

Task<> NetPlayerState_FriendlyPVP_Enter::CoDress() {
  NetPlayer_FriendlyPVP& opponent = OpponentOf(*this);
  co_await opponent.WearSkin(opponent._friendPVPInfo->_skin);
  opponent.pHeroStatus()->MaxHp();
  opponent.pHeroStatus()->MaxMp();
  if (SceneObject* mark = ResourceManager::Instance().SpawnNow(prefab::NetPlayerInfo_FriendlyPVP, &object())) {
    opponent._netPlayerInfoPVP = mark->GetComponent<NetPlayerInfo_FriendlyPVP>();
    opponent._netPlayerInfoPVP->Init(&opponent);
  }
  TakePlaceAmongAvatars();
  Go(EPlayerState::Idle);
}

void NetPlayerState_FriendlyPVP_Acrobatics::Enter(const StateParameters& parameters) {
  // The mark is absent until `CoDress` has spawned it. It is hidden first, so that the `Show` in
  // `Exit` comes later even if the base state gives up at once.
  if (const auto& mark = OpponentOf(*this)._netPlayerInfoPVP) mark->Hide();
  NetPlayerState_Acrobatics::Enter(parameters);
}

void NetPlayerState_FriendlyPVP_Acrobatics::Exit() {
  NetPlayerState_Acrobatics::Exit();
  if (const auto& mark = OpponentOf(*this)._netPlayerInfoPVP) mark->Show();
}

void NetPlayerState_FriendlyPVP_Down::Enter(const StateParameters& parameters) {
  NetPlayerState_FriendlyPVP_Die::Enter(parameters);
  // `NetPlayerState_Die` has no way out of its own, so this timer ends the fall.
  CallLater("get up", 2, [this] { Go(EPlayerState::Idle); });
}
