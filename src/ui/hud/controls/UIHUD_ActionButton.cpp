#include "ui/hud/controls/UIHUD_ActionButton.h"

#include "ui/hud/UIPanel_HUD.h"

REGISTER_COMPONENT(UIHUD_ActionButton);

// Everything that is in none of these is searched.
namespace action_kinds {
using enum EMapObjectType;
// clang-format off
constexpr EMapObjectType kTalkKinds[] = {
    Alchemist, Merchant, InnHost, Vagabond, Witchcraft, Smithy, Tailor, Bard, Tailor_Normal, Npc_Dwarf_barhostess,
    Npc_Dwarf_pupinn_extra1, Npc_Dwarf_pupinn_extra2, Npc_Dwarf_pupinn_extra3, Npc_Dwarf_pupinn_extra4,
    Npc_Dwarf_pupinn_extra5, Npc_Dwarf_scholar, Npc_Dwarf_VillageExtra1, Npc_Dwarf_VillageExtra2,
    Npc_Dwarf_VillageExtra3, Npc_Dwarf_VillageHead, Npc_Dwarf_Markers, Npc_Dwarf_Robot, DwarfVil_Smity,
    Npc_Grinery_Alchemistgirl, Npc_Grinery_Medicinalherb, Npc_Grinery_Rookiesoldier, Npc_Grinery_VillageHead,
    BlackSmith, Npc_Knight, Npc_SnowMan, DungeonNpc_GoblinShop};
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
  if (is_among(action_kinds::kTalkKinds)) return ShowPicture(_actionTex_Talk);
  if (is_among(action_kinds::kTouchKinds)) return ShowPicture(_actionTex_Touch);
  if (is_among(action_kinds::kDoorKinds)) return ShowPicture(_actionTex_Door);
  ShowPicture(is_among(action_kinds::kAttackKinds) ? _actionTex_Attack : _actionTex_Search);
}

void UIHUD_ActionButton::ShowPicture(const engine::SpritePointer& picture) {
  if (_actionIcon->GetSprite() == picture) return;
  _actionIcon->SetSprite(picture);
  ScaleTo(_actionIcon->object(), 1.0f, 0.18f).From(0.7f).With(Ease::OutBack).RealTime();
}

void UIHUD_ActionButton::OnPointerDown(const engine::PointerEvent&) {
  object().GetComponentInParent<UIPanel_HUD>()->OnBtnActionDown();
}

void UIHUD_ActionButton::OnPointerUp(const engine::PointerEvent&) {
  object().GetComponentInParent<UIPanel_HUD>()->OnBtnActionUp();
}
