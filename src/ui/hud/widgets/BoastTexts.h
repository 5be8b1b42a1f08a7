#pragma once
#include "core/Messages.h"

// What the HUD says of another player's find or reinforcement; empty for what is not worth a banner.
std::string BoastText(const ObserverSystem::Msg::OnNetwork_BoastItemShow& find);
std::string BoastText(const ObserverSystem::Msg::OnNetwork_BoastItemReinforceShow& feat);
