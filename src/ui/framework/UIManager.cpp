/*
 * Owns the main canvas and two HUD canvases, keeps them fitted to the screen, and turns game
 * events into what the player sees. OnCreated makes the canvases, OnStarted subscribes to events,
 * and OnDestroyed removes the HUD and the subscription. OnEvent sorts what arrives: notices and
 * clicks on monsters start detached coroutines that wait for their panel, megaphone calls go to
 * the log, and boasts are queued in GlobalData.
 */
#include "ui/framework/UIManager.h"

#include "core/Messages.h"
#include "data/GlobalData.h"
#include "engine/ui/Ui.h"
#include "game/hero/Hero.h"
#include "game/monsters/Monster.h"
#include "ui/framework/UISound.h"
#include "ui/framework/UITextSupporter.h"
#include "ui/framework/panels/UIPanel_GMNotice.h"
#include "ui/framework/panels/UIPanel_MonsterInformation.h"
#include "ui/hero/sheet/UIPanel_NetPlayerInformation.h"
#include "ui/hud/UIPanel_Log.h"

REGISTER_COMPONENT(UIManager);

static constexpr Vec2 kReference{720, 1280};

// ---- Canvases ----

SceneObject* UIManager::GO() { return Instance() ? &Instance()->object() : nullptr; }
// Null without a manager and also after DestroyHud, so callers have to test it.
SceneObject* UIManager::HUDRoot() { return Instance() ? Instance()->_hudRoot.get() : nullptr; }
SceneObject* UIManager::HUD() { return Instance() ? Instance()->_hud.get() : nullptr; }
RectTransform* UIManager::HUDRootRectTransform() { return HUDRoot() ? RectTransform::Of(*HUDRoot()) : nullptr; }
RectTransform* UIManager::HUDRectTransform() { return HUD() ? RectTransform::Of(*HUD()) : nullptr; }

SceneObject& UIManager::MakeCanvas(const std::string& name, int32_t order) {
  SceneObject& made = engine().Create(name);
  made.AddComponent<CanvasGroup>();
  made.AddComponent<Canvas>().SetOrder(order);
  return made;
}

void UIManager::OnCreated() {
  Singleton::OnCreated();
  engine().Get<engine::LayoutFiles>().finish = UITextSupporter::AddBelow;
  _canvas = GetComponent<Canvas>();
  if (!_canvas) _canvas = &object().AddComponent<Canvas>();
  _hudRoot = &MakeCanvas("HUDRoot", -2);
  _hud = &MakeCanvas("UIHUD", -1);
  FitScreen();
}

void UIManager::OnStarted() {
  using enum EType;
  // Each type here has its case in OnEvent; a new event needs both.
  for (const EType type :
       {OnClickEntity, OnNetwork_GMNotce, OnNetwork_MegaPhone, OnNetwork_BoastItem, OnNetwork_BoastItemReinforce})
    ObserverSystem::Handler::RegListner(this, type);
}

void UIManager::OnFrame() { FitScreen(); }

// The whole reference stays in view, whatever the screen's shape.
void UIManager::FitScreen() {
  const Vec2 screen = engine().Get<engine::Ui>().ScreenSize();
  // The reference has a ratio of 0.5625. A 1080x2400 screen, at 0.45, is narrower and gets 0,
  // fitting the width; 1536x2048, at 0.75, gets 1, fitting the height.
  const float match = kReference.x / kReference.y > screen.x / screen.y ? 0 : 1;
  // This runs every frame, so it stops here unless something changed. Only the main canvas is
  // compared, on behalf of the HUD's two.
  if (_canvas->Match() == match && _canvas->Reference() == kReference) return;
  _canvas->SetReference(kReference);
  for (SceneObject* canvas : {&object(), _hudRoot.get(), _hud.get()})
    if (canvas) canvas->GetComponent<Canvas>()->SetMatch(match);
}

void UIManager::DestroyHud() {
  // The member is emptied before its canvas is destroyed: HUD() then gives null, and a second
  // call, as from OnDestroyed, finds nothing to do.
  for (auto* canvas : {&_hudRoot, &_hud})
    if (const auto gone = std::exchange(*canvas, nullptr)) gone->Destroy();
}

void UIManager::OnDestroyed() {
  DestroyHud();
  ObserverSystem::Handler::RemoveListner(this);
  Singleton::OnDestroyed();
}

// ---- Events ----

Task<> UIManager::CoShowNotice(std::string message, int32_t seconds) {
  // An empty message takes the notice down instead of showing one.
  if (message.empty()) co_return co_await CoHidePanel(EUIPanelType::Panel_GMNotice, true, false);
  const auto panel = co_await GetPanel<UIPanel_GMNotice>(EUIPanelType::Panel_GMNotice);
  if (!panel) co_return;
  panel->SetNotice(std::move(message));
  panel->Show();
  panel->HideAfter(seconds);
}

Task<> UIManager::CoShowMonster(engine::Spawned<Monster> monster) {
  const auto panel = co_await GetPanel<UIPanel_MonsterInformation>(EUIPanelType::Panel_MonsterInformation);
  if (!panel) co_return;
  panel->pMonster(monster.get());
  panel->Show();
}

// Gives the entity as another player's hero; none if it is something else.
static Hero* AsAvatar(Entity* entity) {
  // A missing entity counts as None and so fails the test below. The type decides before the cast,
  // so a Hero of another type is not an avatar.
  const EEntityType type = entity ? entity->pEntityType() : EEntityType::None;
  return type == EEntityType::VillagePlayer || type == EEntityType::NetPlayer ? dynamic_cast<Hero*>(entity) : nullptr;
}

// Boasts are shown far more slowly than a world can send them: the oldest give way.
template <class Boast>
static void QueueBoast(std::queue<Boast>& boasts, const ObserverSystem::Msg::Base& msg) {
  constexpr size_t kMostBoasts = 32;
  // With 32 waiting, the 33rd pushes out the first, and the queue stays at 32.
  if (boasts.size() >= kMostBoasts) boasts.pop();
  boasts.push(msg.As<Boast>());
}

void UIManager::OnEvent(const ObserverSystem::Msg::Base& msg) {
  using namespace ObserverSystem::Msg;
  switch (msg._type) {
    case EType::OnClickEntity:
      PlayButtonSound();
      // A click on what is neither monster nor avatar only makes the sound.
      if (auto* monster = dynamic_cast<Monster*>(msg.As<OnClickEntity>()._entity))
        Detach(CoShowMonster(monster));
      else if (Hero* avatar = AsAvatar(msg.As<OnClickEntity>()._entity))
        UIPanel_NetPlayerInformation::Open(*avatar);
      break;
    case EType::OnNetwork_MegaPhone: {
      const auto& call = msg.As<OnNetwork_MegaPhone>();
      // A call that lacks any of its three parts is dropped.
      if (call.name.empty() || call.level.empty() || call.message.empty()) break;
      UIPanel_Log::MegaPhone("[Lv.{0}] {1} : {2}", call.level, call.name, call.message);
      break;
    }
    case EType::OnNetwork_GMNotce: {
      const auto& notice = msg.As<OnNetwork_GMNotce>();
      // The text is copied into the coroutine, which may still be waiting for its panel when this
      // method has returned.
      Detach(CoShowNotice(notice.message, notice.alive));
      break;
    }
    case EType::OnNetwork_BoastItem: QueueBoast(GlobalData::Instance()._boast_data, msg); break;
    case EType::OnNetwork_BoastItemReinforce: QueueBoast(GlobalData::Instance()._boast_reinforce_data, msg); break;
    default: break;
  }
}
