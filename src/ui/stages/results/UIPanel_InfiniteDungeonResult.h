#pragma once
#include "ui/framework/UIPanel_Base.h"

// Tells how far the hero has come in a tower. Its button broadcasts OnConfirmResult.
class UIPanel_InfiniteDungeonResult final : public UIPanel_Base {
 public:
  void Init(int32_t level, bool isNewRecord, int32_t curRanking, int64_t curScore, int32_t bestRanking,
            int64_t bestScore);
  void OnBtnConfirm() { StartRoutine(CoLeave()); }

  FIELDS(UIPanel_Base, _finish_level, _bestRanking, _bestScores, _curRanking, _curScores, _new_records, _picture)

 private:
  Task<> CoLeave();

  Ref<Text> _finish_level, _bestRanking, _bestScores, _curRanking, _curScores;
  Ref<SceneObject> _new_records;
  Ref<Image> _picture;
};
