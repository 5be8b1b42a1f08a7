#pragma once
#include "enums/Combat.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/making/CustomInfo.h"
#include "ui/hero/portraits/UIPortrait.h"

// A class to choose: a hero of it, in looks drawn at random, which the new hero then has.
class UIButton_Class final : public Component {
 public:
  EClass btnClass = EClass::None;
  std::function<void(UIButton_Class&)> eventClick;

  void Init(EClass hero_class, const std::string& name);
  const CustomInfo& pCustomInfo() const { return _customInfo; }
  void SetChosen(bool is_chosen);
  void OnClick_Item();

  FIELDS(Component, _portrait, _text)

 private:
  Ref<UIPortraitClass> _portrait;
  Ref<Text> _text;
  CustomInfo _customInfo;
};

// Gives a new hero its class, looks and name; or asks an old one five questions to roll its stats anew.
class UIPanel_PlayerBuildDetail final : public UIPanel_Base {
 public:
  std::function<void()> eventFinish, eventCancel;
  EClass choiceClass = EClass::None;
  CustomInfo _customInfo;
  std::string playerName;

  // Chooses the questions if a hero is being played, and forgets the last opener. Call it before Show.
  void Rebuild();
  // Puts a name back into the field, after the server has refused it.
  void RemainedName(const std::string& name);
  void HideGoPreviusButton() {}
  // The answers given, by the number of their question.
  const std::map<int32_t, int32_t>& pAnswers() const { return dicAnswer; }

  void Show() override;
  void OnChangeName();
  void OnClick_RandomName() { RandomName(); }
  void OnClick_Previous();
  void OnClick_Reset();
  void OnClick_Accept();
  void OnClick_RollStat();
  void OnClick_ShowStatInfo(int32_t text);

  void OnCreated() override;
  Task<bool> HideByBackButton() override;
  FIELDS(UIPanel_Base, _canvasgroup_question, _class_layout, _class_wrapper, _prefab_class, _answer_wrapper,
         _text_question, _prefab_answer, _result, _result_menu_layout, _stats, _btn_stat_roll, _btn_accept,
         inputField_name, inputFieldPlaceHolder)

 private:
  using Stats = std::array<int32_t, 6>;  // strength, intelligence, constitution, wisdom, dexterity, luck

  void OnAnsweredLeaving(bool leaves);
  void RandomName();
  // Tells whether the name will do; an empty field stands for the name that it suggests.
  bool CheckName();
  void ChoiceClass();
  void OnClickClass(UIButton_Class& button);
  void ShowNextQuestion();
  void OnClickAnswer(int32_t question_id, int32_t answer_id);
  void FadeInChoices(CanvasGroup& view, SceneObject& buttons);
  void RollPlayerStat();
  void ResultCharater(const Stats& stats);
  void FinishResult();
  Text& StatText(size_t index) const;

  Ref<CanvasGroup> _canvasgroup_question, _class_layout;
  Ref<SceneObject> _class_wrapper, _prefab_class, _answer_wrapper, _prefab_answer;
  Ref<Text> _text_question;
  Ref<SceneObject> _result, _result_menu_layout;
  std::vector<Ref<SceneObject>> _stats;  // each with a "Value" and an "Effect"
  Ref<Button> _btn_stat_roll, _btn_accept;
  Ref<TextInput> inputField_name;
  Ref<Text> inputFieldPlaceHolder;
  std::map<int32_t, int32_t> dicAnswer;
  int32_t _question_next_index = 0;
  Color _default_stat_color;
  bool rebuild = false;
};
