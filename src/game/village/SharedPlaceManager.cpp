/*
 * Looks after the part of a shared place that isn't tied to single messages: the requests for
 * unknown players, the hero's pet and the boasts. Requests gather in a queue that a timer hands to
 * QvClient. Changes of the pet go through TakePet, whose broadcast returns to OnChangedPet, where
 * the pet is replaced and the others are told.
 */
#include "game/village/SharedPlaceManager.h"

#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/StatCommands.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/modes/Boasts.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using namespace engine;
using namespace ObserverSystem;

// ---- Life ----

void SharedPlaceManager::OnStarted() {
  Handler::RegListner(this, EType::OnChangedPet);
  const auto ask_for_strangers = [this] {
    _retrive_force_player_ids.Pass([](int32_t player_id) {
      if (QvClient* client = QvClient::Instance()) client->RetrievePlayerForVillageManager(player_id);
    });
  };
  engine().scheduler.CallLater(this, 1, ask_for_strangers, 1);
}

// Who knows where the others have gone meanwhile: each is asked.
void SharedPlaceManager::OnWindowShown(bool shown) {
  const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  if (!shown || !avatars) return;
  // The ids are collected before the clearing, because they are read from the very avatars that it
  // takes away.
  for (const Ref<Entity>& avatar : avatars->pEntities())
    if (avatar) InsertRetrievePlayer(avatar->pUniqueKey());
  ClearVillagePlayers();
}

void SharedPlaceManager::OnDestroyed() {
  Handler::RemoveListner(this);
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_LeaveVillage();
  Singleton::OnDestroyed();
}

void SharedPlaceManager::OnEvent(const Msg::Base& msg) {
  if (msg._type == EType::OnChangedPet) OnChangedPet();
}

// ---- The hero's pet ----

void SharedPlaceManager::OnChangedPet() {
  PetManager* pets = PetManager::Instance();
  if (!pets || !Player::Instance()) return;
  // The old pet has to leave before its successor is spawned, or two would follow the hero.
  if (Pet* old = pets->pPlayersPet()) old->Despawn();
  pets->Spawn(Player::Instance(), TheHero().pet_id);
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_ChangePet(TheHero().pet_id);
}

static void TakePet(int32_t pet_id) {
  WebClientController::SetPlayerPet(pet_id, [pet_id](bool is_set) {
    // Going without a pet is announced even if the request fails, so an expired pet disappears in
    // any case.
    if (is_set || pet_id == 0) Handler::Broadcast(Msg::OnChangedPet());
  });
}

void SharedPlaceManager::CheckPetExpiry() {
  DBGame_tb_player& hero = TheHero();
  const auto active = std::ranges::find(hero.pets, hero.pet_id, &DBGame_tb_player_pet::pet_id);
  if (hero.pet_id == 0 || active == hero.pets.end() || (*active)->remainsec >= 1) return;
  // The exchange puts 0 in place of the expired id and still yields the old one for the name. With
  // 0 set, the next check returns early and the message isn't repeated.
  const std::string& gone = TableManager::GetItemName(std::exchange(hero.pet_id, 0));

  // The first pet with time left is taken, not the one with the most: of 0, 300 and 900 seconds it
  // is the one with 300.
  const auto next = std::ranges::find_if(hero.pets, [](const auto& pet) { return pet->remainsec > 0; });
  if (next != hero.pets.end())
    return UIManager::PopupMessageBox(TableManager::GetString(2035 /* {1} would love to come along */, gone,
                                                              TableManager::GetItemName((*next)->pet_id)),
                                      EMessageBoxType::OK, [pet_id = (*next)->pet_id](bool) { TakePet(pet_id); });
  UIManager::PopupMessageBox(TableManager::GetString(2034 /* Invite it again? */, gone), EMessageBoxType::ConfirmCancel,
                             [](bool is_wanted) {
                               // Both answers end with TakePet(0); agreeing only opens the panel
                               // in addition.
                               if (is_wanted) OpenPanel(EUIPanelType::Panel_PlayerPetChange);
                               TakePet(0);
                             });
}

// ---- Boasts ----

Task<> SharedPlaceManager::CoShowBoasts(std::function<bool()> show_next) {
  for (;;) {
    // After a boast the next look comes 30 + 3 = 33 seconds later, and after an empty one just 3.
    if (show_next()) co_await Seconds(30);
    co_await Seconds(3);
  }
}

// Each kind has a loop of its own, so the pause after one doesn't hold up the other.
Task<> SharedPlaceManager::CoShowBoastReinforceMessage() { return CoShowBoasts(Boasts::ShowNextReinforcement); }

Task<> SharedPlaceManager::CoShowBoastMessage() { return CoShowBoasts(Boasts::ShowNextFind); }
