// What more than one NPC does for the hero: storage, travel, a bed, stores, and work behind a curtain.
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "game/village/WorldManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"

void UIPanel_NpcMenu::OnClick_GetItem() {
  NpcSounds::Touch();
  // With nothing stored the NPC says so, and the panel stays closed.
  if (Inventory::Instance().pWarehouseSlots().empty()) return NpcTalk(771 /* You haven't left anything with us */);
  OpenPanel(EUIPanelType::Panel_Warehouse_Get);
}

void UIPanel_NpcMenu::OnClick_PutItem() {
  NpcSounds::Touch();
  OpenPanel(EUIPanelType::Panel_Warehouse_Put);
}

void UIPanel_NpcMenu::OnClick_OtherVillage() {
  NpcSounds::Touch();
  ShowOtherVillages();
}

// Lists the villages except the one the hero is in. In Coalhearth the answers are Wickhollow,
// Greenmantle, an empty one and Leave.
void UIPanel_NpcMenu::ShowOtherVillages() {
  constexpr std::pair<int32_t, int32_t> kVillages[] = {{WorldManager::kWickhollow, 1365 /* To Wickhollow */},
                                                       {WorldManager::kCoalhearth, 1366 /* To Coalhearth */},
                                                       {WorldManager::kGreenmantle, 1367 /* To Greenmantle */}};
  std::vector<Choice> answers;
  for (const auto& [id, name] : kVillages)
    if (id != TheHero().region)
      answers.push_back({TableManager::GetString(name), [this, region = id] { MoveToOtherVillage(region); }});
  // Fills up with an empty answer when the hero's own village was left out.
  answers.resize(3);  // leaving is always the fourth
  answers.push_back({TableManager::GetString(892 /* Leave */), ThenMainMenu()});
  ShowAnswers(answers);
}

void UIPanel_NpcMenu::MoveToOtherVillage(int32_t region_id) {
  ShowMainMenu();  // the village may not let the hero go
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangeRegion(region_id, 0));
}

void UIPanel_NpcMenu::OfferBed(std::string line) {
  NpcSounds::Touch();
  NpcTalk(std::move(line), [this] {
    // The step is taken out before it is called, so it runs at most once, even if it leads back
    // here.
    if (const Step sleep = std::exchange(_eventInnSleep, nullptr)) sleep();
    Hide();
  });
}

// ---- Other panels ----

void UIPanel_NpcMenu::OpenStore(EStoreType type) { Detach(CoOpenStore(type)); }

Task<> UIPanel_NpcMenu::CoOpenStore(EStoreType type) {
  const auto store =
      co_await UIManager::Instance()->GetPanel<UIPanel_Inventory_WithStore>(EUIPanelType::Panel_Inventory_WithStore);
  // Loading the panel takes time, and the visit may have ended meanwhile; a store must not open
  // then.
  if (!store || !_is_visiting) co_return;
  MakeWayForStore();
  store->Init(type);
  store->Show();
  // Brings this menu back when the store closes, to undo MakeWayForStore.
  store->AtClose(Bind(this, &UIPanel_NpcMenu::Show_Immediately));
}

// Darkens the screen, sends the command and lights up again when its answer is in. Returns what
// the answer said.
Task<bool> UIPanel_NpcMenu::CoWorkInTheDark(int32_t notice, std::function<void(std::function<void(bool)>)> send) {
  UIManager::Instance()->FadeOut(1);
  co_await engine::Seconds(1);
  // Empty until the answer comes, which keeps "no answer yet" apart from a false one. It is shared
  // so that the callback can write to it at any time.
  const auto outcome = std::make_shared<std::optional<bool>>();
  send([outcome](bool is_done) { *outcome = is_done; });
  // The notice shows at least once and repeats every two seconds. An answer after three seconds
  // gives two notices, and the light returns at four.
  do {
    Tell(notice);
    co_await engine::Seconds(2);
  } while (!outcome->has_value());
  UIManager::Instance()->FadeIn(1);
  co_return **outcome;
}
