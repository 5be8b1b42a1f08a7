/*
 * Gives the item screens their shared helpers: they derive the marks on an icon from an item's
 * table row and equipment data, build slots for preview, and wait for the curse check. The mark
 * functions accept a missing item and then hide their marks. They keep no state of their own, but
 * read the played hero, the inventory and the resources through their global access points.
 */
#include "ui/items/ItemScreens.h"

#include "app/assets/ResourceManager.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/Command.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Player.h"

namespace ItemScreens {

static const EquipInfo* EquipOf(const ItemInfo* item) { return item ? item->As<EquipInfo>() : nullptr; }

void ShowLabel(const Ref<Text>& label, std::string text) {
  ShowPart(label, !text.empty());
  if (label) label->SetText(std::move(text));
}

int32_t GradeMarksOf(const Table_Item_Base::Values* row) {
  constexpr int32_t kGrades = 5;
  // An equip level of 0 still gives one mark and 7 gives five; what can't be worn gives none.
  return row && ItemTool::IsAbleToEquip(*row) ? std::clamp(row->_equip_level, 1, kGrades) : 0;
}

void ShowGradeMarks(const std::vector<Ref<SceneObject>>& marks, const Table_Item_Base::Values* row) {
  // Counts down along the marks: with 2 left, the first two are shown and the rest hidden.
  int32_t left = GradeMarksOf(row);
  for (const auto& mark : marks) mark->SetActive(left-- > 0);
}

void ShowClassMark(const Ref<Image>& class_mark, const Ref<SceneObject>& material_mark, const ItemInfo* item) {
  static constexpr texture kSigns[] = {texture::Icon_Class_All_Inven, texture::Icon_Class_Knight_Inven,
                                       texture::Icon_Class_Wizard_Inven};
  // 0 stands for no class, which also covers a missing item or row. The material mark can then
  // appear in place of the class mark.
  const int32_t hero_class = item && item->_baseInfo ? item->_baseInfo->_class : 0;
  ShowPart(class_mark, hero_class != 0);
  ShowPart(material_mark, item && hero_class == 0 && item->Type() == EItemType::Material);
  // Classes count from 1 and the signs from 0, so class 2 takes the second sign. A class beyond
  // the table keeps the sprite that was there.
  if (class_mark && hero_class >= 1 && hero_class <= std::ssize(kSigns))
    class_mark->SetSprite(ResourceManager::Instance().LoadSprite(kSigns[hero_class - 1]));
}

void ShowRuneMark(const Ref<Image>& mark, const ItemInfo* item) {
  constexpr int32_t kFirstRune = 7001, kLastRune = 7017;
  const EquipInfo* equip = EquipOf(item);
  const bool is_runed = equip && equip->IsRuned();
  ShowPart(mark, is_runed);
  if (!mark || !is_runed) return;
  const int32_t rune = equip->_rune_options.back()._rune;
  // A rune outside the range has no icon to compute, so the mark shows with the sprite it has.
  if (rune < kFirstRune || rune > kLastRune) return;
  // Relies on the icons standing in the enum in the order of the runes: 7003 lies 2 after the
  // first.
  const auto icon = static_cast<texture>(static_cast<int32_t>(texture::Icon_Item_7001) + rune - kFirstRune);
  mark->SetSprite(ResourceManager::Instance().LoadSprite(icon));
}

void ShowSealed(Image& icon, const ItemInfo* item) {
  const EquipInfo* equip = EquipOf(item);
  const bool is_legend = equip && equip->_baseInfo && equip->_baseInfo->_rarity == EEquipRarity::Legend;
  icon.effects.grey = is_legend && equip->_is_sealed ? 1 : 0;
}

Color ReinforceBadgeColor(int32_t level) {
  // Levels 6 to 10 and 11 to 15 have colours of their own; all others, those above 15 included,
  // share the last one.
  if (level >= 6 && level <= 10) return Color::Hex(0x3F86D1);
  if (level >= 11 && level <= 15) return Color::Hex(0xE8475B);
  return Color::Hex(0x2F7D57);
}

bool IsFreedByRune(const ItemInfo* item) { return EquipOf(item) && EquipOf(item)->HasRune(ItemId::kRuneOfFreedom); }

int32_t PlayedLevel() { return TheHero().stat ? TheHero().stat->level : 0; }
const HeroStatus* PlayedStatus() { return Player::Instance() ? Player::Instance()->pHeroStatus() : nullptr; }

const Table_Item_Base::Values* RowIn(const SlotPointer& slot) {
  return slot && slot->_itemInfo ? slot->_itemInfo->_baseInfo : nullptr;
}

SlotPointer MakePreviewSlot(int32_t itemKey, int32_t count) {
  const auto slot = std::make_shared<Slot_Reward>();
  slot->_item_count = count;
  if (ItemTool::IsEquipItem(itemKey)) {
    const auto equip = std::make_shared<EquipInfo>(itemKey);
    // A piece made from its key alone gets an option record of its own before DefaultEquipItemInfo
    // works on it.
    equip->_raw_options = std::make_shared<DBGame_tb_item_option>();
    slot->_itemInfo = ItemTool::DefaultEquipItemInfo(equip, itemKey);
  } else {
    slot->_itemInfo = std::make_shared<ItemInfo>(itemKey);
  }
  return slot;
}

Task<bool> CoPassCurse(engine::Unowned, std::shared_ptr<ItemInfo> item) {
  // The check says nothing when it fails: it is over once it has let go of its callback.
  Job<> over;
  const auto passed = std::make_shared<bool>(false);
  // Holds no object; it is there for its deleter, which runs even for a null pointer and closes
  // the job when the last owner goes.
  std::shared_ptr<void> closer(nullptr, [over](void*) mutable { over.Close(); });
  // The closer is moved into the callback, not copied: a copy left in this coroutine would keep
  // the job open, and the wait below would not end. If the callback is dropped without a call, the
  // flag stays false.
  Inventory::Instance().CheckCursed(item.get(), [closer = std::move(closer), passed] { *passed = true; });
  co_await over;
  co_return *passed;
}

}  // namespace ItemScreens
