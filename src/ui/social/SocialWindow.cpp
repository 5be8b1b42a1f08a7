/*
 * Closes the last open window found below a panel by clicking its cross, and switches nested
 * windows off along with their parent.
 */
#include "ui/social/SocialWindow.h"

REGISTER_COMPONENT(SocialWindow);

bool SocialWindow::CloseInnermost(const SceneObject& panel) {
  const auto open = panel.GetComponentsInChildren<SocialWindow>();
  if (open.empty()) return false;
  open.back()->object().FindDeep("Close")->GetComponent<Button>()->Click();
  return true;
}

void SocialWindow::OnDisabled() {
  if (object().Parent() && object().Parent()->GetComponentInParent<SocialWindow>()) object().SetActive(false);
}
