/*
 * Gives a hero its body, hit boxes, clothes and the buffs of its skin. A change of skin looks up
 * the row, loads a body, swaps it for the old one in TakeBody, adds the row's buffs and then calls
 * the virtual RefreshParts, whose work Dress can do. The public methods start coroutines as jobs,
 * so the hero can change or go while a body loads. _skinInfo already names the new row during that
 * time, although the old body is still on show.
 */
#include "game/hero/Hero.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/items/ItemInfo.h"
#include "game/items/UseItem_Effect.h"
#include "tables/Item.h"

using namespace engine;

// Logs an unknown key and returns null, so a caller has to check the result before it uses the
// row.
static const Hero::Skin* FindSkinRow(int32_t skinKey) {
  const Hero::Skin* skin = Table_Character_Skin::GetItem(skinKey);
  if (!skin) EditorDebug::LogError(Format("Table_Skin not found(key = {0})", skinKey));
  return skin;
}

// Adds the component on first use, so callers need no check.
HeroPartsChanger& Hero::GetHeroPartsChanger() {
  HeroPartsChanger* changer = GetComponent<HeroPartsChanger>();
  return changer ? *changer : object().AddComponent<HeroPartsChanger>();
}

// The weapon effect goes first, while the animator is still at hand. With _skinInfo empty, the
// same-skin check cannot skip the next ChangeSkin, so a hero that spawns again gets a body.
void Hero::Despawn() {
  HeroPartsChanger::ClearWeaponEffect(pAnimator());
  _customizingKeys.clear();
  _skinInfo = nullptr;
  Character::Despawn();
}

// ---- Skins ----

Job<> Hero::ChangeSkin(int32_t skinKey, bool isSameCheck, bool /*isChangeStateToIdle*/) {
  return Start(CoChangeSkin(skinKey, isSameCheck));
}

Task<> Hero::CoChangeSkin(int32_t skinKey, bool isSameCheck) {
  // Compares with the row asked for last, not with the body on show: while skin 5 is loading, a
  // second checked call for 5 ends at once.
  if (isSameCheck && _skinInfo && _skinInfo->_key == skinKey) co_return;
  // Has to run before _skinInfo is overwritten. With an unknown key the old buffs are gone as
  // well, but the old body stays.
  if (_skinInfo) _buffs->Remove_SkinBuffs();
  const Skin* skin = _skinInfo = FindSkinRow(skinKey);
  if (!skin) co_return;

  // A row without a body of its own uses the common one too. Only the body depends on this; the
  // buffs below still come from the row.
  const bool is_common = _hideSkin || skin->_base == prefab{};
  const Spawned<Hero> self = this;
  const Ref<SceneObject> body = co_await ResourceManager::Instance().SpawnAddressable(
      is_common ? prefab::Hero_Common : skin->_base, &object(), 1);
  // The hero may have gone during the wait, so this comes before any member is used, and the body
  // that arrived is given back.
  if (!self || !body) co_return ResourceManager::Instance().DespawnGbj(body);
  TakeBody(*body);
  _buffs->Add(skin);
  PlayAnim(ECharacterAnimType::Idle, true);
  RefreshParts();
}

// Order matters: the facing and the weapon effect belong to the old body and are dealt with before
// it is despawned; the facing is set again on the new one.
void Hero::TakeBody(SceneObject& body) {
  const float facing = GetDirection();
  HeroPartsChanger::ClearWeaponEffect(pAnimator());
  ResourceManager::Instance().DespawnGbj(_gbjResource);
  pGbjResource(&body);
  pAnimator(body.GetComponentInChildren<SkeletonRenderer>(true));
  if (_animator) {
    // Puts colour and speed back to their defaults, whatever the spawned body brings along.
    _animator->skeleton().color = {};
    _animator->skeleton().speed = 1;
  }
  SetDirection(facing);
  ResetSetSortingLayerAndOrder();
}

Job<> Hero::ChangeDefaultSkin(bool isSameCheck, bool /*isChangeStateToIdle*/) {
  return Start(CoChangeDefaultSkin(isSameCheck));
}

