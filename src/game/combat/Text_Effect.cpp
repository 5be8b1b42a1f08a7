/*
 * Pins a number, word or picture to the HUD where its target is seen, lets it rise and fade, and
 * gives it back to the pool when its time is up. SetTarget leads to Place, which turns the world
 * position into HUD units, looks for free room and starts the rise; OnFrame then counts down and
 * has Show draw the current moment. The texts share one list, RisingTexts, which Find searches and
 * FindRoomNear keeps clear of. Text, offset and Pop must be set before SetTarget, because the room
 * is measured and chosen there.
 */
#include "game/combat/Text_Effect.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/CameraManager.h"
#include "engine/text/TextRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/value/Numbers.h"
#include "enums/Combat.h"
#include "game/combat/Character.h"
#include "ui/framework/UIManager.h"

using engine::Color;
using engine::Ease;
using engine::RectTransform;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kRise = 20;              // units of the HUD
constexpr float kAboveNameAndBars = 84;  // from the top of a hero's head
constexpr float kFadingPart = 0.3f;      // of its time, at the end
constexpr float kSpace = 20;             // between neighbours, so that two numbers never read as one
constexpr float kTopBars = 180;          // of the HUD, whose buttons would hide a number
// As a limit to either side it leaves the wanted x as it is, for a target beyond the edge of the
// screen.
constexpr float kAnywhere = std::numeric_limits<float>::max();

// Plain pointers, which keep nothing alive: OnDisabled must take a text out before its object goes
// back to the pool.
struct RisingTexts {
  std::vector<Text_Effect*> all;
};

}  // namespace

REGISTER_COMPONENT(Text_Effect);

Text_Effect* Text_Effect::Spawn(prefab id, float duration) {
  engine::SceneObject* root = UIManager::HUDRoot();
  engine::SceneObject* spawned = root ? ResourceManager::Instance().SpawnNow(id, root) : nullptr;
  if (!spawned) return nullptr;
  auto* effect = spawned->GetComponent<Text_Effect>();
  // An object without this component could not be ended from here, so it goes back at once.
  if (!effect) {
    ResourceManager::Instance().DespawnGbj(spawned);
    return nullptr;
  }
  effect->Reset(duration);
  effect->_id = id;
  return effect;
}

// Takes the one pinned first if several fit. `fits` must bear null: the fighter may be gone, and a
// text pinned over an Entity has no `_target`.
Text_Effect* Text_Effect::Find(prefab id, const std::function<bool(const Character*)>& fits) {
  const auto& all = engine::Engine::Current().Get<RisingTexts>().all;
  const auto found = std::ranges::find_if(
      all, [&](const Text_Effect* effect) { return effect->_id == id && fits(effect->_target.get()); });
  return found == all.end() ? nullptr : *found;
}

// Goes by `_age`, which Add does not set back, so a number that keeps growing still stops being
// fresh 0.6 seconds after its rise first began.
bool Text_Effect::IsFresh() const {
  constexpr float kFreshSeconds = 0.6f;
  return _age < kFreshSeconds;
}

void Text_Effect::Add(std::string_view number, float scale) {
  const auto value = [](std::string_view digits) { return engine::ParseInt64(digits).value_or(0); };
  // What does not parse as a number counts as 0, and a sum too large stays at the limit instead of
  // wrapping round.
  text(std::to_string(engine::SaturatingAdd(value(text()), value(number))));
  _pop.to = std::max(_pop.to, scale);
  // Starts a fifth larger than it settles: at scale 1.5 over a former 1 it shrinks from 1.8 to
  // 1.5. The seconds and the ease of the last Pop stay.
  _pop.from = _pop.to * 1.2f;
  _size = RoomNeeded();
  _remain = _duration;
}

void Text_Effect::OnCreated() {
  _text = object().GetComponentInChildren<engine::Text>(true);
  _textmesh = object().GetComponentInChildren<engine::TextRenderer>(true);
  _image = object().GetComponentInChildren<engine::Image>(true);
}

// Leaves the list first, so that a text in mid-rise can be set up anew. Words and colour are not
// touched here; the caller sets them.
void Text_Effect::Reset(float duration) {
  OnDisabled();
  _duration = _remain = duration < 0 ? DEFAULT_DURATION : duration;
  _offset = {};
  _direction_x = 0;
  _target = nullptr;
  _age = 0;
  _pop = {};
}

std::string Text_Effect::text() const { return _text ? _text->GetText() : _textmesh ? _textmesh->text : ""; }

void Text_Effect::text(std::string_view text) {
  if (_text) _text->SetText(std::string(text));
  if (_textmesh) _textmesh->text = text;
}

Color Text_Effect::color() const { return _text ? _text->color : Color(); }

void Text_Effect::color(Color color) {
  if (_text) _text->color = color;
}

void Text_Effect::Pop(float from, float to, float seconds, Ease ease) { _pop = {from, to, seconds, ease}; }

void Text_Effect::SetDirection(float direction_x) { _direction_x = direction_x > 0 ? -45 : direction_x < 0 ? 45 : 0; }

// ---- Pinning ----

void Text_Effect::SetTarget(Character* character) {
  if (!character || !character->pAnimator()) return Release();
  _target = character;
  // Raises a smaller offset and keeps a larger one: 30 becomes 84, 100 stays 100.
  if (character->IsHero()) _offset.y = std::max(_offset.y, kAboveNameAndBars);
  Place(character->GetBoneWorldPos(ECharBoneType::Head_Top));
}

