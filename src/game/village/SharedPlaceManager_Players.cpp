// What the realtime client hears of the other players becomes their avatars, bubbles and chat lines. All of it is
// another client's word: sizes and numbers are bounded here, and texts are shown as they were written.
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/value/TextFormat.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemTool.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "game/village/SharedPlaceManager.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"

using namespace engine;

namespace {

// Each count cuts off the surplus and keeps the rest usable. A newcomer beyond 128 avatars is
// refused, while those already here go on being updated. Skills and perks beyond theirs are
// skipped as a message is read.
constexpr size_t kMostAvatars = 128, kMostSkills = 16, kMostPerks = 256;
// Counted in bytes, not letters: 64 bytes hold 64 ASCII letters, but only 21 letters of three
// bytes each in UTF-8. The shorter limit also serves for guild names and the date of a chat line.
constexpr size_t kMostOfName = 64, kMostOfLine = 600;  // bytes
constexpr int32_t kHighestStat = 100'000;

// Cuts it between two letters, and keeps it on one line.
std::string Shortened(std::string text, size_t longest) {
  while (longest > 0 && longest < text.size() && (text[longest] & 0xC0) == 0x80) --longest;
  // In UTF-8 a byte of the form 10xxxxxx continues a letter, so the loop above steps back until
  // the cut falls before a first byte. With a limit of 64 and a three-byte letter at bytes 63 to
  // 65, the text ends after 63 bytes. A shorter text skips the loop, and the minimum keeps the
  // resize from padding it.
  text.resize(std::min(text.size(), longest));
  // Line breaks and tabs become spaces. The letter is taken as unsigned, because where char is
  // signed the bytes of non-ASCII letters are negative and would be replaced too.
  std::ranges::replace_if(
      text, [](unsigned char letter) { return letter < ' '; }, ' ');
  return text;
}

// Nobody is seen in his own house.
bool IsAtHome(int32_t region, int32_t room_id) { return region == 1 && room_id == 2; }

// False for everybody while no hero is selected.
bool IsOwnHero(int32_t player_id) {
  auto* hero = HeroOrNull();
  return hero && hero->id == player_id;
}

// None also for the own hero, which never has one.
SCNetPlayer* AvatarOf(int32_t player_id) {
  // None as well while the scene has no avatar manager, so callers test the result before use.
  return SCNetPlayerManager::Instance() ? SCNetPlayerManager::Instance()->GetPlayer(player_id) : nullptr;
}

// Makes a fresh record for each message. The level and the six attributes are clamped: -5 becomes
// 0, and 250,000 becomes 100,000.
std::shared_ptr<DBStat> ConvertToDBStat(const PlayerEvent::PlayerStatus& status) {
  const auto bounded = [](int32_t points) { return std::clamp(points, 0, kHighestStat); };
  auto stat = std::make_shared<DBStat>();
  stat->_level = bounded(status.level());
  stat->_exp = status.exp();
  stat->_expMax = status.exp_max();
  stat->_str = bounded(status.strength());
  stat->_int = bounded(status.intelligence());
  stat->_dex = bounded(status.dexterity());
  stat->_con = bounded(status.constitution());
  stat->_wis = bounded(status.wisdom());
  stat->_luk = bounded(status.luck());
  stat->_class = status.class_();
  return stat;
}

// The order counts, as the list carries no names: deco1 comes first and deco7 last.
std::vector<int32_t> ConvertToDeco(const PlayerEvent::PlayerDeco& deco) {
  return {deco.deco1(), deco.deco2(), deco.deco3(), deco.deco4(), deco.deco5(), deco.deco6(), deco.deco7()};
}

// Keeps the order of the message, and stops adding after the sixteenth key.
std::vector<int32_t> ConvertToSkills(const google::protobuf::RepeatedPtrField<PlayerEvent::SkillInfo>& skills) {
  std::vector<int32_t> keys;
  for (const auto& skill : skills)
    if (keys.size() < kMostSkills) keys.push_back(skill.skill_key());
  return keys;
}

// A key sent twice is held once, with its later points. When 256 different keys are held, the rest
// of the message is skipped, even new points for a key already there.
std::map<int32_t, int32_t> ConvertToPerks(const google::protobuf::RepeatedPtrField<PlayerEvent::PerkInfo>& perks) {
  std::map<int32_t, int32_t> points;
  for (const auto& perk : perks)
    if (points.size() < kMostPerks) points[perk.key()] = perk.point();
  return points;
}

// The own hero is needed only to tell whether the newcomer is among its friends. The initializers
// must stay in the order in which Description declares its fields, as C++ demands.
SCNetPlayer::Description DescriptionOf(const PlayerEvent::PlayerInfo& info, const DBGame_tb_player& own_hero) {
  return {.name = Shortened(info.player_name(), kMostOfName),
          .is_gm = info.is_gm(),
          .stat = ConvertToDBStat(info.status()),
          .customizing_keys = ConvertToDeco(info.deco()),
          .item_skin_key = info.skin_id(),
          .hide_skin = info.options().hide_skin(),
          .hide_helm = info.options().hide_helm(),
          .is_my_friend = own_hero.friends.Find(info.id()) != nullptr,
          .guild_name = Shortened(info.guild_name(), kMostOfName),
          .has_pass = info.pass_right_stage_clear()};
}

// Writes into the own hero's list of friends, so the entry is right as soon as the friend's avatar
// stands here. The channel stays empty while the client has none.
void NoteWhereFriendIs(DBGame_tb_player_friend& known, const PlayerEvent::PlayerInfo& info, Vec2 position) {
  const QvClient* client = QvClient::Instance();
  const auto channel = client ? client->_current_region_channel : nullptr;  // who is seen is on the hero's own
  known.is_online = true;
  known.channel = channel ? std::to_string(channel->id()) : "";
  known.region_id = info.region();
  known.room_id = info.room_id();
  known.position = position;
}

}  // namespace

