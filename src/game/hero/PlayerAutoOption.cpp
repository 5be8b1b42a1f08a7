/*
 * Keeps the automatic-play choices of the hero and the pet in the preferences and turns them into
 * marker buffs on the hero. One walk over the keys serves both directions: the visitor handed to
 * it either fills each field from the store or writes it back, so loading and saving share one
 * list of keys. Init has to run before Save, which returns at once until then. SetMarkers brings
 * the buffs in line with what its caller wants, and FindAutoSkill goes by those buffs, not by the
 * switches, when it looks for a skill to cast.
 */
#include "game/hero/PlayerAutoOption.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "engine/storage/Preferences.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/effects/PotionBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/items/inventory/Inventory.h"

using namespace engine;

static Preferences& StoredChoices() { return Engine::Current().Get<Preferences>(); }

namespace {

// The pet's choices stand under the same keys as the hero's, with this before them.
constexpr char kPetOwner[] = "PET_";

// The two things that are done to each choice, given its key. What is not stored is on, or `percent`; a pet that has no
// choices of its own takes the hero's.
struct ChoiceLoader {
  EAutoPercent percent;
  std::string owner{};
  int32_t Stored(const std::string& key, int32_t otherwise) const {
    // For the pet, PET_AUTO_FOOD_FIELD is tried first, then AUTO_FOOD_FIELD, then `otherwise`.
    return StoredChoices().GetInt(owner + key, StoredChoices().GetInt(key, otherwise));
  }
  void operator()(const std::string& key, bool& on) const { on = Stored(key, 1) == 1; }
  void operator()(const std::string& key, EAutoPercent& value) const {
    // The store holds the position in the enum, 3 for _80, so reordering EAutoPercent would change
    // what saved choices mean. The number is not checked here; ShareOf gives 0.2 for a strange
    // one.
    value = static_cast<EAutoPercent>(Stored(key, static_cast<int32_t>(percent)));
  }
};
struct ChoiceSaver {
  std::string owner{};
  void operator()(const std::string& key, auto value) const {
    StoredChoices().SetInt(owner + key, static_cast<int32_t>(value));
  }
};

}  // namespace

static void ForSharedChoices(AutoChoices& choices, const auto& visit) {
  const auto visit_both = [&](const std::string& key, AutoChoices::Switch& choice) {
    visit(key + "_DUNGEON", choice[0]);
    visit(key + "_FIELD", choice[1]);
  };
  visit_both("AUTO_GETDROPITEM", choices._autoGetDropItem);
  visit_both("AUTO_FOOD", choices._autoFood);
  visit("AUTO_HP_FOOD_PERCENT", choices._autoFood_HP_Percent);
  visit("AUTO_MP_FOOD_PERCENT", choices._autoFood_MP_Percent);
  // Slots count from 0 but keys from 1: slot 0 is kept as AUTO_SKILL_1_DUNGEON and
  // AUTO_SKILL_1_FIELD.
  for (size_t slot = 0; slot < AutoChoices::kSkillMarkers.size(); ++slot)
    visit_both("AUTO_SKILL_" + std::to_string(slot + 1), choices.AutoSkill(slot));
}

static void ForHeroChoices(PlayerAutoOption& options, const auto& visit) {
  ForSharedChoices(options, visit);
  visit("AUTO_HP_POTION_PERCENT", options._autoPotion_HP_Percent);
  visit("AUTO_MP_POTION_PERCENT", options._autoPotion_MP_Percent);
  visit("AUTO_HP_POTION", options._isAutoPotion_HP);
  visit("AUTO_MP_POTION", options._isAutoPotion_MP);
  visit("AUTO_HP_POTION_VALUE", options._isAutoPotion_HP_PotionValue);
  visit("AUTO_MP_POTION_VALUE", options._isAutoPotion_MP_PotionValue);
}

float ShareOf(EAutoPercent percent) {
  switch (percent) {
    case EAutoPercent::_40: return 0.4f;
    case EAutoPercent::_60: return 0.6f;
    case EAutoPercent::_80: return 0.8f;
    default: return 0.2f;
  }
}

// ---- AutoChoices ----

AutoChoices::Switch& AutoChoices::AutoSkill(size_t slot) {
  // `at` throws for a slot of 5 or more.
  return *std::array{&_autoSkill_1, &_autoSkill_2, &_autoSkill_3, &_autoSkill_4, &_autoSkill_5}.at(slot);
}

bool AutoChoices::CountHere() { return !IsInVillage() && !Scene_Base::Is<Scene_FriendlyPVP>(); }

bool AutoChoices::IsOnHere(const Switch& choice) {
  // The comparison is the index: a field gives 1, every other kind of dungeon 0.
  return choice[DungeonInfo::Instance()._dungeonType == EDungeonType::Field];
}

// ---- Markers ----

