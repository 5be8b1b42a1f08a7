/*
 * Registers pictures of the general panels: questions, notices, curtains, login and monster
 * details. The static objects enter themselves in Sample::All at program start, while their
 * functions run only when a picture is wanted. None of them names a journey, so they are shown
 * without the game and must supply whatever data their panel reads.
 */
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "engine/graphics/Drawings.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterSpawn.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "tables/Monster.h"
#include "tools/shot/Sample.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/framework/panels/UIPanel_Loading.h"
#include "ui/framework/panels/UIPanel_MonsterInformation.h"
#include "ui/framework/panels/UIPanel_NoticeBox.h"
#include "ui/framework/panels/UIPanel_SimpleMsg.h"

using enum EMessageBoxType;
using enum EUIPanelType;

// ---- Questions ----

static Sample question("Panel_MessageBox", [](UIManager& ui) {
  ui.ShowMessageBox("Sell the rusty sword for <color=#FFC857>120 gold</color>?", ConfirmCancel);
});
static Sample told("Panel_MessageBox:ok", [](UIManager& ui) { ui.ShowMessageBox("Your bag is full."); });
// Long texts, a checkbox and two worded buttons together show how the box grows. The callback does
// nothing, but the answer needs somewhere to go.
static Sample long_question("Panel_MessageBox:long", [](UIManager& ui) {
  ui.ShowMessageBoxWithCheckbox(
      "The old well goes deeper than anybody has ever been. Whoever climbs down leaves the village's light behind, "
      "and does not come back before the bell has rung three times.\n\nYour potions: 3\nYour pet: asleep\n\n"
      "Do you want to go down there all the same?",
      "Don't ask again today", ConfirmCancel, [](bool, bool) {}, "Into the well", "Stay in the village");
});

// A coroutine, since the box may take a while to open and its slots cannot be filled before. It
// goes on after the sample's function has returned, so it holds a Ref of its own to the manager.
static Task<> AskAboutItems(Ref<UIManager> ui) {
  const Ref<UIMessageBox> box = co_await ui->OpenMessageBox(Panel_ItemListBox);
  box->PushMessage({._type = ConfirmCancel, ._msg = "Throw away what you have selected (12)?"});
  SceneObject* slots = box->object().FindDeep("_slotsParent");
  for (int i = 0; i < 12; ++i) {
    static constexpr const char* kFrames[] = {"slot-common", "slot-rare", "slot-excellent", "slot-epic"};
    // The four frames take turns, so twelve slots show each of them three times.
    slots->AddChild("Slot").AddComponent<Image>().SetSprite(ui->engine().Get<engine::Drawings>().Find(kFrames[i % 4]));
  }
}
static Sample help("Panel_ContentsInformation",
                   [](UIManager& ui) { Start(UIPanel_ContentsInformation::ShowInformation(&ui, 90002, 90003)); });
// Start sets the task going without waiting for it; the items appear once the box is open.
static Sample items("Panel_ItemListBox", [](UIManager& ui) { Start(AskAboutItems(&ui)); });

// ---- Waits, notices, curtains ----

static Sample wait("Panel_Wait", [](UIManager& ui) { ui.ShowWait(true); });
static Sample notice("Notice", [](UIManager& ui) { ui.ShowSimpleErrorMsg("Your bag is full."); });
static Sample long_notice("Notice:long", [](UIManager& ui) {
  ui.ShowSimpleErrorMsg("The smith needs 12 more iron bars and the patience of a saint before he can begin.");
});
static Sample gold("Notice:gold", [](UIManager&) { UIOneLineNotice::Spawn_CollectingGoldNotice(1250); });
static Sample experience("Notice:exp", [](UIManager&) { UIOneLineNotice::Spawn_CollectingExpNotice(48); });
// Two messages in a row, the second in its own colour, to show how the panel deals with more than
// one.
static Sample messages("Panel_SimpleMsg", [](UIManager& ui) {
  auto& panel = Get<UIPanel_SimpleMsg>(ui, Panel_SimpleMsg);
  panel.Show("You found a key!");
  panel.Show("Something stirs behind the door.", Color::Hex(0xFF9A8F));
});
static Sample to_all("Panel_GMNotice", [](UIManager& ui) {
  // Hands the message straight to the manager, as if it had just come over the network.
  ui.OnEvent(ObserverSystem::Msg::OnNetwork_GMNotce(
      "The bell tower will be repaired tonight at ten. Finish your dungeons before that, and bring a lantern.", 10));
});
static Sample download("LoadAssetWindow",
                       [](UIManager& ui) { ui.ShowLoadAssetProgress(0.4f, 5242880, 10485760, "Downloading"); });

