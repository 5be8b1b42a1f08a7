/*
 * Shows the perk tree of one group and lets the player try out points before saving them.
 * OnBtnLearn changes the hero's perk slots at once and notes each point in _usedPointInfos,
 * without asking the server. A save sends those points one by one, and CancelPoint sets the slots
 * back to the hero's record. Init redraws the whole tree, on opening, on turning to another group
 * and after a cancel. While _is_saving is set, learning, cancelling and turning are refused, so
 * the noted points change only through the save.
 */
#include "ui/hero/skills/UIPanel_SkillManage_Perk_Detail.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Buffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/skills/UIPanel_SkillManage.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UISkillManage_PerkSlot);
OPERATIONS(UISkillManage_PerkSlot, OnBtnSelect);
REGISTER_COMPONENT(UIPanel_SkillManage_Perk_Detail);
OPERATIONS(UIPanel_SkillManage_Perk_Detail, OnBtnClose, OnBtnLearn, OnBtnSave, OnBtnCancel, OnBtnLeft, OnBtnRight);

namespace {

// Tells whether no rival shuts the perk out, and a parent has opened it.
bool IsOpenPerk(const PerkManager::Slot& perk) {
  return PlayedPerks()->GetAgainstPoint(perk) == 0 && PlayedPerks()->IsParentPointMax(perk);
}

// The points left are not asked about here: the button shows even without any, and OnBtnLearn then
// tells the player why nothing happens.
bool IsLearnable(const PerkManager::SlotPtr& perk) { return perk && !perk->IsPointMax() && IsOpenPerk(*perk); }

// In a perk's description "#C{5}" is what its points give, at 5 each, and "#T" what all of them would.
std::string PerkText(const PerkManager::Slot& perk) {
  constexpr std::string_view kOpening = "#C{";
  const std::string& text = TableManager::GetPerkDesc(perk._info->_key);
  const size_t begin = text.find(kOpening), end = text.find('}');
  // A text without the token is returned as it is, even if it holds "#T", since there is no worth
  // to reckon with.
  if (begin == std::string::npos || end == std::string::npos || end < begin) return text;
  const std::string token = text.substr(begin, end + 1 - begin);
  // Cuts the number out from between the braces: "#C{12.5}" has 8 characters, and 8 - 3 - 1 leaves
  // the 4 of "12.5". What is not a number counts as 0.
  const double each =
      engine::ParseDouble(token.substr(kOpening.size(), token.size() - kOpening.size() - 1)).value_or(0);
  const auto worth = [each](int32_t points) { return engine::NumberText(each * points); };
  // At 2 of 3 points, "#C{5}% of #T%" becomes "10% of 15%".
  return engine::ReplaceAll(engine::ReplaceAll(text, token, worth(perk._point)), "#T", worth(perk._info->_max_point));
}

}  // namespace

// ---- A perk ----

void UISkillManage_PerkSlot::Init(int32_t index, PerkManager::SlotPtr slot,
                                  std::function<void(UISkillManage_PerkSlot&)> onSelect) {
  _index = index;
  _slot = std::move(slot);
  _onSelect = std::move(onSelect);
  // Starting from the present points keeps Refresh from playing the upgrade effect for a perk that
  // is merely being shown.
  _perk_point = _slot ? _slot->_point : 0;
  object().SetActive(_slot != nullptr);
  _upgrade_effect->SetActive(false);
  Select(false);
  Refresh();
}

void UISkillManage_PerkSlot::Refresh() {
  for (const auto& line : _lines) line->SetActive(false);
  if (!_slot) return;
  SetIcon(*_icon, _slot->_info->_icon);
  const bool is_open = IsOpenPerk(*_slot);
  _icon->effects.grey = is_open ? 0 : 1;
  _point_plate->color = Color::Hex(is_open ? 0x1A1326 : 0x948DB0);
  const char* color = !is_open ? "202022" : _slot->_point > 0 ? "2cb43c" : "c7c7e1";
  _point->SetText(engine::Format("<color=#{0}>{1} / {2}</color>", color, _slot->_point, _slot->_info->_max_point));

  const PerkManager::Slots parents = PlayedPerks()->GetParents(*_slot);
  const size_t opener = std::ranges::find_if(parents, &PerkManager::Slot::IsPointMax) - parents.begin();
  if (is_open && opener < std::min(parents.size(), _lines.size())) _lines[opener]->SetActive(true);

  // Learning refreshes every perk of the tree, but the effect plays just for the one whose points
  // have grown since it was last drawn.
  if (_slot->_point <= _perk_point) return;
  _perk_point = _slot->_point;
  _upgrade_effect->SetActive(false);  // so that it begins anew
  _upgrade_effect->SetActive(true);
}

