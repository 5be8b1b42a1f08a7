#pragma once
#include "enums/World.h"
#include "tables/NpcChat.h"
#include "tables/NpcQuest.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/npc/UINpcAnswer.h"

enum class EStoreType : int32_t;

// A talk with somebody: picture, typed line, quests, and the commands of its trade. Who it is and which commands it has
// stands in its layout, made of the widgets in content/ui/widgets/npc.xml; only a trade of its own needs a class.
//
// A talk is a chain of lines, each with the step that the next tap takes. Every chain must end in a menu or in Hide:
//
//   Ask("Another round?", [this](bool yes) { NpcTalk(yes ? kCheers : kPity, ThenMainMenu()); });
class UIPanel_NpcMenu : public UIPanel_Base {
 public:
  using Step = std::function<void()>;
  using Quest = Table_NpcQuest::Values;
  using Quests = std::vector<const Quest*>;

  EMapObjectType _mapObjectType = EMapObjectType::None;
  std::string _custom_open_talk;  // said in place of a greeting
  Step _eventInnSleep;            // called once, when the player takes the bed that is offered
  // Lessons point at these. Quests are listed from the first button on.
  std::vector<Ref<UINpcQuestAnswer>> _npc_quest;
  Ref<SceneObject> _go_btn_close;

  UIPanel_NpcMenu() { pHasDim(true); }
  bool IsNpcMenu() const override { return true; }
  ETopBar TopBar() const override { return _keeps_purse ? ETopBar::Purse : UIPanel_Base::TopBar(); }
  EMapObjectType pMapObjectType() const { return _mapObjectType; }
  const std::vector<Ref<UINpcQuestAnswer>>& pNpcQuests() const { return _npc_quest; }

  // ---- A visit ----

  // Greets the hero. The main menu follows once no request waits any more.
  void Show() override;
  // Shows it without a fade, and the bar of the top with it: for coming back from a store.
  void Show_Immediately();
  void Hide() override;
  Task<bool> HideByBackButton() override;
  virtual void OnClick_Close();

  // ---- Lines ----

  // Types a line, after `delay` real seconds. A next step hides the main menu, and is taken at the tap after the line.
  // Outside of a visit it does nothing.
  void NpcTalk(std::string text, Step next = {}, float delay = 0);
  void NpcTalk(int32_t text, Step next = {});
  void ClearTalkQueue();
  // The first tap completes the line, the second takes the next step.
  void OnClick_NpcComment();
  void OnClick_NpcPicture() { OnClick_NpcComment(); }
  void OnClick_Dim();
  virtual void OnClick_Conversation();
  // Says the text of that key, and returns to the main menu.
  void OnClick_Remark(int32_t text);
  // Lets the label of the conversation tell whether a quest waits to be ended here.
  void SetConversationTextColor();

  // ---- Menus. Hiding one switches all buttons off, until the next line or menu. ----

  virtual void ShowMainMenu();
  void HideMainMenu();
  void ShowQuestMenu();  // Yes and No
  void HideQuestMenu();
  bool IsShowMainMenu() const { return _is_shown_mainmenu; }
  bool IsShowAnswer() const { return _bg_answers->IsActive(); }
  bool IsShowYesNoMenu() const { return _bg_yes_no_menu->IsActive(); }
  // Gives the place of Yes and No, which has the child "Button_Yes".
  SceneObject& GetYesNoTrans() const { return *_bg_yes_no_menu; }
  SceneObject& GetCommentTrans() const { return _npc_comment->object(); }
  // Whether a line has been said, and the talk goes on with a tap; and the mark that blinks then.
  bool WaitsForTap() const { return !_eventNpcTalkNextList.empty() && !IsShowAnswer(); }
  SceneObject& GetNextMark() const { return *_npctalk_next_image; }
  // None unless the menu shows that quest.
  UINpcQuestAnswer* FindQuestButton(int32_t quest_id) const;
  // The command that does what quests of that type ask for; none while it is hidden.
  UINpcCommand* FindCommand(EQuestType service) const;
  // Both answer the open question, or else the offer of a quest.
  void OnClick_Quest_Yes();
  void OnClick_Quest_No();

  // ---- Quests ----

  // Lists what there is to offer, to pay and to ask after; the first offer is then the one in play.
  void UpdateNewQuestChat();
  void OnClick_ShowQuest();
  bool HasNewQuest() const { return _new_quest_npcChat != nullptr; }
  bool HasQuest() const { return HasNewQuest() || HasProgressingQuest(); }
  // Whether a quest of the hero's still has business here.
  bool HasProgressingQuest() const;
  // Whether a quest given here is running, of those that come one at a time.
  bool HasRequestQuest() const;
  EQuestType GetNewQuestType() const;

