#pragma once

namespace PlayerEvent {
class EventPacket;
}

// Packets that have arrived and wait for their frame. What the client has asked for goes before what others tell it, and
// of each player's steps only the newest is kept, so nobody can keep the client busy with old ones.
class PacketQueue {
 public:
  PacketQueue();
  ~PacketQueue();

  void PutAnswer(PlayerEvent::EventPacket packet);
  // Dropped when there are too many: who sends more than a minute of frames is not to be kept up with.
  void PutNews(PlayerEvent::EventPacket packet);
  // None when nothing waits.
  std::optional<PlayerEvent::EventPacket> Take();

  bool HasNews() const;
  void Clear();

 private:
  struct News;

  std::deque<PlayerEvent::EventPacket> _answers;
  std::deque<News> _news;
};
