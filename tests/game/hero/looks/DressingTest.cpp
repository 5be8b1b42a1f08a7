/*
 * Dresses a hero figure from the real tables and checks which image ends up in which slot of its
 * skeleton. The fixture spawns the common hero on a stand and keeps the looks of a new knight,
 * over which the tests put equipment, costumes and item skins. For weapons it also sets the
 * effects and returns those that hang on the hand. Since one figure is changed again and again
 * within a test, the checks also cover what an earlier outfit might leave behind.
 */
#include "app/assets/ResourceManager.h"
#include "core/GameOption.h"
#include "data/records/NewRecords.h"
#include "data/tables/TableFolder.h"
#include "engine/core/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Slot.h"
#include "records/Item.h"
#include "records/Player.h"

using namespace engine;

namespace {

constexpr int32_t kIronSword = 11000, kIronHelm = 11020, kLeather = 11030, kRoyalArmour = 11230, kLegendSword = 16240;
constexpr int32_t kPlainSkin = 1, kMothCloak = 2001;

struct Dressing : testing::Test {
  // The tables are read once for the suite, before the fixture's members look up the hero's prefab
  // and looks.
  static void SetUpTestSuite() { TableFolder::ReadAll(); }

  // The items are taken by value because ChangeParts may replace entries in the list it is given.
  void Wear(std::vector<int32_t> items, int32_t skin = kPlainSkin, bool hides_helm = false) {
    changer.ChangeParts(&figure, Table_Character_Skin::GetItem(skin), looks, items, hides_helm);
  }
  // An empty name stands both for a slot without an attachment and for an attachment without a
  // texture.
  std::string In(std::string_view slot) const {
    const auto image = figure.skeleton().Attachment(slot);
    return image && image->texture ? image->name : "";
  }
  std::map<std::string, std::string> AllSlots() const {
    std::map<std::string, std::string> images;
    for (const SkeletonSlot& slot : figure.skeleton().Data().slots) images[slot.name] = In(slot.name);
    return images;
  }
  // Gives the effects on the weapon.
  std::vector<SceneObject*> Wield(int32_t key, int32_t reinforce, int32_t status = 0, bool sealed = false) {
    auto options = std::make_shared<DBGame_tb_item_option>();
    options->reinforce_level = reinforce;
    options->status = status;
    options->is_sealed = sealed;
    Slot_Equip hand;
    hand._itemInfo = ItemTool::CreateItem(key, options);
    // The weapon is put on before its effects are set. The returned pointers belong to the bone
    // follower in the hand, so they are meant for use before the next change.
    Wear({key});
    changer.SetWeaponEffect(&figure, &hand);
    std::vector<SceneObject*> effects;
    for (const auto& effect : figure.object().FindDeep("hand_light_bone_follower")->Children())
      effects.push_back(effect.get());
    return effects;
  }

