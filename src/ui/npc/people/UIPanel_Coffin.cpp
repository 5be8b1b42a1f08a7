#include "data/tables/TableManager.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"

namespace {

// Knocking on it wakes the alchemist, whose patience wears thin.
class UIPanel_Coffin final : public UIPanel_NpcMenu {
 public:
  Task<> OnClick_Use() {
    NpcSounds::Touch();
    Hide();
    const auto alchemist = co_await UIManager::Instance()->GetPanel<UIPanel_NpcMenu>(EUIPanelType::Panel_Alchemist);
    if (!alchemist) co_return;
    alchemist->_custom_open_talk = Remark();
    alchemist->Show();
    alchemist->_custom_open_talk.clear();
    ++touch_count;
  }

  void OnClick_Close() override {
    NpcSounds::Touch();
    NpcTalk(GetNpcCloseDialogTalk(), ThenHide());
  }

 private:
  // Empty once she has given up.
  std::string Remark() const {
    struct Mood {
      int32_t below, first_text, last_text;
    };
    constexpr Mood kMoods[] = {{1, 743, 743} /* Oh. A visitor */,
                               {50, 744, 748} /* You again */,
                               {100, 750, 752} /* You do like this coffin */,
                               {150, 753, 755} /* I dream of your knocking */,
                               {300, 756, 756} /* Nobody's home */};
    for (const Mood& mood : kMoods)
      if (touch_count < mood.below)
        return TableManager::GetString(engine().random.RangeInclusive(mood.first_text, mood.last_text));
    return {};
  }

  int32_t touch_count = 0;
};
REGISTER_COMPONENT(UIPanel_Coffin);
OPERATIONS(UIPanel_Coffin, OnClick_Use);

}  // namespace
