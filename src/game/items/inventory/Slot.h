#pragma once
#include "game/items/ItemInfo.h"

// The stocks of the NPCs. `Dungeon` is the goblin's; `Market` has none.
enum class EStoreType : int32_t {
  Market,
  Consumable_items,
  Equipments,
  Weapons,
  Dungeon,
  Foods,
  BasicSkillBook,
  NormalSkillBook,
  Last
};

// A place for a stack of items. It keeps its id and its place for life, and only its contents move. When a container is
// rebuilt from the records, a slot whose row is gone stays empty; screens look theirs up again at OnChangedInven.
class Slot {
 public:
  virtual ~Slot() = default;
  // Takes out what it holds.
  virtual void Empty();

  // The key of its item, 0 while it is empty.
  int32_t ItemKey() const { return _itemInfo ? _itemInfo->Key() : 0; }
  // Its item as equipment; none if it holds something else.
  std::shared_ptr<EquipInfo> Equip() const { return std::dynamic_pointer_cast<EquipInfo>(_itemInfo); }
  // Gives it as one of the kinds below; none if it is another.
  template <class Kind>
  Kind* As() {
    return dynamic_cast<Kind*>(this);
  }
  template <class Kind>
  const Kind* As() const {
    return dynamic_cast<const Kind*>(this);
  }

  int32_t _id = 0;                      // of the server's row; 0 without one
  std::shared_ptr<ItemInfo> _itemInfo;  // none while it is empty
  int32_t _item_count = 0;
  bool _vested = false;  // bound to the hero
};

// ---- The hero's own ----

class Slot_Equip : public Slot {
 public:
  // The kind of item that is worn here.
  EItemType Type() const { return static_cast<EItemType>(_equip_id + static_cast<int32_t>(EItemType::Weapon)); }
  int32_t _equip_id = 0;  // 0 for the weapon, and on in the order of EItemType
};

// A cell on one of several pages: of the bags, the bookcase or the decoration case.
class PagedSlot : public Slot {
 public:
  PagedSlot() = default;
  // The copy has the same place and contents, but no row.
  PagedSlot(const PagedSlot& other) : Slot(), _bag_id(other._bag_id), _slot_id(other._slot_id) { Copy(other); }
  // Takes over the contents only.
  void Copy(const PagedSlot& other);
  void Empty() override;

  int32_t _bag_id = 0;   // the page, from 0
  int32_t _slot_id = 0;  // the cell on it
  bool _new = false;     // the player has not looked at it yet
};
class Slot_Inven : public PagedSlot {};
class Slot_HouseBookcase : public PagedSlot {};
class Slot_HouseDecocase : public PagedSlot {};

class Slot_Warehouse : public Slot {};
class Slot_DisassembleResult : public Slot {};

// ---- For sale ----

// A product of an NPC's store. A price below 1 means that it is not traded for that money.
class Slot_Store : public Slot {
 public:
  void Empty() override;

  EStoreType _store_type = EStoreType::Last;
  int32_t _mapobject_id = 0;
  int32_t _bag_id = 0;   // the page
  int32_t _slot_id = 0;  // counts through all pages of its store
  int32_t _item_buy_price_for_gold = 0, _item_sell_price_for_gold = 0;
  int32_t _item_buy_price_for_cash = 0, _item_sell_price_for_cash = 0;  // in soul stones
  int32_t _remain = 0;                                                  // in stock
};

// The bag item that is about to be offered on the market, with the id and place of its bag slot; or a listing, with
// the listing's id.
class Slot_Market : public Slot {
 public:
  void Empty() override;

  int32_t _bag_id = 0, _slot_id = 0;
  int64_t _item_price = 0;
  std::string _seller, _buyer;
};

// ---- What lies on a workbench: the item itself stays in its bag ----

class LinkedSlot : public Slot {
 public:
  static constexpr int32_t kNoLink = -1;
  void Empty() override;

  int32_t _linkedSlotID = kNoLink;  // the id of the bag slot
};
class Slot_DisassembleRegisted : public LinkedSlot {};
class Slot_EquipdAlchemyRegisted : public LinkedSlot {};
class Slot_EquipdCombineRegisted : public LinkedSlot {};

class Slot_Upgrade : public Slot {};
class Slot_UpgradeChanceUp : public Slot {};
class Slot_UpgradeProtect : public Slot {};
class Slot_Sacrifice_Upgrade : public Slot {};
class Slot_Fix : public Slot {};
class Slot_Unseal : public Slot {};
class Slot_MakeRedSoul : public Slot {};
class Slot_ReformRegisted : public Slot {};
class Slot_EngraveRegisted : public Slot {};
class Slot_EngraveRuneRegisted : public Slot {};

// ---- Only to be shown ----

class Slot_Reward : public Slot {};
class Slot_Rune : public Slot {
 public:
  int32_t _rune_id = 0;
};

// What a slot is to the screen that shows it, which picks its buttons by this. Names that end in Inventory are bag slots
// beside another screen; those with RegisterItem are the slots of that screen's workbench.
enum class SlotType : int32_t {
  None,
  Equipment,
  Equipment_Inventory,
  Equipment_HeroInformation,
  RegisterItem_Market,
  Market_Inventory,
  Store,
  Store_Inventory,
  Reward,
  Warehouse,
  Warehouse_Inventory,
  Upgrade_Inventory,
  RegisterItem_Upgrade,
  Market_Product,
  Market_MyProduct,
  Market_Sold,
  Disassemble_Inventory,
  Disassemble_RegisterItem,
  DisassembleResult_Inventory,
  DisassembleResult,
  Reform_Inventory,
  Reform_RegisterItem,
  Fix_Inventory,
  RegisterItem_Fix,
  Engrave_Inventory,
  Engrave_RegisterItem,
  Engrave_RegisterItem_Rune,
  Unseal_Inventory,
  RegisterItem_Unseal,
  EquipAlchemy_Inventory,
  RegisterItem_EquipAlchemy,
  EquipCombine_Inventory,
  RegisterItem_EquipCombine,
  MakeRedSoul_Inventory,
  RegisterItem_MakeRedSoul,
  HouseBookcase,
  HouseBookcase_Inventory,
  HouseDecocase,
  HouseDecocase_Inventory,
  RegisterItem_UpgradeChanceUp,
  RegisterItem_UpgradeProtect,
  RegisterItem_UpgradeSacrifice,
  Discard,
  MaterialIndex,
  CollectionItem
};
