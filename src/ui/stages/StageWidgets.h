#pragma once
#include "ui/framework/Widgets.h"
#include "ui/items/cells/UIItemSlot.h"
#include "ui/stages/StageRules.h"

// What the screens of stages have in common. Their layouts stand in content/ui/widgets/stages.xml.

// A row or grid of items to look at. It keeps the cells that it has made for the next time.
class UIRewardCells final : public Component {
 public:
  void Clear();
  UIItemSlot& Add(SlotPointer slot);
  UIItemSlot& Add(std::shared_ptr<ItemInfo> item, int32_t count);
  // Equipment shows the best of its kind.
  UIItemSlot& Add(int32_t item_id, int32_t count);
  void AddRewards(const Table_Stage_Clear_Condition::Values& stage, bool is_first_clear);
  bool IsEmpty() const { return _used == 0; }

  FIELDS(Component, _cell)

 private:
  Ref<SceneObject> _cell;  // the hidden one that is copied
  std::vector<Ref<UIItemSlot>> _cells;
  size_t _used = 0;
};

// The line that tells what an entry costs: one of today's, extra tickets, or the wait until tomorrow.
class UIStageEntries final : public Component {
 public:
  // Hides itself for a stage without a limit. Where extra tickets would cost nothing, they are not offered.
  void RefreshTicket(const StageRules::Stage& stage);

  FIELDS(Component, stageTicket, extraStageTicket, extraStageTicketText)

 private:
  Ref<Text> stageTicket, extraStageTicketText;
  Ref<SceneObject> extraStageTicket;
};

// Shows the emblem of a dungeon or field; one that has none leaves the picture as it is.
void ShowDungeonPicture(Image& picture, int32_t dungeon_id);
// Slows the fixed steps down while a menu covers the game, or lets them run as usual again.
void UseMenuStep(bool in_menu);
