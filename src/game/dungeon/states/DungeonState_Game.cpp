/*
 * Runs the stage while it is played, turning messages into orders for the hero, locks on doors or
 * a change of state. Enter decides from the previous state whether the hero arrives anew or fights
 * on where he fell, and Tick, Tick_Slow and Tick_VerySlow do nothing until the arrival has set
 * _tick_process. Entering a room locks its doors and starts a watch that opens them when the
 * monsters are gone. Reaching the goal sets clearDungeon, after which OnFrame counts down to the
 * portal and sends the hero through it once he stands there.
 */
#include "game/dungeon/states/DungeonState_Game.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/dungeon/ActionTarget.h"
#include "game/dungeon/BossEntrance.h"
#include "game/dungeon/DoorLocks.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/dungeon/TravellingGoblin.h"
#include "game/dungeon/states/DungeonState_Result.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/modes/Boasts.h"
#include "game/modes/Modes.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossMonster.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

void DungeonState_Game::Enter(const StateParameters&) {
  UI().HidePanel(EUIPanelType::Panel_Loading);
  UI().ShowLetterBox();
  for (const EType type :
       {EType::OnBtnLeft_Down, EType::OnBtnLeft_Up, EType::OnBtnRight_Down, EType::OnBtnRight_Up, EType::OnBtnAction,
        EType::OnBtnKeyPadA, EType::OnUseSkill, EType::OnUseItem, EType::OnBtn_Portal, EType::OnBtnChat,
        EType::OnChangeEndedPlayerMapRoom, EType::OnBossRoomEnter, EType::OnCharacterDie, EType::OnAchieveGoal,
        EType::OnClearDungeon, EType::OnGiveUpDungeon, EType::OnAllPlayerDied, EType::OnEscapeLastRoom,
        EType::OnReEnterBossRush})
    Handler::RegListner(this, type);
  // The same state is entered again after a fall and after a retry. A fall continues the stage in
  // place, a retry starts it over but keeps the goblin's earlier decision, and any other way in
  // asks for the goblin anew.
  const EDungeonState before = pFsm().GetPreviousStateID();
  const bool goes_on = before == EDungeonState::PlayerDead;  // where the hero fell
  if (before != EDungeonState::Retry && !goes_on) _awaits_goblin = TravellingGoblin::IsOnHisWay();
  // A goal that was reached before the hero fell, or as it fell, stays reached.
  clearDungeon = _has_asked_for_portal = false;
  // This must follow the reset above: with clearDungeon false again, OnAchieveGoal gives the hero
  // a new invincibility and starts the countdown from its full length.
  if (Run()._dungeonEndType == EDungeonEndType::Instance && DungeonClearManager::Instance()->GetIsSuccess())
    OnAchieveGoal();

  // Who goes on after a fall has not entered the stage anew, so there is no OnStageEnter and,
  // further down, no BringHeroIn.
  if (goes_on) {
    GoOnFighting();
  } else {
    PlayDungeonBGM(1);
    Handler::Broadcast(Msg::OnStageEnter(Run()._dungeonID, Run()._stage_no));
  }
  if (Run()._dungeonEndType == EDungeonEndType::Endress) StartRoutine(CoCheckStageClear());
  StartRoutine(CoShowBoastMessage());
  if (QvClient* realtime = QvClient::Instance()) {
    realtime->PlayerEvent_UpdateLocationForFriend();
    if (Run()._dungeonType == EDungeonType::Field) realtime->FieldChannel_Join(Run()._dungeonID, Run()._stage_no);
  }
  if (!goes_on) BringHeroIn();
  Inventory::Instance().BatchSelectionMode = false;
  UI().ShowPanel(EUIPanelType::Panel_PlayerProperty);
  ShowMenu();
}

void DungeonState_Game::Exit() {
  DungeonState::Exit();
  // Normal speed is restored here so that a time scale set during play doesn't carry over into the
  // next state.
  if (TimeScaler* time = TimeScaler::Instance()) {
    time->DefaultTimeScale(1);
    time->Set_AtDefalut();
  }
}

