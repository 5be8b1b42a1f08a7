#pragma once
#include "tables/Equipment.h"
#include "tables/Item.h"

struct DBGame_tb_item_option;
namespace engine {
class ValueMap;
}

// An item wherever it lies: its row of the item table, and what the server keeps of this very piece. Slots, drops and
// reward lists share items by their pointers. `ItemTool::CreateItem` makes the right kind for a key.
class ItemInfo {
 public:
  explicit ItemInfo(int32_t key);
  virtual ~ItemInfo() = default;

  // 0 and `None` for an item without a row.
  int32_t Key() const { return _baseInfo ? _baseInfo->_key : 0; }
  EItemType Type() const { return _baseInfo ? _baseInfo->_item_type : EItemType::None; }
  // Gives it as one of the kinds below; none if it is another.
  template <class Kind>
  Kind* As() {
    return dynamic_cast<Kind*>(this);
  }
  template <class Kind>
  const Kind* As() const {
    return dynamic_cast<const Kind*>(this);
  }

  const Table_Item_Base::Values* _baseInfo;             // none for a key without a row
  std::shared_ptr<DBGame_tb_item_option> _raw_options;  // none for what is like all others of its kind
};

// An item with a count, for lists of rewards.
class ItemInfoEx : public ItemInfo {
 public:
  ItemInfoEx(int32_t key, int32_t count) : ItemInfo(key), _item_count(count) {}
  int32_t _item_count;
};

// ---- Kinds with a table of their own. Their row is none where it is missing. ----

class PotionInfo : public ItemInfo {
 public:
  explicit PotionInfo(int32_t key);
  const Table_Item_Potion::Values* pPotionInfo() const { return _potionInfo; }
  const Table_Item_Potion::Values* _potionInfo;
};

class ToolInfo : public ItemInfo {
 public:
  explicit ToolInfo(int32_t key);
  const Table_Item_Tool::Values* pToolInfo() const { return _toolInfo; }
  const Table_Item_Tool::Values* _toolInfo;
};

class SkillBookInfo : public ItemInfo {
 public:
  explicit SkillBookInfo(int32_t key);
  const Table_Item_SkillBook::Values* pSkillBookInfo() const { return _skillBookInfo; }
  const Table_Item_SkillBook::Values* _skillBookInfo;
};

class ScrollInfo : public ItemInfo {
 public:
  explicit ScrollInfo(int32_t key);
  const Table_Item_Scroll::Values* pScrollInfo() const { return _scrollInfo; }
  const Table_Item_Scroll::Values* _scrollInfo;
};

// The factory never makes one: runes in the bags are plain items.
class RuneInfo : public ItemInfo {
 public:
  explicit RuneInfo(int32_t key);
  const Table_Item_Scroll::Values* pRuneInfo() const { return _runeInfo; }
  const Table_Item_Scroll::Values* _runeInfo;
  int32_t _need_cost = 0;
};

// ---- Equipment ----

// How the whole number of an option is meant.
enum class OptionScale {
  Hidden,       // never shown
  Thousandths,  // of a stat point
  Rate,         // tenths of a percent
  Points,
};
OptionScale ScaleOf(EEquipOption option);

// One bonus that a piece of equipment carries.
class BaseOption {
 public:
  BaseOption() = default;
  BaseOption(int32_t tableKey, EEquipOption option, int32_t valueWhenStarted, int32_t value)
      : _tableKey(tableKey), _option(option), _valueWhenStarted(valueWhenStarted), _value(value) {}
  virtual ~BaseOption() = default;

  // Writes its kind and the value as rolled, for other players' clients.
  virtual engine::ValueMap ToDictionary() const = 0;
  // Tells whether it is higher than any roll on an item of these levels, as only combining makes it.
  bool CombinedOption(int32_t itemLevel, int32_t reinforceLevel) const;

  int32_t _tableKey = 0;  // of Table_Item_Equipment_RandOption; 0 when it is not known
  EEquipOption _option{};
  int32_t _valueWhenStarted = 0;  // as rolled
  int32_t _value = 0;             // with reinforcement and curse
};

class EquipOption : public BaseOption {
 public:
  using BaseOption::BaseOption;
  engine::ValueMap ToDictionary() const override;
};

// What an engraved rune does. Some runes add up in one entry.
class RuneOption : public BaseOption {
 public:
  RuneOption(int32_t tableKey, int32_t rune_id, EEquipOption option, int32_t valueWhenStarted, int32_t value)
      : BaseOption(tableKey, option, valueWhenStarted, value), _rune(rune_id) {}
  engine::ValueMap ToDictionary() const override;

  // Adds one more engraving.
  void EffectIncrease(const BaseOption& other) { EffectIncrease(other._valueWhenStarted, other._value); }
  void EffectIncrease(int32_t valueWhenStarted, int32_t value);

  int32_t _rune;           // its item, 7001 to 7017
  int32_t _runeCount = 1;  // engravings in this entry
};

// A weapon, a piece of armour or an accessory. Made from a key alone it has no stats and is sealed:
// `ItemTool::ChangeItemOption` gives it those of a record, `ItemTool::DefaultEquipItemInfo` those of a preview.
class EquipInfo : public ItemInfo {
 public:
  explicit EquipInfo(int32_t key);

  bool HasRune(int32_t rune_id) const;
  bool IsRuned() const { return !_rune_options.empty(); }
  EMainStatType GetMainStatType() const;
  // The basic attacks of a weapon, and the seconds that one takes; 0 for everything else.
  int32_t GetSkillKey() const;
  int32_t GetSkillKey_PVP() const;
  float GetAttSpeed() const;
  // The legendary set that it belongs to, 0 for none.
  int32_t GetSetKey() const { return _legendInfo ? _legendInfo->_set_id : 0; }

  const Item_EquipmentRow* _tableInfo = nullptr;                 // none for what cannot be worn
  const Table_Item_LegendOption::Values* _legendInfo = nullptr;  // of legends only
  int32_t _reinforce = 0;
  int32_t _reform = 0;  // how often its options were changed
  int32_t _skin_id = 0;

  // The stats as rolled,
  int32_t _att_min_phy_WhenStarted = 0, _att_max_phy_WhenStarted = 0;
  int32_t _att_min_mag_WhenStarted = 0, _att_max_mag_WhenStarted = 0;
  int32_t _def_phy_WhenStarted = 0, _def_mag_WhenStarted = 0, _hp_WhenStarted = 0, _mp_WhenStarted = 0;
  // and with condition, reinforcement and curse.
  int32_t _att_min_phy = 0, _att_max_phy = 0, _att_min_mag = 0, _att_max_mag = 0;
  int32_t _def_phy = 0, _def_mag = 0, _hp = 0, _mp = 0;

  EItemWeaponStatus _weapon_status{};
  EItemArmorStatus _armor_status{};
  EItemFeeling _feeling{};  // of an accessory
  int32_t _cursed = 0;      // 1 cursed, 2 strongly so
  int32_t _ego_type = 0, _ego_level = 0;
  std::string _maker;
  std::vector<EquipOption> _options;
  bool _is_sealed = true;  // a sealed legend gives no buff
  std::string _itam_asset_id;
  bool _transferable = false;
  int32_t _rune_cost = 0;       // capacity for runes,
  int32_t _rune_cost_used = 0;  // and how much of it is taken
  std::vector<RuneOption> _rune_options;
  std::vector<EquipOption> _produce_options;  // given by crafting

 private:
  const Table_Item_Weapon::Values* WeaponRow() const;
};

// What somebody wears, by the number of its place; none for an empty place.
using EquipMap = std::map<int32_t, std::shared_ptr<EquipInfo>>;
