/*
 * Lets the player go through hair colour, seven places and gender, one line of the panel for each.
 * A click changes _customInfo or _gender and then calls RefreshParts, which writes all the labels
 * and the portrait from those two, so nothing on the screen has to be kept in step by hand. The
 * opener reads the outcome when _eventConfirm is called.
 */
#include "ui/hero/making/UIPanel_PlayerCustomizing.h"

#include "data/lookups/Looks.h"
#include "data/tables/TableManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/portraits/UIPortrait.h"

REGISTER_COMPONENT(UIPanel_PlayerCustomizing);
OPERATIONS(UIPanel_PlayerCustomizing, OnClick_OK, OnClick_Cancel, OnClick_Random, OnClick_Left, OnClick_Right);

static constexpr int32_t kColorLine = 0, kGenderLine = 8;
// The text of a line is this plus its number, so the seventh place has 1032.
static constexpr int32_t kFirstLineText = 1025;  // "Hair colour {0}"; those of the seven places follow it

// "A" for the first of the list.
template <class T>
static std::string LetterOf(const std::vector<T>& list, T chosen) {
  // After Z the letters start over. Something not in the list counts as one past its end: "F" for
  // a list of five.
  return std::string(1, static_cast<char>('A' + (std::ranges::find(list, chosen) - list.begin()) % 26));
}

void UIPanel_PlayerCustomizing::Show() {
  UIPanel_Base::Show();
  _btnCancel->SetActive(true);
  // exchange returns the old flag, so the draw happens at the first Show and later ones keep the
  // player's choice.
  if (!std::exchange(_isInit, true)) _customInfo.WearRandom(engine().random);
  RefreshParts();
}

void UIPanel_PlayerCustomizing::Hide() {
  _portrait->Release();
  UIPanel_Base::Hide();
}

void UIPanel_PlayerCustomizing::SetGender(int32_t gender) {
  _gender = gender;
  RefreshParts();
}

void UIPanel_PlayerCustomizing::OnClick_OK() {
  PlayButtonSound();
  // Unlike OnClick_Cancel, this leaves the panel open; closing it is up to the callback.
  if (const auto confirm = _eventConfirm) confirm();
}

// Who has to choose stays.
Task<bool> UIPanel_PlayerCustomizing::HideByBackButton() {
  if (_btnCancel->IsActive()) OnClick_Cancel();
  co_return true;
}

void UIPanel_PlayerCustomizing::OnClick_Cancel() {
  PlayButtonSound();
  if (const auto cancel = _eventCancel) cancel();
  Hide();
}

void UIPanel_PlayerCustomizing::OnClick_Random() {
  PlayButtonSound();
  _customInfo.WearRandom(engine().random);
  RefreshParts();
}

void UIPanel_PlayerCustomizing::Step(int32_t line, int32_t step) {
  PlayButtonSound();
  // With two genders, both arrows do the same. SetGender refreshes the lines itself.
  if (line == kGenderLine) return SetGender(_gender == 1 ? 2 : 1);
  if (line == kColorLine)
    _customInfo.StepHairColor(step);
  else
    _customInfo.StepPart(static_cast<ECharPartsType>(line), step);
  RefreshParts();
}

void UIPanel_PlayerCustomizing::RefreshParts() {
  const auto label = [this](int32_t line, std::string text) {
    _custom_names.at(line)->GetComponentInChildren<Text>()->SetText(std::move(text));
  };
  label(kColorLine, TableManager::GetString(kFirstLineText, LetterOf(HairColors(), _customInfo._hair_color)));
  for (int32_t line = kColorLine + 1; line < kGenderLine; ++line) {
    const auto place = static_cast<ECharPartsType>(line);
    label(line, TableManager::GetString(kFirstLineText + line, LetterOf(HeroParts(place), _customInfo.Part(place))));
  }
  label(kGenderLine, TableManager::GetString(_gender == 1 ? 1033 /* Boy */ : 1034 /* Girl */));
  _portrait->Refresh(_customInfo.Keys());
}
