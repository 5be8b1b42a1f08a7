/*
 * Supplies the parts that windows about one hero share. SetHero comes first and stores the hero, a
 * copy of its equipment and a callback; the Show methods then fill the widgets from that state.
 * Since header and skills dereference _hero, a window has to check it after SetHero. The player's
 * own gear is read from the inventory, another's from the copy.
 */
#include "ui/hero/sheet/UIPanel_WithHero.h"

#include "data/lookups/Heroes.h"
#include "engine/text/Markup.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/RemoteHero.h"
#include "game/items/inventory/Inventory.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/items/cells/UIItemSlot.h"

using namespace HeroScreens;

namespace {

// In the order of the cells, whose titles are the texts from 994 on.
constexpr EItemType kWornKinds[] = {EItemType::Weapon, EItemType::Armor,    EItemType::Helm,    EItemType::Gloves,
                                    EItemType::Shoes,  EItemType::Necklace, EItemType::Earring, EItemType::Ring};
constexpr int32_t kFirstSlotTitle = 994;

// Builds a new slot, which stays without an item if nothing of that kind is worn. The loop doesn't
// stop at a match, so of two items of one kind the later in the map is shown.
SlotPointer SlotOfOther(const EquipMap& equips, EItemType kind) {
  const auto slot = std::make_shared<Slot_Equip>();
  for (const auto& [key, equip] : equips) {
    if (!equip || !equip->_baseInfo || equip->Type() != kind) continue;
    slot->_itemInfo = equip;
    slot->_item_count = 1;
    slot->_vested = true;
  }
  return slot;
}

// The keys of the skills on a hero's buttons, 0 for an empty one.
std::vector<int32_t> SkillsOnButtons(const Hero& hero) {
  if (const auto* avatar = dynamic_cast<const RemoteHero*>(&hero)) return avatar->pSkills();
  std::vector<int32_t> keys;
  if (!hero._skillmanager) return keys;
  // A button without a usable skill adds a 0 instead of being skipped, so that position i in the
  // list remains button i.
  for (const auto& quick : hero._skillmanager->pQuicks())
    keys.push_back(quick->Skill() && quick->Skill()->_baseInfo ? quick->Skill()->_baseInfo->_key : 0);
  return keys;
}

}  // namespace

void UIPanel_WithHero::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.AddAll("_equipSlots, _skillIcons, _skillLevels, _uiPortrait, _text_level_name, _text_class_name", _equipSlots,
                _skillIcons, _skillLevels, _uiPortrait, _text_level_name, _text_class_name);
}

void UIPanel_WithHero::SetHero(Hero* hero, const EquipMap* equips, std::function<void()> onHide) {
  // A hero without a status counts as none, which lets ShowHeader use the status once _hero is
  // known to be set.
  _hero = hero && hero->pHeroStatus() ? hero : nullptr;
  _equipInfos = equips ? *equips : EquipMap();
  _onHide = std::move(onHide);
}

bool UIPanel_WithHero::IsOwnHero() const { return _hero && _hero->pEntityType() == EEntityType::Player; }

void UIPanel_WithHero::ShowHeader() {
  const HeroStatus& status = *_hero->pHeroStatus();
  // Only the name is escaped: characters in it that look like markup must show as text, while the
  // colour tag around the level must work.
  _text_level_name->SetText(
      engine::Format("Lv.<color=#C89519>{0}</color> {1}", status._level, engine::EscapeMarkup(status._name)));
  _text_class_name->SetText(HeroClassName(status._class));
}

void UIPanel_WithHero::ShowEquipment() {
  // Stops at the shorter of the two lists. The index also picks the title: the helm, at index 2,
  // gets text 996.
  for (size_t i = 0; i < std::min(_equipSlots.size(), std::size(kWornKinds)); ++i) {
    const EItemType kind = kWornKinds[i];
    _equipSlots[i]->Init(IsOwnHero() ? Inventory::Instance().GetEquipSlot(kind) : SlotOfOther(_equipInfos, kind),
                         {.type = SlotType::Equipment_HeroInformation,
                          .slot_name = TableManager::GetString(kFirstSlotTitle + static_cast<int32_t>(i)),
                          .owner = _hero.get()});
  }
}

void UIPanel_WithHero::HideSkills() {
  for (const auto& icon : _skillIcons) ShowPart(icon, false);
  for (const auto& level : _skillLevels) ShowPart(level, false);
}

void UIPanel_WithHero::ShowSkills() {
  // There may be fewer skills than icons, and unknown skills are skipped below, so what an earlier
  // hero left is hidden first.
  HideSkills();
  const std::vector<int32_t> keys = SkillsOnButtons(*_hero);
  for (size_t i = 0; i < keys.size(); ++i) {
    const auto* skill = keys[i] == 0 ? nullptr : Table_Skill_Base::GetItem(keys[i]);
    if (!skill) continue;
    if (i < _skillIcons.size()) ShowPart(_skillIcons[i], SetIcon(*_skillIcons[i], skill->_icon));
    if (i < _skillLevels.size()) ShowLabel(_skillLevels[i], engine::Format("LV {0}", skill->_level));
  }
}

void UIPanel_WithHero::ShowPortrait() { _uiPortrait->Refresh(_hero.get()); }

void UIPanel_WithHero::RunOnHide() {
  // The member is emptied before the call, so a second hide, or one caused by the callback itself,
  // doesn't run it again.
  if (const auto onHide = std::exchange(_onHide, nullptr)) onHide();
}
