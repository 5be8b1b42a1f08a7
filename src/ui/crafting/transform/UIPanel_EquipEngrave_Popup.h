#pragma once
#include "ui/crafting/bench/WorkPopups.h"

// Shows a piece with the rune that was last engraved in it. The bench itself makes do with a line.
class UIPanel_EquipEngrave_Popup final : public StatSheetPopup {
 public:
  void Show(const SlotPointer& slot, std::function<void()> onEnd, int32_t runeKey);
};
