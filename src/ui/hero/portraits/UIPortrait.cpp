/*
 * Turns a player record, a hero or bare lists of keys into a Look and builds the figure for it
 * from borrowed bodies. The Refresh overloads gather the Look and pass it to Show, which releases
 * what stands there and starts CoShow; that spawns the body, dresses it, adds the pet and then
 * applies the grey. Release stops a running build and gives the figures back. UIPortrait_Monster
 * works apart from this, loading a skeleton look by its path.
 */
#include "ui/hero/portraits/UIPortrait.h"

#include <ranges>

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "engine/core/Log.h"
#include "engine/graphics/Light.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/TextFormat.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Hero.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/hero/pets/Pet.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/items/inventory/Slot.h"
#include "records/Item.h"
#include "records/Player.h"
#include "tables/Resource.h"
#include "ui/hero/portraits/Figures.h"

using engine::SkeletonRenderer;

REGISTER_COMPONENT(UIPortrait);
REGISTER_COMPONENT(UIPortraitClass);
REGISTER_COMPONENT(UIPortrait_Monster);

static constexpr int32_t kPlainSkin = 1, kPlainHero = 1;  // rows of their tables

// Gives null for a missing row. The Refresh for a player then empties the portrait, and those for
// a hero leave it as it is.
static const Table_Character_Skin::Values* SkinRow(int32_t key) {
  const auto* skin = Table_Character_Skin::GetItem(key);
  if (!skin) engine::LogWarning("game", engine::Format("Table_Skin not found(key = {0})", key));
  return skin;
}

// The skin of one who wears none.
static const Table_Character_Skin::Values* OwnSkin(const Table_Character_Hero::Values* hero) {
  return SkinRow(hero ? hero->_skin : kPlainSkin);
}

static const Table_Character_Skin::Values* OwnSkin(const Hero& hero) {
  return OwnSkin(hero.pHeroStatus() ? hero.pHeroStatus()->_tableInfo : nullptr);
}

// Adds worn items to a look.
static void Wear(auto& look, const auto& items) {
  for (const std::shared_ptr<EquipInfo>& item : items) {
    if (!item || !item->_baseInfo) continue;
    look.equipKeys.push_back(item->Key());
    if (item->_skin_id > 0) look.skinKeys.push_back(item->_skin_id);
    if (!ItemTool::IsWeapon(item->Key())) continue;
    // SetWeaponEffect wants a slot, so the bare item gets one with a count of 1. The look owns it,
    // which keeps it alive through the waits in CoShow; of several weapons the last one stays.
    look.weapon = std::make_shared<Slot_Equip>();
    look.weapon->_itemInfo = item;
    look.weapon->_item_count = 1;
  }
}

// ---- What to show ----

void UIPortrait::Refresh(const DBGame_tb_player& player, bool hideHelmet, bool hideSkin, bool isPet,
                         bool isPetFrontAtPlayer) {
  const auto* skin_item = Table_Item_Skin::GetItem(player.skin_id);
  // The worn skin is found in two steps, from skin_id to the item and from its _character_skin_key
  // to the skin; without such an item it is row 1. Hiding it takes the skin of hero row 1.
  Look look{.skin = hideSkin ? OwnSkin(Table_Character_Hero::GetItem(kPlainHero))
                             : SkinRow(skin_item ? skin_item->_character_skin_key : kPlainSkin),
            .customizingKeys = player.GetDeco(),
            .hideHelmet = hideHelmet,
            .petKey = isPet ? player.pet_id : 0,
            .isPetFrontAtPlayer = isPetFrontAtPlayer};
  const EquipMap equips = ItemTool::GetEquips(player);
  Wear(look, std::views::values(equips));
  look.skin ? Show(std::move(look)) : Release();
}

void UIPortrait::Refresh(std::vector<int32_t> customizingKeys, std::vector<int32_t> equipKeys, bool hideHelmet) {
  Show({.skin = SkinRow(kPlainSkin),
        .customizingKeys = std::move(customizingKeys),
        .equipKeys = std::move(equipKeys),
        .hideHelmet = hideHelmet});
}

void UIPortrait::Refresh(std::vector<int32_t> customizingKeys) {
  // The look has no skin, so CoShow takes Hero_Common and applies only the customizing keys.
  Show({.customizingKeys = std::move(customizingKeys)});
}

void UIPortrait::Refresh(Hero* hero, bool isPet, bool isPetFrontAtPlayer) {
  if (hero) Refresh(hero, hero->pHideSkin() ? OwnSkin(*hero) : hero->pSkinInfo(), isPet, isPetFrontAtPlayer);
}

void UIPortrait::Refresh(Hero* hero, int32_t skinKey, bool hideSkin, bool isPet, bool isPetFrontAtPlayer) {
  if (hero) Refresh(hero, hideSkin ? OwnSkin(*hero) : SkinRow(skinKey), isPet, isPetFrontAtPlayer);
}

void UIPortrait::Refresh(Hero* hero, const Skin* skinInfo, bool isPet, bool isPetFrontAtPlayer) {
  if (!hero || !skinInfo) return;
  const Pet* pet = isPet ? hero->pPet() : nullptr;
  Look look{.skin = skinInfo,
            .customizingKeys = hero->_customizingKeys,
            .hideHelmet = hero->pHideHelm(),
            .petKey = pet && pet->pTableInfo() ? pet->pTableInfo()->_key : 0,
            .isPetFrontAtPlayer = isPetFrontAtPlayer};
  // The player's own hero takes worn items from the inventory, another from the hero itself.
  const bool is_own = hero->pEntityType() == EEntityType::Player;
  Wear(look, is_own ? Inventory::Instance().GetEquipItems() : hero->GetEquipsForDouble());
  Show(std::move(look));
}

