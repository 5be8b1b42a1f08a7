/*
 * Shows the account's heroes as pages of one place each, followed by the free places it owns.
 * UpdateCharacterList builds the places from the account's records and hands them the panel's
 * callbacks; ShowPage then sets the counter and buttons for the page in view. A hero is entered
 * either from its own place or with the panel's enter button, and both lead to eventEnter.
 * Deletion goes through a separate panel, whose success removes the hero from the records and
 * hides its place.
 */
#include "ui/hero/making/UIPanel_PlayerSelect.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/lookups/Heroes.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/text/Markup.h"
#include "game/commands/account/CharacterCommands.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/portraits/UIPortrait.h"

using engine::Format;

REGISTER_COMPONENT(UIPanel_PlayerSelect);
OPERATIONS(UIPanel_PlayerSelect, OnClick_EnterToVill, OnClick_GoToLogo, ShowPage);
REGISTER_COMPONENT(UIPlayerSelectItem);
OPERATIONS(UIPlayerSelectItem, OnClick_Select, OnClick_NewPlayer, Click_Delete);

namespace {

constexpr size_t kMostPlaces = 4;
constexpr int32_t kPriceOfPlace = 1250;  // soul stones

Database& AccountRecords() { return *GlobalData::Instance()._database; }
int64_t SoulStones() { return AccountRecords().account ? AccountRecords().account->Cash() : 0; }
// A negative count is raised to 0 before it becomes size_t, where -1 would turn into a huge number
// of places.
size_t OwnedPlaces() { return AccountRecords().account ? std::max(AccountRecords().account->player_slot, 0) : 0; }

// Deletes a hero, once the player has agreed and has copied its code.
class UIPanel_PlayerDelete final : public UIPanel_Base {
 public:
  // Both are to be set before Show, which fills in the name and the code from the hero.
  std::shared_ptr<DBGame_tb_player> player;
  std::function<void()> eventDeleteSuccess;

  void Show() override {
    UIPanel_Base::Show();
    _text_name->SetText(player ? HeroScreens::ListedName(*player) : "");
    _text_code->SetText(player ? engine::EscapeMarkup(player->unique_id) : "");
    _input->SetText("");
    // Agreement given for one hero must not carry over to the next, as the panel is used again.
    _toggle_agree->SetOnSilently(false);
  }

  void OnClick_Delete() {
    PlayButtonSound();
    if (!_toggle_agree->IsOn()) return Tell(1035 /* Agree first */);
    // Compares with the plain code; the escaped one is for display, so that its characters are not
    // read as markup.
    if (!player || _input->GetText() != player->unique_id) return Tell(1037 /* The code is wrong */);
    WebClientController::DeletePlayer(player->id, player->unique_id, Bind(this, &UIPanel_PlayerDelete::OnDeleted));
  }

  void OnSubmit_Code() { PlayButtonSound(); }

  void OnClick_Close() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _input, _text_name, _text_code, _toggle_agree)

 private:
  // With 0 the player is told and the panel closes, with 1 the opener is told and it closes. Any
  // other result leaves it open for another try.
  void OnDeleted(int32_t result) {
    if (result == 0) Tell(1036 /* The hero could not be deleted */);
    if (result == 1 && eventDeleteSuccess) eventDeleteSuccess();
    if (result == 0 || result == 1) Hide();
  }

  Ref<TextInput> _input;
  Ref<Text> _text_name, _text_code;
  Ref<Toggle> _toggle_agree;
};
REGISTER_COMPONENT(UIPanel_PlayerDelete);
OPERATIONS(UIPanel_PlayerDelete, OnClick_Delete, OnSubmit_Code, OnClick_Close);

}  // namespace

// ---- A place ----

void UIPlayerSelectItem::OnStarted() {
  // Exactly one of the three wrappers is shown: the hero, the place to buy, or the free place.
  // _player and is_empty_slot are filled in after AddItem has made the copy, so they are read
  // here.
  player_status_wrapper->SetActive(_player != nullptr);
  wrapper_new_player_buy->SetActive(!_player && !is_empty_slot);
  wrapper_new_player_free->SetActive(!_player && is_empty_slot);
  if (!_player) return;
  const DBGame_tb_player_stat& stat = *_player->stat;
  text_name->SetText(HeroScreens::ListedName(*_player));
  text_level->SetText(TableManager::GetString(1047 /* Level {0} */, stat.level) + "  " +
                      HeroClassName(_player->player_class));
  // Dexterity comes third and constitution fifth, the other way round from Stats in the build
  // panel. An empty line sets the gold apart.
  text_stat->SetText(Format("{0}\n{1}\n{2}\n{3}\n{4}\n{5}\n\n{6:N0}", stat.strength, stat.intelligence, stat.dexterity,
                            stat.wisdom, stat.constitution, stat.luck, _player->gold));
  _uiPortrait->Refresh(*_player, GameOption::Instance()._hide_helm, GameOption::Instance()._hide_skin);
}

void UIPlayerSelectItem::OnFixedStep() {
  // exchange stores the new amount and returns the old one, so the text is written when the amount
  // has changed and not at every step.
  if (std::exchange(_cash, SoulStones()) != SoulStones()) text_my_soul->SetText(Format("{0:N0}", _cash));
}

