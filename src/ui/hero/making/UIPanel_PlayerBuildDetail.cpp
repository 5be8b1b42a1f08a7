/*
 * Makes a new hero, or rolls an old one's stats again. Rebuild picks between the two, and Show
 * then opens the class buttons or the first question. ShowNextQuestion and OnClickAnswer alternate
 * until no question has the id in _question_next_index; RollPlayerStat then sends the answers, and
 * ResultCharater counts up the six stats it gets back. OnClick_Accept closes the panel and calls
 * eventFinish, after which the opener can read class, looks, name and answers from the panel.
 */
#include "ui/hero/making/UIPanel_PlayerBuildDetail.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Heroes.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/GrowthCommands.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/parts/UIButton_Answer.h"
#include "ui/hero/making/HeroNames.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIButton_Class);
OPERATIONS(UIButton_Class, OnClick_Item);
REGISTER_COMPONENT(UIPanel_PlayerBuildDetail);
OPERATIONS(UIPanel_PlayerBuildDetail, OnChangeName, OnClick_RandomName, OnClick_Previous, OnClick_Reset, OnClick_Accept,
           OnClick_RollStat, OnClick_ShowStatInfo);

static constexpr int32_t kGoodRoll = 8;
static constexpr float kViewFadeSeconds = 0.5f;

// Fades in ten steps.
static engine::Tween FadeInSteps(CanvasGroup& view, float from, float to) {
  // A fade still running on this view would go on writing the same alpha.
  engine::KillTweens(view);
  // Rounds down to tenths, so 0.37 is shown as 0.3.
  const auto set = [](CanvasGroup& group, float alpha) { group.alpha = std::floor(alpha * 10) / 10; };
  return engine::TweenTo(
             view, [from](CanvasGroup&) { return from; }, set, to, kViewFadeSeconds)
      .From(from);
}

// ---- The button of a class ----

void UIButton_Class::Init(EClass hero_class, const std::string& name) {
  static const std::vector equipsListForKnight{1000010 /* a sword for show */};
  static const std::vector equipsListForWizard{1000050 /* a staff for show */};
  btnClass = hero_class;
  _text->SetText(name);
  // These looks are more than decoration: OnClickClass copies them to the panel for the new hero.
  _customInfo.WearRandom(engine().random);
  _portrait->Refresh(_customInfo.Keys(), hero_class == EClass::Knight ? equipsListForKnight : equipsListForWizard,
                     true);
  SetChosen(false);
}

void UIButton_Class::SetChosen(bool is_chosen) { _portrait->backGroundEffect->SetActive(is_chosen); }

void UIButton_Class::OnClick_Item() {
  PlayButtonSound();
  if (eventClick) eventClick(*this);
}

// ---- The panel ----

void UIPanel_PlayerBuildDetail::OnCreated() {
  UIPanel_Base::OnCreated();
  // Taken before a roll can colour the text, since ResultCharater needs it to turn a good stat
  // plain again.
  _default_stat_color = StatText(0).color;
}

void UIPanel_PlayerBuildDetail::Rebuild() {
  auto* hero = HeroOrNull();
  const auto hero_class = static_cast<EClass>(hero ? hero->player_class : 0);
  // Without a hero of a real class there is nothing to roll anew, so the panel makes a new one.
  rebuild = hero_class != EClass::None && hero_class != EClass::All;
  choiceClass = rebuild ? hero_class : EClass::None;
  // Openers therefore have to set their callbacks after this call, not before it.
  eventFinish = eventCancel = nullptr;
}

void UIPanel_PlayerBuildDetail::Show() {
  UIPanel_Base::Show();
  // OnClick_Reset also comes through here, so it drops the answers, starts from the first question
  // and suggests another name.
  dicAnswer.clear();
  _question_next_index = 0;
  RandomName();
  rebuild ? ShowNextQuestion() : ChoiceClass();
}

void UIPanel_PlayerBuildDetail::FadeInChoices(CanvasGroup& view, SceneObject& buttons) {
  _result->SetActive(false);
  // The view passed in is one of these two, and the comparison turns the other one off.
  _class_layout->object().SetActive(_class_layout == &view);
  _canvasgroup_question->object().SetActive(_canvasgroup_question == &view);
  // In a rebuild there is nothing to accept until FinishResult turns the button on.
  _btn_accept->interactable = !rebuild;
  engine::SetButtonsInteractable(buttons, false);
  // The choices stay locked until they are fully visible, so a click during the fade does nothing.
  FadeInSteps(view, 0, 1).OnEnd([&buttons] { engine::SetButtonsInteractable(buttons, true); });
}

