/*
 * Turns one touch by the hero into sounds, remarks, burnt oil, spent tools, buffs and loot.
 * UseMapObject picks the use by the thing's type and hands back its answer, which tells whether
 * the thing counts as searched. Remarks are picked by their index in the thing's row, so the
 * numbers in these functions must agree with the order of lines in the table. Nothing is
 * remembered here: whether a thing is open, taken or released is asked of the thing itself.
 */
#include "game/hero/travel/MapObjectUses.h"

#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "data/tables/TableManager.h"
#include "engine/value/Unicode.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/objects/Props.h"
#include "game/party/Together.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"

// ---- Steps that many uses share ----

// From 0 up to but without `count`.
static int32_t DrawBelow(int32_t count) { return engine::Engine::Current().random.Range(0, count); }

// Lets the hero say one of the lines in the thing's row.
static void SayLine(const MapObject& thing, int32_t index) {
  // The index has to fit the row, since at() throws if there are too few lines.
  UIPanel_Log::Monologue(TableManager::GetString(thing.pTableInfo()->_logs.at(static_cast<size_t>(index))));
}

static void PlayTouch(const MapObject& thing) {
  if (const sound touch = thing.pTableInfo()->_sound; touch != sound{})
    GameSoundManager::Instance().PlaySFXWithTableNoTask(touch);
}

static void BurnOil() {
  if (Lantern* lantern = Lantern::Instance()) lantern->SubOil(10, false);
}

static void OpenWithLine(LootProp& prop, int32_t line) {
  SayLine(prop, line);
  BurnOil();
  prop.Take();
}

// A thing that has nothing more to give only sounds, and gets a remark.
static bool FindSpent(const MapObject& thing, int32_t line) {
  PlayTouch(thing);
  SayLine(thing, line);
  return false;
}

static bool HasTool(int32_t item) { return Inventory::Instance().GetItemCountInInventory(item) > 0; }

static void SpendTool(int32_t item) {
  Inventory::Instance().RequestPacket_UseItem(item, 1);
  Together::Tell(&RoomSender::Add_RP_UseItem, item);
}

// Null if the row has no buff at this index, which must not be negative.
static const MapObjBuffInfo* BuffAt(const MapObject& thing, int32_t index) {
  return std::cmp_less(index, thing.pBuffs().size()) ? &thing.pBuffs()[static_cast<size_t>(index)] : nullptr;
}

// ---- The uses. Each tells whether the thing counts as searched. ----

// An empty box gets one of two remarks, from `first_remark` on.
static bool OpenBox(LootProp& box, int32_t first_remark) {
  if (box.pIsOpen()) return FindSpent(box, first_remark + DrawBelow(2));
  OpenWithLine(box, 1);
  return true;
}

static void RollCurse(Player& player, const MapObject& box) {
  constexpr int32_t kCursedPercent = 70, kCurses = 3;
  if (DrawBelow(100) >= kCursedPercent) return;
  const int32_t index = DrawBelow(kCurses);
  const MapObjBuffInfo* curse = BuffAt(box, index);
  if (!curse || !Buff_Creator::CheckCreatable(player.pBuffs(), curse->_buffType, curse->_params, true)) return;
  SayLine(box, index);
  if (IsInVillage())
    player.pBuffs().Add({}, curse->_buffType, curse->_params, &player);
  else
    Together::AddBuff(player, curse->_buffType, curse->_params, player);
}

static bool OpenCursedBox(Player& player, TreasureBox_Cursed& box) {
  constexpr int32_t kCurseLifter = 1304;
  if (box.pIsOpen()) return FindSpent(box, 6);
  SayLine(box, 3);
  BurnOil();
  // The lifter is spent only on a box that is not yet released. This has to come before the roll,
  // which a released box skips.
  if (!box.pIsRelease() && HasTool(kCurseLifter)) {
    SpendTool(kCurseLifter);
    box.Release();
  }
  if (!box.pIsRelease()) RollCurse(player, box);
  box.Take();
  return true;
}

// Searching costs oil each time, whether anything is found or not. There are `remarks` lines for finding nothing.
static bool Rummage(LootProp& prop, int32_t remarks) {
  const bool is_spent = prop.pIsOpen();
  if (is_spent || prop.pType() == EMapObjectType::Books) PlayTouch(prop);
  BurnOil();
  is_spent ? SayLine(prop, DrawBelow(remarks)) : prop.Take();
  return true;
}

