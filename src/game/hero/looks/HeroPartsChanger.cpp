/*
 * Dresses a skeleton by hanging images from other skeletons into its slots. Both forms of
 * ChangeParts pack their arguments into an Outfit and pass it to Dress, which stops the dressing
 * under way and starts CoChangeParts. That one waits for the wardrobe, which all heroes share and
 * which is loaded once, then lays on face and hair, equipment and costume in this order, so that
 * later layers replace earlier ones. The skeleton may vanish during a wait, so it is checked again
 * after each.
 */
#include "game/hero/looks/HeroPartsChanger.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "data/GlobalData.h"
#include "data/lookups/Looks.h"
#include "data/lookups/Rows.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Unicode.h"
#include "tables/Equipment.h"

using namespace engine;

REGISTER_COMPONENT(HeroPartsChanger);

// All that one dressing puts on.
struct HeroPartsChanger::Outfit {
  const Skin* skin;
  std::vector<int32_t> customizingKeys;
  // No list differs from an empty one: an empty list takes all equipment off, while no list leaves
  // a hero without a whole-body skin as it is.
  std::optional<std::vector<int32_t>> equipKeys;
  bool hideHelmet = false;
};

namespace {

// A skeleton for each kind of equipment, which holds all its images. Heroes wear those very images.
struct Wardrobe {
  // Unset until the first Init; from then on every caller gets this same job.
  std::optional<Job<bool>> loading;
  // Holds null for a kind whose template has no skeleton. ChangeWithItem then skips items of that
  // kind.
  std::map<EItemType, const Skeleton*> shelves;
};

}  // namespace

static Wardrobe& TheWardrobe() { return Engine::Current().Get<Wardrobe>(); }

// Gives the skeleton in a template, which lasts as long as the game; none if there is none.
static Task<const Skeleton*> LoadDefaultAnim(Unowned, prefab id) {
  const SceneObject* source = co_await ResourceManager::Instance().LoadAddressable(id);
  const auto* figure = source ? source->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
  if (!figure) LogError("looks", "there is no skeleton in " + EnumName(id));
  co_return figure ? &figure->skeleton() : nullptr;
}

static Task<bool> LoadWardrobe(Unowned) {
  static constexpr std::pair<EItemType, prefab> kShelves[] = {{EItemType::Weapon, prefab::Hero_Weapon},
                                                              {EItemType::Helm, prefab::Hero_Helm},
                                                              {EItemType::Armor, prefab::Hero_Armor},
                                                              {EItemType::Gloves, prefab::Hero_Gloves},
                                                              {EItemType::Shoes, prefab::Hero_Shoes}};
  for (const auto& shelf : kShelves) {
    const Skeleton* images = co_await LoadDefaultAnim({}, shelf.second);
    TheWardrobe().shelves[shelf.first] = images;
  }
  // True means that the loading is over, not that each shelf was found.
  co_return true;
}

Job<bool> HeroPartsChanger::Init() {
  Wardrobe& wardrobe = TheWardrobe();
  // The job is kept even when it is done, so the templates are neither loaded twice nor tried
  // again.
  if (!wardrobe.loading) wardrobe.loading = Start(LoadWardrobe({}));
  return *wardrobe.loading;
}

// ---- Dressing ----

static EItemType KindOfItem(int32_t key) {
  const auto* item = Table_Item_Base::GetItem(key);
  return item ? item->_item_type : EItemType::None;
}

// Draws the weapon and the front arm last, each by a renderer of its own: the weapon's glow comes out of its picture.
static void SplitOffWeaponArm(SkeletonRenderer& anim) {
  constexpr int32_t kOrderStep = 5;
  // Separators show that this skeleton has been split before; a body that is dressed again must
  // not be split anew.
  if (!anim.skeleton().Separators().empty()) return;
  // Each slot goes to the end in turn, so the list runs from back to front, with the glove over
  // the weapon.
  for (const char* slot : {"hand_light", "hand_front", "arm_front", "shoulder_front", "glove_front"})
    anim.skeleton().MoveInDrawOrder(slot, 999);
  anim.SplitAt({"arm_front", "hand_front", "hand_light"}, kOrderStep);
  // Records how far each part lies above the skeleton's own order: part 0 gets 0, part 1 gets 5,
  // part 2 gets 10.
  for (const SkeletonPart* part : anim.object().GetComponentsInChildren<SkeletonPart>(true))
    GlobalData::Instance()._components_sortingorder[part->Id()] = part->part * kOrderStep;
}

// Takes off what an earlier outfit, or an earlier owner of the body, has left in any slot.
static void Undress(Skeleton& skeleton) {
  // Each slot goes back to the attachment that the skeleton's data names for it.
  for (const SkeletonSlot& slot : skeleton.Data().slots) skeleton.SetAttachment(slot.name, slot.attachment);
}

