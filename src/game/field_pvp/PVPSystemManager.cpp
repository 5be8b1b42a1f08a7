/*
 * Keeps one match of normal PvP from its set-up to its result: the challenger, the clock, the
 * growing damage and the outcome. SetUp clears the previous match and stores the new challenger,
 * SpawnAI_ForPVPNormal makes the copy from it, and the result is worked out from the hit points of
 * copy and hero.
 */
#include "game/field_pvp/PVPSystemManager.h"

#include "game/field_pvp/AIPlayerManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/hero/Player.h"
#include "records/Player.h"

void PVPSystemManager::SetUp(EPVPType pvp_type, ChallengerEntry challengerInfo,
                             std::shared_ptr<DBGame_tb_player> challenger) {
  // Has to come before the new challenger is stored: Reset despawns the old copy by the old
  // challenger's id, and then clears both pointers.
  Reset();
  _pvp_type = pvp_type;
  _challengerInfo = std::move(challengerInfo);
  _challenger = std::move(challenger);
}

void PVPSystemManager::Reset() {
  _count_down = 0;
  _timer = MAX_TIMER;
  _damage_multipler = 4;
  if (AIPlayerManager* copies = AIPlayerManager::Instance(); copies && _challenger) copies->Despawn(_challenger->id);
  _result_type = EPVPResult::None;
  _challengerInfo = nullptr;
  _challenger = nullptr;
  _is_begin = false;
}

AIPlayer* PVPSystemManager::SpawnAI_ForPVPNormal() {
  _aiplayer_for_pvp_normal = _challenger ? AIPlayerManager::Instance()->Spawn(_challenger, true) : nullptr;
  return _aiplayer_for_pvp_normal.get();
}

// Blows hurt more every seven seconds: from 12/11 of their damage at the start to ten times at the end.
void PVPSystemManager::ProcessTimer() {
  // The first tick gives 98, a multiple of 7, which replaces the 4 set by Reset. At 49 the factor
  // is 50 / 11 + 1, about 5.5, and it holds until 42.
  if (std::fmod(--_timer, 7.0f) == 0) _damage_multipler = (99 - _timer) / 11 + 1;
}

// A missing fighter counts as down, so a match without a copy is finished at once.
static bool IsDown(const Hero* fighter) { return !fighter || fighter->pStatus()._hp < 1; }

bool PVPSystemManager::IsCopyDown() const { return IsDown(_aiplayer_for_pvp_normal.get()); }

bool PVPSystemManager::IsHeroDown() { return IsDown(Player::Instance()); }

void PVPSystemManager::CalculatePVPNormalResult() {
  _result_type = IsPVPNormal_Draw() ? EPVPResult::Draw : IsPVPNormal_Lose() ? EPVPResult::Lose : EPVPResult::Win;
}
