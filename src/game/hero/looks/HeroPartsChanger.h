#pragma once
#include "engine/core/SceneObject.h"
#include "tables/Character.h"

class Slot_Equip;
namespace engine {
class Skeleton;
class SkeletonRenderer;
}  // namespace engine

// Dresses a hero's skeleton: face and hair, then what it wears, then its skin; and lets the weapon glow. Heroes,
// portraits and doubles each have one beside them, for one skeleton at a time.
class HeroPartsChanger final : public engine::Component {
 public:
  using Skin = Table_Character_Skin::Values;

  // Loads the skeletons that hold the images of all equipment, once. Dressing waits for them.
  static engine::Job<bool> Init();

  // Dresses it anew, without the weapon's effects; the last call wins. An item skin of `skinKeys` takes the place of the
  // item of its kind, also in `equipKeys`. Done when the call returns, unless something has to be loaded.
  engine::Job<> ChangeParts(engine::SkeletonRenderer* anim, const Skin* skinInfo, std::vector<int32_t> customizingKeys,
                            std::vector<int32_t>& equipKeys, bool hideHelmet,
                            const std::vector<int32_t>& skinKeys = {});
  // The same for one who has no list of equipment at all: only the body of a skin gets face and hair.
  engine::Job<> ChangeParts(engine::SkeletonRenderer* anim, const Skin* skinInfo, std::vector<int32_t> customizingKeys);

  // Puts on face, hair and underwear, and takes off all equipment.
  static void ChangeCustom(engine::SkeletonRenderer& anim, const std::vector<int32_t>& tableKeys);
  static void ChangeWithItem(engine::SkeletonRenderer& anim, int32_t itemKey, bool hideHelmet);
  static void EmptyWeapon(engine::SkeletonRenderer& anim);
  // Hangs an image of one skeleton into a slot of another. False, and nothing changes, if either is missing.
  static bool ChangeSlotImg(const engine::Skeleton& skelFrom, engine::Skeleton& skelTo, ECharSlotType slotType,
                            std::string_view imgName);
  static bool ChangeSlotImg(const engine::Skeleton& skelFrom, engine::Skeleton& skelTo, ECharSlotType slotType_get,
                            ECharSlotType slotType_put, std::string_view imgName);
  // Empty for what is no slot.
  static std::string_view GetSlotName(ECharSlotType slotType);

  // ---- The weapon's glow, by its reinforcement, edge and rarity. Call it after ChangeParts. ----

  void SetWeaponEffect(engine::SkeletonRenderer* anim, const Slot_Equip* weapon_slot, bool use_mesh_effect = true);
  static void ClearWeaponEffect(engine::SkeletonRenderer* anim);

 private:
  struct Outfit;
  struct Glow;
  using Anim = engine::Ref<engine::SkeletonRenderer>;
  using Object = engine::Ref<engine::SceneObject>;

  engine::Job<> Dress(engine::SkeletonRenderer* anim, Outfit outfit);
  engine::Task<> CoChangeParts(Anim anim, Outfit outfit);
  engine::Task<> ChangeSkin(Anim anim, Outfit outfit);
  engine::Task<> COSetWeaponEffect(Anim anim, Glow glow);
  engine::Task<> SpawnWeaponEffectForReinforce(Anim anim, Object parent, Glow glow);
  engine::Task<Object> SpawnWeaponEffect(Anim anim, Object parent, prefab effect_name);

  engine::Job<> _handle_parts_routine, _handle_weapon_effect_routine;
};
