#pragma once
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "ui/framework/Rows.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/Widgets.h"
#include "ui/items/ItemButton.h"

class HeroStatus;
struct DBGame_tb_account;
struct DBGame_tb_player;

// What the screens and cells of items have in common; only source files include this.
namespace ItemScreens {

// ---- Parts of a layout. One that the layout leaves out is skipped. ----

inline void ShowPart(const Ref<SceneObject>& part, bool show) {
  if (part) part->SetActive(show);
}
template <std::derived_from<Component> Part>
void ShowPart(const Ref<Part>& part, bool show) {
  if (part) part->object().SetActive(show);
}
// Writes a label, which is hidden while it has nothing to say.
void ShowLabel(const Ref<Text>& label, std::string text);

// ---- The marks on an item's icon. No item hides them. ----

// How many stars an item has: 1 to 5 for equipment, else none.
int32_t GradeMarksOf(const Table_Item_Base::Values* row);
void ShowGradeMarks(const std::vector<Ref<SceneObject>>& marks, const Table_Item_Base::Values* row);
void ShowClassMark(const Ref<Image>& class_mark, const Ref<SceneObject>& material_mark, const ItemInfo* item);
void ShowRuneMark(const Ref<Image>& mark, const ItemInfo* item);
// Pales the icon of a legend that is still sealed.
void ShowSealed(Image& icon, const ItemInfo* item);
// The colour of the badge that tells how far a piece is reinforced.
Color ReinforceBadgeColor(int32_t level);
// Tells whether that rune keeps the item from being bound.
bool IsFreedByRune(const ItemInfo* item);

// ---- The player ----

int32_t PlayedLevel();
// None in a scene without the hero.
const HeroStatus* PlayedStatus();

// ---- Items ----

// The table row of what a slot holds; none if there is nothing.
const Table_Item_Base::Values* RowIn(const SlotPointer& slot);
// Makes a slot that belongs to no container, to show an item by its key. Equipment has the best stats of its kind.
SlotPointer MakePreviewSlot(int32_t itemKey, int32_t count = 1);
// Tells whether an item may be moved: it is not cursed, or the player has used a curse breaker on it.
Task<bool> CoPassCurse(engine::Unowned, std::shared_ptr<ItemInfo> item);

}  // namespace ItemScreens
