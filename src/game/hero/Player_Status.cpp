// Keeps the hero's numbers, buffs and looks in step with its record, its equipment and the options.
#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/GameOption.h"
#include "data/OnGetItem.h"
#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Guild.h"
#include "data/lookups/Prices.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/party/Together.h"
#include "game/realtime/QvClient.h"
#include "game/village/SharedPlaceManager.h"
#include "records/Guild.h"
#include "records/Player.h"

using namespace engine;

static bool IsEndlessRun() { return DungeonInfo::Instance()._dungeonEndType == EDungeonEndType::Endress; }

void Player::OnEvent(const ObserverSystem::Msg::Base& msg) {
  switch (msg._type) {
    case EType::OnChangedPlayerExp:
      // Without a record the experience stays as it was.
      if (const auto* record = HeroOrNull()) pHeroStatus()->ChangeExp(record->stat->level, record->stat->exp);
      return RefreshNameText();
    case EType::OnChangedInven: return OnChangedInvenItem();
    case EType::OnReceivedBuffs: return AddSavedBuffs();
    case EType::OnChangedHelmOption: _hideHelm = GameOption::Instance()._hide_helm; return RefreshParts();
    case EType::OnChangedSkinOption:
      _hideSkin = GameOption::Instance()._hide_skin;
      // The key is that of the skin already worn, so the check for the same skin is turned off to
      // have it put on again.
      if (_skinInfo) ChangeSkin(_skinInfo->_key, false, true);
      break;
    case EType::OnChangedSkillQuick: return RefreshPassiveAllSkills();
    case EType::OnChangedPerkSlot: return RefreshStatus();
    case EType::OnClearedPerkSlot: return OnClearedPerkSlots();
    // Falls through on purpose: another guild means another name plate and also other guild buffs,
    // which are renewed before the status is worked out.
    case EType::OnPlayerGuildChanged: RefreshNameText(); [[fallthrough]];
    case EType::PlayerUpdateGuildBuff: RefreshGuildBuffs(); return RefreshStatus();
    case EType::OnChangedAutoOption: return RefreshAutoSkills();
    case EType::OnGetItem:
      // Bubbles would cover the legend as it is shown.
      if (const auto* item = msg.As<ObserverSystem::Msg::OnGetItem>()._item_base;
          item && item->_rarity == EEquipRarity::Legend)
        pUIHelper().InstantHideAllDialogs(3);
      break;
    case EType::OnStageClear: return RunOutOfStage();
    case EType::OnStageRestart: return RunIntoStage();
    default: break;
  }
}

// ---- Between the rounds of a field ----

void Player::RunOutOfStage() {
  const MapRoom* room = FindRoom();
  if (!IsEndlessRun() || !room || IsDied_EnterPortal()) return;
  const Vec3 here = object().Position();
  // The goal lies 3 beyond the right edge, so the hero runs out of the room at its present height.
  RunToPos({room->pRight() + 3, here.y, here.z});
}

void Player::RunIntoStage() {
  constexpr int32_t kStartCell = 3;
  if (!IsEndlessRun()) return;
  SetRegion(DungeonInfo::Instance()._dungeonID);
  SetMapRoom(0);
  const MapRoom* room = FindRoom();
  // In a shared run the region and room are still set above, but place and direction are left
  // alone.
  if (!room || Together::IsOn()) return;
  // Compares the first door with the middle cell, in whole numbers: of 11 cells the middle is 5,
  // so a door in cell 6 has the hero face right and one in cell 5 left. A room without doors
  // counts as right.
  const bool is_door_ahead = room->pDoors().empty() || room->pCellCount() / 2 < room->pDoors().front()->pCellID();
  SetDirection(is_door_ahead ? 1 : -1);
  const Vec2 start = room->GetCellPos(kStartCell);
  // Starts 4 to the left of the start cell, so that the hero is seen running in.
  SetPos(start.x - 4, start.y);
  RunToPos({start, object().Position().z});
}

// ---- Status ----

void Player::RefreshStatus(std::shared_ptr<DBStat> dbStat) {
  // Works the status out anew from record, equipment and buffs. Without a dbStat it takes the one
  // used last, which is how a mere change of equipment or perks is handled.
  HeroStatus& status = *pHeroStatus();
  // Read before anything changes, since FitPointsToMaxima has to compare them with the new maxima.
  const int32_t old_hp_max = status.pHpMax_Calculated(), old_mp_max = status.pMpMax_Calculated();

  // Taken off here and given again by AddEquipBuffs below; otherwise the buffs of equipment that
  // was put away would stay on.
  _buffs->Remove_ItemBuffs();
  status.Refresh(dbStat ? std::move(dbStat) : status._dbStat, Inventory::Instance().GetEquipItems(), HeroOrNull());
  if (Scene_Base::Is<Scene_PVPNormal>()) {
    // RoundToEven sends a half to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    status._add_hp += ToInt32(RoundToEven(Constants::PvpHp.Get()));
    status._hp_rate += Constants::PvpHpRate.Get();
  }
  AddEquipBuffs();
  // Comes after AddEquipBuffs, so that the buffs of the equipment are there when all are applied
  // to the fresh status.
  _buffs->Reapply();
  FitPointsToMaxima(old_hp_max, old_mp_max);
}

