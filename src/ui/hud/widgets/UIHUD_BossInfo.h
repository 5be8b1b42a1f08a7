#pragma once
#include "core/Handler.h"
#include "ui/framework/Widgets.h"

class Character;
class Monster;
class UIBuffIcons;

// The bar of the boss being fought, with its buffs; in a raid also the damage done and the seconds left.
class UIHUD_BossInfo final : public Component, public ObserverSystem::Listener {
 public:
  // The boss of the stage; none if there is none.
  static Monster* FirstBoss();
  static bool IsBoss(const Character* character);

  // Hides it until the hero enters a room with a boss.
  void Init();
  void Show();
  // Fades a second later.
  void Hide();
  // Fades all of it, in a second of real time.
  engine::Tween SetAlpha(float alpha_start, float alpha_end);

  void OnFrame() override;
  void OnFixedStep() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 private:
  // Writes the boss's hit points, and gives their share.
  float WriteHp();
  void CountDamage();

  Ref<Image> _hpGauge;
  Ref<UIBuffIcons> _buffIcons;
  Ref<SceneObject> _go_wrapper_total_damage;
  Ref<Text> _text_boss_name, _text_boss_hp, _text_raid1_total_damage, _text_raid1_timer;
  engine::Spawned<Monster> _boss;
  int32_t _hp = 0, _cur_raid_total_damage = 0;
  engine::Tween _tween_total_damage;
};
