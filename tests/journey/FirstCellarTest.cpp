/*
 * Plays a new wizard through the tutorial cellar with script lines, mixed with direct calls into
 * the tutorial, the bag and the lantern. The fixture creates the hero and takes him to his first
 * steps; each test then goes its own way from there. Scenes that are far off are started by
 * detaching their coroutines, so that the script can act while they wait. The tests tell how a
 * scene went by the words spoken, the marks shown and the number of items left in the bag.
 */
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItem.h"
#include "game/map/drops/DropItemManager.h"
#include "game/tutorial/TutorialManager.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "journey/Sight.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

namespace {

// What the journey through the first cellar does not meet. A new wizard has just learnt to walk there.
struct FirstCellarTest : testing::Test {
  static constexpr int32_t kPotion = 1001, kOil = 1301, kShovel = 1308, kMap = 1310, kSkillBook = 8001;

  FirstCellarTest() {
    Play(
        {"prefer SHOWPROLOGUE 1", "do gate", "tap NewHero", "tap Wizard", "type inputField_name Pip", "tap That's me"});
    // The cellar begins only after the loading panel has gone and the HUD is there to be pressed.
    Play({"panel Panel_HUD", "gone Panel_Loading", "wait 1", "cellar", "listen asleep, or dead",
          "listen Hold the arrow"});
    Play({"press Button_Right 1", "listen Look at you go!"});
  }

  void Play(const std::vector<std::string>& lines) {
    for (const std::string& line : lines) journey.Do(line);
  }
  void Sees(const std::string& name) {
    journey.Until(name, [&] { return journey::FindTarget(name, false).lack.empty(); });
  }
  // Puts the item straight into the bag. Nothing is picked up from the floor, so the change is
  // broadcast here for those who listen for finds.
  static void Find(int32_t item, int32_t count = 1) {
    Inventory::Instance().InsertAllItemToInventory(ItemTool::CreateItem(item), count, false);
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
  }
  static int32_t Count(int32_t item) { return Inventory::Instance().GetItemCountInInventory(item); }
  static TutorialManager& Cellar() { return *TutorialManager::Instance(); }
  static UIPanel_Tutorial& Overlay() { return *Lesson::Screens().GetShowingPanels<UIPanel_Tutorial>().at(0); }

  // Declared before the journey, so the folders are made first and removed last, and the journey
  // runs wholly inside them.
  const journey::FreshFolders folders;
  journey::Journey journey{"cellar", {.headless = true, .in_step = true}};
};

TEST_F(FirstCellarTest, AWizardWhoTriesTheShelfUnaskedGetsThroughAsWell) {
  const auto at_a_thing = [] { return Player::Instance()->FindRoom()->GetCollisionMapObj_WithPlayer() != nullptr; };
  // Sets the movement directly instead of holding a button, so that the hero can stop as soon as
  // he touches something.
  Player::Instance()->ChangeMoveType(EMoveType::Right);
  journey.Until("the shelf", at_a_thing);
  Player::Instance()->ChangeMoveType(EMoveType::None);
  Play({"wait 0.2", "tap Button_Action", "listen You have a nose", "listen A potion!", "wait 2", "walk Door_Up"});

  const Player& hero = *Player::Instance();
  // An item that is not taken by itself, one unit to the left. While it lies there the door must
  // refuse and mention it; it is removed afterwards so that the hero can go on.
  DropItem* litter = DropItemManager::Instance()->Spawn(
      {.item = ItemTool::CreateItem(kPotion), .x = hero.GetPosV2().x - 1, .force_auto_take = false});
  Play({"tap Button_Action", "listen left something on the floor"});
  litter->Despawn();

  Play({"use Door_Up", "wait 3", "use TreasureBox", "listen A chest!", "listen A weapon!", "tap Button Inventory",
        "wait 1"});
  Play({"tap Item_11010", "panel Panel_ItemInformation", "wait 0.3"});
  // The mark for putting the weapon on must stay hidden behind the item's information and return
  // when that is closed.
  EXPECT_FALSE(Overlay().object().FindDeep("_gbjScene_800_Equip_2")->IsActive());
  Play({"back"});
  Sees("_gbjScene_800_Equip_2");
  Play({"drag Item_11010 _portrait", "wait 0.5", "back", "listen you look dangerous", "use Door_Up", "listen Hush!"});
  Play({"listen It has gone flat", "use Door_Inside", "listen Do you smell that?"});

  engine::Detach(Cellar().CoUpdate_Scene_Floor04_1100_Obstacle());
  Play({"listen The way is blocked"});
}

TEST_F(FirstCellarTest, EachFindIsExplainedAndWhoSkipsTheRestKeepsOnlyWhatTheServerKnows) {
  const std::pair<int32_t, std::string> finds[] = {{kShovel, "A shovel!"},
                                                   {kSkillBook, "A book that teaches"},
                                                   {kOil, "Oil! Keep it"},
                                                   {kPotion, "A potion!"},
                                                   {kMap, "A map."}};
  // Started before the finds, as it has to be waiting when the oil turns up.
  engine::Detach(Cellar().CoUpdate_Scene_600_GetItem_LanternOil());
  for (const auto& [item, words] : finds) {
    Find(item);
    Play({"listen " + words});
  }
  Sees("_gbjScene_900_Map/_shown");
  Cellar().OnUseItem(kMap);
  // Using the map leaves it in the bag, unlike the potion that heals below, so the test takes it
  // out itself.
  EXPECT_EQ(Count(kMap), 1);
  Inventory::Instance().ReduceInvenItem(kMap, 1);
  Play({"listen Now you know where you are"});

  Overlay().StartScene_1300_QuickSlots();
  Sees("_gbjScene_1300_QuickSlots/_shown");
  Overlay().StopScene_1300_QuickSlots();
  Cellar().OnUseItem(kPotion);
  EXPECT_EQ(Count(kPotion), 1) << "at full health";
  // With one point of health left the potion has something to heal, so this time it is used up.
  Player::Instance()->pStatus()._hp = 1;
  Cellar().OnUseItem(kPotion);
  EXPECT_EQ(Count(kPotion), 0);

  UIPanel_HUD::_Instance()->OnBtnExitTutorial();
  // The finds were put into the client's bag alone. After leaving, the bag is the server's: the
  // shovel is gone, and there are three potions although the last one was drunk.
  Play({"tap Panel_MessageBox/_btnConfirm", "scene WorldRegion", "panel Panel_HUD", "has 1001 3", "has 1308 0"});
}

TEST_F(FirstCellarTest, TheLanternSceneLastsUntilAllOilIsPouredIn) {
  Find(kOil, 2);
  engine::Detach(Cellar().CoUpdate_Scene_Floor01_200_Lantern());
  Play({"listen Light your lantern!"});
  Sees("_gbjScene_200_Lantern/_shown");
  Cellar().OnUseItem(kOil);
  EXPECT_EQ(Count(kOil), 2) << "the lantern is full";
  for (const std::string words : {"burns a little oil", "That's better"}) {
    // Makes room for oil, since a full lantern refuses it. Two rounds use up both flasks: the
    // first brings the hint about burning oil, the second ends the scene.
    Lantern::Instance()->SubOil(150, true);
    Cellar().OnUseItem(kOil);
    Play({"see " + words, "wait 0.6"});
  }
  // The lesson that was on screen before the lantern comes back once the talk is tapped away.
  Play({"tap _gbjTalkDim", "see Hold the arrow"});
}

}  // namespace
