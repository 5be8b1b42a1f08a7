#pragma once
#include "tables/Reward.h"
#include "ui/framework/Widgets.h"

// A window within a lobby. It is no panel: the lobby switches it on, and its own button switches it off.
class UILobbyPage : public Component {
 public:
  void OnClick_Close();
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

  FIELDS(UILobbyPage, _wrapper_rules, _wrapper_reward, _toggle_rules, _go_rank_reward_info)

 protected:
  void AddTier(const RankRewardRow& tier);

 private:
  Ref<SceneObject> _wrapper_rules, _wrapper_reward;
  Ref<Toggle> _toggle_rules;
  Ref<UIRaidRankRewardInformation> _go_rank_reward_info;
};

// A place of a ranking.
struct RankLine {
  int32_t rank, level;
  std::string name;
  int64_t score;
};

// Shows one; the first three wear a medal in place of their number.
class UILobbyRankItem final : public Component {
 public:
  void UpdateRank(const RankLine& line);

  FIELDS(Component, _text_rank, _text_level, _text_name, _text_score, _medals)

 private:
  Ref<Text> _text_rank, _text_level, _text_name, _text_score;
  std::vector<Ref<SceneObject>> _medals;
};

// The best hundred of a mode. It asks the server at most once an hour.
class UILobbyRank : public UILobbyPage {
 public:
  void ShowRank();
  // The gift box only rattles.
  void OnClick_GiftBox();

  FIELDS(UILobbyPage, _scrollrect, _go_my_rankitem, _nobody, _gift_box)

 protected:
  // Asks the server, and hands its answer to the two below.
  virtual void Load() = 0;
  void UpdateRanker(std::vector<RankLine> lines);
  void UpdateMyRank(const RankLine& line);

 private:
  Ref<ListView> _scrollrect;
  Ref<UILobbyRankItem> _go_my_rankitem;
  Ref<SceneObject> _nobody, _gift_box;
  std::vector<RankLine> _lines;
  double _next_loading_time = 0;
};
