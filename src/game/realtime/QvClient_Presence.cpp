// What those in the same village are told of the hero: where it is, and how it looks.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/VillagePlace.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "records/Shop.h"

using google::protobuf::RepeatedPtrField;

// ---- The pieces of a description ----

// Outside the village the hero is said to stand where it left it.
static engine::Vec3 GetPlayerPosition(const Player& hero) {
  // The live position counts only in the village. Elsewhere a fixed point stands in, with its x
  // from the village and zero for the rest. GetPlayerInfo matches it with region 1 and room 0,
  // while PlayerEvent_Move sends the hero's actual room along with it.
  return IsInVillage() ? hero.object().Position() : engine::Vec3{VillagePlace::X(0), 0, 0};
}

// What it wears adds to the stats wherever they are shown, so they go out without that.
static void GetPlayerStatus(const HeroStatus& status, PlayerEvent::PlayerStatus& to) {
  // Without a stat record, a default one supplies the six attributes. Level, experience and class
  // come from the status itself either way.
  const DBStat own = status._dbStat ? *status._dbStat : DBStat();
  to.set_level(status._level);
  to.set_exp(status._exp);
  to.set_exp_max(status._exp_max);
  to.set_strength(own._str);
  to.set_dexterity(own._dex);
  to.set_intelligence(own._int);
  to.set_constitution(own._con);
  to.set_wisdom(own._wis);
  to.set_luck(own._luk);
  to.set_class_(status._class);
}

// Takes a reference, so both callers first check that the hero has such a record.
static void GetPlayerDeco(const DBGame_tb_player_deco& deco, PlayerEvent::PlayerDeco& to) {
  to.set_deco1(deco.deco1);
  to.set_deco2(deco.deco2);
  to.set_deco3(deco.deco3);
  to.set_deco4(deco.deco4);
  to.set_deco5(deco.deco5);
  to.set_deco6(deco.deco6);
  to.set_deco7(deco.deco7);
}

static void GetPlayerOptions(const Player& hero, PlayerEvent::PlayerOptions& to) {
  to.set_hide_skin(hero.pHideSkin());
  to.set_hide_helm(hero.pHideHelm());
}

// Works for each message that has set_id and set_value, which is how plain options and runes can
// share it. The value is the one from the start, in keeping with the item's other numbers.
static void PutOption(const BaseOption& option, auto& to) {
  to.set_id(static_cast<int32_t>(option._option));
  to.set_value(option._valueWhenStarted);
}

// Numbers travel as they were rolled: who receives them adds the reinforcement.
static void ConvertEquipItemInfoForProto3(const EquipInfo& item, PlayerEvent::ItemInfo& to) {
  // An item without base info leaves the message blank. GetPlayerEquips has added the entry by
  // then, so the slot is still sent, with its number and an empty item.
  if (!item._baseInfo) return;
  to.set_key(item.Key());
  to.set_att_min_phy(item._att_min_phy_WhenStarted);
  to.set_att_max_phy(item._att_max_phy_WhenStarted);
  to.set_att_min_mag(item._att_min_mag_WhenStarted);
  to.set_att_max_mag(item._att_max_mag_WhenStarted);
  to.set_def_phy(item._def_phy_WhenStarted);
  to.set_def_mag(item._def_mag_WhenStarted);
  to.set_hp(item._hp_WhenStarted);
  to.set_mp(item._mp_WhenStarted);
  to.set_reinforce_level(item._reinforce);
  to.set_reform(item._reform);
  to.set_rune_cost(item._rune_cost);
  to.set_rune_cost_used(item._rune_cost_used);
  to.set_skin_id(item._skin_id);
  to.set_sealed(item._is_sealed);
  to.set_ego_type(item._ego_type);
  to.set_ego_level(item._ego_level);
  to.set_feeling(static_cast<int32_t>(item._feeling));
  // One field carries either the weapon's or the armour's status. A reader has to look at the key
  // to know which of the two it holds.
  to.set_status(ItemTool::IsWeapon(item.Key()) ? static_cast<int32_t>(item._weapon_status)
                                               : static_cast<int32_t>(item._armor_status));
  to.set_maker(item._maker);
  for (const EquipOption& option : item._options) PutOption(option, *to.add_options());
  for (const EquipOption& option : item._produce_options) PutOption(option, *to.add_produce_options());
  // A rune is an option with one field more: PutOption fills the id and value, and the rune itself
  // is set here.
  for (const RuneOption& option : item._rune_options) {
    PlayerEvent::RuneItemOption& rune = *to.add_runes();
    rune.set_rune(option._rune);
    PutOption(option, rune);
  }
}

// Empty slots are skipped, so an entry's place in the list says nothing and each one names its
// slot. Entries keep the order of the inventory's slots, and PlayerEvent_ChangeEquipment relies on
// that when it compares two lists as text.
static void GetPlayerEquips(RepeatedPtrField<PlayerEvent::EquipInfo>& to) {
  for (const auto& slot : Inventory::Instance().pEquipSlots()) {
    const auto item = slot->Equip();
    if (!item) continue;
    PlayerEvent::EquipInfo& worn = *to.Add();
    worn.set_equip_slot_no(slot->_equip_id);
    ConvertEquipItemInfoForProto3(*item, *worn.mutable_item_info());
  }
}

