#pragma once
#include "engine/core/Ref.h"
#include "game/combat/skills/SkillInfo.h"
#include "tables/Pvp.h"

class Character;
class EquipInfo;
class Slot_Inven;
struct DBGame_tb_player;

// A skill that a hero has learned.
class SkillSlot {
 public:
  int32_t _id = 0;  // of the server's record, or the place in a preset of friendly PvP
  std::shared_ptr<SkillInfo> _skillInfo;
};

// A skill button.
class SkillQuick {
 public:
  int32_t _id = 0;  // its place, from 0
  std::shared_ptr<SkillSlot> _linkedSlot;

  // The skill on it; none for an empty button.
  SkillInfo* Skill() const { return _linkedSlot ? _linkedSlot->_skillInfo.get() : nullptr; }
};

// The skills of one hero: the chains of default attacks, what it has learned, and what stands on its buttons. It counts
// their cool-downs, and changes them through the server.
class SkillManager : public engine::TaskOwner {
 public:
  using Slot = SkillSlot;
  using Quick = SkillQuick;
  using SkillPtr = std::shared_ptr<SkillInfo>;
  using SlotPtr = std::shared_ptr<Slot>;
  using QuickPtr = std::shared_ptr<Quick>;

  explicit SkillManager(const DBGame_tb_player* playerDB) { Init(playerDB, false); }
  // Builds the chains, and with a record the slots and buttons. Only a forced call does so a second time.
  void Init(const DBGame_tb_player* playerDB, bool force);

  const std::vector<SlotPtr>& pSlots() const { return _slots; }
  const std::vector<QuickPtr>& pQuicks() const { return _quicks; }
  const std::map<int32_t, std::vector<SkillPtr>>& pDefaultSkills() const { return _defaultSkills; }

  // ---- Cool-downs. Of learned skills only those on a button run. ----

  void Tick();
  void InitCoolTime();
  // Takes that share of the whole cool-down off every skill on a button.
  void ReduceCoolTimeWithoutDefault(float reduceRate);
  int32_t GetWaitingSkillCount() const;

  // ---- Default attacks ----

  // Gives the next step of the worn weapon's chain. None only when the tables have no chain at all.
  SkillPtr GetDefaultSkill();
  SkillPtr GetDefaultSkill(const EquipInfo* equip);
  SkillPtr GetDefaultSkill(EClass classType);
  // Whoever ends a default attack sets these: the step, and the seconds in which the next one continues the chain.
  SkillPtr _defaultSkillInfo_lastUsed;
  float _defaultSkillInfo_lastUsed_checkTime = 0;

  // ---- Look-ups. None when there is no such thing. ----

  static int32_t GetSkillKey(int32_t baseKey, int32_t level);
  SlotPtr GetSlotWithSlotID(int32_t id) const;
  SlotPtr GetSlotWithSkillKey(int32_t key) const;
  SlotPtr GetSlotWithGroupKey(int32_t groupKey) const;
  std::vector<SlotPtr> GetSlotSkillGroup(int32_t groupKey) const;
  SlotPtr GetHighestSkillInSkillGroup(int32_t groupKey) const;
  QuickPtr GetQuick(const SlotPtr& slot) const;
  bool HasSkillInQuick(int32_t groupKey) const;

  // ---- Changes that go to the server ----

  // Tells why a book cannot be read: 0 it can, -1 the skill is at its highest level, -3 the hero's level is too low,
  // -4 to -9 its strength, intelligence, dexterity, constitution, wisdom or luck; -99 it is no book.
  int32_t CheckReadSkill(const Slot_Inven* slotInven) const;
  // Learns the book's skill, or its next level. Gives the result of CheckReadSkill, and calls back only after a 0.
  int32_t ReadSkillBook(Character* player, std::shared_ptr<Slot_Inven> slotInven, std::function<void(bool)> callback);
  // Puts a skill on a button, or none. Both show the change at once, and keep it even if the server refuses.
  void RegToQuick(SlotPtr slot, QuickPtr quick, std::function<void()> onDone = {});
  void SwapQuick(QuickPtr quick1, QuickPtr quick2);

  // ---- Friendly PvP ----

  void pIsPVPMode(bool on) { _isPVPMode = on; }
  void BackupSlots();
  void RollBack();
  // Replaces slots and buttons by the skills of a ready-made character.
  void Init_WithFriendPVPSkills(const Table_FriendlyPVP_Character::Values* row);
  // Keeps only the skills on buttons, all of them ready.
  void Init_FriendPVPMode();

  // ---- Choices of a hero that plays by itself, among the skills that are ready on its buttons ----

  SkillPtr GetPlayerSkill_Range() const;
  SkillPtr GetPlayerSkill_Projectile() const;
  SkillPtr GetPlayerSkill_Close() const;
  // Prefers what suits the class, and falls back on the default attack.
  SkillPtr GetPlayerSkill_Random(EClass classType);

 private:
  void CollectDefaultSkills();
  void LoadSlots(const DBGame_tb_player& playerDB);
  void LoadQuicks(const DBGame_tb_player& playerDB);
  SkillPtr NextInChain(int32_t chainKey);
  std::vector<SkillPtr> ReadySkills(ERangeType rangeType) const;
  int32_t KeyAfterReading(int32_t bookSkillKey) const;
  void TakeSkill(int32_t recordId, const Table_Skill_Base::Values& skill);

  std::map<int32_t, std::vector<SkillPtr>> _defaultSkills;  // by the chain's group
  std::vector<SlotPtr> _slots, _slots_backup;
  std::vector<QuickPtr> _quicks, _quicks_backup;
  bool _isInit = false;
  bool _isPVPMode = false;
};
