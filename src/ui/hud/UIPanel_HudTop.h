#pragma once
#include "ui/framework/UIPanel_Base.h"

class UIHUD_Amount;
class UIHUD_Experience;

// The bar over full screens: the hero's level and what there is to pay with. It keeps its numbers current.
class UIPanel_HudTop final : public UIPanel_Base {
 public:
  // None before it has been loaded.
  static UIPanel_HudTop* _Instance();

  void Show() override;
  // Shows it in a form, or hides it; nothing if it is so already.
  void Show(ETopBar form);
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

  // Each leads to what the shop has of it.
  void OnClick_GoldPlus();
  void OnClick_SoulStonePlus();
  void OnClick_StageTicketPlus();
  void OnClick_MopupTicketPlus() { OnClick_StageTicketPlus(); }
  void OnClick_Option();

  void ListFields(engine::FieldList& fields) override;

 private:
  void Refresh();
  void ShowOnly(std::initializer_list<Ref<Component>> groups);

  Ref<UIHUD_Experience> expObject;
  Ref<UIHUD_Amount> soulObject, goldObject, stageTicketObject, mopupTicketObject, raidStoneObject;
  ETopBar _form = ETopBar::None;
  Job<> _polling;
};