// Unlike equipment and perks, empty slots are sent too, so the list has one entry for each quick
// slot.
static void GetPlayerSkills(const Player& hero, RepeatedPtrField<PlayerEvent::SkillInfo>& to) {
  if (!hero._skillmanager) return;
  for (const auto& quick : hero._skillmanager->pQuicks()) {
    const SkillInfo* skill = quick->Skill();
    PlayerEvent::SkillInfo& slot = *to.Add();
    // The entry has already been added, so the size less one is its own index: the first gets 0,
    // the third 2.
    slot.set_skill_slot_no(to.size() - 1);
    // Key 0 stands for an empty slot, or for a skill without base info.
    slot.set_skill_key(skill && skill->_baseInfo ? skill->_baseInfo->_key : 0);
  }
}

// Empty slots are left out and no slot number is sent, so others learn which perks the hero has
// and their points, but not where they sit.
static void GetPlayerPerks(const Player& hero, RepeatedPtrField<PlayerEvent::PerkInfo>& to) {
  if (!hero._perkmanager) return;
  for (const auto& slot : hero._perkmanager->pSlots()) {
    if (!slot->_info) continue;
    PlayerEvent::PerkInfo& perk = *to.Add();
    perk.set_key(slot->_info->_key);
    perk.set_point(slot->_point);
  }
}

// ---- The whole hero ----

bool QvClient::GetPlayerInfo(PlayerEvent::PlayerInfo& info) const {
  const Player* hero = Player::Instance();
  const DBGame_tb_player* record = HeroOrNull();
  // Everything that can fail is checked before the first field is set, so on false the caller's
  // message is unchanged. The region's channel is needed because its name is part of the
  // description.
  if (!hero || !hero->pHeroStatus() || !record || !_channel_region) return false;
  const bool is_in_village = IsInVillage();
  info.set_is_gm(record->is_gm);
  info.set_id(record->id);
  info.set_player_name(record->name);
  info.set_skin_id(record->skin_id);
  // In a stage, region 1 and room 0 replace the real ones, to agree with the substitute position
  // that GetPlayerPosition gives there.
  info.set_region(is_in_village ? record->region : 1);
  info.set_room_id(is_in_village ? hero->pRoomID() : 0);
  info.set_channel(_channel_region->GetChannelName());
  info.set_pass_right_stage_clear(record->pass_right && record->pass_right->paid_pass_stageclear_remains > 0);
  // Without a pet the field stays unset, as do the guild's fields below for a hero without a
  // guild.
  if (const Pet* pet = hero->pPet(); pet && pet->pTableInfo()) info.set_pet_id(pet->pTableInfo()->_key);
  if (record->HasMyGuild()) {
    info.set_guild_id(record->guild_info->guild->id);
    info.set_guild_name(record->guild_info->guild->guild_name);
  }
  // Calling mutable_deco creates the submessage, so it is called only when there is a record.
  // Otherwise the description carries no deco at all, rather than one full of zeros.
  if (record->deco) GetPlayerDeco(*record->deco, *info.mutable_deco());
  Put(*info.mutable_position(), GetPlayerPosition(*hero));
  GetPlayerStatus(*hero->pHeroStatus(), *info.mutable_status());
  GetPlayerOptions(*hero, *info.mutable_options());
  GetPlayerEquips(*info.mutable_equips());
  GetPlayerSkills(*hero, *info.mutable_skills());
  GetPlayerPerks(*hero, *info.mutable_perks());
  return true;
}

// Publishes by name rather than through a joined channel, so the description can also go to a
// single player's private channel. If the hero cannot be described, nothing is sent.
void QvClient::PublishPlayerInfo(const std::string& channel_name) {
  PlayerEvent::PlayerInfo info;
  if (GetPlayerInfo(info)) PublishPlayerEvent(channel_name, PacketEventEnum::PlayerEnterVillage, info);
}

// The same question that GreetVillage puts to the whole region, here to one player. The payload is
// the hero's own id, which says who is asking.
void QvClient::RetrievePlayerForVillageManager(int32_t player_id) {
  PublishPlayerEvent(GetPlayerPrivateChannel(player_id), PacketEventEnum::RetrievePlayerInVillage, Numbers({OwnId()}));
}

// ---- What changes ----

// A message about the own hero.
template <class Message>
static Message OwnChange() {
  // Message must have a set_player_id. The caller adds what has changed and publishes it.
  Message change;
  change.set_player_id(OwnId());
  return change;
}

void QvClient::PlayerEvent_Move(int32_t move_type) {
  const Player* hero = Player::Instance();
  if (!hero || !_channel_region) return;
  auto move = OwnChange<PlayerEvent::PlayerMove>();
  move.set_move_type(move_type);
  move.set_room_id(hero->pRoomID());
  // The last latency measured, in seconds; it starts at 0.
  move.set_latency(_latency);
  Put(*move.mutable_position(), GetPlayerPosition(*hero));
  PublishOn(_channel_region, PacketEventEnum::PlayerMove, move);
}

