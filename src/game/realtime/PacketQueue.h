#pragma once

namespace PlayerEvent {
class EventPacket;
}

// Packets that have arrived and wait for their frame. What the client has asked for goes before what others tell it. Of
// news that replaces older news, such as a player's steps, his face or his clothes, only the newest is kept, so nobody
// can keep the client busy with what is out of date.
class PacketQueue {
 public:
  PacketQueue();
  ~PacketQueue();

  void PutAnswer(PlayerEvent::EventPacket packet);
  // Dropped when there are too many.
  void PutNews(PlayerEvent::EventPacket packet);
  // None when nothing waits.
  std::optional<PlayerEvent::EventPacket> Take();

  size_t Count() const;
  bool HasNews() const;
  void Clear();

 private:
  struct News;

  std::deque<PlayerEvent::EventPacket> _answers;
  std::deque<News> _news;
};
