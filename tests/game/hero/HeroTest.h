/*
 * Gives tests a strong hero in the arena, with short ways to arm it, fill its bag, set its skill
 * buttons and place a target. The helpers write straight into the hero's record and then have the
 * game read it again, since the status and the inventory are built from that record. A listener
 * beside it collects broadcast events for tests that care about what was announced.
 */
#pragma once
#include "core/Messages.h"
#include "game/combat/skills/SkillManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/objects/MapObjectManager.h"
#include "records/Item.h"
#include "tests/game/Arena.h"

// Hears of the given events, in their order.
struct Heard : ObserverSystem::Listener, std::vector<EType> {
  // Listening starts here, so what was broadcast earlier is not in the list. As the object is
  // itself a vector, tests ask it for size() or empty() directly.
  Heard(std::initializer_list<EType> types) {
    for (const EType type : types) ObserverSystem::Handler::RegListner(this, type);
  }
  void OnEvent(const ObserverSystem::Msg::Base& msg) override { push_back(msg._type); }
  bool Were(const std::vector<EType>& types) const { return types == *this; }
};

// The arena with a grown hero who has a sword and can die.
struct HeroTest : Arena {
  static constexpr int32_t kSword = 11000, kStaff = 11010;

  HeroTest() {
    engine.Create("MapObjects").AddComponent<MapObjectManager>();
    record().SetTutorialCompleted(ETutorialMission::FirstField);
    record().stat->level = 99;
    record().stat->wisdom = 200;
    // Has to follow the changes to level and wisdom, which are written to the record behind the
    // hero's back. Health and mana are filled last, once the weapon is in hand too.
    hero().OnChangedDbStat();
    Wield(kSword);
    status().MaxHp();
    status().MaxMp();
  }

  HeroStatus& status() const { return *hero().pHeroStatus(); }
  CharacterBuffs& buffs() const { return hero().pBuffs(); }
  EPlayerState state() const { return hero().GetCurrentStatePlayer(); }
  float x() const { return hero().GetPosV2().x; }
  bool PassUntilIdle() {
    return PassUntil([&] { return hero().IsIdle(); });
  }

  // 0 leaves it empty-handed.
  void Wield(int32_t weapon) {
    // Takes the first entry of the equipment, which must exist. Minimum and maximum attack are
    // both 9, so the weapon adds no spread to the damage.
    auto& hand = *record().equipment.begin()->second;
    hand.item_id = weapon;
    hand.item_options = std::make_shared<DBGame_tb_item_option>(R"({"att_min_phy": 9, "att_max_phy": 9})");
    Inventory::Instance().Init();
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
  }
  void PutInBag(int32_t item) {
    for (const auto& [id, slot] : record().inventory) {
      // Only the first empty slot is filled, with five of the item, so a later call lands in a
      // later slot. A full bag is left as it was.
      if (slot->item_id != 0) continue;
      slot->item_id = item;
      slot->item_count = 5;
      break;
    }
    Inventory::Instance().Init();
  }
  SkillQuick* PutOnButton(size_t place, int32_t skill) {
    // A place beyond the buttons throws. The skill manager keeps ownership of the returned button.
    SkillQuick* button = hero()._skillmanager->pQuicks().at(place).get();
    button->_linkedSlot = std::make_shared<SkillSlot>(0, std::make_shared<SkillInfo>(skill));
    return button;
  }
  // A monster that stands still, never dodges and does not fall.
  Monster& DummyAt(float at) {
    Monster& dummy = MonsterAt(at);
    dummy.pStatus()._dod_chance = 0;
    // Health and maximum are set together, so the dummy starts at full and a single hit shows in
    // pIsHpMax.
    dummy.pStatus()._hp = dummy.pStatus()._hp_max = 100'000'000;
    return dummy;
  }
};
