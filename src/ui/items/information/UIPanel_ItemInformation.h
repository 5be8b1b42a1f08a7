#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemButton.h"

class Hero;

// The page of an item: all that is known of it, and the buttons that fit where it lies. Most of them only pass the
// player's wish on to the screen that opened it.
class UIPanel_ItemInformation final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  // Shows the page in front of all panels.
  static void Open(Hero* owner, SlotType slotType, SlotPointer slot, ItemButtonHandler onBtn = {});
  // Fills it; call it after Show.
  void Init(Hero* owner, SlotType slotType, SlotPointer slot, ItemButtonHandler onBtn = {});
  void Refresh();
  void RefreshBottomMenuButtons();
  void Show() override;
  void Hide() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  SlotType pSlotType() const { return _slotType; }
  const SlotPointer& pSlot() const { return _slot; }

  void OnClick_Close(bool isSound = true);
  void OnClick_Wear() { Choose(EItemButtonType::Wear); }
  void OnClick_PutInnwarehouse() { Choose(EItemButtonType::PutWarehouse); }
  void OnClick_GetInnwarehouse() { Choose(EItemButtonType::GetWarehouse); }
  void OnClick_Buy() { Choose(EItemButtonType::Buy); }
  void OnClick_MailToSeller() { Choose(EItemButtonType::MailToSeller); }
  void OnClick_Sell() { Choose(EItemButtonType::Sell); }
  void OnClick_Regist() { Choose(EItemButtonType::Regist); }
  void OnClick_Take() { Choose(EItemButtonType::Take); }
  void OnClick_Clear();
  void OnClick_Discard();
  void OnClick_Use();
  void OnClick_Reinforce();
  void OnClick_GradeUp();
  void OnClick_LearnSkill();
  void OnClick_DropStage();
  void OnClick_ReleaseVested();
  // The soul stones that it takes to free the item of its binding.
  int32_t GetSoulForReleaseVested() const;

  // Lessons point at these.
  ScrollView* DetailsView() const { return _scroll.get(); }
  Ref<Button> _btn_wear;
  Ref<SceneObject> _btn_close, _btn_releaseVested, _btn_clear, _btn_PutInnWarehouse, _btn_GetInnWarehouse, _btn_buy,
      _btn_mail_to_seller, _btn_sell, _btn_discard, _btn_use, _btn_regist, _btn_take, _btn_drop_stage, _btn_reinforce,
      _btn_gradeUp, _btn_learnSkill;

  FIELDS(UIPanel_Base, _btn_wear, _btn_close, _btn_releaseVested, _btn_clear, _btn_PutInnWarehouse,
         _btn_GetInnWarehouse, _btn_buy, _btn_mail_to_seller, _btn_sell, _btn_discard, _btn_use, _btn_regist, _btn_take,
         _btn_drop_stage, _btn_reinforce, _btn_gradeUp, _btn_learnSkill, _text_item_name, _text_item_count,
         _text_item_type, _text_item_rarity, _text_item_vested, _upgradeNum, _rawimage_item_icon_back,
         _rawimage_item_icon, _img_upgrade, _icon_rune, _icon_class, _icon_material, _effect_ReleaseVested, _grades,
         _need_wrapper, _need_item_stat_wrapper, _need_title, _need_value, _need_item_stats, _details, _scroll,
         _buttons, _block, _set_icons, _set_icon, _line, _price_line)

 private:
  void UpdateHeader();
  void UpdateItemProperty();
  void UpdateNeedAvailable();
  void UpdateNeededStats(const Table_Item_Base::Values& row);
  void UpdateMainStat(const EquipInfo& equip);
  void UpdateOptions(const EquipInfo& equip);
  void UpdateRunes(const EquipInfo& equip);
  void UpdateLegendOption(const EquipInfo& equip);
  void UpdateLegendSet(const EquipInfo& equip);
  void UpdateSkillInfo();
  void UpdateItemInformationETC();
  void UpdateCount();
  void UpdateBonusHint(const Table_Item_Base::Values& row);
  void UpdatePrice();
  void FitDetails();
  void AddSkill(int32_t skillKey);
  // Adds a card with a heading and its lines to the details; nothing without lines.
  SceneObject* AddBlock(int32_t title, const std::vector<std::string>& lines);
  void AddLine(const Ref<Text>& kind, SceneObject& parent, std::string text);

  void ShowButtonsOfSlotType();
  void ShowBagButtons();
  void ShowSmithButton();
  void Choose(EItemButtonType button);
  void PassOn(EItemButtonType button);
  void AskToPassOn(std::string question, EItemButtonType button);
  void ReleaseVested(const ItemInfo& asked_about, int32_t price);
  template <class Bench>
  Task<> CoTakeToSmith(EUIPanelType type, void (Bench::*lay_down)(int32_t, bool));
  Task<> CoShowReleased();
  Task<> ShinyReleaseVested();

  Ref<Text> _text_item_name, _text_item_count, _text_item_type, _text_item_rarity, _text_item_vested, _upgradeNum;
  Ref<Image> _rawimage_item_icon_back, _rawimage_item_icon, _img_upgrade, _icon_rune, _icon_class;
  Ref<SceneObject> _icon_material, _effect_ReleaseVested;
  std::vector<Ref<SceneObject>> _grades;

  Ref<SceneObject> _need_wrapper, _need_item_stat_wrapper;  // why the hero cannot use it yet
  Ref<Text> _need_title, _need_value;
  std::vector<Ref<Text>> _need_item_stats;

  Ref<ScrollView> _scroll;
  Ref<SceneObject> _details, _buttons;
  Ref<SceneObject> _block, _set_icons, _set_icon;  // templates, like the lines
  Ref<Text> _line, _price_line;

  SlotType _slotType = SlotType::None;
  SlotPointer _slot;
  std::shared_ptr<ItemInfo> _item;  // what it held when it was shown
  ItemButtonHandler _onBtn;
};