// Shared by the loading pictures, which differ only in the member function passed in. The panel is
// shown first, then the picture is switched on and the progress set.
static void ShowLoading(UIManager& ui, void (UIPanel_Loading::*picture)(bool)) {
  auto& panel = Get<UIPanel_Loading>(ui, Panel_Loading);
  panel.Show();
  (panel.*picture)(true);
  panel.UpdateProgress(0.6f, "Lighting the lanterns...");
}
static Sample logo("Panel_Loading", [](UIManager& ui) { ShowLoading(ui, &UIPanel_Loading::ShowLogo); });
static Sample tomb("Panel_Loading:tomb", [](UIManager& ui) { ShowLoading(ui, &UIPanel_Loading::ShowTomb); });
static Sample bosses("Panel_Loading:bosses", [](UIManager& ui) { ShowLoading(ui, &UIPanel_Loading::ShowBossRush); });
static Sample pvp("Panel_Loading:pvp", [](UIManager& ui) {
  // Written through the reference the function returns, and before the picture is switched on, so
  // that it can show the number. The value stays for whatever is shown later in the same run.
  UIPanel_Loading::waiting_player() = 3;
  ShowLoading(ui, &UIPanel_Loading::ShowPvpInfo);
});

// ---- Login ----

static Sample groups("Panel_SelectServer", [](UIManager& ui) {
  auto& groups = GlobalData::Instance()._database->cmsDB->server_groups;
  // The list is shared by the whole program, so it is emptied first; otherwise groups from before
  // would stand beside these two. It has to be filled before the panel is shown.
  groups.clear();
  for (const char* name : {"Lanternfall", "Thornwick"}) {
    groups.push_back(std::make_shared<DBCMS_ServerGroup>());
    groups.back()->group_name = name;
  }
  ui.ShowPanel(Panel_SelectServer);
});
static Sample news("Panel_NoticeBox", [](UIManager& ui) {
  auto& panel = Get<UIPanel_NoticeBox>(ui, Panel_NoticeBox);
  // Several paragraphs, to see how a long notice wraps.
  panel.SetNotice(
      "Dear heroes,\n\nthe harvest moon is rising! From tonight until Sunday every monster in the Whispering Woods "
      "carries a second purse, and the witch at the crossroads sells her potions for half.\n\nThe well in the village "
      "square has been cleaned. Please stop throwing the chickens in.\n\nYour village council");
  panel.Show();
});

// ---- Monsters ----

static Sample monster("Panel_MonsterInformation", [](UIManager& ui) {
  constexpr int32_t kGrannyGnaw = 19991;
  // Belongs to an object in the scene, so it is still there for the panel after this function has
  // returned.
  auto& monster = ui.engine().Create("Monster").AddComponent<Monster>();
  monster.Init(1, EEntityType::Monster);
  // Comes before the loop, which reads the table entry of this character for its skills.
  monster.pStatus().Init({.characterKey = kGrannyGnaw});
  // A key of 0 is an empty place in the table's list and must not become a skill.
  for (const int32_t key : monster.pStatus()._tableInfo->_aSkill)
    if (key != 0) monster._skills.push_back(std::make_shared<SkillInfo_Monster>(key, 1));
  auto& panel = Get<UIPanel_MonsterInformation>(ui, Panel_MonsterInformation);
  // The panel gets its monster before it is shown, so that it has something to describe when it
  // opens.
  panel.pMonster(&monster);
  panel.Show();
});
