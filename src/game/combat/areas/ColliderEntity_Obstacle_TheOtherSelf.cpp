/*
 * Builds a decoy from a hero's skin, equipment and body box, with one hit point. Init finds the
 * visible skin, LoadAnim makes the body, and DressLike puts the parts and the weapon effect on it.
 * The body is held in _gbjResource, and Despawn takes it out and destroys it before the base class
 * does its own part. Damage first rolls for a dodge and passes on to the base class only the hits
 * that land.
 */
#include "game/combat/areas/ColliderEntity_Obstacle_TheOtherSelf.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/UtilsChance.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Hero.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/items/inventory/Inventory.h"
#include "game/party/Together.h"

namespace {

// The skin that others see on the hero. None, with a line in the log, when it has no row.
const Hero::Skin* VisibleSkin(const Hero& hero) {
  // A hidden skin falls back to the one in the hero's status row. Without a status or a row the
  // key is 0, and the lookup decides.
  if (!hero._hideSkin && hero._skinInfo) return hero._skinInfo;
  const HeroStatus* status = hero.pHeroStatus();
  const int32_t key = status && status->_tableInfo ? status->_tableInfo->_skin : 0;
  const Hero::Skin* skin = Table_Character_Skin::GetItem(key);
  if (!skin) EditorDebug::LogError("Table_Skin not found(key = " + std::to_string(key) + ")");
  return skin;
}

void DressLike(const Hero& hero, const Hero::Skin& skin, engine::SkeletonRenderer& body) {
  const bool is_player = hero.pEntityType() == EEntityType::Player;
  std::vector<int32_t> item_keys, skin_keys;
  Slot_Equip weapon;
  // The local player's equipment is read from the inventory, and that of other heroes from what
  // the hero itself carries.
  for (const auto& equip : is_player ? Inventory::Instance().GetEquipItems() : hero.GetEquipsForDouble()) {
    if (!equip || !equip->_baseInfo) continue;
    item_keys.push_back(equip->Key());
    if (equip->_skin_id > 0) skin_keys.push_back(equip->_skin_id);
    if (equip->Type() != EItemType::Weapon) continue;
    // Should there be more than one weapon in the list, the last one gives the effect.
    weapon._itemInfo = equip;
    weapon._item_count = 1;
  }
  auto& tailor = body.object().AddComponent<HeroPartsChanger>();
  tailor.ChangeParts(&body, &skin, hero._customizingKeys, item_keys, skin._hide_helmet || hero._hideHelm, skin_keys);
  if (weapon._itemInfo) tailor.SetWeaponEffect(&body, &weapon, true);
}

}  // namespace

void ColliderEntity_Obstacle_TheOtherSelf::Init(Hero* hero, int32_t obstacleUniqueKey, float lifeTime, float dodChance,
                                                prefab createEffectKey, prefab destroyEffectKey, sound sfxDamage) {
  if (!hero) return Despawn();
  // A direction of 0 counts as left.
  const float direction = hero->GetDirection() > 0 ? 1 : -1;
  // The body is not given to the base class as a resource, because LoadAnim makes it below. The
  // single hit point is what lets one hit break the double.
  Init(obstacleUniqueKey, hero->pRoomID(), hero->object().Position(), lifeTime, 1, direction, prefab::None,
       destroyEffectKey, sfxDamage, sound::None);
  const Hero::Skin* skin = VisibleSkin(*hero);
  if (!skin) return;

  // A skin's own body is used only while the skin is shown. Otherwise the common hero body is
  // taken, and the parts alone make the likeness.
  const bool has_own_body = !hero->_hideSkin && skin->_base != prefab::None;
  if (engine::SkeletonRenderer* body = LoadAnim(has_own_body ? skin->_base : prefab::Hero_Common, direction < 0)) {
    DressLike(*hero, *skin, *body);
    ShowEffect(createEffectKey);
    ResetSetSortingLayerAndOrder();
    SetBox("Body", hero->pBox_Body());
  }
  _showDamageText = false;
  _isAggro = true;
  _dodChance = dodChance;
  _shakeObj = pGbjResource();
}

// The body is a copy of its own and never goes to a pool, as it is dressed for one hero.
engine::SkeletonRenderer* ColliderEntity_Obstacle_TheOtherSelf::LoadAnim(prefab body, bool flipX) {
  ResourceManager& resources = ResourceManager::Instance();
  const engine::SceneObject* source = resources.AssetRefContainer().Prefab.Find(body);
  if (!source) return nullptr;
  _gbjResource = &resources.InstantiatePrefab(*source, &object(), true);
  auto* animator = _gbjResource->GetComponentInChildren<engine::SkeletonRenderer>(true);
  // A copy without a skeleton stays in _gbjResource, so Despawn still finds and destroys it.
  if (!animator) return nullptr;
  animator->skeleton().scale.x = flipX ? -1 : 1;
  animator->skeleton().color.a = 1;
  animator->skeleton().Play("idle", true);
  return animator;
}

void ColliderEntity_Obstacle_TheOtherSelf::Despawn() {
  // The field is emptied before the base class despawns, so that the base class no longer finds
  // this body there. The weapon effect is cleared while the body still exists.
  if (engine::SceneObject* body = std::exchange(_gbjResource, nullptr).get()) {
    HeroPartsChanger::ClearWeaponEffect(body->GetComponentInChildren<engine::SkeletonRenderer>(true));
    body->Destroy();
  }
  ColliderEntity_Obstacle_Damage::Despawn();
}

bool ColliderEntity_Obstacle_TheOtherSelf::Damage(int32_t damage, float accuracy) {
  // Accuracy enters only through the second number: a dodge chance of 0.3 against an accuracy of
  // 0.9 passes 0.3 and 1.2.
  if (!Utils::IsSuccessInChance(_dodChance, _dodChance + accuracy))
    return ColliderEntity_Obstacle_Damage::Damage(damage, accuracy);
  // In a party fight the dodge goes out as a message and no text is shown by this call; otherwise
  // the text appears at once. Either way the caller learns that the hit failed.
  if (Together::IsFighting())
    Together::Tell(&RoomSender::Add_RP_ColliderEntityDodge, _obstacleUniqueKey, _roomID);
  else
    ShowDodgeText();
  return false;
}
