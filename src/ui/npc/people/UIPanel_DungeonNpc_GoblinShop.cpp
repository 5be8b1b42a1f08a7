/*
 * Runs the visit of a goblin trader, from his greeting to his disappearance. CoMeet hands the
 * goblin to the menu, shows it and then waits for as long as _countdown is set. Show sets it and
 * Hide clears it, so a visit lasts until the menu is hidden, whichever button, key or timer leads
 * there. _mapObj holds the goblin until Vanish takes him out of the map.
 */
#include "ui/npc/people/UIPanel_DungeonNpc_GoblinShop.h"

#include "app/assets/ResourceManager.h"
#include "game/map/Lantern.h"
#include "game/map/objects/MapObject.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"

REGISTER_COMPONENT(UIPanel_DungeonNpc_GoblinShop);
OPERATIONS(UIPanel_DungeonNpc_GoblinShop, OnClick_Buy);

static void BringLanternBack() {
  if (Lantern* lantern = Lantern::Instance()) lantern->ShowLantern();
}

Task<> UIPanel_DungeonNpc_GoblinShop::CoMeet(engine::Unowned, engine::Spawned<MapObject> goblin) {
  constexpr auto kType = EUIPanelType::Panel_DungeonNpc_GoblinShop;
  const auto menu = co_await UIManager::Instance()->GetPanel<UIPanel_DungeonNpc_GoblinShop>(kType);
  // The goblin is looked at after the wait for the panel, as he may be gone by then.
  if (!menu || !goblin) co_return;
  menu->InitSetMapObject(*goblin);
  menu->Show();
  while (menu && menu->_countdown) co_await engine::NextFrame();
}

void UIPanel_DungeonNpc_GoblinShop::BreakOff() {
  UIManager* ui = UIManager::Instance();
  UIPanel_Base* panel = ui ? ui->GetShowingPanel(EUIPanelType::Panel_DungeonNpc_GoblinShop) : nullptr;
  auto* menu = dynamic_cast<UIPanel_DungeonNpc_GoblinShop*>(panel);
  // Without a countdown no visit is on. Vanish isn't called here, so _mapObj keeps its goblin.
  if (!menu || !menu->_countdown) return;
  menu->CloseStore();
  menu->Hide();
}

void UIPanel_DungeonNpc_GoblinShop::InitSetMapObject(MapObject& goblin) { _mapObj = &goblin; }

void UIPanel_DungeonNpc_GoblinShop::Show() {
  constexpr double kSecondsOfPatience = 60;
  UIPanel_StoreNpc::Show();
  // A second Show during the same visit keeps the running countdown and doesn't prolong the
  // minute.
  if (!_countdown) _countdown = engine().scheduler.CallLater(this, kSecondsOfPatience, [this] { CloseWindow(); });
  if (Lantern* lantern = Lantern::Instance()) lantern->_isStopLantern = true;
}

void UIPanel_DungeonNpc_GoblinShop::Hide() {
  UIPanel_StoreNpc::Hide();
  // The field is emptied before the countdown is stopped, so a second Hide finds nothing left to
  // stop.
  if (auto countdown = std::exchange(_countdown, std::nullopt)) countdown->Stop();
  if (Lantern* lantern = Lantern::Instance()) {
    lantern->_isStopLantern = false;
    lantern->UpdateSprites();
  }
}

void UIPanel_DungeonNpc_GoblinShop::OnClick_Buy() {
  // The goblin's table key goes along as seller_id. After Vanish the button does nothing.
  if (_mapObj) OpenStock({"dungeon_npc", EStoreType::Dungeon, 758 /* Shop's shut! */, _mapObj->pTableInfo()->_key});
}

// ---- Leaving ----

void UIPanel_DungeonNpc_GoblinShop::CloseWindow() {
  if (!_mapObj) return;
  CloseStore();
  object().SetActive(true);
  NpcTalk(GetNpcCloseDialogTalk(), [this] {
    Hide();
    AfterASecond(BringLanternBack);
  });
  // He leaves the map without waiting for his farewell, while Hide, and with it the end of CoMeet,
  // comes as the step after the talk.
  Vanish();
}

// Now and then he says farewell first, as everybody does.
void UIPanel_DungeonNpc_GoblinShop::OnClick_Close() {
  UIPanel_StoreNpc::OnClick_Close();
  CloseStore();
  AfterASecond(BringLanternBack);
  // This empties _mapObj, so a countdown that still runs out finds no goblin and CloseWindow
  // returns at once.
  Vanish();
}

Task<bool> UIPanel_DungeonNpc_GoblinShop::HideByBackButton() {
  Hide();
  Vanish();
  co_return true;
}

// Takes the store away, with whatever it has opened. The next goblin gets a fresh one.
void UIPanel_DungeonNpc_GoblinShop::CloseStore() {
  using enum EUIPanelType;
  UIManager& ui = *UIManager::Instance();
  // Unless the store's inventory is showing, the other two panels are left alone.
  if (!ui.GetShowingPanel(Panel_Inventory_WithStore)) return;
  for (const EUIPanelType type : {Panel_ItemTrade, Panel_ItemInformation, Panel_Inventory_WithStore})
    if (UIPanel_Base* panel = ui.GetShowingPanel(type); panel && panel->object().IsActive()) panel->Hide();
  ui.DestroyPanel(Panel_Inventory_WithStore);
}

void UIPanel_DungeonNpc_GoblinShop::Vanish() {
  // Taking him out of _mapObj first makes a second call harmless. His position is read for the
  // effect before Despawn.
  MapObject* goblin = std::exchange(_mapObj, nullptr).get();
  if (!goblin) return;
  ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::Effect_Portal_Gold, goblin->object().Position());
  goblin->Despawn();
}

void UIPanel_DungeonNpc_GoblinShop::AfterASecond(Step step) { engine().scheduler.CallLater(this, 1, std::move(step)); }
