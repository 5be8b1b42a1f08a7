#pragma once
#include "records/Player.h"
#include "records/Pvp.h"
#include "tables/NpcChat.h"

namespace engine {
class Random;
}

// What NPCs say and offer, by how well they know the hero.

enum class DialogMoment { Open, Close };
std::string DialogLine(const DBGame_tb_player& player, EMapObjectType npc, DialogMoment moment, engine::Random& random);
std::string ConversationLine(const DBGame_tb_player& player, EMapObjectType npc, engine::Random& random);
// What an NPC says when the hero bumps into it; empty for nothing.
std::string WalkLine(const DBGame_tb_player& player, EMapObjectType npc, engine::Random& random);
// How well the two know each other, 0 to 100; none for strangers.
std::optional<int32_t> RelationshipScore(const DBGame_tb_player& player, EMapObjectType npc);

// ---- Quest offers

using QuestOffer = Table_NpcChat_Quest::Values;

// The quests that an NPC has for the hero, or with `None` those of all NPCs; the most urgent one first.
std::vector<const QuestOffer*> QuestOffers(const DBGame_tb_player& player, EMapObjectType npc);
// The offer that is made at the lowest level above the hero's; none when the hero's level keeps nothing from it.
const QuestOffer* NextOfferToGrowInto(const DBGame_tb_player& player);
// Whether a new quest shows over the NPC's head.
bool HasNewQuest(const DBGame_tb_player& player, EMapObjectType npc);
// The offer of which the HUD tells: the main tale's next quest, or the first of all if the hero has nothing else to do.
const QuestOffer* OfferToAnnounce(const DBGame_tb_player& player);
// Finds the offer that begins a quest, the last if there are several; none when it begins by itself.
const QuestOffer* OfferOfQuest(int32_t quest_id);

// ---- Rumours

// The text is a key of Table_String, and is about a famous player unless the name is empty.
struct Rumor {
  int32_t text;
  std::string player_name;
};
// None when the bard has nothing to tell this time.
std::optional<Rumor> DrawRumor(const DBGame_tb_stats_famous& famous, engine::Random& random);
