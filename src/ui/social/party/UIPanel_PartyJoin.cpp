/*
 * Shows one of four windows at a time and keeps the list's rows in a map by room id. Show picks
 * the hero's own party if there is one, else the list, and starts listening; Hide stops it, so
 * updates arrive only in between. OnEvent turns an update's map into a Party and passes it to rows
 * already listed, while new rows come through ListParty. Whether the hero leads is asked anew each
 * time the own window is needed.
 */
#include "ui/social/party/UIPanel_PartyJoin.h"

#include "core/Messages.h"
#include "core/time/TimeUtils.h"
#include "data/records/RecordReader.h"
#include "records/Party.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

REGISTER_COMPONENT(UIPanel_PartyJoin);
OPERATIONS(UIPanel_PartyJoin, OnClick_ShowCreateParty, OnClick_ShowIndexParty, OnBtnClose);

static Party ReadParty(const engine::Value& map) {
  Party party;
  party.room_id = ValueAt(map, "room_id").ToText();
  party.room_name = ValueAt(map, "room_name").ToText();
  party.max_players = AsInt32(ValueAt(map, "max_players"));
  // Only a real true counts; a missing field or another kind of value reads as closed. The same
  // goes for is_master below.
  party.is_open = ValueAt(map, "is_open") == engine::Value(true);
  const engine::ValueList* players = ValueAt(map, "players").List();
  // Without a list the loop runs over an empty one. The choice yields a temporary list that lives
  // until the loop ends.
  for (const engine::Value& listed : players ? *players : engine::ValueList()) {
    const auto player = std::make_shared<PartyPlayer>();
    player->id = AsInt32(ValueAt(listed, "id"));
    player->name = ValueAt(listed, "name").ToText();
    player->level = AsInt32(ValueAt(listed, "level"));
    player->is_master = ValueAt(listed, "is_master") == engine::Value(true);
    party.players.Set(player->id, player);
  }
  return party;
}

void UIPanel_PartyJoin::Show() {
  UIPanel_Base::Show();
  const NetPlayerClient& room = NetPlayerClient::Instance();
  // Being in a room isn't enough: it has to be a party's room, or the list is shown.
  if (room.pJoinedRoom() && room.pChannelType() == EChannelType::Party) {
    ShowOwnParty(OwnWindow());
  } else {
    UIManager::Instance()->ShowWait(true);
    // The wait screen goes after one second of real time, whether or not any parties have been
    // listed by then.
    Start(Utils::DelayCall_RealTime(1, [] { UIManager::Instance()->ShowWait(false); }));
    ShowPartyIndexWindow();
  }
  ObserverSystem::Handler::RegListner(this, EType::OnPartyList);
  ObserverSystem::Handler::RegListner(this, EType::OnPartyUpdate);
}

void UIPanel_PartyJoin::Hide() {
  UIPanel_Base::Hide();
  ObserverSystem::Handler::RemoveListner(this);
}

void UIPanel_PartyJoin::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

// ---- The windows ----

void UIPanel_PartyJoin::ShowOnly(const SceneObject& window) {
  // Windows are told apart by address, so the argument must be the very object of one of these
  // four. Any other would hide them all.
  for (SceneObject* each : {_party_index_window.get(), &_party_create_window->object(), &_party_manage_window->object(),
                            &_party_member_window->object()})
    each->SetActive(each == &window);
}

void UIPanel_PartyJoin::ShowPartyIndexWindow() { ShowOnly(*_party_index_window); }

void UIPanel_PartyJoin::ShowPartyCreateWindow() {
  // A hero below the level stays on the window that was open.
  if (!MayJoinParties()) return;
  // Set on each showing, because the event is called once and then spent.
  _party_create_window->_eventMakeParty = Bind(this, &UIPanel_PartyJoin::OnMakeParty);
  ShowOnly(_party_create_window->object());
}

UIPartyMemberWindow& UIPanel_PartyJoin::OwnWindow() const {
  return NetPlayerClient::Instance().VerifyPartyMarster() ? *_party_manage_window : *_party_member_window;
}

void UIPanel_PartyJoin::ShowOwnParty(UIPartyMemberWindow& window) {
  ShowOnly(window.object());
  // Leaving the party closes the whole panel. Like the making event it is used up by one call, so
  // it is set again here.
  window._eventLeaveParty = Bind(this, &UIPanel_PartyJoin::Hide);
  window.UpdateWindow();
}

void UIPanel_PartyJoin::OnClick_ShowCreateParty() {
  PlayButtonSound();
  ShowPartyCreateWindow();
}

void UIPanel_PartyJoin::OnClick_ShowIndexParty() {
  PlayButtonSound();
  ShowPartyIndexWindow();
}

void UIPanel_PartyJoin::OnMakeParty(UIPartyCreateWindow& window) {
  const PartyForm& form = *window._form;
  // A password typed before the toggle was switched off stays in the hidden field, but isn't
  // passed on.
  NetPlayerClient::Instance().CreateNewPartyRoom(form._party_name->GetText(),
                                                 window._use_password->IsOn() ? form._party_password->GetText() : "",
                                                 form._receive_joinrequestmsg->IsOn(), form.MaxPlayers());
  Hide();
}

// ---- The list ----

void UIPanel_PartyJoin::ListParty(const Party& party) {
  // For an unknown room the map adds an empty reference, which is the sign to make a row from the
  // template. A known room keeps its row and is only refreshed.
  Ref<UIPartyListItem>& row = _party_items[party.room_id];
  if (!row) row = AddCopy(*_party_item, _scrollrect_party->content->object()).GetComponent<UIPartyListItem>();
  row->Refresh(party);
  _no_parties->SetActive(false);
}

void UIPanel_PartyJoin::Unlist(const std::string& room_id) {
  // Taking the entry out of the map first keeps the reference at hand for destroying the row. An
  // unknown id takes out nothing, and only the notice is brought up to date.
  if (const auto listed = _party_items.extract(room_id)) listed.mapped()->object().Destroy();
  _no_parties->SetActive(_party_items.empty());
}

void UIPanel_PartyJoin::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type != EType::OnPartyUpdate) return;
  const auto& update = msg.As<ObserverSystem::Msg::OnPartyUpdate>();
  // What the first item means depends on the command: a room's id for "remove", a party's map for
  // "join", "leave" and "update". An update without data gives an empty value.
  const engine::Value subject = update.data.empty() ? engine::Value() : update.data.front();
  const bool moves_somebody = update.cmd == "join" || update.cmd == "leave";
  if (update.cmd == "remove") Unlist(subject.ToText());
  if (moves_somebody || update.cmd == "update") {
    // The test keeps an update from adding a room to the list, since ListParty would make a row
    // for it.
    if (const Party party = ReadParty(subject); _party_items.contains(party.room_id)) ListParty(party);
  }
  if (moves_somebody || update.cmd == "refresh") UpdateOwnParty();
}

// The lead may have changed hands, and with it the window that is the hero's.
void UIPanel_PartyJoin::UpdateOwnParty() {
  const bool is_on_show = _party_manage_window->object().IsActive() || _party_member_window->object().IsActive();
  // If one of the own windows is showing, it may be swapped for the other. Otherwise the right one
  // is filled unseen, so that a player in the list or the form isn't pulled away.
  is_on_show ? ShowOwnParty(OwnWindow()) : OwnWindow().UpdateWindow();
}
