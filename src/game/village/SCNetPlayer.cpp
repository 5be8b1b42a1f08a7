#include "game/village/SCNetPlayer.h"

#include "app/assets/ResourceManager.h"
#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/lookups/Rows.h"
#include "engine/core/BoxCollider.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/text/Markup.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/Command.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/Slot.h"
#include "game/village/WorldManager.h"
#include "records/Player.h"
#include "tables/Buff.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// The states run in each frame for as long as they are the current one.
class SCNetPlayerState : public FSMState<EPlayerState> {
 public:
  void OnInited() override { _avatar = GetComponent<SCNetPlayer>(); }

 protected:
  bool IsReportedWalking() const { return _avatar->_moveType != EMoveType::None; }
  bool IsAstray() const { return std::abs(_avatar->GetPosV2().x - _avatar->_serverPosX) > 0.1f; }

  SCNetPlayer* _avatar = nullptr;  // beside it
};

class SCNetPlayerState_Idle final : public SCNetPlayerState {
 public:
  void Enter(const StateParameters&) override { _avatar->PlayAnim(ECharacterAnimType::Idle); }
  void OnFrame() override {
    if (IsReportedWalking() || (engine().clock.time_scale > 0 && IsAstray()))
      pFsm().ChangeState(EPlayerState::Walk, true);
  }
};

class SCNetPlayerState_Move final : public SCNetPlayerState {
 public:
  void Enter(const StateParameters&) override { _is_catching_up = false; }
  void Exit() override {
    FSMState::Exit();
    SetAnimationSpeed(1);
  }

  void OnFrame() override {
    _is_catching_up = !IsReportedWalking() && (_is_catching_up || IsAstray());
    if (IsReportedWalking()) return Walk(_avatar->_moveType == EMoveType::Left ? -1 : 1);
    if (!_is_catching_up || CatchUp()) pFsm().ChangeState(EPlayerState::Idle, true);
  }

 private:
  // Faces that way, moves its legs, and gives the x that the frame's step leads to.
  float Step(float direction) {
    const CharacterStatus& status = _avatar->pStatus();
    const float speed = status.pMoveSpeed_Calculated();
    _avatar->PlayAnim(ECharacterAnimType::Walk);
    _avatar->SetDirection(direction);
    SetAnimationSpeed(status._move_anim_default > 0 ? std::max(speed / status._move_anim_default, 0.1f) : 1);
    return _avatar->GetPosV2().x + direction * speed * engine().clock.frame_time;
  }

  void Walk(float direction) {
    const MapRoom* room = _avatar->FindRoom();
    if (!room) return;
    float x = Step(direction);
    CollisionManager::CorrectPosition(x, 0, direction, room, _avatar->pBox_Body(), true, true,
                                      EEntityType::VillagePlayer);
    _avatar->SetPos(x, _avatar->GetPosV2().y);
  }

  // Goes through everything. True once it is there.
  bool CatchUp() {
    const float goal = _avatar->_serverPosX, direction = _avatar->GetPosV2().x < goal ? 1 : -1;
    const float x = Step(direction);
    const bool has_arrived = (x - goal) * direction >= 0;
    _avatar->SetPos(has_arrived ? goal : x, _avatar->GetPosV2().y);
    return has_arrived;
  }

  void SetAnimationSpeed(float speed) {
    if (SkeletonRenderer* animator = _avatar->pAnimator()) animator->skeleton().speed = speed;
  }

  bool _is_catching_up = false;
};

Pet* PetOf(const Hero& owner) { return PetManager::Instance() ? PetManager::Instance()->Get(&owner) : nullptr; }

}  // namespace

// ---- Life ----

