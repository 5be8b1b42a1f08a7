/*
 * Drives the boss bar from events and from polling. Entering a boss room leads to Show, which
 * picks the boss and fills in the parts; leaving the room or the death of a boss leads to Hide. In
 * between, OnFixedStep compares the boss's hit points with _hp, the number last written, and moves
 * the gauge when they differ. Init has to run first, since it registers for the events.
 */
#include "ui/hud/widgets/UIHUD_BossInfo.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/tables/TableManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/hud/AddFields.h"
#include "ui/hud/UIBuffIcons.h"
#include "ui/hud/widgets/UIHUD_Status.h"

REGISTER_COMPONENT(UIHUD_BossInfo);

Monster* UIHUD_BossInfo::FirstBoss() {
  const MonsterManager* monsters = MonsterManager::Instance();
  if (monsters && !monsters->pBosses().empty()) return monsters->pBosses().front().get();
  // One that has no class of its own fights like any monster, and is not in that list.
  const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
  if (!room) return nullptr;
  const auto found = std::ranges::find_if(room->pMonsters(), IsBoss);
  // A dead boss found in the room counts as none, so Show then leaves the bar as it is.
  return found == room->pMonsters().end() || (*found)->IsDied_EnterPortal() ? nullptr : *found;
}

bool UIHUD_BossInfo::IsBoss(const Character* character) {
  return character && character->pEntityType() == EEntityType::Monster &&
         static_cast<const Monster*>(character)->pStatus().MonsterType() == EMonsterType::Boss;
}

void UIHUD_BossInfo::ListFields(engine::FieldList& fields) {
  ADD_FIELDS(fields, _hpGauge, _buffIcons, _go_wrapper_total_damage, _text_boss_name, _text_boss_hp,
             _text_raid1_total_damage, _text_raid1_timer);
}

void UIHUD_BossInfo::Init() {
  for (const EType type :
       {EType::OnBossRoomEnter, EType::OnBossRoomExit, EType::OnCharacterDie, EType::OnRaid1DamageUpdate})
    ObserverSystem::Handler::RegListner(this, type);
  object().SetActive(false);
}

void UIHUD_BossInfo::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnRaid1DamageUpdate) return CountDamage();
  if (msg._type == EType::OnBossRoomEnter) return Show();
  if (msg._type == EType::OnBossRoomExit) return Hide();
  // Only OnCharacterDie is left here, as the other registered types have returned above; a further
  // type needs its own branch before this cast.
  if (IsBoss(msg.As<ObserverSystem::Msg::OnCharacterDie>()._character)) Hide();
}

void UIHUD_BossInfo::Show() {
  _boss = FirstBoss();
  if (!_boss) return;
  const DungeonInfo& run = DungeonInfo::Instance();
  auto* hero = HeroOrNull();
  MonsterStatus& status = _boss->pStatus();
  const bool is_first_look = run._raid_total_damage == 0;  // a hero who tries again has struck it before
  // Has to come before WriteHp, so that the bar opens with the raid's own hit points.
  if (run._dungeonID >= kRaidId && hero && hero->raid && is_first_look) status._hp = hero->raid->custom_hp;

  // Stops a fade-out that an earlier Hide may have left waiting, which could otherwise switch the
  // bar off after it has opened again.
  KillTweensOn(object());
  KillTweens(*_hpGauge);
  object().SetActive(true);
  SetAlpha(0, 1);
  if (status._tableInfo) _text_boss_name->SetText(TableManager::GetString(status._tableInfo->_name));
  _hpGauge->fill = WriteHp();
  _buffIcons->Show(_boss.get());
  _go_wrapper_total_damage->SetActive(run._dungeonEndType == EDungeonEndType::Raid1);
  _text_raid1_total_damage->SetText(engine::Format("{0:N0}", run._raid_total_damage));
}

void UIHUD_BossInfo::Hide() {
  if (!object().IsActive()) return;
  if (DungeonInfo::Instance()._dungeonID == kRaidId) return object().SetActive(false);
  SetAlpha(1, 0).Delay(1).OnEnd([this] { object().SetActive(false); });
}

engine::Tween UIHUD_BossInfo::SetAlpha(float alpha_start, float alpha_end) {
  return FadeTo(*GetComponent<CanvasGroup>(), alpha_end, 1).From(alpha_start).RealTime();
}

float UIHUD_BossInfo::WriteHp() {
  _hp = _boss->pStatus()._hp;
  const float share = ShareOfWhole(_hp, _boss->pStatus().pHpMax_Calculated());
  _text_boss_hp->SetText(engine::Format("{0:N0} / {1:0}%", _hp, share * 100));
  return share;
}

void UIHUD_BossInfo::OnFixedStep() {
  // WriteHp stores the new number in _hp, so the next step is idle until it changes again. The
  // text jumps at once, while the gauge takes 0.2 seconds to follow.
  if (!_boss || _boss->pStatus()._hp == _hp) return;
  KillTweens(*_hpGauge);
  TweenTo(*_hpGauge, &Image::fill, WriteHp(), 0.2f).With(Ease::OutCubic);
}

void UIHUD_BossInfo::OnFrame() {
  // A _raid_timer of 0 shows 29, one of 12 shows 17, and from 29 on the text stays at 0.
  if (_go_wrapper_total_damage->IsActive())
    _text_raid1_timer->SetText(std::to_string(std::clamp(29 - DungeonInfo::Instance()._raid_timer, 0, 30)));
}

void UIHUD_BossInfo::CountDamage() {
  _tween_total_damage.Kill();
  // Counts on from the number shown last, which the callback keeps in _cur_raid_total_damage: a
  // count from 1,000 to 5,000 that is cut off at 3,000 goes on from 3,000.
  _tween_total_damage = engine::TweenValue<int32_t>(
      this, _cur_raid_total_damage, DungeonInfo::Instance()._raid_total_damage, 0.5f, [this](int32_t damage) {
        _text_raid1_total_damage->SetText(engine::Format("{0:N0}", _cur_raid_total_damage = damage));
      });
}
