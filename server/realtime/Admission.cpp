#include "server/realtime/Admission.h"

#include "data/lookups/Constants.h"
#include "engine/value/Json.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"
#include "server/contests/Contests.h"
#include "server/guilds/Guild.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/social/Friends.h"
#include "server/social/Shouts.h"
#include "tables/Item.h"
#include "tables/World.h"

using google::protobuf::Message;

namespace server {
namespace {

using Code = PacketEventEnum;

// ---- Channels ----

enum Kind : uint8_t { kPrivate = 1, kWorld = 2, kRaid = 4, kField = 8, kRegion = 16, kGuild = 32 };

// A channel's name, taken apart: "region.1.2.10000" is a region's, of server 1, with the numbers 2 and 10000.
struct Place {
  Kind kind;
  std::vector<int32_t> numbers;
};

std::optional<Place> ReadPlace(const std::string& channel, int32_t server_id) {
  static constexpr struct {
    const char* beginning;
    Kind kind;
    size_t numbers;
  } kForms[] = {{"player_", kPrivate, 1}, {"world.", kWorld, 0},   {"worldraid.", kRaid, 0},
                {"field.", kField, 3},    {"region.", kRegion, 2}, {"guild.", kGuild, 1}};
  for (const auto& [beginning, kind, count] : kForms) {
    const std::string head = beginning + std::to_string(server_id);
    if (!channel.starts_with(head)) continue;
    const char separator = std::string_view(beginning).back();
    Place place{kind};
    for (std::string_view rest = std::string_view(channel).substr(head.size()); !rest.empty();) {
      const std::string_view word = rest.substr(1, rest.find(separator, 1) - 1);
      const auto number = engine::ParseInt32(word);
      if (rest.front() != separator || !number || std::to_string(*number) != word) return std::nullopt;
      place.numbers.push_back(*number);
      rest.remove_prefix(word.size() + 1);
    }
    if (place.numbers.size() == count) return place;
  }
  return std::nullopt;
}

// ---- Payloads ----

struct Saying : Speaker {
  const std::string& channel;
  const Place& place;
  Message& payload;