static bool CoLantern(LootProp& lantern) { return Rummage(lantern, 1); }

static bool PryGem(GemInBrick& gem) {
  constexpr int32_t kPlainPick = 1305, kFinePick = 1315;
  if (gem.pIsTaken()) return FindSpent(gem, 1);
  if (!HasTool(kPlainPick) && !HasTool(kFinePick)) {
    SayLine(gem, 1);
    gem.UseItem();  // the gem stays, but is offered no more
    return false;
  }
  OpenWithLine(gem, 3);
  // With both picks in the bag, 1315 is spent and 1305 is kept.
  SpendTool(HasTool(kFinePick) ? kFinePick : kPlainPick);
  return true;
}

static bool LiftGem(GemInPyramidCoffin& gem) {
  if (gem.pIsTaken()) return FindSpent(gem, 1);
  OpenWithLine(gem, 3);
  return false;
}

static bool ReadBook(Player& player, ElderBook& book) {
  constexpr int32_t kPages = 4;
  BurnOil();
  if (!book.pIsOpen()) {
    FindSpent(book, kPages);
    return true;
  }
  const int32_t page = DrawBelow(kPages);
  SayLine(book, page);
  if (const MapObjBuffInfo* gift = BuffAt(book, page)) player.pBuffs().Add({}, gift->_buffType, gift->_params, &player);
  book.Close();
  return true;
}

static void Village_PvP_Npc(const MapObject& knight) {
  PlayTouch(knight);
  if (UIManager* panels = UIManager::Instance()) panels->ShowPanel(EUIPanelType::Panel_Knight);
}

void RemarkOn(const MapObject& thing) {
  // Counts the lines before the first blank one. If 12 and 15 have text, the keys {12, 15, 0, 20}
  // give 2, so the draw is 0 or 1 and the last key is not reached. A row without lines stays
  // silent, which also keeps DrawBelow from an empty range.
  const auto& logs = thing.pTableInfo()->_logs;
  const auto is_blank = [](int32_t key) { return key == 0 || engine::Trim(TableManager::GetString(key)).empty(); };
  const auto lines = static_cast<int32_t>(std::ranges::find_if(logs, is_blank) - logs.begin());
  if (lines > 0) SayLine(thing, DrawBelow(lines));
}

// What has no use of its own.
static void Common(const MapObject& thing) {
  RemarkOn(thing);
  PlayTouch(thing);
}

bool AsksBeforeUse(const MapObject& thing) {
  const auto* box = dynamic_cast<const TreasureBox_Platinum*>(&thing);
  return box && !box->pIsOpen();
}

bool UseMapObject(Player& player, MapObject& thing) {
  using Type = EMapObjectType;
  // A cast to a reference throws if the object is not of that class, so each type listed here must
  // belong to objects of the class it is cast to.
  switch (thing.pType()) {
    case Type::TreasureBox: return OpenBox(dynamic_cast<LootProp&>(thing), 4);
    case Type::TreasureBox_Platinum: return OpenBox(dynamic_cast<LootProp&>(thing), 3);
    // Opens like the other boxes, but does not count as searched.
    case Type::TreasureBox_Gold: OpenBox(dynamic_cast<LootProp&>(thing), 3); return false;
    case Type::TreasureBox_Cursed: return OpenCursedBox(player, dynamic_cast<TreasureBox_Cursed&>(thing));
    case Type::BookShelf:
    case Type::Shelf:
    case Type::Books:
    case Type::Sack:
    case Type::Stuff: return Rummage(dynamic_cast<LootProp&>(thing), 2);
    case Type::Lantern: return CoLantern(dynamic_cast<LootProp&>(thing));
    case Type::GemInBrick: return PryGem(dynamic_cast<GemInBrick&>(thing));
    case Type::GemInPyramidCoffin: return LiftGem(dynamic_cast<GemInPyramidCoffin&>(thing));
    case Type::ElderBook: return ReadBook(player, dynamic_cast<ElderBook&>(thing));
    case Type::Devil_Statue: SayLine(thing, dynamic_cast<DevilStatue&>(thing).pIsRelease() ? 0 : 1); return false;
    case Type::Npc_Knight: Village_PvP_Npc(thing); return false;
    case Type::DungeonNpc_GoblinShop: return false;  // the state sees to the talk
    default: Common(thing); return false;
  }
}
