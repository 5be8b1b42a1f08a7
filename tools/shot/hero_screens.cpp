// The hero's sheet, its skills and perks, skins and pets, and the prompts about it.
#include "data/GlobalData.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/village/SCNetPlayer.h"
#include "records/Player.h"
#include "tools/shot/Sample.h"
#include "ui/hero/pets/UIPanel_AskPetBuy.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/hero/sheet/UIPanel_NetPlayerInformation.h"
#include "ui/hero/skins/UIPanel_SkinItemPopup.h"
#include "ui/shop/cells/UICashShopBasicItem.h"

namespace {

// Hands back a function and opens nothing itself: the samples below are built before main runs,
// when there is no UIManager yet, and the panel opens once the sample is drawn. The type is
// captured by value because the parameter is gone by then.
Sample::Show ShowHeroPanel(EUIPanelType type) {
  return [type](UIManager& ui) { ui.ShowPanel(type); };
}

Sample hero_sheet("Panel_HeroInfo", "do hero-sheet");
// In a folder of pictures the colon becomes a dash, so this one is saved as
// Panel_HeroInfo-stats.png.
Sample hero_stats("Panel_HeroInfo:stats", "do hero-sheet\ntap TabDetail\ntap STR/_gbj_1");
Sample hero_upgrades("Panel_HeroInfo:upgrades", "do hero-sheet\ntap TabUpgrade");
// Opens the sheet anew, on a hero with the longest name, the highest level and billions of gold.
void ShowGreatHero(UIManager& ui) {
  // This refers to the live record, so the lines below change the hero in play and not a copy.
  DBGame_tb_player& record = *GlobalData::Instance()._selected_player;
  record.name = "Wilhelmina Woodm";
  // Emptied first, since the loop appends until 230 bytes are there. In UTF-8 the sentence takes
  // 38 bytes, 3 of them for its wide full stop, so six rounds give 228 and a seventh ends at 266.
  record.introduction = "";
  while (record.introduction.size() < 230) record.introduction += "I keep the lantern and it keeps me． ";
  // This is beyond 4,294,967,295, the most that an unsigned 32-bit number can hold.
  record.gold = 9'876'543'210;
  // The status has a name of its own beside the record's, so both are set to keep them alike.
  Player::Instance()->pHeroStatus()->_name = record.name;
  Get<UIPanel_HeroInformation>(ui, EUIPanelType::Panel_HeroInfo).Init(Player::Instance());
}
// The level comes from the way and not from ShowGreatHero, which runs after the last step of the
// way.
Sample great_sheet("Panel_HeroInfo:crowded", "do hero-sheet\nlevel 99", ShowGreatHero);
Sample great_stats("Panel_HeroInfo:stats-crowded", "do hero-sheet\nlevel 99\ntap TabDetail", ShowGreatHero);
Sample great_upgrades("Panel_HeroInfo:upgrades-crowded", "do hero-sheet\nlevel 99\ntap TabUpgrade", ShowGreatHero);

// The hero's own record is shown as if it were another player's. It is looked up when the sample
// is shown, because no hero is selected while the samples are being built.
Sample other_hero("Panel_NetPlayerInformation", "do village",
                  [](UIManager&) { UIPanel_NetPlayerInformation::Open(GlobalData::Instance()._selected_player); });
Sample other_sheet("Panel_HeroInfo:other", "do hero-sheet\ntap TabDetail", [](UIManager& ui) {
  other_hero.show(ui);
  // Ten steps of 0.1 let one second pass in the engine between opening the panel and looking for
  // ViewHero, which has to be in the scene by then.
  for (int32_t frames = 0; frames < 10; ++frames) ui.engine().Advance(0.1);
  auto& hero = *ui.engine().Find("ViewHero")->GetComponent<SCNetPlayer>();
  Get<UIPanel_HeroInformation>(ui, EUIPanelType::Panel_HeroInfo).Init(&hero, &hero.pEquips());
  // The panel was needed for its hero alone. It is hidden and not destroyed, so that the sheet is
  // seen without it.
  ui.GetShowingPanel(EUIPanelType::Panel_NetPlayerInformation)->object().SetActive(false);
});

// Builds the other player's sheet first, then calls the button's method directly on it instead of
// tapping. Borrowing other_sheet.show does not walk other_sheet's way, so a sample that uses this
// must bring the same way itself.
Sample::Show PressOnOtherSheet(void (UIPanel_HeroInformation::*button)()) {
  return [button](UIManager& ui) {
    other_sheet.show(ui);
    std::invoke(button, Get<UIPanel_HeroInformation>(ui, EUIPanelType::Panel_HeroInfo));
  };
}
Sample ways_to_other[] = {{"Panel_HeroInfo:friend", "do hero-sheet\ntap TabDetail",
                           PressOnOtherSheet(&UIPanel_HeroInformation::OnClick_AddFriend)},
                          {"Panel_HeroInfo:invite", "do hero-sheet\ntap TabDetail",
                           PressOnOtherSheet(&UIPanel_HeroInformation::OnClick_InvateParty)},
                          {"Panel_HeroInfo:letter", "do hero-sheet\ntap TabDetail",
                           PressOnOtherSheet(&UIPanel_HeroInformation::OnClick_WriteMail)}};

Sample level_up("Panel_PlayerLevelUp", "do village", ShowHeroPanel(EUIPanelType::Panel_PlayerLevelUp));
Sample revive("Panel_PlayerRevive", "do village", ShowHeroPanel(EUIPanelType::Panel_PlayerRevive));
// With no way to walk, this one is drawn by DrawAlone, on a bare engine without a game.
Sample revive_or_not("Panel_PlayerReviveWithReward", ShowHeroPanel(EUIPanelType::Panel_PlayerReviveWithReward));

Sample skill_list("Panel_SkillManage", "do village\ntap Button Skill");
Sample skill_grid("Panel_SkillManage:grid", "do village\ntap Button Skill\ntap GridView");
Sample perk_list("Panel_SkillManage:perks", "do village\ntap Button Skill\ntap TabPerks");
Sample one_skill("Panel_SkillManage_Skill_Detail", "do village\ntap Button Skill\ntap UISkillManage_SkillSlot");
Sample perk_tree("Panel_SkillManage_Perk_Detail",
                 "do village\ntap Button Skill\ntap TabPerks\ntap UISkillManage_PerkGroupSlot\nwait 1");

Sample skin_shelf("Panel_PlayerSkin", "do hero-sheet\ntap Skins");
Sample skin_grid("Panel_PlayerSkin:grid", "do hero-sheet\ntap Skins\ntap GridView");

// Shows the popup before filling it. As the show of a sample its result is dropped; the reference
// serves a caller that wants to go on with the popup.
UIPanel_SkinItemPopup& ShowNightWatch(UIManager& ui) {
  auto& popup = Get<UIPanel_SkinItemPopup>(ui, EUIPanelType::Panel_SkinItemPopup);
  popup.Show();
  popup.Init(2004 /* Night Watch */);
  return popup;
}
Sample one_skin("Panel_SkinItemPopup", "do village\ngive 2004 1", ShowNightWatch);

// The pictures of content/atlases/Skins are the squares in the middle of these, 512 pixels wide.
Sample::Show PaintSkin(int32_t look) {
  // The portrait is painted from Player::Instance(), so the ways of these samples go to the
  // village first, where there is a hero. Only the look differs from one picture to the next.
  return [look](UIManager& ui) {
    SceneObject* picture = ui.engine().Get<engine::LayoutFiles>().Make("SkinPicture", &ui.object());
    picture->GetComponentInChildren<UIPortrait>()->Refresh(Player::Instance(), look, false, false, false);
  };
}
// The number in a name and the one given to PaintSkin must stay the same, or a skin is saved under
// another's name.
Sample skin_pictures[] = {
    {"SkinPicture:2001", "do village", PaintSkin(2001)}, {"SkinPicture:2002", "do village", PaintSkin(2002)},
    {"SkinPicture:2003", "do village", PaintSkin(2003)}, {"SkinPicture:2004", "do village", PaintSkin(2004)},
    {"SkinPicture:2016", "do village", PaintSkin(2016)}, {"SkinPicture:4004", "do village", PaintSkin(4004)},
    {"SkinPicture:4016", "do village", PaintSkin(4016)}};

Sample auto_play("Panel_PlayerAutoSkill", "do hero-sheet\ntap Auto");
Sample own_pet("Panel_PlayerPet", "do hero-sheet\ntap Pet");
Sample pet_shelf("Panel_PlayerPetChange", "do hero-sheet\ntap Pets");
Sample pet_grid("Panel_PlayerPetChange:grid", "do hero-sheet\ntap Pets\ntap GridView");
Sample pet_rental("Panel_AskPetBuy", "do village", [](UIManager& ui) {
  auto& prompt = Get<UIPanel_AskPetBuy>(ui, EUIPanelType::Panel_AskPetBuy);
  prompt.Show();
  prompt.Init(9102 /* The Inn's Cat */);
});
Sample pet_tile("PetTile", "do village", [](UIManager& ui) {
  // SetItem gets the address of this row, and frames are still drawn after the function has
  // returned. Being static, the row outlives them.
  static BasicProductRow offer;
  offer._key = 9102 /* The Inn's Cat */;
  offer._price_soul = 1;
  SceneObject* shown = ui.engine().Get<engine::LayoutFiles>().Make("PetOnOffer", &ui.object());
  shown->GetComponentInChildren<UICashShopBasicItem>()->SetItem(&offer, false);
});

}  // namespace
