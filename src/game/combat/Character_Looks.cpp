// A fighter's body, and the texts and effects that are shown at it.
#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Moves.h"
#include "enums/Combat.h"
#include "enums/Resource.h"
#include "game/combat/Character.h"
#include "game/combat/Effects.h"
#include "game/combat/Text_Effect.h"

using engine::SceneObject;
using engine::SkeletonRenderer;
using engine::Vec2;
using engine::Vec3;

namespace {

// ---- Movements ----

struct Movement {
  ECharacterAnimType type;
  // The animation's name in the skeleton. Several types share one, such as "skill31", so only the
  // type tells movements apart.
  std::string_view name;
  bool loops = false;
};
// Skill has no row, because PlayAnim gets its name from the caller. A type without a row plays
// nothing.
constexpr Movement kMovements[] = {
    {ECharacterAnimType::Freeze, "freeze"},
    {ECharacterAnimType::Idle, "idle", true},
    {ECharacterAnimType::Walk, "walk", true},
    {ECharacterAnimType::Run, "skill31", true},
    {ECharacterAnimType::Die, "down"},
    {ECharacterAnimType::JumpUp, "skill3"},
    {ECharacterAnimType::JumpDown, "skill30"},
    {ECharacterAnimType::Spider_Appear, "go_down"},
    {ECharacterAnimType::Spider_Disappear, "go_up"},
    {ECharacterAnimType::BigBat_Jump, "skill31"},
    {ECharacterAnimType::Fascinator_Blink_1, "skill31"},
    {ECharacterAnimType::Fascinator_Blink_2, "skill32"},
    {ECharacterAnimType::BigEye_Warp_1, "skill31"},
    {ECharacterAnimType::BigEye_Warp_2, "skill32"},
    {ECharacterAnimType::Observer_FallAtt_1, "skill11"},
    {ECharacterAnimType::Observer_FallAtt_2, "skill12"},
    {ECharacterAnimType::Assassin_FallAtt_1, "skill21"},
    {ECharacterAnimType::Assassin_FallAtt_2, "skill22"},
    {ECharacterAnimType::Nagaraja_Appear, "skill3"},
    {ECharacterAnimType::Nagaraja_Disappear, "skill2"},
    {ECharacterAnimType::Chimera_Jump_Begin, "skill42"},
    {ECharacterAnimType::Chimera_Jump_Ing, "skill43"},
    {ECharacterAnimType::Chimera_Jump_Landing, "skill44"},
    {ECharacterAnimType::DarkKnightKing_Enter_Run, "skill22", true},
};

// Looks the type up in kMovements and plays its animation; none when the type has no row.
Character::Track PlayMovement(SkeletonRenderer& animator, ECharacterAnimType type) {
  const auto movement = std::ranges::find(kMovements, type, &Movement::type);
  return movement == std::end(kMovements) ? nullptr : animator.skeleton().Play(movement->name, movement->loops);
}

// By ECharBoneType.
constexpr std::string_view kBoneNames[] = {"", "bottom", "shot", "hit", "forehead", "top", "body_center", "head_top"};

// ---- Texts ----

enum class TextKind { Number, Critical, Word, BigWord };
// How one type of text is shown: the object to spawn, and the kind by which Arrange picks its
// place and its entrance.
struct TextLook {
  ECharacTextType type;
  prefab object;
  TextKind kind;
};
// Plain and critical damage share one object, so IsToldAlready finds either of them and adds both
// to the same number.
constexpr TextLook kTextLooks[] = {
    {ECharacTextType::PlayerDamage, prefab::Effect_InGamePlayerDamage, TextKind::Number},
    {ECharacTextType::PlayerDamage_Cri, prefab::Effect_InGamePlayerDamage, TextKind::Critical},
    {ECharacTextType::MonsterDamage, prefab::Effect_InGameMonsterDamage, TextKind::Number},
    {ECharacTextType::MonsterDamage_Cri, prefab::Effect_InGameMonsterDamage, TextKind::Critical},
    {ECharacTextType::Cri, prefab::Effect_InGame_Cri, TextKind::Critical},
    {ECharacTextType::Hp, prefab::Effect_InGameHp, TextKind::Number},
    {ECharacTextType::Mp, prefab::Effect_InGameMp, TextKind::Number},
    {ECharacTextType::LukHit, prefab::Effect_InGame_LukHit, TextKind::Critical},
    {ECharacTextType::LukCri, prefab::Effect_InGame_LukCri, TextKind::Critical},
    {ECharacTextType::Dodge, prefab::Effect_InGame_Dodge, TextKind::Word},
    {ECharacTextType::Miss, prefab::Effect_InGame_Miss, TextKind::Word},
    {ECharacTextType::Block, prefab::Effect_InGame_Block, TextKind::Word},
    {ECharacTextType::Withstand, prefab::Effect_InGame_Withstand, TextKind::Word},
    {ECharacTextType::LukDodge, prefab::Effect_InGame_LukDodge, TextKind::Word},
    {ECharacTextType::InstanceKill, prefab::Effect_InGame_InstantKill, TextKind::BigWord},
    {ECharacTextType::Resist, prefab::Effect_InGame_Resist, TextKind::BigWord},
    {ECharacTextType::Immune, prefab::Effect_InGame_Immune, TextKind::Number},
    {ECharacTextType::Blood, prefab::Effect_InGame_Blood, TextKind::Number},
    {ECharacTextType::Burn, prefab::Effect_InGame_Burn, TextKind::Number},
    {ECharacTextType::Poison, prefab::Effect_InGame_Poison, TextKind::Number},
    {ECharacTextType::Stun, prefab::Effect_InGame_Stun, TextKind::Number},
    {ECharacTextType::Horror, prefab::Effect_InGame_Horror, TextKind::Number},
    {ECharacTextType::Freeze, prefab::Effect_InGame_Freeze, TextKind::Number},
    {ECharacTextType::Electric, prefab::Effect_InGame_Electric, TextKind::Number},
    {ECharacTextType::Slow, prefab::Effect_InGame_Slow, TextKind::Number},
    {ECharacTextType::Silence, prefab::Effect_InGame_Silence, TextKind::Number},
    {ECharacTextType::Blind, prefab::Effect_InGame_Blind, TextKind::Number},
    {ECharacTextType::Revive, prefab::Effect_InGame_Revive, TextKind::Critical},
    {ECharacTextType::SecondWind, prefab::Effect_InGame_SecondWind, TextKind::Critical},
    {ECharacTextType::Sapience, prefab::Effect_InGame_Sapience, TextKind::Word},
    {ECharacTextType::Recognize, prefab::Effect_InGame_Recognize, TextKind::Word},
    {ECharacTextType::Shatter, prefab::Effect_InGame_Shatter, TextKind::Word},
    {ECharacTextType::Already, prefab::Effect_InGame_Already, TextKind::Word},
    {ECharacTextType::Persist, prefab::Effect_InGame_Persist, TextKind::Word},
    {ECharacTextType::Vague, prefab::Effect_InGame_Vague, TextKind::Word},
    {ECharacTextType::Reflex, prefab::Effect_InGame_Reflex, TextKind::Word},
    {ECharacTextType::Repay, prefab::Effect_InGame_Repay, TextKind::Word},
    {ECharacTextType::Super, prefab::Effect_InGame_Super, TextKind::Word},
    {ECharacTextType::Perfect, prefab::Effect_InGame_Perfect, TextKind::Word},
};

// The size at which a critical text comes to rest, and also the one passed on when a critical blow
// is added to a standing number.
constexpr float kCriticalScale = 1.5f;

// In a crowd each fighter has one number for its wounds, which grows while blows follow fast. One word does for all
// monsters, who suffer the same at once.
bool IsToldAlready(const Character& fighter, const TextLook& look, std::string_view number) {
  // Over a monster every number counts as a wound; over others only player damage does. A hero's
  // healing, for instance, therefore gets a new text each time.
  const bool is_wound = fighter.IsMonster() || look.object == prefab::Effect_InGamePlayerDamage;
  if (!number.empty() && !is_wound) return false;
  // An empty number means a word. A monster's word is matched with that of any other monster, and
  // with a text that has no fighter any more.
  const bool is_shared = number.empty() && fighter.IsMonster();
  Text_Effect* told = Text_Effect::Find(look.object, [&](const Character* other) {
    return other == &fighter || (is_shared && (!other || other->IsMonster()));
  });
  if (!told) return false;
  // A text that is no longer fresh is taken away, and false lets ShowText spawn a new one in its
  // place.
  if (!told->IsFresh()) {
    told->Release();
    return false;
  }
  // The standing text takes the number in; a word needs nothing more, as it already says the same.
  if (!number.empty()) told->Add(number, look.kind == TextKind::Critical ? kCriticalScale : 1);
  return true;
}

// Gives a text its place, its words and its entrance.
void Arrange(Text_Effect& effect, TextKind kind, std::string_view text, float duration, float direction_x) {
  engine::Random& random = effect.engine().effect_random;
  const auto between = [&](int32_t low, int32_t high) { return static_cast<float>(random.Range(low, high)); };
  // The entrance takes about a third of the text's life: with 1.65 s, roughly 0.54 s.
  const auto pop = [&](float from, float to) { effect.Pop(from, to, duration * 0.33f, engine::Ease::OutBack); };
  switch (kind) {
    case TextKind::Number:
      // The sideways shift is opposite in sign to direction_x; zero counts as negative here and
      // shifts to the right.
      effect._offset = {direction_x > 0 ? between(-10, 0) : between(0, 10), between(30, 40)};
      effect.SetDirection(direction_x);
      pop(1.2f, 1);
      break;
    case TextKind::Critical:
      effect._offset = {0, between(70, 90)};
      pop(2, kCriticalScale);
      break;
    // Both kinds of word return at once, so a text handed in with them is not used.
    case TextKind::Word: effect._offset = {between(-30, 30), between(70, 90)}; return pop(1.5f, 1);
    case TextKind::BigWord: effect._offset = {between(-30, 30), between(70, 90)}; return pop(2, 1.5f);
  }
  if (!text.empty()) effect.text(text);  // the words among them come with their own
}

}  // namespace