  // Declared first, as the members below are made with it, and so destroyed after them.
  Engine engine;
  SceneObject& stand = engine.Create("Stand");
  SkeletonRenderer& figure =
      *ResourceManager::Instance().SpawnNow(prefab::Hero_Common, &stand)->GetComponent<SkeletonRenderer>();
  HeroPartsChanger& changer = stand.AddComponent<HeroPartsChanger>();
  std::vector<int32_t> looks = MakeNewHero(1, "", EClass::Knight)->GetDeco();
};

TEST_F(Dressing, EquipmentCoversTheHeroAndACostumeCoversBoth) {
  Wear({kIronSword, kIronHelm, kLeather});
  EXPECT_EQ(In("hand_light"), "sword_iron");
  EXPECT_EQ(In("headdress"), "helm_iron");
  EXPECT_EQ(In("body"), "leather");

  // The same items as before, but with the helm hidden: the slot is left empty.
  Wear({kIronSword, kIronHelm, kLeather}, kPlainSkin, true);
  EXPECT_EQ(In("headdress"), "");

  // The costume replaces the leather on the body and leaves the sword in the hand.
  Wear({kIronSword, kLeather}, kMothCloak);
  EXPECT_EQ(In("body"), "MothCloak");
  EXPECT_EQ(In("hand_light"), "sword_iron");
}

TEST_F(Dressing, HairLiesFlatUnderWhatClosesOverIt) {
  constexpr int32_t kSpikyRed = 115;
  // Added to the looks of a new hero. Under a helm or the cloak the flat bob of the same colour is
  // shown instead, and with body armour alone the spikes return.
  looks.push_back(kSpikyRed);
  Wear({kIronHelm});
  EXPECT_EQ(In("hair_front"), "bob_red");
  Wear({kLeather}, kMothCloak);
  EXPECT_EQ(In("hair_front"), "bob_red");
  Wear({kLeather});
  EXPECT_EQ(In("hair_front"), "spiky_red");
}

TEST_F(Dressing, AnItemSkinTakesThePlaceOfItsKind) {
  std::vector<int32_t> worn{kIronSword, kLeather};
  changer.ChangeParts(&figure, Table_Character_Skin::GetItem(kPlainSkin), looks, worn, false, {kRoyalArmour});
  // The list itself is changed: the royal armour stands where the leather was, and the sword keeps
  // its place.
  EXPECT_EQ(worn, (std::vector{kIronSword, kRoyalArmour}));
  EXPECT_EQ(In("body"), "royal");
}

TEST_F(Dressing, EverythingOfTheTablesShowsAndComesOffAgain) {
  // Captures from before the first change, so the last check covers the items, the skins and the
  // custom parts together.
  const LogCapture log;
  Wear({});
  const auto bare = AllSlots();
  for (const auto* item : Table_Item_Base::_list) {
    if (!ItemTool::IsWeapon(item->_key) && !ItemTool::IsDefenceStuff(item->_key)) continue;
    Wear({item->_key});
    // Compared with the bare figure and not with the item before, so an item that shows nothing is
    // found whatever was worn last.
    EXPECT_NE(AllSlots(), bare) << item->_key;
  }
  for (const auto* skin : Table_Character_Skin::_list) {
    Wear({}, skin->_key);
    Wear({});
    // After each skin the figure must match the bare one in every slot, so nothing of a costume
    // may stay behind.
    EXPECT_EQ(AllSlots(), bare) << skin->_key;
  }
  for (const auto* part : Table_Character_Customizing::_list) HeroPartsChanger::ChangeCustom(figure, {part->_key});
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

TEST_F(Dressing, WeaponsGlowByReinforcementEdgeAndRarity) {
  // The counts add up by cause. The legend at +11 with status 1 has three effects: one for its
  // rarity, one for the reinforcement and one for the status. The iron sword glows from +6, still
  // does at +15, and has nothing at +16.
  const struct {
    int32_t weapon, reinforce, status;
    size_t effects;
  } cases[] = {{kIronSword, 5, 0, 0},  {kIronSword, 6, 0, 1},   {kIronSword, 15, 1, 2},
               {kIronSword, 16, 0, 0}, {kLegendSword, 0, 0, 1}, {kLegendSword, 11, 1, 3}};
  for (const auto& one : cases)
    EXPECT_EQ(Wield(one.weapon, one.reinforce, one.status).size(), one.effects) << one.weapon << " +" << one.reinforce;

  // No frame has passed since the weapon was taken up, so the particles must be there already.
  EXPECT_GT(Wield(kIronSword, 15)[0]->GetComponent<ParticleSystem>()->Count(), 0u) << "it glows from the first frame";
  GameOption::Instance()._quality = GameOption::GraphicQuality::Fastest;
  EXPECT_TRUE(Wield(kLegendSword, 15).empty());
}

TEST_F(Dressing, ASealedLegendIsDimAndLeavesThePooledEffectAsItWas) {
  const auto rate = [&](bool sealed) {
    return Wield(kLegendSword, 15, 0, sealed)[0]->GetComponent<ParticleSystem>()->rate.high;
  };
  const float full = rate(false);
  EXPECT_FLOAT_EQ(rate(true), full * 0.3f);
  // Asked twice on purpose: dimming an effect that was already dimmed would give 0.09 of the full
  // rate instead of 0.3. The unsealed sword after it must get the full rate back.
  EXPECT_FLOAT_EQ(rate(true), full * 0.3f);
  EXPECT_FLOAT_EQ(rate(false), full);
}

}  // namespace