  template <class T>
  T& As() const {
    return static_cast<T&>(payload);
  }
  bool IsToFriend() const { return FriendsOf(world, hero).contains(place.numbers.at(0)); }
  bool IsMember(const HeroRecord* somebody) const {
    return somebody && GuildIdOf(world, *somebody) == place.numbers.at(0);
  }
  const Guild::Member* FindMember(int32_t id) const {  // or applicant
    const Guild* guild = world.Peek<Guild>(place.numbers.at(0));
    return guild ? guild->Find(id) : nullptr;
  }
};

// Writes the speaker into whichever of these fields the payload has.
bool Signed(const Saying& saying) {
  Message& payload = saying.payload;
  const auto field = [&](const char* name) { return payload.GetDescriptor()->FindFieldByName(name); };
  const auto& fields = *payload.GetReflection();
  for (const char* name : {"player_id", "id"})
    if (field(name)) fields.SetInt32(&payload, field(name), saying.hero.id);
  for (const char* name : {"player_name", "name"})
    if (field(name)) fields.SetString(&payload, field(name), saying.hero.name);
  for (const char* name : {"player_level", "level"})
    if (field(name)) fields.SetInt32(&payload, field(name), saying.hero.stat->level);
  if (field("is_gm")) fields.SetBool(&payload, field("is_gm"), saying.hero.is_gm);
  if (const auto* status = field("status"); status && status->message_type() == PlayerEvent::PlayerStatus::descriptor())
    static_cast<PlayerEvent::PlayerStatus*>(fields.MutableMessage(&payload, status))
        ->set_level(saying.hero.stat->level);
  if (!field("guild_name")) return true;
  const Guild* guild = saying.world.Peek<Guild>(GuildIdOf(saying.world, saying.hero));
  fields.SetString(&payload, field("guild_name"), guild ? guild->name : "");
  if (field("guild_id")) fields.SetInt32(&payload, field("guild_id"), guild ? guild->id : 0);
  return true;
}

// A list of numbers that begins with the speaker's id.
bool Numbered(const Saying& saying) {
  auto& list = saying.As<PlayerEvent::IntValues>();
  if (list.values_size() > 0) list.set_values(0, saying.hero.id);
  return list.values_size() > 0;
}

// A list of texts that begins with the speaker's name.
bool Named(const Saying& saying) {
  auto& list = saying.As<PlayerEvent::StringValues>();
  if (list.values_size() > 0) list.set_values(0, saying.hero.name);
  return list.values_size() > 0;
}

// A description names a village's channel that its hero is really on, for only there is his leave heard.
bool Described(const Saying& saying) {
  auto& info = saying.As<PlayerEvent::PlayerInfo>();
  if (saying.place.kind == kRegion) info.set_channel(saying.channel);
  return info.channel().starts_with("region.") && saying.channels.contains(info.channel()) && Signed(saying);
}

// The client shouts first and uses up the megaphone then, so those that he still has count as well.
bool Shouted(const Saying& saying) {
  constexpr size_t kLongestShout = 128;
  auto& list = saying.As<PlayerEvent::StringValues>();
  const auto* shouts = saying.world.Peek<Shouts>(saying.hero);
  int32_t& made = ToldOf(saying.told, saying.world, saying.hero).shouts;
  const int32_t unpaid = made - (shouts ? shouts->paid : 0);
  if (list.values_size() != 3 || unpaid >= CountInBags(saying.hero, kMegaphone)) return false;
  ++made;
  list.set_values(1, std::to_string(saying.hero.stat->level));
  list.set_values(2, std::string(engine::CutText(list.values(2), 0, kLongestShout)));
  return Named(saying);
}

// The pieces of that kind that a hero has, of that level or above: worn, in the bags, or in a letter. They are told apart
// by all that makes them different, and counted where that is nothing.
std::map<std::string, int32_t> CountPieces(const HeroRecord& hero, int32_t item_id, int32_t level) {
  std::map<std::string, int32_t> pieces;
  const auto look_at = [&](int32_t id, const auto& options) {
    if (id == item_id && (options ? options->reinforce_level : 0) >= level)
      ++pieces[std::to_string(id) + (options ? engine::WriteJson(options->ToMap()) : "")];
  };
  for (const auto& [id, row] : hero.inventory) look_at(row->item_id, row->item_options);
  for (const auto& [id, row] : hero.equipment) look_at(row->item_id, row->item_options);
  for (const auto& mail : hero.mails)
    for (const Item& item : UntakenItemsOf(*mail)) look_at(item.id, item.options);
  return pieces;
}

// Each piece can be boasted of once, also when an earlier one of its kind is gone.
bool Boasted(const Saying& saying, int32_t item_id, int32_t level) {
  auto& boasts = ToldOf(saying.told, saying.world, saying.hero).boasts;
  for (const auto& [piece, count] : CountPieces(saying.hero, item_id, level)) {
    int32_t& told = boasts[{level, piece}];
    if (told < count) return ++told, Signed(saying);
  }
  return false;
}

bool BoastedOfLegend(const Saying& saying) {
  auto& boast = saying.As<PlayerEvent::BoastItem>();
  boast.clear_data();
  const auto* item = Table_Item_Base::GetItem(boast.item_id());
  return item && item->_rarity == EEquipRarity::Legend && Boasted(saying, item->_key, 0);
}

bool BoastedOfLevel(const Saying& saying) {
  auto& boast = saying.As<PlayerEvent::BoastItemReinforce>();
  boast.clear_data();
  return IsBoastLevel(boast.item_reinforce()) && Boasted(saying, boast.item_id(), boast.item_reinforce());
}

// Tells the damage that the server has counted since the last time.
bool Struck(const Saying& saying) {
  const int32_t damage = RaidDamageOf(saying.world, saying.hero);
  const int32_t told = std::exchange(ToldOf(saying.told, saying.world, saying.hero).raid_damage, damage);
  const int32_t fresh = damage < told ? damage : damage - told;  // each week it begins anew
  saying.As<PlayerEvent::RaidRecord>().set_damage(fresh);
  return fresh > 0 && Signed(saying);
}

bool ByOperator(const Saying& saying) { return saying.hero.is_gm; }
bool AsItIs(const Saying&) { return true; }
bool SignedForFriend(const Saying& saying) { return saying.IsToFriend() && Signed(saying); }
bool NumberedForFriend(const Saying& saying) { return saying.IsToFriend() && Numbered(saying); }
bool NumberedForFormerFriend(const Saying& saying) { return !saying.IsToFriend() && Numbered(saying); }
bool NamedForAskedFriend(const Saying& saying) {
  return HasAskedFriend(saying.world, saying.hero, saying.place.numbers.at(0)) && Named(saying);
}

// Who has joined must be a member by now, and who has left must be none. Either tells it himself, or a member does.
template <bool is_member>
bool Membership(const Saying& saying) {
  const auto& list = saying.As<PlayerEvent::IntValues>();
  if (list.values_size() < 2 || list.values(0) != saying.place.numbers.at(0)) return false;
  return (list.values(1) == saying.hero.id || saying.IsMember(&saying.hero)) &&
         saying.IsMember(saying.world.PeekHero(list.values(1))) == is_member;
}

// An applicant may also say that he has asked. Every member then asks the game's server about the guild, so it is news
// only once.
bool JoinedOrAsked(const Saying& saying) {
  const auto& list = saying.As<PlayerEvent::IntValues>();
  if (list.values_size() != 2 || list.values(0) != saying.place.numbers.at(0)) return false;
  const Guild::Member* member = saying.FindMember(list.values(1));
  const HeroRecord* hero = saying.world.PeekHero(list.values(1));
  if (!member || !hero || !(list.values(1) == saying.hero.id || Membership<true>(saying))) return false;
  const std::array standing{list.values(0), member->joined, member->grade == kApplicant ? 0 : 1};
  return std::exchange(ToldOf(saying.told, saying.world, *hero).standing, standing) != standing;
}

std::string HallOf(const World& world, const Guild& guild) {
  std::string hall;
  for (const auto& [id, skill] : guild.skills) hall += engine::Format("{0}:{1}:{2} ", id, skill.level, skill.ends);
  for (const std::string& name : guild.grade_names) hall += name + '\n';
  for (const Guild::Box& box : guild.boxes) hall += engine::Format("{0}:{1} ", box.points, box.opened);
  return hall + engine::WriteJson(DescribeGuild(world, guild)) + engine::WriteJson(guild.config.ToMap());
}

// Every member then asks the game's server about the guild, or loads its pages anew, so only what is new is passed on.
bool Commanded(const Saying& saying) {
  auto& command = saying.As<PlayerEvent::GuildCmd>();
  const Guild* guild = saying.world.Peek<Guild>(saying.place.numbers.at(0));
  if (!guild || !saying.IsMember(&saying.hero) || command.guild_id() != saying.place.numbers.at(0)) return false;
  if (command.cmd() == "refresh_skill") {
    const std::string hall = HallOf(saying.world, *guild);
    return std::exchange(saying.told[guild->id].hall, hall) != hall;
  }
  const Guild::Member* member = guild->Find(command.player_id());
  const HeroRecord* hero = saying.world.PeekHero(command.player_id());
  if (command.cmd() != "change_grade" || !member || !hero) return false;
  command.set_grade(member->grade);  // whoever says it, it is the grade that he has
  const std::array rank{guild->id, member->joined, member->grade};
  return std::exchange(ToldOf(saying.told, saying.world, *hero).rank, rank) != rank;
}

struct Rule {
  const Message& form;
  int kinds;  // of the channels on which it may be published
  bool (*admits)(const Saying&);
};

template <class T>
Rule RuleFor(int kinds, bool (*admits)(const Saying&)) {
  return {T::default_instance(), kinds, admits};
}

// What is not listed is the server's own to say.
const std::map<Code, Rule>& Rules() {
  using namespace PlayerEvent;
  static const std::map<Code, Rule> rules{
      {Code::WorldGMNotice, RuleFor<StringValues>(kWorld, ByOperator)},
      {Code::WorldMegaPhone, RuleFor<StringValues>(kWorld, Shouted)},
      {Code::WorldBoastItem, RuleFor<BoastItem>(kWorld, BoastedOfLegend)},
      {Code::WorldBoastItemReinforce, RuleFor<BoastItemReinforce>(kWorld, BoastedOfLevel)},
      {Code::WorldGuildJoin, RuleFor<IntValues>(kGuild, JoinedOrAsked)},
      {Code::WorldGuildLeave, RuleFor<IntValues>(kGuild, Membership<false>)},
      {Code::WorldGuildCommand, RuleFor<GuildCmd>(kGuild, Commanded)},
      {Code::WorldRecordRaid, RuleFor<RaidRecord>(kRaid, Struck)},
      {Code::RetrievePlayerInVillage, RuleFor<IntValues>(kRegion | kPrivate, Numbered)},
      {Code::PlayerEnterVillage, RuleFor<PlayerInfo>(kRegion | kPrivate, Described)},
      {Code::PlayerLeaveVillage, RuleFor<IntValues>(kRegion, Numbered)},
      {Code::PlayerMove, RuleFor<PlayerMove>(kRegion, Signed)},
      {Code::PlayerEmoji, RuleFor<IntValues>(kRegion, Numbered)},
      {Code::PlayerSkillChanged, RuleFor<PlayerSkillChanged>(kRegion, Signed)},
      {Code::PlayerDecoChanged, RuleFor<PlayerDecoChanged>(kRegion, Signed)},
      {Code::PlayerEquipmentChanged, RuleFor<PlayerEquipChanged>(kRegion, Signed)},
      {Code::PlayerPerkChanged, RuleFor<PlayerPerkChanged>(kRegion, Signed)},
      {Code::PlayerPerkChangedOne, RuleFor<PlayerPerkChangedOne>(kRegion, Signed)},
      {Code::PlayerSkinChanged, RuleFor<IntValues>(kRegion, Numbered)},
      {Code::PlayerStatusChanged, RuleFor<PlayerStatusChanged>(kRegion, Signed)},
      {Code::PlayerOptionsChanged, RuleFor<PlayerOptionChanged>(kRegion, Signed)},
      {Code::PlayerRoomIdChanged, RuleFor<IntValues>(kRegion, Numbered)},
      {Code::PlayerPetChanged, RuleFor<IntValues>(kRegion, Numbered)},
      {Code::PlayerGuildChanged, RuleFor<PlayerGuildChanged>(kRegion, Signed)},
      {Code::EntityDamaged, RuleFor<HitResult>(kRegion, AsItIs)},
      {Code::PlayerRequestFriend, RuleFor<StringValues>(kPrivate, NamedForAskedFriend)},
      {Code::PlayerRemoveFriend, RuleFor<IntValues>(kPrivate, NumberedForFormerFriend)},
      {Code::PlayerAcceptFriend, RuleFor<PlayerLocaiton>(kPrivate, SignedForFriend)},
      {Code::PlayerUpdateLocation, RuleFor<PlayerLocaiton>(kPrivate, SignedForFriend)},
      {Code::RetrieveFriendPlayerLocation, RuleFor<IntValues>(kPrivate, NumberedForFriend)},
      {Code::PlayerEnteredDungeon, RuleFor<IntValues>(kPrivate, NumberedForFriend)},
      {Code::PlayerFieldJoin, RuleFor<FieldRecord>(kField, Signed)},
      {Code::PlayerFieldRecord, RuleFor<FieldRecord>(kField, Signed)},
      {Code::PlayerFieldLeave, RuleFor<IntValues>(kField, Numbered)},
  };
  return rules;
}

}  // namespace

Told& ToldOf(std::map<int32_t, Told>& told, const World& world, const HeroRecord& hero) {
  const auto [place, is_new] = told.try_emplace(hero.id);
  const auto* shouts = world.Peek<Shouts>(hero);
  if (is_new) place->second = {.raid_damage = RaidDamageOf(world, hero), .shouts = shouts ? shouts->paid : 0};
  return place->second;
}

bool MaySubscribe(const Speaker& speaker, const std::string& channel) {
  constexpr size_t kMostChannels = 16;
  const auto place = ReadPlace(channel, speaker.server_id);
  if (!place || speaker.channels.size() >= kMostChannels) return false;
  const std::vector<int32_t>& numbers = place->numbers;
  switch (place->kind) {
    case kPrivate: return numbers[0] == speaker.hero.id;
    case kGuild: {  // applicants too, who hear there that they are taken in
      const Guild* guild = speaker.world.Peek<Guild>(numbers[0]);
      return guild && guild->Find(speaker.hero.id);
    }
    case kRegion: return numbers[0] >= 1 && numbers[0] <= kMapChannels && Table_World::GetItem(numbers[1]);
    default: return true;
  }
}

std::unique_ptr<Message> Admit(const Speaker& speaker, const std::string& channel,
                               const PlayerEvent::EventPacket& packet) {
  const auto rule = Rules().find(static_cast<Code>(packet.cmd()));
  const auto place = ReadPlace(channel, speaker.server_id);
  if (rule == Rules().end() || !place || !(rule->second.kinds & place->kind)) return nullptr;
  // Only who is in a village is seen there. The other channels hear from those who have left them, too.
  if (place->kind == kRegion && !speaker.channels.contains(channel)) return nullptr;
  std::unique_ptr<Message> payload(rule->second.form.New());
  if (!payload->ParseFromString(packet.data())) return nullptr;
  payload->DiscardUnknownFields();
  return rule->second.admits({speaker, channel, *place, *payload}) ? std::move(payload) : nullptr;
}

}  // namespace server
