/*
 * Runs the overlay that stays on screen during play: status, skills, quests, menu, notices and the
 * minimap. One instance is kept for the engine. Show registers it for a list of messages and fills
 * the widgets for the present scene, and OnEvent hands each message to the widget or method it
 * concerns. Between messages, OnFrame looks after the controls and the countdown, and OnFixedStep
 * after values that are simply read anew. Duels reuse the same HUD with most of it put away.
 */
#include "ui/hud/UIPanel_HUD.h"

#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/graphics/Camera.h"
#include "engine/tween/Animator.h"
#include "game/commands/account/AccountCommands.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/MiniMap.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/AddFields.h"
#include "ui/hud/UIBuffIcons.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/hud/controls/UIHUD_ActionButton.h"
#include "ui/hud/controls/UIHUD_SkillButton.h"
#include "ui/hud/widgets/BoastTexts.h"
#include "ui/hud/widgets/UIFieldRecords.h"
#include "ui/hud/widgets/UIHUD_BossInfo.h"
#include "ui/hud/widgets/UIHUD_ClearInfo.h"
#include "ui/hud/widgets/UIHUD_DuelInfo.h"
#include "ui/hud/widgets/UIHUD_GuideMission.h"
#include "ui/hud/widgets/UIHUD_Party.h"
#include "ui/hud/widgets/UIHUD_Quest.h"
#include "ui/hud/widgets/UIHUD_StageInfo.h"
#include "ui/hud/widgets/UIHUD_Status.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(UIPanel_HUD);

namespace {

// Kept as a service of the engine, not as a plain static, so the instance belongs to the engine
// that runs.
struct LiveHud {
  Ref<UIPanel_HUD> instance;
};

// Show registers for each of these, and OnEvent has a case for each. A new message needs both:
// without its entry here it does not arrive, and without a case it falls through to the default.
constexpr EType kHudEvents[] = {EType::OnChangeChannel,         EType::OnNetwork_ChatMessage,
                                EType::OnChangedSkillQuick,     EType::OnHUDNotice,
                                EType::OnUpdateNpcQuest,        EType::OnBossRoomEnter,
                                EType::OnCharacterDie,          EType::OnStageEnter,
                                EType::OnStageRestart,          EType::OnStageClear,
                                EType::OnNetwork_BoastItemShow, EType::OnNetwork_BoastItemReinforceShow,
                                EType::OnNpcQuestNew,           EType::OnNetwork_FieldRecord,
                                EType::OnChangedInven,          EType::OnPlayerLevelUp,
                                EType::OnBossRoomExit};

// For the guild and for whispers a string from the table is the format, and the message is put
// into it. Other chat is written as it comes.
void WriteChat(const Msg::OnNetwork_ChatMessage& chat) {
  switch (chat.chat_group) {
    case Msg::OnNetwork_ChatMessage::Guild:
      return UIPanel_Log::WriteLogStatic(TableManager::GetString(680 /* in the guild's colour */), chat.message);
    case Msg::OnNetwork_ChatMessage::SpecificPlayer:
      return UIPanel_Log::WriteLogStatic(TableManager::GetString(679 /* in a whisper's colour */), chat.message);
    default: return UIPanel_Log::WriteLogStatic(chat.message);
  }
}

}  // namespace

// Null until a HUD has been created, so callers have to check.
UIPanel_HUD* UIPanel_HUD::_Instance() { return engine::Engine::Current().Get<LiveHud>().instance.get(); }

// ---- Life ----

void UIPanel_HUD::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  // The macro turns the names of the members into the names of the fields, so renaming a member
  // here also changes the name that a layout has to use.
  ADD_FIELDS(fields, _top, _leftTop, _rightUp, _rightTop, _status, _buffIcons, _text_server_notice, _skill_buttons,
             _action_button, aniAction, aniMoveLeft, aniMoveRight, _menu_items, _go_event, _btn_speed, _btnExitTutorial,
             questGuideCoursor, _img_player_battle, _img_player_home, _go_autobattle_on, _roulette_cooltime, townAni,
             _town_button_array, _imgStageClear, _imgStageFailed, stageClearIcon, textStageClearCountDown, _field_round,
             _go_quest_new, _text_boast_item, _you_win, _you_lose, _pvp_begin, _hud_quest, _stage_info, _clearInfo,
             _bossInfo, _pvpInfo, _pvp_normal_Info, guideMissionItem, _uifieldrecords, _party, _minimap);
}

