/*
 * Shows two texts of terms and waits until every box is ticked. A routine started with the panel
 * polls the boxes and accepts by itself, while the button offers the same step by hand; both end
 * in OnClick_AgreeTerms, where the flag `agree` lets only the first one through. Refusing hides
 * the panel, logs out and loads the Logo scene.
 */
#include "ui/settings/UIPanel_Agreement.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "data/tables/TableManager.h"
#include "engine/assets/Assets.h"
#include "game/commands/account/AccountCommands.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_Agreement);
OPERATIONS(UIPanel_Agreement, OnClick_AgreeTerms, OnClick_DontAgreeTerms);

// Reads the first or second text in the player's language, or else in English.
static std::string ReadTerms(engine::Assets& assets, int32_t number) {
  // A language that isn't listed here, English among them, reads the "foreign" text. The names
  // build paths such as "Terms/kor_1".
  static const std::map<ELanguage, std::string> kNames{{ELanguage::Korean, "kor"},
                                                       {ELanguage::Japanese, "jap"},
                                                       {ELanguage::Chinese_Simplified, "cha_s"},
                                                       {ELanguage::Chinese_Traditional, "cha_t"}};
  const auto read = [&](const std::string& name) {
    return assets.LoadNow<engine::Bytes>(engine::Format("Terms/{0}_{1}", name, number));
  };
  const auto own = kNames.find(TableManager::pLanguageType());
  auto text = own == kNames.end() ? nullptr : read(own->second);
  // Reached both when the language has no name of its own and when its text didn't load. If this
  // one is missing too, the result is an empty string.
  if (!text) text = read("foreign");
  return text ? std::string(text->begin(), text->end()) : "";
}

void UIPanel_Agreement::OnStarted() {
  for (const auto& box : _toggle_term_agree_1)
    box->changed.Add(Bind(this, [this](bool) { _btn_term_agree->interactable = CheckAgreement(); }));
  SetTerm();
  _btn_term_agree->interactable = false;
  Analytics::LogEvent("show_agreement");
  StartRoutine(COCheckTerm());
}

void UIPanel_Agreement::SetTerm() {
  _text_type_1_1->SetText(ReadTerms(engine().Get<engine::Assets>(), 1));
  _text_type_1_2->SetText(ReadTerms(engine().Get<engine::Assets>(), 2));
}

bool UIPanel_Agreement::CheckAgreement() const {
  // With no boxes in the list this is true, and the terms count as accepted at once.
  return std::ranges::all_of(_toggle_term_agree_1, [](const auto& box) { return box->IsOn(); });
}

Task<> UIPanel_Agreement::COCheckTerm() {
  while (!CheckAgreement()) co_await engine::Seconds(0.1);
  OnClick_AgreeTerms();
}

void UIPanel_Agreement::OnClick_AgreeTerms() {
  // The button and COCheckTerm can both arrive here; the exchange makes the later call return
  // before anything is sent or logged twice.
  if (std::exchange(agree, true)) return;
  PlayButtonSound();
  WebClientController::TermAgreement();
  Analytics::LogEvent("agreement_accept");
  Hide();
}

void UIPanel_Agreement::OnClick_DontAgreeTerms() {
  PlayButtonSound();
  Hide();
  AppInitializer::Instance().LogoutProcess();
  SceneController::LoadScene("Logo");
}