// ---- Coming and going ----

// What is no number stands in the middle.
std::optional<Vec2> SharedPlaceManager::FindPlace(int32_t room_id, float x) const {
  const MapRoom* room = Map::Instance() ? Map::Instance()->FindRoom(room_id) : nullptr;
  // An empty result means that there is no such room or no map. Callers rely on this to turn away
  // unknown room numbers.
  if (!room) return {};
  // Comparisons with NaN are false, so without this test the clamping below would quietly put it
  // at the left wall.
  if (std::isnan(x)) return room->GetPos_CenterBottom();
  // In a room from -4 to 4, an x of 50 becomes 4. The height is the room's own; the one sent is
  // not used.
  return Vec2{std::max(room->pLeft(), std::min(x, room->pRight())), room->GetPos_Bottom()};
}

// Copies the message, because the routine goes on after the caller's reference may have ended.
Job<bool> SharedPlaceManager::AddVillagePlayer(const PlayerEvent::PlayerInfo& info) {
  return StartRoutine(CoAddVillagePlayer(std::make_shared<PlayerEvent::PlayerInfo>(info)));
}

// Sorts the news into three cases: an avatar already here is at most moved, the own hero is at
// most put in place, and anybody else gets a new avatar. The result is true for the own hero and
// for a new avatar that is still there once dressed, and false otherwise.
Task<bool> SharedPlaceManager::CoAddVillagePlayer(std::shared_ptr<const PlayerEvent::PlayerInfo> info) {
  SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  const std::shared_ptr<DBGame_tb_player> own_hero = GlobalData::Instance()._selected_player;
  const std::optional<Vec2> place = FindPlace(info->room_id(), info->position().x());
  // All this is tested before anything is spawned, so a refusal leaves nothing half made behind.
  if (!avatars || !own_hero || !place || info->id() < 1) co_return false;
  const Vec2 position = *place;
  // The news of his door may have been missed.
  if (SCNetPlayer* known = avatars->GetPlayer(info->id())) {
    // In the same room nothing is touched; where the avatar walks is left to MovePlayer.
    if (known->pRoomID() == info->room_id()) co_return false;
    UpdatePlayerRoom(info->id(), info->region(), info->room_id());
    known->SetPos(position);
    // Set along with the position, so that the place shown and the place last heard of agree.
    known->_serverPosX = position.x;
    co_return false;
  }
  if (IsOwnHero(info->id())) {
    Player* me = Player::Instance();
    // The hero is moved only when it stands in the room named and the player is not steering it;
    // otherwise late news would pull it back in mid-walk.
    if (me && me->pRoomID() == info->room_id() && me->pClickedMoveType() == EMoveType::None) me->SetPos(position);
    co_return true;
  }
  // Tested after the two cases above, so a full village still updates those it has.
  if (avatars->pEntities().size() >= kMostAvatars) co_return false;

  // All that later news may change is set before the wait for its looks.
  const Spawned<SCNetPlayer> avatar = &avatars->Spawn(info->id());
  avatar->SetRegion(info->region());
  avatar->SetMapRoom(info->room_id());
  avatar->SetPos(position);
  avatar->_serverPosX = position.x;
  // Started here but awaited only at the end, so that equipment, skills, perks and pet are set
  // before any later message can change them.
  const Job<bool> dressed = avatar->Init(DescriptionOf(*info, *own_hero));
  PlayerUIHelper::Of(avatar->object());
  avatar->SetEquips(ItemTool::ConvertToEquipInfos(info->equips()), true, false);
  avatar->SetSkills(ConvertToSkills(info->skills()));
  avatar->SetPerks(ConvertToPerks(info->perks()), true);
  PetManager::Instance()->Spawn(avatar.get(), info->pet_id());
  if (const auto known = own_hero->friends.Find(info->id())) NoteWhereFriendIs(*known, *info, position);

  // During this wait RemoveVillagePlayer may take the avatar away, so it is tested again before
  // use.
  co_await dressed;
  // Asks the avatar and not the message, as a door may have been passed meanwhile. This line can
  // only hide, so it does not bring back an avatar that UpdatePlayerRoom has hidden during the
  // wait.
  if (avatar && IsAtHome(avatar->pRegionID(), avatar->pRoomID())) avatar->SetActive(false);
  co_return avatar.get() != nullptr;
}

