#pragma once
#include "ui/framework/Widgets.h"

// Two tiles of the shop's family that have no source of products: they show the item of key 0, and all that they are
// asked about their product is 0, false or empty.

// A tile for something that costs money. It asks before it passes a tap on.
class UICashItem : public Component {
 public:
  virtual void SetItem();
  virtual void OnClick();
  void SetInteractive(bool enable);
  bool IsItemValid() const { return true; }

  int32_t GetKey() const { return 0; }
  std::string GetProductId() const { return {}; }
  int32_t GetDiscountRate() const { return 0; }
  int32_t GetSoulStone() const { return 0; }
  int32_t GetBag() const { return 0; }
  int32_t GetCashTier() const { return 0; }
  int32_t GetGold() const { return 0; }
  int32_t GetGoldKey() const { return 0; }
  int32_t GetMaxBuyCount() const { return 0; }
  int32_t GetMaxBuyCountViaAccount() const { return 0; }
  int32_t GetPackage() const { return 0; }
  int32_t GetSubpackage() const { return 0; }
  bool GetIsEvent() const { return false; }
  bool GetIsSell() const { return false; }
  bool GetOnePlusOne() const { return false; }
  bool GetUseCheckRefund() const { return use_check_unable_refund; }

  std::function<void(UICashItem&)> eventClick;

  void OnStarted() override;
  FIELDS(Component, _icon, _text_name, _text_count, _text_price, _text_discount, use_check_unable_refund)

 private:
  void OnAnswered(bool confirmed, bool knows_it_is_final);

  Ref<Image> _icon;
  Ref<Text> _text_name, _text_count, _text_price, _text_discount;
  bool use_check_unable_refund = false;  // the player must tick that it cannot be returned
  std::vector<Ref<Button>> _buttons;
};

// A tile for a skin, on the background of its grade.
class UIGoldItem : public Component {
 public:
  virtual void UpdateInfo();
  void Refresh() { UpdateInfo(); }
  void OnClick() {}
  bool IsSoldOut() const { return false; }

  int32_t GetKey() const { return 0; }
  std::string GetProductID() const { return {}; }
  std::string GetDisplay() const { return {}; }
  int32_t GetNeedSoul() const { return 0; }
  int32_t GetNeedGold() const { return 0; }
  int32_t GetGold() const { return 0; }
  int32_t GetGoldKey() const { return 0; }
  int32_t GetBag() const { return 0; }
  int32_t GetSkinID() const { return 0; }
  int32_t GetItemId() const { return 0; }
  int32_t GetDiscountSoul() const { return 0; }
  int32_t GetDiscountRate() const { return 0; }
  int32_t GetItemCount() const { return 0; }
  int32_t GetListOrder() const { return 0; }
  int32_t GetMaxBuyCount() const { return 0; }
  int32_t GetNeedDuration() const { return 0; }
  int32_t GetPetID() const { return 0; }
  int32_t GetSubPackage() const { return 0; }
  bool GetIsEvent() const { return false; }
  bool GetIsSell() const { return false; }
  bool GetUseCheckRefund() const { return _use_check_unable_refund; }

  FIELDS(Component, _icon, _text_name, _text_price, _text_count, _soldout, _locked, _icon_soul, _icon_gold, _icon_new,
         _text_discount, _texBacks, _use_check_unable_refund)

 private:
  Ref<Image> _icon;
  Ref<Text> _text_name, _text_price, _text_count, _text_discount;
  Ref<SceneObject> _soldout, _locked, _icon_soul, _icon_gold, _icon_new;
  std::vector<engine::SpritePointer> _texBacks;  // from the best grade down
  bool _use_check_unable_refund = false;
};
