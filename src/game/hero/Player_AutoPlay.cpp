// The skills, food and potions that the hero uses by itself. It presses the same buttons as the player.
#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/lookups/Tools.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "ui/framework/Screens.h"

using namespace engine;

// ---- Switching it on and off ----

// Called in every frame, so that a fall, a rebuilt hero or another choice needs no care of its own.
void Player::RefreshAutoSkills() {
  if (!AutoChoices::CountHere()) return;
  if (!GameOption::Instance()._isAutoBattle) return RemoveSkills();
  PlayerAutoOption& options = PlayerAutoOption::Instance();
  options.SetMarkers(*this, [&](EBufType marker) { return options.IsOnHere(marker); });
}

// What is left is what the hero does also when it is played by hand.
void Player::RemoveSkills() {
  PlayerAutoOption& options = PlayerAutoOption::Instance();
  options.SetMarkers(
      *this, [&](EBufType marker) { return marker == EBufType::Bf_AutoGetDropItem && options.IsOnHere(marker); });
}

static void ShowPetHelp(const Hero& hero) {
  if (Pet* pet = hero.pPet()) pet->ShowEffectWithReturn(prefab::Effect_PetSkill, ECharBoneType::Body_Center, true);
}

// ---- Skills ----

// Two dashes reach further with each level, and only forwards.
static bool IsEnemyInReach(const Player& player, const SkillInfo& skill) {
  const auto levels_up = static_cast<float>(skill._baseInfo->_level - 1);
  float ahead = skill._activeInfo->_range, behind = skill._activeInfo->_range_back;
  if (skill._activeInfo->_base_id == 2101) ahead = 0.06f * levels_up + 1.4f, behind = 0;
  if (skill._activeInfo->_base_id == 1091) ahead = 0.1f * levels_up + 1.2f, behind = 0;
  const MapRoom* room = player.FindRoom();
  return CollisionManager::TestCollisionEnemy(&player, room, ahead, player.GetDirection(), true) ||
         CollisionManager::TestCollisionEnemy(&player, room, behind, -player.GetDirection(), true);
}

// What the player has asked for comes first.
bool Player::IsFreeToCast() const {
  return !_clickedSkillInfo && !_isClickedInteraction && !_isClickedCreatePortal && _skillmanager &&
         IsIn({EPlayerState::Auto, EPlayerState::Idle, EPlayerState::Walk}) && AutoChoices::CountHere();
}

void Player::Tick_AutoSkill() {
  constexpr float kHealBelow = 0.4f;
  if (!IsFreeToCast()) return;
  SkillQuick* quick = AutoChoices::FindAutoSkill(*this, [this](const SkillInfo& skill) {
    if (HeroSkills::IsHeal(*skill._activeInfo)) return _status->pHpPercent() <= kHealBelow;
    return HeroSkills::IsCleanse(*skill._activeInfo) && _buffs->HasDebuff();
  });
  if (!quick) return;
  ShowPetHelp(*this);
  DoSkill(quick);
}

void Player::Tick_AutoSkill_Late() {
  if (!IsFreeToCast() || (Scene_Base::Is<Scene_PVPNormal>() && !GameOption::Instance()._isAutoBattle)) return;
  SkillQuick* quick = AutoChoices::FindAutoSkill(*this, [this](const SkillInfo& skill) {
    return HeroSkills::IsWorthCastingAtEnemy(*this, *skill._activeInfo) && IsEnemyInReach(*this, skill);
  });
  if (!quick) return;
  ShowPetHelp(*this);
  if (_buffs->HasBuff(EBufType::Silence))
    SkillProcess(_skillmanager->GetDefaultSkill());
  else
    DoSkill(quick);
}

// ---- Food, potions and oil ----

static void UseFromBag(int32_t itemKey) { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUseItem(itemKey)); }

// Gives the clocks of the items if one may be used now; else none.
static const ItemCoolTimeManager* ReadyItemClocks() {
  const ItemCoolTimeManager* clocks = ItemCoolTimeManager::Instance();
  return clocks && clocks->pCurTime() >= ItemCoolTimeManager::_maxTime ? clocks : nullptr;
}

// A search or a portal would be broken off by a potion.
static bool HasFreeHands(const Player& player) {
  const EPlayerState state = player.GetCurrentStatePlayer();
  return AutoChoices::CountHere() && !player.IsDied_EnterPortal() && state != EPlayerState::Interaction &&
         state != EPlayerState::CreatePortal;
}

static void EatFood(const Player& player, EBufType effect) {
  for (const auto& slot : Inventory::Instance().pInvenSlots()) {
    const bool is_food = slot->_itemInfo && slot->_itemInfo->Type() == EItemType::Food;
    const auto* food = is_food ? Table_Item_Food::GetItem(slot->ItemKey()) : nullptr;
    if (!food || std::ranges::find(food->_buf_id, effect) == food->_buf_id.end()) continue;
    ShowPetHelp(player);
    return UseFromBag(food->_key);
  }
}