// ---- The body ----

void Character::pAnimator(SkeletonRenderer* animator) {
  _animator = animator;
  // Forgets the cached bone, so that BottomHeight looks it up in the new skeleton.
  _bottom_of = nullptr;
}

Character::Track Character::PlayAnim(ECharacterAnimType animType, bool isForce, std::string_view animName) {
  // Asking for the current movement again does nothing. That holds for Skill too, whatever the
  // name, so a second skill straight after another has to be forced.
  if (!_animator || (!isForce && animType == _curAnimType)) return nullptr;
  _curAnimType = animType;
  // The name comes from the caller here; for the other types animName is ignored.
  if (animType == ECharacterAnimType::Skill) return _animator->skeleton().Play(animName, false);
  return PlayMovement(*_animator, animType);
}

// The horizontal scale of the body's skeleton is the direction itself: negative faces left, and 1
// stands in when there is no skeleton.
float Character::GetDirection() const { return _animator ? _animator->skeleton().scale.x : 1; }

// Turns the hidden body along with the chicken, since GetDirection and the boxes read the body,
// and it has to face the right way when it returns.
void Character::SetDirection(float dir) {
  if (_animator) _animator->skeleton().scale.x = dir;
  if (_animatorPolymorph) _animatorPolymorph->skeleton().scale.x = dir;
}

