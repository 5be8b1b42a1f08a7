/*
 * Keeps the cash shop's package and event offers as the server last sent them and tells which can
 * be bought now. The Update methods each replace one map, carry changed items and limits into the
 * matching table rows and, for events, get a banner from the device or over HTTP. The IsCanBuy
 * methods find an offer by id and weigh its period and the selected player's purchases; the
 * InDuration lists are filtered through them. Maps and open downloads sit in one Offers object
 * from the current engine, and Destroy aborts those downloads.
 */
#include "core/EditorDebug.h"
#include "core/UtilsPictures.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Texture.h"
#include "engine/net/Http.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "tables/CashShop.h"

namespace {

using Package = DBGame_tb_data_cashshop_package;
using Event = DBGame_tb_data_cashshop_event;

struct Offers {
  RecordMap<Package> _dic_package_items;
  RecordMap<Event> _dic_event_items, _dic_main_event_items;
  std::vector<engine::HttpClient::Ticket> _activeRequests;  // banners on their way
};
Offers& TheOffers() { return engine::Engine::Current().Get<Offers>(); }

// What the server says about an offer goes over what its row says. The built-in server, which reads these rows on a thread
// of its own, says the same as they do: then nothing is written.
void ChangeRow(SaleProductRow& row, const Package& offer) {
  const auto change = [](int32_t& column, int32_t value) {
    if (column != value) column = value;
  };
  change(row._item_id_1, offer.item_id_1);
  change(row._item_id_2, offer.item_id_2);
  change(row._item_id_3, offer.item_id_3);
  change(row._item_id_4, offer.item_id_4);
  change(row._item_id_5, offer.item_id_5);
  change(row._item_count_1, offer.item_count_1);
  change(row._item_count_2, offer.item_count_2);
  change(row._item_count_3, offer.item_count_3);
  change(row._item_count_4, offer.item_count_4);
  change(row._item_count_5, offer.item_count_5);
  change(row._account_limit, offer.account_limit);
  change(row._character_limit, offer.character_limit);
  change(row._month_limit, offer.month_limit);
  change(row._week_limit, offer.week_limit);
}

void SayHowItFailed(const engine::HttpResponse& response) {
  // Finished gets here only when Succeeded was false, as with an error status from the server.
  switch (response.state) {
    case engine::HttpState::Finished:
      return EditorDebug::LogWarning(engine::Format(
          "Request finished Successfully, but the server sent an error. Status Code: {0}-{1} Message: {2}",
          response.status, response.message, response.body));
    case engine::HttpState::Error: return EditorDebug::LogError("Request Finished with Error! No Exception");
    case engine::HttpState::Aborted: return EditorDebug::LogWarning("Request Aborted!");
    case engine::HttpState::ConnectionTimedOut: return EditorDebug::LogError("Connection Timed Out!");
    case engine::HttpState::TimedOut: return EditorDebug::LogError("Processing the request Timed Out!");
  }
}

// A failed download or an unreadable picture leaves the offer without a texture. A good one is
// saved under the same URL that LoadBanner tries on the device first.
void ImageDownloaded(Event& offer, const engine::HttpResponse& response) {
  if (!response.Succeeded()) return SayHowItFailed(response);
  engine::Picture picture = engine::DecodeForeignPicture(engine::AsBytes(response.body), offer.image_url);
  if (picture.Empty()) return;  // what is no picture is not kept either
  offer.texture = std::make_shared<engine::Texture>(std::move(picture));
  Utils::SaveTexture(offer.image_url, *offer.texture);
}

// From the device, or else from the server. Every language has a banner of its own.
void LoadBanner(const std::shared_ptr<Event>& offer) {
  if (offer->image_url.empty()) return;
  // The code becomes part of the stored URL, so this may run only once per offer: "shop/a" turns
  // into "shop/a.en", and a second run would make it "shop/a.en.en". The same string names the
  // saved picture and the download.
  offer->image_url += std::string(".") + TableManager::GetLanguageCode();
  offer->texture = Utils::LoadTexture(offer->image_url);
  if (offer->texture) return;
  // The ticket is known only when Send returns, after the callback has been made; the shared box
  // lets the callback read what is put in later. The callback also holds the offer, which thus
  // outlives a refill of its map.
  auto ticket = std::make_shared<engine::HttpClient::Ticket>();
  *ticket = engine::Engine::Current().Get<engine::HttpClient>().Send(
      {.url = offer->image_url}, [offer, ticket](const engine::HttpResponse& response) {
        ImageDownloaded(*offer, response);
        std::erase(TheOffers()._activeRequests, *ticket);
      });
  TheOffers()._activeRequests.push_back(*ticket);
}

template <class Table>
void UpdateEvents(RecordMap<Event>& offers, const engine::ValueList* list) {
  // Emptied before the check, so a null list means no offers rather than unchanged ones.
  offers.Clear();
  if (!list) return;
  for (const engine::Value& entry : *list) {
    const auto offer = std::make_shared<Event>(entry.Map());
    offers.Set(offer->id, offer);
    auto* row = Table::_list.Find(offer->id);
    if (!row) continue;
    ChangeRow(*row, *offer);
    LoadBanner(offer);
  }
}

// Tells whether a product has been bought as often as a limit allows; 0 is no limit.
template <class Purchase>
bool IsUsedUp(int32_t limit, const std::vector<std::shared_ptr<Purchase>>& purchases, const std::string& product_id) {
  const auto counts = [&](const std::shared_ptr<Purchase>& purchase) {
    // Compiled in only for purchase records that have this field; the others count however old
    // they are.
    if constexpr (requires { purchase->remains; }) {
      if (purchase->remains < 0) return false;  // its week or month is over
    }
    return purchase->product_id == product_id;
  };
  // With a limit of 2, two counted purchases of the product use it up, and one does not.
  return limit != 0 && std::ranges::count_if(purchases, counts) >= limit;
}

bool IsOpen(const Package& offer) {
  const auto player = GlobalData::Instance()._selected_player;
  // Zero is open on either side: an offer has yet to begin while remains_start is above 0 and is
  // over when remains_finish is below 0. Without a selected player no offer is open.
  if (offer.remains_start > 0 || offer.remains_finish < 0 || !player) return false;
  return !IsUsedUp(offer.account_limit, player->inapp_limit_account, offer.product_id) &&
         !IsUsedUp(offer.character_limit, player->inapp_limit_character, offer.product_id) &&
         !IsUsedUp(offer.month_limit, player->inapp_limit_month, offer.product_id) &&
         !IsUsedUp(offer.week_limit, player->inapp_limit_week, offer.product_id);
}

template <class Offer>
bool IsOpenIn(const RecordMap<Offer>& offers, int32_t item_id) {
  const auto offer = offers.Find(item_id);
  // An id without an offer is not restricted, so it counts as open.
  return !offer || IsOpen(*offer);
}

template <class Offer>
std::vector<std::shared_ptr<Offer>> OpenOnes(const RecordMap<Offer>& offers, bool (*can_buy)(int32_t)) {
  std::vector<std::shared_ptr<Offer>> open;
  for (const auto& [id, offer] : offers) {
    // Asked by id and not by the offer itself, so an event in both event maps must be open in
    // both: if item 7 is closed as a main event, the ordinary list lacks it too.
    if (can_buy(id)) open.push_back(offer);
  }
  return open;
}

}  // namespace

