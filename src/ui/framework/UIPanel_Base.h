#pragma once
#include "core/time/TimeScaler.h"
#include "ui/framework/EUIPanelType.h"
#include "ui/framework/Widgets.h"

// What a panel is to the others. Boxes cover screens and popups, and notices cover all.
enum class EPanelKind : int32_t {
  Popup,
  Screen,  // while one is open, the HUD is off
  Box,     // what wants an answer first
  Notice,
};
bool FromText(std::string_view text, EPanelKind& kind);

// What the bar at the upper edge shows while a panel is the frontmost that minds.
enum class ETopBar : int32_t {
  AsBelow,  // whatever the panel behind it wants: for popups
  None,
  Purse,    // the hero's level, gold and soul stones
  Tickets,  // for entering stages and for mopping them up
  Raid,     // soul stones and raid stones
};
bool FromText(std::string_view text, ETopBar& bar);
bool FromText(std::string_view text, TimeScaler::EPauseOwnerType& owner);

// A screen, popup or overlay. Its layout, named like its type, holds the widgets; this class and those derived
// from it are what they do. docs/panels.md shows a whole one. Only UIManager makes and destroys panels.
class UIPanel_Base : public Component {
 public:
  // What follows every time it comes and goes; the last runs once it is out of sight. One place alone may set them.
  std::function<void()> eventShow, eventHide_Start, eventHide_End;
  // What follows this one showing, for who opens it: as the panel begins to go, or once it is out of sight. Set them
  // after Show, which forgets those that were set before.
  void AtClose(std::function<void()> then) { _at_close = std::move(then); }
  void AfterClose(std::function<void()> then) { _after_close = std::move(then); }
  // The same, to wait for.
  Job<> Closed();

  EUIPanelType PanelType() const { return _uipanel_type; }
  // Fully there: not while it fades in or out, nor when something above it is hidden.
  virtual bool IsShow() const;
  // Fades the panel in, as large as the reference screen, with all its buttons switched on.
  virtual void Show();
  // Tells whether it has been shown and not hidden since, also while it fades in.
  bool IsOpen() const { return _isShow && object().IsActive(); }
  // Switches its buttons off and fades it out. A panel that is hidden already tells nobody.
  virtual void Hide();

  // The back key, offered to the panels from the front: true if this one took it. A panel whose layout says
  // closes_by_back="true" hides; all others let the key pass, unless they override this.
  virtual Task<bool> HideByBackButton();
  // Tells whether it is offered the key also while a lesson keeps the screens open, as every question is.
  virtual bool HeedsBackInLessons() const { return _kind == EPanelKind::Box; }

  // Fades for 0.1 s, also while the game is paused; without, it comes and goes at once.
  bool pTweenFade() const { return _tweenFade; }
  void pTweenFade(bool fades) { _tweenFade = fades; }
  CanvasGroup& pCanvasGroup();
  // Stops a running fade where it is.
  void CancelTween();

  // For a help button: what this screen is about.
  void ShowHelp();

  EPanelKind Kind() const { return _kind; }
  // Tells whether it lies over the game without stopping it: a lesson, a hint, a badge, a curtain.
  bool IsBackdrop() const { return _is_backdrop || _is_lesson; }
  bool IsLesson() const { return _is_lesson; }
  // What stands around it while it is in front. UIManager sees to it.
  bool pHasDim() const { return _has_dim; }
  void pHasDim(bool has_dim) { _has_dim = has_dim; }
  virtual ETopBar TopBar() const { return _top_bar; }

  virtual bool IsNpcMenu() const { return false; }

  void OnCreated() override;
  void ListFields(engine::FieldList& fields) override;

 protected:
  void SetButtonInteraction(bool interactable);
  // Leaves the village for a stage, without running `eventHide_End`. `callback` runs when the hero stays.
  void EnterStageRelationQuest(int32_t dungeonID, int32_t stageNumber, std::function<void()> callback = {});

 private:
  friend class UIManager;
  // Screens switch the HUD off, until the last of them closes.
  void ShowMainCamera(bool show);
  void PauseGame(bool pauses) const;
  void FinishHide(bool was_active);
  void ForgetClose();

  EUIPanelType _uipanel_type = EUIPanelType::None;  // set by the manager
  std::function<void()> _at_close, _after_close;
  bool _isShow = false;
  bool _tweenFade = true;
  bool showHud = false;  // a screen that leaves the HUD on
  EPanelKind _kind = EPanelKind::Popup;
  bool _is_backdrop = false, _is_lesson = false;
  TimeScaler::EPauseOwnerType _pauses = TimeScaler::EPauseOwnerType::End;  // who it stops the time as; End: it does not
  bool _closes_by_back = false;
  bool _has_dim = false;
  ETopBar _top_bar = ETopBar::AsBelow;
};
