#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/social/party/PartyWindows.h"

// Parties: the list of the open ones, the making of one, and the hero's own. It shows what the room client knows.
//
// In an OnPartyUpdate a party travels as a map of its record's fields, with its players as a list of such maps.
class UIPanel_PartyJoin final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  // Puts a party on the list, or brings its row up to date. The list is filled by whoever speaks to the rooms' server.
  void ListParty(const Party& party);

  void ShowPartyIndexWindow();
  void ShowPartyCreateWindow();
  void ShowPartyManageWindow() { ShowOwnParty(*_party_manage_window); }
  void ShowPartyMemberWindow() { ShowOwnParty(*_party_member_window); }

  void OnClick_ShowCreateParty();
  void OnClick_ShowIndexParty();
  void OnBtnClose(bool isSound = true);

  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(UIPanel_Base, _party_index_window, _party_create_window, _party_manage_window, _party_member_window,
         _scrollrect_party, _party_item, _no_parties)

 private:
  void ShowOnly(const SceneObject& window);
  void ShowOwnParty(UIPartyMemberWindow& window);
  UIPartyMemberWindow& OwnWindow() const;
  void UpdateOwnParty();
  void OnMakeParty(UIPartyCreateWindow& window);
  void Unlist(const std::string& room_id);

  Ref<SceneObject> _party_index_window;
  Ref<UIPartyCreateWindow> _party_create_window;
  Ref<UIPartyManageWindow> _party_manage_window;
  Ref<UIPartyMemberWindow> _party_member_window;
  Ref<ScrollView> _scrollrect_party;
  Ref<SceneObject> _party_item;  // a template
  Ref<SceneObject> _no_parties;
  std::map<std::string, Ref<UIPartyListItem>> _party_items;  // by room
};