void UIPanel_PlayerBuildDetail::OnClick_Previous() {
  PlayButtonSound();
  // An account without heroes has no list to return to, so leaving goes all the way back to the
  // logo.
  if (GlobalData::Instance()._database->players.empty()) {
    AppInitializer::Instance().AppDestroy(true, true);
    return SceneController::LoadScene("Logo");
  }
  if (_question_next_index >= 2) {
    // The index is one ahead of the question on show. With question 2 visible it is 3, and 3 - 2
    // leads to question 1. On the result it was not raised: after questions 0 to 4 it is 5, and 5
    // - 1 leads back to question 4.
    _question_next_index -= _result->IsActive() ? 1 : 2;
    return ShowNextQuestion();
  }
  UIManager::PopupMessageBox(TableManager::GetString(1021 /* Stop here */), EMessageBoxType::ConfirmCancel,
                             Bind(this, &UIPanel_PlayerBuildDetail::OnAnsweredLeaving));
}

// Behind the first hero there is nothing to go back to.
Task<bool> UIPanel_PlayerBuildDetail::HideByBackButton() {
  if (GlobalData::Instance()._database->players.empty()) co_return false;
  OnClick_Previous();
  co_return true;
}

void UIPanel_PlayerBuildDetail::OnAnsweredLeaving(bool leaves) {
  if (leaves) {
    // The copy keeps the function alive while it runs, even if it leads to Rebuild, which clears
    // eventCancel. A callback that is set has to close the panel itself.
    const auto cancel = eventCancel;
    cancel ? cancel() : Hide();
  } else if (!rebuild) {
    // The buttons are built again with fresh looks; the class already chosen is chosen again among
    // them.
    ChoiceClass();
  }
}

void UIPanel_PlayerBuildDetail::OnClick_Accept() {
  PlayButtonSound();
  // A rebuilt hero keeps its name, so the field is not checked.
  if (!rebuild && !CheckName()) return;
  if (choiceClass < EClass::Knight) return TellInBox(3220 /* Choose a class */);
  // All of them are below kGoodRoll and stay plain. The fanfare comes from FinishResult, once the
  // last has counted up.
  ResultCharater({5, 5, 5, 5, 5, 5});  // its fanfare greets the hero
  Hide();
  if (const auto finish = eventFinish) finish();
}

// ---- Name and class ----

void UIPanel_PlayerBuildDetail::RandomName() {
  RemainedName(RandomHeroName(engine().shuffle_random));
  // The suggestion stays behind the field when the player empties it, and CheckName falls back on
  // it.
  inputFieldPlaceHolder->SetText(playerName);
}

void UIPanel_PlayerBuildDetail::RemainedName(const std::string& name) {
  playerName = name;
  inputField_name->SetTextSilently(playerName);
}

void UIPanel_PlayerBuildDetail::OnChangeName() {
  playerName = HeroNames::CleanForCreation(inputField_name->GetText());
  if (playerName != inputField_name->GetText()) inputField_name->SetTextSilently(playerName);
}

bool UIPanel_PlayerBuildDetail::CheckName() {
  if (playerName.empty()) playerName = inputFieldPlaceHolder->GetText();
  return HeroNames::CheckForCreation(playerName);
}

void UIPanel_PlayerBuildDetail::ChoiceClass() {
  // The portraits are released while they still exist, before their buttons are destroyed.
  UIPortrait::ReleaseAll(*_class_wrapper);
  DestroyChildren(*_class_wrapper);
  _class_layout->object().SetActive(true);
  for (const auto* row : Table_Character_Class::_list) {
    const auto hero_class = static_cast<EClass>(row->_class);
    if (hero_class < EClass::Knight) continue;
    auto& button = *AddCopy(*_prefab_class, *_class_wrapper).GetComponent<UIButton_Class>();
    // Init draws new looks and unmarks the button, so it must come before OnClickClass, which
    // copies the looks and sets the mark.
    button.Init(hero_class, TableManager::GetString(row->_name));
    button.eventClick = Bind(this, &UIPanel_PlayerBuildDetail::OnClickClass);
    // After a refusal the choice stands, and what is seen is what will be made.
    if (hero_class == choiceClass) OnClickClass(button);
  }
  FadeInChoices(*_class_layout, *_class_wrapper);
}

void UIPanel_PlayerBuildDetail::OnClickClass(UIButton_Class& button) {
  choiceClass = button.btnClass;
  // A copy, because the button and its looks are destroyed when ChoiceClass runs again.
  _customInfo = button.pCustomInfo();
  for (auto* each : _class_wrapper->GetComponentsInChildren<UIButton_Class>()) each->SetChosen(each == &button);
  Analytics::LogEvent("choice_class");
}

// ---- The questions ----

