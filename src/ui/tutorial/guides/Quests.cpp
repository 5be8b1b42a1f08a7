// Once the missions are over: pointing at whatever the hero's quests need next.
#include "data/lookups/Quests.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Stages.h"
#include "game/hero/Player.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/quests/UIPanel_QuestGuide.h"
#include "ui/tutorial/guides/Guides.h"

namespace {

// Takes the first match in the order of the hero's quest map. A finished, unpaid quest counts
// whatever it is; an unfinished one has to hold others back. Null if nothing fits.
Guide::QuestRecord FirstBegunQuest(bool is_complete) {
  for (const auto& [id, record] : TheHero().npcquests) {
    const Guide::Quest* quest = Table_NpcQuest::GetItem(id);
    const bool is_open = record->is_begin && record->is_complete == is_complete && !record->is_taken_reward;
    // A record whose id has no row in the table passes too, so whoever receives it must test the
    // row again.
    if (is_open && (is_complete || !quest || HoldsOthersBack(*quest))) return record;
  }
  return nullptr;
}

UIPanel_NpcMenu* OpenMenuOf(EMapObjectType npc) {
  for (UIPanel_NpcMenu* menu : Screens().GetShowingPanels<UIPanel_NpcMenu>())
    if (menu->_mapObjectType == npc) return menu;
  return nullptr;
}

// Whether a screen, a popup or a box lies in front of a panel.
bool IsCovered(const UIPanel_Base& panel) {
  // Panels under one parent are drawn by sibling index, the higher one in front. A panel is not
  // above its own index, so it does not cover itself.
  return std::ranges::any_of(Screens().GetShowingPanels<UIPanel_Base>(), [&panel](const UIPanel_Base* other) {
    return !other->IsBackdrop() && other->object().Parent() == panel.object().Parent() &&
           other->object().SiblingIndex() > panel.object().SiblingIndex();
  });
}

// Gives a lookup instead of a button, because PointAtAnswer asks the menu anew in each frame. The
// id is copied into it, so it may outlive this call.
auto ButtonOf(int32_t quest_id) {
  return [quest_id](const UIPanel_NpcMenu& menu) { return menu.FindQuestButton(quest_id); };
}

void MarkNewQuest(int32_t quest_id, bool show) {
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNpcQuestNew(quest_id, show));
}

}  // namespace

// Chooses one quest per round and waits for its guide to return before choosing again; a change of
// mind therefore takes effect when the running guide ends.
Task<> Guide::PlayStateHelper_GoToNpc_ForQuest(float period) {
  while (HeroOrNull()) {
    co_await Seconds(period);
    if (_quest_for_tracking && WasPaid(_quest_for_tracking->_key)) _quest_for_tracking = nullptr;
    if (IsInDungeon()) continue;

    // What the player has asked for comes first, then what waits to be paid. Who has left without taking it has changed
    // his mind.
    const QuestRecord unpaid = FirstBegunQuest(true), running = FirstBegunQuest(false);
    // This is the default: a reward that waits goes before a quest still running. The tracked
    // quest may replace it below.
    QuestRecord followed = unpaid ? unpaid : running;
    // A tracked quest that has begun takes the place of the default. One not yet begun silences
    // the other guides while the hero runs or its giver's menu is open; otherwise the default
    // stands.
    if (const Quest* asked = _quest_for_tracking; asked && HasBegun(asked->_key))
      followed = TheHero().GetNpcQuest(asked->_key);
    else if (asked && (IsRunningTo() || OpenMenuOf(asked->_quest_npc)))
      followed = nullptr;
    if (OfferToAnnounce(TheHero())) {
      // The old routine is stopped first, so that two rounds don't announce side by side. With a
      // quest to follow, the new one is merely marked, since two directions at once would compete;
      // with none, its guide is awaited.
      _routine_new.Stop();
      _routine_new = StartRoutine(PlayStateHelper_GoToNpc_ForNew(processGuide && followed));
      if (processGuide && !followed) co_await _routine_new;
    }
    if (!processGuide || !followed) continue;
    if (followed->is_complete)
      co_await PlayStateHelper_GoToNpc_ForReward(followed);
    else
      co_await PlayerStateHelper_CompleteChecker(followed);
  }
}

// ---- Pointing at people ----

