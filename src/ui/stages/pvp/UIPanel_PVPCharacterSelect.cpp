/*
 * Runs a timed choice of a fighter. Opening the panel puts faces on the buttons, starts a visible
 * countdown and a separate automatic confirmation, and preselects the first fighter. A click ends
 * in SetCharacter, which remembers the table row and redraws the picture, texts, numbers and skill
 * icons from it. OnClick_OK, reached by the button or by the timeout, stops both timers, locks the
 * buttons and hands the remembered row to the callback.
 */
#include "ui/stages/pvp/UIPanel_PVPCharacterSelect.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/SceneController.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "game/party/NetPlayerClient.h"
#include "tables/Skill.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_PVPCharacterSelect);
OPERATIONS(UIPanel_PVPCharacterSelect, OnClick_Character, OnClick_OK, OnClick_Cancel);

static constexpr int32_t kSecondsToPick = 15;
static constexpr sound kPVP_Character_Selected{247000};

void UIPanel_PVPCharacterSelect::Show() {
  UIPanel_Base::Show();
  SetButtonInteraction(true);
  // The key moves on even when its row is missing, so the buttons after a gap still get their own
  // faces.
  for (int32_t key = 1; const auto& button : _characters)
    if (const Fighter* fighter = Table_FriendlyPVP_Character::GetItem(key++))
      button->FindDeep("Face")->GetComponent<Image>()->SetSprite(
          ResourceManager::Instance().LoadSprite(fighter->_skin_id));
  _pick_by_itself.Stop();
  // The label shows 15 down to 0, which is sixteen values of one second each. The pick therefore
  // comes after 16 seconds, when the 0 has had its full second.
  _pick_by_itself = engine().scheduler.CallLater(
      this, kSecondsToPick + 1, [this] { OnClick_OK(); }, 0, true);
  StopTimer();
  _timer = StartRoutine(CoStartTimer());
  // When the panel reopens with fighter 1 still remembered, this only moves the highlight, because
  // SetCharacter skips a row it already holds.
  OnClick_Character(1);
}

Task<> UIPanel_PVPCharacterSelect::CoStartTimer() {
  for (int32_t left = kSecondsToPick; left >= 0; --left) {
    const std::string label =
        engine::Format("<size=64>{0}</size>  {1}", left, TableManager::GetString(656 /* Ready */));
    _btn_ok->GetComponentInChildren<Text>()->SetText(label);
    // Sounds five times, at 4, 3, 2, 1 and 0.
    if (left < 5) PlayUISound(sound::PVP_CountDown);
    co_await engine::RealSeconds(1);
  }
}

void UIPanel_PVPCharacterSelect::OnClick_Character(int32_t key) {
  PlayButtonSound();
  for (int32_t each = 1; const auto& button : _characters) button->Child(0)->SetActive(each++ == key);
  SetCharacter(key);
}

void UIPanel_PVPCharacterSelect::SetCharacter(int32_t key) {
  const Fighter* fighter = RowOf<Table_FriendlyPVP_Character>(key);
  // An unknown key returns before the exchange and so keeps the earlier choice. A known one is
  // stored first and then compared, so clicking the same fighter again does not restart the
  // animations.
  if (!fighter || std::exchange(_selected_row, fighter) == fighter) return;
  ResourceManager& resources = ResourceManager::Instance();
  SceneObject& picture = _painting->object();
  _painting->SetSprite(resources.LoadSprite(fighter->_skin_id));
  picture.SetLocalScale({static_cast<float>(fighter->_scale_x), 1, 1});
  RevealPainting(0.35f);
  KillTweens(picture);
  LocalMoveXTo(picture, 0, 0.35f).From(25).With(Ease::OutQuart).RealTime();

  _text_name->SetText(TableManager::GetString(fighter->_introduction));
  _text_desc->SetText(TableManager::GetItemDesc(fighter->_item_id));
  ShowNumbers(*fighter);
  // Bounded by both lists, so neither is read past its end. A skill id without a table row hides
  // its icon.
  for (size_t i = 0; i < _skill_icons.size() && i < fighter->_skills.size(); ++i) {
    const auto* skill = RowOf<Table_Skill_Base>(fighter->_skills[i]);
    _skill_icons[i]->object().SetActive(skill != nullptr);
    if (skill) _skill_icons[i]->SetSprite(resources.LoadSprite(skill->_icon));
  }
}

void UIPanel_PVPCharacterSelect::ShowNumbers(const Fighter& fighter) {
  const auto write = [](Text& label, int32_t name, int32_t value) {
    // The placeholders are swapped, so the name comes first: a value of 12 named STR reads "STR
    // 12".
    label.SetText(engine::Format("{1} {0}", value, TableManager::GetString(name)));
  };
  write(*_text_str, 657 /* STR */, fighter._str);
  write(*_text_dex, 658 /* DEX */, fighter._dex);
  write(*_text_int, 659 /* INT */, fighter._int);
  write(*_text_con, 660 /* CON */, fighter._con);
  write(*_text_wis, 661 /* WIS */, fighter._wis);
  write(*_text_luk, 662 /* LUK */, fighter._luk);
  // The table counts the lives beyond the first, hence the added one: 5000 points with _life 2
  // read "HP 5000 x 3".
  _text_total_hp->SetText(engine::Format("{2} {0} x {1}", PvpCharacterHp(fighter), fighter._life + 1,
                                         TableManager::GetString(663 /* HP */)));
}

void UIPanel_PVPCharacterSelect::RevealPainting(float seconds) {
  KillTweens(*_painting);
  // A dissolve of 1 is fully gone and 0 fully visible, so the tween from 1 to 0 brings the picture
  // in.
  const auto dissolve = [this](float gone) { _painting->effects.dissolve = gone; };
  engine::TweenValue<float>(_painting.get(), 1, 0, seconds, dissolve).With(Ease::OutQuart).RealTime();
}

void UIPanel_PVPCharacterSelect::OnClick_OK() {
  PlayButtonSound();
  StopTimer();
  // Without this, a pick made by hand would be confirmed a second time when the countdown runs
  // out.
  _pick_by_itself.Stop();
  SetButtonInteraction(false);
  PlayUISound(kPVP_Character_Selected);
  if (!_eventSelectPVPCharacter || !_selected_row) return Hide();
  RevealPainting(0.5f);
  const auto deliver = [this] {
    // The callback is emptied before it is called, so it cannot hear of the same pick twice. The
    // row was tested before scheduling and is never set back to null.
    if (const auto picked = std::exchange(_eventSelectPVPCharacter, nullptr)) picked(*_selected_row);
  };
  engine().scheduler.CallLater(this, 3, deliver, 0, true);
}

void UIPanel_PVPCharacterSelect::OnClick_Cancel() {
  PlayButtonSound();
  NetPlayerClient::Instance().Close(true);
  SceneController::LoadScene("WorldRegion");
}
