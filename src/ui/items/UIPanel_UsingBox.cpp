/*
 * Plays the opening of a box: it shakes until its gifts are there, opens, and lets them pop out
 * one after another. Show resets the flags and starts CoEffect, which lays out _items and starts
 * one CoPopOut for each gift. Until CoEffect sets _finish_effect, Hide does nothing, while
 * HideForce ends everything at once. All waits run in real time.
 */
#include "ui/items/UIPanel_UsingBox.h"

#include <numbers>

#include "game/items/ItemTool.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"

REGISTER_COMPONENT(UIPanel_UsingBox);
OPERATIONS(UIPanel_UsingBox, OnClick_Screen);

static constexpr sound kBoxBeats{293}, kBoxOpens{243000};
static constexpr float kBetweenGifts = 0.5f;  // seconds

void UIPanel_UsingBox::Show() {
  UIPanel_Base::Show();
  UIManager::Instance()->SetAsLastSibling(object());
  _finish_effect = _continue = _auto_hide = false;
  // Ends routines left from an earlier showing, which would otherwise go on working with the same
  // box and gifts.
  StopRoutines();
  StartRoutine(CoEffect());
}

void UIPanel_UsingBox::Hide() {
  if (_finish_effect) HideForce();
}

void UIPanel_UsingBox::HideForce() {
  StopRoutines();
  // Emptied so that the next box waits for its own gifts: CoEffect takes a filled list as the sign
  // that they have come.
  _items.clear();
  UIPanel_Base::Hide();
}

Task<bool> UIPanel_UsingBox::HideByBackButton() {
  if (!_finish_effect) Tell(667 /* Patience! It's opening. */);
  // While the box is still opening the Hide below has no effect; the flag makes CoEffect hide the
  // panel once it is through.
  _auto_hide = true;
  Hide();
  co_return true;
}

Task<> UIPanel_UsingBox::CoEffect() {
  constexpr int32_t kLeastBeats = 3;
  constexpr double kBeat = 0.949;
  DestroyChildren(*_gifts);
  ItemTool::SetItemIcon(nullptr, _box_texture.get(), _box_item_key);
  _wait_particle->SetActive(false);
  _hint->SetActive(false);
  // Shakes at least three times, about 2.8 seconds, and then goes on until _continue is set and
  // there are gifts, however long that takes.
  for (int32_t beats = 0; beats < kLeastBeats || !_continue || _items.empty(); ++beats) {
    PlayUISound(kBoxBeats);
    engine::PunchScale(_box_texture->object(), {0.2f, 0.2f}, 0.5f, 6).RealTime();
    engine::PunchRotation(_box_texture->object(), {0, 0, 10}, 0.5f).RealTime();
    co_await engine::RealSeconds(kBeat);
  }
  PlayUISound(kBoxOpens);
  ShowOpenBox();
  // An opened chest stays in sight for this moment before the picture of the box is hidden.
  co_await engine::RealSeconds(0.1);
  _wait_particle->SetActive(true);
  ItemScreens::ShowPart(_box_texture, false);
  LayOutGifts();
  // The last gift pops out after half a second for each gift, and 2 seconds more are left to see
  // it: three gifts take 3.5 seconds.
  co_await engine::RealSeconds(static_cast<double>(_items.size()) * kBetweenGifts + 2);
  _finish_effect = true;
  _hint->SetActive(true);
  if (_auto_hide) Hide();
}

// The chests of the mine have a lid to open; any other box is just gone.
void UIPanel_UsingBox::ShowOpenBox() {
  constexpr int32_t kFirstChest = 120;
  // Taken in 64 bits so that no key can overflow. Key 122 gives the third picture; a key below the
  // first chest turns negative and is ruled out next.
  const int64_t chest = int64_t{_box_item_key} - kFirstChest;
  if (chest < 0 || chest >= std::ssize(_opened_chests)) return ItemScreens::ShowPart(_box_texture, false);
  _box_texture->SetSprite(_opened_chests[chest]->GetSprite());
}

// Lets a gift sway along a curve of its own around its place.
static void LetDrift(SceneObject& gift) {
  engine::Random& random = gift.engine().effect_random;
  std::array<engine::Vec3, 4> points;
  for (engine::Vec3& point : points)
    point = gift.LocalPosition() +
            engine::Vec3(static_cast<float>(random.Range(-10, 10)), static_cast<float>(random.Range(-10, 10)));
  // A cubic Bezier curve: the weights of the four points add up to 1 at every t, so the gift stays
  // within the 10 units around its place from which they were drawn.
  const auto follow = [&gift, points](float t) {
    const float s = 1 - t;
    gift.SetLocalPosition(points[0] * (s * s * s) + points[1] * (3 * s * s * t) + points[2] * (3 * s * t * t) +
                          points[3] * (t * t * t));
  };
  engine::TweenValue<float>(&gift, 0, 1, 4, follow).With(Ease::InOutSine).Delay(1).Loops(5, true).RealTime();
}

// One lies in the middle, two side by side, more in a circle from the top.
static Vec2 PlaceOfGift(size_t index, size_t count) {
  if (count == 1) return {};
  if (count == 2) return {index == 0 ? -100.0f : 100.0f, 0};
  // Sine for x and cosine for y put index 0 at the top and go on clockwise: of four gifts, the
  // second lies at (200, 0).
  const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(index) / static_cast<float>(count);
  return Vec2{std::sin(angle), std::cos(angle)} * 200;
}

void UIPanel_UsingBox::LayOutGifts() {
  for (size_t i = 0; i < _items.size(); ++i) {
    SceneObject& gift = AddCopy(*_gift, *_gifts);
    gift.GetComponentInChildren<UIBaseItemSlot>()->SetItem(_items[i]->Key(), _items[i]->_item_count);
    RectTransform::Need(gift).SetAnchoredPosition(PlaceOfGift(i, _items.size()));
    // Starts at no size, so the gift stays unseen until CoPopOut scales it up. The first waits 0.5
    // seconds, the third 1.5.
    gift.SetLocalScale({0, 0, 1});
    StartRoutine(CoPopOut(&gift, static_cast<float>(i + 1) * kBetweenGifts));
  }
}

Task<> UIPanel_UsingBox::CoPopOut(Ref<SceneObject> gift, float delay) {
  co_await engine::RealSeconds(delay);
  PlayUISound(sound::UI_Inventory_Icon_DragNDrop);
  co_await engine::ScaleTo(*gift, 1, 0.3f).With(Ease::OutBounce).RealTime();
  // The gift may have been destroyed while the tween ran, so the reference is tested again before
  // it is used.
  if (!gift) co_return;
  gift->Find("Glow")->SetActive(true);
  // Starts after the gift has its place, because the drift takes its points from the position it
  // finds.
  LetDrift(*gift);
}
