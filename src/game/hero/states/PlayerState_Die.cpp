/*
 * Lays the hero down and, when the revive scroll is used, stands it up again. Enter strips the
 * debuffs, plays the fall and tells buffs, pet and listeners of the death; after that the state
 * waits for a call from outside. Revive_UseReviveScroll tells the party of the full bars and then
 * revives either through the party or on this device.
 */
#include "game/hero/states/PlayerState_Die.h"

#include "core/Messages.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/map/Lantern.h"
#include "game/party/Together.h"
#include "ui/framework/UIManager.h"

// The offers of revival are ready before anybody dies.
void PlayerState_Die::OnInited() {
  HeroState::OnInited();
  UIManager* panels = UIManager::Instance();
  if (!panels) return;
  panels->GetPanel(EUIPanelType::Panel_PlayerRevive);
  panels->GetPanel(EUIPanelType::Panel_PlayerReviveWithReward);
}

void PlayerState_Die::Enter(const StateParameters&) {
  CharacterBuffs& buffs = _player->pBuffs();
  buffs.Remove_Debuffs();
  buffs.Remove_WithType(EBufType::PulledByBlackHole);
  _player->PlayAnim(ECharacterAnimType::Die, true);
  DoDie();
}

void PlayerState_Die::DoDie() {
  _player->pBuffs().OnOwnerDied();
  // The guild and the pet help again as soon as the hero gets up.
  _player->RefreshGuildBuffs();
  if (Pet* pet = _player->pPet()) pet->RefreshSkills();
  // Comes last, so that listeners find the buffs and the pet already brought up to date.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnAllPlayerDied());
}

void PlayerState_Die::Exit() {
  HeroState::Exit();
  // Runs for every way out of this state, not just for the scroll.
  if (Lantern* lantern = Lantern::Instance()) lantern->StopLanternConsume(false);
}

void PlayerState_Die::Revive_UseReviveScroll() {
  HeroStatus& status = *_player->pHeroStatus();
  Together::Tell(&RoomSender::AddPacket_Player_SetHP, _player->pClientID(), status.pHpMax_Calculated());
  Together::Tell(&RoomSender::AddPacket_Player_SetMP, _player->pClientID(), status.pMpMax_Calculated());
  // Once the request has gone to the party, the steps below are skipped, so the hero is not also
  // raised here.
  if (Together::Tell(&RoomSender::Add_RP_Revive_UseReviveScroll)) return;
  status.AddHp(status.pHpMax_Calculated());
  status.AddMp(status.pMpMax_Calculated());
  Do_BuffLegendDamageAndKnockbackWhenRevive();
  _player->DoRevive_ByReviveScroll();
}

void PlayerState_Die::Do_BuffLegendDamageAndKnockbackWhenRevive() {
  if (auto* legend = _player->pBuffs().GetBuff<Buff_Legend_DamageAndKnockbackWhenRevive>()) legend->Strike();
}