void UISkillManage_PerkSlot::OnBtnSelect() {
  if (_onSelect) _onSelect(*this);
}

// ---- Showing the tree ----

void UIPanel_SkillManage_Perk_Detail::OnCreated() {
  UIPanel_Base::OnCreated();
  ObserverSystem::Handler::RegListner(this, EType::OnClearedPerkSlot);
}

void UIPanel_SkillManage_Perk_Detail::Init(const Group* group, bool isCoverAlpha) {
  if (!group || !PlayedPerks()) return;
  // Set before anything else, since the sign, the preference's name and the selection below all
  // read it.
  _groupInfo = group;
  _groupName->SetText(TableManager::GetString(group->_name_short));
  ShowSign(isCoverAlpha);
  const PerkManager::Slots& perks = PlayedPerks()->GetSlots_WithGroupKey(group->_key);
  // Places beyond the group's last perk get a null slot and hide themselves.
  for (int32_t i = 0; i < std::ssize(_uiSlots); ++i)
    _uiSlots[i]->Init(i, i < std::ssize(perks) ? perks[i] : nullptr,
                      Bind(this, &UIPanel_SkillManage_Perk_Detail::OnBtnSlot));
  const int32_t last = engine().Get<engine::Preferences>().GetInt(LastPerkKey());
  // A stored place that this layout does not have falls back to the first one.
  OnBtnSlot(*_uiSlots.at(last >= 0 && last < std::ssize(_uiSlots) ? last : 0));
  ShowPending();
  _isBackButton = true;
}

void UIPanel_SkillManage_Perk_Detail::ShowSign(bool isCoverAlpha) {
  for (const auto& sign : {_groupIcon_back, _groupIcon_cover}) ShowPart(sign, SetIcon(*sign, _groupInfo->_icon));
  // A fade still running from an earlier opening would go on changing the colour set below.
  KillTweens(*_groupIcon_cover);
  _groupIcon_cover->color = Color().WithAlpha(isCoverAlpha ? 1 : 0);
  if (isCoverAlpha) FadeTo(*_groupIcon_cover, 0, 1).RealTime();
}

std::string UIPanel_SkillManage_Perk_Detail::LastPerkKey() const {
  return engine::Format("LAST_PERK_{0}_{1}", TheHero().id, _groupInfo->_key);
}

void UIPanel_SkillManage_Perk_Detail::OnBtnSlot(UISkillManage_PerkSlot& perk) {
  engine().Get<engine::Preferences>().SetInt(LastPerkKey(), perk.pIndex());
  _selectedUISlot = &perk;
  for (const auto& other : _uiSlots) other->Select(other == &perk);
  ShowSelected();
}

void UIPanel_SkillManage_Perk_Detail::ShowSelected() {
  const PerkManager::SlotPtr& perk = _selectedUISlot->pSlot();
  _detail_name->SetText(perk ? TableManager::GetString(perk->_info->_name) : "");
  _detail_desc->SetText(perk ? PerkText(*perk) : "");
  _btnLearn->SetActive(IsLearnable(perk));
}

void UIPanel_SkillManage_Perk_Detail::ShowPending() {
  const bool is_pending = !_usedPointInfos.empty();
  _detail_remainPoint->SetText(RemainingPerkPointsText());
  _btnSave->SetActive(is_pending);
  _btnCancel->SetActive(is_pending);
  // While points are pending, the close button gives way to saving and cancelling.
  _btnClose->SetActive(!is_pending);
}

// ---- Closing and leafing ----

void UIPanel_SkillManage_Perk_Detail::Hide() {
  UIPanel_Base::Hide();
  // Spent points may have changed what the perk page behind this window shows.
  for (UIPanel_SkillManage* window : UIManager::Instance()->GetShowingPanels<UIPanel_SkillManage>())
    if (window->pIsShowPerkGroups()) window->pPerk()->Refresh();
}

Task<bool> UIPanel_SkillManage_Perk_Detail::HideByBackButton() {
  if (_isBackButton) Hide();
  co_return _isBackButton;
}

void UIPanel_SkillManage_Perk_Detail::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