Job<> HeroPartsChanger::ChangeParts(SkeletonRenderer* anim, const Skin* skinInfo, std::vector<int32_t> customizingKeys,
                                    std::vector<int32_t>& equipKeys, bool hideHelmet,
                                    const std::vector<int32_t>& skinKeys) {
  for (int32_t& key : equipKeys) {
    const EItemType kind = KindOfItem(key);
    // Looks for the first skin whose item kind equals that of the worn item. A skin for a kind
    // that is not worn adds nothing.
    const auto item_skin = std::ranges::find(skinKeys, kind, KindOfItem);
    // Without the test for None, two unknown keys would count as the same kind. The key is written
    // into the caller's list, which therefore shows the skins afterwards.
    if (kind != EItemType::None && item_skin != skinKeys.end()) key = *item_skin;
  }
  return Dress(anim, {skinInfo, std::move(customizingKeys), equipKeys, hideHelmet});
}

Job<> HeroPartsChanger::ChangeParts(SkeletonRenderer* anim, const Skin* skinInfo,
                                    std::vector<int32_t> customizingKeys) {
  return Dress(anim, {skinInfo, std::move(customizingKeys)});
}

Job<> HeroPartsChanger::Dress(SkeletonRenderer* anim, Outfit outfit) {
  // The glow is stopped before it is cleared, or its routine could go on to hang new effects on
  // the weapon.
  _handle_weapon_effect_routine.Stop();
  ClearWeaponEffect(anim);
  _handle_parts_routine.Stop();
  return _handle_parts_routine = Start(CoChangeParts(anim, std::move(outfit)));
}

Task<> HeroPartsChanger::CoChangeParts(Anim anim, Outfit outfit) {
  if (!anim || !outfit.skin)
    co_return EditorDebug::Log(Format("anim == null || skinInfo == null {0} , {1}", !anim, !outfit.skin));
  SplitOffWeaponArm(*anim);
  co_await Init();
  // The skeleton may have been destroyed while the wardrobe was loading.
  if (!anim) co_return;

  const bool is_whole_body = outfit.skin->_base != prefab{};
  // Three cases. A whole-body skin with a list of equipment brings its own looks, so only the hand
  // is emptied and the weapon put in. A list without such a skin, or such a skin without a list,
  // gets the full dressing below. With neither, the images stay as they are.
  if (outfit.equipKeys && is_whole_body) {
    EmptyWeapon(*anim);
    for (const int32_t key : *outfit.equipKeys)
      if (KindOfItem(key) == EItemType::Weapon) ChangeWithItem(*anim, key, outfit.hideHelmet);
  } else if (outfit.equipKeys || is_whole_body) {
    ChangeCustom(*anim, outfit.customizingKeys);
    for (const int32_t key : outfit.equipKeys.value_or(std::vector<int32_t>()))
      ChangeWithItem(*anim, key, outfit.hideHelmet);
    // The costume comes last, since it has to cover the equipment.
    if (outfit.skin->_skin != prefab{}) co_await ChangeSkin(anim, outfit);
  }
  if (!anim) co_return;
  anim->skeleton().Advance(0);
  ResourceManager::ModifyQuality(anim->object());
}

// What closes over the hair brings no image for it, but names the cut that fits below, in whatever colour the hero has.
static bool CutHair(Skeleton& skeleton, std::string_view slot, std::string_view cut) {
  const auto hair = skeleton.Attachment(slot);
  // The colour is what follows the last underscore, and the underscore is kept with it: hair named
  // "long_02_red" and the cut "short_01" give "short_01_red". An empty slot, or a name without an
  // underscore, gives false and changes nothing.
  const size_t colour = hair ? hair->name.rfind('_') : std::string::npos;
  return colour != std::string::npos && skeleton.SetAttachment(slot, std::string(cut) + hair->name.substr(colour));
}

// Lays a costume over it; an image that the costume lacks leaves its slot empty.
Task<> HeroPartsChanger::ChangeSkin(Anim anim, Outfit outfit) {
  const Skeleton* costume = co_await LoadDefaultAnim({}, outfit.skin->_skin);
  if (!anim || !costume) co_return;
  for (const SlotImage& part : SkinImages(*outfit.skin)) {
    const std::string_view slot = GetSlotName(part.slot);
    const auto image = costume->FindAttachment(slot, part.image);
    // If the costume has no such image, the name is tried as a haircut. If that fails too, the
    // null image empties the slot, so no equipment shows through.
    if (image || !CutHair(anim->skeleton(), slot, part.image)) anim->skeleton().PutAttachment(slot, image);
  }
}

