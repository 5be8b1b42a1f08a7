#pragma once
#include "engine/skeleton/SkeletonRenderer.h"
#include "tables/NpcQuest.h"
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_npcquest;

// Shows somebody of the villages, as large as fits; a stand-in for whoever has no skeleton.
class UINpcPainting final : public Component {
 public:
  void Paint(EMapObjectType npc);
  void SetGrayScale(bool is_grey);

  FIELDS(Component, _figure, _statue, _nobody)

 private:
  Task<> CoLoad(std::string look);

  Ref<engine::SkeletonRenderer> _figure;
  Ref<Image> _statue, _nobody;
  std::string _look;  // that was asked for last
};

// A quest in the log, beside the one to see about it next.
class UIQuestItem final : public Component {
 public:
  void Init(const DBGame_tb_player_npcquest& record, const Table_NpcQuest::Values* quest);
  void OnClick_Item();

  std::function<void()> _eventClick;

  FIELDS(Component, _quest_title, _quest_npc_name, _quest_npc_icon, _go_complete)

 private:
  Ref<Text> _quest_title, _quest_npc_name;
  Ref<UINpcPainting> _quest_npc_icon;
  Ref<SceneObject> _go_complete;
};

// What somebody has said about a quest. Each `Init…` tells whether there was anything to show.
class UIQuestDetail final : public Component {
 public:
  bool InitChatMessage(const Table_NpcQuest::Values& quest);
  bool InitQuestMessage(const Table_NpcQuest::Values& quest) {
    return Tell(quest, quest._quest_npc, quest._quest_message);
  }
  bool InitCompleteMessage(const Table_NpcQuest::Values& quest) {
    return Tell(quest, quest._complete_npc, quest._complete_message);
  }
  void UpdateNpc(EMapObjectType npc) { _npc_painting->Paint(npc); }
  void SetGrayScale(bool is_grey) { _npc_painting->SetGrayScale(is_grey); }

  FIELDS(Component, _text_message, _npc_painting)

 private:
  bool Tell(const Table_NpcQuest::Values& quest, EMapObjectType npc, int32_t message);
  bool Write(std::string_view format, EMapObjectType npc, std::string words);

  Ref<Text> _text_message;
  Ref<UINpcPainting> _npc_painting;
};
