/*
 * Picks the action button's picture from the kind of map object and hands presses to the
 * UIPanel_HUD above it. ShowFor tries three fixed lists in turn, then the villagers, and
 * ShowPicture swaps the sprite. The picture has no say in what a press does: both pointer methods
 * call the panel whatever is shown.
 */
#include "ui/hud/controls/UIHUD_ActionButton.h"

#include "game/village/Villagers.h"
#include "ui/hud/UIPanel_HUD.h"

REGISTER_COMPONENT(UIHUD_ActionButton);

// Whoever has a menu and is in none of these is spoken to, and everything else searched.
namespace action_kinds {
using enum EMapObjectType;
// clang-format off
constexpr EMapObjectType kTouchKinds[] = {
    Casket, Cemetery, Shop_Wepone, Shop_Armor, Shop_Potion, Statue_Town, Statue_Dungeon, TreasureBox,
    TreasureBox_Gold, TreasureBox_Cursed, BookShelf, Shelf, Stuff, Sack, GemInBrick, ElderBook, Lantern, Garbages,
    StoneHeap, FallenAngel, Portal, NaverCafe_Board, GemInPyramidCoffin, DwarfVil_Robot, House_DecoCase,
    House_BookCase, House_Bed, RewardGoldBox};
constexpr EMapObjectType kDoorKinds[] = {
    Inn, Door_Up, Door_Down, Door_Inside, Door_Boss_Lock, Door_Boss_Boss, Door_To_Village, House, DwarfVil_Pub,
    DwarfVil_Scholar_House, DwarfVil_Pub_Door, DwarfVil_Scholar_House_Door, Grinery_HeadHouse, Grinery_TreeHouse1,
    Grinery_TreeHouse2, Grinery_HeadHouse_Door};
constexpr EMapObjectType kAttackKinds[] = {Door_Outside, Common_Village, Common_Dungeon, Background};
// clang-format on
}  // namespace action_kinds

void UIHUD_ActionButton::ShowFor(EMapObjectType kind) {
  const auto is_among = [kind](const auto& kinds) { return std::ranges::count(kinds, kind) > 0; };
  if (is_among(action_kinds::kTouchKinds)) return ShowPicture(_actionTex_Touch);
  if (is_among(action_kinds::kDoorKinds)) return ShowPicture(_actionTex_Door);
  if (is_among(action_kinds::kAttackKinds)) return ShowPicture(_actionTex_Attack);
  // Only kinds in none of the three lists get here. The goblin shop is named apart, so it counts
  // as a talker even if FindVillager has no entry for it.
  const bool can_talk = FindVillager(kind) || kind == EMapObjectType::DungeonNpc_GoblinShop;
  ShowPicture(can_talk ? _actionTex_Talk : _actionTex_Search);
}

void UIHUD_ActionButton::ShowPicture(const engine::SpritePointer& picture) {
  // Asking for the picture already shown does nothing; otherwise repeated calls would restart the
  // pop from 0.7 to full size.
  if (_actionIcon->GetSprite() == picture) return;
  _actionIcon->SetSprite(picture);
  ScaleTo(_actionIcon->object(), 1.0f, 0.18f).From(0.7f).With(Ease::OutBack).RealTime();
}

// The panel is looked up at each press, so the button must sit below a UIPanel_HUD.
void UIHUD_ActionButton::OnPointerDown(const engine::PointerEvent&) {
  object().GetComponentInParent<UIPanel_HUD>()->OnBtnActionDown();
}

void UIHUD_ActionButton::OnPointerUp(const engine::PointerEvent&) {
  object().GetComponentInParent<UIPanel_HUD>()->OnBtnActionUp();
}
