#pragma once
#include "ui/framework/UIPanel_Base.h"

// The bar over full screens: the hero's level and what there is to pay with. It keeps its numbers current.
class UIPanel_HudTop final : public UIPanel_Base {
 public:
  // None before it has been loaded.
  static UIPanel_HudTop* _Instance();

  void Show() override;
  // Experience, soul stones and gold: what Show begins with.
  void ShowNormal();
  // The tickets for entering and for mopping up.
  void ShowTicketOnly();
  // Soul stones and raid stones.
  void ShowRaid();

  void SetCurrentExp();
  void SetCurrentSoul();
  void SetCurrentGold();
  void SetCurrentStageTicket();
  void SetCurrentMopupTicket();
  void SetCurrentRaidStoneTicket();

  void OpenCashShop();
  void OnClick_Option();

  FIELDS(UIPanel_Base, _slider_exp, _text_player_exp, _text_player_level, _textSoul_stone, _textGold, _textStageTicket,
         _textMopupTicket, _textRaidStone, expObject, soulObject, goldObject, stageTicketObject, mopupTicketObject,
         raidStoneObject)

 private:
  void Refresh();
  void ShowOnly(std::initializer_list<Ref<SceneObject>> groups);

  Ref<Image> _slider_exp;
  Ref<Text> _text_player_exp, _text_player_level, _textSoul_stone, _textGold;
  Ref<Text> _textStageTicket, _textMopupTicket, _textRaidStone;
  Ref<SceneObject> expObject, soulObject, goldObject, stageTicketObject, mopupTicketObject, raidStoneObject;
};
