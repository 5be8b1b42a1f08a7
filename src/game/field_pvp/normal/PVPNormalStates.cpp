/*
 * Takes a league match from building the arena to the return to the lobby. Enter makes the hero
 * and then the challenger's copy, adjusts their hit points, and waits until PVPSystemManager says
 * that the match has begun. Game passes messages to the hero, ticks both fighters, and asks at
 * each very slow tick whether the match is over. Result is reached either from there, with the
 * outcome already worked out, or by giving up, which hands over true so that Result sets the loss
 * itself.
 */
#include "game/field_pvp/normal/PVPNormalStates.h"

#include "core/GameOption.h"
#include "core/UtilsScene.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "data/tables/TableManager.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/EffectPreloader.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/field_pvp/AIPlayerManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/hero/Player.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/ItemTool.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/modes/Modes.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static PVPSystemManager& Match() { return PVPSystemManager::Instance(); }

// ---- Enter ----

void PVPNormalState_Enter::Enter(const StateParameters&) {
  // Without a challenger or a hero record there is nothing to build, so the way home is taken
  // before the coroutine starts.
  if (!Match()._challenger || !HeroOrNull()) return GoToVillage();
  UI().ShowLetterBox();
  StartRoutine(CoCreateObjects());
}

Task<> PVPNormalState_Enter::CoCreateObjects() {
  MakeManagers();
  Utils::CreateGameObjWithComponent<AIPlayerManager>("AIPlayerManager", _poolTrans.get());
  HitManager::Instance()->InitDamageProcessMode(HitManager::EDamageProcessMode::PVP_Normal);
  co_await ShowLoading();
  co_await BuildMap(kArena);
  co_await MakePlayer();
  co_await Advance(171 /* Calling your opponent... */);

  EffectPreloader effects(*_poolTrans, EffectPreloader::kNormalPvp);
  co_await effects.PreloadEffects();
  co_await Advance(172 /* Sharpening both blades... */);
  const Ref<AIPlayer> copy = co_await MakeCopy();
  // The copy's skills are known only once it has been made, so they are loaded apart from the
  // effects above.
  co_await effects.PreloadSkills(copy->pSkills());
  co_await SayReady(1);
  effects.GiveBack();

  // Both fighters have entered by now, and their hit points are settled before the arena and the
  // HUD show them.
  AdjustBattleHP(Me(), *copy);
  co_await ShowArena();
  UIPanel_HUD::_Instance()->ShowPVPNormalInfo();
  co_await NextFrame();
  ZoomOutFromHero();
  while (!Match()._is_begin) co_await NextFrame();
  pFsm().ChangeState(EPVPState::Game);
}

Task<> PVPNormalState_Enter::MakePlayer() {
  Player& hero = Utils::CreateGameObjWithComponent<Player>("Player", _poolTrans.get());
  hero.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
  hero.pUIHelper();
  PlaceInArena(hero, -1);
  co_await hero.Entered();
}

Task<Ref<AIPlayer>> PVPNormalState_Enter::MakeCopy() {
  const Ref<AIPlayer> copy = Match().SpawnAI_ForPVPNormal();
  PlaceInArena(*copy, 1);
  co_await copy->Entered();
  // The copy stands on side 1 and the hero on side -1, so it has to turn to -1 to face the hero.
  copy->SetDirection(-1);
  co_return copy;
}

// In this scene the hero's own status has its bonus in it, so that the bonus outlasts every refresh.
void PVPNormalState_Enter::AdjustBattleHP(Player& me, AIPlayer& aiplayer) {
  // The status is refreshed before MaxHp, so that MaxHp works with the current numbers.
  me.RefreshStatus();
  me.pStatus().MaxHp();
  HeroStatus& status = *aiplayer.pHeroStatus();
  // The flat part is rounded to a whole number, with halves going to the even one: 2.5 becomes 2
  // and 3.5 becomes 4. Both parts are added to what the copy already has, so calling this twice
  // for one copy would add them twice. MaxHp follows, to take them in.
  status._add_hp += ToInt32(RoundToEven(Constants::PvpRivalHp.Get()));
  status._hp_rate += Constants::PvpRivalHpRate.Get();
  status.MaxHp();
}

// ---- Game ----

void PVPNormalState_Game::Enter(const StateParameters&) {
  UI().HidePanel(EUIPanelType::Panel_Loading);
  UI().ShowLetterBox();
  Modes::ListenToSteering(this);
  for (const EType type : {EType::OnUseItem, EType::OnUseSkill, EType::OnBtnAction, EType::OnBtn_Portal})
    Handler::RegListner(this, type);
  // Scales the cool times of items alone, in Tick; the skills do not use it.
  _cool_time_multipler = Constants::PvpCoolTime.Get();
  PlayDungeonBGM(1);
}