void Guide::ShowDirection(EMapObjectType npc) {
  _panel_questguide->Show();
  _panel_questguide->SetTarget(npc);
  _panel_questguide->ShowGoToNpc();
}

// For as long as the menu has what `target` gives.
Task<> Guide::PointAtAnswer(EMapObjectType npc, InMenu target, Condition may_point) {
  // Ties hiding the finger to the end of this scope. The guide is tested because it may be gone by
  // the time the lock lets go.
  const Lock finger([guide = Ref(this)](bool is_held) {
    if (guide && !is_held) guide->HideFinger(kOnAnswer);
  });
  // Looked up once: if this menu isn't open, the loop doesn't start and the caller goes on at
  // once.
  const Ref<UIPanel_NpcMenu> menu = OpenMenuOf(npc);
  for (; menu && menu->IsShow() && target(*menu); co_await NextFrame())
    may_point() && !IsCovered(*menu) ? ShowFinger(kOnAnswer, &target(*menu)->object()) : HideFinger(kOnAnswer);
}

// Works in two stages over two calls. With the HUD in view it shows the direction until the HUD
// goes or the matter is settled; the next call, with the menu open, points at the answer.
Task<> Guide::LeadToNpc(EMapObjectType npc, InMenu target, Condition is_over) {
  if (!IsHudVisible()) co_return co_await PointAtAnswer(npc, std::move(target), [] { return true; });
  ShowDirection(npc);
  co_await Until([&] { return !IsHudVisible() || is_over(); });
  _panel_questguide->Hide();
}

Task<> Guide::PlayStateHelper_GoToNpc_ForProgress(QuestRecord record) {
  const Quest* quest = record ? Table_NpcQuest::GetItem(record->quest_id) : nullptr;
  if (!quest || !IsInVillage() || !TheHero().tutorial_complete) co_return;
  // The lambda may hold `quest` by reference, as this coroutine stays suspended, and its locals
  // alive, until LeadToNpc returns.
  co_await LeadToNpc(quest->_complete_npc, ButtonOf(quest->_key), [&] { return HasCompleted(quest->_key); });
}

// Unlike the guide for progress, this one doesn't wait for the end of the tutorial, so a reward is
// pointed at during the missions too.
Task<> Guide::PlayStateHelper_GoToNpc_ForReward(QuestRecord record) {
  const Quest* quest = record ? Table_NpcQuest::GetItem(record->quest_id) : nullptr;
  if (!quest || !IsInVillage()) co_return;
  co_await LeadToNpc(quest->_reward_npc, ButtonOf(quest->_key), [&] { return WasPaid(quest->_key); });
}

Task<> Guide::PlayStateHelper_GoToNpc_ForNew(bool only_marks) {
  constexpr int32_t kFirstMainQuest = 4010;
  const QuestOffer* offer = OfferToAnnounce(TheHero());
  const Quest* quest = offer ? Table_NpcQuest::GetItem(offer->_start_quest_id) : nullptr;
  if (!quest || !IsInVillage() || (quest->_key == kFirstMainQuest && !TheHero().tutorial_complete)) co_return;
  const auto may_point = [this] { return !IsWindowUp() && TheHero().tutorial_complete; };
  const auto is_in_the_open = [this] { return IsHudVisible() && !Screens().IsShowNpcMenu(); };
  const bool leads = processGuide && !only_marks;
  // Away from the open HUD the one useful hint is the quest's button in its giver's menu, and a
  // quest that is merely marked gets none.
  if (!is_in_the_open()) {
    if (!only_marks) co_await PointAtAnswer(quest->_quest_npc, ButtonOf(quest->_key), may_point);
    co_return;
  }

  if (leads) ShowDirection(quest->_quest_npc);
  if (TheHero().tutorial_complete) MarkNewQuest(quest->_key, true);
  _panel_hud->ShowHudMenuItem(MenuItem::QuestList, true);
  const Ref<SceneObject> button = GetObjectInHud("Button_NewQuest");
  // Keeps the mark up until the quest is begun, the button goes, the controller is locked or the
  // hero starts to run. The finger comes on top of that only when leading.
  for (; IsDone(ETutorialMission::PlayerStat) && IsDone(ETutorialMission::Quest1010_Rewarded) && is_in_the_open() &&
         !HasBegun(quest->_key) && IsSeen(button) && !_panel_hud->_lock_controller && !IsRunningTo();
       co_await NextFrame())
    if (may_point() && leads) ShowFinger(kOnNewQuest, button.get());
  HideFinger(kOnNewQuest);
  MarkNewQuest(quest->_key, false);
  // When only marking, the direction on show may belong to the quest being followed, so it is left
  // alone.
  if (!only_marks && _panel_questguide->IsRunning()) _panel_questguide->Hide();
}