// A boss who was still greeting the hero goes back to its place, and begins anew.
void DungeonState_Game::GoOnFighting() {
  const auto& bosses = MonsterManager::Instance()->pBosses();
  Monster* boss = bosses.empty() ? nullptr : bosses.front().get();
  // Without a living boss in the hero's own room the usual music of the stage is played, even if a
  // boss waits elsewhere.
  if (!boss || boss->IsDied() || boss->pRoomID() != Me().pRoomID()) return PlayDungeonBGM(1);
  // A boss that is no BossMonster has no greeting to repeat, so it counts as already fighting and
  // gets its music at once.
  auto* greeting = dynamic_cast<BossMonster*>(boss);
  if (!greeting || greeting->IsFighting())
    return GameSoundManager::Instance().PlayMusic(Run()._bgm_boss, 0.5f, true, 0, true);
  greeting->StopAI();
  StartRoutine(CoEnterBoss({}, Run()._bossType));
}

// Into a field it runs from the left; into a dungeon it is warped.
void DungeonState_Game::BringHeroIn() {
  const bool is_field = Run()._dungeonType == EDungeonType::Field;
  if (is_field) {
    // In a field the ticks start together with the run; in a dungeon a first entry leaves them off
    // until BeginToPlay, a second later.
    _tick_process = true;
    const Vec2 start = Map::Instance()->GetPos(Me().pRoomID(), 3);
    // The hero is put 4 units to the left of cell 3 and runs to that cell.
    Me().SetPos(start - Vec2{4, 0});
    Me().RunToPos(start);
    CameraManager::Instance()->FollowPlayer();
  } else {
    Me().ChangeStateLoginWarp();
  }
  engine().scheduler.CallLater(this, is_field ? 2 : 1, [this] { BeginToPlay(); });
}

void DungeonState_Game::BeginToPlay() {
  // Nothing here sets this back to false, so after a fall or a retry the ticks go on at once.
  _tick_process = true;
  UI().ShowPanel(EUIPanelType::Panel_SmartTutorial);
}

void DungeonState_Game::ShowMenu() {
  using Item = UIPanel_HUD::EHudMenuItem;
  if (!TheHero().tutorial_complete) return ShowMenuOfTutorial();
  UIPanel_HUD* hud = UIPanel_HUD::_Instance();
  // The items are walked by number, so one that is added to the enum after QuestList would be left
  // as it is. A missing HUD ends the loop before its first round.
  for (int32_t number = 0; hud && number <= static_cast<int32_t>(Item::QuestList); ++number) {
    const auto item = static_cast<Item>(number);
    hud->ShowHudMenuItem(item, item != Item::Event && item != Item::Pass && item != Item::GuideMission);
  }
}

// The tracks that many stages share stay in the background.
void DungeonState_Game::PlayDungeonBGM(float delay) {
  CallLater("PlayDungeonBGM", delay, [] {
    // The track is read when the delay is over, not when the music is asked for, so it is that of
    // the run at that moment.
    const sound music = Run()._bgm_nor;
    if (music == sound::None) return;
    const bool is_common = music == sound::BGM_Dungeon_Common || music == sound::BGM_Field_Common;
    GameSoundManager::Instance().PlayMusic(music, is_common ? 0.2f : 0.4f, true, is_common ? 5 : 1);
  });
}

Task<> DungeonState_Game::CoCheckLevelUpTutorial() {
  // Both conditions must hold in the same check: a level gained while the NPC menu is open is
  // explained only after the menu has closed.
  co_await Until([] { return TheHero().stat->level > 1 && !UI().IsShowNpcMenu(); });
  const auto overlay = co_await UI().GetPanel<UIPanel_Tutorial>(EUIPanelType::Panel_Tutorial);
  overlay->Show();
  overlay->StartScene_1600_LevelUp();
}

Task<> DungeonState_Game::CoShowBoastMessage() {
  return CoShowBoasts(Boasts::ShowNextFind, [] { return GlobalData::Instance()._boast_data.empty(); });
}

Task<> DungeonState_Game::CoShowBoastReinforceMessage() {
  return CoShowBoasts(Boasts::ShowNextReinforcement,
                      [] { return GlobalData::Instance()._boast_reinforce_data.empty(); });
}

// Both functions are taken by value so that they live in the coroutine's frame. The callers return
// the task at once, and references to their temporaries would dangle at the first wait.
Task<> DungeonState_Game::CoShowBoasts(std::function<bool()> show_next, std::function<bool()> is_none_left) {
  for (;;) {
    show_next();
    // The list is looked at after one boast has been taken from it: with more to come the next
    // follows in a second, otherwise in 20. A boast that arrives during the long wait may thus be
    // up to 20 seconds late. The loop has no end of its own.
    co_await Seconds(is_none_left() ? 20 : 1);
  }
}

