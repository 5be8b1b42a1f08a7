#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "ui/framework/UIPanel_Base.h"

// The faces that the hero can show to the village. A button's place among its siblings is the number of its face.
class UIPanel_Emoji final : public UIPanel_Base {
 public:
  void OnStarted() override {
    for (const Ref<Button>& button : _buttons) {
      const auto number = static_cast<int32_t>(button->object().SiblingIndex());
      button->clicked.Add(Bind(this, [this, number] { OnClick_Item(number); }));
    }
  }

  void OnClick_Item(int32_t number) {
    Hide();
    if (Player* hero = Player::Instance()) hero->pUIHelper().SendEmoticon(number);
  }

  FIELDS(UIPanel_Base, _buttons)

 private:
  std::vector<Ref<Button>> _buttons;
};
REGISTER_COMPONENT(UIPanel_Emoji);
