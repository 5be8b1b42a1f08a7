/*
 * Resolves the hero and the account from GlobalData anew at each call, with a blank record in
 * place of a missing one.
 */
#include "data/PlayedHero.h"

#include "data/GlobalData.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"

template <class Record>
static Record& RecordOrBlank(const std::shared_ptr<Record>& record) {
  // The blank lives in the engine, so the reference stays valid after the return.
  return record ? *record : engine::Engine::Current().Get<Record>();
}

DBGame_tb_player& TheHero() { return RecordOrBlank(GlobalData::Instance()._selected_player); }
DBGame_tb_player* HeroOrNull() { return GlobalData::Instance()._selected_player.get(); }
DBGame_tb_account& TheAccount() { return RecordOrBlank(GlobalData::Instance()._database->account); }
