#pragma once
#include "core/Handler.h"
#include "game/commands/StageCommands.h"
#include "ui/stages/StageWidgets.h"

// Hears of the stage that the player has confirmed.
using StageChosen =
    std::function<void(int32_t dungeon_id, const StageRules::Stage& stage, WebClientController::Boosts boosts)>;

// A list that lies over the map, with a tab for each of five dungeons or fields.
class UIStageList : public Component {
 public:
  // Opens where the hero has been last.
  void Show(std::function<void()> onClose, StageChosen onEnter);
  void ShowDungeon(int32_t dungeon_id);
  void Close();
  // Asks the player whether to enter a stage of the dungeon shown.
  void Offer(int32_t stage_no);

  void OnToggle_DungeonType();
  void OnBtnClose();

  FIELDS(Component, _toggles_dungeon_type, _text_title, _first_dungeon)

 protected:
  // What `Show` opens with; 0 for the first.
  virtual int32_t LastOpened() const = 0;
  virtual void Fill() = 0;
  virtual void OnAnswered() {}

  int32_t _dungeonKey = 0;

 private:
  std::vector<Ref<Toggle>> _toggles_dungeon_type;
  Ref<Text> _text_title;
  int32_t _first_dungeon = StageRules::kFirstDungeon;
  std::function<void()> _onClose;
  StageChosen _onEnter;
};

// What stands for one stage in such a list. It redraws itself when the stage has been mopped up.
class UIStageListEntry : public Component, public ObserverSystem::Listener {
 public:
  // `unlockLevel` is the highest stage that counts as cleared.
  void Show(const StageRules::Stage& stage, int32_t unlockLevel);
  const StageRules::Stage& pStage() const { return *_stage; }
  void OnBtnStage();

  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(Component, _button, _gbjClose, _textName, _textLevel, _textLock)

 protected:
  // Draws all but the lock, and gives what keeps the stage closed; the empty text if it is open.
  virtual std::string Draw() = 0;

  const StageRules::Stage* _stage = nullptr;
  int32_t _lastClearedStageNum = 0;
  Ref<Text> _textName, _textLevel;

 private:
  void Refresh();

  Ref<Button> _button;
  Ref<SceneObject> _gbjClose;
  Ref<Text> _textLock;
};
