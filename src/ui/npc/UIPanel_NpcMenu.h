#pragma once
#include "enums/World.h"
#include "tables/NpcChat.h"
#include "tables/NpcQuest.h"
#include "ui/framework/UIPanel_Base.h"

enum class EStoreType : int32_t;

// A talk with somebody of the village: picture, line, quests, and the commands of its trade. Who it is and which
// commands it has stands in its layout, which is made of the widgets in content/ui/widgets/npc.xml.
class UIPanel_NpcMenu : public UIPanel_Base {
 public:
  using Step = std::function<void()>;

  bool IsNpcMenu() const override { return true; }
  EMapObjectType pMapObjectType() const { return _mapObjectType; }

  void Show() override;
  void Hide() override;
  void Show_Immediately();

  // Types a line. A next step hides the main menu, and runs at the tap after the line.
  void NpcTalk(std::string text, Step next = {});
  void NpcTalk(int32_t text, Step next = {});
  void ShowMainMenu();
  void HideMainMenu();

  void OnClick_NpcComment();
  void OnClick_Conversation();
  void OnClick_Close();
  void OnClick_Quest_Yes();
  void OnClick_Quest_No();
  void OnClick_GetItem();
  void OnClick_PutItem();
  void OnClick_OtherVillage();
  // Says the text of that key, and returns to the main menu.
  void OnClick_Remark(int32_t text);

  void OnCreated() override;
  FIELDS(UIPanel_Base, npc, _has_dim, _npc_name, _npc_relationship, _npc_comment, _npctalk_next_image, _bg_mainmenu,
         _bg_yes_no_menu, _npc_answers, _npc_quest)

 protected:
  // A button of the list of answers, or of quests.
  struct Choice {
    std::string text;
    Step chosen;
    Color mark = Color::Hex(0xFFFFFF);
  };

  Step ThenMainMenu();
  void ShowAnswers(const std::vector<Choice>& answers);
  // Says the question; after a tap Yes and No come up.
  void Ask(std::string question, std::function<void(bool)> answered);
  // Steps aside for the store, and comes back when that closes.
  Task<> CoOpenStore(EStoreType type);

  EMapObjectType _mapObjectType = EMapObjectType::None;

 private:
  using Quest = Table_NpcQuest::Values;
  using Offer = Table_NpcChat_Quest::Values;

  static void Fill(const std::vector<Ref<SceneObject>>& buttons, const std::vector<Choice>& choices);
  void UpdateRelationshipText();
  Task<> CoBlinkWaitImage();
  Task<> CoOpenAbove(EUIPanelType type);

  // ---- Quests ----
  void ListQuests();
  void OfferQuest(const Offer& offer);
  void ApplyQuest(const Offer& offer);
  void Apply_BeginQuest(const Quest& quest);
  // Goes on with the quest that is chosen, or with the first that can.
  void CheckQuestReward(const Quest* quest);
  void CheckQuestComplete(const Quest* quest);
  void TellCompletion(const Quest& quest);
  void Remind(const Quest& quest);
  void ShowQuestion(const Quest& quest);
  void CompleteByAnswer(const Quest& quest);
  Task<> ShowNpcQuestReward(int32_t quest_id);
  void ShowNextQuest(const Quest& quest);

  std::string npc;  // the name of its map object type
  bool _has_dim = true;
  Ref<Text> _npc_name, _npc_relationship, _npc_comment;
  Ref<SceneObject> _npctalk_next_image, _bg_mainmenu, _bg_yes_no_menu;
  std::vector<Ref<SceneObject>> _npc_answers, _npc_quest;
  std::deque<Step> _eventNpcTalkNextList;
  std::function<void(bool)> _eventQuestConfirm;
  engine::Tween _typing;
  bool _is_visiting = false;
  bool _has_checked_quests = false;  // by itself, once a visit
  int32_t _conversation_count = 0;
};