void Character::SetAlpha(float a) {
  if (_animator) _animator->skeleton().color.a = a;
}

void Character::ResetSetSortingLayerAndOrder() {
  if (_gbjResource) SortRenderers(*_gbjResource);
  if (_gbjPolymorph) SortRenderers(*_gbjPolymorph);
}

void Character::Shake() {
  if (!_gbjResource || IsDied_EnterPortal()) return;
  // Ends a shake that still runs before the next one starts, so that jolts do not pile up.
  _tween_shake.Complete();
  // While it is a chicken the body is transparent, so the chicken is jolted instead.
  SceneObject& shown = _gbjPolymorph ? *_gbjPolymorph : *_gbjResource;
  // The end puts the shaken object back on the fighter's own origin, so no remainder of the jolt
  // stays.
  _tween_shake =
      ShakePosition(shown, {0.05f, 0, 0}, 0.1f, 30, 90, false).OnEnd([&shown] { shown.SetLocalPosition({}); });
}

// ---- As a chicken ----

void Character::ChangePolymorph(bool isPolymorph, bool /*isDieCheck*/) {
  if (!isPolymorph) {
    ReleasePolymorph();
    // Forced, because Idle may still be noted as the current movement from before the change.
    PlayAnim(ECharacterAnimType::Idle, true);
    return;
  }
  // A second call while it is a chicken keeps the one it has.
  if (!_gbjPolymorph) _gbjPolymorph = ResourceManager::Instance().SpawnNow(prefab::Chicken, &object(), 1);
  // Without a chicken the body must stay visible, so this comes before it is hidden.
  if (!_gbjPolymorph) return;
  _animatorPolymorph = _gbjPolymorph->GetComponentInChildren<SkeletonRenderer>(true);
  if (_animatorPolymorph) _animatorPolymorph->skeleton().color.a = 1;
  // Not idle: it copies the body's direction to the chicken that has just been attached.
  SetDirection(GetDirection());
  SortRenderers(*_gbjPolymorph);
  if (_animator) _animator->skeleton().color.a = 0;
  PlayAnimPolymorph(ECharacterAnimType::Idle, true);
}

// Also runs on every despawn, chicken or not, so the body is never handed back transparent by a
// polymorph.
void Character::ReleasePolymorph() {
  if (_animator) _animator->skeleton().color.a = 1;
  // The member is emptied before the call, so nothing that runs during it finds the old chicken
  // here.
  ResourceManager::Instance().DespawnGbj(std::exchange(_gbjPolymorph, nullptr));
  _animatorPolymorph = nullptr;
  _curPolymorphAnimType = ECharacterAnimType::None;
}

