#pragma once
#include "tables/NpcQuest.h"
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_npcquest;

// One line of the HUD's quests: its title, and how far it is.
class UIItem_QuestTitle final : public Component {
 public:
  int32_t QuestID() const { return quest ? quest->_key : -1; }
  // `progress` runs from 0 to 1. With `playAnim` it slides in.
  void SetQuest(const Table_NpcQuest::Values* row, float progress, bool playAnim);
  // Shows it as done, unless `progress` lies between 0 and 1.
  void SetComplete(float progress);
  // Slides out, then calls back.
  void HideQuest(std::function<void()> onCompleteCallback);
  void OnClick_QuestWindow();
  void OnClick_QuestTracking();

  const Table_NpcQuest::Values* quest = nullptr;
  FIELDS(Component, _wrapper, _text_title)

 private:
  void Write(float progress);
  engine::Tween Slide(float x);

  Ref<RectTransform> _wrapper;
  Ref<Text> _text_title;
};

// The quests that the hero has begun and not yet been paid for.
class UIHUD_Quest final : public Component {
 public:
  // Brings the lines in accord with the hero's records.
  void UpdateQuestList();
  void AddQuest(const DBGame_tb_player_npcquest* record);
  void CompleteQuest(const DBGame_tb_player_npcquest* record, float progress);
  void RemoveQuest(int32_t quest_id);
  // Counts anew what has been reached: the bags or a level have changed.
  void UpdateItemCollect();
  void OnClick_Collapsed();

  FIELDS(Component, _parent, _prefab_uiitem_questtitle)

 private:
  Ref<SceneObject> _parent, _prefab_uiitem_questtitle;
  std::map<int32_t, Ref<UIItem_QuestTitle>> _running_questList;  // by their ids
};
