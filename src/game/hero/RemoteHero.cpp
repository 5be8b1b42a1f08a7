/*
 * Holds what another player's hero wears, knows and has spent on perks, and turns it into looks,
 * status and buffs. SetEquips stores the equipment, from which RefreshParts dresses the body and
 * WorkOutStatus rebuilds the status. Perks live on as buffs, so the methods that change `_perks`
 * also have to bring those buffs into step. The name plate needs SpawnNamePlate before WriteName,
 * which does nothing without a plate.
 */
#include "game/hero/RemoteHero.h"

#include "app/assets/ResourceManager.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/lookups/Rows.h"
#include "engine/core/BoxCollider.h"
#include "engine/text/Markup.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/inventory/Slot.h"
#include "tables/Buff.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;

void RemoteHero::Despawn() {
  if (_ui_name) ResourceManager::Instance().DespawnGbj(&_ui_name->object());
  if (Pet* pet = PetManager::Instance() ? PetManager::Instance()->Get(this) : nullptr) pet->Despawn();
  _perks.clear();
  _skills.clear();
  _equips.clear();
  Hero::Despawn();
}

// ---- Equipment ----

HeroSetUp::Equips RemoteHero::GetEquipsForDouble() const { return HeroSetUp::WornItems(_equips); }

// The new equipment has to be stored first, since both refreshes read `_equips`. With both flags
// false it is only stored.
void RemoteHero::SetEquips(EquipMap equips, bool refreshParts, bool refreshStatus) {
  _equips = std::move(equips);
  if (refreshParts) RefreshParts();
  if (refreshStatus) WorkOutStatus();
}

void RemoteHero::WorkOutStatus() {
  if (!pHeroStatus()) return LogError("avatars", "ERROR");
  const HeroSetUp::Equips worn = HeroSetUp::WornItems(_equips);
  // The buffs of the former equipment go first; AddEquipBuffs would otherwise add to them at every
  // call.
  pBuffs().Remove_ItemBuffs();
  pHeroStatus()->Refresh(worn, nullptr);
  HeroSetUp::AddEquipBuffs(*this, worn);
  pBuffs().Reapply();
}

void RemoteHero::RefreshParts() {
  const HeroSetUp::Equips worn = HeroSetUp::WornItems(_equips);
  Slot_Equip hand;
  // The weapon is wrapped in a slot made just for this call, and no weapon at all is passed on as
  // null.
  hand._itemInfo = HeroSetUp::WeaponAmong(worn);
  hand._item_count = 1;
  Dress(worn, hand._itemInfo ? &hand : nullptr);
}

// ---- Perks: a buff for each point ----

void RemoteHero::AddPerkBuffs(int32_t perk_key, int32_t points) {
  // The row is not checked here: callers pass only keys that RowOf has found.
  const Table_Perk::Values& perk = *Table_Perk::GetItem(perk_key);
  // `_perks` keeps the points as reported and the cap works here: 7 points in a perk with a
  // maximum of 5 give 5 buffs, and 0 points give none.
  for (int32_t point = 0; point < std::min(points, perk._max_point); ++point)
    pBuffs().Add("", perk._buf, perk._buf_p, this);
}

void RemoteHero::ClearPerks() {
  for (const auto& [key, points] : std::exchange(_perks, {})) pBuffs().Remove_WithType(Table_Perk::GetItem(key)->_buf);
}

void RemoteHero::SetPerks(const std::map<int32_t, int32_t>& perks, bool refreshStatus) {
  ClearPerks();
  for (const auto& [key, points] : perks) {
    // Unknown keys never enter `_perks`, which is why the other methods may use the rows of its
    // keys unchecked.
    if (!RowOf<Table_Perk>(key)) continue;
    _perks[key] = points;
    AddPerkBuffs(key, points);
  }
  pBuffs().Reapply(EBufType::Perk_14_Temperance_1_0);
  pBuffs().Reapply(EBufType::Perk_14_Temperance_1_1);
  if (refreshStatus) WorkOutStatus();
}

// Several perks may give the same buff.
void RemoteHero::ChangePerk(int32_t perk_key, int32_t points, bool refreshStatus) {
  const Table_Perk::Values* changed = RowOf<Table_Perk>(perk_key);
  if (!changed) return;
  // This also takes the buffs that other perks gave, so the loop below adds them again for each
  // perk that shares the buff. With 2 and 3 points in two such perks, raising the first to 4
  // removes 5 buffs and adds 4 and 3, if the maxima allow it.
  pBuffs().Remove_WithType(changed->_buf);
  _perks[perk_key] = points;
  for (const auto& [key, spent] : _perks)
    if (Table_Perk::GetItem(key)->_buf == changed->_buf) AddPerkBuffs(key, spent);
  if (refreshStatus) WorkOutStatus();
}

// ---- Touch ----

void RemoteHero::FitTouchBox() {
  BoxCollider* touch = GetComponent<BoxCollider>();
  if (!touch) touch = &object().AddComponent<BoxCollider>();
  const Box body = pBox_Body();
  const Vec2 size{body.max_x - body.min_x, body.max_y - body.min_y};
  // The offset is the middle of the body: from (-0.5, 0) to (0.5, 1.6) it becomes (0, 0.8).
  touch->offset = Vec2{body.min_x, body.min_y} + size / 2;
  // A body with hardly any height would leave nothing to touch, so it gets a fixed size.
  touch->size = size.y < 0.1f ? Vec2{0.3f, 0.75f} : size;
}

void RemoteHero::OnPointerDown(const PointerEvent&) {
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnClickEntity(this));
}

// ---- The name plate ----

void RemoteHero::SpawnNamePlate() {
  if (_ui_name || !UIManager::HUDRoot()) return;
  SceneObject* plate = ResourceManager::Instance().SpawnNow(prefab::UIPlayerName, UIManager::HUDRoot());
  _ui_name = plate ? plate->GetComponent<UIPlayerName>() : nullptr;
}

void RemoteHero::WriteName(std::string_view name, bool is_gm, bool is_my_friend, std::string_view guild_name) {
  if (!_ui_name) return;
  const std::string_view form = is_gm          ? "<color=#33ff99>GM {1}</color>"
                                : is_my_friend ? "<color=#d8b514>Lv{0}</color> <color=#008CFF>{1}</color>"
                                               : "<color=#d8b514>Lv{0}</color> {1}";
  const Vec2 offset{0, is_gm || is_my_friend ? 7.0f : 0};
  // Only the name is escaped, because the tags of the form itself must keep working. The form for
  // a GM has no {0}, so the level is not shown there.
  _ui_name->Init(this, Format(form, pStatus()._level, EscapeMarkup(name)), offset);
  if (!is_gm && !guild_name.empty()) _ui_name->SetGuildName(guild_name);
}
