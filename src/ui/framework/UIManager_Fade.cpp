// Curtains over the whole screen: fades, the letter box, and how far a download is.
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/panels/UIPanel_LoadAsset.h"

// Darkens and clears the screen with two curtain images, one under the manager's own object and
// one under the HUD root, made at first use and then switched on and off. Each fade stops the
// tweens of its image first, so the latest call wins; one over the whole screen also drives the
// opacity of the HUD's canvas group. The letter box and the download window likewise come on
// demand and are held in members for later calls.
static constexpr Color kBlack{0, 0, 0, 1}, kClear{0, 0, 0, 0};
static constexpr float kHudDelay = 1.5f;  // the HUD comes back after the world

// ---- Fades ----

// Gives the screen that a fade blackens, and makes it if it is missing. None between scenes.
Image* UIManager::CreateFadePanel(bool inGame) {
  Ref<Image>& screen = inGame ? _fadePanel_2 : _fadePanel;
  SceneObject* parent = inGame ? HUDRoot() : &object();
  if (!screen && parent) {
    screen = &parent->AddChild("FadePanel").AddComponent<Image>();
    screen->rect().Stretch();
    screen->object().SetActive(false);
  }
  return screen.get();
}

// A fade still waiting out its delay is stopped as well, or it would bring the HUD back after a
// later fade to black.
static void FadeHud(float alpha, float duration, float delay) {
  SceneObject* root = UIManager::HUDRoot();
  auto* hud = root ? root->GetComponent<CanvasGroup>() : nullptr;
  if (!hud) return;
  KillTweens(*hud);
  FadeTo(*hud, alpha, duration).Delay(delay).RealTime();
}

void UIManager::FadeOut(float duration, bool inGame) {
  Image* screen = CreateFadePanel(inGame);
  if (!screen) return;
  KillTweens(*screen);
  screen->object().SetActive(true);
  // The curtain goes over all its siblings first, then an open question goes over the curtain; the
  // other way round the question would be covered.
  SetAsLastSibling(screen->object());
  // What goes on behind the curtain may be waiting for an answer.
  const UIPanel_Base* question = inGame ? nullptr : Registered(EUIPanelType::Panel_MessageBox);
  if (question && question->IsOpen()) SetAsLastSibling(question->object());
  ColorTo(*screen, kBlack, duration).From(kClear).RealTime(inGame);
  if (!inGame) FadeHud(0, duration, 0);
}

// The image must be active before the last call, as FadeIn_2 does nothing with an inactive one.
void UIManager::FadeIn(float duration, bool inGame) {
  Image* screen = CreateFadePanel(inGame);
  if (!screen) return;
  screen->object().SetActive(true);
  screen->color = kBlack;
  FadeIn_2(duration, inGame);
}

void UIManager::FadeIn_2(float duration, bool inGame) {
  Image* screen = CreateFadePanel(inGame);
  if (!screen || !screen->object().IsActive()) return;
  KillTweens(*screen);
  SetAsLastSibling(screen->object());
  ColorTo(*screen, kClear, duration).RealTime().OnEnd([screen] { screen->object().SetActive(false); });
  if (inGame) return;
  // With a duration of 1 the world is clear after 1 s, while the HUD stays invisible until 1.5 s
  // and is back in full at 2.5 s.
  if (HUDRoot()) HUDRoot()->GetComponent<CanvasGroup>()->alpha = 0;
  FadeHud(1, duration, kHudDelay);
}

// ---- Letter box ----

Job<> UIManager::ShowLetterBox() { return Start(CoShowLetterBox()); }

Task<> UIManager::CoShowLetterBox() {
  const PanelRef panel = co_await GetPanel(EUIPanelType::Panel_LetterBox);
  if (!panel) co_return;
  panel->Show();
  // From here on SetAsLastSibling and SetAsFirstSibling keep it in front.
  _panelLetterBox = &panel->object();
}

// ---- Downloads ----

void UIManager::ShowLoadAssetProgress(float ratio, int64_t downloadedbytes, int64_t totalbytes,
                                      const std::string& text_title) {
  if (!_load_asset_window) {
    SceneObject* made = engine().Get<engine::LayoutFiles>().Make("LoadAssetWindow", &object());
    _load_asset_window = made ? made->GetComponent<UIPanel_LoadAsset>() : nullptr;
    if (!_load_asset_window) return;
  }
  _load_asset_window->object().SetActive(true);
  // Set directly and not through SetAsLastSibling, so the window lies over the letter box too.
  _load_asset_window->object().SetLastSibling();
  // An empty title leaves the text of an earlier call in place.
  if (!text_title.empty()) _load_asset_window->SetLoadingInfoText(text_title);
  _load_asset_window->UpdateProgress(ratio, downloadedbytes, totalbytes);
}

void UIManager::HideLoadAssetProgress() {
  if (_load_asset_window) _load_asset_window->object().SetActive(false);
}
