// The glow of a hero's weapon: effects that ride on its bone, and whose particles come out of its picture.
#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "data/GlobalData.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/items/inventory/Slot.h"
#include "records/Item.h"

using namespace engine;

// The first name serves twice: for the slot in the skeleton and for the scene object that draws
// it.
static constexpr char kWeaponSlot[] = "hand_light", kWeaponFollower[] = "hand_light_bone_follower";

// The effects of one weapon; 0 for those that it does not have.
struct HeroPartsChanger::Glow {
  prefab reinforce{}, edge{}, rarity{};
  float reinforce_share = 1;  // of its particles
};

static prefab EffectOfReinforcement(int32_t level) {
  // Levels 6 to 10 give Reinforce_7, 11 to 14 give Reinforce_8, and 15 has its own; below 6 and
  // above 15 there is none.
  if (level < 6 || level > 15) return {};
  if (level == 15) return prefab::Weapon_Effect_Reinforce_15;
  return level > 10 ? prefab::Weapon_Effect_Reinforce_8 : prefab::Weapon_Effect_Reinforce_7;
}

static prefab EffectOfRarity(EEquipRarity rarity) {
  switch (rarity) {
    case EEquipRarity::Excellent: return prefab::Weapon_ME_Rarity_Excellent;
    case EEquipRarity::Rare: return prefab::Weapon_ME_Rarity_Rare;
    case EEquipRarity::Epic: return prefab::Weapon_ME_Rarity_Epic;
    case EEquipRarity::Legend: return prefab::Weapon_ME_Rarity_Legend;
    default: return {};
  }
}

// Finds or makes what rides on the weapon's bone. None if the skeleton has not been dressed.
static SceneObject* WeaponFollowerOf(SkeletonRenderer& anim) {
  SceneObject* hand = anim.object().Find(kWeaponSlot);
  if (!hand) return nullptr;
  // One follower serves for good: ClearWeaponEffect removes only what hangs on it.
  if (SceneObject* known = hand->Find(kWeaponFollower)) return known;
  const SkeletonData& data = anim.skeleton().Data();
  SceneObject& rider = hand->AddChild(kWeaponFollower);
  BoneFollower& follower = rider.AddComponent<BoneFollower>();
  follower.skeleton = &anim;
  // The way to the bone's name leads from the slot to its bone index and from there to the bone.
  // `at` throws if the skeleton has no such slot, instead of reading beyond the list.
  follower.bone =
      data.bones.at(static_cast<size_t>(data.slots.at(static_cast<size_t>(data.FindSlot(kWeaponSlot))).bone)).name;
  follower.follows_scale = true;
  follower.Follow();
  return &rider;
}

// Gives a pooled effect a share of the particles that its template has.
static void ShareParticles(SceneObject& effect, const SceneObject& source, float share) {
  const auto systems = effect.GetComponentsInChildren<ParticleSystem>(true);
  const auto originals = source.GetComponentsInChildren<ParticleSystem>(true);
  for (size_t i = 0; i < std::min(systems.size(), originals.size()); ++i) {
    // Counted from the template and not from the effect, which may still carry the share of an
    // earlier use: 0.3 taken twice would leave 0.09.
    systems[i]->rate = {originals[i]->rate.low * share, originals[i]->rate.high * share};
    systems[i]->bursts = originals[i]->bursts;
    // Burst counts are cut down to whole numbers: at a share of 0.3, 5 particles become 1 and 3
    // become none.
    for (ParticleBurst& burst : systems[i]->bursts)
      for (int32_t* count : {&burst.fewest, &burst.most})
        *count = static_cast<int32_t>(static_cast<float>(*count) * share);
  }
}

// Puts the two glints of a keen edge on the blade, which points up along its bone.
static void PlaceGlints(SceneObject& effect, const Skeleton& skeleton) {
  const auto weapon = skeleton.Attachment(kWeaponSlot);
  if (!weapon || weapon->vertices.empty()) return;
  // The box starts as a point at the first corner and grows over the others. Starting from an
  // empty box would wrongly take in the origin.
  Rect blade = Rect::Around(weapon->vertices.front().position, {});
  for (const Vertex& corner : weapon->vertices) blade = blade.With(Rect::Around(corner.position, {}));
  const float heights[] = {0.4f, 0.5f};
  // Only the size of the box counts, not where it lies: a blade of 50 by 200 gets its glints at
  // (10, 80) and (10, 100). An effect with fewer children gets fewer glints.
  for (size_t i = 0; i < std::min(effect.ChildCount(), std::size(heights)); ++i)
    effect.Child(i)->SetLocalPosition({blade.width * 0.2f, blade.height * heights[i]});
}