  // ---- Services that several offer ----

  void OnClick_GetItem();
  void OnClick_PutItem();
  void OnClick_OtherVillage();

  void OnCreated() override;
  FIELDS(UIPanel_Base, npc, _custom_open_talk, _npc_name, _npc_relationship, _npc_comment, _npctalk_next_image,
         _bg_mainmenu, _bg_quest, _bg_answers, _go_btn_close)

 protected:
  // A button of the list of answers. One without a text stays hidden.
  struct Choice {
    std::string text;
    Step chosen;
    bool keeps_list = false;  // the answers stay on screen
  };

  virtual std::string GetNpcOpenDialogTalk();
  virtual std::string GetNpcCloseDialogTalk() { return GetNpcDialogTalk(false); }
  std::string GetNpcDialogTalk(bool isOpen) const;
  std::string GetNpcConversationTalk() const;

  Step ThenMainMenu();
  Step ThenHide();
  // Puts them in the place of the main menu.
  void ShowAnswers(const std::vector<Choice>& answers);
  // Brings up Yes and No; they are gone again when `answered` is called.
  void AwaitYesOrNo(std::function<void(bool)> answered);
  // Says the question, and does that at the next tap.
  void Ask(std::string question, std::function<void(bool)> answered);

  // Steps aside for the store, and begins the talk anew when that closes.
  void OpenStore(EStoreType type);
  virtual void MakeWayForStore() { object().SetActive(false); }
  // Says the line, and at the next tap closes, and sends the hero to bed.
  void OfferBed(std::string line);
  // Lets the screen go black, sends a request, and repeats the notice of that key until its outcome is there.
  Task<bool> CoWorkInTheDark(int32_t notice, std::function<void(std::function<void(bool)> done)> send);

  Step _eventShow;  // once, in place of the main menu that follows the greeting

 private:
  using Offer = Table_NpcChat_Quest::Values;

  void ClosePanel();
  void Type(std::string text);
  Task<> CoBlinkWaitImage();
  void UpdateRelationshipText();
  void Answer(bool yes);
  void ShowOtherVillages();
  void MoveToOtherVillage(int32_t region_id);
  Task<> CoOpenStore(EStoreType type);

  // ---- Taking a quest ----
  void CheckQuestNPC(const Quests& related);
  void OfferQuest(const Offer& offer);
  Task<> ApplyQuest();
  void DenyQuest();
  Task<> Apply_BeginQuest(int32_t quest_id);
  // Tells what is to be done, and leads there. The menu is back first, as not every guide comes to an end.
  Task<> Remind(int32_t quest_id);

  // ---- Ending it. The checks go on with the quest that is chosen, or with the first that can if that is 0. ----
  Task<> CheckQuestReward(int32_t chosen_id, bool has_told_completion = false);
  Task<> CheckQuestComplete(int32_t chosen_id);
  Task<> TellCompletion(int32_t quest_id);
  Task<> ShowQuestion(int32_t quest_id);
  // Waits until the player has seen what it brings.
  Task<> ShowNpcQuestReward(int32_t quest_id);
  // Offers the quest that follows; the main menu if there is none.
  Task<> ShowNextQuest(int32_t quest_id, int32_t message);

  // Says a line, and waits for the tap after it. False if the talk is over, or has gone on otherwise.
  Task<bool> Say(int32_t text);
  Task<bool> Say(std::string text);

  std::string npc;  // the name of its map object type
  Ref<Text> _npc_name, _npc_relationship, _npc_comment, _text_cmd_conversation;
  Ref<SceneObject> _npctalk_next_image;
  Ref<SceneObject> _bg_mainmenu, _bg_quest;  // the quests are part of the main menu
  Ref<SceneObject> _bg_answers, _bg_yes_no_menu;
  std::vector<Ref<UINpcAnswer>> _npc_answers;

  std::deque<Step> _eventNpcTalkNextList;
  std::function<void(bool)> _eventQuestConfirm;
  const Offer* _new_quest_npcChat = nullptr;  // what a Yes accepts
  engine::Tween _typing;
  bool _is_visiting = false;
  bool _keeps_purse = false;  // back from a store, the bar stays
  bool _is_shown_mainmenu = false;
  bool _has_checked_quests = false;  // unasked, which happens once a visit
  int32_t _conversation_count = 0;
};
