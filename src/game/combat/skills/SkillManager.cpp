/*
 * Builds a hero's chains of default attacks, its learned slots and its buttons, runs their
 * cool-downs, and picks skills from them. Buttons link to slots and slots hold the skill, so
 * replacing the skill inside a slot reaches its button as well. Tick must run once a frame: it
 * lowers the remaining times and forgets the last default attack when its time is up, which starts
 * the chain afresh. For friendly PvP the slots and buttons can be set aside, replaced and brought
 * back.
 */
#include "game/combat/skills/SkillManager.h"

#include "core/EditorDebug.h"
#include "core/EnumName.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Skills.h"
#include "engine/core/Engine.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"

namespace {

constexpr int32_t kBareHandsChain = 1, kWizardChain = 13, kKnightChain = 15;
constexpr int32_t kLastGroupOfHeroes = 20000;  // the skills of monsters stand behind theirs
constexpr int32_t kQuicksInFriendlyPvp = 5;

// Both ranges include their ends: 99 and 10999 are steps, 100 and 10000 are not.
bool IsStepOfChain(int32_t key) { return (key >= 1 && key <= 99) || (key >= 10001 && key <= 10999); }

int32_t GroupOf(const SkillInfo* skill) { return skill && skill->_baseInfo ? skill->_baseInfo->_base : 0; }

// The first one for which `wanted` holds; none if there is none.
template <class T, class F>
std::shared_ptr<T> FirstOf(const std::vector<std::shared_ptr<T>>& all, F wanted) {
  // `wanted` gets the object itself, so the list must not hold null pointers.
  const auto found = std::ranges::find_if(all, [&](const std::shared_ptr<T>& one) { return wanted(*one); });
  return found == all.end() ? nullptr : *found;
}

template <class T>
std::vector<std::shared_ptr<T>> CopiesOf(const std::vector<std::shared_ptr<T>>& all) {
  std::vector<std::shared_ptr<T>> copies;
  // Copies the objects, not what they point to: a copied button still links to the same slot.
  for (const std::shared_ptr<T>& one : all) copies.push_back(std::make_shared<T>(*one));
  return copies;
}

}  // namespace

// ---- Building ----

void SkillManager::Init(const DBGame_tb_player* playerDB, bool force) {
  if (std::exchange(_isInit, true) && !force) return;
  CollectDefaultSkills();
  // Without a record only the chains are rebuilt, and slots and buttons stay as they are.
  if (!playerDB) return;
  // Slots come first, because LoadQuicks links each button to a slot found by its skill key.
  LoadSlots(*playerDB);
  LoadQuicks(*playerDB);
}

void SkillManager::CollectDefaultSkills() {
  _defaultSkills.clear();
  for (const auto* row : Table_Skill_Base::_list) {
    // The early end relies on the order of the table: no step of a chain may stand behind the
    // first other row whose group is above 20000.
    if (IsStepOfChain(row->_key))
      _defaultSkills[row->_base].push_back(std::make_shared<SkillInfo>(row->_key));
    else if (row->_base > kLastGroupOfHeroes)
      break;
  }
}

void SkillManager::LoadSlots(const DBGame_tb_player& playerDB) {
  _slots.clear();
  for (const auto& record : playerDB.skills) {
    auto skill = std::make_shared<SkillInfo>(record->skill_id);
    if (!skill->_baseInfo) continue;
    // Keeps one slot for each group, with the highest level found. Record 5 with level 1 followed
    // by record 8 with level 3 gives one slot with id 5 and level 3.
    const SlotPtr known = GetSlotWithGroupKey(skill->_baseInfo->_base);
    if (!known)
      _slots.push_back(std::make_shared<Slot>(record->id, std::move(skill)));
    else if (skill->_baseInfo->_level > known->_skillInfo->_baseInfo->_level)
      known->_skillInfo = std::move(skill);
  }
}

void SkillManager::LoadQuicks(const DBGame_tb_player& playerDB) {
  _quicks.clear();
  if (playerDB.skill_quickslot.empty()) return;
  int32_t place = 0;
  // A key that no slot holds gives an empty button, so the places still match the record.
  for (const int32_t key : playerDB.skill_quickslot.front()->slots)
    _quicks.push_back(std::make_shared<Quick>(place++, GetSlotWithSkillKey(key)));
}

// ---- Cool-downs ----

void SkillManager::Tick() {
  const float seconds = engine::Engine::Current().clock.frame_time;
  if (_defaultSkillInfo_lastUsed) {
    _defaultSkillInfo_lastUsed_checkTime -= seconds;
    // From here on NextInChain starts at the first step again.
    if (_defaultSkillInfo_lastUsed_checkTime < 0) _defaultSkillInfo_lastUsed = nullptr;
  }
  // Times run on below 0, which still counts as ready.
  for (const auto& [group, chain] : _defaultSkills)
    for (const SkillPtr& step : chain) step->_remainTime -= seconds;
  for (const QuickPtr& quick : _quicks)
    if (SkillInfo* skill = quick->Skill()) skill->_remainTime -= seconds;
}

