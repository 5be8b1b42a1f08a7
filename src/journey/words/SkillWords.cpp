/*
 * Sets up and watches fights in the room where the hero stands, through words that scripts can
 * call. One clears the room and lines up foes with plenty of health, others cast a skill or give
 * the hero a buff, and the rest wait until a foe has lost health or somebody carries a buff. They
 * share no state of their own: each looks the hero and room up again through one helper, so a hero
 * must already be in a stage.
 */
#include "app/camera/CameraManager.h"
#include "core/EnumName.h"
#include "core/GameOption.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "journey/Journey.h"

// Trying skills and buffs out in a stage.
namespace journey {

// Looks everything up anew on each call, so a condition that is polled throws Failure if the stage
// goes away meanwhile. Callers rely on the room check when they dereference FindRoom().
static Player& Fighter() {
  if (!Player::Instance() || !Player::Instance()->FindRoom() || !MonsterManager::Instance())
    throw Failure("the hero is in no stage");
  return *Player::Instance();
}

static EBufType BuffNamed(const std::string& name) {
  for (const auto* row : Table_Buff::_list)
    if (EnumName(row->_type) == name) return row->_type;
  throw Failure("there is no such buff");
}

// Puts the hero into the middle of an empty room, before a row of monsters that cannot be felled and hardly walk.
static void LineUpFoes(Journey& journey, Arguments arguments) {
  constexpr float kFirstPlace = 0.45f, kSpacing = 0.3f;
  constexpr int32_t kPlentyOfHp = 100000;
  const auto key = static_cast<int32_t>(arguments.Number());
  const auto count = static_cast<int32_t>(arguments.Number());
  GameOption::Instance()._isAutoBattle = false;
  journey.Until("the hero to stand still", [] { return Fighter().IsIdle(); });

  const MapRoom& room = *Fighter().FindRoom();
  // Goes over a copy, so that the loop holds even if Despawn changes the room's own list.
  for (Monster* monster : std::vector(room.pMonsters())) monster->Despawn();
  const float middle = (room.pLeft() + room.pRight()) / 2;
  const int32_t roomID = room.pID();
  Fighter().SetPos(middle, room.GetPos_Bottom());
  Fighter().SetDirection(1);
  CameraManager::Instance()->ViewStandardStairs();
  CameraManager::Instance()->FollowPlayer(false);

  for (int32_t i = 0; i < count; ++i) {
    // With the middle at 10, three foes stand at 10.45, 10.75 and 11.05, all to the hero's right,
    // where it has been turned.
    const float x = middle + kFirstPlace + kSpacing * static_cast<float>(i);
    const auto spawning = MonsterManager::Instance()->Spawn(key, 1, roomID, x, -1, true, {});
    journey.Until("a monster", [&] { return spawning.Done(); });
    const engine::Ref<Monster> foe = spawning.Result().value_or(nullptr);
    if (!foe) throw Failure("there is no such monster");
    CharacterStatus& status = foe->pStatus();
    // Both values are set together so that a foe starts at full health; WaitForHurtFoe looks for
    // one below its maximum.
    status._hp = status._hp_max = kPlentyOfHp;
    status._move_speed = 0;
    foe->SetPos(x, foe->GetPosV2().y);
  }
  journey.Until("the monsters to arrive",
                [] { return std::ranges::none_of(Fighter().FindRoom()->pMonsters(), &Monster::IsDied_EnterPortal); });
}

// The hero need not have learned the skill, and has the mana for it.
static void CastSkill(Journey& journey, Arguments key) {
  const auto skill = std::make_shared<SkillInfo>(static_cast<int32_t>(key.Number()));
  Fighter().pHeroStatus()->MaxMp();
  Fighter().SkillProcess(skill);
  // The skill object given to SkillProcess is the one watched here, so an earlier cast can't end
  // the wait.
  journey.Until("the cast to begin", [&] { return skill->_remainTime > 0; });
}

static void WaitForHurtFoe(Journey& journey, Arguments) {
  journey.Until("a monster to be hurt", [] {
    return std::ranges::any_of(Fighter().FindRoom()->pMonsters(),
                               [](const Monster* foe) { return !foe->pStatus().pIsHpMax(); });
  });
}

static void WaitForBuff(Journey& journey, Arguments name) {
  // Resolved before the wait, so that an unknown name fails at once.
  const EBufType type = BuffNamed(name.Word());
  journey.Until("somebody to have that buff", [&] {
    return std::ranges::any_of(Fighter().FindRoom()->pCharacters(),
                               [&](const Character* one) { return one->pBuffs().HasBuff(type); });
  });
}

static void GiveHeroBuff(Journey&, Arguments arguments) {
  const EBufType type = BuffNamed(arguments.Word());
  BuffParameters parameters;
  // Numbers fill the parameters in order and may be left out: after the name, "5 2" sets the first
  // two and leaves the others as they were constructed.
  for (size_t i = 0; i < BuffParameters::kMost && !arguments.IsEmpty(); ++i)
    parameters[i] = static_cast<float>(arguments.Number());
  Fighter().pBuffs().Add({}, type, parameters, &Fighter());
}

AT_START {
  AddWord("foes", LineUpFoes);
  AddWord("cast", CastSkill);
  AddWord("foe-hurt", WaitForHurtFoe);
  AddWord("buffed", WaitForBuff);
  AddWord("buff", GiveHeroBuff);
}

}  // namespace journey
