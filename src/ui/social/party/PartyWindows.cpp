/*
 * Runs the rows, form and windows through which parties are listed, made and managed.
 * NetPlayerClient's single instance is the source for the hero's own party: the windows copy its
 * members and settings into widgets, and edits are compared with its fields to decide what to
 * send. The leader's window builds on the members' window, sharing its places and its way of
 * leaving, and adds the form. Joining, handing over the lead and sending someone away first go
 * through AskThen, and the request is made from its callback.
 */
#include "ui/social/party/PartyWindows.h"

#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "core/text/HangulHelper.h"
#include "game/combat/HeroStatus.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/party/RoomMember.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Party.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

REGISTER_COMPONENT(UIPartyListItem);
REGISTER_COMPONENT(PartyForm);
REGISTER_COMPONENT(UIPartyCreateWindow);
REGISTER_COMPONENT(UIPartyMember);
REGISTER_COMPONENT(UIPartyMemberWindow);
REGISTER_COMPONENT(UIPartyManageWindow);
OPERATIONS(UIPartyListItem, OnClick_Item);
OPERATIONS(UIPartyCreateWindow, OnClick_ChangePartyName, CheckInputFields, OnToggle_UsePassword,
           OnToggle_ReceiveJoinRequest, OnClick_MakeParty);
OPERATIONS(UIPartyMember, OnClick_Mandate, OnClick_Kickout);
OPERATIONS(UIPartyMemberWindow, OnClick_Leave);
OPERATIONS(UIPartyManageWindow, CheckInputFields, OnToggleMaxPlayer, OnToggle_ReceiveJoinRequest, OnClick_ModifyOK,
           OnClick_ModifyCancel);

// Has a side effect: each call below level 3 opens the box again, so ask once per action. Level 3
// itself passes.
bool MayJoinParties() {
  constexpr int32_t kPartyLevel = 3;
  if (PlayedLevel() < kPartyLevel) TellInBox(2053 /* You can do this from level 3 */);
  return PlayedLevel() >= kPartyLevel;
}

// ---- A party in the list ----

void UIPartyListItem::Refresh(const Party& party) {
  // Kept for OnClick_Item, which runs long after the record passed in here may be gone.
  _room_id = party.room_id;
  _is_open = party.is_open;
  int32_t count = 0;
  for (const auto& [id, player] : party.players) {
    // Counted before the test for the master, so the master is in the total too. If nobody is
    // marked as master, the name and level of the last refresh stay.
    ++count;
    if (!player->is_master) continue;
    _master_name = Shown(player->name);
    _master_level = player->level;
  }
  _text_title->SetText(Shown(party.room_name));
  _text_master_name->SetText(engine::Format("Lv{0} {1}", _master_level, _master_name));
  _text_count->SetText(engine::Format("{0} / {1}", count, party.max_players));
  // A closed party looks full whatever its count. With room for 3, an open party of 2 looks normal
  // and one of 3 looks full.
  SetFull(!_is_open || count >= party.max_players);
}

void UIPartyListItem::SetFull(bool is_full) {
  _image_full->SetActive(is_full);
  _image_normal->SetActive(!is_full);
}

void UIPartyListItem::OnClick_Item() {
  PlayButtonSound();
  if (!MayJoinParties()) return;
  if (!_is_open) return Tell(972 /* This party isn't taking anyone in */);
  // The room's id is copied into the callback, so the answer concerns the party that was asked
  // about even if this row is refreshed or destroyed while the question is open.
  AskThen(TableManager::GetString(971 /* Ask to join {0}? */, _text_title->GetText(), _master_level, _master_name),
          [room_id = _room_id] { NetPlayerClient::Instance().JoinPartyRoom(room_id); });
}

// ---- Making one ----

void PartyForm::LimitLengths() {
  constexpr size_t kLongest = 16;
  for (const auto& [input, complaint] : {std::pair(_party_name, 967 /* A party's name has 16 characters at most */),
                                         std::pair(_party_password, 968 /* A password has 16 at most */)}) {
    // Exactly 16 characters pass untouched; 17 are cut to 16 and the player is told. Both fields
    // are checked in one call, so both messages can come.
    if (engine::TextLength(input->GetText()) <= kLongest) continue;
    input->SetTextSilently(Cut(input->GetText(), kLongest));
    Tell(complaint);
  }
}

void PartyForm::TellWhoMayAsk() const {
  Tell(_receive_joinrequestmsg->IsOn() ? 970 /* Anyone can ask to join */ : 969 /* Only invited friends can join */);
}

// Keeps Latin letters, digits and Korean syllables.
static std::string PlainLettersOf(std::string_view text) {
  // Works on code points, not bytes, so that a Korean syllable, which takes several bytes in
  // UTF-8, is kept or dropped whole.
  std::u32string letters = engine::ToCodePoints(text);
  std::erase_if(letters, [](char32_t letter) {
    const auto code = static_cast<int32_t>(letter);
    // Below 128 isalnum decides, which also drops spaces and punctuation. Above that only the
    // range from hangulStartCode to 0xD7A3, the last Korean syllable in Unicode, is kept, so
    // accented Latin letters go as well.
    return code < 128 ? !std::isalnum(code) : code < HangulHelper::hangulStartCode || code > 0xD7A3;
  });
  return engine::FromCodePoints(letters);
}