void SkillManager::InitCoolTime() {
  for (const auto& [group, chain] : _defaultSkills)
    for (const SkillPtr& step : chain) step->_remainTime = 0;
  // Goes through the slots and not the buttons, so skills that stand on no button are reset too.
  for (const SlotPtr& slot : _slots) slot->_skillInfo->_remainTime = 0;
}

void SkillManager::ReduceCoolTimeWithoutDefault(float reduceRate) {
  // The share is of the full cool-down, not of what is left: with 10 seconds in all, 6 left and a
  // rate of 0.25, 3.5 remain.
  for (const QuickPtr& quick : _quicks)
    if (SkillInfo* skill = quick->Skill()) skill->_remainTime -= skill->_coolTime * reduceRate;
}

int32_t SkillManager::GetWaitingSkillCount() const {
  return static_cast<int32_t>(std::ranges::count_if(
      _quicks, [](const QuickPtr& quick) { return quick->Skill() && quick->Skill()->_remainTime > 0; }));
}

// ---- Default attacks ----

SkillManager::SkillPtr SkillManager::GetDefaultSkill() {
  return GetDefaultSkill(Inventory::Instance().GetWeaponItem().get());
}

SkillManager::SkillPtr SkillManager::GetDefaultSkill(const EquipInfo* equip) {
  // Key 0 leads to the bare hands chain, unless a chain is stored under 0.
  if (!equip) return NextInChain(0);
  return NextInChain(_isPVPMode ? equip->GetSkillKey_PVP() : equip->GetSkillKey());
}

SkillManager::SkillPtr SkillManager::GetDefaultSkill(EClass classType) {
  return NextInChain(classType == EClass::Knight ? kKnightChain : kWizardChain);
}

SkillManager::SkillPtr SkillManager::NextInChain(int32_t chainKey) {
  const auto found = _defaultSkills.find(chainKey);
  if (found == _defaultSkills.end()) {
    const auto bare = _defaultSkills.find(kBareHandsChain);
    if (bare == _defaultSkills.end()) return nullptr;
    // In PvP mode bare hands use the second step if there is one. The last used step is not
    // changed here.
    return bare->second[_isPVPMode && bare->second.size() > 1 ? 1 : 0];
  }
  // A chain has at least one step, as CollectDefaultSkills creates it by adding one; front() and
  // end() - 1 depend on that.
  const std::vector<SkillPtr>& chain = found->second;
  SkillPtr& last = _defaultSkillInfo_lastUsed;
  // A step of another weapon's chain does not carry over: this chain begins at its first step.
  if (last && GroupOf(last.get()) != chainKey) return last = chain.front();
  // The search leaves out the final step, so step + 1 exists whenever something is found. In a
  // chain A, B, C, a last step A gives B and records it, while C, or no last step, gives A and
  // records nothing. Steps are compared by pointer, so one from before a rebuild also leads to A.
  const auto step = std::find(chain.begin(), chain.end() - 1, last);
  return step == chain.end() - 1 ? chain.front() : last = *(step + 1);
}

// ---- Look-ups ----

int32_t SkillManager::GetSkillKey(int32_t baseKey, int32_t level) {
  const auto* row = FindSkillLevel(baseKey, level);
  return row ? row->_key : 0;
}

SkillManager::SlotPtr SkillManager::GetSlotWithSlotID(int32_t id) const {
  return FirstOf(_slots, [id](const Slot& slot) { return slot._id == id; });
}

SkillManager::SlotPtr SkillManager::GetSlotWithSkillKey(int32_t key) const {
  return FirstOf(_slots, [key](const Slot& slot) { return slot._skillInfo->_baseInfo->_key == key; });
}

SkillManager::SlotPtr SkillManager::GetSlotWithGroupKey(int32_t groupKey) const {
  return FirstOf(_slots, [groupKey](const Slot& slot) { return GroupOf(slot._skillInfo.get()) == groupKey; });
}

std::vector<SkillManager::SlotPtr> SkillManager::GetSlotSkillGroup(int32_t groupKey) const {
  std::vector<SlotPtr> group;
  for (const SlotPtr& slot : _slots)
    if (GroupOf(slot->_skillInfo.get()) == groupKey) group.push_back(slot);
  return group;
}

SkillManager::SlotPtr SkillManager::GetHighestSkillInSkillGroup(int32_t groupKey) const {
  const std::vector<SlotPtr> group = GetSlotSkillGroup(groupKey);
  // Highest means the largest slot id; the skill's level is not looked at.
  return group.empty() ? nullptr : *std::ranges::max_element(group, {}, &Slot::_id);
}