void TableManager::UpdatePackageItems(const engine::ValueList* package_items) {
  RecordMap<Package>& offers = TheOffers()._dic_package_items;
  offers.Clear();
  if (!package_items) return;
  for (const engine::Value& entry : *package_items) {
    const auto offer = std::make_shared<Package>(entry.Map());
    auto* row = Table_CashShop_Package::_list.Find(offer->id);
    // A package without a row is left out of the map, whereas UpdateEvents keeps such an event,
    // only without a banner.
    if (!row) continue;
    ChangeRow(*row, *offer);
    offers.Set(offer->id, offer);
  }
}

void TableManager::UpdateEventItems(const engine::ValueList* event_items) {
  UpdateEvents<Table_CashShop_Event>(TheOffers()._dic_event_items, event_items);
}
void TableManager::UpdateMainEventItems(const engine::ValueList* event_items) {
  UpdateEvents<Table_CashShop_MainEvent>(TheOffers()._dic_main_event_items, event_items);
}

bool TableManager::IsCanBuyPackageItem(int32_t item_id) { return IsOpenIn(TheOffers()._dic_package_items, item_id); }
bool TableManager::IsCanBuyEventItem(int32_t item_id) {
  return IsOpenIn(TheOffers()._dic_event_items, item_id) && IsOpenIn(TheOffers()._dic_main_event_items, item_id);
}

TableManager::PackageOffers TableManager::GetPackageItems_InDuration() {
  return OpenOnes(TheOffers()._dic_package_items, IsCanBuyPackageItem);
}
TableManager::EventOffers TableManager::GetEventItems_InDuration() {
  return OpenOnes(TheOffers()._dic_event_items, IsCanBuyEventItem);
}
TableManager::EventOffers TableManager::GetMainEventItems_InDuration() {
  return OpenOnes(TheOffers()._dic_main_event_items, IsCanBuyEventItem);
}

void TableManager::Destroy() {
  // The list is emptied before the first Abort, so a callback that ran during it would erase from
  // the new, empty list and not from the one being walked.
  for (const engine::HttpClient::Ticket ticket : std::exchange(TheOffers()._activeRequests, {})) {
    engine::Engine::Current().Get<engine::HttpClient>().Abort(ticket);
  }
}
