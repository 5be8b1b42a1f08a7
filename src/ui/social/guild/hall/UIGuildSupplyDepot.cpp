/*
 * Shows the guild's supply boxes, which members fill with marks together and from which each takes
 * a share. BoxOf works out a box from the loaded records whenever it is asked, so nothing here
 * keeps its own copy of points or seconds. The page loads the depot and then refreshes its cells;
 * a pressed cell hands its box, its state and a callback to the shared popup. The popup gives
 * marks or takes the share, by that state, and the callback redraws the cell afterwards.
 */
#include "ui/social/guild/hall/UIGuildSupplyDepot.h"

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "data/records/GuildSupplies.h"
#include "data/records/RecordReader.h"
#include "engine/storage/Preferences.h"
#include "engine/value/Json.h"
#include "game/commands/social/GuildCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/UIPanel_UsingBox.h"
#include "ui/social/SocialScreens.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildSupplyDepot_Popup);
REGISTER_COMPONENT(UIGuildSupplyDepot_Item);
REGISTER_COMPONENT(UIGuildSupplyDepot);
OPERATIONS(UIGuildSupplyDepot_Popup, OnClick_Comfirm);
OPERATIONS(UIGuildSupplyDepot_Item, OnClick_Popup);

namespace {

constexpr int32_t kShareTaken = 2330, kBoxLocked = 1083, kTakeShare = 2331;  // texts

// How a box stands, by the records of this moment.
struct SupplyBox {
  // Points of -1 mean that the records were not there. Such a box is locked, reads "error" and has
  // no room.
  int32_t points = -1, needed = 0, seconds = 0;
  SupplyState state = SupplyState::Locked;

  // With 480 of 500 points there is room for 20; an overfull box has 0, not a negative number.
  int32_t Room() const { return std::max(needed - std::max(points, 0), 0); }
  std::string Filling() const { return points < 0 ? "error" : engine::Format("{0}/{1}", points, needed); }
};

SupplyBox BoxOf(int32_t key) {
  // Boxes are numbered from 1: the key kFirstSupplyId gives 1 and the next key 2.
  const int32_t number = key - kFirstSupplyId + 1;
  const DBGame_GuildInfo* own = OwnGuild();
  const Supply* supply = FindSupply(key);
  const auto* row = Table_Guild_SupplyBox_ItemCount::GetItem(number);
  // Without a guild, a known box or the loaded depot, the default box is returned, so callers need
  // no checks of their own.
  if (!own || !supply || !row || !own->supplydepot || !own->supplydepot_member) return {};
  // The supply names the columns of its box through member pointers: two in the guild's depot
  // record and one in the member's own.
  const int32_t points = *own->supplydepot.*supply->points, seconds = *own->supplydepot.*supply->seconds;
  const int32_t taken = *own->supplydepot_member.*supply->taken;
  return {points, row->_need_guild_point, seconds,
          StateOfSupply(number, own->guild->guild_level, taken, points, seconds)};
}

std::vector<std::shared_ptr<ItemInfoEx>> SharesIn(const engine::ValueMap* result) {
  // The items come as JSON text inside the result. A missing result, a missing entry or text that
  // is no list gives no items rather than an error.
  const engine::Value* text = result ? result->Find("items") : nullptr;
  const auto list = text ? engine::ReadJson(text->ToText()) : std::nullopt;
  std::vector<std::shared_ptr<ItemInfoEx>> items;
  if (!list || !list->List()) return items;
  for (const engine::Value& item : *list->List()) {
    const int32_t key = AsInt32(ValueAt(item, "item_id"));
    // Items that the table doesn't know are left out.
    if (Table_Item_Base::GetItem(key))
      items.push_back(std::make_shared<ItemInfoEx>(key, AsInt32(ValueAt(item, "item_count"))));
  }
  return items;
}

void AnnounceShareInMail() {
  using ObserverSystem::Msg::OnHUDNotice;
  Tell(737 /* Some things are waiting in your mailbox */);
  PlayUISound(sound::Quest_Reward);
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Mail));
}

void PresentShare(int32_t box, std::vector<std::shared_ptr<ItemInfoEx>> items) {
  if (items.empty()) return;
  // Box and items are captured by value, so the panel may be set up after this function has
  // returned.
  UsePanel<UIPanel_UsingBox>(EUIPanelType::Panel_UsingBox, [box, items](UIPanel_UsingBox& panel) {
    panel._box_item_key = box;
    panel.Show();
    // The word about the mailbox waits until the panel is closed.
    panel.AfterClose(AnnounceShareInMail);
    panel.ShowItems(items);
    panel.DoProgress();
  });
}

}  // namespace

