#pragma once
#include "ui/framework/UIPanel_Base.h"

// Tells what a floor of the tower gave, while the next one is built.
class UIPanel_InfiniteDungeonClear final : public UIPanel_Base {
 public:
  void Init(int32_t curRanking, int32_t bestRanking, int64_t getScore, int64_t getExp, bool weekly);
  // Stays for two more seconds.
  void Hide() override;

  FIELDS(UIPanel_Base, _textCurRanking, _textBestRanking, _textGetScore, _textGetExp, _labels)

 private:
  Ref<Text> _textCurRanking, _textBestRanking, _textGetScore, _textGetExp;
  std::vector<Ref<SceneObject>> _labels;  // the lines, which unfold one after the other
};
