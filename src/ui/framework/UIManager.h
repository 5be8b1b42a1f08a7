#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"
#include "engine/text/TextLayout.h"
#include "ui/framework/EUIPanelType.h"

class Entity;
class Monster;
class UIMessageBox;
class UIPanel_Base;
class UIPanel_LoadAsset;
namespace engine {
class Canvas;
class Image;
class RectTransform;
}  // namespace engine

enum class EMessageBoxType : int32_t { OK, ConfirmCancel };

// The panels of a scene: it loads each on first use, keeps them in the order of their types, shows and hides
// them, and knows which are on screen. A scene makes it with
//   engine.Create("UI").AddComponent<UIManager>();
//
// What returns a Job runs by itself; only who needs its end awaits it. With a panel that was loaded before, the
// work is done when the call returns.
class UIManager final : public Singleton<UIManager>, public ObserverSystem::Listener {
 public:
  // None in a scene without panels.
  using Singleton<UIManager>::Instance;
  static engine::SceneObject* GO();
  // The canvases behind that of the panels: first what is pinned to the world (damage numbers, speech bubbles),
  // then the HUD over it. None between scenes.
  static engine::SceneObject* HUDRoot();
  static engine::SceneObject* HUD();
  static engine::RectTransform* HUDRootRectTransform();
  static engine::RectTransform* HUDRectTransform();
  engine::Canvas& pCanvas() const { return *_canvas; }

  // ---- Panels ----

  // Loads it if needed; it arrives hidden. None, and a log line, if there is no such panel.
  engine::Job<engine::Ref<UIPanel_Base>> GetPanel(EUIPanelType panelType, bool sort = false);
  // Loads the panel and gives it as a T; none if it is of another class.
  template <class T>
  engine::Task<engine::Ref<T>> GetPanel(EUIPanelType panelType) {
    const engine::Ref<UIPanel_Base> panel = co_await GetPanel(panelType);
    co_return dynamic_cast<T*>(panel.get());
  }
  // Without the show process its object is only activated, as transparent as it was.
  engine::Job<> ShowPanel(EUIPanelType panelType, bool use_show_process = true, bool resort = false);
  engine::Job<> HidePanel(EUIPanelType panelType, bool use_hide_process = true, bool resort = false);
  engine::Job<> DestroyPanel(EUIPanelType panelType);
  // All but the loading screen and the letter box, which the next scene takes away.
  void DestroyAll();
  void HideAllPanel(bool include_hud, bool use_hide_process);
  // Puts it behind the first of its siblings that has a higher type.
  void PanelSort(UIPanel_Base& panel);
  // Does so, but in front of all screens that are open.
  void BringToFront(UIPanel_Base& panel);

  // ---- What is on screen. None of these load anything. ----

  // The loaded panel, shown or not.
  UIPanel_Base* GetShowingPanel(EUIPanelType panelType) const;
  template <class T>
  std::vector<T*> GetShowingPanels() const;
  bool IsShowingPanel(EUIPanelType type) const;
  static bool IsShowParent(const engine::SceneObject* child);
  bool IsShowNpcMenu() const;
  bool IsShowingTutorialPanel() const;
  // The hindmost open one that is no backdrop.
  UIPanel_Base* GetShowingTopPanel() const;

  // What the pointer is over, from the front: panels, then the world's canvas, then the HUD.
  std::vector<engine::SceneObject*> RayCast() const;
  bool IsOverUI() const;

  // ---- Order and places. The letter box stays in front of everything. ----

  void SetAsLastSibling(engine::SceneObject& object);
  void SetAsFirstSibling(engine::SceneObject& object);
  // Onto an object of the HUD, by its name in any letter case.
  engine::Job<> SetPositionToHudObject(engine::Ref<engine::SceneObject> object, std::string obj_name);
  void HideAllMonolog();  // the speech bubbles
  void ClearHUDROOT();
  void OnChangedLanguage();

  // ---- Questions. Time stands still until all are answered; the newest is on top. ----

