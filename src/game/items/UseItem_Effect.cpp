/*
 * Shows the drop model of a used item as a short pop-up and then switches its own object off. Init
 * starts the coroutine CoPlay, which spawns the model, sets its layer and outline, and starts the
 * scaling and the rise without waiting for them. It waits for the fade alone, which lasts at least
 * as long as the others.
 */
#include "game/items/UseItem_Effect.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "data/GlobalColors.h"
#include "data/lookups/Rows.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/tween/Moves.h"
#include "tables/Item.h"

using namespace engine;

REGISTER_COMPONENT(UseItem_Effect);

void UseItem_Effect::Init(int32_t itemKey, Vec3 position, bool unscaledTime) {
  StartRoutine(CoPlay(itemKey, position, unscaledTime));
}

Task<> UseItem_Effect::CoPlay(int32_t itemKey, Vec3 position, bool unscaledTime) {
  constexpr float kSeconds = 1.5f, kRise = 0.25f;
  const Table_Item_Base::Values* item = RowOf<Table_Item_Base>(itemKey);
  Ref<SceneObject> look;
  if (item) look = co_await ResourceManager::Instance().SpawnAddressable(item->_res_drop, &object());
  // An unknown key and a failed spawn both end here, so `item` is not null further down.
  if (!look) co_return object().SetActive(false);

  for (const auto& part : object().Children()) part->SetActive(true);
  for (Renderer* renderer : object().GetComponentsInChildren<Renderer>())
    renderer->sorting_layer = SpriteOrderLayer::UseItemEffect;
  UpdateIconOutlineColor(item->_rarity, GlobalColors::Black);

  // Has to come before the rise is set up, which takes the current local height as its base.
  object().SetPosition(position);
  ScaleTo(object(), 1, 0.5f).From(0).With(Ease::OutBounce).RealTime(unscaledTime);
  LocalMoveYTo(object(), object().LocalPosition().y + kRise, kSeconds).RealTime(unscaledTime);
  const Tween fade = TweenValue<float>(look.get(), 1, 0, kSeconds, [look](float alpha) {
    for (SpriteRenderer* sprite : look->GetComponentsInChildren<SpriteRenderer>()) sprite->color = {1, 1, 1, alpha};
  });
  co_await fade.With(Ease::InCubic).RealTime(unscaledTime);

  // Faded and on another layer, it is of no more use to the drops with which it shares its pool.
  if (look) look->Destroy();
  object().SetActive(false);
}

void UseItem_Effect::UpdateIconOutlineColor(EEquipRarity rarity, Color fixedColor) {
  // Only the first sprite found gets the outline.
  auto* icon = object().GetComponentInChildren<SpriteRenderer>();
  if (!icon) return EditorDebug::LogWarning("NO _rendererIconOutLine");
  const bool is_fixed = fixedColor != Color{0, 0, 0, 0};
  icon->material.outline_color =
      is_fixed ? fixedColor : GlobalColors::OfRarity(rarity).value_or(GlobalColors::Rarity_None);
}