// ---- Showing it ----

void UIPortrait::Show(Look look) {
  // The old build must stop before a new one starts, or both would write _body and _pet and a
  // borrowed figure would be lost.
  Release();
  _showing = Start(CoShow(std::move(look)));
}

Task<> UIPortrait::CoShow(Look look) {
  _body = co_await Figures::Spawn(_stage,
                                  look.skin && look.skin->_base != prefab{} ? look.skin->_base : prefab::Hero_Common);
  if (const Ref<SkeletonRenderer> anim = Anim(); anim && !look.skin) {
    HeroPartsChanger::ChangeCustom(*anim, look.customizingKeys);
  } else if (anim) {
    Ref<HeroPartsChanger> changer = GetComponent<HeroPartsChanger>();
    if (!changer) changer = &object().AddComponent<HeroPartsChanger>();
    co_await changer->ChangeParts(anim.get(), look.skin, look.customizingKeys, look.equipKeys,
                                  look.hideHelmet || look.skin->_hide_helmet, look.skinKeys);
    if (look.weapon) changer->SetWeaponEffect(anim.get(), look.weapon.get());
  }
  co_await LoadPetResource(look.petKey, look.isPetFrontAtPlayer);
  // Comes last, as Spawn sets the speed to 1 and a SetGrayScale during loading may have found no
  // figure to change.
  ApplyGrey();
}

Task<> UIPortrait::LoadPetResource(int32_t petKey, bool isFrontAtPlayer) {
  const auto* row = petKey > 0 ? Table_Item_Pet::GetItem(petKey) : nullptr;
  if (!row) co_return;
  _pet = co_await Figures::Spawn(_stage, row->_resource);
  if (!_pet) co_return;
  // The pet moves left by 0.15 and the body right by 0.05, so they stand 0.2 apart. Spawn leaves
  // the body at sorting order 0, so 10 draws the pet before it and -10 behind.
  _pet->SetLocalPosition({-0.15f, 0, 0});
  for (auto* renderer : _pet->GetComponentsInChildren<engine::Renderer>(true))
    renderer->sorting_order = isFrontAtPlayer ? 10 : -10;
  if (_body) _body->SetLocalPosition({0.05f, 0, 0});
}

SkeletonRenderer* UIPortrait::Anim() const {
  return _body ? _body->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
}

void UIPortrait::Release() {
  // Stopped first, so no build can set a figure after this. The weapon effect goes while _body is
  // still set, since Anim looks there, and the fields are emptied because the pool may lend the
  // figures to others.
  _showing.Stop();
  HeroPartsChanger::ClearWeaponEffect(Anim());
  ResourceManager::Instance().DespawnGbj(std::exchange(_body, nullptr).get());
  ResourceManager::Instance().DespawnGbj(std::exchange(_pet, nullptr).get());
}

void UIPortrait::ReleaseAll(const SceneObject& parent) {
  for (UIPortrait* portrait : parent.GetComponentsInChildren<UIPortrait>(true)) portrait->Release();
}

// ---- Effects ----

void UIPortrait::ShowLevelEffect() {
  if (Anim()) Detach(CoShowLevelEffect());
}

Task<> UIPortrait::CoShowLevelEffect() {
  const Ref<SceneObject> effect =
      co_await ResourceManager::Instance().SpawnAddressable(prefab::Effect_Levelup, _stage, 1);
  // Release does not stop this detached task, so the body may have gone during the load.
  if (!effect || !Anim()) co_return;
  effect->SetLocalPosition(_body->LocalPosition() + Character::GetBonePos(Anim(), ECharBoneType::Head_Top));
  for (auto* renderer : effect->GetComponentsInChildren<engine::Renderer>(true)) {
    renderer->sorting_layer = SpriteOrderLayer::ParticleInGame;
    renderer->sorting_order = SpriteOrderLayer::ParticleOrder();
  }
}

void UIPortrait::SetGrayScale(bool on) {
  _is_grey = on;
  ApplyGrey();
}

void UIPortrait::ApplyGrey() {
  for (const auto& figure : {_body, _pet})
    if (figure)
      for (auto* renderer : figure->GetComponentsInChildren<engine::Renderer>(true)) renderer->material.grey = _is_grey;
  if (Anim()) Anim()->skeleton().speed = _is_grey ? 0 : 1;
}

void UIPortrait::SetLight(bool on) {
  if (auto* light = object().GetComponentInChildren<engine::Light>(true)) light->SetEnabled(on);
}

void UIPortrait::StopAnim() {
  if (Anim()) Anim()->skeleton().Play("freeze", false);
}

// ---- Monsters ----

void UIPortrait_Monster::Init(prefab id) {
  const auto* row = Table_Resource_Prefab::GetItem(id);
  _figure->object().SetActive(false);
  _look = row ? row->_path : "";
  if (row) Detach(CoShow(_look));
}

Task<> UIPortrait_Monster::CoShow(std::string look) {
  engine::SkeletonLook loaded = co_await engine::SkeletonLook::Load({}, look);
  // The path marks the latest wish: after Init for A and then B, the load of A finds B's path and
  // gives up.
  if (look != _look) co_return;
  _figure->object().SetActive(true);
  _figure->SetLook(std::move(loaded));
  // Leaves a margin: a frame of 200 by 100 gives the figure 160 by 80.
  _figure->FitInto(RectTransform::Need(object()).Size() * 0.8f);
}

void UIPortrait_Monster::Release() {
  // An empty path makes a load still under way give up.
  _look.clear();
  _figure->object().SetActive(false);
}
