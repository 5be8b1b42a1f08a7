/*
 * Presses the HUD's buttons and keys over the arena and checks which messages reach a listener.
 * The fixture is that listener: once the HUD is up it registers for the direction and action
 * messages, and OnEvent appends each type to heard, which the tests read by order or by count.
 * UiDriver plays the finger and Input the keyboard. Further tests look at the camera, a notice
 * badge, the log and the quick slots, for which the tests broadcast OnChangedInven after a change
 * to the inventory.
 */
#include "core/Messages.h"
#include "engine/ui/UiDriver.h"
#include "engine/window/Input.h"
#include "game/items/ItemInfo.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/objects/Door.h"
#include "tables/Item.h"
#include "tests/game/map/Cellar.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/hud/controls/UIHUD_QuickSlots.h"

namespace {

using enum EType;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// The HUD over the arena, and all that it tells the hero.
struct HudTest : Cellar, ObserverSystem::Listener {
  using Events = std::vector<EType>;

  void SetUp() override {
    record().tutorial_complete = true;
    Inventory::Instance().Init();
    UIManager::Instance()->ShowPanel(EUIPanelType::Panel_HUD);
    // hud() dereferences the instance, so the tests have to wait until it exists.
    ASSERT_TRUE(PassUntil([] { return UIPanel_HUD::_Instance(); }));
    Pass(0.5f);
    for (const EType type : {OnBtnLeft_Down, OnBtnLeft_Up, OnBtnRight_Down, OnBtnRight_Up, OnBtnAction})
      Handler::RegListner(this, type);
  }
  void OnEvent(const Msg::Base& msg) override { heard.push_back(msg._type); }

  UIPanel_HUD& hud() const { return *UIPanel_HUD::_Instance(); }
  engine::Vec2 At(std::string_view widget) const { return player.Find(widget)->ScreenRect().Center(); }
  auto Count(EType type) const { return std::ranges::count(heard, type); }

