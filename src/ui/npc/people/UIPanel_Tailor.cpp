/*
 * Shows a tailor awake or enchanted, and changes a hero's looks for gold. OnClick_Customize asks
 * first, CoShowMirror then opens the customizing panel and ties cancelling to GiveUp and
 * confirming to CoCustomizing, which sends the choice to the server. Gold and looks change here
 * only after the server has agreed. While the menu is shown, it listens for quest news, so the
 * figure can change before the hero's eyes.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Prices.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "game/village/states/RegionStates.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/making/UIPanel_PlayerCustomizing.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/people/UIPanel_CraftingNpc.h"

namespace {

// Sews clothes, and gives a hero new looks for gold. He does so in his sleep, until a quest wakes him in the midst of it.
class UIPanel_Tailor final : public UIPanel_CraftingNpc, public ObserverSystem::Listener {
 public:
  void Show() override {
    UIPanel_CraftingNpc::Show();
    // Hide has to undo this, or quest news would still reach a hidden menu. The figure is drawn
    // right after, as the quest may have moved on while nobody listened.
    ObserverSystem::Handler::RegListner(this, EType::OnUpdateNpcQuest);
    ShowFigure();
  }

  void Hide() override {
    ObserverSystem::Handler::RemoveListner(this);
    UIPanel_CraftingNpc::Hide();
  }

  void OnEvent(const ObserverSystem::Msg::Base&) override { ShowFigure(); }

  void OnClick_Make() { OpenRecipes(EUIPanelType::Panel_ItemProduct, Owner::Town_Tailor); }

  void OnClick_Customize() {
    NpcSounds::Touch();
    std::string offer;
    for (const int32_t text : {811, 812, 813, 814} /* A new face? … {0} gold. Shall we? */)
      offer += TableManager::GetString(text);
    // The price is filled in after the four texts are joined, so it doesn't matter which of them
    // holds the {0}.
    Ask(engine::Format(offer, Prices::kTailor), [this](bool yes) {
      if (!yes) return GiveUp();
      // This only checks the gold. It is taken in CoCustomizing, so who cancels at the mirror pays
      // nothing.
      if (TheHero().gold < Prices::kTailor) return NpcTalk(815 /* My scissors don't work on credit */, ThenMainMenu());
      NpcTalk(816 /* Sit still */, [this] { StartRoutine(CoShowMirror()); });
    });
  }

  // In front of the mirror, the back key only leads away from that.
  Task<bool> HideByBackButton() override {
    const auto mirrors = UIManager::Instance()->GetShowingPanels<UIPanel_PlayerCustomizing>();
    mirrors.empty() ? Hide() : mirrors.front()->OnClick_Cancel();
    co_return true;
  }

 private:
  void ShowFigure() {
    object().GetComponentInChildren<engine::SkeletonRenderer>(true)->SetLook(
        engine::SkeletonLook::Find(IsTailorAwake() ? "MO/Npc_Tailor" : "MO/Npc_Tailor_Enchanted"));
  }

  void GiveUp() { NpcTalk(817 /* As you wish */, ThenMainMenu()); }

  Task<> CoShowMirror() {
    NpcSounds::Touch();
    const auto mirror =
        co_await UIManager::Instance()->GetPanel<UIPanel_PlayerCustomizing>(EUIPanelType::Panel_PlayerCustomizing);
    if (!mirror) co_return ShowMainMenu();
    mirror->pTweenFade(true);
    mirror->Show();
    mirror->SetGender(TheHero().gender);
    mirror->pTweenFade(false);
    mirror->_eventCancel = Bind(this, &UIPanel_Tailor::GiveUp);
    mirror->_eventConfirm = Bind(this, [this, mirror] {
      mirror->Hide();
      // Gender and parts are handed over as values, so the work no longer depends on the mirror,
      // which is hidden by now.
      Detach(CoCustomizing(mirror->pGender(), mirror->pCustomInfo().Keys()));
    });
  }

  Task<> CoCustomizing(int32_t gender, std::vector<int32_t> parts) {
    engine::ValueMap looks{{"gender", gender}};
    // The names count from 1: the parts 7 and 9 become deco1 = "7" and deco2 = "9". The parts
    // travel as text, the gender as a number.
    for (size_t i = 0; i < parts.size(); ++i) looks["deco" + std::to_string(i + 1)] = std::to_string(parts[i]);
    const std::function<void(std::function<void(bool)>)> send = [looks](auto done) {
      WebClientController::CustomizePlayer(looks, done);
    };
    const bool is_done = co_await CoWorkInTheDark(818 /* Snip, snip... */, send);
    // After a failure the hero keeps both his gold and his old looks.
    if (!is_done) co_return NpcTalk(820 /* The thread snapped */, ThenMainMenu());
    WebClientController::ShowChange({.gold = -Prices::kTailor});
    TheHero().AddGold(-Prices::kTailor);
    Wear(gender, parts);
    NpcTalk(819 /* There! */, ThenHide());
  }

  // Changes the hero's record first, then the figure on the stage if there is one, and tells the
  // other players last, when both are up to date.
  static void Wear(int32_t gender, const std::vector<int32_t>& parts) {
    TheHero().gender = gender;
    TheHero().SetDeco(parts);
    if (Player* hero = Player::Instance()) {
      std::ranges::copy(parts, std::back_inserter(hero->_customizingKeys));
      hero->RefreshParts();
    }
    // The realtime client may be absent; NetPlayerClient is told either way.
    if (QvClient* realtime = QvClient::Instance()) realtime->PlayerEvent_ChangeCustomizing();
    NetPlayerClient::Instance().PlayerEvent_ChangeDecos();
  }
};
REGISTER_COMPONENT(UIPanel_Tailor);
OPERATIONS(UIPanel_Tailor, OnClick_Make, OnClick_Customize);

}  // namespace
