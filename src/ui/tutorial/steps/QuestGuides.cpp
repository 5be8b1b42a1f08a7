/*
 * Points the player at people, houses and menu buttons, with each step started by a caller. In the
 * village a guide looks up the single map object of a kind, and a named routine then follows its
 * place frame by frame and switches the left and right hints. In menus Mark hides the panel's
 * children and shows one part. The pointer's active flag tells StartPointer and StopPointer
 * whether pointing is under way.
 */
#include "ui/tutorial/steps/QuestGuides.h"

#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "records/Player.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"

using namespace Lesson;

REGISTER_COMPONENT(UIPanel_Tutorial_1010_1);
REGISTER_COMPONENT(UIPanel_Tutorial_1010_2);
REGISTER_COMPONENT(UIPanel_Tutorial_1010_3);
REGISTER_COMPONENT(UIPanel_Tutorial_3010_1);
REGISTER_COMPONENT(UIPanel_Tutorial_3010_2);
REGISTER_COMPONENT(UIPanel_Tutorial_3010_3);
REGISTER_COMPONENT(UIPanel_Tutorial_3080_1);
REGISTER_COMPONENT(UIPanel_Tutorial_3080_2);
REGISTER_COMPONENT(UIPanel_Tutorial_4020_1);
REGISTER_COMPONENT(UIPanel_Tutorial_4020_2);
REGISTER_COMPONENT(UIPanel_Tutorial_4020_3);
REGISTER_COMPONENT(UIPanel_Tutorial_4020_4);
REGISTER_COMPONENT(UIPanel_Tutorial_5003_1);
REGISTER_COMPONENT(UIPanel_Tutorial_5003_2);
REGISTER_COMPONENT(UIPanel_Tutorial_5003_3);
REGISTER_COMPONENT(UIPanel_Tutorial_5003_4);

// ---- Through the village ----

static constexpr char kPointing[] = "CoPoint";

// Finds the one thing of a kind in the hero's room; none if there are more.
static const MapObject* OnlyThingAround(EMapObjectType type) {
  const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
  // No match gives none as well. With a count of exactly one, the search below must succeed, so
  // its iterator can be dereferenced.
  if (!room || std::ranges::count(room->pMapObjects(), type, &MapObject::pType) != 1) return nullptr;
  return *std::ranges::find(room->pMapObjects(), type, &MapObject::pType);
}

void VillageGuide::UpdateButtonPosition() {
  for (GuideMark* hint : object().GetComponentsInChildren<GuideMark>(true)) hint->PlaceInHud();
}

void VillageGuide::StartPointer(EMapObjectType target) {
  // A repeated call neither restarts the routine nor changes the target, even if another kind is
  // asked for.
  if (!_pointer->object().IsActive()) TurnPointerTo(target);
}

void VillageGuide::TurnPointerTo(EMapObjectType target, float margin) {
  const MapObject* thing = OnlyThingAround(target);
  // When the lookup fails, whatever was pointed at before stays in place.
  if (!thing) return;
  _pointer->object().SetActive(true);
  // The old routine has to end first, or two of them would set the same hints to different sides.
  // The new one gets the position as it is now, so a thing that moves later needs another call.
  StopRoutine(kPointing);
  StartRoutine(CoPoint(thing->GetPosV2(), margin), kPointing);
}

Task<> VillageGuide::CoPoint(Vec2 place, float margin) {
  // The loop has no end of its own: it runs until the routine is stopped by name or with the
  // panel's others.
  for (;; co_await engine::NextFrame()) {
    const GuidePointer::Side side = _pointer->Follow(place, margin);
    ShowGoLeft(side == GuidePointer::Side::Left);
    ShowGoRight(side == GuidePointer::Side::Right);
  }
}

void VillageGuide::HidePointer() {
  _pointer->object().SetActive(false);
  StopRoutine(kPointing);
}

void VillageGuide::StopPointer() {
  if (!_pointer->object().IsActive()) return;
  HidePointer();
  // This comes after the routine has stopped, since a running one would set the hints again on its
  // next frame.
  ShowGoLeft(false);
  ShowGoRight(false);
}

void InnDoorGuide::ShowGoToInnDoorOut() { StartPointer(EMapObjectType::Door_To_Village); }
void UIPanel_Tutorial_1010_1::ShowGoToInnDoor() { StartPointer(EMapObjectType::Inn); }
void UIPanel_Tutorial_1010_2::ShowGoToInnHost() { StartPointer(EMapObjectType::InnHost); }
void UIPanel_Tutorial_3010_1::ShowGoToMerchant() { TurnPointerTo(EMapObjectType::Merchant, 0); }
void UIPanel_Tutorial_3080_1::ShowGoToVagabond() { TurnPointerTo(EMapObjectType::Vagabond); }
void UIPanel_Tutorial_3080_1::ShowGoToSmith() { TurnPointerTo(EMapObjectType::Smithy); }
void UIPanel_Tutorial_4020_2::ShowGoToVagabond() { TurnPointerTo(EMapObjectType::Vagabond); }
void UIPanel_Tutorial_5003_2::ShowGoToWitchcraft() { TurnPointerTo(EMapObjectType::Witchcraft); }

void UIPanel_Tutorial_4020_2::OnFixedStep() {
  const bool is_talking = Screens().IsShowingPanel(EUIPanelType::Panel_Vagabond);
  const bool is_running = HasBegun(kUndercroftQuest) && !HasCompleted(kUndercroftQuest) && !WasPaid(kUndercroftQuest);
  const bool must_fight = is_running && !is_talking && !TheHero().IsStageCleared(kFirstDungeonId, 1);
  // MayWalk reads this flag, so while the home button shows, the pointing routine cannot turn the
  // left and right hints on.
  _gbjGoHomeBtn->SetActive(must_fight);
  _gbjGoActionBtn->SetActive(!must_fight && !is_talking);
  _pointer->object().SetActive(!must_fight && !is_talking);
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance(); hud && must_fight)
    hud->ShowHudMenuItem(UIPanel_HUD::EHudMenuItem::BattleHome, true);
}

// ---- Through menus ----

void MenuGuide::Mark(std::string_view part) {
  if (IsMarked(part)) return;
  HideContent();
  Part(part).SetActive(true);
  Screens().SetAsLastSibling(object());  // the page of an item has put itself in front
}

void UIPanel_Tutorial_3010_3::ShowGoToInvenSelectKey(engine::Vec3 position) {
  // The cursor moves even when the part is already marked, because Mark then returns early.
  Part("_gbjGoToSelectKey_Cursor").SetPosition(position);
  Mark("_gbjGoToSelectKey");
}
