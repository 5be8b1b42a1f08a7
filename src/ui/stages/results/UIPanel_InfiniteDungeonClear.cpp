/*
 * Writes the rankings, score and experience of a floor into their labels and unfolds the lines in
 * turn.
 */
#include "ui/stages/results/UIPanel_InfiniteDungeonClear.h"

#include "engine/value/TextFormat.h"

REGISTER_COMPONENT(UIPanel_InfiniteDungeonClear);

void UIPanel_InfiniteDungeonClear::Init(int32_t curRanking, int32_t bestRanking, int64_t getScore, int64_t getExp,
                                        bool) {
  constexpr int32_t kUnranked = 999'999;
  // A rank of 999,999 or above isn't written, and the label keeps the text it had.
  if (curRanking < kUnranked) _textCurRanking->SetText(engine::Format("{0:N0}", curRanking));
  if (bestRanking < kUnranked) _textBestRanking->SetText(engine::Format("{0:N0}", bestRanking));
  _textGetScore->SetText(engine::Format("{0:N0}", getScore));
  _textGetExp->SetText(engine::Format("{0:N0}", getExp));
  // The delay grows before it is used, so the first line starts after 0.1 seconds and the third
  // after 0.3.
  for (float delay = 0; const auto& line : _labels) {
    line->SetLocalScale({1, 0, 1});
    ScaleYTo(*line, 1, 0.3f).With(Ease::OutBack).Delay(delay += 0.1f).RealTime();
  }
}

void UIPanel_InfiniteDungeonClear::Hide() {
  engine().scheduler.CallLater(&object(), 2, [this] { UIPanel_Base::Hide(); });
}
