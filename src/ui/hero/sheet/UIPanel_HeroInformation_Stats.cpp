// The hero's numbers, and spending points on them.
#include "data/PlayedHero.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/account/StatCommands.h"
#include "game/hero/Player.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/StatLines.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"

using namespace HeroScreens;

// Where one of the six stats is found, wherever it is kept.
struct UIPanel_HeroInformation::StatKind {
  // Member pointers let one row reach the same stat in several places: the sheet's draft, the
  // saved record, the live hero and the total that the hero computes. Code that loops over the
  // rows therefore needs no branch for each stat.
  Stat UIPanel_HeroInformation::*shown;
  int32_t DBStat::*saved;
  int32_t HeroStatus::*live;
  int32_t (HeroStatus::*total)() const;
  const char *base_text, *total_text;  // names in the layout
  // Rows that leave this out keep None, so a hero of a real class doesn't match them and gets the
  // plain look there.
  EClass main_of = EClass::None;
};

// The order of the rows is part of the contract: UpdateStatButtons pairs row i with
// _stat_buttons[i]. Moving a row without moving its buttons in the layout would put the points on
// another stat's controls.
std::span<const UIPanel_HeroInformation::StatKind> UIPanel_HeroInformation::StatKinds() {
  using Sheet = UIPanel_HeroInformation;
  static constexpr StatKind kKinds[] = {
      {&Sheet::_str, &DBStat::_str, &HeroStatus::_str, &HeroStatus::pStrTot, "_text_STR", "_text_stat_str",
       EClass::Knight},
      {&Sheet::_int, &DBStat::_int, &HeroStatus::_int, &HeroStatus::pIntTot, "_text_INT", "_text_stat_int",
       EClass::Wizard},
      {&Sheet::_con, &DBStat::_con, &HeroStatus::_con, &HeroStatus::pConTot, "_text_CON", "_text_stat_con"},
      {&Sheet::_wis, &DBStat::_wis, &HeroStatus::_wis, &HeroStatus::pWisTot, "_text_WIS", "_text_stat_wis"},
      {&Sheet::_dex, &DBStat::_dex, &HeroStatus::_dex, &HeroStatus::pDexTot, "_text_DEX", "_text_stat_dex"},
      {&Sheet::_luk, &DBStat::_luk, &HeroStatus::_luk, &HeroStatus::pLukTot, "_text_LUCK", "_text_stat_luck"},
  };
  return kKinds;
}

namespace {

StatLine SpeedLine(const HeroStatus& hero) {
  // The speed is a factor, shown as a whole percentage: 1.25 gives "125 %". A tie goes to the even
  // neighbour, so 1.125 becomes 112.5 and then 112.
  const int32_t speed = engine::ToInt32(engine::RoundToEven(hero.pMoveSpeed_Calculated() * 100));
  return {"_text_move_speed", engine::Format("{0} %", speed), static_cast<float>(speed)};
}

std::string BonusTag(int32_t bonus, bool is_main_stat) {
  // A bonus of zero or less gets no tag, though the total text still adds it and may be below the
  // base.
  if (bonus <= 0) return "";
  return engine::Format(is_main_stat ? "<color=#e07823>(+{0})</color>" : "<color=#3bcf30>(+{0})</color>", bonus);
}

struct SpentPoints {
  int32_t strength, dexterity, intelligence, wisdom, constitution, luck;
};

// Mirrors points that the server has taken, in the record and on the hero.
void KeepPoints(const SpentPoints& spent) {
  DBGame_tb_player_stat& stat = *TheHero().stat;
  // Spent points move from the remaining to the total count: with 5 remaining, spending 2 on
  // strength and 1 on luck leaves 3 off remain_stat, which is then 2, and adds 3 to total_stat.
  const int32_t sum =
      spent.strength + spent.dexterity + spent.intelligence + spent.wisdom + spent.constitution + spent.luck;
  stat.remain_stat -= sum;
  stat.total_stat += sum;
  stat.strength += spent.strength;
  stat.dexterity += spent.dexterity;
  stat.intelligence += spent.intelligence;
  stat.wisdom += spent.wisdom;
  stat.constitution += spent.constitution;
  stat.luck += spent.luck;
  // These calls come after the last field is written, so that whatever reads the record from here
  // on finds the new points.
  TheHero().UpdatePlayerStat();
  if (Player* player = Player::Instance()) player->OnChangedDbStat();
  AnnounceStatus();
}

}  // namespace

