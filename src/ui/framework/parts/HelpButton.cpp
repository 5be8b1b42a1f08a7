#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/Widgets.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"

namespace {

// A "?" that explains what it stands beside.
class HelpButton final : public Component {
 public:
  void OnClick_Help() {
    PlayButtonSound();
    Start(UIPanel_ContentsInformation::ShowInformation(UIManager::Instance(), about, about + 1));
  }

  FIELDS(Component, about)

 private:
  int32_t about = 0;  // the key of its title, which the text follows
};

}  // namespace

REGISTER_COMPONENT(HelpButton);
OPERATIONS(HelpButton, OnClick_Help);