Job<bool> SCNetPlayer::Init(Description description) {
  constexpr int32_t kTeamOfHeroes = 1, kCommonCharacter = 1;
  if (_entityType == EEntityType::None) Init(0, EEntityType::NetPlayer);
  _who = std::move(description);
  _team = kTeamOfHeroes;
  _hideSkin = _who.hide_skin;
  _hideHelm = _who.hide_helm;
  _customizingKeys = _who.customizing_keys;
  pStatus(std::make_unique<HeroStatus>());
  pHeroStatus()->Init(_who.name, kCommonCharacter, _who.stat);

  _fsm.RemoveAllState();
  _fsm.AddState<SCNetPlayerState_Idle>(&object(), EPlayerState::Idle);
  _fsm.AddState<SCNetPlayerState_Move>(&object(), EPlayerState::Walk);
  if (_who.onlyShowUIPanel) {
    _serverPosX = GetPosV2().x;
  } else {
    object().SetLocalScale({1, 1, 1});
    Handler::RegListner(this, EType::OnChangeEndedPlayerMapRoom);
    AddNamePlate();
  }
  return StartWith({.starter = this, .ends_with_spawn = true}, CoDress());
}

Task<bool> SCNetPlayer::CoDress() {
  co_await WearSkinItem(_who.item_skin_key);
  PlayAnim(ECharacterAnimType::Idle, true);
  if (_who.onlyShowUIPanel) co_return true;
  FitTouchBox();
  _fsm.ChangeState(EPlayerState::Idle, true);
  co_return true;
}

void SCNetPlayer::Despawn() {
  Handler::RemoveListner(this);
  if (_ui_name) ResourceManager::Instance().DespawnGbj(&_ui_name->object());
  _fsm.RemoveAllState();
  if (Pet* pet = PetOf(*this)) pet->Despawn();
  _moveType = EMoveType::None;
  _perks.clear();
  _skills.clear();
  _equips.clear();
  Hero::Despawn();
}

void SCNetPlayer::SetMapRoom(int32_t roomID) {
  Hero::SetMapRoom(roomID);
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
  if (Pet* pet = PetOf(*this)) pet->SetMapRoom(roomID);
}

void SCNetPlayer::SetActive(bool active) {
  object().SetActive(active);
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
}

void SCNetPlayer::OnEvent(const Msg::Base& msg) {
  ShowNamePlateFor(msg.As<Msg::OnChangeEndedPlayerMapRoom>()._roomID_2);
}

// ---- Touch ----

void SCNetPlayer::FitTouchBox() {
  BoxCollider* touch = GetComponent<BoxCollider>();
  if (!touch) touch = &object().AddComponent<BoxCollider>();
  const Box body = pBox_Body();
  const Vec2 size{body.max_x - body.min_x, body.max_y - body.min_y};
  touch->offset = Vec2{body.min_x, body.min_y} + size / 2;
  touch->size = size.y < 0.1f ? Vec2{0.3f, 0.75f} : size;
}

void SCNetPlayer::OnPointerDown(const PointerEvent&) { Handler::Broadcast(Msg::OnClickEntity(this)); }

// ---- Numbers ----

HeroSetUp::Equips SCNetPlayer::WornItems() const { return HeroSetUp::WornItems(_equips); }

void SCNetPlayer::SetEquips(EquipMap equips, bool refreshStatus) {
  _equips = std::move(equips);
  RefreshParts();
  if (refreshStatus) RefreshStatus();
}

void SCNetPlayer::RefreshStatus(std::shared_ptr<DBStat> /*dbStat*/) {
  if (!pHeroStatus()) return EditorDebug::LogError("An avatar has no status to refresh");
  const auto worn = WornItems();
  pBuffs().Remove_ItemBuffs();
  pHeroStatus()->Refresh(worn, nullptr);
  HeroSetUp::AddEquipBuffs(*this, worn);
  pBuffs().Reapply();
}

void SCNetPlayer::ChangeStat(std::shared_ptr<DBStat> stat) {
  pHeroStatus()->Refresh(std::move(stat));
  WriteNamePlate();
}

// ---- Perks: a buff for each point ----

void SCNetPlayer::AddPerkBuffs(int32_t perk_key, int32_t points) {
  const Table_Perk::Values& perk = *Table_Perk::GetItem(perk_key);
  for (int32_t point = 0; point < std::min(points, perk._max_point); ++point)
    pBuffs().Add("", perk._buf, perk._buf_p, this);
}