SkillManager::QuickPtr SkillManager::GetQuick(const SlotPtr& slot) const {
  // Without the test, a missing slot would match the first empty button.
  return slot ? FirstOf(_quicks, [&](const Quick& quick) { return quick._linkedSlot == slot; }) : nullptr;
}

bool SkillManager::HasSkillInQuick(int32_t groupKey) const {
  return std::ranges::any_of(
      _quicks, [groupKey](const QuickPtr& quick) { return quick->Skill() && GroupOf(quick->Skill()) == groupKey; });
}

// ---- Friendly PvP ----

void SkillManager::BackupSlots() {
  // The slots themselves are shared with the backup, but the buttons are copied, so that linking a
  // button anew leaves the backup as it was.
  _slots_backup = _slots;
  _quicks_backup = CopiesOf(_quicks);
}

void SkillManager::RollBack() {
  _slots = _slots_backup;
  // Copies once more, so that the same backup can serve again. The copies link to the slots
  // restored above, which GetQuick needs since it compares pointers.
  _quicks = CopiesOf(_quicks_backup);
}

void SkillManager::Init_WithFriendPVPSkills(const Table_FriendlyPVP_Character::Values* row) {
  if (!row) return;
  _slots.clear();
  for (int32_t place = 0; place < std::ssize(row->_skills); ++place) {
    // Unused places leave a gap in the ids but not in `_slots`. A preset of 101, 0, 103, with rows
    // for both skills, gives slots 0 and 2, which go on buttons 0 and 1; the other three stay
    // empty.
    if (row->_skills[place] == 0) continue;
    auto skill = std::make_shared<SkillInfo>(row->_skills[place]);
    if (skill->_baseInfo) _slots.push_back(std::make_shared<Slot>(place, std::move(skill)));
  }
  _quicks.clear();
  for (int32_t place = 0; place < kQuicksInFriendlyPvp; ++place)
    _quicks.push_back(std::make_shared<Quick>(place, place < std::ssize(_slots) ? _slots[place] : nullptr));
}

void SkillManager::Init_FriendPVPMode() {
  std::erase_if(_slots, [this](const SlotPtr& slot) { return !GetQuick(slot); });
  for (const SlotPtr& slot : _slots) {
    const Table_Skill_Base::Values& row = *slot->_skillInfo->_baseInfo;
    // A fresh SkillInfo has no time remaining, which makes the skill ready. It goes into the same
    // slot, so the buttons keep their links.
    if (const int32_t key = GetSkillKey(row._base, row._level)) slot->_skillInfo = std::make_shared<SkillInfo>(key);
  }
}

// ---- Choices ----

std::vector<SkillManager::SkillPtr> SkillManager::ReadySkills(ERangeType rangeType) const {
  std::vector<SkillPtr> ready;
  for (const QuickPtr& quick : _quicks) {
    const SkillInfo* skill = quick->Skill();
    // A skill without an active row cannot be chosen, even when it stands on a button.
    if (skill && skill->_activeInfo && skill->_remainTime <= 0 && skill->_activeInfo->_range_type == rangeType)
      ready.push_back(quick->_linkedSlot->_skillInfo);
  }
  return ready;
}

SkillManager::SkillPtr SkillManager::GetPlayerSkill_Range() const {
  return DrawOne(ReadySkills(ERangeType::Range), engine::Engine::Current().random);
}

SkillManager::SkillPtr SkillManager::GetPlayerSkill_Projectile() const {
  return DrawOne(ReadySkills(ERangeType::Projectile), engine::Engine::Current().random);
}

SkillManager::SkillPtr SkillManager::GetPlayerSkill_Close() const {
  const std::vector<SkillPtr> ready = ReadySkills(ERangeType::Close);
  // Takes the first one in the order of the buttons, with no draw as for the other two ranges.
  return ready.empty() ? nullptr : ready.front();
}

SkillManager::SkillPtr SkillManager::GetPlayerSkill_Random(EClass classType) {
  EditorDebug::Log("CLASS TYPE = " + EnumName(classType));
  // A knight tries close, projectile, then range; a wizard projectile, then range; All projectile,
  // range, then close. Any other class goes straight to the default attack, where all but the
  // knight use the wizard's chain.
  const bool has_skills = classType == EClass::Knight || classType == EClass::Wizard || classType == EClass::All;
  SkillPtr skill;
  if (classType == EClass::Knight) skill = GetPlayerSkill_Close();
  if (!skill && has_skills) skill = GetPlayerSkill_Projectile();
  if (!skill && has_skills) skill = GetPlayerSkill_Range();
  if (!skill && classType == EClass::All) skill = GetPlayerSkill_Close();
  return skill ? skill : GetDefaultSkill(classType);
}
