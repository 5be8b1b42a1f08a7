#include "ui/items/screens/UIPanel_Inventory_WithEquipment.h"

#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "game/combat/HeroStatus.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/social/chat/UIPanel_MegaPhone.h"

REGISTER_COMPONENT(UIPanel_Inventory_WithEquipment);
OPERATIONS(UIPanel_Inventory_WithEquipment, OnClick_OrderASC, OnClick_OderingInventory, OnClick_ChangeSkin);

namespace {

struct ShownStat {
  int32_t name;  // a text
  std::string text;
  float value;  // by which it is compared
};

std::vector<ShownStat> StatsToShow(const HeroStatus& hero) {
  using engine::Format;
  const auto number = [](int32_t name, int32_t value) {
    return ShownStat{name, std::to_string(value), static_cast<float>(value)};
  };
  const auto range = [](int32_t name, int32_t min, int32_t max) {
    return ShownStat{name, Format("{0}-{1}", min, max), static_cast<float>((int64_t{min} + max) / 2)};
  };
  const auto percent = [](int32_t name, float rate) {
    return ShownStat{name, Format("{0:F1}%", rate * 100), rate * 100};
  };
  const auto points = [&](int32_t name, float chance) {
    return number(name, engine::ToInt32(std::floor(chance * 1000.0f)));
  };
  return {
      number(236000 /* Base Attack */, hero.pAttDefault()),
      range(1604 /* Attack */, hero.pAttMin_Calculated(), hero.pAttMax_Calculated()),
      range(1085 /* Physical Attack */, hero.pAttMinPhy_Calculated(), hero.pAttMaxPhy_Calculated()),
      range(1086 /* Magic Attack */, hero.pAttMinMag_Calculated(), hero.pAttMaxMag_Calculated()),
      percent(625 /* Critical Damage */, hero.pCriDmgRate_Calculated()),
      percent(622 /* Physical Piercing */, hero.pPieRatePhy()),
      percent(623 /* Magic Piercing */, hero.pPieRateMag()),
      points(621 /* Accuracy */, hero.pAccuracy_Calculated()),
      points(624 /* Critical Chance */, hero.pCriChance_Calculated()),
      number(627 /* Physical Defence */, hero.pDefPhy_Calculated()),
      number(628 /* Magic Defence */, hero.pDefMag_Calculated()),
      points(629 /* Dodge */, hero.pDodChance_Calculated()),
      points(630 /* Critical Evasion */, hero.pCriDodChance_Calculated()),
      percent(631 /* Critical Damage Reduction */, hero.pCriDmgReduceRate_Calculated()),
      percent(236001 /* Less Lasting Damage */, hero._reduce_dot_dmg_rate),
      percent(236002 /* Toughness */, hero._cc_resistant_tough),
      number(1089 /* HP */, hero.pHpMax_Calculated()),
      number(236003 /* HP Recovery */, hero.pRestoreHp_Calculated()),
      percent(236004 /* HP Potions */, hero._hp_potion_rate + 1),
      number(1090 /* MP */, hero.pMpMax_Calculated()),
      number(236005 /* MP Recovery */, hero.pRestoreMp_Calculated()),
      percent(236006 /* Shorter Cooldown */, hero._reduce_skill_time_rate),
      percent(236007 /* MP Potions */, hero._mp_potion_rate + 1),
      percent(236008 /* Lower MP Cost */, hero._reduce_skill_mp_rate),
      {632 /* Move Speed */, Format("{0:F2}", hero.pMoveSpeed_Calculated()), hero.pMoveSpeed_Calculated()},
  };
}

}  // namespace

void UIPanel_Inventory_WithEquipment::MakeSlots() {
  const UIItemSlot::Role in_bags = CellRole(SlotType::Equipment_Inventory, _equipment_slots->pInArea());
  _inventory_slots->Init(in_bags);
  _equipment_slots->Init(_dragIconParent, _inventory_slots->pInArea(), in_bags.onItemBtn);
}

