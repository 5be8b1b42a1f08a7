#pragma once
#include "core/EType.h"
#include "engine/value/Value.h"

class Character;
class Entity;
class Monster;
class SkillInfo;
class SkillQuick;
class Slot_Equip;
class Slot_HouseBookcase;
class Slot_HouseDecocase;
class Slot_Inven;
class TreasureBox_Gold;
struct DBGame_GuildInfo;
enum class EDodgeType : int32_t;
enum class EMoveType : int32_t;
enum class ENetGameState : int32_t;

// What travels over the event bus: one class an event, made with its payload. Whoever listens tells them
// apart by `_type`. Objects in a payload belong to their owners and are only good during the call.
// OnGetItem, which carries a table row, stands in "data/OnGetItem.h".
namespace ObserverSystem::Msg {

struct Base {
  const EType _type;
  explicit Base(EType type) : _type(type) {}
  Base(const Base&) = default;
  virtual ~Base() = default;

  // Gives the message as the class that its type stands for. Another class throws, which the bus logs.
  template <class Message>
  const Message& As() const {
    return dynamic_cast<const Message&>(*this);
  }
};

// A message that says nothing but its type.
template <EType type>
struct Plain : Base {
  Plain() : Base(type) {}
};

struct OnPlayerLoaded : Plain<EType::OnPlayerLoaded> {};
struct OnLogin : Plain<EType::OnLogin> {};
struct OnDisconnected : Plain<EType::OnDisconnected> {};

struct OnPartyDungeonEnter : Base {
  int32_t _stageId;
  explicit OnPartyDungeonEnter(int32_t _stageId) : Base(EType::OnPartyDungeonEnter), _stageId(_stageId) {}
};

struct OnCameraMoved : Plain<EType::OnCameraMoved> {};

struct OnDespawnEntiy : Base {
  Entity* _entity;
  explicit OnDespawnEntiy(Entity* _entity) : Base(EType::OnDespawnEntiy), _entity(_entity) {}
};

struct OnClickEntity : Base {
  Entity* _entity;
  explicit OnClickEntity(Entity* _entity) : Base(EType::OnClickEntity), _entity(_entity) {}
};

struct OnBtnLeft_Down : Plain<EType::OnBtnLeft_Down> {};
struct OnBtnLeft_Up : Plain<EType::OnBtnLeft_Up> {};
struct OnBtnRight_Down : Plain<EType::OnBtnRight_Down> {};
struct OnBtnRight_Up : Plain<EType::OnBtnRight_Up> {};

struct OnUseSkill : Base {
  SkillQuick* _quick;
  explicit OnUseSkill(SkillQuick* _quick) : Base(EType::OnUseSkill), _quick(_quick) {}
};

struct OnBtnAction : Plain<EType::OnBtnAction> {};
struct OnBtnKeyPadA : Plain<EType::OnBtnKeyPadA> {};

struct OnUseItem : Base {
  int32_t _itemKey;
  explicit OnUseItem(int32_t _itemKey) : Base(EType::OnUseItem), _itemKey(_itemKey) {}
};

struct OnDungeonStarted : Plain<EType::OnDungeonStarted> {};
struct OnBossRoomEnter : Plain<EType::OnBossRoomEnter> {};
struct OnBossRoomExit : Plain<EType::OnBossRoomExit> {};
struct OnChangedPlayerExp : Plain<EType::OnChangedPlayerExp> {};

struct OnUsedItem : Base {
  int32_t _itemKey;
  explicit OnUsedItem(int32_t _itemKey) : Base(EType::OnUsedItem), _itemKey(_itemKey) {}
};

struct OnMonsterSpawned : Base {
  Monster* _monster;
  explicit OnMonsterSpawned(Monster* _monster) : Base(EType::OnMonsterSpawned), _monster(_monster) {}
};

struct OnChangePlayerMp : Plain<EType::OnChangePlayerMp> {};

struct OnChangeStartedPlayerMapRoom : Base {
  int32_t _roomID_1;
  int32_t _roomID_2;
  OnChangeStartedPlayerMapRoom(int32_t _roomID_1, int32_t _roomID_2)
      : Base(EType::OnChangeStartedPlayerMapRoom), _roomID_1(_roomID_1), _roomID_2(_roomID_2) {}
};

struct OnChangeStartedNetPlayerMapRoom : Base {
  Character* _character;
  int32_t _roomID_1;
  int32_t _roomID_2;
  OnChangeStartedNetPlayerMapRoom(Character* _character, int32_t _roomID_1, int32_t _roomID_2)
      : Base(EType::OnChangeStartedNetPlayerMapRoom),
        _character(_character),
        _roomID_1(_roomID_1),
        _roomID_2(_roomID_2) {}
};

struct OnChangeEndedPlayerMapRoom : Base {
  int32_t _roomID_1;
  int32_t _roomID_2;
  OnChangeEndedPlayerMapRoom(int32_t _roomID_1, int32_t _roomID_2)
      : Base(EType::OnChangeEndedPlayerMapRoom), _roomID_1(_roomID_1), _roomID_2(_roomID_2) {}
};

struct OnEscapeLastRoom : Plain<EType::OnEscapeLastRoom> {};
struct OnChangedDarknessLevel : Plain<EType::OnChangedDarknessLevel> {};

struct OnChangeMonsterPosition : Base {
  Monster* _monster;
  explicit OnChangeMonsterPosition(Monster* _monster) : Base(EType::OnChangeMonsterPosition), _monster(_monster) {}
};

struct OnCharacterDodge : Base {
  EDodgeType _dodgeType;
  Character* _attacker;
  Character* _target;
  OnCharacterDodge(EDodgeType _dodgeType, Character* _attacker, Character* _target)
      : Base(EType::OnCharacterDodge), _dodgeType(_dodgeType), _attacker(_attacker), _target(_target) {}
};

struct OnPlayerItem : Plain<EType::OnPlayerItem> {};

struct OnPlayerSkill : Base {
  SkillInfo* _skillInfo;
  explicit OnPlayerSkill(SkillInfo* _skillInfo) : Base(EType::OnPlayerSkill), _skillInfo(_skillInfo) {}
};

struct OnPlayerSkillEnded : Base {
  SkillInfo* _skillInfo;
  explicit OnPlayerSkillEnded(SkillInfo* _skillInfo) : Base(EType::OnPlayerSkillEnded), _skillInfo(_skillInfo) {}
};

struct OnPlayerSkillCri : Plain<EType::OnPlayerSkillCri> {};

struct OnSkillHit : Base {
  Character* _caster;
  Character* _target;
  int32_t _hitIndex;
  int32_t _skillKey;
  OnSkillHit(Character* _caster, Character* _target, int32_t _hitIndex, int32_t _skillKey)
      : Base(EType::OnSkillHit), _caster(_caster), _target(_target), _hitIndex(_hitIndex), _skillKey(_skillKey) {}
};

struct OnPlayerDamaged : Plain<EType::OnPlayerDamaged> {};

struct OnMonsterDamaged : Base {
  Monster* _monster;
  explicit OnMonsterDamaged(Monster* _monster) : Base(EType::OnMonsterDamaged), _monster(_monster) {}
};

struct OnMonsterDodgedDefaultSkill : Base {
  Monster* _monster;
  explicit OnMonsterDodgedDefaultSkill(Monster* _monster)
      : Base(EType::OnMonsterDodgedDefaultSkill), _monster(_monster) {}
};

struct OnAddedHP_ByPotion : Base {
  Character* _character;
  explicit OnAddedHP_ByPotion(Character* _character) : Base(EType::OnAddedHP_ByPotion), _character(_character) {}
};

struct OnAddedMP_ByPotion : Base {
  Character* _character;
  explicit OnAddedMP_ByPotion(Character* _character) : Base(EType::OnAddedMP_ByPotion), _character(_character) {}
};

struct OnDamaged : Base {
  Character* _attacker;
  Character* _target;
  int32_t _damage;
  OnDamaged(Character* _attacker, Character* _target, int32_t _damage)
      : Base(EType::OnDamaged), _attacker(_attacker), _target(_target), _damage(_damage) {}
};

struct OnCharacterKill : Base {
  Character* _attack;
  Character* _target;
  OnCharacterKill(Character* _attack, Character* _target)
      : Base(EType::OnCharacterKill), _attack(_attack), _target(_target) {}
};

struct OnCharacterDie : Base {
  Character* _character;
  explicit OnCharacterDie(Character* _character) : Base(EType::OnCharacterDie), _character(_character) {}
};

struct OnAllPlayerDied : Plain<EType::OnAllPlayerDied> {};
struct OnChangedSkin : Plain<EType::OnChangedSkin> {};
struct OnUpdatePlayerSkin : Plain<EType::OnUpdatePlayerSkin> {};
struct PlayerUpdateGuildBuff : Plain<EType::PlayerUpdateGuildBuff> {};
struct OnRaid1DamageUpdate : Plain<EType::OnRaid1DamageUpdate> {};
struct UpdateCollection : Plain<EType::UpdateCollection> {};

struct OnItemBuy : Base {
  int32_t itemKey;
  explicit OnItemBuy(int32_t itemKey) : Base(EType::OnItemBuy), itemKey(itemKey) {}
};

struct OnItemSell : Base {
  int32_t itemKey;
  explicit OnItemSell(int32_t itemKey) : Base(EType::OnItemSell), itemKey(itemKey) {}
};

struct OnChangedInven : Base {
  bool equip;
  explicit OnChangedInven(bool equip = true) : Base(EType::OnChangedInven), equip(equip) {}
};

struct OnReceivedBuffs : Plain<EType::OnReceivedBuffs> {};
struct OnChangedAutoOption : Plain<EType::OnChangedAutoOption> {};

struct OnSwappedInvenWithInven : Base {
  Slot_Inven* _slot_1;
  Slot_Inven* _slot_2;
  OnSwappedInvenWithInven(Slot_Inven* _slot_1, Slot_Inven* _slot_2)
      : Base(EType::OnSwappedInvenWithInven), _slot_1(_slot_1), _slot_2(_slot_2) {}
};

struct OnSwappedInvenWithEquip : Base {
  Slot_Inven* _slot_1;
  Slot_Equip* _slot_2;
  OnSwappedInvenWithEquip(Slot_Inven* _slot_1, Slot_Equip* _slot_2)
      : Base(EType::OnSwappedInvenWithEquip), _slot_1(_slot_1), _slot_2(_slot_2) {}
};

struct OnChangedHelmOption : Plain<EType::OnChangedHelmOption> {};
struct OnChangedSkinOption : Plain<EType::OnChangedSkinOption> {};
struct OnChangedItemQuick : Plain<EType::OnChangedItemQuick> {};
struct OnChangedSkillSlot : Plain<EType::OnChangedSkillSlot> {};
struct OnChangedSkillQuick : Plain<EType::OnChangedSkillQuick> {};
struct OnChangedPerkSlot : Plain<EType::OnChangedPerkSlot> {};
struct OnClearedPerkSlot : Plain<EType::OnClearedPerkSlot> {};
struct OnPlayerStory : Plain<EType::OnPlayerStory> {};

struct OnOpenedGoldTreasureBox : Base {
  TreasureBox_Gold* _treasureBoxGold;
  explicit OnOpenedGoldTreasureBox(TreasureBox_Gold* _treasureBoxGold)
      : Base(EType::OnOpenedGoldTreasureBox), _treasureBoxGold(_treasureBoxGold) {}
};

struct OnPlayerLevelUp : Plain<EType::OnPlayerLevelUp> {};
struct OnBtn_Portal : Plain<EType::OnBtn_Portal> {};
struct OnGiveUpDungeon : Plain<EType::OnGiveUpDungeon> {};
struct OnClearDungeon : Plain<EType::OnClearDungeon> {};
struct OnConfirmResult : Plain<EType::OnConfirmResult> {};
struct OnChangedPet : Plain<EType::OnChangedPet> {};
struct OnChangedPetOption : Plain<EType::OnChangedPetOption> {};
struct OnBtnChat : Plain<EType::OnBtnChat> {};

struct OnShowKeyboard : Base {
  bool show;
  explicit OnShowKeyboard(bool show) : Base(EType::OnShowKeyboard), show(show) {}
};

struct OnNetwork_ChatMessage : Base {
  enum ChatMessageGroup : int32_t {
    None = 0,
    Global = 1,
    Guild = 2,
    Party = 3,
    SpecificPlayer = 4,
    Language_BEGIN = 5,
    Language_Eng = 6,
    Language_Kor = 7,
    Language_Jap = 8,
    Language_CHS = 9,
    Language_CHT = 10,
    Language_Ger = 11,
    Language_FINISH = 12
  };
  std::string message;
  ChatMessageGroup chat_group;
  OnNetwork_ChatMessage(std::string message, ChatMessageGroup chat_group)
      : Base(EType::OnNetwork_ChatMessage), message(std::move(message)), chat_group(chat_group) {}
};

struct OnChangeChannel : Base {
  std::string _chanelName;
  bool _noti_howto_change_channel;
  explicit OnChangeChannel(std::string _chanelName, bool _noti_howto_change_channel = false)
      : Base(EType::OnChangeChannel),
        _chanelName(std::move(_chanelName)),
        _noti_howto_change_channel(_noti_howto_change_channel) {}
};

struct OnHUDNotice : Base {
  enum NoticeType : int32_t {
    None = 0,
    Information = 1,
    Inventory = 2,
    Skill = 3,
    Mail = 4,
    Quest = 5,
    Setting = 6,
    BonusCash = 7,
    Collection = 8,
    Roulette = 9,
    DailyCheck = 10,
    GuideMission = 11,
    CashShop = 12,
    SeasonPass = 13,
    GlobalEvent = 14,
    Win = 15,
    Lose = 16,
    BeginPvpNvsn = 17,
    Friends = 18
  };
  NoticeType _notice_type;
  bool _show_noti;
  explicit OnHUDNotice(NoticeType _notice_type, bool _show_noti = true)
      : Base(EType::OnHUDNotice), _notice_type(_notice_type), _show_noti(_show_noti) {}
};

struct OnUpdateHUD : Base {
  enum UpdateType : int32_t { All = 0, Buttons = 1, Status = 2, Update_ActionInfo = 3 };
  UpdateType _update_type;
  explicit OnUpdateHUD(UpdateType _update_type = All) : Base(EType::OnUpdateHUD), _update_type(_update_type) {}
};

struct OnHUDItemQuickSlotsDragEnd : Plain<EType::OnHUDItemQuickSlotsDragEnd> {};
struct ShowActionProgress : Plain<EType::ShowActionProgress> {};
struct HideActionProgress : Plain<EType::HideActionProgress> {};
struct OnChangedDoorKeyCount : Plain<EType::OnChangedDoorKeyCount> {};

struct OnPlayerMove : Base {
  EMoveType _move_type;
  explicit OnPlayerMove(EMoveType _move_type) : Base(EType::OnPlayerMove), _move_type(_move_type) {}
};

struct OnUpdateNpcQuest : Base {
  int32_t begin_quest_id;
  int32_t complete_quest_id;
  int32_t reward_quest_id;
  float progress;
  explicit OnUpdateNpcQuest(int32_t begin_quest_id = 0, int32_t complete_quest_id = 0, int32_t reward_quest_id = 0,
                            float progress = 0)
      : Base(EType::OnUpdateNpcQuest),
        begin_quest_id(begin_quest_id),
        complete_quest_id(complete_quest_id),
        reward_quest_id(reward_quest_id),
        progress(progress) {}
};

struct OnPlayStart : Plain<EType::OnPlayStart> {};

struct OnNetwork_GMNotce : Base {
  std::string message;
  int32_t alive;
  explicit OnNetwork_GMNotce(std::string message, int32_t alive = 0)
      : Base(EType::OnNetwork_GMNotce), message(std::move(message)), alive(alive) {}
};

struct StartNetPlayerFollow : Base {
  bool _isFollow;
  explicit StartNetPlayerFollow(bool _isFollow) : Base(EType::StartNetPlayerFollow), _isFollow(_isFollow) {}
};

struct OnStageEnter : Base {
  int32_t _dungeon_id;
  int32_t _stage_no;
  explicit OnStageEnter(int32_t _dungeon_id = 0, int32_t _stage_no = 0)
      : Base(EType::OnStageEnter), _dungeon_id(_dungeon_id), _stage_no(_stage_no) {}
};

struct OnStageClear : Base {
  int32_t dungeon_id;
  int32_t stage_no;
  explicit OnStageClear(int32_t dungeon_id = 0, int32_t stage_no = 0)
      : Base(EType::OnStageClear), dungeon_id(dungeon_id), stage_no(stage_no) {}
};

struct OnStageRestart : Base {
  int32_t dungeon_id;
  int32_t stage_no;
  int32_t round;
  explicit OnStageRestart(int32_t dungeon_id = 0, int32_t stage_no = 0, int32_t round = 0)
      : Base(EType::OnStageRestart), dungeon_id(dungeon_id), stage_no(stage_no), round(round) {}
};

struct OnStageRefresh : Base {
  int32_t dungeon_id;
  int32_t stage_no;
  explicit OnStageRefresh(int32_t dungeon_id = 0, int32_t stage_no = 0)
      : Base(EType::OnStageRefresh), dungeon_id(dungeon_id), stage_no(stage_no) {}
};

struct OnAchieveGoal : Plain<EType::OnAchieveGoal> {};

struct OnStageClearAsked : Base {
  std::string _clientId;
  int32_t _askType;
  OnStageClearAsked(std::string _clientId, int32_t _askType)
      : Base(EType::OnStageClearAsked), _clientId(std::move(_clientId)), _askType(_askType) {}
};

struct OnStageClearAnswered : Base {
  std::string _clientId;
  int32_t _answertype;
  OnStageClearAnswered(std::string _clientId, int32_t _answertype)
      : Base(EType::OnStageClearAnswered), _clientId(std::move(_clientId)), _answertype(_answertype) {}
};

struct OnStageClearComplete : Base {
  bool _cancel;
  int32_t _clearType;
  OnStageClearComplete(bool _cancel, int32_t _clearType)
      : Base(EType::OnStageClearComplete), _cancel(_cancel), _clearType(_clearType) {}
};

struct OnChangedNetClientState : Base {
  ENetGameState _state;
  explicit OnChangedNetClientState(ENetGameState _state) : Base(EType::OnChangedNetClientState), _state(_state) {}
};

struct OnNetClientFinish : Base {
  bool _isDraw;
  int32_t _winTeam;
  OnNetClientFinish(bool _isDraw, int32_t _winTeam)
      : Base(EType::OnNetClientFinish), _isDraw(_isDraw), _winTeam(_winTeam) {}
};

struct OnChangedNetGameManagerId : Plain<EType::OnChangedNetGameManagerId> {};

struct OnAddedMonsterOnNet : Base {
  std::string _clientId;
  explicit OnAddedMonsterOnNet(std::string _clientId)
      : Base(EType::OnAddedMonsterOnNet), _clientId(std::move(_clientId)) {}
};

struct OnSwappedDecocaseWithInven : Base {
  Slot_HouseDecocase* _slot_1;
  Slot_HouseDecocase* _slot_2;
  OnSwappedDecocaseWithInven(Slot_HouseDecocase* _slot_1, Slot_HouseDecocase* _slot_2)
      : Base(EType::OnSwappedDecocaseWithInven), _slot_1(_slot_1), _slot_2(_slot_2) {}
};

struct OnSwappedBookcaseWithInven : Base {
  Slot_HouseBookcase* _slot_1;
  Slot_HouseBookcase* _slot_2;
  OnSwappedBookcaseWithInven(Slot_HouseBookcase* _slot_1, Slot_HouseBookcase* _slot_2)
      : Base(EType::OnSwappedBookcaseWithInven), _slot_1(_slot_1), _slot_2(_slot_2) {}
};

struct OnReEnterBossRush : Plain<EType::OnReEnterBossRush> {};
struct OnPartyList : Plain<EType::OnPartyList> {};

struct OnPartyUpdate : Base {
  std::string cmd;
  engine::ValueList data;
  OnPartyUpdate(std::string cmd, engine::ValueList data)
      : Base(EType::OnPartyUpdate), cmd(std::move(cmd)), data(std::move(data)) {}
};

struct OnNetwork_MegaPhone : Base {
  std::string name;
  std::string level;
  std::string message;
  OnNetwork_MegaPhone(std::string name, std::string level, std::string message)
      : Base(EType::OnNetwork_MegaPhone), name(std::move(name)), level(std::move(level)), message(std::move(message)) {}
};

struct OnNetwork_BoastItem : Base {
  std::string type;
  std::string name;
  std::string level;
  int32_t item_id;
  std::string data;
  OnNetwork_BoastItem(std::string type, std::string name, std::string level, int32_t item_id, std::string data)
      : Base(EType::OnNetwork_BoastItem),
        type(std::move(type)),
        name(std::move(name)),
        level(std::move(level)),
        item_id(item_id),
        data(std::move(data)) {}
};

struct OnNetwork_BoastItemShow : Base {
  std::string type;
  std::string name;
  std::string level;
  int32_t item_id;
  std::string data;
  OnNetwork_BoastItemShow(std::string type, std::string name, std::string level, int32_t item_id, std::string data)
      : Base(EType::OnNetwork_BoastItemShow),
        type(std::move(type)),
        name(std::move(name)),
        level(std::move(level)),
        item_id(item_id),
        data(std::move(data)) {}
};

struct OnNetwork_BoastItemReinforce : Base {
  std::string type;
  std::string name;
  std::string level;
  int32_t item_id;
  int32_t item_reinforce;
  std::string data;
  OnNetwork_BoastItemReinforce(std::string type, std::string name, std::string level, int32_t item_id,
                               int32_t item_reinforce, std::string data)
      : Base(EType::OnNetwork_BoastItemReinforce),
        type(std::move(type)),
        name(std::move(name)),
        level(std::move(level)),
        item_id(item_id),
        item_reinforce(item_reinforce),
        data(std::move(data)) {}
};

struct OnNetwork_BoastItemReinforceShow : Base {
  std::string type;
  std::string name;
  std::string level;
  int32_t item_id;
  int32_t item_reinforce;
  std::string data;
  OnNetwork_BoastItemReinforceShow(std::string type, std::string name, std::string level, int32_t item_id,
                                   int32_t item_reinforce, std::string data)
      : Base(EType::OnNetwork_BoastItemReinforceShow),
        type(std::move(type)),
        name(std::move(name)),
        level(std::move(level)),
        item_id(item_id),
        item_reinforce(item_reinforce),
        data(std::move(data)) {}
};

struct OnNetwork_WorldRaidRecord : Base {
  std::string name;
  int32_t level;
  int32_t damage;
  OnNetwork_WorldRaidRecord(std::string name, int32_t level, int32_t damage)
      : Base(EType::OnNetwork_WorldRaidRecord), name(std::move(name)), level(level), damage(damage) {}
};

struct GuildCommand : Base {
  enum GuildCmd : int32_t {
    None = 0,
    Donate = 1,
    GotoConfig = 2,
    GotoGuildInfo = 3,
    GotoBoard = 4,
    GotoInventory = 5,
    GotoSupplydepot = 6,
    News = 7,
    GotoMemberList = 8,
    GotoMemberInfo = 9,
    GotoList = 10,
    GotoMake = 11,
    ClearBoard = 12,
    Refresh = 13
  };
  GuildCmd _window;
  int32_t _id;
  bool _load_guild_list_force;
  explicit GuildCommand(GuildCmd _window, int32_t _id = 0, bool _load_guild_list_force = false)
      : Base(EType::ShowGuildWindow), _window(_window), _id(_id), _load_guild_list_force(_load_guild_list_force) {}
};

struct OnPlayerGuildChanged : Base {
  std::shared_ptr<DBGame_GuildInfo> _guild_info;
  explicit OnPlayerGuildChanged(std::shared_ptr<DBGame_GuildInfo> _guild_info)
      : Base(EType::OnPlayerGuildChanged), _guild_info(std::move(_guild_info)) {}
};

struct OnAddNetPlayer : Base {
  int32_t player_id;
  explicit OnAddNetPlayer(int32_t player_id) : Base(EType::OnAddNetPlayer), player_id(player_id) {}
};

struct OnRemoveNetPlayer : Base {
  int32_t player_id;
  explicit OnRemoveNetPlayer(int32_t player_id) : Base(EType::OnRemoveNetPlayer), player_id(player_id) {}
};

struct OnChangeRegion : Base {
  int32_t _new_region_id;
  int32_t _new_room_Id;
  OnChangeRegion(int32_t _new_region_id, int32_t _new_room_Id)
      : Base(EType::OnChangeRegion), _new_region_id(_new_region_id), _new_room_Id(_new_room_Id) {}
};

struct OnNetwork_FieldRecord : Base {
  enum NoticeType : int32_t { None = 0, Join = 1, Leave = 2, Update = 3 };
  NoticeType _notice_type;
  int32_t player_id;
  int32_t round;
  std::string player_name;
  int32_t player_level;
  OnNetwork_FieldRecord(NoticeType _notice_type, int32_t player_id, int32_t round = 0, std::string player_name = {},
                        int32_t player_level = 0)
      : Base(EType::OnNetwork_FieldRecord),
        _notice_type(_notice_type),
        player_id(player_id),
        round(round),
        player_name(std::move(player_name)),
        player_level(player_level) {}
};

struct OnNpcQuestNew : Base {
  int32_t quest_id;
  bool show;
  OnNpcQuestNew(int32_t quest_id, bool show) : Base(EType::OnNpcQuestNew), quest_id(quest_id), show(show) {}
};

struct OnCashShopUpdate : Plain<EType::OnCashShopUpdate> {};

}  // namespace ObserverSystem::Msg
