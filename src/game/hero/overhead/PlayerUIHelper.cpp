/*
 * Runs the speech of one hero as routines that wait for spawned objects and for the player.
 * Thoughts pass a cooldown, then stack up in _monologs, where each new bubble pushes the older
 * ones higher. Chat bubbles and emoticons go their own ways, and a new emoticon replaces the one
 * before. Typing opens a single line whose text goes to a sink, either region or party chat; the
 * sink's answer decides whether the line closes.
 */
#include "game/hero/overhead/PlayerUIHelper.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "data/lookups/Rows.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/window/Input.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/UIChatMessage.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "tables/Tutorial.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/parts/UIFollowTarget.h"

using namespace engine;

REGISTER_COMPONENT(PlayerUIHelper);

PlayerUIHelper& PlayerUIHelper::Of(SceneObject& hero) {
  PlayerUIHelper* helper = hero.GetComponent<PlayerUIHelper>();
  return helper ? *helper : hero.AddComponent<PlayerUIHelper>();
}

void PlayerUIHelper::OnFixedStep() { _monolog_delay -= engine().clock.fixed_step; }

// ---- Bubbles ----

void PlayerUIHelper::ShowMonolog(std::string text) {
  // The delay starts at -1 and is set to 1 by a thought, so the next passes only once the fixed
  // steps have brought it below 0. A thought that automatic battle then suppresses has used up the
  // delay as well.
  if (_monolog_delay >= 0) return;
  _monolog_delay = 1;
  if (!GameOption::Instance()._isAutoBattle || IsInVillage()) Detach(CoShowMonolog(std::move(text)));
}

Task<> PlayerUIHelper::CoShowMonolog(std::string text) {
  constexpr float kHeight = 100, kGap = 6;
  const Ref<UIChatMessage> bubble = co_await UIChatMessage::Say(&object(), prefab::UIMonologMessage, text, kHeight);
  if (!bubble) co_return;
  // Bubbles that have run out leave the list first, so that only visible ones are moved.
  std::erase_if(_monologs, [](const auto& older) { return !older || !older->object().IsActive(); });
  for (const Spawned<UIChatMessage>& older : _monologs) {
    UIFollowTarget& follow = *older->GetComponent<UIFollowTarget>();
    // A new bubble 40 high lifts each older one by 46. Its height can be read here because Say has
    // already set the text.
    TweenTo(follow, &UIFollowTarget::offset, follow.offset + Vec2{0, bubble->RectSize().y + kGap}, 0.25f);
  }
  // Added after the loop, or the new bubble would push itself up too.
  _monologs.emplace_back(bubble);
}

void PlayerUIHelper::ShowChat(std::string text) {
  constexpr float kHeight = 120;
  Detach(UIChatMessage::Say(&object(), prefab::UIChatMessage, ShownText(text), kHeight));
}

void PlayerUIHelper::InstantHideAllDialogs(float seconds) {
  // The lambda holds its own copy of the list, so exactly the bubbles hidden now are shown again
  // later, and thoughts that arrive in between stay visible.
  const auto conceal = [bubbles = _monologs](bool concealed) {
    for (const Spawned<UIChatMessage>& bubble : bubbles)
      if (bubble) bubble->Conceal(concealed);
  };
  conceal(true);
  engine().scheduler.CallLater(
      this, seconds, [conceal] { conceal(false); }, 0, true);
}

// ---- Emoticons ----

void PlayerUIHelper::SendEmoticon(int32_t emoticon_id) {
  if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_Emoji(emoticon_id);
}

void PlayerUIHelper::ShowEmoticon(int32_t emoticon_id) {
  // The earlier routine must stop first; its pending CloseEmoticon would otherwise remove the new
  // emoticon before its three seconds are over.
  StopRoutine("emoticon");
  StartRoutine(CoShowEmoticon(emoticon_id), "emoticon");
}

void PlayerUIHelper::CloseEmoticon() {
  if (_popupEmoji) ResourceManager::Instance().DespawnGbj(_popupEmoji.get());
}

Task<> PlayerUIHelper::CoShowEmoticon(int32_t emoticon_id) {
  constexpr float kScale = 0.05f, kHeight = 0.48f, kSeconds = 3;
  // A stopped routine never reaches its own close, so the emoticon it left is removed here, even
  // when the new id has no row.
  CloseEmoticon();
  const auto* emoji = RowOf<Table_Emoji>(static_cast<EEmoji>(emoticon_id));
  if (!emoji || !Player::Instance()) co_return;
  const float side = Player::Instance()->GetDirection() < 0 ? -1 : 1;
  _popupEmoji = co_await ResourceManager::Instance().SpawnAddressable(prefab::UIEmoji, &object());
  if (!_popupEmoji) co_return;
  _popupEmoji->FindDeep("Face")->GetComponent<SpriteRenderer>()->sprite =
      engine().Get<Drawings>().Find("emote-" + emoji->_name);
  _popupEmoji->SetLocalPosition({0, kHeight});
  ScaleTo(*_popupEmoji, Vec3(side * kScale, kScale, 1), 0.25f).From({}).With(Ease::OutBack);
  co_await Seconds(kSeconds);
  CloseEmoticon();
}

// ---- Chat ----

bool PlayerUIHelper::SendRegionChat(const std::string& text) {
  QvClient* realtime = QvClient::Instance();
  // True means that the line may close. Empty text counts as done, while a missing client or a
  // refused send falls through to the notice.
  if (text.empty() || (realtime && realtime->PlayerEvent_Chat_ForRegion(Utils::CleanWords(text)))) return true;
  Tell(335 /* The line to the village was cut. */);
  return false;
}

bool PlayerUIHelper::SendPartyChat(const std::string& text) {
  if (!text.empty()) NetPlayerClient::Instance().PlayerEvent_Party_Chat(Utils::CleanWords(text));
  return true;
}

void PlayerUIHelper::ShowChatKeyboard() { OpenKeyboard(&PlayerUIHelper::SendRegionChat); }
void PlayerUIHelper::ShowPartyChatKeyboard() { OpenKeyboard(&PlayerUIHelper::SendPartyChat); }

void PlayerUIHelper::OpenKeyboard(Sink sink) {
  // While one line is open, a request for either kind of chat does nothing.
  if (!_chat_line) Detach(CoKeyboard(sink));
}

Task<> PlayerUIHelper::CoKeyboard(Sink sink) {
  using ObserverSystem::Msg::OnShowKeyboard;
  ObserverSystem::Handler::Broadcast(OnShowKeyboard(true));
  if (UIManager::GO()) _chat_line = engine().Get<LayoutFiles>().Make("UIChatLine", UIManager::GO());
  if (const Ref<TextInput> field = _chat_line ? _chat_line->GetComponentInChildren<TextInput>() : nullptr) {
    co_await NextFrame();  // the tap that asked for it would count as one beside it

    // What nobody would hear stays in the field.
    for (bool is_unsaid = true; field && is_unsaid;) {
      field->Focus();
      while (field && field->IsFocused()) co_await NextFrame();
      const bool is_entered = engine().Get<Input>().text_line.GetState() == TextLine::State::Submitted;
      is_unsaid = field && is_entered && !(this->*sink)(field->GetText());
    }
  }
  if (_chat_line) _chat_line->Destroy();
  // Sent even if no line could be made, so that listeners get an end for each beginning.
  ObserverSystem::Handler::Broadcast(OnShowKeyboard(false));
}

void PlayerUIHelper::OnDisabled() {
  CloseEmoticon();
  if (_chat_line) _chat_line->Destroy();
}
