#pragma once

// What a hero is doing. Avatars and the copies of other players have their states under the same ids.
enum class EPlayerState : int32_t {
  None,
  Enter,
  Load,
  Waiting,
  Auto,
  Idle,
  Walk,
  Interaction,
  Door,
  AskBossDoor,
  CreatePortal,
  EnterPortal,
  Skill,
  Acrobatics,
  ShadowMove,
  UseItem,
  Knockback,
  Grab,
  Airborne,
  ControlCC,
  Down,
  Die,
  Warp,
  RunTo,
  LoginWarp,
  FollowPlayer,
  ChasePlayer,
  PatrolAroundPlayer
};

// The direction that a player holds.
enum class EMoveType : int32_t { None, Left, Right, Max };

// How a run ends when the hero steps into the exit portal.
enum class EPortalEndType : int32_t { None, Clear, GiveUp, ForceGotoVillage };
