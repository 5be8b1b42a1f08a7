#pragma once
#include "engine/core/Ref.h"
#include "tables/Buff.h"

struct DBGame_tb_player;

// The perks of one hero, with the points spent on each.
//
// A perk can take a point while it is below its maximum, no rival of its branch has one (GetAgainstPoint), and one of
// its parents is full (IsParentPointMax).
class PerkManager : public engine::TaskOwner {
 public:
  struct Slot {
    int32_t _id = 0;  // of the server's record
    const Table_Perk::Values* _info = nullptr;
    int32_t _point = 0;

    bool IsParent() const;  // tells whether it has one
    bool IsPointMax() const { return _point >= _info->_max_point; }
  };
  using SlotPtr = std::shared_ptr<Slot>;
  using Slots = std::vector<SlotPtr>;

  explicit PerkManager(std::shared_ptr<DBGame_tb_player> playerDB);
  // Builds a slot for each perk record that has a row. Only a forced call does so a second time.
  void Init(const DBGame_tb_player* playerDB, bool force);
  // Reads the record again after the server has reset it, and tells OnClearedPerkSlot.
  void Reset();

  const Slots& pSlots() const { return _slots; }
  int32_t pRemainPoint() const { return _remainPoint; }
  void pRemainPoint(int32_t points) { _remainPoint = points; }

  SlotPtr GetSlot_WithPerkKey(int32_t perkKey) const;
  // Empty for a tree without slots.
  const Slots& GetSlots_WithGroupKey(int32_t groupKey) const;
  int32_t GetAllPoint(int32_t groupKey) const;
  Slots GetParents(const Slot& slot) const;
  // Tells whether it has no parent, or one that is full.
  bool IsParentPointMax(const Slot& slot) const;
  // Counts the points on the other perks of its branch.
  int32_t GetAgainstPoint(const Slot& slot) const;
  // Tells whether every perk of the tree is full or shut out by a rival.
  bool IsMaster(int32_t groupKey) const;

  // Spends one point through the server, and gives the hero the perk's buff.
  void Learn(SlotPtr slot, std::function<void(bool)> callBack);

 private:
  void TakeLearnedPoints(Slot& slot);

  Slots _slots;  // in the order of the records
  std::unordered_map<int32_t, SlotPtr> _slotDic;
  std::unordered_map<int32_t, Slots> _slotGroupDic;
  std::shared_ptr<DBGame_tb_player> _playerDB;
  int32_t _remainPoint = 0;
  bool _isInit = false;
};