// Polls for a yes-or-no question five times a second, and points in every frame while one is up.
Task<> Guide::PlayStateHelper_CheckNpcQuestYes() {
  while (IsInVillage()) {
    const auto menus = Screens().GetShowingPanels<UIPanel_NpcMenu>();
    const Ref<UIPanel_NpcMenu> menu = menus.empty() ? nullptr : menus.front();
    for (; menu && menu->IsShow() && menu->IsShowYesNoMenu(); co_await NextFrame())
      if (processGuide) ShowFinger(kOnYes, menu->GetYesNoTrans().Find("Button_Yes"));
    HideFinger(kOnYes);
    co_await Seconds(0.2f);
  }
}

// ---- Pointing at goals ----

Task<> Guide::PlayerStateHelper_CompleteChecker(QuestRecord record) {
  co_await engine::EndOfFrame();
  const Quest* quest = Table_NpcQuest::GetItem(record->quest_id);
  // These three are pointed at only when the player has asked for them. The comparison is of table
  // rows by address.
  const bool is_of_missions = quest && std::set{kPantryQuest, kPurchaseQuest, kUndercroftQuest}.contains(quest->_key);
  if (!quest || (is_of_missions && quest != _quest_for_tracking)) co_return;
  // Read once for the whole call: after praying or a service has been led to, the deed is still
  // the old one, and the test for TalkTo below ends the call. The next round reads it afresh.
  const QuestStep step = NpcQuestChecker::NextStep(*quest);
  if (step.deed == QuestStep::Enter || step.deed == QuestStep::Duel)
    co_return co_await PlayStateHelper_GotoDungeon(step.stage_key, step.deed == QuestStep::Duel);
  if (step.deed == QuestStep::PrayAt && IsInVillage())
    co_await LeadToNpc(step.npc, ButtonOf(quest->_key), [&] { return HasCompleted(quest->_key); });
  if (step.deed == QuestStep::Use && IsInVillage() && TheHero().tutorial_complete) {
    // Asks for the next step again, so the guide ends as soon as the deed changes; the command
    // then becomes null, which also ends PointAtAnswer.
    const auto is_done = [quest] { return NpcQuestChecker::NextStep(*quest).deed != QuestStep::Use; };
    const auto command = [quest, is_done](const UIPanel_NpcMenu& menu) {
      return is_done() ? nullptr : menu.FindCommand(quest->_quest_type);
    };
    co_await LeadToNpc(step.npc, command, is_done);
  }
  // Whoever waits for a deed that is nobody's service would only ask for it again.
  const bool is_waiting = AimOf(quest->_quest_type) == QuestAim::Service && NpcQuestChecker::Progress(*quest) < 1;
  if (step.deed != QuestStep::TalkTo || is_waiting) co_return;
  // GuideDelivery ends once the HUD gives way to the talk, and the guide for progress then finds
  // the menu open and points inside it.
  if (quest->_quest_type == EQuestType::Item_Collect) co_await GuideDelivery(record);
  co_await PlayStateHelper_GoToNpc_ForProgress(record);
}

// Leads to who waits for what has been gathered, and points at the button that begins the talk.
Task<> Guide::GuideDelivery(QuestRecord record) {
  // The row is used untested: the caller must have found it already.
  const EMapObjectType npc = Table_NpcQuest::GetItem(record->quest_id)->_complete_npc;
  if (IsHudVisible()) ShowDirection(npc);
  for (; IsHudVisible() && !record->is_complete; co_await NextFrame())
    _panel_hud->CurrentMapObjecType() == npc ? ShowFinger(kOnWay, GetObjectInHud("Button_Action")) : HideFinger(kOnWay);
  HideFinger(kOnWay);
  _panel_questguide->Hide();
}
