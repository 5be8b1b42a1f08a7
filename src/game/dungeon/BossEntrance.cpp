/*
 * Plays the scene between the hero's arrival in a boss room and the start of the fight.
 * CoEnterBoss finds the living boss, looks up its scene in SceneOfBoss, waits until the hero is
 * through the door and holds him still while the scene runs. Each scene is a coroutine built from
 * the small helpers for fright, turning, moving and howling. Its tweens often run on beside its
 * waits, so the seconds in both have to fit together. Afterwards the hero is released, the boss's
 * AI is started unless the scene did so, and the boss music begins.
 */
#include "game/dungeon/BossEntrance.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Moves.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;

namespace {

// ---- What the scenes are made of ----

Player& TheVisitor() { return *Player::Instance(); }

void PlayEntranceSound(sound key) { GameSoundManager::Instance().PlaySFXWithTableNoTask(key); }
void PlayDetection() { GameSoundManager::Instance().PlaySFX(sound::Boss_Detected); }

void ShowFright(Character& who) {
  who.ShowEffectWithoutReturn(prefab::Effect_BossDetect, ECharBoneType::Head_Top, true);
}

// All heroes turn to the boss and take fright.
void MarkHeroes() {
  // The player's own hero comes first, then the other party members as they are seen on this
  // machine.
  std::vector<Hero*> heroes{&TheVisitor()};
  for (const auto& member : NetPlayerManager::All()) heroes.push_back(member.get());
  for (Hero* hero : heroes) {
    // Heroes face 1 and the boss faces -1 in these scenes, so the boss is expected on the side of
    // greater x.
    hero->SetDirection(1);
    ShowFright(*hero);
  }
}

void Startle() {
  MarkHeroes();
  PlayDetection();
}

void Confront(Monster& boss) {
  Startle();
  boss.SetDirection(-1);
}

// Moves the boss along the floor; the game master of a party tells each step.
Tween MoveBossTo(Monster& boss, float x, float seconds) {
  // The exact starting place goes out first, because the steps that follow are only differences
  // and would carry on any error in it.
  if (Together::IsGameMaster())
    Together::Tell(&RoomSender::AddPacket_Monster_SetPositionX, boss.pClientID(), boss.GetPosV2().x);
  // Remembers where the boss stood at the previous step. Going from 5.0 to 4.8 tells a step of
  // -0.2, and the next one counts from 4.8.
  return MoveXTo(boss.object(), x, seconds).OnStep([&boss, bossSyncX = boss.GetPosV2().x]() mutable {
    const float dx = boss.GetPosV2().x - std::exchange(bossSyncX, boss.GetPosV2().x);
    Together::TellStep(boss, dx);
  });
}

// Up and down again, in `seconds` each way.
void Hop(Character& who, float height, float seconds) {
  // Noted before the rise, so that the fall ends at the starting height. The whole hop lasts twice
  // `seconds`.
  const float ground = who.GetPosV2().y;
  MoveYTo(who.object(), ground + height, seconds).With(Ease::OutQuad).OnEnd([&who, ground, seconds] {
    MoveYTo(who.object(), ground, seconds).With(Ease::InQuad);
  });
}

void Howl(Monster& boss, sound key) {
  // A boss without an animator skips the movement, but the sound still plays.
  if (SkeletonRenderer* animator = boss.pAnimator()) animator->skeleton().Play("Enter", false);
  PlayEntranceSound(key);
}

float CellX(const Monster& boss, int32_t cell, bool isOverCheck = true) {
  return boss.Room()->GetCellPos(cell, isOverCheck).x;
}

// ---- The scenes ----

// The plain entrance, also of every boss who has none of its own.
Task<> CoEnterBoss_BigRat(Ref<Monster> boss) {
  Confront(*boss);
  co_await Seconds(0.5f);
}

Task<> CoEnterBoss_Spider(Ref<Monster> boss) {
  // The fight starts before the wait, which is why SceneOfBoss marks this scene as one that begins
  // it. The two must agree, or CoEnterBoss would start the AI a second time.
  boss->StartAI();
  Startle();
  co_await Seconds(1);
}

Task<> CoEnterBoss_Nagaraja(Ref<Monster> boss) {
  boss->StartAI();
  Startle();
  co_await Seconds(0.5f);
}

Task<> CoEnterBoss_BigBat(Ref<Monster> boss) {
  TheVisitor().SetDirection(1);
  // The sound comes alone at first, and the heroes take fright only after the bat has been active
  // for half a second. Startle would do both at once.
  PlayDetection();
  boss->StartAI();
  co_await Seconds(0.5f);
  MarkHeroes();
  co_await Seconds(1);
}

Task<> CoEnterBoss_KoboldWarrior(Ref<Monster> boss) {
  Confront(*boss);
  boss->PlayAnim(ECharacterAnimType::Skill, true, "skill31");
  // Not awaited: the slide lasts 0.7 seconds and the scene 0.5. OutQuart is fast at the start, so
  // by then the boss has covered about 99% of the way.
  MoveBossTo(*boss, CellX(*boss, 3), 0.7f).With(Ease::OutQuart);
  PlayEntranceSound(sound::Monster_Kobold_Enter);
  co_await Seconds(0.5f);
}

Task<> CoEnterBoss_Fascinator(Ref<Monster> boss) {
  boss->PlayAnim(ECharacterAnimType::Idle, true);
  co_await CoEnterBoss_BigRat(boss);
}

Task<> CoEnterBoss_BigEye(Ref<Monster> boss) {
  TheVisitor().SetDirection(1);
  PlayDetection();
  boss->SetDirection(-1);
  boss->PlayAnim(ECharacterAnimType::Skill, true, "skill2");
  co_await Seconds(1.3f);
  MarkHeroes();
  co_await Seconds(1.4f);
}

// Neither turns the boss nor starts its AI. CoEnterBoss does the latter once the scene is over.
Task<> CoEnterBoss_BigMouth(Ref<Monster>) {
  Startle();
  co_await Seconds(0.5f);
}

Task<> CoEnterBoss_Observer(Ref<Monster> boss) {
  Confront(*boss);
  boss->PlayAnim(ECharacterAnimType::Skill, true, "skill12");
  PlayEntranceSound(sound::Monster_Observer_Enter);
  co_await Seconds(2.6666f);
}

// Leaps at the heroes from the far end, and they jump back.
Task<> CoEnterBoss_Chimera(Ref<Monster> boss) {
  constexpr float kPushedBack = 0.6f;
  boss->SetDirection(-1);
  boss->SetPos(CellX(*boss, boss->Room()->pCellCount() - 2), boss->GetPosV2().y);
  // The move and the hop run together and both last 0.3 seconds, as the hop takes 0.15 each way.
  // The target is taken from the hero's place before he is pushed back.
  MoveBossTo(*boss, TheVisitor().GetPosV2().x + 0.2f, 0.3f);
  Hop(*boss, 0.3f, 0.15f);
  Startle();
  PlayEntranceSound(sound::Monster_Chimera_Enter);
  // Half of the leap: the boss is at its highest when the heroes begin to jump away.
  co_await Seconds(0.15f);

  const auto jump_back = [](Hero& hero) {
    // 0.1 seconds up and 0.1 down match the 0.2 of the move backwards, so the hero lands just as
    // he arrives.
    Hop(hero, 0.2f, 0.1f);
    return MoveXTo(hero.object(), hero.GetPosV2().x - kPushedBack, 0.2f);
  };
  // Only the player's own shift is reported to the party, and only once it is complete. The other
  // members are moved here just for the picture.
  jump_back(TheVisitor()).OnEnd([] {
    if (Together::IsOn()) Together::Room().AddPacket_Player_AdjustPositionX(-kPushedBack);
  });
  for (const auto& member : NetPlayerManager::All()) jump_back(*member);
  CameraManager::Instance()->FollowPlayer_PosX();
  // Follows for 0.25 seconds, a little longer than the jump of 0.2, so that the camera also
  // catches the place where the hero ends up.
  for (float curTime = 0; curTime < 0.25f; curTime += boss->engine().clock.frame_time) {
    co_await NextFrame();
    CameraManager::Instance()->FollowPlayer_PosX();
  }
}

Task<> CoEnterBoss_Creationist(Ref<Monster> boss) {
  ShowFright(*boss);
  boss->PlayAnim(ECharacterAnimType::Freeze, true);
  co_await CoEnterBoss_BigRat(boss);
}

// Drops from the ceiling.
Task<> CoEnterBoss_MiraBlood(Ref<Monster> boss) {
  co_await Seconds(1);
  Startle();
  // Awaited, so that the sound and the shake come with the landing. Without a room there is no
  // drop, but both still follow.
  if (const MapRoom* room = boss->Room())
    co_await MoveYTo(boss->object(), room->GetPos_Bottom(), 0.2f).With(Ease::OutCubic);
  GameSoundManager::Instance().PlaySFX(sound::Monster_MiraBlood_Landing);
  CameraManager::Instance()->Shake(1, 0.05f);
  co_await Seconds(2);
}

Task<> CoEnterBoss_SkeletonKing(Ref<Monster> boss) {
  Confront(*boss);
  boss->PlayAnim(ECharacterAnimType::Walk, true);
  // The king stops one unit in front of the hero. The walk takes 1.2 seconds, and the howl already
  // sets in after 1.
  MoveBossTo(*boss, TheVisitor().GetPosV2().x + 1, 1.2f);
  PlayEntranceSound(sound::Monster_Skeleton_Enter_Walk);
  co_await Seconds(1);
  Howl(*boss, sound::Monster_Skeleton_Enter_Howling);
  co_await Seconds(2.5f);
}

Task<> CoEnterBoss_DarkKnightKing(Ref<Monster> boss) {
  Confront(*boss);
  boss->PlayAnim(ECharacterAnimType::DarkKnightKing_Enter_Run, true);
  // The run ends after 1.3 seconds and the howl begins at 1.7. This order matters, as going idle
  // later would cut off the "Enter" animation.
  MoveBossTo(*boss, CellX(*boss, 5, false), 1.3f).OnEnd([boss] { boss->PlayAnim(ECharacterAnimType::Idle, true); });
  PlayEntranceSound(sound::Monster_DarkKnightKing_Enter_Walk);
  co_await Seconds(1.7f);
  Howl(*boss, sound::Monster_DarkKnightKing_Enter_Howling);
  co_await Seconds(2);
}

// The defaults make up the plain entrance, so an empty BossScene is complete and serves every type
// that SceneOfBoss doesn't list.
struct BossScene {
  Task<> (*play)(Ref<Monster> boss) = CoEnterBoss_BigRat;
  bool is_hushed_early = false;   // the music ends while the hero is still in the door
  bool begins_the_fight = false;  // by itself, in its course
};

BossScene SceneOfBoss(EBossType type) {
  switch (type) {
    case EBossType::Spider: return {CoEnterBoss_Spider, true, true};
    case EBossType::BigBat: return {CoEnterBoss_BigBat, true, true};
    case EBossType::Nagaraja: return {CoEnterBoss_Nagaraja, true, true};
    case EBossType::BigMouth: return {CoEnterBoss_BigMouth, true};
    case EBossType::KoboldWarrior: return {CoEnterBoss_KoboldWarrior};
    case EBossType::Fascinator: return {CoEnterBoss_Fascinator};
    case EBossType::BigEye: return {CoEnterBoss_BigEye};
    case EBossType::Observer: return {CoEnterBoss_Observer};
    case EBossType::Chimera: return {CoEnterBoss_Chimera};
    case EBossType::Creationist: return {CoEnterBoss_Creationist};
    case EBossType::MiraBlood: return {CoEnterBoss_MiraBlood};
    case EBossType::SkeletonKing: return {CoEnterBoss_SkeletonKing};
    case EBossType::DarkKnightKing: return {CoEnterBoss_DarkKnightKing};
    default: return {};
  }
}

// The boss of the stage, if it lives and is of that type.
Monster* BossOfType(EBossType type) {
  // Only the first boss in the list counts. Its type comes from the boss table, by the key of its
  // monster row, and null is given if it is dead, has no row there or is of another type.
  const auto& bosses = MonsterManager::Instance()->pBosses();
  if (bosses.empty() || bosses.front()->IsDied()) return nullptr;
  const auto* row = Table_Boss::GetItem(bosses.front()->pStatus()._tableInfo->_key);
  return row && row->_boss_type == type ? bosses.front().get() : nullptr;
}

}  // namespace

Task<> CoEnterBoss(Unowned, EBossType type) {
  if (type == EBossType::None) co_return;
  co_await NextFrame();
  const Spawned<Monster> boss = BossOfType(type);
  if (!boss) co_return EditorDebug::Log("보스가 없다?");  // no boss?

  const BossScene scene = SceneOfBoss(type);
  GameSoundManager& sounds = GameSoundManager::Instance();
  if (scene.is_hushed_early) sounds.StopAllMusic(1);
  while (TheVisitor().IsDoor()) co_await NextFrame();
  // The boss can vanish while the hero is in the door, so it is checked again. This return stands
  // before the hero is put into waiting, so he is never left stuck in it.
  if (!boss) co_return;
  if (!scene.is_hushed_early) sounds.StopAllMusic(1);
  TheVisitor().ChangeStateWaiting();
  co_await scene.play(boss.get());

  TheVisitor().ChangeStateIdle();
  // The boss may have gone or died during the scene, hence the third check. The music starts
  // either way.
  if (!scene.begins_the_fight && boss && !boss->IsDied()) boss->StartAI();
  sounds.PlayMusic(DungeonInfo::Instance()._bgm_boss, 0.5f, true, 0, true);
}
