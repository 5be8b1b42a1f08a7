#pragma once
#include "tables/Reward.h"
#include "ui/framework/Widgets.h"

// A window within a lobby. It is no panel: the lobby switches it on, and its own button switches it off.
class UILobbyPage : public Component {
 public:
  void OnClick_Close();
  // For the back key: closes the page that lies over the lobby; false if there is none.
  static bool CloseOpenOne(const SceneObject& lobby);
};

// A band of ranks, and what it earns.
class UIRaidRankRewardInformation final : public Component {
 public:
  void Set(const RankRewardRow& tier);

  FIELDS(Component, _text_rank, _text_reward)

 private:
  Ref<Text> _text_rank, _text_reward;
};

// The rules of a mode, and behind a second tab its rewards.
class UILobbyInformation : public UILobbyPage {
 public:
  void OnToggle_Rules();
  void OpenAtRewards();

  FIELDS(UILobbyPage, _wrapper_rules, _wrapper_reward, _toggle_rules, _toggle_reward, _go_rank_reward_info)

 protected:
  void AddTier(const RankRewardRow& tier);

 private:
  Ref<SceneObject> _wrapper_rules, _wrapper_reward;
  Ref<Toggle> _toggle_rules, _toggle_reward;
  Ref<UIRaidRankRewardInformation> _go_rank_reward_info;
};

// A place of a ranking. The first three wear a medal in place of their number.
class UILobbyRankItem : public Component {
 public:
  FIELDS(Component, _text_rank, _text_level, _text_name, _text_score, _medals)

 protected:
  void ShowPlace(int32_t rank, int32_t level, const std::string& name, int64_t score);

 private:
  Ref<Text> _text_rank, _text_level, _text_name, _text_score;
  std::vector<Ref<SceneObject>> _medals;
};

// The best hundred of a mode. It asks the server at most once an hour.
class UILobbyRank : public UILobbyPage {
 public:
  void ShowRank();
  // The gift box shows what the ranks earn.
  void OnClick_GiftBox();

  FIELDS(UILobbyPage, _scrollrect, _go_my_rankitem, _nobody, _gift_box)

 protected:
  // Asks the server, and hands its answer to UpdateRanker.
  virtual void Load() = 0;

  // Lists the rankers, each in a row of the class `Row`.
  template <class Row>
  void UpdateRanker(const auto& rankers) {
    ListRows(rankers.size(),
             [rankers](SceneObject& row, size_t at) { row.GetComponent<Row>()->UpdateRank(*rankers[at]); });
  }

  Ref<SceneObject> _go_my_rankitem;  // hidden, unless the mode shows it

 private:
  void ListRows(size_t count, std::function<void(SceneObject& row, size_t at)> fill);

  Ref<ListView> _scrollrect;
  Ref<SceneObject> _nobody, _gift_box;
  double _next_loading_time = 0;
};
