#include "game/buffs/Buff_Creator.h"

#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "records/Player.h"

using namespace engine;

namespace {

auto& Makers() {
  static std::unordered_map<EBufType, std::function<std::shared_ptr<Buff>(const BuffOrigin&)>> makers;
  return makers;
}

bool IsBoost(EBufType type) {
  return IsBetween(type, EBufType::Bf_ExpBoost_3Percents, EBufType::Bf_GoldBoost_100Percents);
}

// The perks of six signs are not in the game: learning one adds no buff.
bool IsWithheldPerk(EBufType type) {
  using enum EBufType;
  return IsBetween(type, Perk_06_Lover_Base, Perk_07_Chariot_2_1) ||
         IsBetween(type, Perk_18_Moon_Base, Perk_21_World_2_1);
}

// The perks whose points add up in one buff. Each point of another perk is a buff of its own.
bool IsMergingPerk(EBufType type) {
  using enum EBufType;
  constexpr EBufType kMerging[] = {
      Perk_00_Fool_Base,       Perk_01_Magician_Base, Perk_02_Priestess_Base, Perk_03_Empress_Base, Perk_04_Emperor_Base,
      Perk_05_Hierophant_Base, Perk_08_Strength_Base, Perk_10_WOF_Base,       Perk_11_Justics_Base,
      Perk_14_Temperance_Base, Perk_15_Devil_Base,    Perk_16_Tower_Base,     Perk_17_Star_Base};
  return std::ranges::count(kMerging, type) > 0;
}

// Three types look and sound like another.
EBufType TypeOfRow(EBufType type) {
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
  Buff::pNewBuffID(std::max(Buff::pNewBuffID(), *id));
  return true;
}

// False if the owner has no buff of that perk yet.
bool AddPointToPerk(CharacterBuffs& owner, EBufType type, float value) {
  auto* perk = owner.GetBuff<Buff_Perk>(type);
  if (!perk) return false;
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
  if (!ReserveKey(uniqueKey) || !Makers().contains(type) || IsBoost(type) || IsWithheldPerk(type)) return nullptr;
  const auto* row = Buff::GetBuff(TypeOfRow(type));
  if (!row) return nullptr;

  if (Buff::IsDot(type) && owner.HasBuff(EBufType::Perk_11_Justics_2_1)) owner.Remove_Dot();
  if (IsMergingPerk(type) && AddPointToPerk(owner, type, parameters[0])) return nullptr;

  const auto buff = Construct({type, *row, owner, caster, parameters, isItem, isSkin});
  buff->pUniqueKey(uniqueKey);
  return buff;
}

std::shared_ptr<Buff> Buff_Creator::Create(CharacterBuffs& owner, Character* caster,
                                           const DBGame_tb_player_buff& saved) {
  if (saved.endTime <= Engine::Current().clock.real_time) return nullptr;
  const auto* row = Table_Buff::GetItem(saved.buff_id);
  if (!row) {
    LogError("buffs", "Table_Buff not found(key = " + std::to_string(saved.buff_id));
    return nullptr;
  }
  owner.Remove_WithKey(row->_key);
  if (!IsBoost(row->_type) && row->_type != EBufType::Bf_AutoPotion) return nullptr;

  const auto buff = Construct({row->_type, *row, owner, caster});
  buff->SetEndTime(saved.endTime);
  return buff;
}