void HeroPartsChanger::ChangeCustom(SkeletonRenderer& anim, const std::vector<int32_t>& tableKeys) {
  Skeleton& skeleton = anim.skeleton();
  // Has to come first: a slot that the new keys do not mention would otherwise keep the image of
  // an earlier outfit.
  Undress(skeleton);
  for (const int32_t key : tableKeys) {
    const HeroPart* part = Table_Character_Customizing::GetItem(key);
    // A key without a row is passed over by the test in the loop. `_img_names` is read by the same
    // index, so it must be at least as long as `_slots`.
    for (size_t i = 0; part && i < part->_slots.size(); ++i) {
      if (part->_slots[i] == ECharSlotType::None) continue;
      const std::string_view slot = GetSlotName(part->_slots[i]);
      if (!skeleton.SetAttachment(slot, part->_img_names[i]))
        LogWarning("looks",
                   Format("{0} has no image '{1}' for '{2}'", skeleton.Data().name, part->_img_names[i], slot));
    }
  }
  // These slots belong to equipment. They are emptied after the reset, which may have filled them,
  // and ChangeWithItem fills those that are needed.
  for (const char* slot :
       {"headdress", "shoulder_front", "shoulder_back", "shoes_front", "shoes_back", "glove_front", "glove_back"})
    skeleton.PutAttachment(slot, nullptr);
  EmptyWeapon(anim);
}

void HeroPartsChanger::EmptyWeapon(SkeletonRenderer& anim) {
  for (const char* slot : {"hand_front", "hand_back", "hand_light"}) anim.skeleton().PutAttachment(slot, nullptr);
}

void HeroPartsChanger::ChangeWithItem(SkeletonRenderer& anim, int32_t itemKey, bool hideHelmet) {
  const auto* item = itemKey != 0 ? RowOf<Table_Item_Base>(itemKey) : nullptr;
  // Needs the wardrobe to be loaded; before that every shelf is null and the call changes nothing.
  const Skeleton* shelf = item ? TheWardrobe().shelves[item->_item_type] : nullptr;
  if (!shelf) return;
  Skeleton& skeleton = anim.skeleton();

  if (item->_item_type == EItemType::Weapon) {
    const auto* weapon = RowOf<Table_Item_Weapon>(itemKey);
    // A weapon without an image of its own for hand_light uses its front-hand image, which is hung
    // into hand_light all the same. So the weapon is always in the slot where the glow looks for
    // it.
    if (weapon && !ChangeSlotImg(*shelf, skeleton, ECharSlotType::hand_Light, weapon->_parts_hand_light))
      ChangeSlotImg(*shelf, skeleton, ECharSlotType::Hand_Front, ECharSlotType::hand_Light, weapon->_parts_hand_front);
    return;
  }
  const auto* helm = item->_item_type == EItemType::Helm ? Table_Item_Helm::GetItem(itemKey) : nullptr;
  // Only helmets whose row has `_option_check` set can be hidden; others are shown in spite of
  // `hideHelmet`.
  if (hideHelmet && helm && helm->_option_check) return;
  // An image that the shelf lacks may be the name of a haircut. Unlike in ChangeSkin, the slot
  // keeps what it has if that fails as well.
  for (const SlotImage& part : EquipmentImages(itemKey))
    if (!ChangeSlotImg(*shelf, skeleton, part.slot, part.image)) CutHair(skeleton, GetSlotName(part.slot), part.image);
}

bool HeroPartsChanger::ChangeSlotImg(const Skeleton& skelFrom, Skeleton& skelTo, ECharSlotType slotType,
                                     std::string_view imgName) {
  return ChangeSlotImg(skelFrom, skelTo, slotType, slotType, imgName);
}

bool HeroPartsChanger::ChangeSlotImg(const Skeleton& skelFrom, Skeleton& skelTo, ECharSlotType slotType_get,
                                     ECharSlotType slotType_put, std::string_view imgName) {
  // A name that is blank or only spaces counts as no image and is not looked up.
  const auto image = Trim(imgName).empty() ? nullptr : skelFrom.FindAttachment(GetSlotName(slotType_get), imgName);
  return image && skelTo.PutAttachment(GetSlotName(slotType_put), image);
}

std::string_view HeroPartsChanger::GetSlotName(ECharSlotType slotType) {
  // Indexed by the value of ECharSlotType, so the order must match it: 1 is "hair_front", 24 is
  // "hand_light". The empty names at 0 and 11 hold the place of values without a slot.
  static constexpr std::string_view kNames[] = {"",
                                                "hair_front",
                                                "hair_mid",
                                                "hair_back",
                                                "hair_tail",
                                                "face",
                                                "eye_opened",
                                                "eye_closed",
                                                "mouth",
                                                "headdress",
                                                "body",
                                                "",
                                                "shoulder_front",
                                                "shoulder_back",
                                                "arm_front",
                                                "arm_back",
                                                "hip",
                                                "hip_back",
                                                "leg_front",
                                                "leg_back",
                                                "shoes_front",
                                                "shoes_back",
                                                "hand_front",
                                                "hand_back",
                                                "hand_light",
                                                "glove_front",
                                                "glove_back"};
  // A negative value turns into a huge index here, so the one comparison below catches both ends.
  const auto index = static_cast<size_t>(slotType);
  return index < std::size(kNames) ? kNames[index] : "";
}
