#pragma once
#include "game/commands/Callbacks.h"
#include "ui/stages/StageWidgets.h"
#include "ui/stages/lobby/LobbyPages.h"

struct DBGame_tb_raid_store;

// One offer of an exchange: the good, its price, and the button that buys it.
class UILobbyGood : public Component {
 public:
  void UpdateTicketItem(std::shared_ptr<DBGame_tb_raid_store> good);
  void UpdateSoldOut();
  // Slides in after the delay, and first out if it is in sight. `fill` runs while it is not.
  void ShowAnim(float delay, std::function<void()> fill);
  void OnClick_Item();

  const std::shared_ptr<DBGame_tb_raid_store>& Good() const { return _good; }

  FIELDS(Component, _wrapper, _reward, _img_need_item_icon, _text_need_item_count, _grades, _text_reward_item_name,
         _btn_buy, _go_soldout)

 private:
  // Tells whether the good shows its grade in stars.
  virtual bool HasStars(int32_t item_id) const = 0;

  Ref<SceneObject> _wrapper, _btn_buy, _go_soldout;
  Ref<UIItemSlot> _reward;
  Ref<Image> _img_need_item_icon;
  Ref<Text> _text_need_item_count, _text_reward_item_name;
  std::vector<Ref<SceneObject>> _grades;
  std::shared_ptr<DBGame_tb_raid_store> _good;
};

// The store of a lobby. The server decides its stock, which is renewed for soul stones, or for nothing after a while.
class UILobbyExchange : public UILobbyPage {
 public:
  // What tells the stores of the raid and the league apart.
  struct Terms {
    using Done = WebClientController::Callback<bool>;
    int32_t currency, refresh_price;
    WebClientController::Records<DBGame_tb_raid_store> DBGame_tb_player::*stock;
    void (*load)(Done);
    void (*refresh)(Done);
    void (*buy)(int32_t id, Done);
    std::string (*countdown_text)(int32_t seconds);
  };

  void Show();
  void Buy(UILobbyGood& row);
  void OnClick_RefreshForce();
  void OnClick_RefreshForceFree();

  FIELDS(UILobbyPage, _goods, _rect_my_ticket, _img_ticket, _text_ticket, _text_refresh_need_item_count,
         _text_refresh_remainsec, _btn_refrehs_free, _btn_refrehs_nofree)

 protected:
  virtual Terms GetTerms() const = 0;

 private:
  const WebClientController::Records<DBGame_tb_raid_store>& Stock() const;
  void UpdateMyTicketCount();
  void RefreshItems();
  void Reroll();
  void ResetRefreshButtons();
  void OnBought(UILobbyGood& row, DBGame_tb_raid_store& good);
  Task<> CORefreshRemainSeconds(int32_t seconds);

  std::vector<Ref<UILobbyGood>> _goods;
  Ref<SceneObject> _rect_my_ticket;
  Ref<Image> _img_ticket;
  Ref<Text> _text_ticket, _text_refresh_need_item_count, _text_refresh_remainsec;
  Ref<Button> _btn_refrehs_free, _btn_refrehs_nofree;
  Job<> _countdown;
};