// The share below which the hero eats by itself, or its pet feeds it: each has a limit of its own. 0 if neither does.
static float FoodLimit(const Player& player, EAutoPercent AutoChoices::*percent) {
  float limit = 0;
  for (const AutoChoices* choices :
       std::initializer_list<AutoChoices*>{&PlayerAutoOption::Instance(), &PetOption::Instance()})
    if (choices->HasGiven(player, EBufType::Bf_AutoFood)) limit = std::max(limit, ShareOf(choices->*percent));
  return limit;
}

void Player::Tick_AutoFood() {
  const ItemCoolTimeManager* clocks = ReadyItemClocks();
  if (!clocks || !_buffs->HasBuff(EBufType::Bf_AutoFood) || !HasFreeHands(*this)) return;
  const HeroStatus& status = *pHeroStatus();
  if (status.pHpPercent() < FoodLimit(*this, &AutoChoices::_autoFood_HP_Percent) &&
      clocks->pCurTime_hp() >= clocks->GetMaxTimeHp())
    EatFood(*this, EBufType::Bf_HP_Food);
  if (status.pMpPercent() < FoodLimit(*this, &AutoChoices::_autoFood_MP_Percent) &&
      clocks->pCurTime_mp() >= clocks->GetMaxTimeMp())
    EatFood(*this, EBufType::Bf_MP_Food);
}

namespace {
// How the hero stands with its HP, or its MP.
struct Thirst {
  EBufType potion;
  bool is_full, is_low;
  int32_t usable;  // what a potion may restore at most to be drunk before it is low
  float potion_rate;
};
// The kinds of potions of which the player has heard that none are left.
struct EmptyFlasks {
  std::set<EBufType> told;
};
}  // namespace

// That there are none is said once, until the hero is quite well again: what is found on the way is drunk at once.
static void DrinkIfNeeded(const Thirst& thirst) {
  auto& told = Engine::Current().Get<EmptyFlasks>().told;
  if (thirst.is_full) told.erase(thirst.potion);
  for (const auto& slot : Inventory::Instance().pInvenSlots()) {
    const bool is_potion = slot->_itemInfo && slot->_itemInfo->Type() == EItemType::Potion;
    const auto* potion = is_potion ? Table_Item_Potion::GetItem(slot->ItemKey()) : nullptr;
    if (!potion || potion->_buf_id != thirst.potion) continue;
    if (thirst.is_low || FloorToInt(potion->_params[1] * (1 + thirst.potion_rate)) <= thirst.usable)
      UseFromBag(potion->_key);
    return;
  }
  if (!thirst.is_low || !told.insert(thirst.potion).second) return;
  Tell(thirst.potion == EBufType::Bf_HP_Potion ? 234538 /* No red potions left */ : 234539 /* No blue potions left */);
}

void Player::Tick_AutoPotion() {
  const ItemCoolTimeManager* clocks = ReadyItemClocks();
  if (!clocks || !_buffs->HasBuff(EBufType::Bf_AutoPotion) || !HasFreeHands(*this)) return;
  const PlayerAutoOption& options = PlayerAutoOption::Instance();
  const HeroStatus& status = *pHeroStatus();
  if (options._isAutoPotion_HP && clocks->pCurTime_hp() >= clocks->GetMaxTimeHp()) {
    DrinkIfNeeded({.potion = EBufType::Bf_HP_Potion,
                   .is_full = status.pIsHpMax(),
                   .is_low = status.pHpPercent() < ShareOf(options._autoPotion_HP_Percent),
                   .usable = options._isAutoPotion_HP_PotionValue ? status.pHpMax_Calculated() - status._hp : -1,
                   .potion_rate = status._hp_potion_rate});
  }
  if (options._isAutoPotion_MP && clocks->pCurTime_mp() >= clocks->GetMaxTimeMp()) {
    DrinkIfNeeded({.potion = EBufType::Bf_MP_Potion,
                   .is_full = status.pIsMpMax(),
                   .is_low = status.pMpPercent() < ShareOf(options._autoPotion_MP_Percent),
                   .usable = options._isAutoPotion_MP_PotionValue ? status.pMpMax_Calculated() - status._mp : -1,
                   .potion_rate = status._mp_potion_rate});
  }
}

void Player::AutoLanternOil() {
  const Lantern* lantern = Lantern::Instance();
  if (!lantern || lantern->pDarknessLevel() == Lantern::EDarknessLevel::Level_1 || !ReadyItemClocks()) return;
  if (Inventory::Instance().GetItemCountInInventory(ItemId::kLanternOil) > 0) UseFromBag(ItemId::kLanternOil);
}
