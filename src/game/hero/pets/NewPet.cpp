/*
 * Calls the new pet only after the list has loaded; OnChangedPet then goes out whether or not the
 * call succeeds, but not after a failed load.
 */
#include "game/hero/pets/NewPet.h"

#include "core/Messages.h"
#include "game/commands/account/StatCommands.h"
#include "ui/framework/Screens.h"

void WelcomePet(int32_t pet_id) {
  const auto welcome = [](bool is_called) {
    if (is_called) Tell(2018 /* A new friend trots along beside you! */);
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPet());
  };
  WebClientController::GetPlayerPets([pet_id, welcome](bool is_loaded) {
    if (is_loaded) WebClientController::SetPlayerPet(pet_id, welcome);
  });
}