Task<> Hero::CoChangeDefaultSkin(bool isSameCheck) {
  if (!pHeroStatus() || !pHeroStatus()->_tableInfo) co_return;
  // Waits for the skin, so that the boxes are then read with the new body in place. The call is
  // virtual, so an override in a derived class runs here too.
  co_await ChangeSkin(pHeroStatus()->_tableInfo->_skin, isSameCheck, true);
  RefreshBoxes(1, 1);
}

Job<> Hero::WearSkinItem(int32_t item_id) {
  // An unknown item gives key 0, which WearSkin answers with the default skin if the table has no
  // such row.
  const auto* item = Table_Item_Skin::GetItem(item_id);
  return WearSkin(item ? item->_character_skin_key : 0);
}

Job<> Hero::WearSkin(int32_t skinKey) {
  if (!Table_Character_Skin::GetItem(skinKey)) return ChangeDefaultSkin(true, true);
  // Runs alongside the change of skin; the returned job covers the skin only.
  RefreshBoxesWithDefaultSkin();
  return ChangeSkin(skinKey, true, true);
}

Job<> Hero::RefreshBoxesWithDefaultSkin() { return Start(CoRefreshBoxesWithDefaultSkin()); }

// Spawns the common body just to read its boxes and despawns it again; the skin on show is not
// replaced.
Task<> Hero::CoRefreshBoxesWithDefaultSkin() {
  const Ref<SceneObject> body =
      co_await ResourceManager::Instance().SpawnAddressable(prefab::Hero_Common, &object(), 1);
  if (!body) co_return;
  body->SetSiblingIndex(0);  // of two boxes with one name the first counts
  RefreshBoxes(1, 1);
  ResourceManager::Instance().DespawnGbj(body);
}

// Skin ids of 0 or less mean no item skin and are left out. Pieces 10 and 20 with skin ids 0 and 7
// give the keys {10, 20} and {7}, so positions in the two lists need not match.
void Hero::Dress(const std::vector<std::shared_ptr<EquipInfo>>& equips, const Slot_Equip* weapon_slot) {
  std::vector<int32_t> equipKeys, skinKeys;
  for (const auto& equip : equips) {
    equipKeys.push_back(equip->Key());
    if (equip->_skin_id > 0) skinKeys.push_back(equip->_skin_id);
  }
  Dress(std::move(equipKeys), skinKeys, weapon_slot);
}

void Hero::Dress(std::vector<int32_t> equipKeys, const std::vector<int32_t>& skinKeys, const Slot_Equip* weapon_slot) {
  const auto* hero_row = pHeroStatus()->_tableInfo;
  // A hidden skin is dressed by the hero's default row, to go with the common body. Before the
  // first ChangeSkin there may be no row at all, and then nothing is dressed.
  const Skin* skin = _hideSkin && hero_row ? FindSkinRow(hero_row->_skin) : _skinInfo;
  if (!skin) return;
  HeroPartsChanger& changer = GetHeroPartsChanger();
  changer.ChangeParts(pAnimator(), skin, _customizingKeys, equipKeys, skin->_hide_helmet || _hideHelm, skinKeys);
  if (weapon_slot) changer.SetWeaponEffect(pAnimator(), weapon_slot);
  ResetSetSortingLayerAndOrder();
}

// ---- Items ----

void Hero::ShowUseItemEffect(int32_t itemKey, bool animUnscaledTime) {
  Detach(CoShowUseItemEffect(itemKey, animUnscaledTime));
}

Task<> Hero::CoShowUseItemEffect(int32_t itemKey, bool animUnscaledTime) {
  constexpr float kSpacing = 0.3f;
  const Ref<SceneObject> effect = co_await ResourceManager::Instance().SpawnAddressable(prefab::Effect_UseItem);
  if (!effect) co_return;
  const uint64_t frame = engine().clock.frame;
  // The exchange stores this frame and yields the previous one. Three effects in one frame get
  // offsets 0, 0.3 and 0.6; the first in a later frame starts at 0 again.
  _itemEffectAddY = std::exchange(_itemUseFrame, frame) == frame ? _itemEffectAddY + kSpacing : 0;
  if (auto* item = effect->GetComponent<UseItem_Effect>())
    item->Init(itemKey, GetBoneWorldPos(ECharBoneType::Top) + Vec2{0, _itemEffectAddY}, animUnscaledTime);
}
