#pragma once
#include "game/combat/Character.h"
#include "game/party/NetPlayerClient.h"

// What the players of a room share. Who plays alone does a thing here, at once; in a room the others are told instead,
// and every client, this one too, does it when the room replays it. So the rules of fights call these, and need not ask
// whether anybody else is there. Texts have the same in `Character::ShowText_Type1` and `_Type2`.
namespace Together {

// ---- Who plays, and who decides ----

inline NetPlayerClient& Room() { return NetPlayerClient::Instance(); }
// Whether a game with others is running.
inline bool IsOn() { return NetPlayerClient::pIsNetPlaying(); }
// The same, but not in the village: there everybody still looks after himself.
bool IsFighting();
// One client of a party, the game master's, decides for all monsters and tells the others.
inline bool IsGameMaster() { return IsOn() && Room().VerifyPartyGameMarster(); }
// True for the game master, and for who plays alone.
inline bool DecidesHere() { return !IsOn() || IsGameMaster(); }
// Whether this client decides what becomes of that fighter. In a room each hero is its own client's.
bool DecidesFor(const Character& fighter);

// ---- Here, or by the room ----

// How damage without a blow is shown.
struct DamageNumber {
  ECharacTextType type;
  float seconds = Character::kTextSeconds;
  float direction = 0;
  bool shakes_in_room = false;
};
// Damages a fighter without a blow: no dodge, no defence, and no message on the bus. True if it was done here.
bool Hurt(Character& target, int32_t damage, const DamageNumber& number);
void GiveHp(Character& hero, int32_t amount);
void GiveMp(Character& hero, int32_t amount);
// Holds the hero's points to a new maximum.
void FitHp(Character& hero);
void FitMp(Character& hero);
void AddBuff(Character& target, EBufType type, const BuffParameters& parameters, Character& caster);
void ShowEffect(Character& target, prefab effect, ECharBoneType bone = ECharBoneType::Body_Center,
                bool follows = false);
// The effect of a blow, see `::ShowHitEffect`.
void ShowHitEffect(Character& target, prefab effect, ECharBoneType bone);
void PlaySound(sound key, float volume = 1);
void PlaySound(GameSound key, float volume = 1);

// ---- Anything else ----

// Reports to the room, if there is one, and answers whether there was; if not, the thing is to be done here:
//   if (!Together::Tell(&RoomSender::Add_RP_Door, room, cell)) Go(EPlayerState::Door, …);
template <class... Parameters>
bool Tell(void (NetRooms::RoomSender::*report)(Parameters...), const std::type_identity_t<Parameters>&... values) {
  if (!IsOn()) return false;
  (Room().*report)(values...);
  return true;
}
// Tells of a buff that is, or has been, added here too.
bool TellBuff(const Character& target, const std::string& key, EBufType type, const BuffParameters& parameters,
              const Character& caster);
void TellBuffGone(const Character& fighter, const std::string& key);
// Tells that this client has moved a fighter of its own: the local hero, or the game master's monster.
void TellStep(const Character& fighter, float dx);
// Plays a sound on this client only; nothing for `None`.
void PlayHere(sound key, float volume = 1);
void PlayHere(GameSound key, float volume = 1);

}  // namespace Together

using NetRooms::RoomSender;