void Text_Effect::SetTarget(Entity* entity, Vec3 addPos) {
  if (!entity) return Release();
  Place(entity->object().Position() + addPos);
}

void Text_Effect::Place(Vec3 position) {
  // With neither a HUD text nor an image it stands in the world itself. It joins no list, and
  // OnFrame leaves it alone.
  if (!_text && !_image) return object().SetPosition(position);
  const CameraManager* camera = CameraManager::Instance();
  const RectTransform* root = UIManager::HUDRootRectTransform();
  if (!camera || !root) return Release();

  object().SetLastSibling();
  // The viewport runs from 0 to 1, the HUD from its middle: on a root of 1920 by 1080, (0.75, 0.5)
  // becomes (480, 0).
  const Vec2 seen_at = (camera->pMainCamera().WorldToViewport(position.xy()) - Vec2{0.5f, 0.5f}) * root->Size();
  _size = RoomNeeded();
  const float edge = root->Width() / 2;
  const bool is_target_seen = std::abs(seen_at.x) < edge;
  // Keeps the whole text on the screen: with an edge at 960 and a width of 200 its middle may go
  // to 860. The 0 is for a text wider than the screen, since std::clamp needs its lower bound not
  // above its upper one.
  const float furthest = is_target_seen ? std::max(0.0f, edge - _size.x / 2) : kAnywhere;
  _start = FindRoomNear(seen_at + _offset, {furthest, root->Height() / 2 - kTopBars});
  _is_rising = true;
  // Joins after the search, or its own old place would count as taken. Show follows at once,
  // because RoomTaken reads the position that it sets, perhaps for another text in the same frame.
  engine().Get<RisingTexts>().all.push_back(this);
  Show();
}

// Looks upwards first, then in the columns beside. In a crowd that fills all of them it takes the place that it wanted.
Vec2 Text_Effect::FindRoomNear(Vec2 wanted, Vec2 furthest) const {
  constexpr int32_t kRows = 6;
  wanted = {std::clamp(wanted.x, -furthest.x, furthest.x), std::min(wanted.y, furthest.y)};
  const auto is_free = [&](Vec2 place) {
    const engine::Rect room = engine::Rect::Around(place, _size);
    return std::ranges::none_of(engine().Get<RisingTexts>().all,
                                [&](const Text_Effect* other) { return room.Overlaps(other->RoomTaken()); });
  };
  // Tries the wanted column, then one to the right, one to the left, then two. With a size of 100
  // by 30 the rows are 31 apart and the columns 101; the extra 1 keeps neighbours from touching.
  for (const float column : {0.0f, 1.0f, -1.0f, 2.0f, -2.0f}) {
    const float x = wanted.x + column * (_size.x + 1);
    if (std::abs(x) > furthest.x) continue;
    for (int32_t row = 0; row < kRows; ++row) {
      const Vec2 place{x, wanted.y + static_cast<float>(row) * (_size.y + 1)};
      if (place.y <= furthest.y && is_free(place)) return place;
    }
  }
  return wanted;
}

// Measures at the scale where it settles, not at the larger one of the start. A width of 80 and a
// size of 30 at scale 1.5 need 140 by 45, the space included. Needs a text or an image, which
// Place checks.
Vec2 Text_Effect::RoomNeeded() const {
  const Vec2 size = _text ? Vec2{_text->PreferredWidth(), _text->Style().size} : _image->rect().Size();
  return size * _pop.to + Vec2{kSpace, 0};
}

engine::Rect Text_Effect::RoomTaken() const {
  const Vec2 now = RectTransform::Need(object()).AnchoredPosition();
  return engine::Rect::Around(_start, _size).With(engine::Rect::Around(now, _size));
}

// ---- Rising ----

void Text_Effect::OnFrame() {
  if (!_is_rising) return;
  _remain -= engine().clock.frame_time;
  _age += engine().clock.frame_time;
  if (_remain > 0) return Show();
  Release();
}

void Text_Effect::Show() {
  const float passed = _duration - _remain;
  // A time of 0 counts as over, which avoids a division by zero: without a Pop the text stands at
  // its final scale from the start.
  const auto part_of = [passed](float seconds) { return passed < seconds ? passed / seconds : 1; };
  const float part = part_of(_duration);
  // Quick at first, then slower: after half of its time it has risen 15 of the 20 units.
  RectTransform::Need(object()).SetAnchoredPosition(_start + Vec2{0, kRise * EaseAt(Ease::OutQuad, part)});

  // InBack runs below 0 at first, so the scale swells a little beyond `from` before it shrinks to
  // `to`.
  const float scale = std::lerp(_pop.from, _pop.to, EaseAt(_pop.ease, part_of(_pop.seconds)));
  object().SetLocalScale({scale, scale, 1});

  // Full until 70% of its time has passed, then falling evenly: at 85% it is 0.5.
  const float alpha = std::min(1.0f, (1 - part) / kFadingPart);
  if (_text) _text->color.a = alpha;
  if (_image) _image->color.a = alpha;
}

void Text_Effect::Release() {
  Reset(0);
  ResourceManager::Instance().DespawnGbj(&object());
}

// Runs from Reset too. The exchange makes a second call do nothing, and the flag and the list stay
// in step.
void Text_Effect::OnDisabled() {
  if (std::exchange(_is_rising, false)) std::erase(engine().Get<RisingTexts>().all, this);
}
