#pragma once
#include "engine/core/Component.h"
#include "engine/device/SignIn.h"

// Lets the player choose an account at a provider; none if that was cancelled or has failed. `quietly` only takes one
// that was chosen before. It ends with the asker.
engine::Task<std::optional<engine::SignIn::Credential>> AskForCredential(engine::Ref<engine::Component> asker,
                                                                         engine::SignIn::Provider provider,
                                                                         bool quietly = false);
