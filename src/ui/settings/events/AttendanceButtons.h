#pragma once
#include "ui/framework/Widgets.h"

struct DBGame_tb_player;

// A day of a calendar. Each calendar has its own kind, which claims by its own command.
class UIAttendanceButton : public Component {
 public:
  // `level`: that the hero needs to claim it; 0 for none.
  virtual void Init(int32_t day, int32_t count, engine::SpritePointer icon, bool rewarded, bool rewardable,
                    int32_t level);
  virtual void OnClick() = 0;

  FIELDS(Component, _no, _item_text_value, _item_icon, _bg, _btn_take, _check, _redBg, _greenBg)

 protected:
  // Sends the command if this day can be claimed, and notes the claim in that record of the hero.
  template <class Record>
  void Claim(void (*command)(std::function<void(bool)>), std::shared_ptr<Record> DBGame_tb_player::*record);

  int32_t _level = 0;
  bool _rewarded = false, _rewardable = false;

 private:
  void ShowState(bool rewarded, bool rewardable);
  Task<> CoBlink(int32_t day);

  Ref<Text> _no, _item_text_value;
  Ref<Image> _item_icon, _bg;
  Ref<SceneObject> _btn_take, _check;
  Color _redBg, _greenBg;  // the tints of a day that is taken, and of one that is not
};
