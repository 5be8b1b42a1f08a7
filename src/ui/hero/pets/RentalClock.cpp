/*
 * Reads how long a pet stays from the played hero's list, and rewrites the text only when that
 * number has changed.
 */
#include "ui/hero/pets/RentalClock.h"

#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"

static int32_t RentedSeconds(int32_t petKey) {
  for (const auto& pet : TheHero().pets)
    if (pet->pet_id == petKey) return pet->remainsec;
  return 0;
}

void RentalClock::Update(Text& text, int32_t petKey) {
  const int32_t seconds = RentedSeconds(petKey);
  const int32_t before = std::exchange(_remainTime, seconds);
  // Once at zero, the text stays as it is until Reset.
  if (seconds == before || before <= 0) return;
  text.color = Color::Hex(seconds > 0 ? 0x19C829 : 0xDC1919);
  text.SetText(seconds > 0 ? Utils::GetRemainTimeString(seconds) : TableManager::GetString(2036 /* Gone home */));
}
