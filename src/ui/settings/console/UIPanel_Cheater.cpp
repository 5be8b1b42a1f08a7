/*
 * Runs typed console commands and shortcut buttons for testing. Parse compares a line with the
 * words of kConsoleCommands in order, wraps what follows the match in a ConsoleArgument and calls
 * the command's function. Commands on the hero pass through OfHero, which skips them when there is
 * no hero and detaches those that are coroutines. Where a command is offered to Together first, it
 * is carried out locally only if Tell returns false. Words without a function are recognised but
 * do nothing here.
 */
#include "ui/settings/console/UIPanel_Cheater.h"

#include "app/camera/CameraManager.h"
#include "core/EditorDebug.h"
#include "engine/value/Unicode.h"
#include "game/combat/HeroStatus.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/hero/pets/Pet.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "game/realtime/QvClient.h"
#include "game/shop/ADManagerWrapper.h"
#include "records/Item.h"
#include "tables/Monster.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/social/guild/Panel_Guild.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

REGISTER_COMPONENT(UIPanel_Cheater);
OPERATIONS(UIPanel_Cheater, Parse, OnClick_Cheat, OnClick_AllKill, OnClick_Bossroom, OnClick_Lastroom,
           OnClick_Stage_All_Clear, OnClick_Add_Stage_Extra_Ticket, OnClick_Add_Stage_Mopup_Ticket,
           OnClick_ResetStageLimit, OnClick_RaidReset, OnClick_TestAD, OnClick_ShowTestUI, OnClick_ResetTutorial);

namespace {

// Reads the number that a text begins with; 0 if its first word is none.
int32_t GetIntByStr(std::string_view text) {
  // Trimmed first, so that leading spaces don't make the first word empty: "  12 abc" gives 12.
  text = engine::Trim(text);
  return engine::ParseInt32(text.substr(0, text.find(' '))).value_or(0);
}

// What follows a command's word.
struct ConsoleArgument {
  // Keeps the rest of the line twice: whole, for notices and chat where inner spaces matter, and
  // split at white space, for numbers and options.
  explicit ConsoleArgument(std::string_view rest) : text(engine::Trim(rest)) {
    std::istringstream stream(text);
    for (std::string word; stream >> word;) words.push_back(word);
  }

  // 0 when that word is missing or no number.
  int32_t Number(size_t index = 0) const { return index < words.size() ? GetIntByStr(words[index]) : 0; }

  // The number of an option such as "lv20".
  std::optional<int32_t> Option(std::string_view name) const {
    // The first word with this beginning decides, even if no number follows it. An option name
    // that begins another one, as "c" begins "cell", can therefore catch the other's word.
    for (const std::string_view word : words)
      if (word.starts_with(name)) return engine::ParseInt32(word.substr(name.size()));
    return std::nullopt;
  }