void SharedPlaceManager::RemoveVillagePlayer(int32_t player_id) {
  if (SCNetPlayerManager* avatars = SCNetPlayerManager::Instance()) avatars->RemovePlayer(player_id);
}

void SharedPlaceManager::ClearVillagePlayers() {
  if (SCNetPlayerManager* avatars = SCNetPlayerManager::Instance()) avatars->DespawnAll();
}

// Collects the ids of players who are heard of but may have no avatar. The own hero is left out,
// because AvatarOf never finds it and each of its messages would add it.
void SharedPlaceManager::InsertRetrievePlayer(int32_t player_id) {
  if (!IsOwnHero(player_id)) _retrive_force_player_ids.Insert(player_id);
}

// ---- Walking and talking ----

void SharedPlaceManager::MovePlayer(const PlayerEvent::PlayerMove& move, float latency) {
  SCNetPlayer* avatar = AvatarOf(move.player_id());
  // The move itself is dropped; only the id is kept.
  if (!avatar) return InsertRetrievePlayer(move.player_id());
  const std::optional<Vec2> place = FindPlace(move.room_id(), move.position().x());
  // A move in another room is ignored, since only UpdatePlayerRoom and the arrival set an avatar's
  // room. Otherwise an x of one room would be applied in another.
  if (!place || avatar->pRoomID() != move.room_id()) return;
  const auto way = static_cast<EMoveType>(move.move_type());
  // The number sent may match no value of the enum, so all but left and right count as standing
  // still.
  avatar->_moveType = way == EMoveType::Left || way == EMoveType::Right ? way : EMoveType::None;
  avatar->_serverLatency = latency;
  // Only the goal is noted here; the avatar's own position is not set.
  avatar->_serverPosX = place->x;
}

void SharedPlaceManager::UpdatePlayerRoom(int32_t player_id, int32_t region, int32_t room_id) {
  SCNetPlayer* avatar = AvatarOf(player_id);
  if (!avatar) return;
  // Going home hides the avatar and leaves its old region and room as they are. Coming out shows
  // it again, and the lines below then give it the new ones.
  avatar->SetActive(!IsAtHome(region, room_id));
  // The x of 0 means nothing here: the call only asks whether the room exists.
  if (IsAtHome(region, room_id) || !FindPlace(room_id, 0)) return;
  avatar->SetRegion(region);
  avatar->SetMapRoom(room_id);
}

void SharedPlaceManager::ShowPlayerEmoji(int32_t player_id, int32_t emoticon_id) {
  // The cast gives both branches one type, as the own hero and the avatars are of different
  // classes. Either may be none.
  Hero* hero = IsOwnHero(player_id) ? static_cast<Hero*>(Player::Instance()) : AvatarOf(player_id);
  if (hero) PlayerUIHelper::Of(hero->object()).ShowEmoticon(emoticon_id);
}

void SharedPlaceManager::InsertChat(const PlayerEvent::Chat& chat, bool isOldChat) {
  constexpr size_t kMostRemembered = 200;
  auto* own_hero = HeroOrNull();
  if (!own_hero) return;
  // Guild lines have their own queue, so busy public chat cannot push them out. Each queue keeps
  // the newest 200.
  auto& heard = chat.group() == ObserverSystem::Msg::OnNetwork_ChatMessage::Guild ? _heard_guild_chat : _heard_chat;
  // Kept as bytes, so that InsertOldChat can tell a line it already has by plain comparison.
  heard.push_back(chat.SerializeAsString());
  if (heard.size() > kMostRemembered) heard.pop_front();
  SCNetPlayer* avatar = AvatarOf(chat.player_id());
  const Player* me = Player::Instance();
  if (!avatar || isOldChat) {
    // Old lines get no bubble, even when their speaker stands here. The id is noted in both cases.
    InsertRetrievePlayer(chat.player_id());
  } else if (me && chat.region() == own_hero->region && chat.room_id() == me->pRoomID()) {
    // Reached only by a new line spoken in the hero's own region and room. The chat line below is
    // written wherever it was spoken.
    PlayerUIHelper::Of(avatar->object()).ShowChat(Shortened(chat.message(), kMostOfLine));
  }
  WriteChatLine(chat, isOldChat);
}