// ---- Ticks ----

void DungeonState_Game::Tick() {
  if (!_tick_process || !Player::Instance()) return;
  Me().Tick();
  PetManager::Instance()->Tick();
  MonsterManager::Instance()->Tick();
  MapObjectManager::Instance()->CountDownSounds(engine().clock.frame_time);
  DropItemManager::Instance()->Tick();
}

void DungeonState_Game::Tick_Slow() {
  if (!_tick_process || !Player::Instance()) return;
  ShowNameBetweenFights();
  Me().Tick_Slow();
  PetManager::Instance()->Tick_Slow();
  MonsterManager::Instance()->Tick_Slow();
}

// In a crowd of monsters the player knows whose hero it is.
void DungeonState_Game::ShowNameBetweenFights() {
  const MapRoom* room = Me().FindRoom();
  if (!room || Together::IsOn() || Me().GetCurrentStatePlayer() == EPlayerState::LoginWarp) return;
  // For a room without monsters all_of is true, so there the name is shown as well.
  Me().ShowNameText(std::ranges::all_of(room->pMonsters(), &Monster::IsDied_EnterPortal));
}

void DungeonState_Game::Tick_VerySlow() {
  if (!_tick_process || !Player::Instance()) return;
  Me().Tick_VerySlow();
  PetManager::Instance()->Tick_VerySlow();
  MonsterManager::Instance()->Tick_VerySlow();
}

// The hero's skills are ticked here a second time: in a dungeon they cool down twice as fast.
void DungeonState_Game::LateTick() {
  // Unlike the other ticks, this one doesn't ask for _tick_process, so cooldowns and hits are also
  // handled while the hero is still arriving.
  Me()._skillmanager->Tick();
  HitManager::Instance()->LateTick();
  ItemCoolTimeManager::Instance()->Tick(1);
  NetPlayerManager::Instance()->Tick();
}

// ---- Events ----

void DungeonState_Game::OnEvent(const Msg::Base& msg) {
  using Ending = DungeonState_Result::EType;
  // Orders come first, and only a message that TakeOrder declines reaches the switch. Were
  // Modes::Steer to claim one of the types below, its case here would no longer run.
  if (TakeOrder(msg)) return;
  switch (msg._type) {
    case EType::OnChangeEndedPlayerMapRoom:
      return OnChangeEndedPlayerMapRoom(msg.As<Msg::OnChangeEndedPlayerMapRoom>()._roomID_2);
    case EType::OnBossRoomEnter: StartRoutine(CoEnterBoss({}, Run()._bossType)); return;
    case EType::OnCharacterDie: return OnCharacterDie(msg.As<Msg::OnCharacterDie>()._character);
    case EType::OnAchieveGoal: return OnAchieveGoal();
    case EType::OnClearDungeon: return pFsm().ChangeState(EDungeonState::Result, false, Ending::Clear);
    case EType::OnGiveUpDungeon: return pFsm().ChangeState(EDungeonState::Result, false, Ending::GiveUp);
    case EType::OnAllPlayerDied: return OnAllPlayerDied();
    case EType::OnEscapeLastRoom:
      // Outside a tower, leaving the last room changes nothing here.
      if (Run().IsTower()) pFsm().ChangeState(EDungeonState::NextLevel, false);
      return;
    // The flag is set before the change of state so that it already holds when Result is entered.
    case EType::OnReEnterBossRush: Run()._isReEnter = true; return pFsm().ChangeState(EDungeonState::Result, false);
    default: return;
  }
}