  std::string text;
  std::vector<std::string> words;
};

// ---- The hero ----

void ClearShields(Player& hero, const ConsoleArgument&) {
  for (const auto type : {HeroStatus::EShieldType::Shield, HeroStatus::EShieldType::Perk_1406})
    hero.pHeroStatus()->SetSheld(type, 0, 0);
}

void SetMana(Player& hero, const ConsoleArgument& amount) {
  // "mp" alone fills the mana, "mp 50" sets it to 50, and a word that is no number counts as 0.
  amount.text.empty() ? hero.pHeroStatus()->MaxMp() : hero.pHeroStatus()->SetMp(amount.Number());
}

void SetHealth(Player& hero, const ConsoleArgument& amount) {
  if (amount.text.empty()) return hero.pHeroStatus()->MaxHp();
  // When Tell returns true the change has gone out as a packet, and the local steps below must not
  // repeat it.
  if (Together::Tell(&RoomSender::AddPacket_Player_SetHP, hero.pClientID(), amount.Number())) return;
  hero.pHeroStatus()->SetHp(amount.Number());
  // Setting the value alone isn't taken for a death, so anything below 1 also kills the hero. A
  // word that is no number counts as 0 and does the same.
  if (amount.Number() < 1) hero.Kill(true);
}

void SayInVillage(Player& hero, const ConsoleArgument& line) { hero.pUIHelper().SendRegionChat(line.text); }

// ---- Items. Only the server can grant any: the first two only tell whether there would be room. ----

void CheckRoomFor(int32_t item, int32_t count) {
  if (!Inventory::Instance().CheckInsertAllItemToInventory(item, count)) Tell(256009 /* That doesn't fit in */);
}

void CheckItem(const ConsoleArgument& item) {
  if (item.words.size() >= 2) CheckRoomFor(item.Number(0), item.Number(1));
}

void CheckReinforcedItem(const ConsoleArgument& item) {
  // Takes exactly three words, the first as the item and the third as the count: "1001 5 2" asks
  // for room for two of item 1001. More words bring a message, fewer do nothing.
  if (item.words.size() > 3) Tell(256010 /* Too many words */);
  if (item.words.size() == 3) CheckRoomFor(item.Number(0), item.Number(2));
}

void DropAtHero(Player& hero, const ConsoleArgument& key) {
  // The item gets an empty option record. Nothing drops if the item can't be made or there is no
  // drop manager.
  const auto item = ItemTool::CreateItem(key.Number(), std::make_shared<DBGame_tb_item_option>());
  if (DropItemManager* drops = DropItemManager::Instance(); drops && item)
    drops->Spawn({.item = item, .roomID = hero.pRoomID(), .x = hero.GetPosV2().x});
}

// ---- The dungeon ----

void Warp(Player& hero, int32_t room, int32_t cell) {
  Map& map = *Map::Instance();
  // The pet travels along so that it isn't left in the old room; the pointer is null for a hero
  // without one.
  for (Entity* traveller : std::initializer_list<Entity*>{&hero, hero.pPet()}) {
    if (!traveller) continue;
    traveller->SetMapRoom(room);
    traveller->SetPos(map.GetPos(room, cell));
  }
  // Shown after both have moved, and the camera follows last, when the hero already stands at the
  // new place.
  map.Show(room, 2);
  CameraManager::Instance()->FollowPlayer();
}

void WarpToBoss(Player& hero, const ConsoleArgument&) {
  const MonsterManager* monsters = MonsterManager::Instance();
  // Takes the first boss, if there is a monster manager and its list isn't empty; otherwise the
  // command ends without a word.
  const MapRoom* room = monsters && !monsters->pBosses().empty() ? monsters->pBosses()[0]->FindRoom() : nullptr;
  if (!room || room->pDoors().empty()) return;
  // The target is the far side of the first door of the boss's room, so the hero arrives outside
  // it and can still walk in.
  const Door& door = *room->pDoors()[0];
  if (Together::Tell(&RoomSender::Add_RP_BossRoom, door.pLinkedRoomID(), door.pLinkedCellID())) return;
  Warp(hero, door.pLinkedRoomID(), door.pLinkedCellID());
}

void WarpToLastRoom(Player& hero, const ConsoleArgument&) {
  for (const auto& room : Map::Instance()->pRooms()) {
    // The second door is used below, so a last room with fewer than two doors is passed over.
    // Unlike WarpToBoss, this lands at the door's own cell, inside the room.
    if (!room->pIsLastRoom() || room->pDoors().size() < 2) continue;
    // The key and the region are set before the warp, so that they already hold when the hero
    // arrives.
    DungeonInfo::Instance()._haveDoorKey = true;
    hero.SetRegion(DungeonInfo::Instance()._dungeonID);
    return Warp(hero, room->pDoors()[1]->pRoomID(), room->pDoors()[1]->pCellID());
  }
}

void KillAllMonsters(const ConsoleArgument&) {
  if (!MonsterManager::Instance()) return;
  const auto monsters = MonsterManager::Instance()->pMonsters();  // a copy: deaths change the list
  for (const auto& [id, monster] : monsters)
    if (monster) monster->Kill(false);
}

// "mon 10001 c3 lv20"
Task<> SpawnMonsters(Ref<Player> hero, ConsoleArgument monster) {
  constexpr int32_t kMostAtOnce = 50;
  const int32_t key = monster.Number();
  if (!Table_Character_Monster::GetItem(key))
    co_return EditorDebug::Log(engine::Format("Table_Character_Monster not found(key = {0})", key));
  const MapRoom* room = hero->FindRoom();
  const Ref<MonsterManager> monsters = MonsterManager::Instance();
  if (!room || !monsters) co_return EditorDebug::Log("던전에서만 가능");  // only in dungeons
  const float ahead = hero->GetPosV2().x + (hero->GetDirection() > 0 ? 1.5f : -1.5f);
  // Keeps the spot 0.4 inside the walls. In a room from 0 to 10, a hero at 9.5 facing right aims
  // at 11 and gets 9.6. In a room narrower than 0.8 the right limit wins, where std::clamp would
  // be undefined.
  const float x = std::min(std::max(ahead, room->pLeft() + 0.4f), room->pRight() - 0.4f);
  const int32_t level = monster.Option("lv").value_or(hero->pHeroStatus()->_level);
  // One monster is the default and 50 the most: "c80" makes 50, "c0" none. They come one after
  // another, and hero and manager are tested again each time because either may be gone after a
  // wait.
  for (int32_t left = std::min(monster.Option("c").value_or(1), kMostAtOnce); left > 0 && hero && monsters; --left)
    co_await monsters->Spawn(key, level, hero->pRoomID(), x, 1, true, "");
}

// "mo 200 cell4"
Task<> SpawnMapObject(Ref<Player> hero, ConsoleArgument thing) {
  if (!Table_MapObject::GetItem(thing.Number()))
    co_return EditorDebug::Log(engine::Format("Table_MapObject not found(key = {0})", thing.Number()));
  if (!MapObjectManager::Instance()) co_return;
  const auto spawned = co_await MapObjectManager::Instance()->Spawn(thing.Number());
  // The hero is tested again after the wait. Without a "cell" option the object is put in cell 0.
  if (spawned && hero) spawned->SetMapRoomID_CellID(hero->pRoomID(), thing.Option("cell").value_or(0));
}

// ---- Panels ----

void Announce(const ConsoleArgument& notice) {
  if (QvClient* realtime = QvClient::Instance()) realtime->GMNotice(notice.text);
}

void OpenNamedPanel(const ConsoleArgument& panel) {
  if (panel.text == "cashshop") OpenPanel(EUIPanelType::Panel_CashShop);
}

Task<> ToggleGuild(Ref<UIManager> panels, std::string view) {
  const auto guild = co_await panels->GetPanel<Panel_Guild>(EUIPanelType::Panel_Guild);
  if (!guild) co_return;
  // The same command closes an open guild panel; the view word then has no effect.
  if (guild->IsShow()) co_return guild->Hide();
  guild->Show();
  // The view must match exactly. An empty or unknown word just opens the panel.
  if (view == "conf") guild->GoToGuildConfig();
  if (view == "board") guild->GoToGuildBoard();
  if (view == "info") guild->GoToGuildInformation(1);
  if (view == "list") guild->GoToGuildList();
  if (view == "make") guild->GoToGuildMake();
  if (view == "member") guild->GoToGuildMemberList();
}

// Runs a command on the hero; where there is none, nothing happens.
template <void kCommand(Player&, const ConsoleArgument&)>
void OfHero(const ConsoleArgument& argument) {
  if (Player* hero = Player::Instance()) kCommand(*hero, argument);
}
template <Task<> kCommand(Ref<Player>, ConsoleArgument)>
void OfHero(const ConsoleArgument& argument) {
  // The coroutine takes its argument by value, since it can go on after Parse has returned and the
  // original argument is gone.
  if (Player* hero = Player::Instance()) Detach(kCommand(hero, argument));
}

struct ConsoleCommand {
  std::string_view word;
  void (*run)(const ConsoleArgument& argument) = nullptr;  // none: known, but the server's business
};

// In the order in which they are tried: a longer word stands before its own beginning.
constexpr ConsoleCommand kConsoleCommands[] = {
    {"gmnotice", Announce},
    {"shieldclear", OfHero<ClearShields>},
    {"limit_enter "},
    {"add_mopup "},
    {"limit_reset"},
    {"raid_reset"},
    {"get_item ", CheckItem},
    {"reinforce_item ", CheckReinforcedItem},
    {"level "},
    {"quest "},
    {"quest_all_clear"},
    {"stage_all_clear"},
    {"tutorial_reset"},
    {"tutorial_clear"},
    {"bb", OfHero<WarpToBoss>},
    {"lll", OfHero<WarpToLastRoom>},
    {"allkill", KillAllMonsters},
    {"stage"},
    {"drop", OfHero<DropAtHero>},
    {"sell"},
    {"room"},
    {"chat", OfHero<SayInVillage>},
    // The log says: to be added again when needed.
    {"god", [](const ConsoleArgument&) { EditorDebug::LogWarning("//TODO: 필요 할 때 다시 추가하자."); }},
    {"mp", OfHero<SetMana>},
    {"bm"},
    {"by"},
    {"hp", OfHero<SetHealth>},
    {"ui", OpenNamedPanel},
    {"mon", OfHero<SpawnMonsters>},
    {"mo", OfHero<SpawnMapObject>},
    {"g", [](const ConsoleArgument& view) { Detach(ToggleGuild(UIManager::Instance(), view.text)); }},
};

}  // namespace