// Draws one of the 69 titles in the string table, both ends included, and a number from 0 to 9998.
// The filter removes the space between them, so a title "Wolf" with 42 would give "Wolf42".
std::string UIPartyCreateWindow::GeneratePartyName() {
  constexpr int32_t kFirstTitle = 898, kLastTitle = 966, kHighestNumber = 9998;
  engine::Random& random = engine::Engine::Current().random;
  const std::string& title = TableManager::GetString(random.RangeInclusive(kFirstTitle, kLastTitle));
  return PlainLettersOf(engine::Format("{0} {1}", title, random.RangeInclusive(0, kHighestNumber)));
}

// Runs the two handlers by hand, so that the form begins with a name and the password field agrees
// with its toggle before the player touches anything.
void UIPartyCreateWindow::OnStarted() {
  OnClick_ChangePartyName();
  OnToggle_UsePassword();
}

void UIPartyCreateWindow::OnClick_ChangePartyName() { _form->_party_name->SetTextSilently(GeneratePartyName()); }
void UIPartyCreateWindow::OnToggle_UsePassword() { ShowPart(_form->_party_password, _use_password->IsOn()); }

// Filters before it measures, so dropped characters don't count towards the limit: 16 letters and
// a space become 16 letters and bring no complaint.
void UIPartyCreateWindow::CheckInputFields() {
  for (const auto& input : {_form->_party_name, _form->_party_password})
    input->SetTextSilently(PlainLettersOf(input->GetText()));
  _form->LimitLengths();
}

void UIPartyCreateWindow::OnClick_MakeParty() {
  PlayButtonSound();
  // The level is checked again here, and on failure the event stays set for another try. The whole
  // window is passed on, so that the receiver reads the form itself.
  if (MayJoinParties()) CallOnce(_eventMakeParty, *this);
}

// ---- A member ----

void UIPartyMember::Hold(Member member) {
  _netPlayerMember = std::move(member);
  // Forgetting the written name makes the next Refresh see a difference and write the new member's
  // text.
  _name.clear();
  object().SetActive(_netPlayerMember != nullptr);
  // Moves the place behind its siblings, so that members stand in the order in which they took
  // their places.
  object().SetLastSibling();
}

// Needs a held member, since it reads from it at once; UpdateMembers calls it only on places that
// hold one.
void UIPartyMember::Refresh() {
  const bool is_leader = _netPlayerMember->_id == NetPlayerClient::Instance().pPartyMasterId();
  // The member's index lights one mark. An index outside the list lights none.
  for (size_t i = 0; i < _imgIndex.size(); ++i) _imgIndex[i]->SetActive(std::cmp_equal(i, _netPlayerMember->_index));
  _imgLeader->SetActive(is_leader);
  // The buttons can be missing. On the leader's own place they are greyed out, so the lead can't
  // be given to, nor the door shown to, the one who has it.
  for (const auto& button : {_btnMandate, _btnKick})
    if (button) button->interactable = !is_leader;
  // Stores the new name and compares the old one with it in one step. WriteName reads _name, so it
  // has to be stored first.
  if (std::exchange(_name, _netPlayerMember->_name) != _netPlayerMember->_name) WriteName();
}

void UIPartyMember::WriteName() {
  const NetPlayerClient::Member& member = *_netPlayerMember;
  std::string text =
      engine::Format("<color=#ffff00>LV {0}</color> {1}", member._dbStat ? member._dbStat->_level : 0, Shown(_name));
  const NetPlayerManager* avatars = NetPlayerManager::Instance();
  // The second line, with health, mana and lantern oil, appears only if there is an avatar manager
  // and it knows this client. Without stats the level reads 0.
  if (const NetPlayer* avatar = avatars ? avatars->GetNetPlayer(member._clientID) : nullptr)
    text += engine::Format(
        "\n<size=20><color=#cc0000>HP</color> {0} / <color=#00ccff>MP</color> {1} / <color=#ffffaa>LT "
        "{2}</color></size>",
        avatar->pHeroStatus()->_hp, avatar->pHeroStatus()->_mp, avatar->_lanternOil);
  _text_name->SetText(text);
}

void UIPartyMember::OnClick_Mandate() {
  PlayButtonSound();
  AskThen(TableManager::GetString(975 /* Make {0} the leader? */, Shown(_name)),
          [id = _netPlayerMember->_id] { NetPlayerClient::Instance().PlayerEvent_Party_Mandate(id); });
}

