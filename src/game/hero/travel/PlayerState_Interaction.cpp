/*
 * Finds what the hero stands at and sends it down one of three paths: things, doors or the exit
 * portal. Enter does the choosing, and each path ends by going to another state, at once or after
 * an answer from the player or the party's room. Exit cleans up however the state was left, and
 * completes the quest if _isDone was set before. Waiting paths can be cut short by OnEvent, so
 * code that runs after a wait or a use must reckon with a state that is already over.
 */
#include "game/hero/travel/PlayerState_Interaction.h"

#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/travel/MapObjectUses.h"
#include "game/hero/travel/QuestProbe.h"
#include "game/items/ItemTool.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/npc/people/UIPanel_DungeonNpc_GoblinShop.h"
#include "ui/stages/UIPanel_AskEnterBossRush.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

void PlayerState_Interaction::Enter(const StateParameters& parameters) {
  // Both clicks are used up here, so neither is still pending when the next state starts.
  _player->_isClickedInteraction = _player->_isClickedCreatePortal = false;
  manualInteractive = parameters.Get<bool>(0);
  _isDone = false;
  Handler::RegListner(this, EType::OnDamaged);
  Handler::RegListner(this, EType::OnUsedItem);

  _mapObj = Room() ? Room()->GetCollisionMapObj_WithPlayer() : nullptr;
  // A thing without a table row counts as nothing, because the uses read their lines and sounds
  // from the row without testing it.
  if (!_mapObj || !_mapObj->pTableInfo()) return FindNothing();
  switch (_mapObj->pType()) {
    case EMapObjectType::Door_Up:
    case EMapObjectType::Door_Down:
    case EMapObjectType::Door_Inside:
    case EMapObjectType::Door_Outside:
    case EMapObjectType::Door_Boss_Boss:
    case EMapObjectType::GoldenDoor_Opened: return UseDoor(dynamic_cast<Door&>(*_mapObj));
    case EMapObjectType::Portal: return UsePortal();
    case EMapObjectType::DungeonNpc_GoblinShop: StartRoutine(Trade()); return;
    default: AsksBeforeUse(*_mapObj) ? void(StartRoutine(AskBeforeUse())) : Use();
  }
}

void PlayerState_Interaction::Exit() {
  HeroState::Exit();
  // Ends a talk with the goblin that is still open when something else moves the hero out of this
  // state.
  UIPanel_DungeonNpc_GoblinShop::BreakOff();
  Handler::Broadcast(Msg::HideActionProgress());
  Together::Tell(&RoomSender::Add_RP_InteractionIcon, false);
  // Use sets _isDone before it leaves, so a thing that was asked about but refused completes no
  // quest.
  if (_isDone && _mapObj) CompleteQuestProbe(*_mapObj);
}

void PlayerState_Interaction::OnEvent(const Msg::Base& msg) {
  // Neither a blow nor an item may send the hero to Idle any more once this holds.
  if (_player->IsDied_EnterPortal()) return;
  if (msg._type == EType::OnDamaged && msg.As<Msg::OnDamaged>()._target == _player) Go(EPlayerState::Idle);
  if (msg._type == EType::OnUsedItem) {
    const auto* item = Table_Item_Base::GetItem(msg.As<Msg::OnUsedItem>()._itemKey);
    // Items that can't go into a quick slot, or have no row in the table, don't interrupt.
    if (item && ItemTool::IsAbleToRegQuickSlot(*item)) Go(EPlayerState::Idle);
  }
}

// ---- Things ----

void PlayerState_Interaction::FindNothing() {
  // Each of the nine entries is equally likely, so the hero stays silent one time in nine.
  constexpr int32_t kRemarks[] = {462, 463, 464, 465, 466, 467, 468, 0, 470};  // "Nothing here." and the like; 0: none
  if (const int32_t remark = kRemarks[engine().random.Below(std::size(kRemarks))])
    UIPanel_Log::Monologue(TableManager::GetString(remark));
  Go(EPlayerState::Idle);
}

void PlayerState_Interaction::Use() {
  // Tested again, since Use also runs after a question, long after Enter looked the thing up.
  const bool is_searched = _mapObj && UseMapObject(*_player, *_mapObj);
  // The state was left during the use, when _isDone was still false, so Exit completed no quest
  // and it has to be done here. Going to Idle now would override the state that took over.
  if (!IsCurrent()) {  // a curse has struck
    if (is_searched && _mapObj) CompleteQuestProbe(*_mapObj);
    return;
  }
  _isDone = is_searched;
  Go(EPlayerState::Idle);
}