void UIPanel_PlayerBuildDetail::ShowNextQuestion() {
  DestroyChildren(*_answer_wrapper);
  const std::vector<HeroQuestion> questions = HeroQuestions();
  const auto question = std::ranges::find(questions, _question_next_index, &HeroQuestion::id);
  // Past the last question the index is left as it is, and OnClick_Previous counts on that.
  if (question == questions.end()) return RollPlayerStat();
  _text_question->SetText(TableManager::GetString(question->text));
  for (const auto* answer : question->answers) {
    SceneObject& button = AddCopy(*_prefab_answer, *_answer_wrapper);
    button.GetComponentInChildren<Text>()->SetText(TableManager::GetString(answer->_answer));
    button.GetComponent<UIButton_Answer>()->eventClick =
        Bind(this, [this, answer](UIButton_Answer&) { OnClickAnswer(answer->_question_id, answer->_answer_id); });
  }
  FadeInChoices(*_canvasgroup_question, *_answer_wrapper);
  ++_question_next_index;
}

void UIPanel_PlayerBuildDetail::OnClickAnswer(int32_t question_id, int32_t answer_id) {
  // Answering a question again after going back replaces the earlier answer.
  dicAnswer[question_id] = answer_id;
  // A second click during the fade would start the next question twice. These buttons are not
  // unlocked again, since ShowNextQuestion destroys them.
  engine::SetButtonsInteractable(*_answer_wrapper, false);
  FadeInSteps(*_canvasgroup_question, 1, 0).OnEnd([this] { ShowNextQuestion(); });
}

// ---- The roll ----

void UIPanel_PlayerBuildDetail::OnClick_RollStat() {
  PlayButtonSound();
  RollPlayerStat();
}

void UIPanel_PlayerBuildDetail::OnClick_Reset() {
  PlayButtonSound();
  Show();
}

void UIPanel_PlayerBuildDetail::OnClick_ShowStatInfo(int32_t text) {
  PlayButtonSound();
  TellInBox(text);
}

void UIPanel_PlayerBuildDetail::RollPlayerStat() {
  _canvasgroup_question->object().SetActive(false);
  _result->SetActive(true);
  // Stays locked through the request and the counting; FinishResult unlocks it.
  engine::SetButtonsInteractable(*_result_menu_layout, false);
  // A new roll can interrupt the wobble that FinishResult started, so the button is also set
  // upright again.
  engine::KillTweens(_btn_stat_roll->object());
  _btn_stat_roll->object().SetLocalAngles({});
  // Indexing the map adds a missing question with answer 0, so pAnswers holds entries for 0 to 4
  // afterwards.
  WebClientController::Roll_PlayerStat(dicAnswer[0], dicAnswer[1], dicAnswer[2], dicAnswer[3], dicAnswer[4],
                                       Bind(this, [this](auto... stats) { ResultCharater({stats...}); }));
}

Text& UIPanel_PlayerBuildDetail::StatText(size_t index) const {
  return *_stats.at(index)->Find("Value")->GetComponent<Text>();
}

// The six count up one after the other.
void UIPanel_PlayerBuildDetail::ResultCharater(const Stats& stats) {
  const auto show = [plain = _default_stat_color](Text& text, int32_t value) {
    text.SetText(engine::Format("{0:N0}", value));
    // A stat of exactly 8 already gets the colour.
    text.color = value >= kGoodRoll ? GlobalColors::Rarity_Epic : plain;
  };
  for (size_t i = 0; i < stats.size(); ++i) {
    SceneObject& effect = *_stats.at(i)->Find("Effect");
    effect.SetActive(false);
    // Stops the count of an earlier roll, which would write into the same text.
    engine::KillTweens(StatText(i));
    // Each stat starts a quarter of a second after the one before: the sixth waits 1.25 seconds
    // and ends at 1.75. The last one to end therefore calls FinishResult.
    engine::TweenTo(
        StatText(i), [](Text&) { return 0; }, show, stats[i], 0.5f)
        .From(0)
        .With(Ease::InOutBack)
        .Delay(0.25f * static_cast<float>(i))
        .OnEnd([this, &effect, is_last = i + 1 == stats.size()] {
          effect.SetActive(true);
          if (is_last) FinishResult();
        });
  }
}

void UIPanel_PlayerBuildDetail::FinishResult() {
  for (size_t i = 0; i < _stats.size(); ++i) ScaleTo(StatText(i).object(), 1, 0.5f).From(1.5f);
  PlayUISound(sound::Player_BuildDetail);
  engine::SetButtonsInteractable(*_result_menu_layout, true);
  _btn_accept->interactable = true;
  PunchRotation(_btn_stat_roll->object(), {5, 5, 5}, 1);
}