void UIPartyMember::OnClick_Kickout() {
  PlayButtonSound();
  if (Scene_Base::Is<Scene_Dungeon>()) return Tell(976 /* Nobody is left behind in a dungeon */);
  AskThen(TableManager::GetString(977 /* Send {0} away? */, Shown(_name)),
          [id = _netPlayerMember->_id] { NetPlayerClient::Instance().PlayerEvent_Party_KickOut(id); });
}

// ---- The hero's party ----

void UIPartyMemberWindow::UpdateMembers() {
  const NetPlayerClient::Members& members = NetPlayerClient::Instance().pMembers();
  const auto place_of = [this](const UIPartyMember::Member& member) {
    // Members are matched by shared pointer, not by id. A free place holds null, so looking for
    // null finds the first free one.
    const auto found = std::ranges::find(_party_members, member, &UIPartyMember::Held);
    return found == _party_members.end() ? nullptr : found->get();
  };
  // Places of those who have gone are freed before newcomers are seated, or a full window would
  // have no room for them. With places A, B and members A, C, B's place is freed and C takes it.
  for (const auto& place : _party_members)
    if (std::ranges::count(members, place->Held()) == 0) place->Hold(nullptr);
  for (const auto& member : members) {
    UIPartyMember* place = place_of(member);
    // Someone already seated keeps the place. If no place is free, the member is left out.
    if (!place && (place = place_of(nullptr))) place->Hold(member);
    if (place) place->Refresh();
  }
}

void UIPartyMemberWindow::OnClick_Leave() {
  PlayButtonSound();
  // Leave is virtual, so the same binding reaches the leader's override in the leader's window.
  LeaveRunThen(Bind(this, &UIPartyMemberWindow::Leave));
}

void UIPartyMemberWindow::Leave() {
  NetPlayerClient& room = NetPlayerClient::Instance();
  // The room hears of it first, then the window's owner. Outside a dungeon that is all; inside one
  // the room is also closed and the world region loaded.
  room.PlayerEvent_Party_Leave();
  CallOnce(_eventLeaveParty);
  if (!Scene_Base::Is<Scene_Dungeon>()) return;
  room.Close(true);
  SceneController::LoadScene("WorldRegion");
}

void UIPartyManageWindow::Leave() {
  Tell(973 /* You have left the party */);
  UIPartyMemberWindow::Leave();
}

void UIPartyManageWindow::UpdateWindow() {
  const NetPlayerClient& room = NetPlayerClient::Instance();
  // Puts the room's settings back into the form, which is also how cancelling discards edits. The
  // values are set silently because a handler such as OnToggle_ReceiveJoinRequest would bring the
  // save buttons back.
  _btns_modify_wrapper->SetActive(false);
  _form->_party_name->SetTextSilently(room._custom_room_title);
  _form->_party_password->SetTextSilently(room._custom_room_password);
  // Hidden but still filled: an untouched password then equals the room's and isn't sent on
  // saving.
  ShowPart(_form->_party_password, false);
  _form->_max_user_2->SetOnSilently(room._custom_room_max_player == 2);
  _form->_max_user_3->SetOnSilently(room._custom_room_max_player == 3);
  _form->_receive_joinrequestmsg->SetOnSilently(room._custom_room_receive_joinrequest);
  UpdateMembers();
}

void UIPartyManageWindow::CheckInputFields() {
  const NetPlayerClient& room = NetPlayerClient::Instance();
  _form->LimitLengths();
  // Only ever shows the buttons. Typing the old name back leaves them up until the player saves,
  // cancels or the window is updated.
  if (_form->_party_name->GetText() != room._custom_room_title ||
      _form->_party_password->GetText() != room._custom_room_password)
    _btns_modify_wrapper->SetActive(true);
}

void UIPartyManageWindow::OnToggleMaxPlayer() {
  const int32_t chosen = _form->MaxPlayers();
  if (chosen != 0 && chosen != NetPlayerClient::Instance()._custom_room_max_player)
    _btns_modify_wrapper->SetActive(true);
}

void UIPartyManageWindow::OnToggle_ReceiveJoinRequest() {
  _form->TellWhoMayAsk();
  _btns_modify_wrapper->SetActive(true);
}

void UIPartyManageWindow::OnClick_ModifyOK() {
  PlayButtonSound();
  NetPlayerClient& room = NetPlayerClient::Instance();
  const std::string &title = _form->_party_name->GetText(), &password = _form->_party_password->GetText();
  const int32_t size = _form->MaxPlayers();
  // Each setting has its own request, sent only if it differs from the room's. Changing just the
  // size from 2 to 3 makes one request; a size of 0 means no choice and is skipped.
  if (title != room._custom_room_title) room.PlayerEvent_Party_Change_Title(title);
  if (password != room._custom_room_password) room.PlayerEvent_Party_Change_Password(password);
  if (size != 0 && size != room._custom_room_max_player) room.PlayerEvent_UpdateMaxPlayer(size);
  room._custom_room_receive_joinrequest = _form->_receive_joinrequestmsg->IsOn();
  Tell(974 /* Changes saved */);
  _btns_modify_wrapper->SetActive(false);
}