void UIPanel_HUD::OnCreated() {
  UIPanel_Base::OnCreated();
  // A second HUD is reported and does not take the place of the first.
  if (_Instance()) {
    engine::LogError("hud", "HUD multiple instance ERROR");
  } else {
    engine().Get<LiveHud>().instance = this;
  }
  FindBadges();
  _bossInfo->Init();
  // The mode that shows the HUD brings the others back.
  for (int32_t i = 0; i < std::ssize(_menu_items); ++i) {
    const auto item = static_cast<EHudMenuItem>(i);
    // Only Town and AutoBattle start out visible.
    ShowHudMenuItem(item, item == EHudMenuItem::Town || item == EHudMenuItem::AutoBattle);
  }
}

void UIPanel_HUD::OnEnabled() { UIPanel_Log::UpdateCanvas(); }

// A finger or key that lets go while the HUD is away is not heard.
void UIPanel_HUD::OnDisabled() {
  // A side can be held by finger and by key at once. One release is sent for the side, whichever
  // of the two holds it.
  if (_btn_state.left || _key_state.left) OnPointerUp_Left();
  if (_btn_state.right || _key_state.right) OnPointerUp_Right();
  if (!_lock_controller) _key_state = {};  // a key that is still held afterwards counts anew
  pressActionButton = false;
}

void UIPanel_HUD::OnStarted() {
  UIPanel_Base::OnStarted();
  auto* hero = HeroOrNull();
  // The hero's record already tells of unread mail, so the badge need not wait for a notice.
  if (hero && hero->mail_new > 0) UpdateButtonStateByNotice(NoticeType::Mail, true);
  // The notice loop has no end of its own, so it is detached and OnStarted goes on without it.
  Detach(CoServerNotice());
  // The chat listens from the time it is loaded.
  if (UIManager* panels = UIManager::Instance()) panels->GetPanel(EUIPanelType::Panel_GlobalChat);
}

Task<> UIPanel_HUD::CoServerNotice() {
  constexpr double kAskEvery = 600;
  for (;;) {
    // The first request goes out at once, the next ones 600 seconds, or ten minutes, apart. The
    // wait is in real time, so a pause in the game does not stretch it.
    WebClientController::GetConfigFromDataDB("server_notice", Bind(this, [this](const std::string& notice) {
                                               _text_server_notice->SetText(notice);
                                               ShowServerNotice(true);
                                             }));
    co_await engine::RealSeconds(kAskEvery);
  }
}

void UIPanel_HUD::ShowServerNotice(bool show) {
  // The parent is switched, so the frame goes along with the text. An empty notice stays hidden
  // even when asked to show, which lets Show and the end of a boss fight ask without looking.
  _text_server_notice->object().Parent()->SetActive(show && !_text_server_notice->GetText().empty());
}

void UIPanel_HUD::Show() {
  UIPanel_Base::Show();
  // Registered before the early return below, so messages arrive even when there is no hero or map
  // yet.
  for (const EType type : kHudEvents) Handler::RegListner(this, type);
  // HideForDuel puts these areas away, and this brings them back.
  for (const Ref<SceneObject>& area : {_top, _leftTop, _rightUp, _rightTop}) area->SetActive(true);
  // Banners of the last stage may still be up from before the HUD was hidden.
  for (SceneObject* banner : {&_imgStageFailed->object(), &_imgStageClear->object(), &*stageClearIcon, &*_go_event})
    banner->SetActive(false);
  ShowServerNotice(true);
  Player* hero = Player::Instance();
  const auto record = GlobalData::Instance()._selected_player;
  // What follows reads the hero, the record and the map. Without one of them only the bare frame
  // is shown.
  if (!hero || !record || !Map::Instance()) return;

  _pvpInfo->object().SetActive(false);
  Update_ActionInfo(true);
  UpdateSkillSlots();
  _hud_quest->UpdateQuestList();
  _buffIcons->Show(hero);
  _clearInfo->Refresh();
  _party->OnHudShowed();
  RestoreBadges();
  ShowForMode();
  guideMissionItem->Refresh();
  // Run once by hand, so the values are right straight away and not only after the next step.
  OnFixedStep();
  ShowNpcButtonByTown();
  // Comes after ShowForMode, which shows and hides menu items by scene, so that the step of the
  // tutorial has the last word.
  if (!record->tutorial_complete) UpdateHudMenuByTutorialStep();
  UpdateFieldRoundValue();
}

