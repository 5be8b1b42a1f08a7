#pragma once
#include "ui/framework/Widgets.h"
#include "ui/stages/StageRules.h"

// What the screens of stages have in common. Their layouts stand in content/ui/widgets/stages.xml.

// An item in the frame of its rarity, and how many there are of it.
class DungeonStageItem_Reward final : public Component {
 public:
  // A single one has no number.
  void Set(int32_t item_id, int64_t count);
  void OnClick();

  FIELDS(Component, _back, _icon, _num)

 private:
  Ref<Image> _back, _icon;
  Ref<Text> _num;
  int32_t _item_id = 0;
};

// A row or grid of such cells. It keeps those that it has made for the next time.
class UIRewardCells final : public Component {
 public:
  void Clear();
  DungeonStageItem_Reward& Add(int32_t item_id, int64_t count);
  bool IsEmpty() const { return _used == 0; }

  FIELDS(Component, _cell)

 private:
  Ref<SceneObject> _cell;  // the hidden one that is copied
  std::vector<Ref<DungeonStageItem_Reward>> _cells;
  size_t _used = 0;
};

// The line that tells what an entry costs: one of today's, extra tickets, or the wait until tomorrow.
class UIStageEntries final : public Component {
 public:
  // Hides itself for a stage without a limit. Where extra tickets would cost nothing, they are not offered.
  void Show(const StageRules::Stage& stage);

  FIELDS(Component, stageTicket, extraStageTicket, extraStageTicketText)

 private:
  Ref<Text> stageTicket, extraStageTicketText;
  Ref<SceneObject> extraStageTicket;
};

// Slows the fixed steps down while a menu covers the game, or lets them run as usual again.
void UseMenuStep(bool in_menu);
// Shows the text of that key as a line that rises and fades.
void TellInOneLine(int32_t text);
