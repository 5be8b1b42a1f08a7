#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait.h"

struct DBGame_tb_player;

// One place of the list of heroes: a hero, or room for one.
class UIPlayerSelectItem final : public Component {
 public:
  std::shared_ptr<DBGame_tb_player> _player;  // none in an empty place
  bool is_empty_slot = false;                 // that the account owns; any other would have to be bought
  std::function<void()> eventDelete, eventCreateNew;
  std::function<void(UIPlayerSelectItem&)> eventEnter;

  void OnClick_Select();
  void OnClick_NewPlayer();
  void Click_Delete();

  void OnStarted() override;
  void OnFixedStep() override;
  FIELDS(Component, text_my_soul, player_status_wrapper, wrapper_new_player_buy, wrapper_new_player_free, text_name,
         text_level, text_stat, _uiPortrait)

 private:
  Task<> CoAskToDelete();

  Ref<Text> text_my_soul, text_name, text_level, text_stat;
  Ref<SceneObject> player_status_wrapper, wrapper_new_player_buy, wrapper_new_player_free;
  Ref<UIPortrait> _uiPortrait;
  int64_t _cash = 0;  // as shown
};

// The account's heroes, to choose from. It only shows them: the opener says what follows.
class UIPanel_PlayerSelect final : public UIPanel_Base {
 public:
  std::function<void(UIPlayerSelectItem&)> eventEnter;
  std::function<void()> eventNewPlayer, eventDeleteFinished;

  void Show() override;
  void OnClick_EnterToVill();
  void OnClick_GoToLogo();
  void ShowPage();

  FIELDS(UIPanel_Base, grid, _pages, _text_page, _btn_previous, _btn_next, _btn_enter, prefabScrollItem)

 private:
  void UpdateCharacterList();
  void InsertButton_AddCharacter(bool is_empty_slot);
  UIPlayerSelectItem& AddItem();
  UIPlayerSelectItem* ItemInView() const;

  Ref<SceneObject> grid;
  Ref<PageView> _pages;
  Ref<Text> _text_page;
  Ref<Button> _btn_previous, _btn_next, _btn_enter;
  Ref<SceneObject> prefabScrollItem;
};
