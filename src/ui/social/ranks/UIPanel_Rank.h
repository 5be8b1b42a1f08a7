#pragma once
#include "ui/framework/UIPanel_Base.h"

// Which of the eighteen badges goes with a rank; none below 0.
std::optional<size_t> RankIconIndex(int32_t rank);

// A hero in a ranking. A tap shows who that is.
class UIRankItem final : public Component {
 public:
  void UpdateRankImage(int32_t rank);
  void OnClick_View();

  int32_t player_id = 0;
  Ref<Text> _text_rank, _text_levelname, _text_value;
  Ref<Image> _image_rank;

  FIELDS(Component, _text_rank, _text_levelname, _text_value, _image_rank)
};

// The server's rankings by level, gold, raid and league, each with the hero's own place. One is fetched once an hour.
class UIPanel_Rank final : public UIPanel_Base {
 public:
  void Show() override;
  void Hide() override;

  // Opens the ranking that was looked at last.
  void LoadRanks();
  void LoadRankLevel() { Open(0); }
  void LoadRankGold() { Open(1); }
  void LoadRankRaid() { Open(2); }
  void LoadRankPVP() { Open(3); }

  FIELDS(UIPanel_Base, _btn_views, _my_rank, _listView, _nobody)

  struct Line {
    int32_t rank, player_id;
    std::string player_name, value;
  };

 private:
  struct Ranking {
    std::vector<Line> lines;
    std::optional<int32_t> my_rank;  // none until it has come
    double next_loaded_time = 0;     // by SecondsSinceStart
  };

  void Open(size_t view);
  void ShowRanking();
  SceneObject* OnGetRankItemByIndex(ListView& list, int32_t index);

  std::vector<Ref<CanvasGroup>> _btn_views;
  Ref<UIRankItem> _my_rank;
  Ref<ListView> _listView;
  Ref<SceneObject> _nobody;
  std::array<Ranking, 4> _rankings;  // in the order of the tabs
  size_t _current_view = 0;
};
