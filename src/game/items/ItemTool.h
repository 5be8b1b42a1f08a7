#pragma once
#include "data/lookups/Reinforce.h"
#include "game/items/ItemInfo.h"

class HeroStatus;
class Slot;
struct DBGame_tb_player;
enum class EClass : int32_t;
namespace engine {
class Image;
class Text;
}  // namespace engine
namespace google::protobuf {
template <class Element>
class RepeatedPtrField;
}
namespace PlayerEvent {
class EquipInfo;
class ItemInfo;
}  // namespace PlayerEvent

// Makes items, works out their stats, sorts them into kinds and puts them into words and pictures. The server decides
// what an item is; this only tells what follows from it. The bonuses of reinforcing stand in data/lookups/Reinforce.h.
namespace ItemTool {

// Loads the frames of the icons. The village calls it before anything is shown.
void Init();

// ---- Making items ----

// Makes an item of the kind that its key calls for; none, with a line in the log, for a key without a row.
std::shared_ptr<ItemInfo> CreateItem(int32_t key, std::shared_ptr<DBGame_tb_item_option> itemOption = nullptr);
// Makes a piece of equipment; none for any other key.
std::shared_ptr<EquipInfo> CreateEquip(int32_t key, std::shared_ptr<DBGame_tb_item_option> itemOption = nullptr);
// Gives a piece the stats and options of a record. A list that the record lacks stays as it was.
void ChangeItemOption(EquipInfo& equip, std::shared_ptr<DBGame_tb_item_option> itemOption);
// Gives a piece the best stats of its table row, for previews, and hands it back; none if the key is no equipment.
std::shared_ptr<EquipInfo> DefaultEquipItemInfo(std::shared_ptr<EquipInfo> equip, int32_t key);

// What a hero's record says that it wears, by the ids of the rows.
EquipMap GetEquips(const DBGame_tb_player& player);
// What another player says that he wears. Of two for one place the later one stays.
EquipMap ConvertToEquipInfos(const google::protobuf::RepeatedPtrField<PlayerEvent::EquipInfo>& equips);
std::shared_ptr<EquipInfo> ConvertToEquipInfo(const PlayerEvent::ItemInfo& item);
// Reads a piece whose options were written by `ToDictionary`; none if "key" names no equipment.
std::shared_ptr<EquipInfo> GetEquipItem_ByJson(const engine::ValueMap* json);

// ---- The steps of ChangeItemOption. Each multiplies or adds anew. ----

void UpdateWeaponInfoByStatus(EquipInfo& equip);
void UpdateArmorInfoByStatus(EquipInfo& equip);
// Engraves the runes of a record, or those of a list, in place of the present ones.
void ChangeItemRuneOption(EquipInfo& equip, const DBGame_tb_item_option& itemOption);
void ChangeItemRuneOption(EquipInfo& equip, std::vector<RuneOption> runes);
// Engraves the runes that were put into `_rune_options` by hand, already amplified.
void ChangeItemRuneOption(EquipInfo& equip);
// Reinforces, amplifies (unless `notModify`) and inserts each rune in turn, then applies the curse.
void ProcessingRuneOption(EquipInfo& equip, std::vector<RuneOption> runes, bool notModify);
void InsertRuneOption(EquipInfo& equip, const RuneOption& rune);
void CursedCalculation(EquipInfo& equip);

// The difference of two values of an option, in the steps in which it is shown.
int32_t SubtractionOption(EEquipOption option, int32_t first, int32_t second);
// What a value of an item is worth to a hero of that level: all of it.
inline int32_t GetValueAtCurLevel(const ItemInfo& /*item*/, int32_t /*level*/, int32_t value) { return value; }

// ---- Kinds. A key without a row is of no kind. ----

// The row of an item; none, with a line in the log, for an unknown key.
const Table_Item_Base::Values* FindItem(int32_t key);

bool IsWeapon(int32_t key);
bool IsDefenceStuff(int32_t key);  // helm, armour, gloves, shoes
bool IsAccessory(int32_t key);
bool IsAccessory(EItemType type);
bool IsEquipItem(int32_t key);  // all of the above; pants are never worn
bool IsEquipItem(EItemType type);
bool CheckItemType(int32_t key, EItemType type);
bool IsFoodOrPotion(int32_t key);
bool IsConsumable(int32_t key);
bool IsGiftBox(int32_t key);
bool IsUsable(int32_t key);
bool IsUsableOnInventoryWindow(int32_t key);
bool IsBoostItem(int32_t key);
bool IsAbleToRegQuickSlot(const Table_Item_Base::Values& item);
bool IsRune(int32_t key);
// What helps with reinforcing: the scroll that keeps an item from breaking, and those that raise the chance.
bool IsProtectItem(int32_t key);
bool IsChanceUpItem(int32_t key);
bool IsWeaponChanceUpItem(int32_t key);
bool IsDefenceChanceUpItem(int32_t key);
bool IsAccessoryChanceUpItem(int32_t key);

// ---- Who may wear what. Only a hero's own stat points count, not what its equipment adds. ----

// Tells whether it is equipment whose needs the status meets; without a status, whether it is equipment.
bool IsAbleToEquip(const Table_Item_Base::Values& item, const HeroStatus* status = nullptr);
bool IsAbleToEquip(int32_t key, const HeroStatus* status = nullptr);
// Also asks for the right class. The second form takes the stat points of the selected hero.
bool IsAbleToEquipForPlayer(const Table_Item_Base::Values& item, const HeroStatus* status);
bool IsAbleToEquipForPlayer(const Table_Item_Base::Values& item, EClass heroClass);
bool CanIWearingThis_Stat(const HeroStatus& status, const Slot& slot);
bool CanIWearingThis_Level(const Table_Item_Base::Values& item);

// ---- Legends ----

struct EquipBuff {
  EBufType _buffType{};
  std::span<const float> _parameters;  // the table's own
};
// The buffs of the unsealed legends among `equips`, then those of the sets that they complete; at most 30.
std::vector<EquipBuff> GetEquipBuffs(std::span<const std::shared_ptr<EquipInfo>> equips);
// The items of a legendary set, and their names; empty when there is no such set.
std::vector<int32_t> GetSetItems(int32_t set_id);
std::vector<std::string> GetSetItemNames(int32_t set_id);

// ---- Words. What has none gives the empty text. ----

std::string GetRarityString(EEquipRarity rarity);
std::string GetRarityString(const Table_Item_Base::Values& item);  // of equipment only
std::string GetItemTypeString(EItemType type);
// The word for the condition of an epic weapon or piece of armour, to stand before its name.
std::string GetStatusString(const ItemInfo& item);
std::string GetFeelingString(const ItemInfo& item);
// An item's name as it stands after another word, such as "Cursed": "Long Poker" for "The Long Poker".
std::string WithoutArticle(const std::string& name);
// Writes a text in the colour of the item's rarity, with `addPrefix` after the word for its condition.
void SetItemText(engine::Text& label, const std::string& text, const ItemInfo* item, bool addPrefix = true);

// The name of an option, and a value of it as the player reads it: "12" or "5.5%".
std::string GetOptionString_Title(EEquipOption option);
std::string GetOptionString_Value(EEquipOption option, float value);
// The way back, from what the player reads.
std::string GetOptionString_Value_Inversion(EEquipOption option, float value);

// A line for an option, which also tells how much it has grown. With `nerf` it shows that value beside the full one.
std::string GetOptionString(EEquipOption option, float value, int32_t valueWhenStarted);
std::string GetOptionString(EEquipOption option, int32_t value, int32_t nerf, int32_t valueWhenStarted);
std::string GetRuneOptionString(EEquipOption option, float value);
std::string GetRuneOptionString(EEquipOption option, int32_t value, int32_t nerf);
// The same in two columns.
struct OptionColumns {
  std::string title, value;
};
OptionColumns GetOptionColumns(EEquipOption option, float value);
OptionColumns GetRuneOptionColumns(EEquipOption option, float value);

// What a legend does, with the value of the level after in brackets where it differs. Colours are written "#ed7000".
std::string GetLegendOptionString(int32_t key, bool isSealed, int32_t reinforceBefore, int32_t reinforceAfter,
                                  std::string_view color, std::string_view colorNotApplied,
                                  std::string_view colorAddValue);
// What a set does; it counts as applied while the hero wears all of it, unsealed.
std::string GetLegendSetOptionString(int32_t set_id, std::string_view color, std::string_view colorNotApplied);

// ---- Icons, in the frame of their rarity. Either image may be none; no item hides both. ----

void SetItemIcon(engine::Image* frame, engine::Image* icon, const ItemInfo* item);  // a curse tints the frame
void SetItemIcon(engine::Image* frame, engine::Image* icon, int32_t key);
void SetItemIcon(engine::Image* frame, engine::Image* icon, texture textureKey, EEquipRarity rarity);

}  // namespace ItemTool
