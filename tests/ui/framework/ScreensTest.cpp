/*
 * Drives single screens and small widgets: the choice of a server group, login, loading, the
 * letter box, amounts, widgets tied to the world, and texts that depend on tables, language or
 * time. ScreensTest reads the tables once for the suite and fetches the game's own panels with
 * Get, while SelectServerTest fills the channel with made-up servers on each Show. Small parts are
 * built from short layouts that are read as a Template and copied under the UI with Instantiate.
 */
#include "app/assets/AssetRefContainer.h"
#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/tables/TableFolder.h"
#include "data/tables/TableManager.h"
#include "engine/graphics/Screen.h"
#include "engine/storage/Preferences.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "tests/ui/framework/PanelTest.h"
#include "ui/framework/UISound.h"
#include "ui/framework/UITextSupporter.h"
#include "ui/framework/panels/UIPanel_LetterBox.h"
#include "ui/framework/panels/UIPanel_Loading.h"
#include "ui/framework/panels/UIPanel_Login.h"
#include "ui/framework/panels/UIPanel_SelectServer.h"
#include "ui/framework/parts/UIFollowTarget.h"
#include "ui/framework/parts/UI_Exploit.h"
#include "ui/spare/StoryItem.h"

namespace {

struct ScreensTest : PanelTest {
  static void SetUpTestSuite() { TableFolder::ReadAll(); }
  // The job has to be finished already, as its result is used at once. The cast to a reference
  // throws if the panel is of another class.
  template <class T>
  T& Get(EUIPanelType type) {
    return dynamic_cast<T&>(*ui.GetPanel(type).Result()->get());
  }
};

// ---- Login ----

struct SelectServerTest : ScreensTest {
  DBCMS& channel = *GlobalData::Instance()._database->cmsDB;
  Preferences& preferences = engine.Get<Preferences>();
  UIPanel_SelectServer& panel = Get<UIPanel_SelectServer>(Panel_SelectServer);
  bool done = false;

