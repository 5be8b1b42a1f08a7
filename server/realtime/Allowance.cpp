#include "server/realtime/Allowance.h"

#include "net/messages/PacketEventEnum.h"

namespace server {

// What stands here has a stock of its own. All the rest, such as changes of one's looks, shares that of None.
const std::map<PacketEventEnum, Allowance::Limit>& Allowance::Limits() {
  using enum PacketEventEnum;
  static const std::map<PacketEventEnum, Limit> limits{
      {None, {100, 10}},
      // All the time.
      {PlayerMove, {100, 20}},
      {EntityDamaged, {300, 60}},
      // At an arrival: for each friend, each speaker of an old line, or each player in the village.
      {RetrievePlayerInVillage, {80, 8}},
      {PlayerEnterVillage, {80, 8}},
      {PlayerUpdateLocation, {200, 20}},
      {RetrieveFriendPlayerLocation, {200, 20}},
      // By a tap.
      {PlayerChat, {20, 2}},
      {PlayerEmoji, {20, 2}},
      {PlayerLogin, {10, 0.5}},
      {PlayerRequestFriend, {10, 0.5}},
      {WorldMegaPhone, {10, 0.5}},
      {WorldRecordRaid, {10, 0.5}},
      {WorldBoastItem, {30, 1}},
      {WorldBoastItemReinforce, {30, 1}},
      {WorldGuildJoin, {30, 1}},
      {WorldGuildLeave, {30, 1}},
      {WorldGuildCommand, {30, 1}},
  };
  return limits;
}

bool Allowance::Add(Load& load, double amount, Limit limit, int32_t now) {
  const double passed = std::max(static_cast<double>(now) - load.at, 0.0);  // a clock may be set back
  load.amount = std::max(load.amount - passed * limit.a_second, 0.0);
  load.at = now;
  if (load.amount + amount > limit.at_once) return false;
  load.amount += amount;
  return true;
}

Allowance::Verdict Allowance::Take(PacketEventEnum kind, size_t bytes, int32_t now, int32_t weight) {
  constexpr Limit kBytes{512 << 10, 32 << 10}, kDropped{1000, 10};
  const auto own = Limits().find(kind), limit = own == Limits().end() ? Limits().find(PacketEventEnum::None) : own;
  if (Add(_packets[limit->first], weight, limit->second, now) && Add(_bytes, static_cast<double>(bytes), kBytes, now))
    return Verdict::Fine;
  return Add(_dropped, 1, kDropped, now) ? Verdict::Drop : Verdict::HangUp;
}

}  // namespace server
