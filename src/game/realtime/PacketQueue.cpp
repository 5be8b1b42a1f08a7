/*
 * Keeps arrived packets in two lines until Take hands them out singly, oldest first within each
 * line. PutNews labels each packet through TopicOf, and a label other than zeros pushes out the
 * earlier packet that bears the same one.
 */
#include "game/realtime/PacketQueue.h"

#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"

// Holds for each line separately, so Count can reach 8192.
static constexpr size_t kLongestQueue = 4096;

struct PacketQueue::News {
  PlayerEvent::EventPacket packet;
  std::pair<int32_t, int32_t> topic;  // whose, and what, if only the newest of that counts; else zeros
};

// Defined here because the header only declares News and EventPacket, and the deques need the
// complete types.
PacketQueue::PacketQueue() = default;
PacketQueue::~PacketQueue() = default;

size_t PacketQueue::Count() const { return _answers.size() + _news.size(); }
bool PacketQueue::HasNews() const { return !_news.empty(); }

static std::pair<int32_t, int32_t> TopicOf(const PlayerEvent::EventPacket& packet) {
  using enum PacketEventEnum;
  static const std::set<PacketEventEnum> replaced{
      PlayerMove,           PlayerEmoji,          PlayerSkillChanged,      PlayerDecoChanged,
      PlayerPerkChanged,    PlayerSkinChanged,    PlayerEquipmentChanged,  PlayerStatusChanged,
      PlayerPetChanged,     PlayerOptionsChanged, PlayerRoomIdChanged,     PlayerGuildChanged,
      PlayerUpdateLocation, PlayerEnteredDungeon, RetrievePlayerInVillage, RetrieveFriendPlayerLocation};
  if (!replaced.contains(static_cast<PacketEventEnum>(packet.cmd()))) return {};
  // All of these begin with the player's id, be it a field of its own or the first of a list: both read as a list.
  const auto numbers = FromBytes<PlayerEvent::IntValues>(packet.data());
  // An unreadable or empty payload gets zeros: it still waits in line but replaces nothing.
  return numbers && numbers->values_size() > 0 ? std::pair(numbers->values(0), packet.cmd()) : std::pair(0, 0);
}

void PacketQueue::PutAnswer(PlayerEvent::EventPacket packet) {
  if (_answers.size() < kLongestQueue) _answers.push_back(std::move(packet));
}

void PacketQueue::PutNews(PlayerEvent::EventPacket packet) {
  const auto topic = TopicOf(packet);
  // A second PlayerMove of player 7 removes the first and goes to the back. Without the check for
  // zero, unrelated news would erase each other. Erasing comes before the size check, so a full
  // line still takes a replacement.
  if (topic.first != 0) std::erase_if(_news, [&](const News& earlier) { return earlier.topic == topic; });
  if (_news.size() < kLongestQueue) _news.push_back({std::move(packet), topic});
}

std::optional<PlayerEvent::EventPacket> PacketQueue::Take() {
  std::optional<PlayerEvent::EventPacket> packet;
  if (!_answers.empty()) {
    packet = std::move(_answers.front());
    _answers.pop_front();
  } else if (!_news.empty()) {
    packet = std::move(_news.front().packet);
    _news.pop_front();
  }
  return packet;
}

void PacketQueue::Clear() {
  _answers.clear();
  _news.clear();
}
