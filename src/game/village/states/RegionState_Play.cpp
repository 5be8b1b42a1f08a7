/*
 * Runs the village while the player walks in it. `Enter` finds the hero, lights the badges of the
 * HUD, registers for the controls and shows names and menu buttons; after that, events steer the
 * hero and the ticks watch over edges, name texts and the other figures. Nearly everything works
 * on `_me`, so entry stops early without a hero, and events and ticks check first. Places where
 * the hero stops or uses something go to `VillagePlace`, for the next visit.
 */
#include "app/sound/GameSoundManager.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/tables/TableManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/PerkManager.h"
#include "game/commands/Command.h"
#include "game/commands/social/FriendCommands.h"
#include "game/field_pvp/AIPlayerManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/shop/InAppManager.h"
#include "game/village/VillagePlace.h"
#include "game/village/WorldManager.h"
#include "game/village/states/RegionStates.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/quests/UITodayQuest.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

void LightBadge(Msg::OnHUDNotice::NoticeType badge) { Handler::Broadcast(Msg::OnHUDNotice(badge)); }

// Lights the badges on the way to requests for friendship: nobody has told of those that came while the hero was away.
void LookForFriendRequests() {
  WebClientController::Friend_IsAsked([](bool is_asked) {
    if (!is_asked) return;
    LightBadge(Msg::OnHUDNotice::Setting);
    LightBadge(Msg::OnHUDNotice::Friends);
  });
}

// Hides only those panels that are showing, so it does no harm on a return from a room or a bed,
// when none of them is up.
void TakeDownWayIn(UIManager& ui) {
  using enum EUIPanelType;
  ui.ShowWait(false);
  ui.ShowWaitGlobal(false);
  for (const EUIPanelType type : {Panel_Loading, Panel_PlayerSelect, Panel_PlayerBuild, Panel_PlayerBuildDetail})
    if (ui.GetShowingPanel(type)) ui.HidePanel(type);
}

// Asks once on a device, after the first boss of the Undercroft has fallen for the first time.
void AskForRating(Engine& engine) {
  constexpr char kHasAsked[] = "_WRITE_REVIEW";
  Preferences& preferences = engine.Get<Preferences>();
  // The count must be exactly 1: a hero who has cleared that stage twice before coming back here
  // is not asked.
  const bool is_proud = std::ranges::any_of(TheHero().stage_clears, [](const auto& clear) {
    return clear->dungeon_id == kFirstDungeonId && clear->stage_no == 4 && clear->clear_count == 1;
  });
  if (!is_proud || preferences.GetInt(kHasAsked) != 0) return;
  Device& device = engine.Get<Device>();
  const char* store_page = device.PlatformId() == Device::Platform::Ios ? "url_ios" : "url_android";
  device.AskForRating("Hello~ Hero !", "Please leave a comment & rate for us.", {"Rate Now", "Later", "No, Thanks"},
                      GlobalData::Instance()._database->cmsDB->Config(store_page));
  // Noted whatever the player answers, "Later" included.
  preferences.SetInt(kHasAsked, 1);
  preferences.Save();
}

// A village without such an object is left as it is.
void ShowInVillage(EMapObjectType type, bool shown) {
  if (MapObject* thing = MapObjectManager::Instance()->GetStaticRegionObject(type)) thing->object().SetActive(shown);
}

// The street has two figures of him, one under his spell and one freed of it.
void ShowTheRightTailor() {
  // Exactly one of the two is shown, since each call gets the opposite of the other. Outside
  // Wickhollow the spell counts as unbroken.
  const bool is_freed = TheHero().region == WorldManager::kWickhollow && IsTailorAwake();
  ShowInVillage(EMapObjectType::Tailor, !is_freed);
  ShowInVillage(EMapObjectType::Tailor_Normal, is_freed);
}

// A new hero earns the buttons one by one.
void ShowEarnedMenu(UIPanel_HUD& hud) {
  using Item = UIPanel_HUD::EHudMenuItem;
  static constexpr std::pair<ETutorialMission, Item> kEarnedBy[] = {
      {ETutorialMission::PlayerStat, Item::HeroInformation},
      {ETutorialMission::Mail, Item::Mail},
      {ETutorialMission::SkillAndPerk, Item::Skill},
      {ETutorialMission::Quest4020_Rewarded, Item::BattleHome},
      {ETutorialMission::ItemEquip_Ring, Item::Inventory}};
  if (TheHero().tutorial_complete) {
    // Relies on `QuestList` being the last item and on the values running from 0 without gaps. An
    // item added behind it would not be shown here.
    for (int32_t item = 0; item <= static_cast<int32_t>(Item::QuestList); ++item)
      hud.ShowHudMenuItem(static_cast<Item>(item), true);
    return;
  }
  // Comes first, so that the buttons already earned are switched on over whatever the current step
  // has set.
  hud.UpdateHudMenuByTutorialStep();
  for (const auto& [mission, item] : kEarnedBy)
    if (TheHero().IsTutorialCompleted(mission)) hud.ShowHudMenuItem(item, true);
}

}  // namespace