void UIPanel_HUD::ShowForMode() {
  const bool is_village = IsInVillage(), is_lesson = Scene_Base::Is<Scene_Tutorial>();
  // The tutorial counts as home for the pictures, the guide mission and the notice checks, but not
  // for the Town item below, which is bright in the village alone.
  const bool is_at_home = is_village || is_lesson;
  _btnExitTutorial->SetActive(is_lesson);
  // Away from the village the item is dimmed to 0.45, not hidden.
  _menu_items[static_cast<size_t>(EHudMenuItem::Town)]->GetComponent<CanvasGroup>()->alpha = is_village ? 1 : 0.45f;
  // In a scene of another kind the pictures and the guide mission stay as they were.
  if (is_at_home || Scene_Base::Is<Scene_Dungeon>() || Scene_Base::Is<Scene_PVPNormal>()) {
    _img_player_battle->SetActive(is_at_home);
    _img_player_home->SetActive(!is_at_home);
    ShowHudMenuItem(EHudMenuItem::GuideMission, is_at_home);
  }
  if (is_at_home) StartNoticeChecks();
}

// Draws up the minimap once for each map, in a dungeon that has more than one room.
void UIPanel_HUD::ShowMiniMap() {
  // The first room stands for the map: a new map brings a new room 0, and that is how the change
  // is noticed.
  MapRoom* first = Map::Instance() ? Map::Instance()->FindRoom(0) : nullptr;
  if (_mapped_room == first) return;
  // Remembered even when no minimap is wanted, so that this work is not repeated at every fixed
  // step.
  _mapped_room = first;
  // A dungeon with a single room has nothing to find one's way in.
  const bool is_wanted = Scene_Base::Is<Scene_Dungeon>() && _mapped_room && Map::Instance()->pRoomCount() > 1;
  _minimap->object().Parent()->SetActive(is_wanted);
  if (!is_wanted) return;
  MiniMap* map = MiniMap::Instance();
  // An existing minimap is set up again for the new map, and one is created only if there is none.
  if (map) {
    map->Init();
  } else {
    map = &engine().Create("MiniMap").AddComponent<MiniMap>();
  }
  if (map->pCamera()) _minimap->texture = map->pCamera()->target;
  // It starts at 0.128 and is 0.744 high, which leaves 1 - 0.128 - 0.744 = 0.128 on the other
  // side, so equal strips are cut off above and below.
  _minimap->part = {0, 0.128f, 1, 0.744f};  // the picture is square, its frame is not
}

void UIPanel_HUD::Hide() {
  UIPanel_Base::Hide();
  // One call takes back all that Show registered.
  Handler::RemoveListner(this);
}

void UIPanel_HUD::OnFrame() {
  if (!_isUpdate) return;
  if (Player::Instance() && HeroOrNull()) Update_ActionInfo(false);  // also while a lesson has stopped the time
  // While the controls are locked, keys and fingers are not read at all.
  if (!_lock_controller) PollControls();
  if (stageClearIcon->IsActive()) UpdateExitCountDown();
}

void UIPanel_HUD::OnFixedStep() {
  const Player* hero = Player::Instance();
  // Between scenes the hero, the status or the record can be missing, and then the whole step is
  // skipped.
  if (!_isUpdate || !hero || !hero->pHeroStatus() || !HeroOrNull()) return;
  UpdateSkillIcons();
  _status->Update_Status(*hero->pHeroStatus());
  UpdateRoulette();
  UpdateQuestBadge();
  // The sign stays off in the village even when the option is on.
  _go_autobattle_on->SetActive(!IsInVillage() && GameOption::Instance()._isAutoBattle);
  // The speed button appears only while something has set an action for it.
  _btn_speed->SetActive(_onBtnFieldSpeed2X != nullptr);
  ShowMiniMap();  // a tower builds its next floor in the same scene
}

// ---- Duels ----

void UIPanel_HUD::HideForDuel() {
  using enum EHudMenuItem;
  for (const Ref<SceneObject>& area : {_top, _leftTop, _rightUp, _rightTop}) area->SetActive(false);
  for (const EHudMenuItem item : {HeroInformation, Inventory, Skill, Shop}) ShowHudMenuItem(item, false);
  object().FindDeep("Btn_Channel")->SetActive(false);  // nobody leaves a match for another village
}

void UIPanel_HUD::ShowFriendlyPVPInfo() {
  HideForDuel();
  // A friendly duel also puts the BattleHome item away, while the normal one below keeps it.
  ShowHudMenuItem(EHudMenuItem::BattleHome, false);
  _pvpInfo->Show();
}