// ---- Showing them ----

void UIPanel_HeroInformation::RefreshSheet() {
  // A hero must have been set before, since _hero is dereferenced without a check.
  const HeroStatus& status = *_hero->pHeroStatus();
  const DBStat& saved = *status._dbStat;
  // This store is handed to ShowStatLine with each line. It is emptied only on a full refresh;
  // Allocate calls UpdateText alone and so keeps it.
  _stat_values.clear();
  ShowPending(false);
  _remain_stat = IsOwnHero() ? saved.remain_stat : 0;
  // Assigning a whole Stat also drops a pending inc. A saved 20 with a total of 26 becomes base 20
  // and add 6.
  for (const StatKind& kind : StatKinds())
    this->*kind.shown = {.base = saved.*kind.saved, .add = (status.*kind.total)() - saved.*kind.saved};
  UpdateText();
}

void UIPanel_HeroInformation::UpdateText() {
  ShowHeader();
  _gbj_remain_stat->SetActive(IsOwnHero());
  _own_page->SetActive(IsOwnHero());
  _gbj_stat_temp->SetActive(!IsOwnHero());
  if (IsOwnHero()) _text_remain_stat->SetText(std::to_string(_remain_stat));
  for (const StatKind& kind : StatKinds()) UpdateStatTexts(kind);
  for (StatLine& line : DerivedLines(*_hero->pHeroStatus(), " %"))
    ShowStatLine(*_gbjDetail, std::move(line), _stat_values);
  ShowStatLine(*_gbjDetail, SpeedLine(*_hero->pHeroStatus()), _stat_values);
  UpdateStatButtons();
  ShowIntroduction();
}

// Both texts carry the base as their value, even the one that displays the total. Base 20 and add
// 6 read "20 (+6)" and "26 (+6)", with the tag coloured by whether this is the main stat of the
// hero's class.
void UIPanel_HeroInformation::UpdateStatTexts(const StatKind& kind) {
  const Stat& stat = this->*kind.shown;
  const std::string bonus = BonusTag(stat.add, kind.main_of == _hero->pHeroStatus()->pClass());
  const auto value = static_cast<float>(stat.base);
  UpdateTextItem(kind.base_text, engine::Format("{0} {1}", stat.base, bonus), value);
  UpdateTextItem(kind.total_text, engine::Format("{0} {1}", stat.base + stat.add, bonus), value);
}

void UIPanel_HeroInformation::UpdateTextItem(std::string_view name, std::string display, float value) {
  ShowStatLine(*_gbjDetail, {name, std::move(display), value}, _stat_values);
}

void UIPanel_HeroInformation::UpdateStatButtons() {
  // This asks the record, whose remaining points don't drop while points are only pending. The
  // buttons thus stay up after the last point is placed, and it can still be taken back.
  const bool has_points = IsOwnHero() && TheHero().stat->remain_stat >= 1;
  for (size_t i = 0; const StatKind& kind : StatKinds()) {
    UIPanel_HeroInformation_StatButton& buttons = *_stat_buttons.at(i++);
    buttons._container->SetActive(has_points);
    // The tens button follows the draft instead: with 12 points left it shows, and after one use,
    // with 2 left, it goes.
    ShowPart(buttons._gbj_10, _remain_stat >= 10);
    buttons._gbj_Minus->SetActive((this->*kind.shown).inc > 0);
    const bool is_main_stat = kind.main_of == _hero->pHeroStatus()->pClass();
    for (const auto& button : {buttons._gbj_1, buttons._gbj_10})
      button->SetSprite(is_main_stat ? highlightImage : _plainImage);
  }
}

