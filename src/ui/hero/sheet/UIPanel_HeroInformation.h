#pragma once
#include "core/Handler.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/hero/sheet/UIPanel_WithHero.h"
#include "ui/hero/sheet/UIPlayerInfo_Upgrade.h"
#include "ui/hero/sheet/UIPlayerStat.h"

class HeroStatus;

// The buttons by which points go to one stat.
class UIPanel_HeroInformation_StatButton final : public Component {
 public:
  Ref<SceneObject> _container, _gbj_Minus;
  Ref<Image> _gbj_1, _gbj_10;
  FIELDS(Component, _container, _gbj_1, _gbj_10, _gbj_Minus)
};

// The sheet of a hero, in three tabs: its looks, what it wears and its achievements; its numbers, and the points to
// spend on them; its permanent upgrades. Show it, then call Init.
class UIPanel_HeroInformation final : public UIPanel_WithHero, public ObserverSystem::Listener {
 public:
  enum class ETabType : int32_t { None, Base, Detail, Upgrade };

  // Fills it, and pauses the game. Without `equips` it shows what the player's own hero wears.
  void Init(Hero* hero, const EquipMap* equips = nullptr, std::function<void()> onHide = {});
  void Show() override;
  // Points that were not saved are taken back.
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnClick_Close();

  // ---- Tabs. Each handler expects its toggle to be on already. ----

  void OnTabBtn_Base() { OnTabBtn(ETabType::Base); }
  void OnTabBtn_Detail() { OnTabBtn(ETabType::Detail); }
  void OnTabBtn_Upgrade() { OnTabBtn(ETabType::Upgrade); }
  bool pIsShowDetail() const { return _gbjDetail->IsActive(); }
  bool pIsShowUpgrade() const { return _gbjUpgrade->IsActive(); }

  // ---- Spending points: they count for the hero at once, and for good when they are saved ----

  void OnClick_STR(int32_t points) { Allocate(_str, points); }
  void OnClick_INT(int32_t points) { Allocate(_int, points); }
  void OnClick_CON(int32_t points) { Allocate(_con, points); }
  void OnClick_WIS(int32_t points) { Allocate(_wis, points); }
  void OnClick_DEX(int32_t points) { Allocate(_dex, points); }
  void OnClick_LUK(int32_t points) { Allocate(_luk, points); }
  void OnClick_STR_1() { OnClick_STR(1); }
  void OnClick_INT_1() { OnClick_INT(1); }
  // Asks first, as the two that cancel do. The second of those also goes back to the first tab.
  void OnClick_Save();
  void OnClick_Cancel();
  void OnClick_Cancel_2();
  void Save();
  void Rollback();

  // ---- The picture and the introduction ----

  void OnBtnZoom();
  void OnBtnZoomOut();
  void OnClick_ShowSelfIntroduction();
  void OnClick_CloseSelfIntroduction();
  void OnClick_WriteSelfIntroduction();
  void OnClick_Share();

  // ---- Ways to other screens ----

  void OnClick_AddFriend();
  void OnClick_InvateParty();
  void OnClick_WriteMail();
  void OnClick_ShowGuild();
  void OnClick_Skills();
  void OnBtnSkin();
  void OnBtnPet();
  void OnBtnPetChange();
  void OnBtnAutoSkill();
  void OnClick_ShowChangeName();
  void OnClick_SoulAdd();
  void OnClick_GoldAdd();
  void OnClick_Tickets();
  void OnClick_QuestReward();
  void OnClick_ADsReward();

  // ---- For the tutorials ----

  // The first two steps lock the ways out, the second also the stat buttons; the third frees them.
  void Tutorial_Stat_Step_1();
  void Tutorial_Stat_Step_2();
  void Tutorial_Stat_Step_3();
  bool pIsBackButton() const { return _isBackButton; }
  void pIsBackButton(bool closes) { _isBackButton = closes; }

