#include "Sample.h"
#include "core/EnumName.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/npc/UIPanel_NpcQuestReward.h"

// Opens the talk with its greeting written out, and presses the button of that name.
static Task<> Visit(Ref<UIManager> ui, EUIPanelType type, std::string button) {
  const auto menu = co_await ui->GetPanel<UIPanel_NpcMenu>(type);
  menu->Show();
  co_await engine::Until([&] { return menu->IsShowMainMenu(); });
  menu->OnClick_NpcComment();
  if (!button.empty()) menu->object().FindDeep(button)->GetComponent<Button>()->Click();
}

static const std::deque<Sample> talks = [] {
  using enum EUIPanelType;
  std::deque<Sample> all;
  const auto add = [&](EUIPanelType type, const std::string& page = {}, const std::string& button = {}) {
    all.emplace_back(EnumName(type) + page, "do village", [=](UIManager& ui) { Detach(Visit(&ui, type, button)); });
  };
  for (auto type = Panel_Bard; type <= Panel_Knight; type = EUIPanelType{static_cast<int32_t>(type) + 1})
    if (type != Panel_Market) add(type);
  add(Panel_InnHost);
  add(Panel_Smith);
  add(Panel_Goddess_Statue, ":prayers", "Pray");
  add(Panel_SnowMan, ":snowflakes", "GiveSnowflakes");
  add(Panel_Tomb, ":ranking", "_btn_weeklytomb");
  add(Panel_Witchcraft, ":books", "LearnASkill");
  return all;
}();

static Task<> ShowQuestReward(Ref<UIManager> ui) {
  const auto popup = co_await ui->GetPanel<UIPanel_NpcQuestReward>(EUIPanelType::Panel_NpcQuestReward);
  popup->_quest = Table_NpcQuest::GetItem(1010 /* Something in the Pantry */);
  popup->Show();
}
static Sample quest_reward("Panel_NpcQuestReward", "do village", [](UIManager& ui) { Detach(ShowQuestReward(&ui)); });
