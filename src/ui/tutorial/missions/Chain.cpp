// The chain of missions, the steps of which all of them are made, and what is given at its end.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Item.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/tutorial/missions/Missions.h"
#include "ui/tutorial/panels/UIPanel_TutorialComplete.h"

namespace {

// Thrown by a step whose screen has gone, or whose outcome does not come; Attempt catches it.
struct WayLost {};

// PayCompletion unpacks this as gold first, then acorns, so the order and the count of two have to
// stay.
constexpr ItemCount kParting[] = {{1 /* Gold */, 5000}, {1151 /* Lucky Acorn */, 10}};

// Whether the game waits for the server or for the player.
bool IsWaiting() {
  // Comes holds its patience while this is true, and Settle starts counting afresh.
  return IsAsking() || WaitingButton() || IsReadingLetter() ||
         std::ranges::any_of(std::array{Panel_MessageBox, Panel_AskEscape, Panel_PlayerLevelUp, Panel_NpcQuestReward,
                                        Panel_ContentsInformation, Panel_CashShopItem_PurchasedResult},
                             IsUp);
}

// Without a player object the answer is no, so waiting for the arrival to end does not hang on a
// missing hero.
bool IsHeroArriving() {
  return Player::Instance() && Player::Instance()->GetCurrentStatePlayer() == EPlayerState::LoginWarp;
}

// Whether the hero is free to leave a cleared stage. The way out of the first one is a lesson of its own.
bool MayFinishStage() {
  const Player* hero = Player::Instance();
  return IsInDungeon() && DungeonInfo::Instance()._dungeonID != DungeonInfo::kTutorialDungeon && hero &&
         !hero->IsDied_EnterPortal() && hero->GetCurrentStatePlayer() != EPlayerState::CreatePortal;
}

}  // namespace

// ---- The chain ----

Task<> Guide::PlayStateHelper_TutorialChapter() {
  // Run from front to back, round after round, until the tutorial is complete. A mission that lost
  // its way is met again in the next round.
  static constexpr Task<> (Guide::*kMissions[])() = {
      &Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step1,
      &Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step3,
      &Guide::PlayStateHelper_Tutorial_FirstDungeon,
      &Guide::PlayStateHelper_Tutorial_HeroInformation,
      &Guide::PlayStateHelper_Tutorial_MailBox,
      &Guide::PlayStateHelper_Tutorial_NewQuest1,
      &Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest3010,
      &Guide::PlayStateHelper_Tutorial_NewQuest2,
      &Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest4020,
      &Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest3080,
      &Guide::PlayStateHelper_Tutorial_SkillAndPerk,
      &Guide::PlayStateHelper_Tutorial_FirstField,
      &Guide::PlayStateHelper_Tutorial_CashShop,
      &Guide::PlayStateHelper_Tutorial_CheckAllItemEquipment,
      &Guide::PlayStateHelper_Tutorial_BossBattle,
  };
  co_await Until([this] { return _init_system && _panel_hud; });
  if (TheHero().tutorial_complete) co_return;
  // Held by this coroutine, so the back key stays locked until the chain ends.
  const Lock back_key = LockBackKey();
  // Runs beside the missions and ends by itself when the tutorial is complete.
  StartRoutine(CoPointAtWayOn());
  co_await Until([] { return !IsInVillage() || !IsHeroArriving(); });
  while (!TheHero().tutorial_complete) {
    for (const auto mission : kMissions) co_await Attempt((this->*mission)());
    // Gives up control once a round; if no mission had anything to wait for, the loop would
    // otherwise spin without letting a frame pass.
    co_await NextFrame();
    if (IsDone(BossBattle) && IsInVillage()) TutorialComplete();
  }
}

// Success leaves from inside the try. The recovery stands after the handler because C++ allows no
// co_await within a catch block.
Task<> Guide::Attempt(Task<> mission) {
  try {
    co_return co_await std::move(mission);
  } catch (const WayLost&) {
    EditorDebug::Log("a mission has lost its way, and begins again");
  }
  _tutorial_guide_window->Dismiss();
  co_await engine::RealSeconds(0.5);
  if (IsInVillage()) co_await ClearScreen();
}