void QvClient::PlayerEvent_LeaveVillage() {
  // RegionChannel_Join calls this before it replaces the channel, so the farewell reaches those in
  // the old one. After the replacement, the new channel would hear it instead. On the first
  // arrival there is no old channel, and PublishOn sends nothing.
  if (HeroOrNull()) PublishOn(_channel_region, PacketEventEnum::PlayerLeaveVillage, Numbers({OwnId()}));
}

// The numbers are told apart by their order alone: the hero first, then the emoticon. The skin and
// pet messages below follow the same pattern.
void QvClient::PlayerEvent_Emoji(int32_t emoticon_id) {
  PublishOn(_channel_region, PacketEventEnum::PlayerEmoji, Numbers({OwnId(), emoticon_id}));
}

void QvClient::PlayerEvent_ChangeSkin(int32_t skin_key) {
  PublishOn(_channel_region, PacketEventEnum::PlayerSkinChanged, Numbers({OwnId(), skin_key}));
}

void QvClient::PlayerEvent_ChangeRoom() {
  if (const Player* hero = Player::Instance())
    PublishOn(_channel_region, PacketEventEnum::PlayerRoomIdChanged,
              Numbers({OwnId(), hero->pRegionID(), hero->pRoomID()}));
}

void QvClient::PlayerEvent_ChangePet(int32_t pet_id) {
  PublishOn(_channel_region, PacketEventEnum::PlayerPetChanged, Numbers({OwnId(), pet_id}));
}

// The player is the caller's choice and need not be the own hero, so OwnChange is not used here.
void QvClient::PlayerEvent_ChangeGuildName(int32_t player_id, const std::string& guild_name) {
  PlayerEvent::PlayerGuildChanged change;
  change.set_player_id(player_id);
  change.set_guild_name(guild_name);
  PublishOn(_channel_region, PacketEventEnum::PlayerGuildChanged, change);
}

// The status comes from the caller, not from Player, and passes through GetPlayerStatus, so it
// leaves out what the equipment adds, just as the whole description does.
void QvClient::PlayerEvent_ChangeStatus(const HeroStatus& status) {
  auto change = OwnChange<PlayerEvent::PlayerStatusChanged>();
  GetPlayerStatus(status, *change.mutable_status());
  PublishOn(_channel_region, PacketEventEnum::PlayerStatusChanged, change);
}

// Sends the full list of filled slots, even if it is empty, while PlayerEvent_ChangePerk sends a
// single key with its points.
void QvClient::PlayerEvent_SetPerks() {
  if (!Player::Instance()) return;
  auto change = OwnChange<PlayerEvent::PlayerPerkChanged>();
  GetPlayerPerks(*Player::Instance(), *change.mutable_perks());
  PublishOn(_channel_region, PacketEventEnum::PlayerPerkChanged, change);
}

void QvClient::PlayerEvent_ChangePerk(int32_t perk_key, int32_t points) {
  auto change = OwnChange<PlayerEvent::PlayerPerkChangedOne>();
  change.set_key(perk_key);
  change.set_point(points);
  PublishOn(_channel_region, PacketEventEnum::PlayerPerkChangedOne, change);
}

// Sends all quick slots even when only one has changed, so that an emptied slot is told as key 0.
void QvClient::PlayerEvent_ChangeSkills() {
  if (!Player::Instance()) return;
  auto change = OwnChange<PlayerEvent::PlayerSkillChanged>();
  GetPlayerSkills(*Player::Instance(), *change.mutable_skills());
  PublishOn(_channel_region, PacketEventEnum::PlayerSkillChanged, change);
}

void QvClient::PlayerEvent_ChangeCustomizing() {
  if (!HeroOrNull() || !TheHero().deco) return;
  auto change = OwnChange<PlayerEvent::PlayerDecoChanged>();
  GetPlayerDeco(*TheHero().deco, *change.mutable_decos());
  PublishOn(_channel_region, PacketEventEnum::PlayerDecoChanged, change);
}

void QvClient::PlayerEvent_ChangeEquipment() {
  if (!Player::Instance()) return;
  auto change = OwnChange<PlayerEvent::PlayerEquipChanged>();
  GetPlayerEquips(*change.mutable_equips());
  // The hero's id is part of this text, so two heroes with equal equipment do not count as the
  // same.
  const std::string worn = change.SerializeAsString();
  // The exchange stores the new text and returns the old one in a single step. If A was told last,
  // A again stops here, while B is stored and sent. GreetVillage clears the memory, so the first
  // call after an arrival is compared with nothing told before.
  if (std::exchange(_told_equipment, worn) == worn) return;
  PublishOn(_channel_region, PacketEventEnum::PlayerEquipmentChanged, change);
}

// Both options go out together, whichever of them was switched.
void QvClient::PlayerEvent_ChangeSkinAndHelmOption() {
  if (!Player::Instance()) return;
  auto change = OwnChange<PlayerEvent::PlayerOptionChanged>();
  GetPlayerOptions(*Player::Instance(), *change.mutable_options());
  PublishOn(_channel_region, PacketEventEnum::PlayerOptionsChanged, change);
}
