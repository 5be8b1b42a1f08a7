#pragma once
#include "core/FSM.h"
#include "engine/ui/PointerEvents.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/Hero.h"
#include "game/items/ItemInfo.h"

class UIPlayerName;

// Another player's hero in a village or on a field. It takes no input: it walks while its player does, and then on to
// the place where he has stopped. Panels that show somebody put one on an object of their own.
class SCNetPlayer final : public Hero, public ObserverSystem::Listener, public engine::PressListener {
 public:
  // Names are plain texts: tags in them are shown as they are written.
  struct Description {
    std::string name;
    bool is_gm = false;
    std::shared_ptr<DBStat> stat;
    std::vector<int32_t> customizing_keys;
    int32_t item_skin_key = 0;  // 0 for none
    bool hide_skin = false, hide_helm = false;
    bool is_my_friend = false;
    int32_t tombraid_weekly_rank = 0;  // the first three wear a medal
    std::string guild_name;
    bool has_pass = false;         // the season pass gilds the name
    bool onlyShowUIPanel = false;  // it stands in a panel, and has no name plate
  };

  using Hero::Init;
  // Makes it that hero. Its numbers are there when the call returns, its looks when the Job is done.
  engine::Job<bool> Init(Description description);

  // What its player has last reported.
  EMoveType _moveType = EMoveType::None;
  float _serverPosX = 0;
  float _serverLatency = 0;  // seconds

  // ---- What it has ----

  const std::vector<int32_t>& pSkills() const { return _skills; }
  const EquipMap& pEquips() const { return _equips; }
  const std::string& pGuild_name() const { return _who.guild_name; }

  std::vector<std::shared_ptr<EquipInfo>> GetEquipsForDouble() const override { return WornItems(); }

  void SetSkills(std::vector<int32_t> skill_keys) { _skills = std::move(skill_keys); }
  void SetEquips(EquipMap equips, bool refreshStatus);
  // Points by perk. No perk takes more than its own maximum.
  void SetPerks(const std::map<int32_t, int32_t>& perks, bool refreshStatus);
  void ChangePerk(int32_t perk_key, int32_t points, bool refreshStatus);
  void ClearPerks();
  void ChangeStat(std::shared_ptr<DBStat> stat);
  void RefreshStatus(std::shared_ptr<DBStat> dbStat = {}) override;

  // ---- Looks ----

  void SetHideSkinAndHelm(bool hideSkin, bool hideHelm);
  void RefreshParts() override;
  void ChangeGuildName(std::string guild_name);
  // Writes its name as a stranger's, when a friendship has ended.
  void ChangeNameColorToNothing();
  // Shows or hides it with its name plate.
  void SetActive(bool active);

  void SetMapRoom(int32_t roomID) override;
  void Despawn() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void OnPointerDown(const engine::PointerEvent&) override;

 private:
  engine::Task<bool> CoDress();
  void FitTouchBox();
  void AddPerkBuffs(int32_t perk_key, int32_t points);
  std::vector<std::shared_ptr<EquipInfo>> WornItems() const;
  void AddNamePlate();
  void WriteNamePlate();
  void ShowNamePlateFor(int32_t viewer_room);

  FSMSystem<EPlayerState> _fsm;
  Description _who;
  std::map<int32_t, int32_t> _perks;
  std::vector<int32_t> _skills;
  EquipMap _equips;
  engine::Spawned<UIPlayerName> _ui_name;
};