  bool _isBackButton = true;
  std::vector<Ref<Toggle>> _tabBtns;
  Ref<SceneObject> _gbjBase, _gbjDetail, _gbjUpgrade;
  Ref<SceneObject> TutorialStep1_HeroInfo, TutorialStep1_Archievement, TutorialStep2_Stat, TutorialStep2_Stat_Remains,
      TutorialStep2_Stat_StrAdd, TutorialStep2_Stat_IntAdd, TutorialStep2_Stat_Save, TutorialStep3_Upgrade,
      TutorialStep_Close;

  void OnCreated() override;
  void OnFrame() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(UIPanel_WithHero, _tabBtns, _gbjBase, _gbjDetail, _gbjUpgrade, TutorialStep1_HeroInfo,
         TutorialStep1_Archievement, TutorialStep2_Stat, TutorialStep2_Stat_Remains, TutorialStep2_Stat_StrAdd,
         TutorialStep2_Stat_IntAdd, TutorialStep2_Stat_Save, TutorialStep3_Upgrade, TutorialStep_Close, _zoom,
         _illustration, _zoomPortrait, _textSoul, _textGold, _player_stat, _playerinfo_upgrade, _self_introduction,
         _others_introduction, _input_selfintroduction, _popup_selfIntroduction, _btn_show_guild, btnChangeName,
         _stat_buttons, _gbj_remain_stat, _own_page, _gbj_stat_temp, _text_remain_stat, _btn_close, _btn_save,
         _btn_cancel, _btn_cancel_2, _btn_cancel_3, highlightImage, _plainImage, _btn_quest_gifts, _btn_film_gifts)

 private:
  // One of the six stats as the sheet has it.
  struct Stat {
    int32_t base = 0;  // with the points not yet saved
    int32_t add = 0;   // what equipment and buffs give on top
    int32_t inc = 0;   // the points not yet saved
  };
  struct StatKind;
  static std::span<const StatKind> StatKinds();

  void Close();
  void Refresh();
  void OnTabBtn(ETabType type);
  void ShowTab(ETabType type);
  void Open(EUIPanelType panel);
  void CloseZoom();
  void ShowIntroduction();
  void AskForIntroduction();
  void OnIntroductionSaved(const std::string& text);
  void SetWaysOutInteractable(bool on);

  void RefreshSheet();
  void UpdateText();
  void UpdateStatTexts(const StatKind& kind);
  void UpdateStatButtons();
  // Writes a line of the sheet: green above the value that it had at the last refresh, red below.
  void UpdateTextItem(std::string_view name, std::string display, float value);
  void Allocate(Stat& stat, int32_t points);
  void ShowPending(bool is_pending);
  bool HasUnsavedPoints() const;

  Ref<SceneObject> _zoom, _popup_selfIntroduction, btnChangeName;
  Ref<Image> _illustration;
  Ref<UIPortrait> _zoomPortrait;  // stands in for a skin without a picture
  Ref<Text> _textSoul, _textGold, _self_introduction, _others_introduction;
  Ref<TextInput> _input_selfintroduction;
  Ref<UIPlayerStat> _player_stat;
  Ref<UIPlayerInfo_Upgrade> _playerinfo_upgrade;
  Ref<Button> _btn_show_guild;

  std::vector<Ref<UIPanel_HeroInformation_StatButton>> _stat_buttons;  // in the order of StatKinds
  Ref<SceneObject> _gbj_remain_stat, _own_page;                        // only for the player's hero
  Ref<SceneObject> _gbj_stat_temp;                                     // only for another's
  Ref<Text> _text_remain_stat;
  Ref<Button> _btn_close, _btn_save, _btn_cancel, _btn_cancel_2, _btn_cancel_3;
  Ref<SceneObject> _btn_quest_gifts, _btn_film_gifts;
  engine::SpritePointer highlightImage, _plainImage;  // the buttons of the class's main stat, and of the others

  ETabType _tabType = ETabType::None;
  std::string _name;               // another player may leave, and still get letters
  int64_t _soul = -1, _gold = -1;  // as last written
  int32_t _remain_stat = 0;
  Stat _str, _int, _con, _wis, _dex, _luk;
  std::map<std::string, float, std::less<>> _stat_values;  // by the name of their text
};
