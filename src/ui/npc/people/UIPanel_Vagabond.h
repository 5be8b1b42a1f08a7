#pragma once
#include "ui/npc/UIPanel_NpcMenu.h"

// The menu of the vagabond, who knows the roads, and how to forget what one has trained.
class UIPanel_Vagabond final : public UIPanel_NpcMenu {
 public:
  Step eventShowMap;  // the player asks for the map of stages
  // Set after Show, they let him say this in place of showing the map.
  bool _isLockMap = false;
  std::string _lockMapMessage;

  void Show() override;
  // During the questions, the back key only leads a step back in those.
  Task<bool> HideByBackButton() override;
  void OnClick_ShowMap();
  void OnClick_ResetStat();
  void OnClick_ResetPerk();

 private:
  struct Reset;
  enum class Coin { SoulStone, Gold };
  struct Price {
    int32_t gold = 0, soul_stones = 0;
  };
  static const Reset kStatReset, kPerkReset;

  void ShowResetStatMenu();
  void ShowResetPerkMenu();
  void ShowWaysToPay(const Step& by_soul_stone, const Step& by_gold);
  void ResetStatBySoulStone() { QuotePrice(kStatReset, Coin::SoulStone); }
  void ResetStatByGold() { QuotePrice(kStatReset, Coin::Gold); }
  void ResetPerkBySoulStone() { QuotePrice(kPerkReset, Coin::SoulStone); }
  void ResetPerkByGold() { QuotePrice(kPerkReset, Coin::Gold); }
  void QuotePrice(const Reset& reset, Coin coin);
  Task<> RebuildPlayerDetail(Price price);
  Task<> CoResetStat(Price price, std::map<int32_t, int32_t> answers);
  Task<> CoResetPerk(Price price);
  void FinishReset(const Reset& reset, Price price);
};
