#include "ui/npc/people/UIPanel_InnHost.h"

#include "data/PlayedHero.h"
#include "data/lookups/House.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/items/HouseCommands.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/npc/NpcSounds.h"

REGISTER_COMPONENT(UIPanel_InnHost);
OPERATIONS(UIPanel_InnHost, OnClick_Sleep, OnClick_BuyHouse);

// The texts of the four kinds of house follow these.
static constexpr int32_t kFirstHouseName = 775, kFirstHousePrice = 786;

void UIPanel_InnHost::Show() {
  _btn_sleep->SetActive(TheHero().tutorial_complete);
  Refresh();
  UIPanel_NpcMenu::Show();
}

void UIPanel_InnHost::Refresh() {
  constexpr int32_t kLeastLevel = 30;
  _btn_buy_house->SetActive(!TheHero().house->village_1_house && TheHero().stat->level >= kLeastLevel);
}

void UIPanel_InnHost::OnClick_Sleep() { OfferBed(TableManager::GetString(770 /* Up the stairs, second door */)); }

// ---- A house ----

static std::string GreetingOfRow(int32_t key) {
  const auto* row = Table_NpcChat_Dialog::GetItem(key);
  return row ? TableManager::GetString(row->_dialog_open) : "";
}

static bool CrowdsTheCellar() {
  constexpr int32_t kMany = 24;
  return std::ranges::count_if(TheHero().innwarehouse_items, [](const auto& kept) { return kept->item_id != 0; }) >=
         kMany;
}

// One of her greetings offers a house. She means it half of the time, and only to who needs one.
std::string UIPanel_InnHost::GetNpcOpenDialogTalk() {
  constexpr int32_t kOfferRow = 315, kPlainRow = 314;
  const std::string greeting = UIPanel_NpcMenu::GetNpcOpenDialogTalk();
  if (!_custom_open_talk.empty() || greeting != GreetingOfRow(kOfferRow)) return greeting;
  if (TheHero().house->village_1_house || !CrowdsTheCellar() || engine().random.Range(1, 1000) <= 500)
    return GreetingOfRow(kPlainRow);
  _eventShow = [this] { ProcessBuyHouseTalk(); };
  return greeting;
}

void UIPanel_InnHost::ProcessBuyHouseTalk() {
  AwaitYesOrNo([this](bool yes) {
    if (!yes) return NpcTalk(774 /* No hurry */, ThenMainMenu());
    NpcTalk(773 /* Have a look at these */, [this] { ShowHouseList(); });
  });
}

void UIPanel_InnHost::OnClick_BuyHouse() {
  NpcSounds::Touch();
  NpcTalk(772 /* Let me get the keys */, [this] { ShowHouseList(); });
}

void UIPanel_InnHost::ShowHouseList() {
  std::vector<Choice> answers;
  for (int32_t type = 0; type < std::ssize(kHouseOffers); ++type)
    answers.push_back({TableManager::GetString(kFirstHouseName + type), [this, type] { BuyHouse(type); }});
  answers.push_back({TableManager::GetString(779 /* Never mind */),
                     [this] { NpcTalk(780 /* Your bed here stays yours */, ThenMainMenu()); }});
  ShowAnswers(answers);
}

void UIPanel_InnHost::BuyHouse(int32_t house_type) {
  const HouseOffer house = kHouseOffers[house_type];
  const auto answered = Bind(this, [this, house_type](bool is_bought) {
    if (is_bought) return MoveIn(house_type);
    PlayUISound(NpcSounds::UI_Error);
    NpcTalk(785 /* The lock has rusted shut */, ThenMainMenu());
  });
  Ask(TableManager::GetString(kFirstHousePrice + house_type, house.gold, house.soul_stones), [=, this](bool yes) {
    const Step back = [this] { ShowHouseList(); };
    if (!yes) return back();
    if (TheHero().gold < house.gold) return NpcTalk(781 /* More gold than you have */, back);
    if (TheAccount().Cash() < house.soul_stones) return NpcTalk(782 /* Short of soul stones */, back);
    WebClientController::House_BuyHouse(house_type, answered);
  });
}

void UIPanel_InnHost::MoveIn(int32_t house_type) {
  const HouseOffer& bought = kHouseOffers[house_type];
  DBGame_tb_player_house& house = *TheHero().house;
  house.village_1_house = house.village_1_bed = true;
  if (bought.has_bookcase || bought.has_decocase) {
    house.village_1_bookcase = bought.has_bookcase;
    house.village_1_decocase = bought.has_decocase;
  }
  WebClientController::ShowChange({.soul = -bought.soul_stones, .gold = -bought.gold});
  TheAccount().UseCash_ClientOnly(bought.soul_stones);
  TheHero().AddGold(-bought.gold);
  Tell(783 /* You have a house of your own! */);
  PlayUISound(sound::Quest_Complete);
  NpcTalk(784 /* Welcome home! */, ThenMainMenu());
  Refresh();
}
