/*
 * Keeps the list of buffs on one fighter, and adds, removes, runs and searches them. New buffs
 * come from `Buff_Creator`, enter the list and only then get `OnAdd`; a removed one leaves the
 * list first and then gets `OnDestroy`. Either call may change the list again, so removals in bulk
 * and `Tick` share a backward walk that copes with a shrinking list. Cool-downs are kept beside
 * the list, because they have to survive the removal of the buff that left them.
 */
#include "game/buffs/CharacterBuffs.h"

#include "data/lookups/Rows.h"
#include "engine/core/Engine.h"
#include "game/buffs/Buff_Creator.h"
#include "game/combat/Character.h"

using namespace engine;

namespace {

// Shared by `HasDebuff` and the cleansing removals, so that the question and the deed agree on
// what counts.
bool IsCleansable(const Buff& buff) { return !buff.pIsItem() && Buff::IsDebuff(buff.Type()); }

// Visits the buffs from the last to the first, while `visit` answers true. It may change the list.
template <class Visit>
void WalkBackwards(const std::vector<std::shared_ptr<Buff>>& buffs, Visit visit) {
  // `i` is one past the buff to visit, and is cut to the list's size after each visit. If the
  // visit to the last of five removes three, `i` becomes min(4, 2) = 2 and the walk goes on at
  // index 1 instead of past the end.
  for (size_t i = buffs.size(); i > 0; i = std::min(i - 1, buffs.size())) {
    // This copy keeps the buff alive until its visit is over, even if the visit takes it off the
    // list.
    const std::shared_ptr<Buff> buff = buffs[i - 1];
    if (!visit(*buff)) return;
  }
}

}  // namespace

// ---- Adding ----

std::shared_ptr<Buff> CharacterBuffs::Add(const std::string& uniqueKey, EBufType type, const BuffParameters& parameters,
                                          Character* caster) {
  if (type == EBufType::None) return nullptr;
  // Creating may itself remove buffs from the list, so the place for the new one is looked up only
  // afterwards.
  const auto buff = Buff_Creator::Create(uniqueKey, *this, caster, false, false, type, parameters);
  if (!buff) return nullptr;
  const auto stands_later = [&](const auto& other) { return other->pTableInfo()->_order > buff->pTableInfo()->_order; };
  // Goes before the first buff with a higher order, so equals stay in order of arrival: a new 20
  // among 10, 20, 30 lands between 20 and 30.
  _buffs.insert(std::ranges::find_if(_buffs, stands_later), buff);
  // The buff may remove itself in here. The local pointer keeps it alive, so the caller still gets
  // a valid one.
  buff->OnAdd();
  return buff;
}

void CharacterBuffs::Add(Character* caster, const DBGame_tb_player_buff& saved) {
  Append(Buff_Creator::Create(*this, caster, saved));
}

void CharacterBuffs::Add(const std::vector<SetBuff>& setBuffs) {
  // The owner counts as caster, and the item flag is what `Remove_ItemBuffs` later finds these by.
  // The skin's buffs below work the same way with their own flag.
  for (const auto& [type, parameters] : setBuffs)
    Append(Buff_Creator::Create({}, *this, &_owner, true, false, type, parameters));
}

void CharacterBuffs::Add(const Table_Character_Skin::Values* skin) {
  if (!skin) return;
  const BuffParameters parameters[] = {skin->_buff0_p, skin->_buff1_p, skin->_buff2_p, skin->_buff3_p};
  // Stops at the shorter of the two, as the row's list of types and the four parameter sets need
  // not be equally long.
  for (size_t slot = 0; slot < std::min(skin->_buff.size(), std::size(parameters)); ++slot)
    Append(Buff_Creator::Create({}, *this, &_owner, false, true, skin->_buff[slot], parameters[slot]));
}

void CharacterBuffs::Append(const std::shared_ptr<Buff>& buff) {
  if (!buff) return;
  _buffs.push_back(buff);
  buff->OnAdd();
}

// ---- Removing ----

void CharacterBuffs::Remove(int32_t index) {
  if (index < 0 || index >= std::ssize(_buffs)) return;
  // Taken out and erased before `OnDestroy`, which may change the list: the index would no longer
  // hold afterwards, and the buff must not be found while it is ending. The local pointer keeps it
  // alive until then.
  const std::shared_ptr<Buff> buff = std::move(_buffs[index]);
  _buffs.erase(_buffs.begin() + index);
  buff->OnDestroy();
}

void CharacterBuffs::Remove(const Buff* buff) {
  const auto found = std::ranges::find(_buffs, buff, &std::shared_ptr<Buff>::get);
  // For a buff that isn't in the list the index equals the list's size, which the other `Remove`
  // turns down.
  Remove(static_cast<int32_t>(found - _buffs.begin()));
}

template <class Test>
void CharacterBuffs::RemoveIf(Test test) {
  WalkBackwards(_buffs, [&](const Buff& buff) {
    // Removes by pointer rather than position, since positions may shift while other buffs end.
    if (test(buff)) Remove(&buff);
    return true;
  });
}