void UIPanel_HUD::ShowPVPNormalInfo() {
  HideForDuel();
  ShowHudMenuItem(EHudMenuItem::BattleHome, true);  // to give up
  _pvp_normal_Info->Show();
}

void UIPanel_HUD::SetPVPNormalResult(bool draw, int32_t win_team_id) { _pvp_normal_Info->SetFinish(draw, win_team_id); }

// ---- Events ----

void UIPanel_HUD::OnEvent(const Msg::Base& msg) {
  // Makes room for the display of the boss: the upper right area and the server notice go while
  // the fight lasts and come back after it.
  const auto clear_for_boss = [this](bool fights) {
    _rightUp->SetActive(!fights);
    ShowServerNotice(!fights);
  };
  switch (msg._type) {
    case EType::OnChangeChannel: {
      const auto& change = msg.As<Msg::OnChangeChannel>();
      // The text has a place for the channel's name, which is passed along with it.
      const int32_t text = change._noti_howto_change_channel ? 1267 : 678 /* You are now in channel {0}. */;
      return UIPanel_Log::WriteLogStatic(TableManager::GetString(text), change._chanelName);
    }
    case EType::OnNetwork_ChatMessage: return WriteChat(msg.As<Msg::OnNetwork_ChatMessage>());
    case EType::OnChangedSkillQuick: return UpdateSkillSlots();
    // A new level can change both what the quests collect and what the skill slots hold, so both
    // are renewed.
    case EType::OnPlayerLevelUp: _hud_quest->UpdateItemCollect(); return UpdateSkillSlots();
    case EType::OnHUDNotice:
      return UpdateButtonStateByNotice(msg.As<Msg::OnHUDNotice>()._notice_type, msg.As<Msg::OnHUDNotice>()._show_noti);
    case EType::OnUpdateNpcQuest: return OnUpdateNpcQuest(msg.As<Msg::OnUpdateNpcQuest>());
    case EType::OnChangedInven: return _hud_quest->UpdateItemCollect();
    case EType::OnNpcQuestNew: return ShowNewQuest(msg.As<Msg::OnNpcQuestNew>());
    case EType::OnBossRoomEnter:
      // Entering the room clears the screen only if there is a boss in it.
      if (UIHUD_BossInfo::FirstBoss()) clear_for_boss(true);
      return;
    case EType::OnBossRoomExit: return clear_for_boss(false);
    case EType::OnCharacterDie:
      // The death of the boss brings the area back without waiting for the hero to leave the room.
      // Other deaths change nothing.
      if (UIHUD_BossInfo::IsBoss(msg.As<Msg::OnCharacterDie>()._character)) clear_for_boss(false);
      return;
    case EType::OnStageEnter:
      return ShowStageTitle(msg.As<Msg::OnStageEnter>()._dungeon_id, msg.As<Msg::OnStageEnter>()._stage_no);
    case EType::OnStageRestart: return UpdateFieldRoundValue();
    case EType::OnStageClear: return ShowStageClear();
    case EType::OnNetwork_BoastItemShow: return ShowBoast(BoastText(msg.As<Msg::OnNetwork_BoastItemShow>()));
    case EType::OnNetwork_BoastItemReinforceShow:
      return ShowBoast(BoastText(msg.As<Msg::OnNetwork_BoastItemReinforceShow>()));
    case EType::OnNetwork_FieldRecord: return UpdateFieldRecord(msg.As<Msg::OnNetwork_FieldRecord>());
    default: return;
  }
}

void UIPanel_HUD::OnUpdateNpcQuest(const Msg::OnUpdateNpcQuest& update) {
  auto* hero = HeroOrNull();
  if (!hero) return;
  // An id of 0 means that no quest takes this step. One message may carry several steps, and they
  // are done in the order of a quest's life, so one that is begun and rewarded in the same message
  // ends up removed.
  if (update.begin_quest_id != 0) _hud_quest->AddQuest(hero->GetNpcQuest(update.begin_quest_id).get());
  if (update.complete_quest_id != 0)
    _hud_quest->CompleteQuest(hero->GetNpcQuest(update.complete_quest_id).get(), update.progress);
  if (update.reward_quest_id != 0) _hud_quest->RemoveQuest(update.reward_quest_id);
  // The list is drawn once, after all the steps.
  _hud_quest->UpdateQuestList();
}