bool AutoChoices::IsOnHere(EBufType marker) {
  if (marker == EBufType::Bf_AutoPotion) return true;
  if (marker == EBufType::Bf_AutoGetDropItem) return IsOnHere(_autoGetDropItem);
  if (marker == EBufType::Bf_AutoFood) return IsOnHere(_autoFood);
  // A marker that is not in kSkillMarkers is found at index 5, for which AutoSkill throws.
  return IsOnHere(AutoSkill(static_cast<size_t>(std::ranges::find(kSkillMarkers, marker) - kSkillMarkers.begin())));
}

static const Buff* FindMarker(const Character& hero, EBufType marker, EAutoGiver giver) {
  for (const auto& buff : hero.pBuffs().pBuffs())
    if (buff->Type() == marker && static_cast<const Buff_AutoPlay&>(*buff).pGiver() == giver) return buff.get();
  return nullptr;
}

bool AutoChoices::HasGiven(const Character& hero, EBufType marker) const { return FindMarker(hero, marker, _giver); }

void AutoChoices::SetMarkers(Character& hero, const std::function<bool(EBufType)>& is_wanted) const {
  constexpr auto kFirst = static_cast<int32_t>(EBufType::Bf_AutoPotion);
  constexpr auto kLast = static_cast<int32_t>(EBufType::Bf_AutoSkill5);
  // Walks every value from kFirst to kLast, so an enumerator put between them is treated as a
  // marker too. Where the buffs already match, nothing is added or removed, which lets
  // RefreshAutoSkills call this in every frame.
  for (int32_t type = kFirst; type <= kLast; ++type) {
    const auto marker = static_cast<EBufType>(type);
    const Buff* given = FindMarker(hero, marker, _giver);
    if (!given && is_wanted(marker)) hero.pBuffs().Add({}, marker, {static_cast<float>(_giver)}, &hero);
    if (given && !is_wanted(marker)) hero.pBuffs().Remove(given);
  }
}

SkillQuick* AutoChoices::FindAutoSkill(const Player& hero, const std::function<bool(const SkillInfo&)>& wanted) {
  if (!Inventory::Instance().GetIsEquipWeapon()) return nullptr;
  const auto& quicks = hero._skillmanager->pQuicks();
  for (size_t slot = 0; slot < std::min(quicks.size(), kSkillMarkers.size()); ++slot) {
    const SkillInfo* skill = quicks[slot]->Skill();
    if (!skill || !skill->_baseInfo || !skill->_activeInfo || skill->_remainTime > 0) continue;
    if (HeroSkills::IsAboveLevel(*skill)) break;
    // Asks for the marker whoever gave it, so the pet's help counts as much as the hero's own
    // choice.
    if (!hero.pBuffs().HasBuff(kSkillMarkers[slot])) continue;
    // Mana equal to the cost is enough. A skill that is too dear or not wanted is passed over, and
    // a later button may still be chosen.
    if (HeroSkills::ManaCost(hero, *skill) <= hero.pHeroStatus()->_mp && wanted(*skill)) return quicks[slot].get();
  }
  return nullptr;
}

// ---- PlayerAutoOption ----

PlayerAutoOption::PlayerAutoOption() : AutoChoices(EAutoGiver::Hero, EAutoPercent::_80) {}

void PlayerAutoOption::Init() {
  // `exchange` returns the old flag while setting it, so a second call keeps changes that are not
  // saved yet.
  if (!std::exchange(_isInit, true)) Load();
}

void PlayerAutoOption::Load() { ForHeroChoices(*this, ChoiceLoader{EAutoPercent::_80}); }

void PlayerAutoOption::Save() {
  // Before Init the switches are still all off, and saving them would overwrite the stored
  // choices.
  if (!_isInit) return;
  ForHeroChoices(*this, ChoiceSaver());
  StoredChoices().Save();
  EditorDebug::Log("Saved");
  // Sent last, when the fields and the store agree: the hero answers it with RefreshAutoSkills,
  // which reads the fields.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedAutoOption());
}

// ---- PetOption ----

PetOption::PetOption() : AutoChoices(EAutoGiver::Pet, EAutoPercent::_40) {}

void PetOption::Init() {
  if (!std::exchange(_isInit, true)) Load();
}

// The 40% counts only if the hero has nothing stored either: with 60% saved for the hero and none
// for the pet, the pet starts at 60%.
void PetOption::Load() { ForSharedChoices(*this, ChoiceLoader{EAutoPercent::_40, kPetOwner}); }

void PetOption::Save() {
  if (!_isInit) return;
  // Writes all shared choices under the pet's keys, so from the first save on the pet no longer
  // follows the hero's.
  ForSharedChoices(*this, ChoiceSaver{kPetOwner});
  StoredChoices().Save();
  EditorDebug::Log("Saved");
}
