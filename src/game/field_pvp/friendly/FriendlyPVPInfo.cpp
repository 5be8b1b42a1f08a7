/*
 * Looks up the chosen arena's row and then the character's by their keys.
 */
#include "game/field_pvp/friendly/FriendlyPVPInfo.h"

#include "data/lookups/Rows.h"

void FriendlyPVPInfo::Init(int32_t mapKey, int32_t characterKey) {
  _map = RowOf<Table_FriendlyPVP_Map>(mapKey);
  if (_map) _characterInfo = RowOf<Table_FriendlyPVP_Character>(characterKey);
}