void UIPanel_Cheater::Show() {
  UIPanel_Base::Show();
  // The container starts closed at each showing, whatever state it was left in.
  _container->SetActive(false);
}

void UIPanel_Cheater::Parse(std::string line) {
  for (const auto& [word, run] : kConsoleCommands) {
    // Only the beginning of the line is compared, so "mp50" works like "mp 50", while a word
    // listed with a trailing space needs that space. The first match wins: "mon" has to stand
    // before "mo", and "g" last, as it takes any line with that letter which no earlier word has
    // claimed.
    if (!line.starts_with(word)) continue;
    // For "mon 10001 c3" the function gets " 10001 c3", which ConsoleArgument trims and copies. A
    // known word without a function ends the search quietly, with no "Command not found".
    if (run) run(ConsoleArgument(std::string_view(line).substr(word.size())));
    return;
  }
  EditorDebug::Log("Command not found");
}

void UIPanel_Cheater::RunShortCut(std::string line) {
  PlayButtonSound();
  Parse(std::move(line));
  _container->SetActive(false);
}

void UIPanel_Cheater::OnClick_TestAD() {
  // While no ad is ready nothing happens, and the container stays open.
  if (!ADManagerWrapper::IsReady()) return;
  ADManagerWrapper::Show({});
  _container->SetActive(false);
}

void UIPanel_Cheater::OnClick_ShowTestUI() {
  OpenPanel(EUIPanelType::Panel_PVPLobby);
  _container->SetActive(false);
}

Task<> UIPanel_Cheater::OnClick_ResetTutorial() {
  const auto guide = co_await UIManager::Instance()->GetPanel<UIPanel_SmartTutorial>(EUIPanelType::Panel_SmartTutorial);
  // The guide may not come; the container is closed either way.
  if (guide) guide->ResetTutorial();
  _container->SetActive(false);
}