bool DungeonState_Game::TakeOrder(const Msg::Base& msg) {
  Player& hero = Me();
  switch (msg._type) {
    case EType::OnBtnAction: OnBtnAction(); break;
    case EType::OnBtnKeyPadA: hero.DOSkillDefault(); break;
    case EType::OnUseSkill: hero.DoSkill(msg.As<Msg::OnUseSkill>()._quick); break;
    case EType::OnBtnChat: hero.pUIHelper().ShowPartyChatKeyboard(); break;
    case EType::OnUseItem:
      // The effect is shown only for an item that was really used. A refused one still counts as a
      // taken order, since the message was meant for the hero.
      if (const int32_t item = msg.As<Msg::OnUseItem>()._itemKey; OnUseItem(item)) hero.ShowUseItemEffect(item, false);
      break;
    case EType::OnBtn_Portal:
      if (Together::IsOn() && !Together::Room().VerifyPartyMarster())
        Tell(156 /* Only the party leader can open the portal. */);
      else
        LeaveRunThen(Bind(&hero, &Player::DoCreatePortal), true);
      break;
    // The left and right buttons have no case of their own, so they end up here, and Steer's
    // answer decides whether the message was an order.
    default: return Modes::Steer(hero, msg);
  }
  return true;
}

MapObject* DungeonState_Game::WhatHeroStandsAt() {
  const MapRoom* room = Map::Instance()->FindRoom(Me().pRoomID());
  return room ? room->GetCollisionMapObj_WithPlayer() : nullptr;
}

void DungeonState_Game::OnBtnAction() {
  // With nothing at hand, or something that doesn't call for action, the button strikes with the
  // default skill, just like OnBtnKeyPadA.
  CallsForAction(WhatHeroStandsAt()) ? Me().DoInteraction() : Me().DOSkillDefault();
}

// ---- Deaths ----

void DungeonState_Game::OnAllPlayerDied() { pFsm().ChangeState(EDungeonState::PlayerDead, false); }

// Whoever has won no longer dies of what still burns.
static void EndWounds(Player& hero) {
  for (const EBufType wound : {EBufType::Blood, EBufType::Burn, EBufType::Poison})
    for (const std::string& key : hero.pBuffs().Remove_WithType(wound)) Together::TellBuffGone(hero, key);
}

// A living monster tells its death too when it is only cleared away; that is no kill.
void DungeonState_Game::OnCharacterDie(Character* character) {
  // The cast below relies on this test of the type.
  if (!character || character->pEntityType() != EEntityType::Monster) return;
  const auto& monster = static_cast<Monster&>(*character);
  const MonsterStatus& status = monster.pStatus();
  if (!monster.IsDied()) return;
  // This comes before the test for a boss, so a boss that belongs to a quest counts for the quest
  // and still ends the fight.
  if (status.IsOfOwnQuest()) {
    const int32_t quest = status._questId;
    TheHero().NpcQuest_KillMonster(quest);
    // The callback captures just the number of the quest, because the monster and its status may
    // be gone by the time the answer arrives.
    WebClientController::NpcQuest_KillMonster(quest, status._tableInfo->_key, [quest](float progress) {
      Handler::Broadcast(Msg::OnUpdateNpcQuest(0, quest, 0, progress));
    });
  }
  if (status.MonsterType() != EMonsterType::Boss) return;
  EndWounds(Me());
  StartRoutine(CoAfterBoss());
}

Task<> DungeonState_Game::CoAfterBoss() {
  co_await Seconds(Run()._dungeonType == EDungeonType::BossRush ? 1 : 3);
  // The room is looked up after the wait, so the doors that open are those of the room where the
  // hero is by then.
  if (MapRoom* room = Map::Instance()->GetRoom(Me().pRoomID())) room->UnLockDoor();
  StopMusic();
  co_await RealSeconds(1);
  GameSoundManager::Instance().PlayMusic(Run()._bgm_nor);
}

// ---- Doors ----

void DungeonState_Game::OnChangeEndedPlayerMapRoom(int32_t roomID) {
  MapRoom* room = Map::Instance()->FindRoom(roomID);
  if (!room) return;
  // Monsters that are already gone but still listed lock the doors too; the watch started below
  // then finds nobody left and opens them again.
  if (!room->pMonsters().empty())
    for (Door* door : room->pDoors()) door->Lock(true);
  // Just one room is watched at a time, so the watch on the previous room ends before the new one
  // begins. The job is kept in a member because it has to outlast this state while the hero lies
  // dead.
  _release.Stop();
  _release = engine().scheduler.Run(Segment::Frame, this, CoCheckRelease(room));
}

