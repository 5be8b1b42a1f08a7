#pragma once
#include "core/FSM.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/RemoteHero.h"

// Another player's hero in a village or on a field. It takes no input: it walks while its player does, and then on to
// the place where he has stopped. Panels that show somebody put one on an object of their own.
class SCNetPlayer final : public RemoteHero, public ObserverSystem::Listener {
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

  const std::string& pGuild_name() const { return _who.guild_name; }
  void ChangeStat(std::shared_ptr<DBStat> stat);
  void RefreshStatus(std::shared_ptr<DBStat> /*dbStat*/ = {}) override { WorkOutStatus(); }

  // ---- Looks ----

  void SetHideSkinAndHelm(bool hideSkin, bool hideHelm);
  void ChangeGuildName(std::string guild_name);
  // Writes its name as a stranger's, when a friendship has ended.
  void ChangeNameColorToNothing();
  // Shows or hides it with its name plate.
  void SetActive(bool active);

  void SetMapRoom(int32_t roomID) override;
  void Despawn() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  engine::Task<bool> CoDress();
  void AddNamePlate();
  void WriteNamePlate();
  void ShowNamePlateFor(int32_t viewer_room);

  FSMSystem<EPlayerState> _fsm;
  Description _who;
};
