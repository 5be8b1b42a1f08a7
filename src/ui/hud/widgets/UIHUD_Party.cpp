/*
 * Lists the party's members with their bars, and asks the question about the portal. Each frame
 * UpdateMembers matches the rows to the client's members by _player_id, where 0 marks a free row,
 * and then OnFrame decides which rows are visible. The question takes the place of the rows while
 * it is open, until it is answered or ten seconds have passed.
 */
#include "ui/hud/widgets/UIHUD_Party.h"

#include "app/scenes/Scenes.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/map/Lantern.h"
#include "game/party/RoomMember.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/EUIPanelType.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/hud/widgets/UIHUD_Status.h"

REGISTER_COMPONENT(UIHUD_Party_Member);
REGISTER_COMPONENT(UIHUD_Party);
OPERATIONS(UIHUD_Party, OnClick_Collapsed, OnClick_PopupManageParty, OnBtn_PortalAccept, OnBtn_PortalRefusal);

// ---- One member ----

void UIHUD_Party_Member::ShowPlace(int32_t index, bool is_leader) {
  for (size_t i = 0; i < _imgIndex.size(); ++i) _imgIndex[i]->SetActive(std::cmp_equal(i, index));
  _imgLeader->SetActive(is_leader);
}

void UIHUD_Party_Member::ShowStatus(const HeroStatus* status) {
  // Without a status the bars are full, which serves the village and a row just taken.
  _imgHp->fill = status ? ShareOfWhole(status->_hp, status->pHpMax_Calculated()) : 1;
  _imgMp->fill = status ? ShareOfWhole(status->_mp, status->pMpMax_Calculated()) : 1;
}

// Rounded up, so 12.3 is drawn as 13 and a small rest of oil still shows.
void UIHUD_Party_Member::ShowOil(float oil) { _imgLantern->fill = ShareOfWhole(std::ceil(oil), Lantern::_oilMax); }

// ---- The list ----

void UIHUD_Party::OnHudShowed() {
  CloseMemberInfos();
  EndQuestion();
}

void UIHUD_Party::CloseMemberInfos() {
  for (const Ref<UIHUD_Party_Member>& row : _uiMembers) row->_player_id = 0;
}

void UIHUD_Party::OnFrame() {
  UpdateMembers();
  _titleObj->SetActive(NetPlayerClient::Instance().IsPartyMember());
  // Comes after UpdateMembers, so a newcomer appears in the same frame. Despite its name,
  // _isCollapsed has to be true for the rows to show.
  for (const Ref<UIHUD_Party_Member>& row : _uiMembers)
    row->object().SetActive(row->_player_id != 0 && _isCollapsed && !_portalAnswer->IsActive());
}

// Frees the rows of those who have left, and gives each newcomer the first free one.
void UIHUD_Party::UpdateMembers() {
  const NetPlayerClient& client = NetPlayerClient::Instance();
  const NetPlayerClient::Members& members = client.pMembers();
  // Leavers go first so that their rows can be given out below: from 7, 8, 9 with 8 gone and 12
  // new, the rows become 7, 12, 9.
  for (const Ref<UIHUD_Party_Member>& row : _uiMembers)
    if (std::ranges::count(members, row->_player_id, &NetPlayerClient::Member::_id) == 0) row->_player_id = 0;

  const auto row_of = [this](int32_t player_id) {
    const auto found = std::ranges::find(_uiMembers, player_id, &UIHUD_Party_Member::_player_id);
    return found == _uiMembers.end() ? nullptr : found->get();
  };
  for (const auto& member : members) {
    UIHUD_Party_Member* row = row_of(member->_id);
    if (!row && (row = row_of(0))) {
      row->_player_id = member->_id;
      row->_text_name->SetText(member->_name);
      // ShowBars writes nothing while the member's avatar is absent, so the values of the row's
      // former owner must be wiped here.
      row->ShowStatus(nullptr);
      row->ShowOil(Lantern::_oilMax);
    }
    // More members than rows: the surplus is not shown until a row becomes free.
    if (!row) continue;
    row->ShowPlace(member->_index, member->_id == client.pPartyMasterId());
    ShowBars(*row, member->_clientID);
  }
}

void UIHUD_Party::ShowBars(UIHUD_Party_Member& row, std::string_view clientID) {
  if (IsInVillage()) return row.ShowStatus(nullptr);
  auto* own = HeroOrNull();
  const NetPlayerManager* others = NetPlayerManager::Instance();
  // The own hero is known by the record's id and read directly; the others are found among the
  // avatars by their client id.
  if (own && own->id == row._player_id) {
    if (const Player* hero = Player::Instance()) row.ShowStatus(hero->pHeroStatus());
    if (const Lantern* lantern = Lantern::Instance()) row.ShowOil(lantern->pOil());
  } else if (const NetPlayer* other = others ? others->GetNetPlayer(clientID) : nullptr) {
    row.ShowStatus(other->pHeroStatus());
    row.ShowOil(static_cast<float>(other->_lanternOil));
  }
}

void UIHUD_Party::OnClick_Collapsed() {
  PlayButtonSound();
  _isCollapsed = !_isCollapsed;
  RotateTo(*_arrawImageRectTransform, _isCollapsed ? 0 : 90, 0.5f);
}

void UIHUD_Party::OnClick_PopupManageParty() {
  PlayButtonSound();
  OpenPanel(EUIPanelType::Panel_PartyJoin);
}

// ---- The question ----

void UIHUD_Party::AskForPortal() {
  _portalAnswer->SetActive(true);
  // A new question gets its full ten seconds; the timer of an earlier one would close it too soon.
  // Running out only closes the question and sends no answer.
  KillTweens(*_portalAnswerTime);
  TweenTo(*_portalAnswerTime, &Image::fill, 0, 10).From(1).With(Ease::Linear).RealTime().OnEnd([this] {
    EndQuestion();
  });
}

void UIHUD_Party::EndQuestion() { _portalAnswer->SetActive(false); }

void UIHUD_Party::Answer(int32_t answer) {
  PlayButtonSound();
  // Only hides the question. Its timer runs on, and at its end hides what is hidden already.
  EndQuestion();
  Together::Tell(&RoomSender::Add_RP_StageClearAnswer, answer);
}