void SCNetPlayer::ClearPerks() {
  for (const auto& [key, points] : std::exchange(_perks, {})) pBuffs().Remove_WithType(Table_Perk::GetItem(key)->_buf);
}

void SCNetPlayer::SetPerks(const std::map<int32_t, int32_t>& perks, bool refreshStatus) {
  ClearPerks();
  for (const auto& [key, points] : perks) {
    if (!RowOf<Table_Perk>(key)) continue;
    _perks[key] = points;
    AddPerkBuffs(key, points);
  }
  pBuffs().Reapply(EBufType::Perk_14_Temperance_1_0);
  pBuffs().Reapply(EBufType::Perk_14_Temperance_1_1);
  if (refreshStatus) RefreshStatus();
}

// Several perks may give the same buff.
void SCNetPlayer::ChangePerk(int32_t perk_key, int32_t points, bool refreshStatus) {
  const Table_Perk::Values* changed = RowOf<Table_Perk>(perk_key);
  if (!changed) return;
  pBuffs().Remove_WithType(changed->_buf);
  _perks[perk_key] = points;
  for (const auto& [key, spent] : _perks)
    if (Table_Perk::GetItem(key)->_buf == changed->_buf) AddPerkBuffs(key, spent);
  if (refreshStatus) RefreshStatus();
}

// ---- Looks ----

void SCNetPlayer::SetHideSkinAndHelm(bool hideSkin, bool hideHelm) {
  _hideSkin = hideSkin;
  _hideHelm = hideHelm;
  RefreshParts();
}

void SCNetPlayer::RefreshParts() {
  const auto worn = WornItems();
  const auto weapon = std::ranges::find(worn, EItemType::Weapon, &ItemInfo::Type);
  if (weapon == worn.end()) return Dress(worn, nullptr);
  Slot_Equip weapon_slot;
  weapon_slot._itemInfo = *weapon;
  weapon_slot._item_count = 1;
  Dress(worn, &weapon_slot);
}

// ---- The name plate ----

void SCNetPlayer::AddNamePlate() {
  if (!_ui_name && UIManager::HUDRoot()) {
    SceneObject* plate = ResourceManager::Instance().SpawnNow(prefab::UIPlayerName, UIManager::HUDRoot());
    _ui_name = plate ? plate->GetComponent<UIPlayerName>() : nullptr;
  }
  if (!_ui_name) return;
  _ui_name->SetColor(_who.has_pass ? GlobalColors::Gold : GlobalColors::White);
  WriteNamePlate();
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
}

void SCNetPlayer::WriteNamePlate() {
  if (!_ui_name) return;
  const std::string_view form = _who.is_gm          ? "<color=#33ff99>GM {1}</color>"
                                : _who.is_my_friend ? "<color=#d8b514>Lv{0}</color> <color=#008CFF>{1}</color>"
                                                    : "<color=#d8b514>Lv{0}</color> {1}";
  const Vec2 offset{0, _who.is_gm || _who.is_my_friend ? 7.0f : 0};
  _ui_name->Init(this, Format(form, pStatus()._level, EscapeMarkup(_who.name)), offset);
  _ui_name->SetMedal(_who.tombraid_weekly_rank);
  if (!_who.is_gm && !_who.guild_name.empty()) _ui_name->SetGuildName(_who.guild_name);
}

void SCNetPlayer::ChangeGuildName(std::string guild_name) {
  _who.guild_name = std::move(guild_name);
  if (_ui_name) _ui_name->SetGuildName(_who.guild_name);
}

void SCNetPlayer::ChangeNameColorToNothing() {
  _who.is_my_friend = false;
  WriteNamePlate();
}

// In the hero's own house there is nobody else to name.
void SCNetPlayer::ShowNamePlateFor(int32_t viewer_room) {
  constexpr int32_t kOwnHouse = 2;
  const bool is_at_home =
      viewer_room == kOwnHouse && WebClientController::TheHero().region == WorldManager::kWickhollow;
  if (_ui_name) _ui_name->Show(object().IsActive() && _roomID == viewer_room && !is_at_home);
}
