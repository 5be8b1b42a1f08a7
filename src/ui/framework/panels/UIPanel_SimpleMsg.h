#pragma once
#include "ui/framework/UIPanel_Base.h"

// Short coloured messages, one below the other; the oldest line makes room for the next.
class UIPanel_SimpleMsg final : public UIPanel_Base {
 public:
  // Yellow unless a colour is given.
  void Show(std::string msg, std::optional<Color> text_color = {});

  void Show() override {}
  void Hide() override {}
  void OnCreated() override;
  FIELDS(UIPanel_Base, _texts)

 private:
  std::vector<Ref<CanvasGroup>> _texts;  // each with a text in it
  size_t _index = 0;
};
