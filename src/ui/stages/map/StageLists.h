#pragma once
#include "core/Handler.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/commands/adventures/StageCommands.h"
#include "ui/stages/StageWidgets.h"

// Hears of the stage that the player has confirmed.
using StageChosen =
    std::function<void(int32_t dungeon_id, const StageRules::Stage& stage, WebClientController::Boosts boosts)>;

// A list that lies over the map, with a tab for each of five dungeons or fields.
class UIStageList : public Component {
 public:
  std::vector<Ref<Toggle>> _toggles_dungeon_type;

  // Opens where the hero has been last.
  void Show(std::function<void()> onClose, StageChosen onEnter);
  void ShowDungeon(int32_t dungeon_id);
  // Asks the player whether to enter a stage of the dungeon shown.
  void Offer(int32_t stage_no);

  void OnToggle_DungeonType();
  void OnBtnClose(bool isSound = true);

  FIELDS(Component, _toggles_dungeon_type, _text_title, _first_dungeon)

 protected:
  // What `Show` opens with; 0 for the first.
  virtual int32_t LastOpened() const = 0;
  virtual void Fill() = 0;
  virtual void OnAnswered() {}
  void Choose(const StageRules::Stage& stage) const;

  int32_t _dungeonKey = 0;

 private:
  Ref<Text> _text_title;
  int32_t _first_dungeon = kFirstDungeonId;
  std::function<void()> _onClose;
  StageChosen _onEnter;
};

// What stands for one stage in such a list. It redraws itself when the stage has been mopped up.
class UIStageListEntry : public Component, public ObserverSystem::Listener {
 public:
  int32_t dungeonKey = 0, stageNum = 0;

  void Show(const StageRules::Stage& stage);
  void Refresh();
  void OnBtnStage();

  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(Component, _button, _gbjOpen, _gbjClose, _cleared, _textName, _textLevel, _textLock)

 protected:
  // Draws all but the lock and the mark of a clear.
  virtual void Draw() = 0;

  const StageRules::Stage* _stage = nullptr;
  Ref<Text> _textName, _textLevel;

 private:
  Ref<Button> _button;
  Ref<SceneObject> _gbjOpen, _gbjClose, _cleared;
  Ref<Text> _textLock;  // says what opens it; the doors have one line for all
};

// ---- Doors ----

// A door into a stage. Its lamps are the entries that are left today.
class UIDungeonStageItem final : public UIStageListEntry {
 public:
  size_t diffcult = 0;  // its group, from the easy one; set it before Show

  FIELDS(UIStageListEntry, aniObject, closeImage, spritesIcon, _gbjExtraTicketBox, _textExtraTicket)

 private:
  void Draw() override;

  Ref<engine::SkeletonRenderer> aniObject;
  Ref<Image> closeImage;
  std::vector<engine::SpritePointer> spritesIcon;  // the barred door of each group
  Ref<SceneObject> _gbjExtraTicketBox;
  Ref<Text> _textExtraTicket;
};

// The doors of a dungeon, in three groups that grow harder. Its bosses have a list of their own.
class UIDungeonStageList final : public UIStageList {
 public:
  std::vector<Ref<UIDungeonStageItem>> _stages;

  // Points at the first door, until the list is drawn again.
  void ShowTutorial() { _gbjTutorialCursor->SetActive(true); }

  FIELDS(UIStageList, _stagesParentArray, uiDungeonStageItem, _gbjTutorialCursor, _textLock)

 private:
  int32_t LastOpened() const override;
  void Fill() override;

  std::vector<Ref<SceneObject>> _stagesParentArray;
  Ref<SceneObject> uiDungeonStageItem, _gbjTutorialCursor;
  Ref<Text> _textLock;  // says what opens the next door
};

// ---- Bosses ----

// The page of a boss: who it is, the entries that are left, and what it gives.
class UIDungeonStageBoss final : public UIStageListEntry {
 public:
  Ref<SceneObject> tutorialBox;  // what a guide points at

  void OnBtnBossStage() { OnBtnStage(); }

  FIELDS(UIStageListEntry, _textBossStageLevel, _imgBossIcon, remainEnterBossStage, _gbjExtraTicketBox,
         remainExtraTicket, _rewardTitle, _rewardItems, tutorialBox)

 private:
  void Draw() override;
  void ShowEntries();
  void ShowReward();

  Ref<Text> _textBossStageLevel, remainEnterBossStage, remainExtraTicket, _rewardTitle;
  Ref<SceneObject> _gbjExtraTicketBox;
  Ref<Image> _imgBossIcon;
  Ref<UIRewardCells> _rewardItems;
};

// The bosses of a dungeon, a page each. It opens where the hero has come farthest.
class UIDungeonStageBossList final : public UIStageList {
 public:
  std::vector<Ref<UIDungeonStageBoss>> _stage_items;
  Ref<SceneObject> leftButton, rightButton;

  int32_t pPage() const { return _pages->Page(); }
  // Follows a turn of the page. Whoever names another page than the one in view turns to it.
  void OnDungeonItemPageChanged(int32_t page);
  // Points the way to the first boss, until the list is drawn again.
  void ShowTutorial();

  FIELDS(UIStageList, _pages, _page_template, swipeCount, leftButton, rightButton, _gbjTutorialCursor_Left,
         _gbjTutorialCursor_Down)

 private:
  int32_t LastOpened() const override;
  void Fill() override;
  void ShowPageMarks();

  Ref<PageView> _pages;
  Ref<SceneObject> _page_template, _gbjTutorialCursor_Left, _gbjTutorialCursor_Down;
  std::vector<Ref<SceneObject>> swipeCount;
  bool _isShowTutorial = false;
};

// ---- Fields ----

// A stage of a field, which some stage of a dungeon opens.
class UIDungeonStage_Field final : public UIStageListEntry {
 public:
  FIELDS(UIStageListEntry, _icon)

 private:
  void Draw() override;

  Ref<Image> _icon;
};

// The stages of a field.
class UIDungeonStageList_Field final : public UIStageList {
 public:
  std::vector<Ref<UIDungeonStage_Field>> _stages;  // always five; those that the field lacks are hidden

  const std::vector<Ref<Toggle>>& pToggleFieldTypes() const { return _toggles_dungeon_type; }
  void OnBtnStage_0() { _stages.front()->OnBtnStage(); }
  // Waits for the panel that asks for the number of rounds, and lets it enter that stage.
  Task<> ShowingFieldCountPanel(bool isConfirm, int32_t stage_no);

  FIELDS(UIStageList, _stages)

 private:
  int32_t LastOpened() const override;
  void Fill() override;
  void OnAnswered() override;
};