void PVPNormalState_Game::OnEvent(const Msg::Base& msg) {
  switch (msg._type) {
    case EType::OnUseSkill: return Me().DoSkill(msg.As<Msg::OnUseSkill>()._quick);
    case EType::OnBtnAction: return OnBtnAction();
    case EType::OnUseItem: return OnUseItem(msg.As<Msg::OnUseItem>()._itemKey);
    case EType::OnBtn_Portal: return AskToSurrender();
    // What is left is steering, which EnteR's ListenToSteering has asked for.
    default: Modes::Steer(Me(), msg);
  }
}

void PVPNormalState_Game::OnBtnAction() {
  const MapRoom* room = Me().FindRoom();
  // Without a room, or with something other than a door at the hero, this is null and the button
  // strikes.
  const auto* door = room ? dynamic_cast<Door*>(room->GetCollisionMapObj_WithPlayer()) : nullptr;
  // An open door that is not stopped is used; a locked or stopped one gets the default blow, as if
  // no door were there.
  door && !door->pIsLock() && !door->pIsStop() ? Me().DoInteraction() : Me().DOSkillDefault();
}

// Potions and food work as in a dungeon; nothing else does.
void PVPNormalState_Game::OnUseItem(int32_t itemKey) {
  if (ItemTool::IsFoodOrPotion(itemKey)) DungeonState_Game::OnUseItem(itemKey);
}

void PVPNormalState_Game::AskToSurrender() {
  const auto answered = [this](bool gives_up) {
    if (!gives_up || !IsEnabled()) return;  // the match may have ended before the question came up
    Me().pStatus().SetHp(0);
    // Result reads the first true as giving up and sets the loss, since this way does not pass
    // through CheckPVPFinish.
    pFsm().ChangeState(EPVPState::Result, true, true);
  };
  UI().ShowMessageBox(TableManager::GetString(605 /* Give up this match? */), EMessageBoxType::ConfirmCancel,
                      Bind(this, answered));
}

void PVPNormalState_Game::Tick() {
  Me().Tick();
  AIPlayerManager::Instance()->Tick();
  ItemCoolTimeManager::Instance()->Tick(_cool_time_multipler);
}

void PVPNormalState_Game::Tick_Slow() {
  Me().Tick_Slow();
  AIPlayerManager::Instance()->Tick_Slow();
}

void PVPNormalState_Game::Tick_VerySlow() {
  Me().Tick_VerySlow();
  AIPlayerManager::Instance()->Tick_VerySlow();
  // Comes after both fighters have ticked. The end is looked for only here, so the fight can run
  // on until the next very slow tick.
  CheckPVPFinish();
}

// The hero's skills are ticked here a second time: they cool down twice as fast as the copy's.
void PVPNormalState_Game::LateTick() {
  Me()._skillmanager->Tick();
  HitManager::Instance()->LateTick();
}

void PVPNormalState_Game::CheckPVPFinish() {
  if (!Match().IsPVPNormalFinish()) return;
  // Worked out before the change of state, because Result reads the outcome as soon as it is
  // entered.
  Match().CalculatePVPNormalResult();
  pFsm().ChangeState(EPVPState::Result);
}

// ---- Result ----

// A draw is shown as a loss, for that is how the league counts it.
void PVPNormalState_Result::Enter(const StateParameters& parameters) {
  using enum PVPSystemManager::EPVPResult;
  constexpr int32_t kNobody = -1;
  StopMusic();
  LetFightersRest();
  // Must come before the outcome is read below, for after giving up nothing else has set it.
  if (parameters.Get<bool>(0)) Match().SetPVPNormalResult(Lose);
  // A win hands over the hero's team, any other outcome hands over -1, and None leaves the HUD as
  // it is.
  if (const auto result = Match().GetPVPNormalResult(); result != None)
    UIPanel_HUD::_Instance()->SetPVPNormalResult(false, result == Win ? Me().pTeam() : kNobody);

  const auto back_to_lobby = [] {
    // Set before the scene is left. GameOption is a shared instance, so the request is still there
    // when the region state looks for a panel to open.
    GameOption::Instance()._show_force_panel_on_regionstate_play = EUIPanelType::Panel_PVPLobby;
    GoToVillage();
  };
  // Leaves the result on the screen for three seconds. The callback captures nothing of this
  // state.
  engine().scheduler.CallLater(this, 3, back_to_lobby, 0, true);
}

// Nobody is ticked any more, so who was walking would tread the spot.
void PVPNormalState_Result::LetFightersRest() {
  // The input is cleared first, so that no held direction is left when the hero goes idle.
  Me().ClearInputInfo();
  if (Me().CurAnimType() == ECharacterAnimType::Walk) Me().ChangeStateIdle();
  // Copies are sent to Idle only out of a walk, so another animation, such as a fall, is not cut
  // short.
  for (const Ref<AIPlayer>& copy : AIPlayerManager::Instance()->pAiPlayers())
    if (copy->CurAnimType() == ECharacterAnimType::Walk) copy->pFsm().ChangeState(EPlayerState::Idle);
}
