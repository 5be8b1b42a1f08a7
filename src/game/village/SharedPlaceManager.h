#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"
#include "data/records/RetrieveQueue.h"

namespace PlayerEvent {
class Chat;
class OldChat;
class PlayerDecoChanged;
class PlayerEquipChanged;
class PlayerGuildChanged;
class PlayerInfo;
class PlayerMove;
class PlayerOptionChanged;
class PlayerPerkChanged;
class PlayerPerkChangedOne;
class PlayerSkillChanged;
class PlayerStatusChanged;
}  // namespace PlayerEvent

// The manager of a place where players meet: a village, or a shared field. It keeps the avatars of the others in step
// with the realtime channel, and looks after the hero's pet. There is no instance in other scenes.
class SharedPlaceManager : public Singleton<SharedPlaceManager>, public ObserverSystem::Listener {
 public:
  // ---- Other players, as the realtime client hears of them. News of the own hero is ignored. ----

  // True once the avatar stands, or when the own hero was put to the place named.
  engine::Job<bool> AddVillagePlayer(const PlayerEvent::PlayerInfo& info);
  void RemoveVillagePlayer(int32_t player_id);
  void ClearVillagePlayers();
  // Asks a player without an avatar to describe himself; at most once in six seconds.
  void InsertRetrievePlayer(int32_t player_id);

  void MovePlayer(const PlayerEvent::PlayerMove& move, float latency);
  void ShowPlayerEmoji(int32_t player_id, int32_t emoticon_id);
  // Writes a line into the chat's log, and unless it is an old one, over the speaker's head.
  void InsertChat(const PlayerEvent::Chat& chat, bool isOldChat);
  // Writes what was said before the hero came, but for the lines that are known.
  void InsertOldChat(const PlayerEvent::OldChat& old);

  void UpdatePlayerSkills(const PlayerEvent::PlayerSkillChanged& change);
  void UpdatePlayerDeco(const PlayerEvent::PlayerDecoChanged& change);
  void UpdatePlayerEquip(const PlayerEvent::PlayerEquipChanged& change);
  void UpdatePlayerPerk(const PlayerEvent::PlayerPerkChanged& change);
  void UpdatePlayerPerkOne(const PlayerEvent::PlayerPerkChangedOne& change);
  void UpdatePlayerStatus(const PlayerEvent::PlayerStatusChanged& change);
  void UpdatePlayerOptions(const PlayerEvent::PlayerOptionChanged& change);
  void UpdatePlayerGuild(const PlayerEvent::PlayerGuildChanged& change);
  void UpdatePlayerSkin(int32_t player_id, int32_t skin_id);
  void UpdatePlayerPet(int32_t player_id, int32_t pet_id);
  void UpdatePlayerRoom(int32_t player_id, int32_t region, int32_t room_id);

  // ---- For the state in which the hero walks about ----

  // Tells the player when the pet's time has run out, and takes the next pet or none.
  static void CheckPetExpiry();
  // Both hand one kind of other players' boasts to the HUD, each for half a minute, for as long as the scene lasts.
  engine::Task<> CoShowBoastReinforceMessage();
  engine::Task<> CoShowBoastMessage();

  void OnStarted() override;
  void OnWindowShown(bool shown) override;
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 protected:
  // Writes what a player has said into the chat's log.
  virtual void WriteChatLine(const PlayerEvent::Chat& chat, bool isOldChat) = 0;
  // Fills a line of the log with {0} level, {1} name, {2} words and {3} time, shown as they were written.
  static std::string ChatLine(std::string_view form, const PlayerEvent::Chat& chat);
  // Finds the place nearest to where another player says that he stands; none if there is no such room.
  virtual std::optional<engine::Vec2> FindPlace(int32_t room_id, float x) const;

 private:
  void OnChangedPet();
  engine::Task<bool> CoAddVillagePlayer(std::shared_ptr<const PlayerEvent::PlayerInfo> info);
  // `show_next` answers false while no boast waits.
  engine::Task<> CoShowBoasts(std::function<bool()> show_next);

  RetrieveQueue _retrive_force_player_ids;
  // As they came; the guild's apart, or a busy village would push them out.
  std::deque<std::string> _heard_chat, _heard_guild_chat;
};
