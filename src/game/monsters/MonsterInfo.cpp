/*
 * Shows a monster's hit points above its head and lets the bar ease after the real value. Init
 * picks the bar by rank and takes the present hit points as its start; after that OnLateFrame
 * compares the status with the last value it saw, starts a flash on a loss and moves the fill.
 * Init must come first, since OnLateFrame does nothing without a monster and a bar.
 */
#include "game/monsters/MonsterInfo.h"

#include "engine/core/Engine.h"
#include "engine/graphics/SpriteRenderer.h"
#include "enums/Combat.h"
#include "game/monsters/Monster.h"
#include "ui/hud/UIBuffIcons.h"

using namespace engine;

REGISTER_COMPONENT(MonsterInfo);
REGISTER_COMPONENT(MonsterInfoCoutrol);

void MonsterInfoCoutrol::ListFields(FieldList& fields) {
  fields.AddAll("_hpBack, _hpBack_quest, _hpProgress, _buffIcons", _hpBack, _hpBack_quest, _hpProgress, _buffIcons);
}

void MonsterInfo::ListFields(FieldList& fields) { fields.AddAll("_normal, _elite", _normal, _elite); }

void MonsterInfo::Init(Monster& monster) {
  const MonsterStatus& status = monster.pStatus();
  const EMonsterType type = status.MonsterType();
  _monster = &monster;
  _control = type == EMonsterType::Boss ? nullptr : type == EMonsterType::Elite ? _elite : _normal;
  // Both go off before one is chosen, as this object may have served a monster of the other rank.
  _normal->object().SetActive(false);
  _elite->object().SetActive(false);
  if (!_control) return;

  // A little astray, so that the bars of a crowd do not hide each other.
  Random& random = engine().effect_random;
  const float height = monster.GetBoneWorldPos(ECharBoneType::Top).y - monster.GetPosV2().y;
  object().SetLocalPosition({});
  _control->object().SetLocalPosition({random.Range(-0.03f, 0.03f), height + random.Range(-0.05f, 0.05f)});
  _control->_hpBack->SetActive(!status.IsOfOwnQuest());
  _control->_hpBack_quest->SetActive(status.IsOfOwnQuest());
  _control->_buffIcons->Show(&monster);

  // The old flash has to end before the blink is cleared, or it would go on writing to the
  // material.
  _flash.Kill();
  _control->_hpProgress->material.blink = _control->_hpProgress->material.clip_right = 0;
  _target_hp = status._hp;
  _hp = static_cast<float>(status._hp);
  SetAlpha(1);
}

void MonsterInfo::SetAlpha(float alpha) {
  object().Visit<Renderer>(true, [alpha](Renderer& part) { return part.color.a = alpha, true; });
}

int32_t MonsterInfo::GetMonsterBaseKey() const {
  const auto* row = _monster ? _monster->pStatus()._tableInfo : nullptr;
  return row ? row->_key : 0;
}

// Of those that are whole only the ones that matter have a bar: in a crowd the others would hide them.
bool MonsterInfo::IsWorthShowing() const {
  const MonsterStatus& status = _monster->pStatus();
  return _control == _elite || status.IsOfOwnQuest() || !status.pIsHpMax();
}

void MonsterInfo::OnLateFrame() {
  if (!_monster || !_control) return;
  _control->object().SetActive(IsWorthShowing());
  const MonsterStatus& status = _monster->pStatus();
  // The target still holds the value of the last frame, so this must be asked before it is
  // overwritten. Healing moves the bar without a flash.
  if (status._hp < _target_hp) Flash();
  _target_hp = status._hp;
  if (_hp == static_cast<float>(_target_hp)) return;
  // A frame of 0.02 s covers 14% of the gap: from 100 towards 50 the bar goes to 93. The cap at 1
  // keeps a long frame from overshooting.
  _hp = std::lerp(_hp, static_cast<float>(_target_hp), std::min(engine().clock.frame_time * 7, 1.0f));
  _control->_hpProgress->material.clip_right = 1 - _hp / static_cast<float>(std::max(status.pHpMax_Calculated(), 1));
}

void MonsterInfo::Flash() {
  Material& fill = _control->_hpProgress->material;
  fill.blink = 1;
  _flash.Kill();
  _flash = TweenValue<float>(this, 1, 0, 0.25f, [&fill](float white) { fill.blink = white; }).Delay(0.25f).RealTime();
}