void Player::FitPointsToMaxima(int32_t old_hp_max, int32_t old_mp_max) {
  HeroStatus& status = *pHeroStatus();
  const int32_t hp_max = status.pHpMax_Calculated(), mp_max = status.pMpMax_Calculated();
  const NetPlayerClient& room = Together::Room();
  if (IsInVillage()) {
    // Being connected in the village fills both HP and MP, except in an N vs N arena channel;
    // otherwise the hero keeps the points it has.
    const bool is_refreshed = room.pConnected() && room.pChannelType() != EChannelType::Arena_NvsN;
    status.SetHp(is_refreshed ? hp_max : status._hp);
    status.SetMp(is_refreshed ? mp_max : status._mp);
  } else {
    // With the maximum still at 500, a hero at 480 is left alone and one at 520 is fitted. A
    // changed maximum is passed on in either case.
    if (hp_max != old_hp_max || status._hp > hp_max) Together::FitHp(*this);
    if (mp_max != old_mp_max || status._mp > mp_max) Together::FitMp(*this);
  }
}

void Player::OnChangedDbStat() {
  const DBGame_tb_player* record = HeroOrNull();
  // Without a record it starts from an empty DBStat; passing null would have RefreshStatus keep
  // the old one.
  RefreshStatus(record ? record->GetDBStat() : std::make_shared<DBStat>());
}

// The server only tells it when it loads the hero, and a scroll may have come since.
static void CountRenamesLeft(DBGame_tb_player& record) {
  // Starts from 0 so that repeated calls do not add up: two of one scroll and one of another make
  // 3 each time.
  record.change_name_count = 0;
  for (const int32_t scroll : Prices::kNewName)
    record.change_name_count += Inventory::Instance().GetItemCountInInventory(scroll);
}

void Player::OnChangedInvenItem() {
  if (DBGame_tb_player* record = HeroOrNull()) CountRenamesLeft(*record);
  RefreshStatus();
  RefreshParts();
  if (_gbjResource) ResourceManager::ModifyQuality(*_gbjResource);
  // Told last, once status and parts show the new equipment.
  if (QvClient* client = QvClient::Instance(); client && SharedPlaceManager::Instance())
    client->PlayerEvent_ChangeEquipment();
}

void Player::OnClearedPerkSlots() {
  if (!_perkmanager) return;
  // Takes the perks from the slots themselves, so they must still hold their _info when this is
  // called. The status is worked out after the buffs are gone.
  for (const auto& slot : _perkmanager->pSlots())
    if (slot->_info) _buffs->Remove_WithType(slot->_info->_buf);
  RefreshStatus();
}

// ---- Buffs ----

void Player::AddEquipBuffs() { HeroSetUp::AddEquipBuffs(*this, Inventory::Instance().GetEquipItems()); }

void Player::AddSavedBuffs() {
  if (const DBGame_tb_player* record = HeroOrNull()) HeroSetUp::AddSavedBuffs(*this, *record);
}

void Player::RefreshGuildBuffs() {
  using HeroSetUp::kGuildSpeed, HeroSetUp::kGuildSpeedInTown;
  // Both go first, so a second call does not stack them, and a hero who has left the guild or
  // whose speed skill has ended keeps neither.
  _buffs->Remove_WithUniqueKey(kGuildSpeed);
  _buffs->Remove_WithUniqueKey(kGuildSpeedInTown);

  // TheHero is reached only when there is a record.
  const DBGame_tb_guild_skill* speed = HeroOrNull() ? GuildSkillAtWork(EGuildSkill::Speed, TheHero()) : nullptr;
  if (!speed) return;
  const float bonus = GuildSkillBonus(EGuildSkill::Speed, speed->skill_level);
  constexpr float kUntilRemoved = 0;  // the server counts it down, also while the game is paused
  // The two take different parameters: this one a duration and then the bonus, the one for the
  // town the bonus alone.
  _buffs->Add(kGuildSpeed, EBufType::Bf_MoveSpeedRate, {kUntilRemoved, bonus}, this);
  _buffs->Add(kGuildSpeedInTown, EBufType::Bf_MoveSpeedRate_InTown, {bonus}, this);
}

// They work where there is a fight, as the passive skills of a rival do.
void Player::RefreshPassiveAllSkills() {
  const bool is_fight =
      Scene_Base::Is<Scene_Dungeon>() || Scene_Base::Is<Scene_Tutorial>() || Scene_Base::Is<Scene_PVPNormal>();
  // Elsewhere, or before there is a skill manager, the passive skills stay as they are.
  if (_skillmanager && is_fight) HeroSetUp::RefreshPassiveSkills(*this);
}

// ---- Looks ----

void Player::RefreshParts() {
  const Inventory& inventory = Inventory::Instance();
  Dress(inventory.GetEquipItems(), inventory.GetEquipSlot(EItemType::Weapon).get());
}

Job<> Player::ChangeSkin(int32_t skinKey, bool isSameCheck, bool isChangeStateToIdle) {
  // The job handed back ends after the pose is settled, not as soon as the skin is changed.
  return Start(CoIdleAfter(Hero::ChangeSkin(skinKey, isSameCheck, true), isChangeStateToIdle));
}

Job<> Player::ChangeDefaultSkin(bool isSameCheck, bool isChangeStateToIdle) {
  return Start(CoIdleAfter(Hero::ChangeDefaultSkin(isSameCheck, true), isChangeStateToIdle));
}

Task<> Player::CoIdleAfter(Job<> change, bool isChangeStateToIdle) {
  co_await change;
  // The state is read after the wait, because the hero may have fallen while the skin was
  // changing.
  if (IsIn({EPlayerState::Die, EPlayerState::Down}))
    PlayAnim(ECharacterAnimType::Die, true);  // a change of clothes raises nobody
  else if (isChangeStateToIdle)
    ChangeStateIdle();
}

void Player::ResetSetSortingLayerAndOrder() {
  Hero::ResetSetSortingLayerAndOrder();
  // The info over the head is an object of its own that may not exist yet, and it is sorted after
  // the body.
  if (_playerInfo) SortRenderers(_playerInfo->object());
}
