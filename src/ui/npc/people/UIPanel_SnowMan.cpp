/*
 * Shows how many snowflakes a hero has given and opens the popup for giving more. Show asks the
 * server for the event's data, and Refresh writes the count from the hero's record once the answer
 * has come. The popup gets the same Refresh as its updateText, so the text can follow while the
 * popup is open.
 */
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/EventCommands.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "ui/items/trade/UIItem_Exploit.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"

namespace {

// Collects the snowflakes of the winter's event.
class UIPanel_SnowMan final : public UIPanel_NpcMenu {
 public:
  void Show() override {
    UIPanel_NpcMenu::Show();
    _hand_in->SetActive(false);
    WebClientController::GetEventSnow(Bind(this, &UIPanel_SnowMan::Refresh));
  }

  void Refresh() {
    const int32_t given = TheHero().event_snow_collect->item_count;
    EarnPoint->SetText(TableManager::GetString(3024 /* Snowflakes given: {0} */, given));
  }

  void OnClick_ExploitItem() {
    NpcSounds::Touch();
    // Switched on before the popup inside it is looked up and filled.
    _hand_in->SetActive(true);
    UIItem_Exploit& popupExploit = *_hand_in->GetComponentInChildren<UIItem_Exploit>();
    popupExploit.updateText = Bind(this, &UIPanel_SnowMan::Refresh);
    popupExploit.Refresh();
  }

  void OnClick_StageEnter() {}

  FIELDS(UIPanel_NpcMenu, EarnPoint, _hand_in)

 private:
  Ref<Text> EarnPoint;
  Ref<SceneObject> _hand_in;
};
REGISTER_COMPONENT(UIPanel_SnowMan);
OPERATIONS(UIPanel_SnowMan, OnClick_ExploitItem, OnClick_StageEnter);

}  // namespace
