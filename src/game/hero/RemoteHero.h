#pragma once
#include "engine/ui/PointerEvents.h"
#include "game/hero/Hero.h"
#include "game/items/ItemInfo.h"

class UIPlayerName;

// The avatar of a hero that is played on another device, in a village or in a room. It wears and knows what its player
// has reported, and tells OnClickEntity when it is touched.
class RemoteHero : public Hero, public engine::PressListener {
 public:
  // The keys of the skills on its buttons; 0 for an empty one.
  const std::vector<int32_t>& pSkills() const { return _skills; }
  void SetSkills(std::vector<int32_t> skill_keys) { _skills = std::move(skill_keys); }

  const EquipMap& pEquips() const { return _equips; }
  void SetEquips(EquipMap equips, bool refreshParts = true, bool refreshStatus = true);
  std::vector<std::shared_ptr<EquipInfo>> GetEquipsForDouble() const override;

  // Points by perk. No perk takes more than its own maximum.
  void SetPerks(const std::map<int32_t, int32_t>& perks, bool refreshStatus = true);
  void ChangePerk(int32_t perk_key, int32_t points, bool refreshStatus = true);
  void ClearPerks();

  // Works out the status from what it wears. The hero's own `RefreshStatus` does nothing by default.
  void WorkOutStatus();
  void RefreshParts() override;
  // Lets fingers find it where its body is.
  void FitTouchBox();

  void Despawn() override;
  void OnPointerDown(const engine::PointerEvent&) override;

 protected:
  // Gives it a name plate, unless it has one or the scene has no HUD.
  void SpawnNamePlate();
  // Both names are plain texts: tags in them are shown as they are written.
  void WriteName(std::string_view name, bool is_gm, bool is_my_friend, std::string_view guild_name);

  engine::Spawned<UIPlayerName> _ui_name;

 private:
  void AddPerkBuffs(int32_t perk_key, int32_t points);

  std::map<int32_t, int32_t> _perks;
  std::vector<int32_t> _skills;
  EquipMap _equips;
};