// ---- The popup ----

void UIGuildSupplyDepot_Popup::SelectBox(int32_t box, std::function<void()> finish) {
  // This just stores the choice. SetState and Refresh must follow, since the popup doesn't work
  // out the state itself.
  selectBox = box;
  _eventFinish = std::move(finish);
}

void UIGuildSupplyDepot_Popup::Refresh() {
  InitializingUI();
  SettingState();
  // Stands last because it may close the popup when there is nothing to give.
  CalculationPoint();
}

void UIGuildSupplyDepot_Popup::InitializingUI() {
  boxName->SetText(TableManager::GetItemName(selectBox));
  boxDesc->SetText(TableManager::GetItemDesc(selectBox));
  ItemTool::SetItemIcon(nullptr, boxImage.get(), selectBox);
  currentGuildPoint->SetText(BoxOf(selectBox).Filling());
  // The key is copied and the seconds are read anew each time, so the countdown follows a reload
  // of the depot.
  ShowCountdown(*this, *textRemainTime, [box = selectBox] { return BoxOf(box).seconds; });
}

void UIGuildSupplyDepot_Popup::SettingState() {
  const bool collects = state == SupplyState::Collecting, is_ready = state == SupplyState::Ready;
  const int32_t shut = state == SupplyState::Taken ? kShareTaken : kBoxLocked;
  // The title names the deed while the box collects or is ready; otherwise it says why the box is
  // shut.
  popupName->SetText(TableManager::GetString(collects ? 2293 /* Give marks */ : is_ready ? kTakeShare : shut));
  ShowPart(currentGuildPoint, collects);
  ShowPart(uiExploit, collects);
  ShowPart(popupText, collects);
  ShowPart(_text_my_point, collects);
  ShowPart(textRemainTime, is_ready);
  // One button serves both deeds, and OnClick_Comfirm picks between them by the state.
  ShowPart(btnComfirm, collects || is_ready);
  btnComfirm->GetComponentInChildren<Text>(true)->SetText(
      TableManager::GetString(collects ? 3013 /* Give */ : kTakeShare));
}

void UIGuildSupplyDepot_Popup::CalculationPoint() {
  _has_count = Inventory::Instance().GetItemCountInInventory(kGuildMark);
  // Just a collecting box needs a limit. A ready one must get past here, or a hero without marks
  // could not take his share.
  if (state != SupplyState::Collecting) return;
  // The hero can give no more than he holds or than the box still needs: 80 marks and room for 20
  // make 20.
  const int32_t most = std::min(_has_count, BoxOf(selectBox).Room());
  if (most == 0) {
    Tell(_has_count == 0 ? 2308 /* You don't have any guild marks */ : 2186 /* Not enough marks */);
    return ClosePopup();
  }
  Limit(most);
  _text_my_point->SetText(TableManager::GetString(2294 /* Your marks: {0} */, _has_count));
}

void UIGuildSupplyDepot_Popup::OnClick_Comfirm() {
  if (state == SupplyState::Ready) OnClick_GetItem();
  if (state == SupplyState::Collecting) OnClick_Exploit();
}

void UIGuildSupplyDepot_Popup::OnClick_Exploit() {
  PlayButtonSound();
  if (_points < 1 || _points > _max) return;
  // Others may have given since the depot was loaded.
  AskThen(TableManager::GetString(2311 /* Give {0} marks? */, _points),
          [give = Bind(this, &UIGuildSupplyDepot_Popup::GiveWhatFits)] {
            // The depot is loaded again before giving, so that GiveWhatFits measures the room as
            // it is now.
            WebClientController::Guild_Supply_Depot_Info(give);
          });
}

void UIGuildSupplyDepot_Popup::GiveWhatFits() {
  // If 20 were chosen but others have since left room for 5, then 5 are given. With no room left
  // nothing is sent.
  _points = std::min(_points, BoxOf(selectBox).Room());
  if (_points < 1) return Tell(2332 /* The box is full already */);
  const auto finish = [this](bool) {
    // Runs for either answer, so the cell is redrawn and the popup closed after a failed gift as
    // well.
    CallOnce(_eventFinish);
    ClosePopup();
  };
  WebClientController::Guild_Exploit_ToSupplyDepot(selectBox, _points, Bind(this, finish));
}

void UIGuildSupplyDepot_Popup::OnClick_GetItem() {
  WebClientController::Guild_Supply_Depot_Get_Item(selectBox, Bind(this, &UIGuildSupplyDepot_Popup::FinishTaking));
}

