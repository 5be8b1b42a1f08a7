#pragma once
#include "game/items/inventory/Slot.h"

// What lies on the workbenches and on the market's counter. Their screens fill and empty these slots; the items
// themselves stay in their bags. A chapter of `Inventory`.
class Workbenches {
 public:
  template <class Kind>
  using Slots = std::vector<std::shared_ptr<Kind>>;

  const std::shared_ptr<Slot_Market> _slot_market = std::make_shared<Slot_Market>();
  const std::shared_ptr<Slot_Upgrade> _slot_upgrade = std::make_shared<Slot_Upgrade>();
  const std::shared_ptr<Slot_UpgradeProtect> _slot_upgrade_protect = std::make_shared<Slot_UpgradeProtect>();
  const std::shared_ptr<Slot_Sacrifice_Upgrade> _slot_sacrifice_upgrade = std::make_shared<Slot_Sacrifice_Upgrade>();
  const std::shared_ptr<Slot_Fix> _slot_fix = std::make_shared<Slot_Fix>();
  const std::shared_ptr<Slot_Unseal> _slot_unseal = std::make_shared<Slot_Unseal>();
  const std::shared_ptr<Slot_MakeRedSoul> _slot_makeRedSoul = std::make_shared<Slot_MakeRedSoul>();
  const std::shared_ptr<Slot_ReformRegisted> _slot_reform_registed = std::make_shared<Slot_ReformRegisted>();
  const std::shared_ptr<Slot_EngraveRegisted> _slot_engrave_registed = std::make_shared<Slot_EngraveRegisted>();
  const std::shared_ptr<Slot_EngraveRuneRegisted> _slot_engrave_rune_registed =
      std::make_shared<Slot_EngraveRuneRegisted>();
  Slots<Slot_DisassembleRegisted> _slots_disassemble_registed;     // 5, from Init on
  Slots<Slot_EquipdAlchemyRegisted> _slots_equipAlchemy_registed;  // 3
  Slots<Slot_EquipdCombineRegisted> _slots_equipCombine_registed;  // 5

  // The same as screens ask for them.
  const auto& pSlot_market() const { return _slot_market; }
  const auto& pSlot_upgrade() const { return _slot_upgrade; }
  const auto& pSlot_upgrade_protect() const { return _slot_upgrade_protect; }
  const auto& pSlot_sacrifice_upgrade() const { return _slot_sacrifice_upgrade; }
  const auto& pSlot_fix() const { return _slot_fix; }
  const auto& pSlot_unseal() const { return _slot_unseal; }
  const auto& pSlot_makeRedSoul() const { return _slot_makeRedSoul; }
  const auto& pSlot_reformRegisted() const { return _slot_reform_registed; }
  const auto& pSlot_engraveRegisted() const { return _slot_engrave_registed; }
  const auto& pSlot_engraveRuneRegisted() const { return _slot_engrave_rune_registed; }
  const auto& pSlots_disassembleRegisted() const { return _slots_disassemble_registed; }
  const auto& pSlots_equipAlchemyRegisted() const { return _slots_equipAlchemy_registed; }
  const auto& pSlots_equipCombineRegisted() const { return _slots_equipCombine_registed; }

 protected:
  // Empties the market's counter and all places for several pieces.
  void ClearWorkbenches();
};