Task<> PlayerState_Interaction::AskBeforeUse() {
  if (auto* thing = dynamic_cast<AvailableInterativeMapObject*>(_mapObj.get())) thing->_isAsked = true;
  Job<bool> answer;
  UIManager::PopupMessageBox(TableManager::GetString(1972 /* Open it? */), EMessageBoxType::ConfirmCancel,
                             engine::Finisher(answer));
  // Waits until the message box is answered; the thing is not touched before that.
  const bool is_confirmed = co_await answer;
  is_confirmed ? Use() : Go(EPlayerState::Idle);
}

// The hero stays with the goblin until the talk is over, also with a burn that still hurts.
Task<> PlayerState_Interaction::Trade() {
  // From here on neither blows nor items reach OnEvent.
  Handler::RemoveListner(this);
  co_await UIPanel_DungeonNpc_GoblinShop::CoMeet({}, _mapObj);
  Go(EPlayerState::Idle);
}

// ---- Doors ----

void PlayerState_Interaction::UseDoor(Door& door) {
  const auto turn_away = [this](int32_t remark) {
    UIPanel_Log::Monologue(TableManager::GetString(remark));
    Go(EPlayerState::Idle);
  };
  // The order matters: a door that is stopped is turned down before Unlock could spend the key on
  // it.
  if (door.pIsStop() || !Unlock(door)) return turn_away(471 /* It's barred from the other side */);
  const bool leads_nowhere = door.pLinkedRoomID() == -1;
  // In a boss rush the panel decides what comes next, so the hero stays in this state while it
  // loads and is shown.
  if (leads_nowhere && DungeonInfo::Instance()._dungeonType == EDungeonType::BossRush)
    return Detach(ShowAskBossRushPanel());
  // In the last room a door without a linked room is a way onward, not a dead end.
  if (leads_nowhere && !Room()->pIsLastRoom()) return turn_away(472 /* A dead end */);

  // A key spent above is not lost if the party isn't ready: the door has been unlocked and needs
  // none at the next try.
  if (Together::IsOn() && !IsPartyReadyAt(door)) return Go(EPlayerState::Idle);
  const MonsterManager* monsters = MonsterManager::Instance();
  // Only a boss door used from outside the boss's room, with bosses present, takes this way. From
  // inside the same door is used like any other.
  if (door.pType() == EMapObjectType::Door_Boss_Boss && !Room()->pIsBoss() && monsters && !monsters->pBosses().empty())
    Go(EPlayerState::AskBossDoor, Ref<Door>(&door));
  else if (!Together::Tell(&RoomSender::Add_RP_Door, door.pRoomID(), door.pCellID()))  // the room answers with DoDoor
    Go(EPlayerState::Door, Ref<Door>(&door));
}

// Spends the run's key if the door is locked; false if there is none.
bool PlayerState_Interaction::Unlock(Door& door) {
  constexpr int32_t kDoorKeyItem = 999;
  if (!door.pIsLock()) return true;
  DungeonInfo& run = DungeonInfo::Instance();
  // Has to come before the exchange below, which takes the key. With _isSpawnLockDoor set, a
  // locked door to room 5 stays shut and the key is kept, while one linked to -1 may use it.
  if (run._isSpawnLockDoor && door.pLinkedRoomID() != -1) return false;  // a tower's key is for the next floor
  if (!std::exchange(run._haveDoorKey, false)) return false;
  door.Lock(false);
  _player->ShowUseItemEffect(kDoorKeyItem, true);
  Handler::Broadcast(Msg::OnChangedDoorKeyCount());
  return true;
}

// Says who holds the party up, if anybody does.
bool PlayerState_Interaction::IsPartyReadyAt(const Door& door) const {
  // Half a cell and a whole one, measured along x only, so a difference in height doesn't count.
  constexpr float kNear = MapRoom::CELL_HALF_WIDTH + MapRoom::CELL_WIDTH;
  // The only refusal that is given without a message.
  if (DungeonInfo::Instance()._roomId != _player->pRoomID()) return false;
  const auto objects = [&](int32_t text, const auto& holds_up) {
    const bool is_held_up = std::ranges::any_of(NetPlayerManager::All(), [&](const auto& member) {
      return !member->IsDied_EnterPortal() && holds_up(*member);
    });
    if (is_held_up) Tell(text);
    return is_held_up;
  };
  const auto is_far = [&](const NetPlayer& member) {
    return std::abs(member.GetPosV2().x - door.GetPosV2().x) > kNear;
  };
  // The tests stop at the first that fails, so at most one reason is told. Members for whom
  // IsDied_EnterPortal holds are passed over in each test, and with nobody left to check the party
  // is ready.
  return !objects(473 /* Everyone has to stand by the door */, is_far) &&
         !objects(474 /* Someone can't move */, std::mem_fn(&NetPlayer::IsCC)) &&
         !objects(475 /* Someone is still busy */, std::not_fn(&NetPlayer::IsIdle));
}

