/*
 * Spawns a pooled bubble under the HUD, fits it to its text and ties it to a speaker. SetText
 * starts the whole life of the bubble: it fades in, waits for the reading time, fades out and
 * gives itself back to the pool. Fading uses the alpha of the root and concealing that of the
 * wrapper, so neither disturbs the other.
 */
#include "game/hero/overhead/UIChatMessage.h"

#include "app/assets/ResourceManager.h"
#include "app/sound/GameSoundManager.h"
#include "engine/value/Unicode.h"
#include "enums/Resource.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/parts/UIFollowTarget.h"

using namespace engine;

REGISTER_COMPONENT(UIChatMessage);

Task<Ref<UIChatMessage>> UIChatMessage::Say(Ref<SceneObject> speaker, prefab bubble, std::string text, float height) {
  if (!speaker || !UIManager::HUDRoot()) co_return nullptr;
  const Ref<SceneObject> made = co_await ResourceManager::Instance().SpawnAddressable(bubble, UIManager::HUDRoot());
  UIChatMessage* message = made ? made->GetComponent<UIChatMessage>() : nullptr;
  if (!message) co_return nullptr;
  made->SetLastSibling();
  message->SetText(text);
  UIFollowTarget& follow = *made->GetComponent<UIFollowTarget>();
  follow.target = speaker;
  // The offset is for the centre: a template 60 high with a height of 120 sits 150 above the
  // speaker.
  follow.offset = {0, RectTransform::Need(*made).Height() * 0.5f + height};
  // Placed at once, so that it does not wait for a later update at its old position.
  follow.UpdatePosition();
  co_return message;
}

void UIChatMessage::OnEnabled() {
  // A bubble from the pool may still carry the state of its last use.
  GetComponent<CanvasGroup>()->alpha = 0;
  Conceal(false);
}

void UIChatMessage::SetText(const std::string& text) {
  constexpr float kFadeSeconds = 0.25f, kLeastSeconds = 3, kSecondsALetter = 0.1f, kBounce = 30;
  _text_comment->SetText(text);
  FitBackground();
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Chat, {.multi_volume_ratio = 0.25f});

  CanvasGroup& group = *GetComponent<CanvasGroup>();
  FadeTo(group, 1, kFadeSeconds).From(0);
  LocalMoveYTo(_wrapper->object(), kBounce, 0.2f).From(0).With(Ease::OutBounce);
  // 20 letters would give 2 seconds and are raised to 3; 50 letters give 5.
  const float reading = std::max(kLeastSeconds, kSecondsALetter * static_cast<float>(TextLength(text)));
  FadeTo(group, 0, kFadeSeconds).Delay(reading).OnEnd([this] { ResourceManager::Instance().DespawnGbj(&object()); });
}

// A long text breaks at the width that the template has.
void UIChatMessage::FitBackground() {
  // Padding is measured before the background is resized. With a template 300 wide and a padding
  // of 40, text breaks at 260. std::clamp needs ordered bounds, so the template must be at least
  // twice as wide as the padding.
  const Vec2 padding = _bgWrapper->Size() - _text_comment->rect().Size();
  const float widest = RectTransform::Need(object()).Width() - padding.x;
  const float width = std::clamp(std::ceil(_text_comment->PreferredWidth()), padding.x, widest);
  _bgWrapper->SetSize(Vec2{width, _text_comment->PreferredHeight(width)} + padding);
}

Vec2 UIChatMessage::RectSize() const { return _bgWrapper->Size(); }

void UIChatMessage::Conceal(bool concealed) { _wrapper->alpha = concealed ? 0 : 1; }