void UIPanel_HeroInformation::ShowPending(bool is_pending) {
  for (const auto& button : {_btn_save, _btn_cancel, _btn_cancel_2, _btn_cancel_3}) ShowPart(button, is_pending);
  ShowPart(_btn_close, !is_pending);
}

// ---- Spending points ----

bool UIPanel_HeroInformation::HasUnsavedPoints() const {
  return std::ranges::any_of(StatKinds(), [this](const StatKind& kind) { return (this->*kind.shown).inc != 0; });
}

// Negative points take back what was added. The last condition keeps that to pending points: with
// inc at 3, -1 is accepted and returns one point to _remain_stat, while -10 is refused because it
// would eat into saved ones.
void UIPanel_HeroInformation::Allocate(Stat& stat, int32_t points) {
  if (!IsOwnHero() || _remain_stat < points || stat.inc + points < 0) return;
  PlayButtonSound();
  if (Scene_Base::Is<Scene_Tutorial>()) return TellInBox(1004 /* After the lesson */);
  ShowPending(true);
  stat.inc += points;
  stat.base += points;
  _remain_stat -= points;
  HeroStatus& status = *_hero->pHeroStatus();
  for (const StatKind& kind : StatKinds()) {
    // The caller passes one of the sheet's own Stat members, so comparing addresses finds its row.
    if (&(this->*kind.shown) != &stat) continue;
    // The points go onto the live hero before the server hears of them, which lets the sheet
    // preview their real effect. Leaving the edit therefore has to go through Rollback.
    status.*kind.live += points;
    (*status._dbStat).*kind.saved += points;
    // Buffs are reapplied after the base has risen and before the total is read. With a buff worth
    // a tenth of the base, going from 100 to 110 raises add from 10 to 11.
    _hero->pBuffs().Reapply();  // some give a part of the hero's own points
    stat.add = (status.*kind.total)() - stat.base;
  }
  UpdateText();
}

void UIPanel_HeroInformation::OnClick_Cancel() {
  PlayButtonSound();
  AskThen(TableManager::GetString(1942 /* Undo what you changed? */), Bind(this, &UIPanel_HeroInformation::Rollback));
}

void UIPanel_HeroInformation::OnClick_Cancel_2() {
  PlayButtonSound();
  AskThen(TableManager::GetString(1942 /* Undo what you changed? */), Bind(this, [this] {
            Rollback();
            _tabBtns[0]->SetOn(true);
          }));
}

void UIPanel_HeroInformation::OnClick_Save() {
  PlayButtonSound();
  // Adding a point and taking it back leaves the save button visible with each inc at zero; then
  // there is nothing to ask or send.
  if (HasUnsavedPoints())
    AskThen(TableManager::GetString(1002 /* Keep these points? */), Bind(this, &UIPanel_HeroInformation::Save));
}

void UIPanel_HeroInformation::Save() {
  if (!IsOwnHero()) return;
  // The amounts are copied now, so the answer is applied with what was sent and not with what the
  // sheet holds by then.
  const SpentPoints spent{.strength = _str.inc,
                          .dexterity = _dex.inc,
                          .intelligence = _int.inc,
                          .wisdom = _wis.inc,
                          .constitution = _con.inc,
                          .luck = _luk.inc};
  auto show_record = Bind(this, [this] {
    if (object().IsActive()) Rollback();
  });
  WebClientController::AddPlayerStat(spent.strength, spent.dexterity, spent.intelligence, spent.wisdom,
                                     spent.constitution, spent.luck, [spent, show_record](bool is_saved) mutable {
                                       // KeepPoints works on the captured copy and must run before
                                       // show_record, which refreshes the sheet from the record.
                                       // After a success that shows the new numbers, after a
                                       // failure the old ones.
                                       is_saved ? KeepPoints(spent) : TellInBox(1003 /* They couldn't be saved */);
                                       show_record();
                                     });
}

// Cancelling and the server's answer to a save both end here: the player is told to take up its
// record again, then the sheet is refilled and nothing is pending.
void UIPanel_HeroInformation::Rollback() {
  if (!IsOwnHero()) return;
  Player::Instance()->OnChangedDbStat();
  Refresh();
}