Task<> PlayerState_Interaction::ShowAskBossRushPanel() {
  constexpr auto kType = EUIPanelType::Panel_AskEnterBossRush;
  co_await UIManager::Instance()->ShowPanel(kType);
  const auto panel = co_await UIManager::Instance()->GetPanel<UIPanel_AskEnterBossRush>(kType);
  // Without the panel no answer would ever come, so the hero is released at once.
  if (!panel) co_return _player->ChangeStateIdle();
  panel->Init(true, Bind(this, [this](bool enter) {
                if (_player->IsDied_EnterPortal()) return;
                enter ? Handler::Broadcast(Msg::OnReEnterBossRush()) : Go(EPlayerState::Idle);
              }));
}

// ---- The exit portal ----

// Works out how the run ends if the hero leaves it now.
static EPortalEndType EndOfRun() {
  if (!Scene_Base::Is<Scene_Dungeon>()) return EPortalEndType::ForceGotoVillage;
  const DungeonClearManager* score = DungeonClearManager::Instance();
  switch (DungeonInfo::Instance()._dungeonEndType) {
    case EDungeonEndType::None: return EPortalEndType::None;
    case EDungeonEndType::Instance:
      // Without a score the run counts as given up, not as cleared.
      return score && score->GetIsSuccess() ? EPortalEndType::Clear : EPortalEndType::GiveUp;
    case EDungeonEndType::Raid1: return EPortalEndType::ForceGotoVillage;
    default: return EPortalEndType::GiveUp;
  }
}

// Words what the player is asked before leaving; empty where nothing is at stake.
static std::string QuestionAtPortal() {
  const auto text = [](int32_t key, const auto&... arguments) { return TableManager::GetString(key, arguments...); };
  const DungeonInfo& run = DungeonInfo::Instance();
  // Comes before the end type, so a boss rush asks its own question however it ends.
  if (run._dungeonType == EDungeonType::BossRush) return text(1971 /* Leave the parade? */);
  switch (run._dungeonEndType) {
    case EDungeonEndType::Infinite_Instance:
    case EDungeonEndType::Timelimit_Instance: {
      const int32_t floor = TheHero().tomb_dungeon->GetStartLevelInMaxGroup();
      return text(476 /* Leave the tower? */) + "\n" + text(477 /* Next time you start from {0} */, floor) + "\n" +
             text(478 /* You keep what you found */) + "\n\n" + text(479 /* Walk back? */);
    }
    case EDungeonEndType::Infinite_Weekly_Instance:
      return text(480 /* Leave the catacomb? */) + text(481 /* Next time you start from {0} */, 1) + "\n" +
             text(482 /* You keep what you found */) + "\n\n" + text(483 /* Walk back? */);
    default: return {};
  }
}

void PlayerState_Interaction::UsePortal() {
  const DungeonInfo& run = DungeonInfo::Instance();
  // Opened in the usual way, the portal of a plain dungeon asks nothing and holds no vote. An
  // Instance run still gets its Clear or GiveUp, while others go straight to the village.
  if (run._dungeonType == EDungeonType::Dungeon && !manualInteractive) {
    const bool has_result = run._dungeonEndType == EDungeonEndType::Instance;
    return _player->ChangeStateEnterPortal(has_result ? EndOfRun() : EPortalEndType::ForceGotoVillage);
  }
  std::string question = QuestionAtPortal();
  if (question.empty()) return ReturnToVillage();
  UIManager::PopupMessageBox(std::move(question), EMessageBoxType::ConfirmCancel,
                             Bind(this, &PlayerState_Interaction::OnPortalAnswer));
}

void PlayerState_Interaction::OnPortalAnswer(bool leave) {
  if (_player->IsDied_EnterPortal()) return;
  if (leave) return ReturnToVillage();
  // Saying no also takes the portal away, so leaving later needs a new one.
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->DespawnPortal();
  Go(EPlayerState::Idle);
}

// A party votes first.
void PlayerState_Interaction::ReturnToVillage() {
  const EPortalEndType end = EndOfRun();
  if (!Scene_Base::Is<Scene_Dungeon>() || !Together::IsOn()) return _player->ChangeStateEnterPortal(end);
  // Only these two ends are put to the party. The hero goes back to Idle meanwhile and does not
  // enter the portal from here.
  if (end == EPortalEndType::Clear || end == EPortalEndType::GiveUp)
    Together::Tell(&RoomSender::Add_RP_StageClearAsk, static_cast<int32_t>(end));
  Go(EPlayerState::Idle);
}
