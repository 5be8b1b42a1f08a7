#pragma once
#include "ui/framework/UIPanel_Base.h"

// The recipes that an NPC offers.
class UIPanel_ItemProduct final : public UIPanel_Base {
 public:
  enum class EOwnerType : int32_t {
    Town_Smith,
    Town_Tailor,
    Town_Alchemist,
    Dwarf_Makers,
    Grinery_VillageHead,
    Grinery_Alchemy
  };

  using UIPanel_Base::Show;
  void Show(EOwnerType ownerType);
};
