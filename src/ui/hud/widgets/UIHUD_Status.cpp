/*
 * Writes the hero's health, mana, shield, experience and money into the HUD. Update_Status hands
 * the current values to small widgets, and each of them remembers what it showed last and leaves
 * its text and picture alone while nothing has changed, so it can be called often.
 */
#include "ui/hud/widgets/UIHUD_Status.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/value/TextFormat.h"
#include "game/combat/HeroStatus.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"

REGISTER_COMPONENT(UIHUD_Amount);
REGISTER_COMPONENT(UIHUD_Experience);
REGISTER_COMPONENT(UIHUD_Gauge);
REGISTER_COMPONENT(UIHUD_Status);

float ShareOfWhole(double part, double whole) {
  // 30 of 120 gives 0.25. A part beyond the whole gives 1, and a negative one 0.
  return whole > 0 ? static_cast<float>(std::clamp(part / whole, 0.0, 1.0)) : 0;
}

void UIHUD_Amount::Show(int64_t amount) {
  // The exchange stores the new amount and yields the old one. _shown starts without a value, so a
  // first amount of 0 is written too.
  if (std::exchange(_shown, amount) != amount) _text->SetText(engine::Format("{0:N0}", amount));
}

void UIHUD_Experience::Show(const HeroStatus& status) {
  const std::tuple now{status._level, status._exp, status._exp_max};
  if (std::exchange(_shown, now) == now) return;
  // The last level is known by the lack of a table row for the next one; the bar is then full
  // whatever the experience.
  const bool is_last_level = !Table_Character_LevelExp::GetItem(status._level + 1);
  // Whole-number division rounds down, so 999 of 1000 reads 99 % and 100 % doesn't appear too
  // early.
  const int64_t percent = status._exp_max > 0 ? status._exp * 100 / status._exp_max : 0;
  _slider_exp->fill =
      is_last_level ? 1 : ShareOfWhole(static_cast<double>(status._exp), static_cast<double>(status._exp_max));
  _text_player_exp->SetText(is_last_level ? "MAX" : engine::Format("{0} %", percent));
  _text_player_level->SetText(engine::Format("LV {0}", status._level));
}

void UIHUD_Gauge::Show(int32_t value, int32_t highest) {
  const std::pair now{value, highest};
  if (std::exchange(_shown, now) == now) return;
  _fill->fill = ShareOfWhole(value, highest);
  _text->SetText(std::to_string(value));
}

void UIHUD_Status::Update_Status(const HeroStatus& status) {
  _hpProgress->Show(status._hp, status.pHpMax_Calculated());
  _manaProgress->Show(status._mp, status.pMpMax_Calculated());
  _gbj_Shield->object().SetActive(status.pShieldTot() > 0);
  _gbj_Shield->Show(status.pShieldTot(), status.pShieldMax());
  _exp->Show(status);
  if (const auto* hero = HeroOrNull()) _textGold->Show(hero->gold);
  if (const auto& account = GlobalData::Instance()._database->account) _textSoul_stone->Show(account->Cash());
}
