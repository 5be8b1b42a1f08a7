// The HUD in each kind of scene.
#include "data/GlobalData.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterManager.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "tables/Item.h"
#include "tools/shot/Sample.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/UIPanel_Log.h"

namespace {

// W is among the widest letters in most typefaces, so this tries the width of a name and not just
// its length.
constexpr char kWidestName[] = "WWWWWWWWWWWWWWWW";

// Gives the hero the longest name, and more of everything than anybody will have.
void SwellNumbers() {
  // The const covers GlobalData's own members; the records behind its pointers can still be
  // changed, and are.
  const GlobalData& data = GlobalData::Instance();
  data._selected_player->gold = 9'876'543'210;
  data._database->account->user_cash = 98'765'432;
  Player& hero = *Player::Instance();
  HeroStatus& status = *hero.pHeroStatus();
  // The name is kept in both the record and the status, and the chained assignment gives both the
  // same one.
  data._selected_player->name = status._name = kWidestName;
  status._hp = status._hp_max = 9'876'543;
  status._mp = status._mp_max = 987'654;
  status.SetSheld(HeroStatus::EShieldType::Shield, 654'321, 999'999);
  // The names above were written straight into the fields, so the text is refreshed by hand.
  hero.RefreshNameText();
}

// Fills the HUD with all that it can show at once: quests with long titles, buffs, chat and a boast.
void CrowdHud(UIManager& ui) {
  namespace Msg = ObserverSystem::Msg;
  // Adds the buff of each potion in the table, so the row of buffs grows with the table.
  for (const auto* potion : Table_Item_Potion::_list)
    Player::Instance()->pBuffs().Add({}, potion->_buf_id, potion->_params, Player::Instance());
  for (const int32_t id : {4030, 4080, 4090}) {
    const auto quest = std::make_shared<DBGame_tb_player_npcquest>();
    quest->quest_id = id;
    quest->is_begin = true;
    // Of the three quests only 4090 is complete, so finished and unfinished ones are seen side by
    // side.
    quest->is_complete = id == 4090;
    quest->progress = 0.75f;
    // The record is stored before the message goes out, because the message carries just the
    // quest's id and zeros, and a listener has to look up the rest.
    GlobalData::Instance()._selected_player->npcquests.Set(id, quest);
    ObserverSystem::Handler::Broadcast(Msg::OnUpdateNpcQuest(id, 0, 0, 0));
  }
  UIPanel_Log::WriteLogStatic("21:07 [Lv.99] {0} : Has anybody seen my lantern? I left it right here.", kWidestName);
  UIPanel_Log::WritePartyChat("21:08 [Lv.12] Wren : Behind you.");
  ObserverSystem::Handler::Broadcast(
      Msg::OnNetwork_BoastItemReinforceShow("reinforce", kWidestName, "99", 11800, 12, ""));
  ObserverSystem::Handler::Broadcast(Msg::OnNpcQuestNew(4060, true));
  // Twenty steps of 0.1 give the HUD two seconds to take in the messages. The numbers are swollen
  // after that, so those seconds pass with the hero's former health.
  for (int32_t frames = 0; frames < 20; ++frames) ui.engine().Advance(0.1);
  SwellNumbers();
}

// Needs a boss in the scene, since front() on an empty list is undefined; the way of its sample
// therefore ends with to-boss. The maximum is set first, because the health is worked out from the
// calculated maximum.
void CrowdBossFight(UIManager& ui) {
  MonsterStatus& boss = MonsterManager::Instance()->pBosses().front()->pStatus();
  boss._hp_max = 1'234'567'890;
  // Dividing before multiplying keeps the steps small: from 1,234,567,890 it goes through
  // 411,522,630 to 823,045,260, where doubling first would reach 2,469,135,780, more than a signed
  // 32-bit number holds.
  boss._hp = boss.pHpMax_Calculated() / 3 * 2;
  CrowdHud(ui);
}

Sample hud_village("Panel_HUD", "do village");
Sample hud_town("Panel_HUD:town", "do village\ntap Btn_Town");
Sample hud_picker("Panel_HUD:picker", "do village\ntap Button_Picker");
Sample hud_dungeon("Panel_HUD:dungeon", "do village\nenter 6001\nrun Game\nwait 8");
Sample hud_boss("Panel_HUD:boss", "do village\nenter 501\nrun Game\nwait 14");
// SwellNumbers leaves the level and the bags alone, so the way sees to both before CrowdHud runs.
Sample hud_full_village("Panel_HUD:village-crowded", "do village\nlevel 99\ngive 1003 9999", CrowdHud);
Sample hud_full_dungeon("Panel_HUD:dungeon-crowded", "do village\nno-daily-cards\nenter 6010\nrun Game\nwait 1",
                        CrowdHud);
Sample hud_full_boss("Panel_HUD:boss-crowded", "do village\nno-daily-cards\nenter 6012\nrun Game\nwait 2\nto-boss",
                     CrowdBossFight);
Sample hud_duel("Panel_HUD:duel", "do village", [](UIManager&) {
  SwellNumbers();
  UIPanel_HUD::_Instance()->ShowFriendlyPVPInfo();
});
Sample hud_top("Panel_HUDTop", "do village", [](UIManager& ui) {
  SwellNumbers();
  ui.ShowPanel(EUIPanelType::Panel_Option);  // a screen that asks for the bar
});
Sample hud_street("Panel_HUDUserPositionsMinimap", "do village",
                  [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_HUDUserPositionsMinimap); });
Sample hud_potions("Panel_AskEnableAutoPotion", "do village",
                   [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_AskEnableAutoPotion); });

}  // namespace