void CharacterBuffs::Clear() {
  RemoveIf([](const Buff&) { return true; });
}

void CharacterBuffs::OnOwnerDied() { RemoveIf(std::mem_fn(&Buff::pIsRemoveWhenOwnerDied)); }
void CharacterBuffs::Remove_ItemBuffs() { RemoveIf(std::mem_fn(&Buff::pIsItem)); }
void CharacterBuffs::Remove_SkinBuffs() { RemoveIf(std::mem_fn(&Buff::pIsSkin)); }
void CharacterBuffs::Remove_Debuffs() { RemoveIf(IsCleansable); }
void CharacterBuffs::Remove_DebuffInRandom() { Remove(DrawOneOf(IsCleansable)); }

void CharacterBuffs::Remove_WithUniqueKey(std::string_view uniqueKey) {
  if (uniqueKey.empty()) return;
  // Searches from the back, whereas `GetBuff` with the same key gives the first match. With
  // duplicates the two can mean different buffs.
  const auto last =
      std::find_if(_buffs.rbegin(), _buffs.rend(), [&](const auto& buff) { return buff->pUniqueKey() == uniqueKey; });
  if (last != _buffs.rend()) Remove(last->get());
}

void CharacterBuffs::Remove_WithKey(int32_t rowKey) {
  RemoveIf([&](const Buff& buff) { return buff.pTableInfo()->_key == rowKey; });
}

std::vector<std::string> CharacterBuffs::Remove_WithType(EBufType type) {
  std::vector<std::string> keys;
  RemoveIf([&](const Buff& buff) {
    // The keys come in order of removal, last buff first, with empty ones included.
    if (buff.Type() == type) keys.push_back(buff.pUniqueKey());
    return buff.Type() == type;
  });
  return keys;
}

void CharacterBuffs::Remove_Dot() {
  RemoveIf([](const Buff& buff) { return Buff::IsDot(buff.Type()); });
}

void CharacterBuffs::Remove_HeroPassive() {
  RemoveIf([](const Buff& buff) { return Buff::IsHeroPassive(buff.Type()); });
}

// ---- Running ----

void CharacterBuffs::Tick() {
  WalkBackwards(_buffs, [&](Buff& buff) {
    // Asked again before each buff, because the one before may have killed the owner. The rest of
    // the walk is then dropped.
    if (_owner.IsDied_EnterPortal()) return false;
    // A true answer from the buff's own `Tick` means that it is over.
    if (buff.Tick()) Remove(&buff);
    return true;
  });
}

void CharacterBuffs::Reapply() {
  for (const auto& buff : _buffs) buff->Reapply();
}

void CharacterBuffs::Reapply(EBufType type) {
  if (Buff* buff = GetBuff(type)) buff->Reapply();
}

// ---- Questions ----

bool CharacterBuffs::HasDebuff() const {
  return std::ranges::any_of(_buffs, [](const auto& buff) { return IsCleansable(*buff); });
}

bool CharacterBuffs::HasControlCC() const {
  return std::ranges::any_of(_buffs, [](const auto& buff) { return Buff::TakesControl(buff->Type()); });
}

Buff* CharacterBuffs::GetBuff(EBufType type) const {
  for (const auto& buff : _buffs)
    if (buff->Type() == type) return buff.get();
  return nullptr;
}

Buff* CharacterBuffs::GetBuff(std::string_view uniqueKey) const {
  // Buffs made without a key all have the empty one, so a search for it would give an arbitrary
  // buff.
  if (uniqueKey.empty()) return nullptr;
  for (const auto& buff : _buffs)
    if (buff->pUniqueKey() == uniqueKey) return buff.get();
  return nullptr;
}

template <class Test>
Buff* CharacterBuffs::DrawOneOf(Test test) const {
  std::vector<Buff*> fitting;
  for (const auto& buff : _buffs)
    if (test(*buff)) fitting.push_back(buff.get());
  return DrawOne(fitting, Engine::Current().random);
}

Buff* CharacterBuffs::GetDeBuffInRandom() const {
  return DrawOneOf([](const Buff& buff) { return Buff::IsDebuff(buff.Type()); });
}

int32_t CharacterBuffs::GetDotBuffCount() const {
  return static_cast<int32_t>(
      std::ranges::count_if(_buffs, [](const auto& buff) { return Buff::IsDot(buff->Type()); }));
}

// ---- Cool-downs that outlast a status refresh ----

void CharacterBuffs::LeaveCoolDown(EBufType type, float seconds) {
  // A second cool-down of the same type overwrites the first. The frame number is what lets
  // `TakeCoolDown` tell a refresh from a later, unrelated buff.
  _leftCoolDowns[type] = {Engine::Current().clock.frame, seconds};
}

std::optional<float> CharacterBuffs::TakeCoolDown(EBufType type) {
  // Extracting drops the entry even if it is stale. One left in frame 100 is given in frame 100;
  // asked for in frame 101 it yields nothing and is gone.
  const auto left = _leftCoolDowns.extract(type);
  if (!left || left.mapped().frame != Engine::Current().clock.frame) return std::nullopt;
  return left.mapped().seconds;
}
