#pragma once

struct DBCMS;
struct DBGame_tb_account;
struct DBGame_tb_player;
enum class EClass : int32_t;

// What the servers know of somebody who has just begun. The local server starts with these records and
// answers with their maps (`ToMap`); tests change in them what they need.

// Level 1 with the class's first weapon in the bag, no tutorial mission begun, everything else empty but
// there.
std::shared_ptr<DBGame_tb_player> MakeNewHero(int32_t id, std::string name, EClass hero_class);
// Gives a hero one more empty bag.
void AddBag(DBGame_tb_player& player);
int32_t CountBags(const DBGame_tb_player& player);

std::shared_ptr<DBGame_tb_account> MakeNewAccount(std::string unique_id);

// One open group, all of whose servers are the same.
std::shared_ptr<DBCMS> MakeServers(std::string host, int32_t port);