// ---- Coming and going ----

void RegionState_Play::Enter(const StateParameters& parameters) {
  // Most returns to Play pass no such parameter, hence the test before it is read.
  const bool has_arrived = parameters.Has<bool>(0) && parameters.Get<bool>(0);
  UIManager& ui = *UIManager::Instance();
  TakeDownWayIn(ui);
  TakeHero();
  // What follows dereferences `_me`, so without a hero nothing is registered or shown.
  if (!_me) return;
  // GoToDungeon reads this on entry and refuses when it is null, so a stage has to be set anew for
  // each run.
  TheHero().current_stage = nullptr;
  Inventory::Instance().BatchSelectionMode = false;

  NotiToHud();
  UpdateDailyQuestNotification();
  if (_is_first_enter)
    engine().scheduler.Run(Segment::Slow, this, RegionManager::Instance()->CoShowBoastReinforceMessage());
  // The exchange stands on the left so that it runs in any case. The other way round, an arrival
  // with true would skip it and leave the flag set for the next entry.
  if (std::exchange(_is_first_enter, false) || has_arrived) {
    LookForFriendRequests();
    Handler::Broadcast(Msg::OnPlayStart());
    ui.HidePanel(EUIPanelType::Panel_Black);
    InAppManager::Instance().CreditLeftOvers();
  }
  ui.ShowPanel(EUIPanelType::Panel_SmartTutorial);
  ui.ShowPanel(EUIPanelType::Panel_PlayerProperty);
  RegEvent();
  ShowTheRightTailor();
  RegionManager::Instance()->PutUpGoldBox();
  StartRoutine(COShowNames());
  if (has_arrived) _me->ChangeStateLoginWarp();
  AskForRating(engine());
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) {
    hud->ShowEventsWrapper(true);
    ShowEarnedMenu(*hud);
  }
}

// Directions and skills are still heard, so that a button let go in a doorway does not stay pressed.
void RegionState_Play::Exit() {
  // Ends what this state has started, such as a `COShowNames` still on its way through the rooms.
  StopRoutines();
  Handler::RemoveListner(this, EType::OnBtnAction);
}

void RegionState_Play::RegEvent() {
  using enum EType;
  // `Exit` leaves all but the action button registered, so a return to Play would otherwise
  // register them a second time.
  Handler::RemoveListner(this);
  for (const EType event :
       {OnBtnLeft_Down, OnBtnLeft_Up, OnBtnRight_Down, OnBtnRight_Up, OnBtnAction, OnUseSkill, EType::OnUseItem})
    Handler::RegListner(this, event);
}

// Lights the badges for what the last run has brought, and for perk points that wait to be spent.
void RegionState_Play::NotiToHud() {
  // Taken out of the record as it is read, so each result lights its badges once. A level below 1
  // with rewards lights Mail; a level of 1 or more lights Information if stat points remain.
  if (const auto result = std::exchange(TheHero()._last_clear_result, nullptr)) {
    if (result->level < 1 && !result->rewards.empty()) LightBadge(Msg::OnHUDNotice::Mail);
    if (result->level >= 1 && TheHero().stat->remain_stat > 0) LightBadge(Msg::OnHUDNotice::Information);
  }
  // Stands outside the block above: unspent perk points are shown on every entry, with or without
  // a result.
  if (_me->_perkmanager && _me->_perkmanager->pRemainPoint() > 0) LightBadge(Msg::OnHUDNotice::Skill);
}

void RegionState_Play::UpdateDailyQuestNotification() {
  if (UITodayQuest::CanGetReward()) LightBadge(Msg::OnHUDNotice::Quest);
}

Task<> RegionState_Play::COShowNames() {
  // The references are gathered before the first wait, because the rooms' own lists may change
  // between frames. For the same reason each object, and the hero, is tested again in the loop.
  std::vector<Ref<MapObject>> objects;
  for (const Ref<MapRoom>& room : Map::Instance()->pRooms())
    objects.insert(objects.end(), room->pMapObjects().begin(), room->pMapObjects().end());
  for (const Ref<MapObject>& object : objects)
    if (object && _me) co_await object->ShowMapObjectName(_me->pRoomID());
  MapObjectManager::Instance()->UpdateQuestMark();
}

// ---- The controls ----

