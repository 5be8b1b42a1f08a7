#pragma once
#include "engine/core/Finisher.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Tells where the hero has ended a past round of the raid, and what that has earned.
class UIPanel_RankReward : public UIPanel_Base {
 public:
  struct Reward {
    int32_t rank, round_no, item_id, item_count;
  };

  // Asks with `claim` for one reward after another until none is left, and shows each in that panel until the player
  // closes it. It runs on behalf of a lobby, and ends with it.
  template <class Record>
  static Task<> ClaimAll(Ref<Component> /*lobby*/, EUIPanelType panel,
                         std::function<void(std::function<void(std::shared_ptr<Record>)>)> claim) {
    while (true) {
      Job<std::shared_ptr<Record>> reply;
      claim(engine::Finisher(reply));
      const auto record = co_await reply;
      if (!record) co_return;
      const Reward reward{record->rank, record->round_no, record->reward_item_id, record->reward_item_count};
      co_await Present({}, panel, reward);
    }
  }

  void SetRankReward(const Reward& reward);
  void Hide() override;

  FIELDS(UIPanel_Base, _wrapper, _text_round_no, _text_rank, _go_confetti, _reward_wrapper)

 private:
  static Task<> Present(engine::Unowned, EUIPanelType panel, Reward reward);

  Ref<SceneObject> _wrapper, _go_confetti;
  Ref<Text> _text_round_no, _text_rank;
  Ref<UIBaseItemSlot> _reward_wrapper;
};

// The same for the league.
class UIPanel_PVPNormalReward final : public UIPanel_RankReward {};