Task<> Guide::CoPointAtWayOn() {
  const Ref<SceneObject> finish = GetObjectInHud("_clear_effect_container");
  // Remembers the last button, so that the guide is raised when the target changes and not in each
  // frame. A waiting button goes before the way out of a cleared stage.
  for (const SceneObject* last = nullptr; !TheHero().tutorial_complete; co_await NextFrame()) {
    const SceneObject* button = _tutorial_guide_window->IsInFront() ? nullptr : WaitingButton();
    if (!button && IsHudVisible() && MayFinishStage() && IsSeen(finish)) button = finish.get();
    if (std::exchange(last, button) != button) Screens().SetAsLastSibling(object());  // boxes come up over all else
    button ? ShowFinger(kOnWayOn, button) : HideFinger(kOnWayOn);
  }
  HideFinger(kOnWayOn);
}

// ---- Steps ----

Task<> Guide::Point(Target target, Hint hint) {
  // A tap that fails to come ends the whole mission by way of Attempt, so steps after this one can
  // rely on it.
  const bool is_tapped = co_await _tutorial_guide_window->AwaitTap(target, hint);
  if (!is_tapped) throw WayLost();
}

// The condition is tested first, so one that already holds costs no frame. Time counts only while
// nothing is waited for: with a patience of 5, four quiet seconds and then a box put the count
// back to 0, and five more quiet seconds are needed to give up.
Task<bool> Guide::Comes(Condition condition, float patience) {
  for (float idle = 0; !condition(); co_await NextFrame()) {
    idle = IsWaiting() ? 0 : idle + engine().clock.real_frame_time;
    if (idle > patience) co_return false;
  }
  co_return true;
}

Task<> Guide::Expect(Condition condition, float patience) {
  const bool has_come = co_await Comes(std::move(condition), patience);
  if (!has_come) throw WayLost();
}

// A null panel can't satisfy this, so it ends in WayLost once patience runs out.
Task<> Guide::ExpectShown(Ref<UIPanel_Base> panel) {
  co_await Expect([&] { return panel && panel->IsShow(); });
}

// A single calm frame is not enough: an answer may bring up a window a few frames later.
Task<> Guide::Settle() {
  constexpr int32_t kCalmFrames = 3;
  // Calm, calm, waiting counts 1, 2, 0, after which three calm frames in a row are needed again.
  for (int32_t calm = 0; calm < kCalmFrames; co_await NextFrame()) calm = IsWaiting() ? 0 : calm + 1;
}

Task<> Guide::ClearScreen() {
  co_await Settle();
  // Closing a store brings its keeper back.
  do {
    Screens().HideAllPanel(false, true);
    // The pause gives a returning keeper's menu time to appear before the loop asks for it.
    co_await engine::RealSeconds(0.35);
  } while (Screens().IsShowNpcMenu());
}

// The screen is cleared and the reason told before the player is let loose; the freedom ends with
// this scope, when the mission takes over again.
Task<> Guide::RoamUntil(Condition can_go_on, int32_t why) {
  co_await ClearScreen();
  co_await Say(why);
  const Lock freedom = LetRoam();
  co_await Until([&] { return can_go_on() && IsHudVisible(); });  // not over the screen that has helped
}

Task<> Guide::AwaitRoom(Condition has_room) {
  if (has_room()) co_return;
  _panel_hud->ShowHudMenuItem(MenuItem::Inventory, true);
  co_await RoamUntil(std::move(has_room), 3162 /* Your bags are too full */);
}

Task<> Guide::Frames(int32_t count) {
  while (count-- > 0) co_await NextFrame();
}

// Throws in place of returning null, so callers may use the panel untested, but they have to run
// under Attempt.
Task<Ref<UIPanel_Base>> Guide::FetchPanel(EUIPanelType type) {
  const Ref<UIPanel_Base> panel = co_await Screens().GetPanel(type);
  if (!panel) throw WayLost();
  co_return panel;
}

// ---- Its end ----

void Guide::TutorialComplete() {
  // Set before the server answers: it ends the chain's loop, which would otherwise send the
  // request again in the next frame.
  TheHero().tutorial_complete = true;
  // Counts up to and including QuestList, so an item numbered after it would not be shown here.
  for (int32_t item = 0; item <= static_cast<int32_t>(MenuItem::QuestList); ++item)
    _panel_hud->ShowHudMenuItem(static_cast<MenuItem>(item), true);
  WebClientController::TutorialComplete(Bind(this, [this](bool is_accepted) {
    if (is_accepted) return void(Detach(CoShowCompletion()));
    TellInBox(408 /* That didn't work */);
    RestartHelperProcess(1);
  }));
}