void UIGuildSupplyDepot_Popup::FinishTaking(bool is_taken, const engine::ValueMap* result, const std::string& refusal) {
  if (is_taken)
    PresentShare(selectBox, SharesIn(result));
  else if (!refusal.empty())
    TellInBox(refusal);
  // The depot is reloaded after a refusal too, and the cell's callback runs once that is done, so
  // it sees the new state. The exchange empties _eventFinish, which keeps the callback from being
  // used a second time.
  WebClientController::Guild_Supply_Depot_Info(std::exchange(_eventFinish, nullptr));
  ClosePopup();
}

// ---- A box ----

void UIGuildSupplyDepot_Item::OnCreated() { ItemTool::SetItemIcon(nullptr, boxImage.get(), selectBox); }

void UIGuildSupplyDepot_Item::InitializingSupplyBox(int32_t box) {
  // An unknown key leaves the cell with the box it had.
  if (FindSupply(box)) selectBox = box;
  Refresh();
}

void UIGuildSupplyDepot_Item::Refresh() {
  constexpr Color kYellow = Color::Hex(0xFFC857), kCyan = Color::Hex(0x8FD3F5);
  const SupplyBox box = BoxOf(selectBox);
  // Kept for OnClick_Popup, so the popup opens with the state that the cell shows.
  state = box.state;
  const bool collects = state == SupplyState::Collecting, is_ready = state == SupplyState::Ready;
  // While the box collects, its filling is shown and this word goes unused.
  const int32_t word = is_ready ? 2329 /* Ready! */ : state == SupplyState::Taken ? kShareTaken : kBoxLocked;
  textItemName->SetText(TableManager::GetItemName(selectBox));
  textInfo->SetText(collects ? box.Filling() : TableManager::GetString(word));
  textInfo->color = collects ? kYellow : is_ready ? kGreen : kCyan;
  boxImage->effects.grey = collects || is_ready ? 0 : 1;
  boxImage->effects.outline = collects || is_ready ? 3 : 0;
  // Takes the colour of the text, so it must come after that has been chosen.
  boxImage->effects.outline_color = textInfo->color;
  ShowPart(textRemainTime, !collects);
  ShowCountdown(*this, *textRemainTime, [key = selectBox] { return BoxOf(key).seconds; });
}

void UIGuildSupplyDepot_Item::OnClick_Popup() {
  // The popup is made active before its Refresh, which may close it again; the other way round it
  // would be left open.
  exploitPanel->SelectBox(selectBox, Bind(this, &UIGuildSupplyDepot_Item::Refresh));
  exploitPanel->object().SetActive(true);
  exploitPanel->SetState(state);
  exploitPanel->Refresh();
}

// ---- The page ----

void UIGuildSupplyDepot::OnCreated() {
  constexpr char kHasSeenTip[] = "_setGuildSupplydepotFirst";
  int32_t number = 0;
  for (const auto& title : {Supplydepot_Title_1, Supplydepot_Title_2, Supplydepot_Title_3})
    title->SetText(TableManager::GetString(2344 /* Storeroom {0} */, ++number));
  tipText->SetText(TableManager::GetString(2334 /* Fill a box together … */));
  auto& preferences = engine().Get<engine::Preferences>();
  // The key is looked for before it is written, so the tip shows on the first visit. Its presence
  // counts, not its value.
  panelTip->SetActive(!preferences.HasKey(kHasSeenTip));
  preferences.SetInt(kHasSeenTip, 0);
}

void UIGuildSupplyDepot::Refresh() {
  // The cells are filled once the depot has been loaded, as they read their figures from its
  // records.
  if (OwnGuild()) WebClientController::Guild_Supply_Depot_Info(Bind(this, &UIGuildSupplyDepot::SettingItem));
}

void UIGuildSupplyDepot::SettingItem() {
  constexpr int32_t kHighestGuildLevel = 10;
  // Without a guild the level is 0, and both covers stay on.
  const int32_t level = OwnGuild() ? OwnGuild()->guild->guild_level : 0;
  if (level > kHighestGuildLevel) EditorDebug::Log("Invaild Value");
  for (const auto& [cover, needed] : {std::pair(panelDim_5, 5), std::pair(panelDim_10, 10)}) {
    cover->GetComponentInChildren<Text>(true)->SetText(TableManager::GetString(2336 /* Guild level {0} */, needed));
    // At level 7 the cover for 5 is lifted and the one for 10 remains. A level above the highest
    // leaves the covers as they are.
    if (level <= kHighestGuildLevel) cover->SetActive(level < needed);
  }
  for (const auto& box : supplydepotItem) box->Refresh();
}
