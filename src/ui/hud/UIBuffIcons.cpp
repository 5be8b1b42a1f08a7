/*
 * Keeps a row of icons in step with the buffs of one character. At each fixed step the row walks
 * through the buffs, gives each visible one the next icon from the left and hides the icons left
 * over. Icons are copied from a source object when first needed and then reused. Each icon
 * remembers the type of its buff, so an unchanged one costs no new sprite.
 */
#include "ui/hud/UIBuffIcons.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "engine/graphics/SpriteRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Character.h"
#include "tables/Buff.h"

REGISTER_COMPONENT(UIBuffIcon);
REGISTER_COMPONENT(UIBuffIcons);

// ---- UIBuffIcon ----

void UIBuffIcon::Show(const Buff& buff, int32_t sortingLayer, int32_t sortingOrder) {
  const Table_Buff::Values& row = *buff.pTableInfo();
  // This is called at every fixed step, so an icon that already shows this type leaves early.
  if (row._type == _buffType) return;
  const engine::SpritePointer sprite = ResourceManager::Instance().LoadSprite(row._icon);
  // Without a sprite the icon hides and forgets its type, so the next step tries to load it again.
  if (!sprite) return Hide();
  _buffType = row._type;
  object().SetActive(true);
  // The same icon serves the screen and the world. Only the renderer in the world takes the
  // sorting values.
  if (auto* image = GetComponent<Image>()) image->SetSprite(sprite);
  if (auto* in_world = GetComponent<engine::SpriteRenderer>()) {
    in_world->sprite = sprite;
    in_world->sorting_layer = sortingLayer;
    in_world->sorting_order = sortingOrder;
  }
}

void UIBuffIcon::Hide() {
  // The type must be forgotten here. Otherwise Show would leave early when the same buff came
  // back, and the icon would stay hidden.
  _buffType = EBufType::None;
  object().SetActive(false);
}

// ---- UIBuffIcons ----

void UIBuffIcons::OnCreated() { _buffIconSource->SetActive(false); }

void UIBuffIcons::Show(Character* owner) {
  _owner = owner;
  // Icons of the former owner go at once. With a null owner the row stays empty, since OnFixedStep
  // then does nothing.
  for (const Ref<UIBuffIcon>& icon : _buffIcons) icon->Hide();
}

UIBuffIcon& UIBuffIcons::GetBuffIcon(size_t index) {
  while (_buffIcons.size() <= index) {
    SceneObject& icon = Instantiate(*_buffIconSource, &object());
    // The shift counts the icons made so far. With a gap of 36 the fourth, at index 3, stands 108
    // to the right of the source.
    const Vec2 shift{_gap * static_cast<float>(_buffIcons.size()), 0};
    if (RectTransform* rect = RectTransform::Of(icon)) {
      rect->SetAnchoredPosition(RectTransform::Need(*_buffIconSource).AnchoredPosition() + shift);
    } else {
      icon.SetLocalPosition(_buffIconSource->LocalPosition() + shift);
    }
    UIBuffIcon* own = icon.GetComponent<UIBuffIcon>();
    _buffIcons.push_back(own ? own : &icon.AddComponent<UIBuffIcon>());
  }
  return *_buffIcons[index];
}

void UIBuffIcons::OnFixedStep() {
  if (!_owner) return;
  size_t shown = 0;
  for (const auto& buff : _owner->pBuffs().pBuffs()) {
    // The limit counts the icons shown, not the buffs. At 0 none is shown, and a negative limit is
    // never equal to the count, so it sets no bound.
    if (std::cmp_equal(shown, _buffIconMax)) break;
    // A buff that is passed over uses up no place, so the row has no hole for it.
    if (!buff->pIsShowBuffIcon() || buff->pTableInfo()->_icon == texture::None) continue;
    GetBuffIcon(shown++).Show(*buff, SpriteOrderLayer::Monster, _owner->pUniqueKey());
  }
  // With five icons made and three in use, those at 3 and 4 are hidden.
  for (; shown < _buffIcons.size(); ++shown) _buffIcons[shown]->Hide();
}
