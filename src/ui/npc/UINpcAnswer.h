#pragma once
#include "enums/World.h"
#include "ui/framework/Widgets.h"

// One of the things that the hero can answer.
class UINpcAnswer : public Component {
 public:
  int32_t id = 0;
  std::function<void(int32_t id)> eventClickAnswer;

  virtual void Init(int32_t answer_id, std::string text);
  int32_t GetAnswerKey() const { return id; }
  int32_t pID() const { return id; }
  // Hides it, and forgets what it did.
  void Empty();

  void OnClick_Item();

  FIELDS(Component, _text)

 private:
  Ref<Text> _text;
};

// A quest to talk about, with a mark for how far it is. Its id is the quest's key.
class UINpcQuestAnswer final : public UINpcAnswer {
 public:
  enum class State { New, Running, RewardReady };

  using UINpcAnswer::Init;
  void Init(int32_t quest_id, std::string text, State state);

  FIELDS(UINpcAnswer, Icon, questMark)

 private:
  Ref<Image> Icon;
  std::vector<engine::SpritePointer> questMark;  // one for each state
};

bool FromText(std::string_view text, EQuestType& type);

// A command of somebody's trade. It knows which quests ask for what it does, so that the guides can point at it.
class UINpcCommand final : public Component {
 public:
  std::vector<EQuestType> serves;
  FIELDS(Component, serves)
};
