#pragma once
#include "data/tables/TableAssets.h"
#include "engine/value/TextFormat.h"
#include "engine/value/Value.h"

struct DBGame_tb_data_cashshop_event;
struct DBGame_tb_data_cashshop_package;

enum class ELanguage : int32_t {
  None = 0,
  Korean = 1,
  English = 2,
  Japanese = 3,
  German = 4,  // has no texts
  Chinese_Simplified = 5,
  Chinese_Traditional = 6,
};

// Reads all tables at start-up, finds texts in the player's language, and keeps the offers of the cash shop.
class TableManager {
 public:
  // ---- Loading. The key must have been given to `TableLoaderList` before.

  // Each reads the tables of one group, unless that has succeeded before. A file that cannot be read is
  // logged and does not hold up the others.
  static engine::Task<> CoLoad_StringTable(std::shared_ptr<TableAssets> assets);
  static engine::Task<> CoLoad_ResourceTable(std::shared_ptr<TableAssets> assets);
  static engine::Task<> CoLoadAllTable(std::shared_ptr<TableAssets> assets);
  // Everything at once; hears false for each file that no table wants or that cannot be read, and true at the
  // end.
  static engine::Task<> LoadAll(engine::Unowned, std::shared_ptr<TableAssets> assets,
                                std::function<void(bool)> onComplete);

  // True once every table of the group has been read.
  static bool pIsLoad_StringTable_Success();
  static bool pIsLoad_ResourceTable_Success();
  static bool pIsLoad_AllTable_Success();
  // The files that could not be read, once their group has come to its end: its flag stays false then. Loading the
  // group again tries once more.
  static std::vector<std::string> pFailedFiles();

  // ---- Language. The game speaks English, whatever the player picks.

  static ELanguage pLanguageType();
  static void Load_Language();
  static void Save_Language(ELanguage languageType);
  static void SetLanguage(ELanguage type);
  static const char* GetLanguageCode();  // "en"

  // ---- Texts. What is missing gives the empty text.

  static const std::string& GetString(int32_t key);
  // Fills in {0}, {1:N0} and so on.
  template <class... Arguments>
  requires(sizeof...(Arguments) > 0) static std::string GetString(int32_t key, const Arguments&... arguments) {
    return engine::Format(GetString(key), arguments...);
  }
  static const std::string& GetItemName(int32_t key);
  static const std::string& GetItemDesc(int32_t key);
  static const std::string& GetSkillDesc_1(int32_t key);
  static const std::string& GetSkillDesc_2(int32_t key);
  static const std::string& GetPassiveDesc(int32_t key);
  static const std::string& GetPassiveDescShort(int32_t key);
  static const std::string& GetPerkDesc(int32_t key);
  static const std::string& GetLegendOptionDesc(int32_t key);
  static const std::string& GetLegendSetOptionDesc(int32_t key);

  // ---- Offers of the cash shop, as the game server tells them. They also change the rows of their tables.

  using PackageOffers = std::vector<std::shared_ptr<DBGame_tb_data_cashshop_package>>;
  using EventOffers = std::vector<std::shared_ptr<DBGame_tb_data_cashshop_event>>;

  // Each replaces the offers of its kind; no list stands for an empty one. Banners come later.
  static void UpdatePackageItems(const engine::ValueList* package_items);
  static void UpdateEventItems(const engine::ValueList* event_items);
  static void UpdateMainEventItems(const engine::ValueList* event_items);

  // By the time of the sale, and by what the hero and the account have bought. What the server doesn't
  // mention can be bought.
  static bool IsCanBuyPackageItem(int32_t item_id);
  static bool IsCanBuyEventItem(int32_t item_id);
  static PackageOffers GetPackageItems_InDuration();
  static EventOffers GetEventItems_InDuration();
  static EventOffers GetMainEventItems_InDuration();

  // Gives up on the banners that are still on their way.
  static void Destroy();
};
