/*
 * Opens the talks with the people of the village, one of them crowded with quests, and the popup
 * of a quest's reward. Each sample detaches a coroutine, because fetching a panel has to be
 * awaited. The talks share one path: show the menu, wait for it and for the web client to settle,
 * finish the greeting, and then press a button if one is named. The crowded talk takes the same
 * path first and afterwards overwrites the menu with the longest texts of the tables.
 */
#include "Sample.h"
#include "core/EnumName.h"
#include "data/lookups/Quests.h"
#include "data/tables/TableManager.h"
#include "net/http/WebClient.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/npc/UIPanel_NpcQuestReward.h"

// Opens the talk with its greeting written out, and presses the button of that name.
static Task<> Visit(Ref<UIManager> ui, EUIPanelType type, std::string button) {
  const auto menu = co_await ui->GetPanel<UIPanel_NpcMenu>(type);
  menu->Show();
  // Both conditions matter: the main menu has to be up, and no web request may still be under way
  // when the greeting is finished and a button pressed.
  co_await engine::Until([&] { return menu->IsShowMainMenu() && WebClient::Instance().IsIdle(); });
  menu->OnClick_NpcComment();
  // An empty name leaves the menu as it opened. Any other name must belong to an object in the
  // panel that carries a Button, since both lookups are used at once.
  if (!button.empty()) menu->object().FindDeep(button)->GetComponent<Button>()->Click();
}

static const std::deque<Sample> talks = [] {
  using enum EUIPanelType;
  // A deque does not move its elements when it grows at the end, so a reference to a Sample stays
  // good while others are added. A vector could move them.
  std::deque<Sample> all;
  const auto add = [&](EUIPanelType type, const std::string& page = {}, const std::string& button = {}) {
    // The page is joined to the name of the panel, as in "Panel_Tomb:ranking", which tells two
    // samples of one panel apart. The inner lambda copies the type and the button, because it runs
    // after these parameters are gone.
    all.emplace_back(EnumName(type) + page, "do village", [=](UIManager& ui) { Detach(Visit(&ui, type, button)); });
  };
  // Counts through the values of the enum from Panel_Bard to Panel_Knight, both included, so a
  // panel inserted between them gets a talk here as well.
  for (auto type = Panel_Bard; type <= Panel_Knight; type = EUIPanelType{static_cast<int32_t>(type) + 1})
    if (type != Panel_Market) add(type);
  add(Panel_InnHost);
  add(Panel_Smith);
  add(Panel_Goddess_Statue, ":prayers", "Pray");
  add(Panel_SnowMan, ":snowflakes", "GiveSnowflakes");
  add(Panel_Tomb, ":ranking", "_btn_weeklytomb");
  add(Panel_Knight, ":entry", "EnterTheLists");
  add(Panel_Vagabond, ":travel", "Travel");
  add(Panel_Witchcraft, ":books", "LearnASkill");
  return all;
}();

// The longest menu, with every quest button in use, under the longest offer of the tables.
static Task<> ShowCrowdedTalk(Ref<UIManager> ui) {
  co_await Visit(ui, EUIPanelType::Panel_Alchemist, "");
  auto& menu = dynamic_cast<UIPanel_NpcMenu&>(*ui->GetShowingPanel(EUIPanelType::Panel_Alchemist));
  std::string longest_offer, longest_title;
  for (const auto* offer : Table_NpcChat_Quest::_list) {
    const auto& quest = *Table_NpcQuest::GetItem(offer->_start_quest_id);
    const std::string text = TableManager::GetString(offer->_question) + RewardLines(quest);
    // Compares sizes in bytes, and on a tie keeps the text found earlier. Offer and title are
    // chosen apart, so they may come from different quests.
    longest_offer = std::ranges::max(longest_offer, text, {}, &std::string::size);
    longest_title =
        std::ranges::max(longest_title, TableManager::GetString(quest._quest_title), {}, &std::string::size);
  }
  menu.object().FindDeep("_bg_quest")->SetActive(true);
  int32_t listed = 0;
  for (const auto& button : menu.pNpcQuests()) {
    // The state runs 0, 1, 2 and then 0 again for the fourth button, so that neighbouring buttons
    // differ.
    button->Init(0, longest_title, UINpcQuestAnswer::State{listed++ % 3});
    button->object().SetActive(true);
  }
  menu.NpcTalk(longest_offer);
  menu.OnClick_NpcComment();
}
static Sample crowded("Panel_Alchemist:crowded", "do village", [](UIManager& ui) { Detach(ShowCrowdedTalk(&ui)); });

static Task<> ShowQuestReward(Ref<UIManager> ui) {
  const auto popup = co_await ui->GetPanel<UIPanel_NpcQuestReward>(EUIPanelType::Panel_NpcQuestReward);
  // The quest is set before Show, so that the popup already has it on opening.
  popup->_quest = Table_NpcQuest::GetItem(1010 /* Something in the Pantry */);
  popup->Show();
}
static Sample quest_reward("Panel_NpcQuestReward", "do village", [](UIManager& ui) { Detach(ShowQuestReward(&ui)); });
