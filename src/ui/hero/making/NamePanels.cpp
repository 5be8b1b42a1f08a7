// The two panels that ask for nothing but a name.
#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/dungeon/LeavingEarly.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"
#include "ui/hero/making/CustomInfo.h"
#include "ui/hero/making/HeroNames.h"

namespace {

// Asks for the name of a hero whose looks are known, and gathers both in a record for its opener.
class UIPanel_PlayerBuild final : public UIPanel_Base {
 public:
  std::function<void()> _eventCreate, _eventCancel;
  DBGame_tb_player player;

  void Show() override {
    UIPanel_Base::Show();
    btn_cancel->SetActive(true);
    inputField_name->Focus();
  }

  void SetGender(int32_t gender) { player.gender = gender; }

  void SetCharacterDeco(const CustomInfo& looks) { player.SetDeco(looks.Keys()); }

  void HideCancelButton() {
    PlayButtonSound();
    btn_cancel->SetActive(false);
  }

  void OnChangeName() {
    player.name = HeroNames::CleanForCreation(inputField_name->GetText());
    if (player.name != inputField_name->GetText()) inputField_name->SetTextSilently(player.name);
  }

  void OnClick_OK() {
    PlayButtonSound();
    if (!HeroNames::CheckForCreation(player.name)) return;
    Analytics::LogEvent("create_name");
    if (_eventCreate) _eventCreate();
  }

  void OnClick_Cancel() {
    PlayButtonSound();
    if (_eventCancel) _eventCancel();
  }

  FIELDS(UIPanel_Base, inputField_name, btn_cancel)

 private:
  Ref<TextInput> inputField_name;
  Ref<SceneObject> btn_cancel;
};
REGISTER_COMPONENT(UIPanel_PlayerBuild);
OPERATIONS(UIPanel_PlayerBuild, OnChangeName, OnClick_OK, OnClick_Cancel);

// Gives the hero another name, for one of its chances. The game then starts anew.
class UIPanel_PlayerChangeName final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    auto* hero = HeroOrNull();
    _old_name = hero ? hero->name : "";
    inputField_name->SetTextSilently(_old_name);
    remainChangeNameChanceText->SetText(TableManager::GetString(3223 /* Chances left: {0} */, ChancesLeft()));
  }

  void OnChangeName() {
    // A space at the end is one that is about to become an inner one.
    const std::string& typed = inputField_name->GetText();
    const std::string name = HeroNames::CleanForRenaming(typed);
    if (name != typed && name + ' ' != typed) inputField_name->SetTextSilently(name);
  }

  void OnClick_ChangeName() {
    PlayButtonSound();
    const std::string name = HeroNames::CleanForRenaming(inputField_name->GetText());
    if (!HeroNames::CheckForRenaming(name, _old_name)) return;
    if (ChancesLeft() < 1) return TellInBox(3222 /* You can't change it any more */);
    LeaveRunThen([name] { Rename(name); });
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  Task<bool> HideByBackButton() override {
    OnBtnClose();
    co_return true;
  }

  FIELDS(UIPanel_Base, inputField_name, remainChangeNameChanceText)

 private:
  static void Rename(const std::string& name) {
    WebClientController::ChangePlayerName(name, [](bool is_changed) {
      if (!is_changed) return;
      UIManager::PopupMessageBox(TableManager::GetString(1024 /* Welcome back */), EMessageBoxType::OK, [](bool) {
        GlobalData::Instance().Clear();
        SceneController::LoadScene("Logo");
      });
    });
  }

  static int32_t ChancesLeft() {
    auto* hero = HeroOrNull();
    return hero ? hero->change_name_count : 0;
  }

  Ref<TextInput> inputField_name;
  Ref<Text> remainChangeNameChanceText;
  std::string _old_name;
};
REGISTER_COMPONENT(UIPanel_PlayerChangeName);
OPERATIONS(UIPanel_PlayerChangeName, OnChangeName, OnClick_ChangeName, OnBtnClose);

}  // namespace