  // Empty labels read "OK" and "Cancel" in the player's language.
  engine::Job<> ShowMessageBox(std::string msg, EMessageBoxType type = EMessageBoxType::OK,
                               std::function<void(bool confirmed)> resultAction = {}, std::string ok_message = {},
                               std::string cancel_message = {},
                               engine::TextAnchor textAnchor = engine::TextAnchor::MiddleCenter);
  engine::Job<> ShowMessageBoxWithCheckbox(std::string msg, std::string msgCheck,
                                           EMessageBoxType type = EMessageBoxType::OK,
                                           std::function<void(bool confirmed, bool checked)> resultAction = {},
                                           std::string ok_message = {}, std::string cancel_message = {},
                                           engine::TextAnchor textAnchor = engine::TextAnchor::MiddleCenter);
  // Brings a box to the front, for whoever pushes a question into it next. None if there is no such box.
  engine::Task<engine::Ref<UIMessageBox>> OpenMessageBox(EUIPanelType panelType = EUIPanelType::Panel_MessageBox);
  // In the scene's manager, if it has one.
  static void PopupMessageBox(std::string msg, EMessageBoxType type = EMessageBoxType::OK,
                              std::function<void(bool confirmed)> resultAction = {});
  void RemoveMessageBox(int32_t uid);
  // One line that rises and fades.
  static void ShowSimpleErrorMsg(const std::string& msg);

  // ---- Waiting. Calls are not counted: one hide hides. It takes effect 0.2 s later, in real time. ----

  // For requests; goes by itself after 10 s.
  engine::Job<> ShowWait(bool show, bool visible_loading_bar = true);
  // For longer flows; 0: stays until it is hidden.
  engine::Job<> ShowWaitGlobal(bool show, int32_t force_hide_sec = 0, bool visible_loading_bar = true);

  // ---- Curtains ----

  // To black, and back. `inGame` ones leave the panels visible.
  void FadeOut(float duration = 1, bool inGame = false);
  void FadeIn(float duration = 1, bool inGame = false);
  // From whatever it shows now; nothing if it is not up.
  void FadeIn_2(float duration = 1, bool inGame = false);
  engine::Job<> ShowLetterBox();
  void ShowLoadAssetProgress(float ratio, int64_t downloadedbytes = 0, int64_t totalbytes = 0,
                             const std::string& text_title = {});
  void HideLoadAssetProgress();

  // ---- Back key ----

  // True if a panel took it; else the scene asks whether to quit.
  engine::Task<bool> HideByBackButton();
  // While it is set the panels are not asked.
  bool _ignore_back_button = false;

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnLateFrame() override { ArrangeSurroundings(); }
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  using PanelRef = engine::Ref<UIPanel_Base>;
  friend class UIPanel_Base;

  engine::Task<PanelRef> LoadPanel(EUIPanelType panelType, bool sort);
  engine::Task<> CoShowPanel(EUIPanelType panelType, bool use_show_process, bool resort);
  engine::Task<> CoHidePanel(EUIPanelType panelType, bool use_hide_process, bool resort);
  engine::Task<> CoDestroyPanel(EUIPanelType panelType);
  engine::Task<> CoShowWait(EUIPanelType panelType, bool show, double longest, bool visible_loading_bar);
  engine::Task<> CoShowLetterBox();
  engine::Task<> CoShowMonster(engine::Spawned<Monster> monster);
  engine::Task<> CoShowNotice(std::string message, int32_t seconds);
  engine::Task<> CoSetPositionToHudObject(engine::Ref<engine::SceneObject> object, std::string obj_name);
  UIPanel_Base* Registered(EUIPanelType panelType) const;
  UIPanel_Base* FrontmostWhich(const std::function<bool(const UIPanel_Base&)>& holds) const;
  UIPanel_Base* Surrounding(EUIPanelType type, bool is_wanted);
  void ArrangeSurroundings();
  std::vector<EUIPanelType> ShowingFullScreens() const;
  engine::SceneObject& MakeCanvas(const std::string& name, int32_t order);
  void FitScreen();
  void DestroyHud();
  engine::Image* CreateFadePanel(bool inGame);

  engine::Canvas* _canvas = nullptr;  // beside it
  engine::Ref<engine::SceneObject> _hudRoot, _hud;
  std::map<EUIPanelType, PanelRef> _panels;
  engine::Ref<engine::SceneObject> _panelLetterBox;
  engine::Ref<engine::Image> _fadePanel, _fadePanel_2;  // over everything; over the world
  engine::Ref<UIPanel_LoadAsset> _load_asset_window;
};

template <class T>
std::vector<T*> UIManager::GetShowingPanels() const {
  std::vector<T*> shown;
  for (const auto& [type, panel] : _panels) {
    T* found = dynamic_cast<T*>(panel.get());
    if (found && found->IsShow()) shown.push_back(found);
  }
  return shown;
}
