#include "game/realtime/PacketQueue.h"

#include "net/messages/Messages.h"
#include "net/messages/player_event.proto.txt.pb.h"

static constexpr size_t kLongestQueue = 4096;

struct PacketQueue::News {
  PlayerEvent::EventPacket packet;
  int32_t walker;  // whose step it is; 0 for other news
};

PacketQueue::PacketQueue() = default;
PacketQueue::~PacketQueue() = default;

bool PacketQueue::HasNews() const { return !_news.empty(); }

static int32_t WalkerOf(const PlayerEvent::EventPacket& packet) {
  if (static_cast<PacketEventEnum>(packet.cmd()) != PacketEventEnum::PlayerMove) return 0;
  const auto move = FromBytes<PlayerEvent::PlayerMove>(packet.data());
  return move ? move->player_id() : 0;
}

void PacketQueue::PutAnswer(PlayerEvent::EventPacket packet) {
  if (_answers.size() < kLongestQueue) _answers.push_back(std::move(packet));
}

void PacketQueue::PutNews(PlayerEvent::EventPacket packet) {
  const int32_t walker = WalkerOf(packet);
  if (walker != 0) std::erase_if(_news, [walker](const News& earlier) { return earlier.walker == walker; });
  if (_news.size() < kLongestQueue) _news.push_back({std::move(packet), walker});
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
