/*
 * Turns a hero's perk records into slots and answers what the perk tree allows: which parents are
 * full, and how many points lie on rival perks. Init fills a list and two indexes, by perk and by
 * group, that share the same slot objects, so a changed point shows in all of them. Learn asks the
 * server, copies the new numbers from the hero's record into the manager, calls back, and then
 * applies the perk's buff.
 */
#include "game/combat/skills/PerkManager.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/commands/account/SkillCommands.h"
#include "game/hero/Player.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"

static int32_t UnspentPerkPoints(const DBGame_tb_player* player) {
  return player && player->stat ? player->stat->remain_skill_point : 0;
}

// Lets a point that was learned act, and tells everybody of it.
static void ApplyPerkPoint(const PerkManager::Slot& slot) {
  // Without a player in the scene the buff is skipped, but the broadcast below still goes out.
  if (Player* player = Player::Instance()) player->pBuffs().Add("", slot._info->_buf, slot._info->_buf_p, player);
  if (IsInVillage() && QvClient::Instance())
    QvClient::Instance()->PlayerEvent_ChangePerk(slot._info->_key, slot._point);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPerkSlot());
}

// A parent key of 0 is an unused entry.
bool PerkManager::Slot::IsParent() const {
  return std::ranges::any_of(_info->_parent, [](int32_t key) { return key != 0; });
}

PerkManager::PerkManager(std::shared_ptr<DBGame_tb_player> playerDB) : _playerDB(std::move(playerDB)) {
  Init(_playerDB.get(), false);
}

void PerkManager::Init(const DBGame_tb_player* playerDB, bool force) {
  // The first call sets the flag even when it has no record, so a later unforced call with one
  // does nothing.
  if (std::exchange(_isInit, true) && !force) return;
  _remainPoint = UnspentPerkPoints(playerDB);
  _slots.clear();
  _slotDic.clear();
  _slotGroupDic.clear();
  // Leaving only after the clearing means that a missing record gives an empty manager with 0
  // points, not the old slots.
  if (!playerDB) return;
  for (const auto& [key, record] : playerDB->perks) {
    const Table_Perk::Values* row = RowOf<Table_Perk>(record->perk_id);
    if (!row) continue;
    const SlotPtr& slot = _slots.emplace_back(std::make_shared<Slot>(record->id, row, record->point));
    _slotDic[row->_key] = slot;
    _slotGroupDic[row->_group].push_back(slot);
  }
}

void PerkManager::Reset() {
  // The record must hold the server's new state by now. Slots handed out earlier are no longer
  // part of the manager.
  Init(_playerDB.get(), true);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnClearedPerkSlot());
}

// ---- Questions ----

PerkManager::SlotPtr PerkManager::GetSlot_WithPerkKey(int32_t perkKey) const {
  const auto found = _slotDic.find(perkKey);
  return found == _slotDic.end() ? nullptr : found->second;
}

const PerkManager::Slots& PerkManager::GetSlots_WithGroupKey(int32_t groupKey) const {
  // Gives the returned reference something lasting to point to when the group is unknown.
  static const Slots none;
  const auto found = _slotGroupDic.find(groupKey);
  return found == _slotGroupDic.end() ? none : found->second;
}

int32_t PerkManager::GetAllPoint(int32_t groupKey) const {
  int32_t points = 0;
  for (const SlotPtr& slot : GetSlots_WithGroupKey(groupKey)) points += slot->_point;
  return points;
}

PerkManager::Slots PerkManager::GetParents(const Slot& slot) const {
  Slots parents;
  // Skips unused entries and parents for which the hero has no slot.
  for (const int32_t key : slot._info->_parent)
    if (SlotPtr parent = GetSlot_WithPerkKey(key)) parents.push_back(std::move(parent));
  return parents;
}

bool PerkManager::IsParentPointMax(const Slot& slot) const {
  // One full parent is enough. A perk that names parents of which none has a slot gives false, as
  // any_of finds nothing in an empty list.
  return !slot.IsParent() || std::ranges::any_of(GetParents(slot), &Slot::IsPointMax);
}

int32_t PerkManager::GetAgainstPoint(const Slot& slot) const {
  if (!slot._info) return 0;
  int32_t points = 0;
  // The slot itself is left out by its address, so pass the manager's own slot, not a copy. With
  // 2, 0 and 3 points in one branch, the first perk gets 0 + 3 = 3.
  for (const SlotPtr& other : GetSlots_WithGroupKey(slot._info->_group))
    if (other.get() != &slot && other->_info->_sub_group == slot._info->_sub_group) points += other->_point;
  return points;
}

bool PerkManager::IsMaster(int32_t groupKey) const {
  // A group without slots counts as mastered, since all_of holds for an empty list.
  return std::ranges::all_of(GetSlots_WithGroupKey(groupKey),
                             [this](const SlotPtr& slot) { return slot->IsPointMax() || GetAgainstPoint(*slot) != 0; });
}

// ---- Learning ----

void PerkManager::Learn(SlotPtr slot, std::function<void(bool)> callBack) {
  const engine::Ref<PerkManager> self = this;
  WebClientController::UsePerkPoint(slot->_info->_key, [self, slot, callBack](bool learned) {
    // Comes before the callback, so that the callback already sees the new points.
    if (learned && self) self->TakeLearnedPoints(*slot);
    if (callBack) callBack(learned);
    if (learned && self) ApplyPerkPoint(*slot);  // the hero of a later scene has it from the record
  });
}

void PerkManager::TakeLearnedPoints(Slot& slot) {
  auto* player = HeroOrNull();
  if (!player) return;
  _remainPoint = UnspentPerkPoints(player);
  if (const auto record = player->perks.Find(slot._info->_key)) slot._point = record->point;
}