const Table_Perk_Group::Values* UIPanel_SkillManage_Perk_Detail::GetLeftGroupInfo() const {
  return _groupInfo ? PerkTreeBefore(_groupInfo->_key) : nullptr;
}

const Table_Perk_Group::Values* UIPanel_SkillManage_Perk_Detail::GetRightGroupInfo() const {
  return _groupInfo ? PerkTreeAfter(_groupInfo->_key) : nullptr;
}

void UIPanel_SkillManage_Perk_Detail::TurnTo(const Group* group) {
  PlayButtonSound();
  if (!group || _is_saving) return;
  // The pending points sit in the hero's own slots, so they are taken back before the window
  // leaves their group.
  CancelPoint();
  Init(group, false);
}

// ---- Spending points ----

void UIPanel_SkillManage_Perk_Detail::OnBtnLearn() {
  PlayButtonSound();
  if (!IsInVillage()) return Tell(980 /* Only in the village */);
  PerkManager& perks = *PlayedPerks();
  if (perks.pRemainPoint() <= 0) return Tell(981 /* No points left */);
  const PerkManager::SlotPtr perk = _selectedUISlot ? _selectedUISlot->pSlot() : nullptr;
  if (_is_saving || !IsLearnable(perk)) return;
  perks.pRemainPoint(perks.pRemainPoint() - 1);
  ++perk->_point;
  // Holds one entry for each point, so a perk raised twice is in it twice. The order matters: a
  // parent filled first is also saved before the perk it opens.
  _usedPointInfos.push_back(perk);
  // One point can open or shut out other perks, so the whole tree is redrawn.
  for (const auto& shown : _uiSlots) shown->Refresh();
  ShowSelected();
  ShowPending();
}

void UIPanel_SkillManage_Perk_Detail::OnBtnCancel() {
  PlayButtonSound();
  if (!_is_saving) CancelPoint();
}

// The record holds what the server has confirmed, however far a save has come.
void UIPanel_SkillManage_Perk_Detail::CancelPoint() {
  const DBGame_tb_player& hero = TheHero();
  for (const PerkManager::SlotPtr& perk : std::exchange(_usedPointInfos, {})) {
    const auto record = hero.perks.Find(perk->_info->_key);
    // If the record has 1 point and 2 more were tried, the perk goes from 3 back to 1; a perk
    // without a record goes to 0.
    perk->_point = record ? record->point : 0;
  }
  if (PlayedPerks()) PlayedPerks()->pRemainPoint(hero.stat->remain_skill_point);
  Init(_groupInfo, false);
}

void UIPanel_SkillManage_Perk_Detail::OnBtnSave() {
  PlayButtonSound();
  AskThen(TableManager::GetString(982 /* Learn the chosen perks? */), Bind(this, [this] {
            // Asked when the player confirms, not when the question opens, since a save may have
            // begun in between.
            if (!_is_saving) Detach(CoRequestLearn());
          }));
}

// Goes on when the popup is closed.
Task<> UIPanel_SkillManage_Perk_Detail::CoRequestLearn() {
  _is_saving = true;
  bool has_learned = false;
  while (!_usedPointInfos.empty() && PlayedPerks()) {
    // Empty while the answer is awaited, then true or false. The callback shares ownership, so it
    // can still write its answer if this coroutine has ended.
    const auto answer = std::make_shared<std::optional<bool>>();
    PlayedPerks()->Learn(_usedPointInfos.front(), [answer](bool is_learned) { *answer = is_learned; });
    while (!*answer) co_await engine::NextFrame();
    // A refusal ends the save: if the second of three points is refused, the first stays learned
    // and CancelPoint takes back the other two.
    if (!**answer) break;
    has_learned = true;
    _usedPointInfos.pop_front();
  }
  _is_saving = false;
  // Needed after a full success too: it takes the remaining points from the record and redraws the
  // tree, which brings the close button back.
  CancelPoint();
  Player* player = Player::Instance();
  // The hero may have gone while the answers were awaited.
  if (!player) co_return;
  // One sound for the whole save, however many points it held.
  if (has_learned) PlayUISound(PlayedPerks()->IsMaster(_groupInfo->_key) ? sound::Perk_Complete : sound::Perk_Upgrade);
  player->RefreshStatus(player->pHeroStatus()->_dbStat);
  NetPlayerClient::Instance().PlayerEvent_SetPerks();
}