void HeroPartsChanger::SetWeaponEffect(SkeletonRenderer* anim, const Slot_Equip* weapon_slot,
                                       bool /*use_mesh_effect*/) {
  constexpr int32_t kKeenEdge = 1;
  constexpr float kSealedShare = 0.3f;
  const std::shared_ptr<EquipInfo> weapon = weapon_slot ? weapon_slot->Equip() : nullptr;
  // Returning here, or for an item that is no weapon, leaves a glow that is already there
  // untouched.
  if (!anim || !weapon || !weapon->_raw_options) return;
  if (weapon->Type() != EItemType::Weapon) return EditorDebug::Log("SetWeaponEffect is not weapon");

  const EEquipRarity rarity = weapon->_baseInfo->_rarity;
  const Glow glow{.reinforce = EffectOfReinforcement(weapon->_raw_options->reinforce_level),
                  .edge = weapon->_raw_options->status == kKeenEdge ? prefab::Weapon_Effect_FrontEdge : prefab{},
                  .rarity = EffectOfRarity(rarity),
                  .reinforce_share = rarity == EEquipRarity::Legend && weapon->_is_sealed ? kSealedShare : 1};
  _handle_weapon_effect_routine.Stop();
  _handle_weapon_effect_routine = Start(COSetWeaponEffect(anim, glow));
}

Task<> HeroPartsChanger::COSetWeaponEffect(Anim anim, Glow glow) {
  // Dressing may still be waiting for its images. The weapon's picture has to be in place first,
  // as the glints are measured by it.
  if (_handle_parts_routine.CurrentRoutine()) co_await _handle_parts_routine;
  ClearWeaponEffect(anim.get());
  // Becomes null if the skeleton was destroyed during the wait.
  const Object follower = anim ? WeaponFollowerOf(*anim) : nullptr;
  if (!follower) co_return EditorDebug::Log("cannot find hand_light");

  co_await SpawnWeaponEffectForReinforce(anim, follower, glow);
  if (const Object effect = co_await SpawnWeaponEffect(anim, follower, glow.edge))
    PlaceGlints(*effect, anim->skeleton());
  co_await SpawnWeaponEffect(anim, follower, glow.rarity);

  // Each spawn above may wait, and the follower may be gone by now.
  if (!follower) co_return;
  // The weapon is first seen in its full glow.
  for (ParticleSystem* particles : follower->GetComponentsInChildren<ParticleSystem>(true)) {
    // Pooled systems may have run before, so each starts afresh and is then moved on by 1, past
    // its empty beginning.
    particles->Rewind(false);
    particles->Play(false);
    particles->Advance(1, false);
  }
}

Task<> HeroPartsChanger::SpawnWeaponEffectForReinforce(Anim anim, Object parent, Glow glow) {
  const Object effect = co_await SpawnWeaponEffect(anim, parent, glow.reinforce);
  if (!effect) co_return;
  const SceneObject* source = co_await ResourceManager::Instance().LoadAddressable(glow.reinforce);
  // Checked again, since the effect may have been destroyed while the template was loading.
  if (effect && source) ShareParticles(*effect, *source, glow.reinforce_share);
}

Task<HeroPartsChanger::Object> HeroPartsChanger::SpawnWeaponEffect(Anim anim, Object parent, prefab effect_name) {
  constexpr int32_t kInFront = 100;
  if (effect_name == prefab{}) co_return nullptr;
  const Object effect = co_await ResourceManager::Instance().SpawnInGameEffect(effect_name, {}, parent, 1);
  // If the hero has gone while the effect was loading, nobody would own the effect, so it goes
  // back at once.
  if (!effect || !anim || !parent) {
    ResourceManager::Instance().DespawnGbj(effect);
    co_return nullptr;
  }
  effect->SetParent(parent.get(), Keep::Nothing);
  effect->SetLocalPosition({});
  effect->SetLocalAngles({});
  for (ParticleSystem* particles : effect->GetComponentsInChildren<ParticleSystem>(true)) {
    // The parent of the follower is the object that draws the weapon, and its part is the surface
    // from which the particles come.
    particles->surface = parent->Parent()->GetComponent<SkeletonPart>();
    particles->real_time = anim->real_time;
    particles->sorting_layer = anim->sorting_layer;
    // Far above the parts of the skeleton, which SplitOffWeaponArm sets only 5 apart. The map gets
    // the distance alone, without the skeleton's own order.
    particles->sorting_order = anim->sorting_order + kInFront;
    GlobalData::Instance()._components_sortingorder[particles->Id()] = kInFront;
  }
  co_return effect;
}

void HeroPartsChanger::ClearWeaponEffect(SkeletonRenderer* anim) {
  SceneObject* hand = anim ? anim->object().Find(kWeaponSlot) : nullptr;
  SceneObject* follower = hand ? hand->Find(kWeaponFollower) : nullptr;
  // Runs from the last child to the first, so that a child leaving the list does not shift those
  // still to come. Without a follower the count is 0 and nothing happens.
  for (size_t i = follower ? follower->ChildCount() : 0; i-- > 0;)
    ResourceManager::Instance().DespawnGbj(follower->Child(i));
}
