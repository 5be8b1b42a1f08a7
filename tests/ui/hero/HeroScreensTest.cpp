/*
 * Opens the hero's windows, prompts and figures over the arena and checks what they do to the
 * hero's status, the clock and their own labels. Shown loads a panel by its type and shows it; the
 * tests then call its handlers directly and let time run with Pass. Where a panel reads levels,
 * points, gold or pets, the test writes them to the hero's record. Some panels change the shared
 * engine clock, so the tests also check that it is put back.
 */
#include "app/assets/ResourceManager.h"
#include "game/combat/HeroStatus.h"
#include "game/items/inventory/Inventory.h"
#include "tests/game/Arena.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/hero/pets/RentalClock.h"
#include "ui/hero/pets/UIPanel_AskPetBuy.h"
#include "ui/hero/portraits/Figures.h"
#include "ui/hero/prompts/RevivePrompts.h"
#include "ui/hero/prompts/UIPanel_PlayerLevelUp.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/hero/skills/UIPanel_SkillManage.h"

namespace {

using enum EUIPanelType;

// The hero's screens over the arena, where no server answers.
struct HeroScreensTest : Arena {
  void SetUp() override { Inventory::Instance().Init(); }

  // The load may take several frames, so time has to pass before there is a result. The cast is to
  // a reference and throws if the panel of this type is not a Panel.
  template <class Panel = UIPanel_Base>
  Panel& Shown(EUIPanelType type) {
    const auto loading = UIManager::Instance()->GetPanel(type);
    PassUntil([&] { return loading.Done(); });
    auto& panel = dynamic_cast<Panel&>(**loading.Result());
    panel.Show();
    return panel;
  }
  static const Text& Label(const Component& panel, std::string_view name) {
    return *panel.object().FindDeep(name)->GetComponent<Text>();
  }
  bool HasUsualStep() const { return engine.clock.fixed_step == GlobalData::Instance()._fixedDeltaTime_1; }
};

TEST_F(HeroScreensTest, PointsCountAtOnceAndGoBackWhenTheSheetHides) {
  record().stat->remain_stat = 7;
  auto& sheet = Shown<UIPanel_HeroInformation>(Panel_HeroInfo);
  sheet.Init(&hero());
  const HeroStatus& status = *hero().pHeroStatus();
  const int32_t strength = status._str;
  EXPECT_EQ(engine.clock.time_scale, 0);

  // Ten points are more than the seven at hand, and -1 would take DEX below where it began, so
  // neither step changes anything.
  sheet.OnClick_STR(10);
  sheet.OnClick_DEX(-1);
  EXPECT_EQ(Label(sheet, "_text_remain_stat").GetText(), "7");

  // Two up and one down leave one point spent: strength + 1, and 7 - 1 = 6 remaining.
  sheet.OnClick_STR(1);
  sheet.OnClick_STR(1);
  sheet.OnClick_STR(-1);
  EXPECT_EQ(status._str, strength + 1);
  EXPECT_EQ(Label(sheet, "_text_remain_stat").GetText(), "6");
  EXPECT_EQ(Label(sheet, "_text_STR").color, (Color{0, 1, 0}));
  EXPECT_EQ(Label(sheet, "_text_DEX").color, Color());

  sheet.Hide();
  EXPECT_EQ(status._str, strength);
  EXPECT_EQ(engine.clock.time_scale, 1);
}

TEST_F(HeroScreensTest, ThePurseKeepsUpWithWhatIsSpentWhileTheGameStandsStill) {
  Pass(0.1f);  // the scene sets the clock going as it begins
  Shown<UIPanel_HeroInformation>(Panel_HeroInfo).Init(&hero());
  Pass(0.5f);
  ASSERT_EQ(engine.clock.time_scale, 0);
  // The gold changes in the record alone while time_scale is 0, so the label has to catch up
  // without the help of scaled time.
  record().gold = 12'345;
  Pass(1);
  const SceneObject& purse = *UIManager::Instance()->GetShowingPanel(Panel_HUDTop)->object().FindDeep("goldObject");
  EXPECT_EQ(purse.GetComponentInChildren<Text>()->GetText(), "12,345");
}

TEST_F(HeroScreensTest, AnUpgradeCountsOnceTheSheetIsClosed) {
  auto& sheet = Shown<UIPanel_HeroInformation>(Panel_HeroInfo);
  sheet.Init(&hero());
  ++record().upgrade->mana_down;
  sheet.OnClick_Close();
  EXPECT_GT(hero().pHeroStatus()->_reduce_skill_mp_rate, 0);
}

TEST_F(HeroScreensTest, PerksAreLockedBelowLevelTen) {
  record().stat->level = 10;
  auto& window = Shown<UIPanel_SkillManage>(Panel_SkillManage);
  window._tabBtns[1]->SetOn(true);
  window.Hide();
  window.Show();
  EXPECT_TRUE(window.pIsShowPerkGroups());

  window.Hide();
  // The perk tab was the last one open, but one level less must fall back to the skills.
  record().stat->level = 9;
  window.Show();
  EXPECT_TRUE(window.pIsShowSkills());
  EXPECT_TRUE(window._tabBtns[0]->IsOn());
  EXPECT_FALSE(window._tabBtns[1]->interactable);
}

TEST_F(HeroScreensTest, TheTimerOfOneLevelUpDoesNotCloseTheNext) {
  record().SetTutorialCompleted(ETutorialMission::Tutorial_Reward1);
  auto& cheer = Shown<UIPanel_PlayerLevelUp>(Panel_PlayerLevelUp);
  Pass(3);
  cheer.OnClick_Close();
  cheer.Show();
  // This is six seconds after the first showing but three after the second, so a timer left from
  // the first would have closed the window by now. It goes within 4.1 seconds of its own showing.
  Pass(3);
  EXPECT_TRUE(cheer.IsShow());
  Pass(1.1f);
  EXPECT_FALSE(cheer.IsShow());
  EXPECT_TRUE(HasUsualStep());
}

TEST_F(HeroScreensTest, ThreeLevelsAtOnceGiveThreePoints) {
  // The stats from before have to be a copy; a shared record would rise as well and leave no
  // difference to report.
  record().backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*record().stat);
  record().stat->level += 3;
  const auto& cheer = Shown<UIPanel_PlayerLevelUp>(Panel_PlayerLevelUp);
  EXPECT_NE(Label(cheer, "_text_stat").GetText().find("+3 stat points"), std::string::npos);
}

