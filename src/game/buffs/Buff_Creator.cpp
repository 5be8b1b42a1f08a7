/*
 * Builds buffs through a table that maps each type to the function making it. `AddMaker` fills the
 * table, and `Construct` looks a type up in it. The longer `Create` first applies its rules, which
 * can already change the owner's list, and only then constructs; the shorter one restores a saved
 * buff with its saved end. Neither puts the result into the list or calls `OnAdd`: that is left to
 * `CharacterBuffs`.
 */
#include "game/buffs/Buff_Creator.h"

#include "core/time/SecondsSinceStart.h"
#include "engine/value/Numbers.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "records/Player.h"

using namespace engine;

namespace {

// Built on first use, so registrations from other source files find it ready in whatever order
// they run.
auto& Makers() {
  static std::unordered_map<EBufType, std::function<std::shared_ptr<Buff>(const BuffOrigin&)>> makers;
  return makers;
}

bool IsBoost(EBufType type) { return KindOf(type) == EBufKind::Boost; }

// Three types look and sound like another.
EBufType TypeOfRow(EBufType type) {
  // Only the row is borrowed. The buff is still constructed with its own type, so look-ups by type
  // tell them apart.
  switch (type) {
    case EBufType::Ps_Chimera:
    case EBufType::Ps_SkeletonKing: return EBufType::Ps_Spider;
    case EBufType::Summon: return EBufType::Ps_Divide;
    default: return type;
  }
}

// Keeps the ids that are issued from now on above a key. False if it is no number.
bool ReserveKey(const std::string& uniqueKey) {
  if (uniqueKey.empty()) return true;
  const std::optional<int32_t> id = ParseInt32(uniqueKey);
  if (!id) {
    LogError("buffs", "the unique key of a buff is no number");
    return false;
  }
  // With the counter at 7, a key of 12 raises it to 12 and a key of 3 leaves it at 7.
  Buff::pNewBuffID(std::max(Buff::pNewBuffID(), *id));
  return true;
}

// Each point of a perk that doesn't merge is a buff of its own. False also if the owner has none of that perk yet.
bool AddPointToPerk(CharacterBuffs& owner, EBufType type, float value) {
  auto* perk = KindOf(type) == EBufKind::Merging ? owner.GetBuff<Buff_Perk>(type) : nullptr;
  if (!perk) return false;
  // The old share is withdrawn before `_value` changes and put back afterwards, so the sum counts
  // once: 2 and 1 more give a share of 3, not 2 + 3.
  perk->CancelApplying();
  perk->_value += value;
  perk->Reapply();
  return true;
}

}  // namespace

void Buff_Creator::AddMaker(EBufType type, std::function<std::shared_ptr<Buff>(const BuffOrigin&)> make) {
  Makers()[type] = std::move(make);
}

std::shared_ptr<Buff> Buff_Creator::Construct(const BuffOrigin& origin) {
  const auto maker = Makers().find(origin.type);
  return maker == Makers().end() ? nullptr : maker->second(origin);
}

std::shared_ptr<Buff> Buff_Creator::Create(const std::string& uniqueKey, CharacterBuffs& owner, Character* caster,
                                           bool isItem, bool isSkin, EBufType type, const BuffParameters& parameters) {
  // Unknown types leave here, before the steps below touch the owner's buffs.
  if (!ReserveKey(uniqueKey) || !Makers().contains(type)) return nullptr;
  if (IsBoost(type) || KindOf(type) == EBufKind::Withheld) return nullptr;
  const auto* row = Buff::GetBuff(TypeOfRow(type));
  if (!row) return nullptr;

  // With this perk a new damage over time takes the place of those already there, which go before
  // it is made.
  if (Buff::IsDot(type) && owner.HasBuff(EBufType::Perk_11_Justics_2_1)) owner.Remove_Dot();
  // None here means that the point was taken in, not that it was lost.
  if (AddPointToPerk(owner, type, parameters[0])) return nullptr;

  const auto buff = Construct({type, *row, owner, caster, parameters, isItem, isSkin});
  buff->pUniqueKey(uniqueKey);
  return buff;
}

std::shared_ptr<Buff> Buff_Creator::Create(CharacterBuffs& owner, Character* caster,
                                           const DBGame_tb_player_buff& saved) {
  // A record that has run out leaves before the owner's present buff of that row is removed.
  if (saved.endTime <= SecondsSinceStart()) return nullptr;
  const auto* row = Table_Buff::GetItem(saved.buff_id);
  if (!row) {
    LogError("buffs", "Table_Buff not found(key = " + std::to_string(saved.buff_id));
    return nullptr;
  }
  owner.Remove_WithKey(row->_key);
  if (!IsBoost(row->_type) && row->_type != EBufType::Bf_AutoPotion) return nullptr;

  const auto buff = Construct({row->_type, *row, owner, caster});
  // The saved end replaces whatever the constructor set, so restoring a boost doesn't lengthen it.
  buff->SetEndTime(saved.endTime);
  return buff;
}