// The history comes again whenever a cut line is back.
void SharedPlaceManager::InsertOldChat(const PlayerEvent::OldChat& old) {
  // A copy of both queues, so InsertChat may add to them and drop from them while the loop runs.
  std::set<std::string> known(_heard_chat.begin(), _heard_chat.end());
  known.insert(_heard_guild_chat.begin(), _heard_guild_chat.end());
  for (const PlayerEvent::Chat& line : old.chat())
    if (!known.contains(line.SerializeAsString())) InsertChat(line, true);
}

// The form's places are {0} for the level, {1} for the name, {2} for the message and {3} for the
// date.
std::string SharedPlaceManager::ChatLine(std::string_view form, const PlayerEvent::Chat& chat) {
  // Each by itself: the script of a name says nothing about the message.
  return Format(form, chat.player_level(), ShownText(Shortened(chat.player_name(), kMostOfName)),
                ShownText(Shortened(chat.message(), kMostOfLine)), ShownText(Shortened(chat.regdate(), kMostOfName)));
}

// ---- Changes of looks and numbers ----

void SharedPlaceManager::UpdatePlayerSkills(const PlayerEvent::PlayerSkillChanged& change) {
  // Without an avatar the change is dropped here and in the methods below. Nothing is lost by it,
  // as the message that brings a player carries these values too.
  if (SCNetPlayer* avatar = AvatarOf(change.player_id())) avatar->SetSkills(ConvertToSkills(change.skills()));
}

void SharedPlaceManager::UpdatePlayerDeco(const PlayerEvent::PlayerDecoChanged& change) {
  SCNetPlayer* avatar = AvatarOf(change.player_id());
  if (!avatar) return;
  // Storing the keys alone changes a field only, so the parts are refreshed after it.
  avatar->_customizingKeys = ConvertToDeco(change.decos());
  avatar->RefreshParts();
}

void SharedPlaceManager::UpdatePlayerEquip(const PlayerEvent::PlayerEquipChanged& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id()))
    avatar->SetEquips(ItemTool::ConvertToEquipInfos(change.equips()), true, false);
}

void SharedPlaceManager::UpdatePlayerPerk(const PlayerEvent::PlayerPerkChanged& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id())) avatar->SetPerks(ConvertToPerks(change.perks()), true);
}

// Carries one perk, where UpdatePlayerPerk hands over a whole set.
void SharedPlaceManager::UpdatePlayerPerkOne(const PlayerEvent::PlayerPerkChangedOne& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id())) avatar->ChangePerk(change.key(), change.point(), true);
}

void SharedPlaceManager::UpdatePlayerStatus(const PlayerEvent::PlayerStatusChanged& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id())) avatar->ChangeStat(ConvertToDBStat(change.status()));
}

void SharedPlaceManager::UpdatePlayerOptions(const PlayerEvent::PlayerOptionChanged& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id()))
    avatar->SetHideSkinAndHelm(change.options().hide_skin(), change.options().hide_helm());
}

void SharedPlaceManager::UpdatePlayerGuild(const PlayerEvent::PlayerGuildChanged& change) {
  if (SCNetPlayer* avatar = AvatarOf(change.player_id()))
    avatar->ChangeGuildName(Shortened(change.guild_name(), kMostOfName));
}

void SharedPlaceManager::UpdatePlayerSkin(int32_t player_id, int32_t skin_id) {
  SCNetPlayer* avatar = AvatarOf(player_id);
  // Skin 0 stands for no special skin and leads back to the default one.
  if (avatar) skin_id == 0 ? avatar->ChangeDefaultSkin(true, true) : avatar->ChangeSkin(skin_id, true, true);
}

void SharedPlaceManager::UpdatePlayerPet(int32_t player_id, int32_t pet_id) {
  SCNetPlayer* avatar = AvatarOf(player_id);
  if (!avatar) return;
  Pet* pet = PetManager::Instance()->Get(avatar);
  // The same pet stays as it is, instead of vanishing and coming anew.
  if (pet && pet->_tableInfo && pet->_tableInfo->_key == pet_id) return;
  // The old pet goes before the new one is spawned, so that the avatar never has two.
  if (pet) pet->Despawn();
  PetManager::Instance()->Spawn(avatar, pet_id);
}