void RegionState_Play::OnEvent(const Msg::Base& msg) {
  if (!_me) return;
  switch (msg._type) {
    case EType::OnBtnLeft_Down: return _me->ChangeMoveType(EMoveType::Left);
    case EType::OnBtnRight_Down: return _me->ChangeMoveType(EMoveType::Right);
    case EType::OnBtnLeft_Up:  // the keys tell of both, whichever was held
    // The place is saved only if the hero was still moving. With both keys held, the first release
    // stops and saves; the second finds `None` and saves nothing.
    case EType::OnBtnRight_Up: return StopWalking(_me->pClickedMoveType() != EMoveType::None);
    case EType::OnUseSkill: return _me->DoSkill(msg.As<Msg::OnUseSkill>()._quick);
    case EType::OnUseItem: return Tell(234537 /* Keep that for the dungeons */);
    // Nothing is saved for the stop itself, as `OnInteraction` saves the place of the object if
    // there is one.
    case EType::OnBtnAction: StopWalking(false); return OnInteraction();
    default: return;
  }
}

void RegionState_Play::StopWalking(bool save_place) {
  if (save_place) VillagePlace::Save(_me->pRoomID(), _me->GetPosV2().x);
  _me->ChangeMoveType(EMoveType::None);
}

// Next time the hero stands in front of what it has last used.
void RegionState_Play::OnInteraction() {
  const MapObject* object = ObjectAtHero();
  // With nothing to use in front of the hero, the same button strikes instead.
  if (!object) return _me->DOSkillDefault();
  const Table_MapObject::Values* row = object->pTableInfo();
  if (!row) return;
  if (row->_sound != sound::None) GameSoundManager::Instance().PlaySFXWithTableNoTask(row->_sound);
  VillagePlace::Save(_me->pRoomID(), Map::Instance()->GetPos(object->pRoomID(), object->pCellID()).x);
  RegionManager::Instance()->ShowNpcDialog(row->_type);
}

void RegionState_Play::StopAtEdgeOfVillage() {
  constexpr float kMargin = 0.5f;
  // Room 0 is the street; houses are left alone, and the null pointer stands for them as well as
  // for a room that isn't found.
  const MapRoom* outdoors = _me->pRoomID() == 0 ? _me->FindRoom() : nullptr;
  if (!outdoors) return;
  const float x = _me->GetPosV2().x;
  // The direction counts too. With a left edge at 0, a hero walking left stops below 0.5, while
  // one walking right from 0.3 goes on; otherwise nobody could leave the edge again.
  const bool at_left = _me->pClickedMoveType() == EMoveType::Left && x < outdoors->pLeft() + kMargin;
  const bool at_right = _me->pClickedMoveType() == EMoveType::Right && x > outdoors->pRight() - kMargin;
  if (!at_left && !at_right) return;
  // Saves a cell one in from the end, not the hero's own position: cell 1 on the left, or cell 18
  // of 20 on the right. The stop below must not save, or it would overwrite this.
  VillagePlace::Save(0, Map::Instance()->GetPos(0, at_left ? 1 : outdoors->pCellCount() - 2).x);
  StopWalking(false);
}

// Who stands before somebody or something with a name hides its own: two in one place can't be read.
void RegionState_Play::MakeRoomForOtherNames() {
  if (_me->GetCurrentStatePlayer() == EPlayerState::LoginWarp) return;  // it sees to the name itself
  const MapObject* object = ObjectAtHero();
  // An object without a table row counts as nameless, so the hero's own name stays.
  const bool has_name = object && object->pTableInfo() && object->pTableInfo()->_show_name;
  _me->ShowNameText(!has_name);
}

// ---- Ticks ----

void RegionState_Play::Tick() {
  WalkingState::Tick();
  if (IsPlaying()) AIPlayerManager::Instance()->Tick();
}

void RegionState_Play::LateTick() {
  // Asks only for a hero, not for `IsPlaying` as the other ticks do.
  if (_me) HitManager::Instance()->LateTick();
}

void RegionState_Play::Tick_Slow() {
  if (!IsPlaying()) return;
  // Both calls dereference `_me` untested, and so depend on the `IsPlaying` check above.
  StopAtEdgeOfVillage();
  MakeRoomForOtherNames();
  WalkingState::Tick_Slow();
  AIPlayerManager::Instance()->Tick_Slow();
}

void RegionState_Play::Tick_VerySlow() {
  // Runs even when the hero isn't playing, unlike in `Tick_Slow`, where the check comes first.
  WalkingState::Tick_VerySlow();
  if (!IsPlaying()) return;
  AIPlayerManager::Instance()->Tick_VerySlow();
  RegionManager::Instance()->FillGoldBox();
}