Character::Track Character::PlayAnimPolymorph(ECharacterAnimType animType, bool isForce) {
  using enum ECharacterAnimType;
  if (!_animatorPolymorph || (!isForce && animType == _curPolymorphAnimType)) return nullptr;
  _curPolymorphAnimType = animType;
  // The chicken has only these four movements. Another one is still noted as current but starts
  // nothing, so after a Skill the next Walk begins anew even if the chicken walked before.
  const bool can = animType == Freeze || animType == Idle || animType == Walk || animType == Die;
  return can ? PlayMovement(*_animatorPolymorph, animType) : nullptr;
}

// ---- Boxes and bones ----

Box Character::GetBox(BoxName key) const {
  const Box box = Entity::GetBox(key);
  if (!_animator) return box;
  return (GetDirection() < 0 ? box.Mirrored() : box).Shifted({0, BottomHeight()});
}

Box Character::GetBoxWorld(BoxName key) const { return GetBox(key).Shifted(GetPosV2()); }

// Needs _animator, which GetBox checks first. The bone's index is looked up once for each
// skeleton, but its height is read on every call, because the movement being played can change it.
float Character::BottomHeight() const {
  const engine::Skeleton& skeleton = _animator->skeleton();
  if (_bottom_of != &skeleton.Data()) {
    _bottom_of = &skeleton.Data();
    _bottom_bone = _bottom_of->FindBone("bottom");
  }
  // A skeleton without such a bone lifts nothing.
  return _bottom_bone < 0 ? 0 : skeleton.BoneTransform(_bottom_bone).ty;
}

Vec3 Character::GetBonePos(const SkeletonRenderer* animator, ECharBoneType boneType) {
  const auto bone = static_cast<size_t>(boneType);
  // The type indexes kBoneNames, so a number beyond the table must be caught before it is used.
  if (!animator || boneType == ECharBoneType::None || bone >= std::size(kBoneNames)) return {};
  return animator->skeleton().BonePosition(kBoneNames[bone]);
}

// With a skeleton but no such bone, the result is the place of the skeleton's origin; with no
// skeleton, that of the fighter.
Vec2 Character::GetBoneWorldPos(ECharBoneType boneType) const {
  return _animator ? _animator->object().ToWorld(GetBonePos(boneType).xy()) : GetPosV2();
}

// ---- Texts ----

void Character::ShowText(ECharacTextType type, std::string_view str, float duration, float direction_x) {
  const auto look = std::ranges::find(kTextLooks, type, &TextLook::type);
  if (look == std::end(kTextLooks)) return;
  if (IsToldAlready(*this, *look, str)) return;
  Text_Effect* effect = Text_Effect::Spawn(look->object, duration);
  if (!effect) return;
  Arrange(*effect, look->kind, str, duration, direction_x);
  // The text gets its fighter last, when its offset, entrance and words are set.
  effect->SetTarget(this);
}

// ---- Effects ----

engine::Job<engine::Ref<SceneObject>> Character::ShowEffect(prefab effect, ECharBoneType boneType, bool isFollow) {
  engine::Job<engine::Ref<SceneObject>> shown;
  shown.Finish(ShowEffectNow(effect, boneType, isFollow));
  return shown;
}

SceneObject* Character::ShowEffectNow(prefab effect, ECharBoneType boneType, bool isFollow) {
  if (effect == prefab::None || !_animator) return nullptr;
  SceneObject* spawned = ResourceManager::Instance().SpawnNow(effect);
  // The warning does not end the call: ShowEffect below accepts none and returns none.
  if (!spawned) EditorDebug::LogWarning("There is no effect " + std::to_string(static_cast<int32_t>(effect)));
  return ShowEffect(spawned, boneType, isFollow);
}

SceneObject* Character::ShowEffect(SceneObject* effect, ECharBoneType boneType, bool isFollow) {
  if (!_animator || !effect) return nullptr;
  // Bones give x and y only; the depth is taken from the fighter's object.
  effect->SetPosition({GetBoneWorldPos(boneType), object().Position().z});
  if (isFollow) {
    effect->SetParent(&object());
    // Listed effects are despawned with the fighter, and Tick drops them once they are inactive.
    // One that does not follow is not listed and plays on after the fighter has gone.
    _listParticles.push_back(effect);
  }
  PlayEffect(*effect);
  return effect;
}

// Stops the effects without despawning them or emptying the list; Tick drops each once it is
// inactive.
void Character::StopChildParticles() {
  for (const auto& effect : _listParticles)
    if (effect) StopEffect(*effect);
}
