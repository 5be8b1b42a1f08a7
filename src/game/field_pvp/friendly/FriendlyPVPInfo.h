#pragma once
#include "core/Singleton.h"
#include "tables/Pvp.h"

// The arena and the ready-made character that were chosen for a friendly match.
class FriendlyPVPInfo : public GenericSingleton<FriendlyPVPInfo> {
 public:
  // Without the arena the character stays as it was.
  void Init(int32_t mapKey, int32_t characterKey);

  // None before Init, or when the row is missing.
  const Table_FriendlyPVP_Map::Values* pMap() const { return _map; }
  const Table_FriendlyPVP_Character::Values* pCharacterInfo() const { return _characterInfo; }

 private:
  const Table_FriendlyPVP_Map::Values* _map = nullptr;
  const Table_FriendlyPVP_Character::Values* _characterInfo = nullptr;
};