TEST_F(HeroScreensTest, TheBarCountsOneBalanceAloneAndThenGoes) {
  auto& bar = Shown<UIPanel_PlayerProperty>(Panel_PlayerProperty);
  const SceneObject& face = *bar.object().FindDeep("_rect_wrapper");
  bar.InitGold(500, 0);
  EXPECT_FALSE(face.IsActive());
  bar.InitSoul(1000, -300);
  EXPECT_TRUE(face.IsActive());
  Pass(2.2f);
  EXPECT_EQ(Label(bar, "_textSoul_stone").GetText(), "700");
  EXPECT_FALSE(face.IsActive());
}

TEST_F(HeroScreensTest, AFigureThatLayDeadStandsAtOnceForItsNextUser) {
  SceneObject& stage = engine.Create("Stage");
  for (int32_t user = 0; user < 2; ++user) {
    const auto spawned = engine::Start(Figures::Spawn(&stage, prefab::Hero_Common));
    PassUntil([&] { return spawned.Done(); });
    SceneObject& figure = **spawned.Result();
    auto& anim = *figure.GetComponentInChildren<engine::SkeletonRenderer>(true);
    // No time passes between spawn and check, so the second round fails if the figure still lies
    // as the first round left it.
    EXPECT_GT(Character::GetBonePos(&anim, ECharBoneType::Head_Top).y, 0.3f) << user;
    anim.skeleton().Play("down", false);
    anim.skeleton().Advance(5);
    EXPECT_LT(Character::GetBonePos(&anim, ECharBoneType::Head_Top).y, 0.3f);
    ResourceManager::Instance().DespawnGbj(&figure);
  }
}

TEST_F(HeroScreensTest, TheOfferOfRevivalRunsOutOnce) {
  using Answer = UIPanel_PlayerRevive::ReviveType;
  std::vector<Answer> answers;
  auto& prompt = Shown<UIPanel_PlayerRevive>(Panel_PlayerRevive);
  prompt.pOnResult([&](Answer answer) { answers.push_back(answer); });
  Pass(11.5f);
  EXPECT_TRUE(answers.empty());
  // The offer ends between 11.5 and 12.5 seconds and answers NO; the confirm after that must not
  // add a second answer.
  Pass(1);
  prompt.OnBtnConfirm();
  EXPECT_EQ(answers, std::vector{Answer::NO});

  prompt.Show();
  Pass(1);
  prompt.Hide();
  Pass(2);
  EXPECT_TRUE(HasUsualStep());
}

TEST_F(HeroScreensTest, ARentalNeedsAgreementAndBeginsAtSixHours) {
  std::vector<int32_t> bought;
  auto& prompt = Shown<UIPanel_AskPetBuy>(Panel_AskPetBuy);
  prompt._onBuy = [&](int32_t hours) { bought.push_back(hours); };
  const auto tick = [&](std::string_view name) { prompt.object().FindDeep(name)->GetComponent<Toggle>()->SetOn(true); };
  // Each round presses buy before and after agreeing. Just two entries, 30 * 24 = 720 and 6, show
  // that Init also takes back the agreement of the round before.
  for (const char* time : {"Days30", "Hours6"}) {
    prompt.Init(9102 /* The Inn's Cat */);
    tick(time);
    prompt.OnBtnBuy();
    tick("_toggle_agree");
    prompt.OnBtnBuy();
  }
  EXPECT_EQ(bought, (std::vector{720, 6}));
}

TEST_F(HeroScreensTest, APetWhoseTimeIsOverHasGoneHome) {
  const auto pet = record().pets.emplace_back(std::make_shared<DBGame_tb_player_pet>());
  pet->pet_id = 9102;
  pet->remainsec = 61;
  Text& text = engine.Create("Time").AddComponent<Text>();
  RentalClock clock;
  clock.Update(text, 9102);
  EXPECT_FALSE(clock.IsOver());
  pet->remainsec = 0;
  clock.Update(text, 9102);
  EXPECT_TRUE(clock.IsOver());
  EXPECT_EQ(text.GetText(), TableManager::GetString(2036 /* Gone home */));
}

}  // namespace