  engine::UiDriver player{engine};
  Events heard;
};

TEST_F(HudTest, HasTheWidgetsThatTheTutorialPointsAt) {
  for (const char* name : {"Button_Left", "Button_Right", "Button_Action", "Button Player Info", "Button Skill",
                           "Button Battle", "Button Inventory", "Auto_Battle", "Btn_Town"})
    EXPECT_TRUE(hud().object().FindDeep(name)) << name;
}

TEST_F(HudTest, AFingerSlidesFromOneDirectionToTheOther) {
  // The newest of the two messages tells whether a direction is held; if neither was heard, it
  // counts as released.
  const auto last_of = [&](EType down, EType up) {
    const auto last = std::ranges::find_if(heard.rbegin(), heard.rend(), [&](EType e) { return e == down || e == up; });
    return last == heard.rend() ? up : *last;
  };
  const auto held = [&] {
    return Events{last_of(OnBtnLeft_Down, OnBtnLeft_Up), last_of(OnBtnRight_Down, OnBtnRight_Up)};
  };
  player.Press(At("Button_Left"));
  EXPECT_EQ(held(), (Events{OnBtnLeft_Down, OnBtnRight_Up}));
  player.MoveTo(At("Button_Right"));
  EXPECT_EQ(held(), (Events{OnBtnLeft_Up, OnBtnRight_Down}));
  // The finger is still down here, so hiding has to let go of the direction by itself.
  hud().Hide();
  Pass(1);
  EXPECT_EQ(held(), (Events{OnBtnLeft_Up, OnBtnRight_Up}));
}

TEST_F(HudTest, AKeyThatIsLetGoBehindAScreenIsLetGoForTheHero) {
  engine.Get<engine::Input>().Press(engine::Key::Left);
  Pass(0.1f);
  EXPECT_EQ(heard.back(), OnBtnLeft_Down);
  // No time passes before the check, so the release has to be sent by the deactivation itself and
  // not by a later update.
  hud().object().SetActive(false);
  EXPECT_EQ(heard.back(), OnBtnLeft_Up);
  hud().object().SetActive(true);
  Pass(0.1f);
  EXPECT_EQ(heard.back(), OnBtnLeft_Down) << "it is still held";
}

TEST_F(HudTest, WhoStrikesByKeyWalksOnByFinger) {
  player.Press(At("Button_Left"));
  Pass(0.1f);
  // Forgets the press of the finger, so that the counts below cover just the key's press and
  // release while the finger still walks.
  heard.clear();
  engine.Get<engine::Input>().Press(engine::Key::Up);
  Pass(0.1f);
  engine.Get<engine::Input>().Release(engine::Key::Up);
  Pass(0.1f);
  EXPECT_EQ(Count(OnBtnAction), 1);
  EXPECT_EQ(Count(OnBtnLeft_Up), 0);
}

TEST_F(HudTest, TheActionRepeatsOnlyWhileButtonOrKeyIsHeld) {
  player.Press(At("Button_Action"));
  Pass(2);
  player.Release();
  // Two seconds of holding bring two actions, and the four seconds after the release bring none.
  // heard is not cleared in between, so the key's two make four.
  Pass(4);
  EXPECT_EQ(Count(OnBtnAction), 2);

  engine.Get<engine::Input>().Press(engine::Key::Up);
  Pass(2);
  engine.Get<engine::Input>().Release(engine::Key::Up);
  Pass(4);
  EXPECT_EQ(Count(OnBtnAction), 4);
}

TEST_F(HudTest, LockedControlsTellNothing) {
  hud().LockController(true);
  player.Tap("Button_Right");
  player.Tap("Button_Action");
  EXPECT_EQ(heard, Events());
}

TEST_F(HudTest, WhoWalksFromTheStairsToAnEmptyChestNoLongerLooksDownThem) {
  AddRoom({0, -3});
  const auto stairs = Await(objects.SpawnDoor(EMapObjectType::Door_Down, 0, 4, 1, 4, false));
  const auto& chest = Put<TreasureBox>(kChest, 6);
  const auto height = [] { return CameraManager::Instance()->pMainCamera().object().LocalPosition().y; };
  StepTo(stairs->GetPosV2().x);
  // The camera has to sink first, or its return to exactly 0 at the chest would prove nothing.
  Pass(5);
  EXPECT_LT(height(), 0);
  StepTo(chest.GetPosV2().x);
  Pass(1);
  EXPECT_EQ(height(), 0);
}

TEST_F(HudTest, ABadgeFollowsItsNotice) {
  hud().ShowHudMenuItem(UIPanel_HUD::EHudMenuItem::Mail, true);
  // Lit and then unlit, so that a badge which stays on fails too.
  for (const bool lit : {true, false}) {
    hud().UpdateButtonStateByNotice(UIPanel_HUD::NoticeType::Mail, lit);
    EXPECT_EQ(hud().object().FindDeep("_notice_player_mail")->IsActive(), lit);
  }
}

TEST_F(HudTest, TheLogKeepsTheLatestLinesAsTheyWereWritten) {
  for (int line = 0; line < 70; ++line) UIPanel_Log::WriteLogStatic("line {0}", line);
  // Without arguments the text must stay as it is, since these braces would make no valid format.
  // The newest line comes first in the list.
  UIPanel_Log::WriteLogStatic("a {0} b }{");
  const auto& lines = hud().object().GetComponentInChildren<UIPanel_Log>(true)->pLogs();
  EXPECT_EQ(lines.size(), UIPanel_Log::MAX_LOGCOUNT);
  EXPECT_EQ(lines[0], "a {0} b }{");
  EXPECT_EQ(lines[1], "line 69");
}

TEST_F(HudTest, AQuickSlotTakesANewPotion) {
  const int32_t potion = Table_Item_Potion::_list.front()->_key;
  const auto& slots = hud().object().GetComponentInChildren<UIHUD_QuickSlots>(true)->pSlotInfos();
  const auto count_in_slots = [&] {
    const auto slot = std::ranges::find(slots, potion, &UIHUD_QuickSlots::SlotInfo::_itemKey);
    return slot == slots.end() ? 0 : slot->_itemCount;
  };
  // The hero may carry some of this potion already, so the test counts the gain.
  const int32_t before = count_in_slots();
  ASSERT_TRUE(Inventory::Instance().InsertAllItemToInventory(std::make_shared<ItemInfo>(potion), 3, false));
  Handler::Broadcast(Msg::OnChangedInven(true));
  EXPECT_EQ(count_in_slots(), before + 3);
}

TEST_F(HudTest, NewPotionsGetASlotBackFromWhatHasFilledIt) {
  constexpr int32_t kRedPotion = 1001;
  const auto bring = [](int32_t item) {
    ASSERT_TRUE(Inventory::Instance().InsertAllItemToInventory(std::make_shared<ItemInfo>(item), 3, false));
    Handler::Broadcast(Msg::OnChangedInven(true));
  };
  const auto& slots = hud().object().GetComponentInChildren<UIHUD_QuickSlots>(true)->pSlotInfos();
  const auto is_in_slots = [&](int32_t item) {
    return std::ranges::count(slots, item, &UIHUD_QuickSlots::SlotInfo::_itemKey) == 1;
  };
  // These five kinds fill the slots. The red potion then pushes out 1401, the last to come, and
  // leaves 1301, the first.
  for (const int32_t item : {1301, 1312, 1313, 1314, 1401}) bring(item);
  EXPECT_TRUE(is_in_slots(1301) && is_in_slots(1401)) << "all five are taken";
  bring(kRedPotion);
  EXPECT_TRUE(is_in_slots(kRedPotion) && is_in_slots(1301) && !is_in_slots(1401));

  constexpr int32_t kLargeRedPotion = 1003;
  const auto place_of = [&](int32_t item) {
    return std::ranges::find(slots, item, &UIHUD_QuickSlots::SlotInfo::_itemKey);
  };
  // An iterator into the HUD's own slots, so the comparison below asks for the same position and
  // not just for a slot with the same potion.
  const auto place = place_of(kRedPotion);
  bring(kLargeRedPotion);
  // All three red potions go, which leaves their slot free for the large one that is already in
  // the bag.
  Inventory::Instance().ReduceInvenItem(*Inventory::Instance().GetInvenSlotByItemId(kRedPotion), 3);
  Handler::Broadcast(Msg::OnChangedInven(true));
  EXPECT_EQ(place_of(kLargeRedPotion), place) << "the next potion takes the place of the last";
}

TEST_F(HudTest, APotionGlowsForWhoIsNearDeath) {
  constexpr int32_t kRedPotion = 1001;
  ASSERT_TRUE(Inventory::Instance().InsertAllItemToInventory(std::make_shared<ItemInfo>(kRedPotion), 3, false));
  Handler::Broadcast(Msg::OnChangedInven(true));
  const auto glowing = [&] {
    // The slots get a frame to notice the new health before the beacons are counted.
    Pass(kFrame);
    const auto slots = hud().object().GetComponentsInChildren<UIHUD_QuickSlot>(true);
    return std::ranges::count_if(slots, [](auto* slot) { return slot->object().Find("_beacon")->IsActive(); });
  };
  EXPECT_EQ(glowing(), 0);
  hero().pStatus().SetHp(1);
  EXPECT_EQ(glowing(), 1);
}

}  // namespace
