#pragma once

struct DBGame_tb_account;
struct DBGame_tb_player;

// Whose game this is. Look the records up at each call, and keep no reference across a frame: a reply may replace them.

// Gives the record of the hero being played. While nobody plays it is a blank one, which nobody else sees.
DBGame_tb_player& TheHero();
// Gives the same record; none while nobody plays, for those to whom that makes a difference.
DBGame_tb_player* HeroOrNull();
// Gives the account's record, or a blank one.
DBGame_tb_account& TheAccount();
