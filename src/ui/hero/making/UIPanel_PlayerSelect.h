#pragma once
#include "ui/framework/UIPanel_Base.h"

struct DBGame_tb_player;

// One place of the list of heroes: a hero, or room for one.
class UIPlayerSelectItem final : public Component {
 public:
  std::shared_ptr<DBGame_tb_player> _player;  // none in an empty place
};

// The account's heroes, to choose from. It only shows them: the opener says what follows.
class UIPanel_PlayerSelect final : public UIPanel_Base {
 public:
  std::function<void(UIPlayerSelectItem&)> eventEnter;
  std::function<void()> eventNewPlayer, eventDeleteFinished;
};