void UIPanel_Inventory_WithEquipment::Show() {
  UIPanel_WithBags::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedSkin);
  if (TimeScaler* time = TimeScaler::Instance()) time->Pause(TimeScaler::EPauseOwnerType::Inventory);
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
}

void UIPanel_Inventory_WithEquipment::Hide() {
  UIPanel_WithBags::Hide();
  _equipment_slots->Release();
  if (TimeScaler* time = TimeScaler::Instance()) time->Resume(TimeScaler::EPauseOwnerType::Inventory);
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
}

Task<bool> UIPanel_Inventory_WithEquipment::HideByBackButton() {
  _equipTutorial ? ItemScreens::Tell(1180 /* Put it on first! */) : Hide();
  co_return true;
}

void UIPanel_Inventory_WithEquipment::Refresh() {
  _stat_values.clear();
  _equipment_slots->Refresh();
  _inventory_slots->Refresh();
  RefreshPlayerStat();
}

void UIPanel_Inventory_WithEquipment::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto* changed = dynamic_cast<const ObserverSystem::Msg::OnChangedInven*>(&msg);
  if (!changed) return _equipment_slots->InitCustomInfo();
  if (changed->equip) _equipment_slots->Refresh();
  _inventory_slots->Refresh();
  RefreshPlayerStat();
}

void UIPanel_Inventory_WithEquipment::RefreshPlayerStat() {
  constexpr Color kRisen{0, 1, 0}, kFallen{1, 0, 0}, kSame{1, 1, 1};
  const HeroStatus* hero = ItemScreens::PlayedStatus();
  if (!hero) return;
  const std::vector<ShownStat> stats = StatsToShow(*hero);
  for (size_t i = 0; i < std::min(stats.size(), _stat_lines.size()); ++i) {
    if (i == _stat_values.size()) _stat_values.push_back(stats[i].value);
    const float before = std::exchange(_stat_values[i], stats[i].value);
    _stat_lines[i]->Find("Name")->GetComponent<Text>()->SetText(TableManager::GetString(stats[i].name));
    Text& value = *_stat_lines[i]->Find("Value")->GetComponent<Text>();
    value.SetText(stats[i].text);
    value.color = stats[i].value > before ? kRisen : stats[i].value < before ? kFallen : kSame;
  }
}

static constexpr int32_t kMegaphone = 1337;

// The megaphone is only spent once the line is on its way.
static void ShoutToWorld(const std::string& message) {
  QvClient* realtime = QvClient::Instance();
  if (!realtime || !realtime->WorldEvent_MegaPhone(ItemScreens::PlayedHero().name, message))
    return ItemScreens::TellInBox(1182 /* The megaphone only croaked */);
  Inventory::Instance().RequestPacket_UseItem(kMegaphone, 1);
  ItemScreens::Tell(1181 /* The whole land has heard you! */);
}

static void OpenMegaphone(const SlotPointer& slot) {
  ItemScreens::UsePanel<UIPanel_MegaPhone>(EUIPanelType::Panel_MegaPhone, [slot](UIPanel_MegaPhone& panel) {
    panel._item_slot = slot;
    panel._eventUseItem = ShoutToWorld;
    panel.Show();
  });
}

void UIPanel_Inventory_WithEquipment::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Wear) return Inventory::Instance().RequestPacket_Equip(slot);
  if (button == EItemButtonType::Clear) return Inventory::Instance().RequestPacket_Unequip(slot);
  if (button == EItemButtonType::Use && slot->ItemKey() == kMegaphone) {
    OpenMegaphone(slot);
    return Hide();
  }
  UIPanel_WithBags::OnItemBtn(button, slot);
}

void UIPanel_Inventory_WithEquipment::OnClick_OrderASC() {
  PlayButtonSound();
  Inventory::Instance().Ordering_Method_ASC();
}

void UIPanel_Inventory_WithEquipment::GoToFirstBag() { _inventory_slots->GoToFirstBag(); }
