/*
 * Turns the entries that a room sends into actions in the local scene. HandlerOf looks up a packet
 * type in kRoutes; the handler found there reads its fields by short keys and passes them to a
 * manager, an avatar or the message system. A missing manager, avatar or area is passed over
 * quietly, whereas a plan without rooms or an unknown door is thrown out as Malformed. The same
 * key can mean different things in different entries, so a key has to be read in the light of its
 * own handler.
 */
#include "game/party/messages/PacketHandlers.h"

#include "core/Messages.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/combat/areas/ColliderEntity_Trap.h"
#include "game/combat/hits/Blow.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

namespace NetRooms {
namespace {

using Entry = const RoomEntry&;

// ---- The run ----

void Parse_RP_SpawnInfo(Entry e) {
  // The result is dropped: the call is there so that whatever List demands of `po` is met before
  // the plan is handed on.
  e.List("po");
  // A single map among the rooms is enough to pass. An empty list fails as well, since none_of is
  // true for it.
  if (std::ranges::none_of(e.List("ro"), [](const Value& room) { return room.Map(); }))
    throw RoomEntry::Malformed("the plan has no rooms");
  DungeonSpawnInfo::Instance().ReadMessage(e.Whole());
}

void Parse_RP_MonsterSpawn_2(Entry e) {
  // Without a manager the fields are not read at all.
  if (MonsterManager* monsters = MonsterManager::Instance()) {
    monsters->SpawnMonster(e.Int("ky"), e.Text("id"), e.Amount("l"), e.Room("r").pID(), e.Float("x"), e.Int("d"),
                           e.Bool("s"), e.Text("sk"), e.Bool("sa"));
  }
}

void ParsePacket_Monster_AddMonster(Entry e) { Handler::Broadcast(Msg::OnAddedMonsterOnNet(e.Text("mid"))); }

// The three stage-clear entries change nothing themselves; they become messages, and the listeners
// do the rest.
void Parse_RP_StageClearAsk(Entry e) { Handler::Broadcast(Msg::OnStageClearAsked(e.Text("i"), e.Int("t"))); }

void Parse_RP_StageClearAnswer(Entry e) { Handler::Broadcast(Msg::OnStageClearAnswered(e.Text("i"), e.Int("t"))); }

void Parse_RP_StageClear(Entry e) { Handler::Broadcast(Msg::OnStageClearComplete(e.Bool("c"), e.Int("t"))); }

// The first in the list of bosses stands for the boss of the stage. Traps and poison clouds also
// use this as their test of whether there is a boss at all.
Monster* BossOfStage() {
  const MonsterManager* monsters = MonsterManager::Instance();
  return monsters && !monsters->pBosses().empty() ? monsters->pBosses().front().get() : nullptr;
}

// The whole party goes through the door that one of them has taken.
void Parse_RP_Door(Entry e) {
  constexpr float kBossDelay = 0.5f;
  const std::vector<Door*>& doors = e.Room("r").pDoors();
  const auto found = std::ranges::find(doors, e.Int("c"), &Door::pCellID);
  if (found == doors.end()) throw RoomEntry::Malformed("there is no such door");
  Door* door = *found;

  DungeonInfo& run = DungeonInfo::Instance();
  // If the run is already in the cell behind the door, the entry is a repeat. Say the door leads
  // to room 4, cell 2: the first entry sets 4 and 2 and moves everybody, and a second one for that
  // door ends here instead of sending them through again.
  if (run._roomId == door->pLinkedRoomID() && run._cellId == door->pLinkedCellID()) return;
  // The new place is noted before anybody moves, and the test for the boss room below relies on
  // it.
  run._roomId = door->pLinkedRoomID();
  run._cellId = door->pLinkedCellID();
  for (const Ref<NetPlayer>& avatar : NetPlayerManager::All()) avatar->DoDoor(door);
  if (Player* hero = Player::Instance()) hero->DoDoor(door);

  if (const Monster* boss = BossOfStage(); boss && boss->pRoomID() == run._roomId) {
    // Captures nothing, so it can still run when this function has long returned.
    const auto announce = [] { Handler::Broadcast(Msg::OnBossRoomEnter()); };
    // A boss has been found, so the manager exists and needs no test here.
    Engine::Current().scheduler.CallLater(MonsterManager::Instance(), kBossDelay, announce, 0, true);
  }
}

// ---- Avatars ----

NetPlayer* Sender(Entry e, std::string_view key = "i") {
  // `key` names the field with the connection id, which is `i` unless the caller says otherwise.
  // The answer is none for a connection without an avatar, so the callers test it.
  const NetPlayerManager* avatars = NetPlayerManager::Instance();
  return avatars ? avatars->GetNetPlayer(e.Text(key)) : nullptr;
}

void Parse_RP_PortalIcon(Entry e) {
  if (NetPlayer* avatar = Sender(e)) avatar->ShowPortalIcon(e.Bool("s"));
}

void Parse_RP_InteractionIcon(Entry e) {
  if (NetPlayer* avatar = Sender(e)) avatar->ShowInteractionIcon(e.Bool("s"));
}

void Parse_RP_Skill(Entry e) {
  // The arguments are read only once the avatar is found; an entry from somebody without an avatar
  // has no effect.
  if (NetPlayer* avatar = Sender(e)) avatar->DoSkill(e.Int("k"), e.Int("d"), e.Bool("c"), e.Float("a"));
}

void Parse_RP_Skill_Cancel(Entry e) {
  // Here `c` holds the connection id, whereas in a skill entry the same key is the flag for a
  // skill that was cut short.
  if (NetPlayer* avatar = Sender(e, "c")) avatar->CancelSkill();
}

// Who slips away from his double stays faintly visible to his own team.
void Parse_RP_Skill_TheOtherSelf(Entry e) {
  NetPlayer* caster = Sender(e);
  if (!caster) return;
  BuffParameters summon;
  // The parameters are keyed by their index as text: `0`, `1` and so on, up to kMost - 1.
  for (size_t i = 0; i < BuffParameters::kMost; ++i) summon[i] = e.Float(std::to_string(i));
  const float seconds = e.Float("d");
  // Without a local hero nobody counts as a friend, and the second parameter of the disappearance
  // below is 0 instead of 0.7.
  const bool is_friend = Player::Instance() && Player::Instance()->pTeam() == caster->pTeam();

  CharacterBuffs& buffs = caster->pBuffs();
  buffs.Add({}, EBufType::Summon_TheOtherSelf, summon, caster);
  // An earlier disappearance is taken away first, so that the new one counts with its own time and
  // visibility and not beside the old one.
  buffs.Remove_WithType(EBufType::Bf_Disappear);
  buffs.Add({}, EBufType::Bf_Disappear, {seconds, is_friend ? 0.7f : 0}, caster);
}

// ---- Shots, obstacles and sounds ----

void Parse_RP_ProjectileDestroy(Entry e) {
  if (ProjectileManager* shots = ProjectileManager::Instance()) shots->Despawn(e.Text("i"));
}

// Lists the obstacles that the entry names, the newest first.
std::vector<ColliderEntity_Obstacle_Damage*> StruckObstacles(Entry e) {
  const int32_t key = e.Int("i");
  std::vector<ColliderEntity_Obstacle_Damage*> struck;
  // Several obstacles may bear the same key, so the search goes on after a match. The matches go
  // into a list of their own: the callers then do not walk the room's list, which a blow might
  // change under them.
  for (ColliderEntity* area : e.Room("r").pColliderEntities()) {
    auto* obstacle = dynamic_cast<ColliderEntity_Obstacle_Damage*>(area);
    // Inserting at the front turns the room's order round: matches A, B, C come out as C, B, A.
    if (obstacle && obstacle->pObstacleUniqueKey() == key) struck.insert(struck.begin(), obstacle);
  }
  return struck;
}

void Parse_RP_ColliderEntityDodge(Entry e) {
  for (auto* obstacle : StruckObstacles(e)) obstacle->ShowDodgeText();
}

void Parse_RP_Damage_ColliderEntity(Entry e) {
  // The fields are read again for each obstacle, and not at all when none bears the key.
  for (auto* obstacle : StruckObstacles(e)) obstacle->Damage(e.Amount("d"), e.As<prefab>("e"), e.Bool("s"));
}

// A negative volume counts as 0; there is no upper limit here. The two sound handlers differ only
// in the type that `s` is read as.
void Parse_RP_Sfx_1(Entry e) { Together::PlayHere(e.As<sound>("s"), std::max(e.Float("v"), 0.0f)); }

void Parse_RP_Sfx_2(Entry e) { Together::PlayHere(e.As<GameSound>("s"), std::max(e.Float("v"), 0.0f)); }

// ---- What bosses leave in their rooms ----

// The arguments have been read by the time that the area is taken from its pool.
template <class Area>
void SpawnHazard(const auto&... arguments) {
  // As the fields are read before this point, an entry that throws on one of them leaves no
  // half-made area behind. It also means that they are read even when there is no manager.
  if (ColliderEntityManager* areas = ColliderEntityManager::Instance())
    areas->Spawn<Area>(EEntityType::Monster).Init(arguments...);
}

template <class Area>
Area* FindHazard(Entry e) {
  const ColliderEntityManager* areas = ColliderEntityManager::Instance();
  // The cast gives none when the id belongs to another kind of area, so a storm's id can never set
  // off a trap.
  return areas ? dynamic_cast<Area*>(areas->GetColliderEntity(e.Text("i"))) : nullptr;
}

template <class Trap>
void LayTrap(Entry e) {
  // The two kinds of trap share one layout of fields and differ only in the type that is spawned.
  // Without a boss nothing is laid and nothing is read.
  if (BossOfStage()) SpawnHazard<Trap>(e.Text("i"), e.Room("r").pID(), e.Float("x"), e.Amount("d1"), e.Amount("d2"));
}

void Parse_RP_CreationistTrapElectric(Entry e) { LayTrap<ColliderEntity_TrapElectric>(e); }

void Parse_RP_CreationistTrapBurn(Entry e) { LayTrap<ColliderEntity_TrapFire>(e); }

void Parse_RP_CreationistTrapElectricExplosion(Entry e) {
  // Both have to be there: a trap that outlasts the boss list no longer explodes through this
  // entry.
  if (auto* trap = FindHazard<ColliderEntity_TrapElectric>(e); trap && BossOfStage()) trap->Explode();
}

void Parse_RP_CreationistPoisonCloud(Entry e) {
  if (!BossOfStage()) return;
  // `pp` comes as a whole number and is widened for Init, as is `t` of the sandstorm.
  SpawnHazard<ColliderEntity_PoisonCloud_2>(e.Text("i"), e.Room("r").pID(), e.Int("d"),
                                            static_cast<float>(e.Int("pp")));
}

void Parse_RP_MiraBloodSandStorm(Entry e) {
  // Unlike the traps and the cloud, the storm asks for no boss and appears even while the list of
  // bosses is empty.
  SpawnHazard<ColliderEntity_Sandstorm>(e.Text("i"), e.Int("s"), e.Room("r").pID(), e.Float("x"),
                                        static_cast<float>(e.Int("t")));
}

void Parse_RP_MiraBloodSandStormDespawn(Entry e) {
  // Asks for the base type, so whatever area bears the id is removed, be it a sandstorm or not.
  if (auto* area = FindHazard<ColliderEntity>(e)) area->Despawn();
}

void Parse_RP_MiraBloodSandStormMove(Entry e) {
  // An entry for a storm that is already gone does nothing, and its movement is not read.
  if (auto* storm = FindHazard<ColliderEntity_Sandstorm>(e)) storm->Move(e.Int("d"), e.Float("s"), e.Float("x"));
}

// ---- Entries about a fighter ----

// Finds nobody: which fighter a room means by an id is for its transport to settle. Until then the entries below are
// only read.
Character* GetCharacter(int32_t /*room_id*/, EEntityType /*type*/, const std::string& /*id*/) { return nullptr; }

// A fighter is named by room, kind and id. The room is under `cr` by default, but the projectile
// and damage entries keep it under `r`.
Character* CasterOf(Entry e, std::string_view room = "cr") {
  return GetCharacter(e.Int(room), e.As<EEntityType>("ct"), e.Text("ci"));
}
Character* TargetOf(Entry e) { return GetCharacter(e.Int("tr"), e.As<EEntityType>("tt"), e.Text("ti")); }
// These entries carry no kind; it is fixed here, so that room and id are enough.
Character* MonsterOf(Entry e) { return GetCharacter(e.Int("r"), EEntityType::Monster, e.Text("i")); }

void Parse_RP_Damage_Skill(Entry e) { ShowSkillDamage(e, CasterOf(e), TargetOf(e)); }

void Parse_RP_CharacterDodge(Entry e) {
  const Msg::OnCharacterDodge dodge(e.As<EDodgeType>("d"), CasterOf(e), TargetOf(e));
  // The message goes out only with both fighters known, so a listener need not expect a null from
  // here.
  if (dodge._attacker && dodge._target) Handler::Broadcast(dodge);
}

void Parse_RP_Emoji(Entry e) {
  if (GetCharacter(0, EEntityType::NetPlayer, e.Text("i"))) e.Int("e");
}
void Parse_RP_Projectile(Entry e) {
  // These commas are operators: the fields are read strictly from left to right and their values
  // dropped. The handlers below that string several reads together work the same way.
  CasterOf(e, "r"), e.Text("i"), e.Int("k"), e.Int("d"), e.Float("x"), e.Float("y"), e.Bool("o");
}
void Parse_RP_Damage(Entry e) { CasterOf(e, "r"), e.Int("d"), e.Int("dt"), e.Float("dd"), e.Float("di"), e.Bool("s"); }
void Parse_RP_Buff(Entry e) { CasterOf(e), e.Bool("wc"); }
void Parse_RP_Buff_Remove(Entry e) { TargetOf(e); }
void Parse_RP_CharacterEffect(Entry e) { TargetOf(e), e.Int("e"), e.Int("b"), e.Bool("f"); }

void Parse_RP_MonsterDespawn(Entry e) { MonsterOf(e); }
void Parse_RP_MonsterRevive(Entry e) { MonsterOf(e), e.Bool("s"), e.Int("h"); }
void Parse_RP_MonsterChase(Entry e) { MonsterOf(e), e.Int("d"); }
void Parse_RP_MonsterSkill(Entry e) { MonsterOf(e), e.Int("s"), e.Int("d"); }
void Parse_RP_SpiderAppear(Entry e) { MonsterOf(e); }
void Parse_RP_SpiderDisappear(Entry e) { MonsterOf(e); }
void Parse_RP_BigBatJump(Entry e) { MonsterOf(e); }
void Parse_RP_BigBatFallingAtt(Entry e) { MonsterOf(e), e.Float("x"), e.Int("d"); }
void Parse_RP_FascinatorBlink(Entry e) { MonsterOf(e), e.Float("x"), e.Int("d"); }
void Parse_RP_BigEyeWarp(Entry e) { MonsterOf(e), e.Float("x"); }
void Parse_RP_ObserverFallAtt(Entry e) { MonsterOf(e), e.Float("x"), e.Int("d"); }
void Parse_RP_AssassinFallAtt(Entry e) { MonsterOf(e), e.Float("x"), e.Int("d"); }
void Parse_RP_NagarajaAppear(Entry e) { MonsterOf(e); }
void Parse_RP_NagarajaDisappear(Entry e) { MonsterOf(e); }
void Parse_RP_NagarajaLightning(Entry e) { MonsterOf(e); }
void Parse_RP_ChimeraJump(Entry e) { MonsterOf(e); }
void Parse_RP_BigGolemCannonry(Entry e) { MonsterOf(e); }
void Parse_RP_GhostLadyWarp(Entry e) { MonsterOf(e), e.Int("d"), e.Float("x"); }
void Parse_RP_DarkKnightKingBlack(Entry e) { MonsterOf(e); }

// A plain pair without a constructor, so that the table below can be built at compile time.
struct Route {
  PacketType type;
  PacketHandler handler;
};

// A handler in this namespace is reached through this table alone, so a new one needs a row here.
// The order of the rows does not matter as long as a type stands only once; of two rows with the
// same type the first would win.
constexpr Route kRoutes[] = {
    {PacketType::Monster_AddMonster, ParsePacket_Monster_AddMonster},
    {PacketType::SpawnInfo, Parse_RP_SpawnInfo},
    {PacketType::MonsterSpawn_2, Parse_RP_MonsterSpawn_2},
    {PacketType::Emoji, Parse_RP_Emoji},
    {PacketType::StageClearAsk, Parse_RP_StageClearAsk},
    {PacketType::StageClearAnswer, Parse_RP_StageClearAnswer},
    {PacketType::StageClear, Parse_RP_StageClear},
    {PacketType::Door, Parse_RP_Door},
    {PacketType::PortalIcon, Parse_RP_PortalIcon},
    {PacketType::InteractionIcon, Parse_RP_InteractionIcon},
    {PacketType::Skill_Theotherself, Parse_RP_Skill_TheOtherSelf},
    {PacketType::Skill, Parse_RP_Skill},
    {PacketType::skillCancel, Parse_RP_Skill_Cancel},
    {PacketType::Projectile, Parse_RP_Projectile},
    {PacketType::ProjectileDestroy, Parse_RP_ProjectileDestroy},
    {PacketType::CE_Dodge, Parse_RP_ColliderEntityDodge},
    {PacketType::BuffRemove, Parse_RP_Buff_Remove},
    {PacketType::Buff, Parse_RP_Buff},
    {PacketType::Damage, Parse_RP_Damage},
    {PacketType::Damage_skill, Parse_RP_Damage_Skill},
    {PacketType::Damage_CE, Parse_RP_Damage_ColliderEntity},
    {PacketType::Character_Dodge, Parse_RP_CharacterDodge},
    {PacketType::sound_1, Parse_RP_Sfx_1},
    {PacketType::sound_2, Parse_RP_Sfx_2},
    {PacketType::Character_Effect, Parse_RP_CharacterEffect},
    {PacketType::Monster_Despawn, Parse_RP_MonsterDespawn},
    {PacketType::Monster_Revive, Parse_RP_MonsterRevive},
    {PacketType::Monster_Chase, Parse_RP_MonsterChase},
    {PacketType::Monster_Skill, Parse_RP_MonsterSkill},
    {PacketType::Spider_Appear, Parse_RP_SpiderAppear},
    {PacketType::Spider_Disappear, Parse_RP_SpiderDisappear},
    {PacketType::BigBat_Jump, Parse_RP_BigBatJump},
    {PacketType::BigBat_FallingAtt, Parse_RP_BigBatFallingAtt},
    {PacketType::Fascinator_Blink, Parse_RP_FascinatorBlink},
    {PacketType::BigEye_Warp, Parse_RP_BigEyeWarp},
    {PacketType::Observer_FallAtt, Parse_RP_ObserverFallAtt},
    {PacketType::Assassin_FallAtt, Parse_RP_AssassinFallAtt},
    {PacketType::Nagaraja_Appear, Parse_RP_NagarajaAppear},
    {PacketType::Nagaraja_Disappear, Parse_RP_NagarajaDisappear},
    {PacketType::Nagaraja_Lightning, Parse_RP_NagarajaLightning},
    {PacketType::Chimera_Jump, Parse_RP_ChimeraJump},
    {PacketType::Creationist_TrapElectric, Parse_RP_CreationistTrapElectric},
    {PacketType::Creationist_TrapElectricExplosion, Parse_RP_CreationistTrapElectricExplosion},
    {PacketType::Creationist_TrapBurn, Parse_RP_CreationistTrapBurn},
    {PacketType::Creationist_PoisonCloud, Parse_RP_CreationistPoisonCloud},
    {PacketType::BigGolem_Cannonry, Parse_RP_BigGolemCannonry},
    {PacketType::Mirablood_Sandstorm, Parse_RP_MiraBloodSandStorm},
    {PacketType::Mirablood_Sandstorm_Despawn, Parse_RP_MiraBloodSandStormDespawn},
    {PacketType::Mirablood_Sandstorm_Move, Parse_RP_MiraBloodSandStormMove},
    {PacketType::GhostLady_Warp, Parse_RP_GhostLadyWarp},
    {PacketType::DarkKnightKing_BlackHoke, Parse_RP_DarkKnightKingBlack},
};

}  // namespace

PacketHandler HandlerOf(PacketType type) {
  const Route* route = std::ranges::find(kRoutes, type, &Route::type);
  // A type without a row gives null, which the caller has to test before calling.
  return route == std::end(kRoutes) ? nullptr : route->handler;
}

// Reads the whole blow before it looks at the target, so the fields are gone through even when
// nobody is struck. `caster` may be null and is handed on as a pointer; `target` is dereferenced
// and therefore tested first.
void ShowSkillDamage(const RoomEntry& e, Character* caster, Character* target) {
  // Designated initializers have to follow the order in which Blow declares its members, and the
  // fields are read in that same order. Moving a member there means moving its line here.
  const Blow blow{.damage = e.Int("d"),
                  .absorbed = e.Int("ab"),
                  .critical = ToldCritical(e.Int("c")),
                  .is_blocked = e.Bool("bl"),
                  .is_withstood = e.Bool("ws"),
                  .text = e.As<ECharacTextType>("dt"),
                  .text_seconds = e.Float("dd"),
                  .text_direction = e.Float("di"),
                  .effect = e.As<prefab>("e"),
                  .bone = e.As<ECharBoneType>("ep"),
                  .of_skill = e.As<sound>("s"),
                  .voice = e.As<GameSound>("s2"),
                  .thud = e.As<GameSound>("s3"),
                  .voice_volume = std::max(e.Float("s2v"), 0.0f),
                  .thud_volume = std::max(e.Float("s3v"), 0.0f)};
  if (target) ReplayBlow(caster, *target, blow);
}

}  // namespace NetRooms