// The gift is shown when the panel is hidden, or at once if there is no panel.
Task<> Guide::CoShowCompletion() {
  const auto panel = co_await Screens().GetPanel<UIPanel_TutorialComplete>(Panel_TutorialComplete);
  if (!panel) co_return PayCompletion();
  panel->SetItems("", {std::begin(kParting), std::end(kParting)});
  panel->eventHide = Bind(this, &Guide::PayCompletion);
  panel->Show();
}

// Shows the parting gift in purse and bags. The server has given it already.
void Guide::PayCompletion() {
  namespace Msg = ObserverSystem::Msg;
  const auto& [gold, acorns] = kParting;
  RestartHelperProcess(1);
  // Needs the purse as it was, so it comes before AddGold: with 200 gold it is given 200 and 5000,
  // and the purse then holds 5200.
  UIPanel_PlayerProperty::ShowAllChangeAmount(TheHero().stat->exp, 0, TheAccount().Cash(), 0, TheHero().gold,
                                              gold.count);
  TheHero().AddGold(gold.count);
  // If the acorns don't fit, the player is told of mail instead, and the notices about the bags
  // are skipped.
  if (!Inventory::Instance().InsertAllItemToInventory(ItemTool::CreateItem(acorns.item_id), acorns.count, false))
    return UIOneLineNotice::Noti_Received_Mailitem();
  ObserverSystem::Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Inventory, true));
  ObserverSystem::Handler::Broadcast(Msg::OnChangedInven(true));
  Tell(engine::Format("<color=#00cc00>{0} {1}{2}</color>", TableManager::GetItemName(acorns.item_id), acorns.count,
                      TableManager::GetString(2089 /* x */)));
}

// ---- Presents to choose from ----

Task<> Guide::PlayStateHelper_Tutorial_TutorialReward(int32_t step, ETutorialMission after, ETutorialMission unless) {
  if (!IsDue(unless, after)) co_return;
  co_await ShowTutorialReward(step);
  // The wrapper closes once a choice has been granted. If the offer could not be loaded it was not
  // opened by this step, and the wait doesn't hold up the chain.
  co_await Until([this] { return !_go_wrapper_tutorial_reward->IsActive(); });
}

// The job finishes on either answer, so whoever awaits it is not left hanging when loading fails.
Job<> Guide::ShowTutorialReward(int32_t step) {
  Job<> answered;
  const auto show = Bind(this, [this, step](const DBGame_tb_tutorial_reward& offer) {
    _go_wrapper_tutorial_reward->SetActive(true);
    // The slots carry the step to OnClick_TutorialRewardItem, which has no other way to learn it.
    for (const auto& slot : _reward_item_slots) slot->_custom_data = step;
    _reward_item_slots.at(0)->SetItem(offer.item_id1, offer.item_count1, offer.item_options1);
    _reward_item_slots.at(1)->SetItem(offer.item_id2, offer.item_count2, offer.item_options2);
    _reward_item_slots.at(2)->SetItem(offer.item_id3, offer.item_count3, offer.item_options3);
  });
  WebClientController::TutorialLoadReward(step, [show = show, answered](bool is_loaded, const auto& offer) mutable {
    if (is_loaded) show(*offer);
    answered.Finish();
  });
  return answered;
}

void Guide::OnClick_TutorialRewardItem(UIBaseItemSlot& slot) {
  static constexpr ETutorialMission kTaken[] = {Tutorial_Reward1, Tutorial_Reward2, Tutorial_Reward3, Tutorial_Reward4,
                                                Tutorial_Reward5};
  const auto chosen = std::ranges::find(_reward_item_slots, &slot, &Ref<UIBaseItemSlot>::get);
  // The pointer form of any_cast gives null for a slot without a step, where the other form would
  // throw; such a click is ignored below.
  const int32_t* step = std::any_cast<int32_t>(&slot._custom_data);
  if (chosen == _reward_item_slots.end() || !step) return;
  // Copies the step, since the answer comes after this call has returned. On a refusal the choice
  // stays open.
  const auto taken = [this, step = *step](bool is_taken) {
    if (!is_taken) return;
    // Steps count from 1, so step 3 completes kTaken[2], Tutorial_Reward3. A step outside 1 to 5
    // marks nothing, yet still saves and closes.
    if (step >= 1 && step <= std::ssize(kTaken)) Complete(kTaken[step - 1]);
    Save();
    _go_wrapper_tutorial_reward->SetActive(false);
  };
  // The choice is sent counted from 1: the second slot has index 1 and goes out as 2.
  WebClientController::TutorialGetReward(*step, static_cast<int32_t>(chosen - _reward_item_slots.begin()) + 1,
                                         Bind(this, taken));
}
