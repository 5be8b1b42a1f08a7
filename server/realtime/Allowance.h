#pragma once

enum class PacketEventEnum : int32_t;

namespace server {

// How much a player may still send to the realtime server. Each kind of packet has a limit of its own, which a busy
// player stays far below; so have the bytes of all together. What is over a limit is to be dropped, and who goes on and
// on is to lose the line.
class Allowance {
 public:
  enum class Verdict { Fine, Drop, HangUp };

  // Judges a packet that has arrived at `now`, in seconds. One that makes many others answer weighs as much as so many.
  Verdict Take(PacketEventEnum kind, size_t bytes, int32_t now, int32_t weight = 1);

 private:
  // What has been sent of late: it grows with each packet, and falls with the time.
  struct Load {
    double amount = 0;
    int32_t at = 0;  // when it was last looked at
  };
  struct Limit {
    double at_once, a_second;
  };
  static const std::map<PacketEventEnum, Limit>& Limits();
  // False, and nothing is added, if it would be too much.
  static bool Add(Load& load, double amount, Limit limit, int32_t now);

  std::map<PacketEventEnum, Load> _packets;
  Load _bytes, _dropped;
};

}  // namespace server