Task<> DungeonState_Game::CoCheckRelease(Ref<MapRoom> room) {
  const auto is_left_to_fight = [](const Monster* monster) { return !monster->IsGone(); };
  // This is noted before the wait, since afterwards nobody is left to count. It keeps the goblin
  // from turning up in a room that was already empty when the hero came in.
  const bool has_fought = room && std::ranges::any_of(room->pMonsters(), is_left_to_fight);
  while (room && std::ranges::any_of(room->pMonsters(), is_left_to_fight)) co_await NextFrame();
  // The room can vanish during a wait, so it is tested in each round and once more here before its
  // doors are touched.
  if (!room) co_return;
  const bool wants_key = room->pIsLastRoom() && Run()._isSpawnLockDoor;
  // Not each door opens: one that the rule for cleared rooms keeps shut, for instance for want of
  // a key, stays locked unless it leads to work that is left.
  for (Door* door : room->pDoors())
    if (OpensInClearedRoom(room->pID(), room->pIsExtra(), door->pLinkedRoomID(), wants_key) || LeadsToWorkLeft(*door))
      door->Lock(false);
  // The goblin stays awaited until CoTurnUpIn reports success, so a failed try is repeated in the
  // next room that is cleared by fighting. Boss rooms and the time after the goal are left out.
  if (_awaits_goblin && has_fought && !clearDungeon && !room->pIsBoss())
    _awaits_goblin = !co_await TravellingGoblin::CoTurnUpIn(room);
}

// ---- The way out ----

// Only a run that ends with its goal comes here, so the hero is safe for the rest of it: nobody falls after a victory.
void DungeonState_Game::OnAchieveGoal() {
  // The exchange gives the buff only at the first call after Enter. The lines below run at each
  // call, so a goal that is told again restarts the countdown.
  if (!std::exchange(clearDungeon, true)) Together::AddBuff(Me(), EBufType::Bf_Invincibility, {}, Me());
  _has_asked_for_portal = false;
  curTimeAfterClearDungeon = GameOption::Instance()._isAutoBattle ? 4 : 10;
  EndWounds(Me());
}

// Who trades, or is asked whether to open something, may take his time.
void DungeonState_Game::OnFrame() {
  // While the hero is in an interaction the countdown stands still and keeps the time it had.
  if (clearDungeon && Me().GetCurrentStatePlayer() != EPlayerState::Interaction) CountDownToPortal();
  const MapObject* here = WhatHeroStandsAt();
  if (!here || here->pType() != EMapObjectType::Portal || Me().IsDied_EnterPortal()) return;
  // Who opens or uses the portal may still be asked whether to go.
  const EPlayerState state = Me().GetCurrentStatePlayer();
  // The state is read after CountDownToPortal, which may just have made the hero open the portal;
  // an older value could send him in at once.
  if (state == EPlayerState::CreatePortal || state == EPlayerState::Interaction) return;
  // Walking into a portal before the goal is reached counts as giving up.
  Me().ChangeStateEnterPortal(clearDungeon ? EPortalEndType::Clear : EPortalEndType::GiveUp);
}

// Nobody is taken home before he has searched what a quest sends him for. A chest isn't worth the victory.
static bool IsAnythingLeftToSearch() {
  return std::ranges::any_of(Map::Instance()->pRooms(), [](const auto& room) { return room && HoldsQuestFind(*room); });
}

// In the first quest the time never runs out: the tutorial teaches the portal.
void DungeonState_Game::CountDownToPortal() {
  // The remaining time isn't touched here, so the countdown goes on from where it stopped once the
  // search is over. After the portal has been asked for, the search no longer matters.
  if (!_has_asked_for_portal && IsAnythingLeftToSearch()) return DungeonManager::Instance()->SetCountDown(-1);
  if (Run()._dungeonID != DungeonInfo::kTutorialDungeon) curTimeAfterClearDungeon -= engine().clock.frame_time;
  // The exchange stands last so that the flag is set only if the portal is really opened. With
  // 0.01 seconds left and a frame of 0.02 the time falls to -0.01; a hero at a door keeps the flag
  // false, and the next frame tries again. Once set, it prevents a second portal.
  if (curTimeAfterClearDungeon <= 0 && !Me().IsDoor() && !std::exchange(_has_asked_for_portal, true))
    Me().ChangeStateCreatePortal();
  DungeonManager::Instance()->SetCountDown(_has_asked_for_portal ? -1 : curTimeAfterClearDungeon);
}
