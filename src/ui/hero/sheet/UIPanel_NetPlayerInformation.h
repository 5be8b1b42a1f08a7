#pragma once
#include "ui/hero/sheet/UIPanel_WithHero.h"

struct DBGame_tb_player;

// A look at another player's hero. It shows only in the village: Init, then Show.
class UIPanel_NetPlayerInformation final : public UIPanel_WithHero {
 public:
  // Loads the window and shows an avatar of the scene, or the hero of a record.
  static void Open(Hero& avatar);
  static void Open(std::shared_ptr<DBGame_tb_player> player);

  // Fills it from a record, through a hero of its own that lives until the window hides.
  Task<bool> Init(std::shared_ptr<DBGame_tb_player> player);
  void Init(Hero* hero, const EquipMap* equips, std::function<void()> onHide = {});

  void Show() override;
  void Hide() override;
  void OnClick_Close();
  // Goes on to the hero's whole sheet.
  void OnClick_More();

  FIELDS(UIPanel_WithHero, _text_guild_name)

 private:
  Task<> CoShow(std::shared_ptr<DBGame_tb_player> player);

  Ref<Text> _text_guild_name;
};