void UIPlayerSelectItem::OnClick_Select() {
  if (!_player) return;
  // Locks the place against a second click while the hero is being entered.
  engine::SetButtonsInteractable(object(), false);
  PlayButtonSound();
  engine::Preferences& preferences = engine().Get<engine::Preferences>();
  preferences.SetInt("LASTSELECTPLAYERID", _player->id);
  preferences.Save();
  if (const auto enter = eventEnter) enter(*this);
}

void UIPlayerSelectItem::OnClick_NewPlayer() {
  PlayButtonSound();
  // An owned place still free is enough: with two places and one hero no soul stones are needed.
  // Nothing is charged here.
  if (SoulStones() >= kPriceOfPlace || AccountRecords().players.size() < OwnedPlaces()) {
    if (const auto create = eventCreateNew) create();
    return;
  }
  TellInBox(306 /* Not enough soul stones */);  // the shop serves only a hero in the village
}

void UIPlayerSelectItem::Click_Delete() { StartRoutine(CoAskToDelete()); }

Task<> UIPlayerSelectItem::CoAskToDelete() {
  const auto panel = co_await UIManager::Instance()->GetPanel<UIPanel_PlayerDelete>(EUIPanelType::Panel_PlayerDelete);
  // Without the panel there is nobody to ask, and the hero stays.
  if (!panel) co_return;
  panel->player = _player;
  panel->eventDeleteSuccess = eventDelete;
  panel->Show();
}

// ---- The list ----

void UIPanel_PlayerSelect::Show() {
  UIPanel_Base::Show();
  // OnClick_EnterToVill switches this off, so a list that is opened again has to switch it back
  // on.
  pCanvasGroup().interactable = true;
  UpdateCharacterList();
}

void UIPanel_PlayerSelect::UpdateCharacterList() {
  UIPortrait::ReleaseAll(*grid);
  // ChildCount serves below as the number of the next page, so the old places must be gone before
  // the new ones are added.
  DestroyChildren(*grid);
  const auto& heroes = AccountRecords().players;
  int32_t last_played = 0;  // the page on which the list opens
  for (const auto& [id, hero] : heroes) {
    if (grid->ChildCount() == kMostPlaces) break;
    // Read before AddItem, the count is this hero's own page: 2 for the third one.
    if (AccountRecords().account && id == AccountRecords().account->player_id)
      last_played = static_cast<int32_t>(grid->ChildCount());
    UIPlayerSelectItem& item = AddItem();
    item._player = hero;
    // The callbacks are copied into each place, so the opener has to set them before Show.
    item.eventEnter = eventEnter;
    // The place is held by a Ref and tested, because the list may have been built anew before the
    // deletion is answered.
    item.eventDelete = Bind(this, [this, id = id, place = Ref(&item.object())] {
      AccountRecords().players.Remove(id);
      // The place is hidden but stays in the grid, and ChildCount goes on counting it until the
      // list is next built.
      if (place) place->SetActive(false);
      if (const auto finished = eventDeleteFinished) finished();
    });
  }
  // Two heroes and three owned places give one free place. No page is added beyond the fourth.
  for (size_t count = heroes.size(); count < OwnedPlaces() && grid->ChildCount() < kMostPlaces; ++count)
    InsertButton_AddCharacter(true);
  _pages->GoToSilently(last_played);
  // Comes after the places and the page are set, since the counter and the buttons are worked out
  // from both.
  ShowPage();
}

void UIPanel_PlayerSelect::InsertButton_AddCharacter(bool is_empty_slot) {
  UIPlayerSelectItem& item = AddItem();
  item.is_empty_slot = is_empty_slot;
  item.eventCreateNew = eventNewPlayer;
}

UIPlayerSelectItem& UIPanel_PlayerSelect::AddItem() {
  SceneObject& place = Instantiate(*prefabScrollItem, grid.get());
  place.SetActive(true);
  return *place.GetComponent<UIPlayerSelectItem>();
}

UIPlayerSelectItem* UIPanel_PlayerSelect::ItemInView() const {
  // The page number is also the index in the grid, one child to a page. The result is null where
  // there is no such child.
  const SceneObject* place = grid->Child(_pages->Page());
  return place ? place->GetComponent<UIPlayerSelectItem>() : nullptr;
}

void UIPanel_PlayerSelect::ShowPage() {
  // Pages count from 0 and are shown from 1, so the first of four reads "1 / 4".
  _text_page->SetText(Format("{0} / {1}", _pages->Page() + 1, grid->ChildCount()));
  _btn_previous->interactable = _pages->Page() > 0;
  _btn_next->interactable = _pages->Page() + 1 < _pages->PageCount();
  // A free place can be looked at but not entered.
  _btn_enter->interactable = ItemInView() && ItemInView()->_player;
}

void UIPanel_PlayerSelect::OnClick_EnterToVill() {
  PlayButtonSound();
  UIPlayerSelectItem* item = ItemInView();
  if (!item || !item->_player) return;
  // Blocks the whole panel against further clicks while the hero enters; the next Show lifts it.
  pCanvasGroup().interactable = false;
  if (const auto enter = eventEnter) enter(*item);
}

void UIPanel_PlayerSelect::OnClick_GoToLogo() {
  Hide();
  AppInitializer::Instance().LogoutProcess();
  SceneController::LoadScene("Logo");
}
