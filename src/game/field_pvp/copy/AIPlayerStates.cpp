/*
 * Builds the copy of a rival from its record and carries out its casts and its reactions to blows.
 * Where a player would choose, the skill or the side is drawn at random before the shared hero
 * state takes over. The copy is built by a coroutine that outlasts the Enter state, so the copy
 * already stands in Idle while its looks are loading.
 */
#include "game/field_pvp/copy/AIPlayerStates.h"

#include "app/camera/SpriteOrderLayer.h"
#include "core/EditorDebug.h"
#include "data/lookups/Guild.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/map/Lantern.h"
#include "records/Guild.h"
#include "records/Player.h"

using namespace engine;

static AIPlayer& CopyOf(const Component& state) { return *state.GetComponent<AIPlayer>(); }

static float DrawSide(Random& random) { return random.Range(0, 2) == 0 ? 1 : -1; }

// ---- Enter ----

void AIPlayerState_Enter::Enter(const StateParameters&) {
  // The job is kept on the copy and not in this state, which is left on the next line. That way
  // Despawn can still stop it.
  CopyOf(*this)._entered = Start(CreatePlayer());
  Go(EPlayerState::Idle);
}

Task<> AIPlayerState_Enter::CreatePlayer() {
  constexpr int32_t kHeroRow = 1;
  AIPlayer& copy = CopyOf(*this);
  // Holds its own share of the record, which therefore stays alive across the wait for the skin.
  const std::shared_ptr<DBGame_tb_player> record = copy._player_data;
  copy.SetEquips(ItemTool::GetEquips(*record), false);
  const HeroSetUp::Equips worn = HeroSetUp::WornItems(copy.pEquips());
  copy.pBuffs().Clear();
  copy.pHeroStatus()->Init(record->name, kHeroRow, record->GetDBStat(), worn);
  copy._customizingKeys = record->GetDeco();
  co_await copy.WearSkinItem(record->skin_id);
  copy.SetZOrder(0);
  copy.SetSortingLayerAndOrder(SpriteOrderLayer::Player, 0);

  HeroSetUp::AddEquipBuffs(copy, worn);
  HeroSetUp::AddSavedBuffs(copy, *record);
  AddGuildBuffs(*record);
  copy.RefreshPassiveAllSkills();
  HeroSetUp::AddPerkBuffs(copy);
  // Comes after the buffs, so that the status counts them. MaxHp and MaxMp follow it for the same
  // reason: they need the final maxima.
  copy.RefreshStatus();
  copy.pHeroStatus()->MaxHp();
  copy.pHeroStatus()->MaxMp();
  Go(EPlayerState::Idle);
}

// A copy also has the speed that its player only gets in town.
void AIPlayerState_Enter::AddGuildBuffs(const DBGame_tb_player& record) {
  const DBGame_tb_guild_skill* speed = GuildSkillAtWork(EGuildSkill::Speed, record);
  if (!speed) return;
  for (const char* key : {HeroSetUp::kGuildSpeed, HeroSetUp::kGuildSpeedInTown}) {
    _hero->pBuffs().Add(
        key, EBufType::Bf_MoveSpeedRate,
        {static_cast<float>(speed->remain_sec), GuildSkillBonus(EGuildSkill::Speed, speed->skill_level)}, _hero);
  }
}

// ---- Skills ----

void AIPlayerState_Skill::Enter(const StateParameters&) {
  // Cleared first, so that the early ways out below leave no skill of an earlier cast behind.
  _skillInfo = nullptr;
  if (_hero->pBuffs().HasBuff(EBufType::Silence)) return Go(EPlayerState::Idle);
  std::shared_ptr<SkillInfo> skill = CopyOf(*this).SelectRandomSkill();
  if (!skill || !skill->_activeInfo) {
    EditorDebug::LogWarning(skill ? "No Active Skill Info" : "No Skill Info");
    return Go(EPlayerState::Idle);
  }
  // Measured for the skill drawn here, which need not be the one that ended the chase. With a
  // range of 3 and a gap of 5 the copy walks on; at a gap of 3 it casts.
  if (skill->_activeInfo->_range < _hero->Gap(Player::Instance())) return Go(EPlayerState::ChasePlayer);
  _skillInfo = std::move(skill);
  Cast();
}

void AIPlayerState_Skill::Exit() {
  HeroState_Skill::Exit();
  CopyOf(*this).ClearSelectedSkill();
}

float AIPlayerState_Skill::AttackSeconds() const {
  const auto weapon = HeroSetUp::WeaponAmong(HeroSetUp::WornItems(CopyOf(*this).pEquips()));
  return weapon ? weapon->GetAttSpeed() : 0;
}

void AIPlayerState_ShadowMove::Enter(const StateParameters& parameters) {
  // Drawn before the shared Enter runs, which may already ask for Direction(). The side then stays
  // the same for the whole move.
  _direction = DrawSide(engine().random);
  HeroState_ShadowMove::Enter(parameters);
}

// ---- Blows ----

void AIPlayerState_ControlCC::Enter(const StateParameters& parameters) {
  // As with ShadowMove, the side must be settled before the shared Enter.
  _direction = DrawSide(engine().random);
  HeroState_ControlCC::Enter(parameters);
}

void AIPlayerState_Die::Enter(const StateParameters&) {
  CharacterBuffs& buffs = _hero->pBuffs();
  buffs.Remove_Debuffs();
  // The pull of a black hole is removed by its type, in addition to the debuffs.
  buffs.Remove_WithType(EBufType::PulledByBlackHole);
  _hero->PlayAnim(ECharacterAnimType::Die, true);
  // Nothing here leads to another state, and the copy's own handlers for blows refuse to act while
  // it is dead, so it lies there until something outside moves it on or despawns it.
  buffs.OnOwnerDied();
  EditorDebug::Log("AI PLAYER [" + object().name + "] is dead.");
}

void AIPlayerState_Die::Exit() {
  HeroState::Exit();
  if (Lantern* lantern = Lantern::Instance()) lantern->StopLanternConsume(false);
}
