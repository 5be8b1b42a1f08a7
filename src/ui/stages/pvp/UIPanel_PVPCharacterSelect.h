#pragma once
#include "tables/Pvp.h"
#include "ui/framework/UIPanel_Base.h"

// Lets the player pick one of six ready-made fighters for a friendly duel. When the time is up it takes the one shown.
class UIPanel_PVPCharacterSelect final : public UIPanel_Base {
 public:
  using Fighter = Table_FriendlyPVP_Character::Values;

  // Hears of the pick once, three seconds after it was made. Without it the panel only hides.
  std::function<void(const Fighter&)> _eventSelectPVPCharacter;

  void Show() override;
  void StopTimer() { _timer.Stop(); }
  void SetCharacter(int32_t key);
  // The fighters' keys count from 1, as their buttons do.
  void OnClick_Character(int32_t key);
  void OnClick_OK();
  void OnClick_Cancel();

  FIELDS(UIPanel_Base, _painting, _btn_ok, _text_name, _text_str, _text_dex, _text_int, _text_con, _text_wis, _text_luk,
         _text_total_hp, _characters, _skill_icons, _text_desc)

 private:
  void ShowNumbers(const Fighter& fighter);
  void RevealPainting(float seconds);
  Task<> CoStartTimer();

  Ref<Image> _painting;
  Ref<SceneObject> _btn_ok;
  Ref<Text> _text_name, _text_str, _text_dex, _text_int, _text_con, _text_wis, _text_luk, _text_total_hp, _text_desc;
  std::vector<Ref<SceneObject>> _characters;  // the first child of each is its highlight
  std::vector<Ref<Image>> _skill_icons;
  const Fighter* _selected_row = nullptr;
  Job<> _timer, _pick_by_itself;
};