  // Replaces the lists with one group and one server for each number. Preferences are left alone,
  // so what one call has stored decides how the next one behaves.
  void Show(std::vector<int32_t> groups) {
    channel.server_groups.clear();
    channel.servers = std::make_shared<DBCMS_servers>();
    for (const int32_t group : groups) {
      channel.server_groups.push_back(std::make_shared<DBCMS_ServerGroup>());
      channel.server_groups.back()->server_group = group;
      channel.server_groups.back()->group_name = "Group " + std::to_string(group);
      channel.servers->api_servers.push_back(std::make_shared<DBCMS_server>());
      channel.servers->api_servers.back()->server_group = group;
    }
    // Set before Show, because the panel can close within that call when there is nothing to ask.
    panel.eventHide_End = [this] { done = true; };
    panel.Show();
  }
};

TEST_F(SelectServerTest, NothingIsAskedWhenThereIsNothingToChoose) {
  Show({4});
  EXPECT_TRUE(done);
  EXPECT_FALSE(panel.object().IsActive());
  EXPECT_EQ(channel._selected_api_server->server_group, 4);
  EXPECT_EQ(preferences.GetInt("SERVER_GROUP_ID"), 4);
  done = false;
  Show({2, 4, 7});
  EXPECT_TRUE(done) << "chosen before";
  EXPECT_EQ(channel._selected_server_group->server_group, 4);
  // Group 99 is not on offer, so the stored choice cannot be used and the first group, 2, is
  // taken.
  preferences.SetInt("SERVER_GROUP_ID", 99);
  Show({2, 4});
  EXPECT_EQ(channel._selected_server_group->server_group, 2) << "the old one is gone";
}

TEST_F(SelectServerTest, AfterASignOutTheVillageLastPlayedInIsOfferedFirst) {
  // Stored under the key for the last game only, so the panel does ask, but it starts at 4 and
  // Enter takes that without a turn.
  preferences.SetInt("LAST_PLAYED_SERVER_GROUP_ID", 4);
  Show({2, 4, 7});
  Wait(0.2);
  EXPECT_FALSE(done) << "the player may choose";
  player.Tap("Enter");
  EXPECT_EQ(channel._selected_server_group->server_group, 4);
}

TEST_F(SelectServerTest, ThePlayerTurnsThroughTheGroups) {
  Show({2, 4, 7});
  Wait(0.2);
  const auto name = [this] { return player.Find("_text_server_name")->object().GetComponent<Text>()->GetText(); };
  EXPECT_EQ(name(), "Group 2");
  // The groups form a ring: one step back from 2 leads to 7, and two steps forward lead over 2 to
  // 4.
  player.Tap("Previous");
  Wait(0.4);
  EXPECT_EQ(name(), "Group 7");
  player.Tap("Next");
  Wait(0.4);
  player.Tap("Next");
  Wait(0.4);
  EXPECT_EQ(name(), "Group 4");
  // Turning only changes what is displayed; the selection is written by Enter.
  EXPECT_FALSE(channel._selected_server_group);
  player.Tap("Enter");
  Wait(0.2);
  EXPECT_TRUE(done);
  EXPECT_EQ(channel._selected_server_group->server_group, 4);
}

TEST_F(ScreensTest, TheLoginWindowRemembersTheChoice) {
  engine.Get<Preferences>().SetInt("LoginType", 4);
  // Opening turns the stored 4 into LoginType::Facebook. The tap on the guest button below stores
  // 1 in its place and closes the window.
  ui.ShowPanel(Panel_Login);
  EXPECT_EQ(UIPanel_Login::_login_type, UIPanel_Login::LoginType::Facebook);
  Wait(0.2);
  const SceneObject& panel = Get<UIPanel_Login>(Panel_Login).object();
  EXPECT_TRUE(panel.FindDeep("_btn_google")->IsActive());
  EXPECT_FALSE(panel.FindDeep("_btn_apple")->IsActive()) << "not on Android";
  player.Tap("_btn_guest");
  Wait(0.2);
  EXPECT_EQ(engine.Get<Preferences>().GetInt("LoginType"), 1);
  EXPECT_FALSE(panel.IsActive());
}

// ---- Loading, letter box ----

TEST_F(ScreensTest, TheLoadingScreenFollowsItsSteps) {
  auto& panel = Get<UIPanel_Loading>(Panel_Loading);
  panel.Show();
  EXPECT_TRUE(UIPanel_Loading::isShowing());
  panel.InitSteps(4);
  // One step out of four is 0.25, which the bar has reached after 1.1 s.
  panel.IncreaseProgress();
  Wait(1.1);
  const RectTransform* bar = player.Find("_slider_progress");
  EXPECT_FLOAT_EQ(bar->object().GetComponent<Slider>()->Value(), 0.25f);
  // Progress 1 closes the panel within the call, with no fade to wait for.
  panel.UpdateProgress(1, "there");
  EXPECT_FALSE(panel.object().IsActive());
  panel.Show();
  // Destroyed while open and without a Hide, so isShowing has to be reset by the destruction
  // itself.
  panel.object().Destroy();
  Wait(0.1);
  EXPECT_FALSE(UIPanel_Loading::isShowing()) << "or the next scene would be silent";
}

TEST_F(ScreensTest, TheLetterBoxFollowsTheScreen) {
  ui.ShowLetterBox();
  UIPanel_LetterBox& box = Get<UIPanel_LetterBox>(Panel_LetterBox);
  // The shorter side is the thickness of a bar, whether it stands upright or lies flat.
  const auto size = [&](std::string_view bar) {
    const Vec2 size = box.object().FindDeep(bar)->GetComponent<RectTransform>()->Size();
    return std::lround(std::min(size.x, size.y));
  };
  Wait(0.2);
  EXPECT_FALSE(box.object().IsActive()) << "there is nothing to cover";
  // The numbers fit a layout of 720 by 1280. At a height of 1280 this screen is 960 wide, which
  // leaves (960 - 720) / 2 = 120 on each side.
  engine.Get<Screen>().SetSize({1536, 2048});
  Wait(0.1);
  EXPECT_TRUE(box.object().IsActive());
  EXPECT_EQ(size("_left"), 120);
  EXPECT_EQ(ui.GetShowingTopPanel(), nullptr) << "or guided play would wait for it to close";
  EXPECT_EQ(size("_top"), 0);
  // Taller than the layout: at a width of 720 it is 1560 high, which leaves (1560 - 1280) / 2 =
  // 140 above and below.
  engine.Get<Screen>().SetSize({900, 1950});
  Wait(0.1);
  EXPECT_EQ(size("_right"), 0);
  EXPECT_EQ(size("_bottom"), 140);

  // A reference, so the checks below read the current value and not a copy.
  const float& alpha = box.GetComponent<CanvasGroup>()->alpha;
  Get<UIPanel_Base>(Panel_AntiBurnInMode).Show();
  EXPECT_EQ(alpha, 0) << "a dark screen is dark everywhere";
  ui.HideAllPanel(false, false);
  EXPECT_EQ(alpha, 1);
}

TEST_F(ScreensTest, ButtonsAreSilentBehindTheLoadingScreen) {
  const auto click = engine.Get<Assets>().LoadNow<AudioClip>("sounds/click");
  GameSoundManager::Instance();
  Wait(0.1);
  PlayButtonSound();
  // The number of audio sources shows whether a sound was started: one after the first press, and
  // still one after the press behind the loading screen.
  EXPECT_EQ(engine.FindAll<AudioSource>().size(), 1u);
  Get<UIPanel_Loading>(Panel_Loading).Show();
  PlayButtonSound();
  EXPECT_EQ(engine.FindAll<AudioSource>().size(), 1u);
}

// ---- Small parts ----

class TestPicker : public UI_Exploit {
 public:
  void Refresh() override { Limit(1200); }
  void OnClick_Exploit() override {}
};
// Lets the layout below create the class by its name as a tag.
REGISTER_COMPONENT(TestPicker);

TEST_F(ScreensTest, AmountsStayWithinTheirLimits) {
  const Template layout = engine.Get<LayoutFiles>().Read(
      "<TestPicker _text_my_point=''><AmountPicker size='600, 76'/></TestPicker>", "test");
  TestPicker& picker = *Instantiate(layout.root(), &ui.object()).GetComponent<TestPicker>();
  picker.Refresh();
  Wait(0.02);
  player.Tap("Minus");
  EXPECT_EQ(picker.Amount(), 1199) << "it began with all";
  player.Tap("Max");
  // At the limit already, so Plus has no effect; Minus at 0 behaves alike further down.
  player.Tap("Plus");
  EXPECT_EQ(picker.Amount(), 1200);
  player.Tap("Min");
  player.Tap("Minus");
  EXPECT_EQ(picker.Amount(), 0);
  TextInput& input = *picker.object().GetComponentInChildren<TextInput>();
  // Only the digits count, so 1,000 gives 1000 and 1.5 gives 15. 5000 is cut to the limit of 1200,
  // and x, having no digit, gives 0. An empty field keeps the amount from the case before, so the
  // order of the cases matters.
  const std::vector<std::pair<std::string, int32_t>> cases{
      {"1,000", 1000}, {"5000", 1200}, {"1.5", 15}, {"", 15}, {"x", 0}};
  for (const auto& [typed, expected] : cases) {
    // Set silently, so that OnSubmitPoints alone takes the text over.
    input.SetTextSilently(typed);
    picker.OnSubmitPoints();
    EXPECT_EQ(picker.Amount(), expected) << typed;
  }
}

TEST_F(ScreensTest, AWidgetStaysOverItsPlaceInTheWorld) {
  auto& cameras = engine.Create("CameraManager").AddComponent<CameraManager>();
  SceneObject& target = engine.Create("Monster");
  auto& follower = ui.object().AddChild("Bubble").AddComponent<UIFollowTarget>();
  follower.target = &target;
  follower.offset = {10, 20};
  follower.destroy_gameobject = true;
  // A Ref turns false when its object is destroyed, which the last check relies on; a plain
  // reference could not be asked.
  const Ref<SceneObject> bubble = &follower.object();
  const auto place = [&] {
    // The widget follows its target as frames pass, so the place is right only after some time.
    Wait(0.05);
    return RectTransform::Need(*bubble).AnchoredPosition();
  };
  EXPECT_EQ(place(), Vec2(10, 20));
  const float half = cameras.pMainCamera().size;
  // This is the lower left corner of the view, as size is half its height and the aspect gives
  // half its width. It maps to (-360, -640), and the offset makes that (-350, -620).
  target.SetPosition({-half * cameras.pMainCamera().Aspect(), -half, 0});
  EXPECT_EQ(place(), Vec2(10 - 360, 20 - 640));
  // With destroy_gameobject set, the bubble goes when its target does.
  target.Destroy();
  Wait(0.05);
  EXPECT_FALSE(bubble);
}

TEST_F(ScreensTest, AStoryWritesItself) {
  const Template layout = engine.Get<LayoutFiles>().Read(
      "<StoryItem size='300, 10'><Text name='_text_comment' anchor='fill'/></StoryItem>", "test");
  auto& story = *Instantiate(layout.root(), &ui.object()).GetComponent<StoryItem>();
  const Text& text = *story.object().GetComponentInChildren<Text>();
  story.SetText("Once upon a time", true);
  // The box grows from 10 to the height of the whole text at once, before the letters appear.
  EXPECT_GT(RectTransform::Need(story.object()).Size().y, 60);
  // A letter takes 0.075 s: about 8 are visible after eight steps, and after 17 steps the 16
  // characters are all there.
  Wait(0.075 * 8);
  EXPECT_NEAR(text.visible_letters, 8, 1);
  Wait(0.075 * 9);
  EXPECT_EQ(text.visible_letters, text.LetterCount());
}

TEST_F(ScreensTest, TextsComeFromTheStringTable) {
  // There are two ways to the table: an @ before the number, or a key on UITextSupporter, which
  // replaces the x. Other text stays as it is.
  const Template layout = engine.Get<LayoutFiles>().Read(
      "<Node><Text text='@699'/><Text text='as written'/><Text text='x' UITextSupporter._key='700'/></Node>", "test");
  const SceneObject& root = Instantiate(layout.root(), &ui.object());
  std::string texts;
  for (const Text* text : root.GetComponentsInChildren<Text>()) texts += text->GetText() + "|";
  EXPECT_EQ(texts, "OK|as written|Cancel|");
}

TEST_F(ScreensTest, TheFontFollowsTheLanguageInCopiesToo) {
  const Template layout =
      engine.Get<LayoutFiles>().Read("<Node><Text text='row'/><Text text='title' font='story'/></Node>", "test");
  // A copy of a copy, so what a text knows about its font has to survive being copied twice.
  SceneObject& row = Instantiate(Instantiate(layout.root(), &ui.object()), &ui.object());
  const auto fonts = [&] {
    std::string fonts;
    for (const Text* text : row.GetComponentsInChildren<Text>()) fonts += text->Style().font + "|";
    return fonts;
  };
  EXPECT_EQ(fonts(), "asia|story|");
  // Only the text without a font of its own changes, from asia to default.
  TableManager::SetLanguage(ELanguage::German);
  ui.OnChangedLanguage();
  EXPECT_EQ(fonts(), "default|story|");
  // The language is set on the class and not on this engine, so it is put back for the tests that
  // follow.
  TableManager::SetLanguage(ELanguage::English);
}

}  // namespace
