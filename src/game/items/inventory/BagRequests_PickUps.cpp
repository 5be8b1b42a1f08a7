// What the hero picks up in a stage counts at once, so that a fight never waits; the server is told afterwards.
#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/text/HangulHelper.h"
#include "data/GlobalColors.h"
#include "data/lookups/Items.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/storage/Preferences.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/items/inventory/InventoryRequests.h"
#include "game/map/drops/DropItem.h"
#include "game/party/Together.h"
#include "records/Stage.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;
using namespace InventoryRequests;

namespace {

// What the server needs to know which drop is meant; gold and items both use it.
struct PickUp {
  int32_t dungeon_id = 0, stage_no = 0;
  std::string uid;
};

PickUp PickUpOf(const DropItem& drop) {
  constexpr std::string_view kBlanks = " \t\r\n";
  std::string uid = drop.pItemUID();
  // The end is trimmed first. For a uid of nothing but blanks, find_last_not_of gives npos, which
  // plus 1 is 0, so everything is erased and the second step finds an empty text.
  uid.erase(uid.find_last_not_of(kBlanks) + 1).erase(0, uid.find_first_not_of(kBlanks));
  const auto& stage = TheHero().current_stage;
  return {stage ? stage->dungeon_id : 0, stage ? stage->stage_no : 0, uid};
}

// Only whole entries: one for 5 items is also the beginning of one for 50.
std::string WithoutEntry(std::string journal, const std::string& entry) {
  // The added comma makes the last entry end like the others. Removing ",a:5" from ",a:5,a:50"
  // works on ",a:5,a:50,", where only the first entry is followed by a comma, and leaves ",a:50".
  // The comma that ends a match stays, because it begins the next entry.
  journal += ',';
  for (size_t at; (at = journal.find(entry + ',')) != std::string::npos;) journal.erase(at, entry.size());
  journal.pop_back();
  return journal;
}

void AnnouncePickUp(const Table_Item_Base::Values& item) {
  const bool is_special = item._rarity > EEquipRarity::Common;
  const std::string& name = TableManager::GetItemName(item._key);
  UIPanel_Log::WriteLogStatic(TableManager::GetString(188 /* You picked up {1} */),
                              is_special ? "#" + GlobalColors::GetColorStringByRarity(item._rarity) : "#eeeeee", name,
                              HangulHelper::GetPostString4(name, false));
  if (is_special) Together::Tell(&RoomSender::PlayerEvent_Party_GetItem, item._key);
}

// Up to 10 gold gives half as many coins, rounded up, so 7 gold gives 4. Above that the number
// varies by up to four: 5 to 9 coins for up to 100 gold, 10 to 14 for up to 500, and 15 to 19
// beyond.
ParticleBurst CoinsFor(int32_t gold) {
  if (gold <= 10) return {0, (gold + 1) / 2, (gold + 1) / 2};
  const int32_t fewest = gold <= 100 ? 5 : gold <= 500 ? 10 : 15;
  return {0, fewest, fewest + 4};
}

}  // namespace

void BagRequests::RequestPacket_PickUpItemInStage(DropItem* dropItem, const std::function<void(bool)>& callback) {
  if (RefusesRequests()) return Call(callback, false);
  if (!dropItem || !dropItem->pItemInfo()) {
    EditorDebug::LogError("dropitem is null");
    return Call(callback, false);
  }
  const DungeonInfo& run = DungeonInfo::Instance();
  if (run._dungeonType == EDungeonType::Endless || run._finish_dungeon) return Call(callback, false);
  // An item can fail for lack of room, and the caller learns that at once. Gold takes no slot, so
  // it always counts as picked up.
  if (dropItem->pItemInfo()->Key() != ItemId::kGold) return Call(callback, PickUpItem(*dropItem));
  PickUpGold(*dropItem);
  Call(callback, true);
}

// The gold is added before the server is told. If the server doesn't note it, the sum isn't taken
// back here; Reload is left to put things right.
void BagRequests::PickUpGold(const DropItem& drop) {
  const PickUp pick_up = PickUpOf(drop);
  TheHero().AddGold(drop.pItemCount());
  getGoldInDungeon += drop.pItemCount();
  ShowGoldCollectEffectInGame(drop.pItemCount());
  PickUpGoldInStage(pick_up.dungeon_id, pick_up.stage_no, pick_up.uid, false, [](bool is_noted) {
    if (!is_noted) Reload();
  });
}

bool BagRequests::PickUpItem(const DropItem& drop) {
  const std::shared_ptr<ItemInfo> item = drop.pItemInfo();
  const int32_t count = drop.pItemCount();
  const PickUp pick_up = PickUpOf(drop);
  // Without room for all of it, nothing is recorded or sent.
  if (!InsertAllItemToInventory(item, count, drop.pVested())) {
    UIPanel_Log::WriteLog_InventoryFull();
    return false;
  }
  _booties.push_back({item, count});
  TellChanged();

  // For hero 7, dungeon 3, stage 2, uid ab and 5 items this is ",7:3:2:ab:5". The comma in front
  // belongs to the entry, and WithoutEntry counts on it.
  const std::string entry =
      Format(",{0}:{1}:{2}:{3}:{4}", TheHero().id, pick_up.dungeon_id, pick_up.stage_no, pick_up.uid, count);
  // Saved before the request goes out, so a pick-up whose answer never arrives stays in the
  // journal. Any answer, good or bad, strikes it out.
  pRequestingDropItemInfos(_requestingDropItemInfos + entry);
  const auto on_reply = [this, entry, item, count](bool is_noted, const ValueList*) {
    pRequestingDropItemInfos(WithoutEntry(_requestingDropItemInfos, entry));
    if (is_noted) AlertCollection(item->Key(), count, item->Type());
    if (!is_noted) Reload();  // or every later find would lie in another row here than there
  };
  PickUpItemInStage(pick_up.uid, count, on_reply);
  AnnouncePickUp(*item->_baseInfo);
  return true;
}

// Changes to the journal go through here, so that the field and the saved text stay the same.
void BagRequests::pRequestingDropItemInfos(std::string journal) {
  _requestingDropItemInfos = std::move(journal);
  engine().Get<Preferences>().SetString("requesting_drop_item_uids", _requestingDropItemInfos);
}

void BagRequests::ShowGoldCollectEffectInGame(int32_t itemCount) {
  if (!Player::Instance()) return;
  UIOneLineNotice::Spawn_CollectingGoldNotice(itemCount);
  if (itemCount > 0) StartRoutine(CoShowGoldCollectEffect(itemCount));
}

Task<> BagRequests::CoShowGoldCollectEffect(int32_t itemCount) {
  const Ref<SceneObject> effect = co_await ResourceManager::Instance().SpawnAddressable(prefab::Effect_CollectingGold);
  auto* coins = effect ? effect->GetComponentInChildren<ParticleSystem>(true) : nullptr;
  // Spawning takes time, and the hero may be gone by the time the effect is there.
  if (!coins || !Player::Instance()) co_return ResourceManager::Instance().DespawnGbj(effect);
  effect->SetPosition(Player::Instance()->object().Position());
  coins->bursts = {CoinsFor(itemCount)};
  coins->Rewind();
  coins->Play();
}
