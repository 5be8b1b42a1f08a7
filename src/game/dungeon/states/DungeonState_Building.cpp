/*
 * Offers the steps from which a state puts a stage together; the state itself chooses their order.
 * The managers come first, since they provide the distant place under which the hero is made, and
 * the hero needs the first room. The loading screen must be up before a text is written on it or
 * its bar is moved.
 */
#include "game/dungeon/states/DungeonState_Building.h"

#include "core/UtilsScene.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/hits/HitManager.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/StageAssets.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/modes/Modes.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using namespace engine;

void DungeonState_Building::MakeManagers() {
  // Buff ids start again at 0 here. A state that wants another range must set it after this call.
  Buff::pNewBuffID(0);
  BeginAfresh();
  _poolTrans = &Modes::MakeMapAndManagers(object());
}

void DungeonState_Building::MakeReferees() {
  object().AddComponent<HitManager>();
  object().AddComponent<DungeonClearManager>();
}

Task<> DungeonState_Building::MakePlayer() {
  Player& hero = Utils::CreateGameObjWithComponent<Player>("Player", _poolTrans.get());
  hero.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
  hero.pUIHelper();
  hero.SetRegion(Run()._dungeonID);
  hero.SetMapRoom(0);
  // The hero has to be ready before the blessings below, which work on its buffs.
  co_await hero.Entered();

  // The sign of the Hierophant blesses a whole party.
  std::vector<Hero*> heroes{&Me()};
  // Avatars of the party are included, so those that are to be blessed must have been made by now.
  for (const auto& member : NetPlayerManager::All()) heroes.push_back(member.get());
  for (const Hero* blessing : heroes) {
    blessing->pBuffs().Reapply(EBufType::Perk_05_Hierophant_1_0);
    blessing->pBuffs().Reapply(EBufType::Perk_05_Hierophant_1_1);
  }
}

// A pet id of 0 means that the hero has none.
void DungeonState_Building::SpawnPet() {
  if (TheHero().pet_id != 0) PetManager::Instance()->Spawn(&Me(), TheHero().pet_id);
}

Task<> DungeonState_Building::ShowLoading() {
  _loadingPanel = co_await UI().GetPanel<UIPanel_Loading>(EUIPanelType::Panel_Loading);
  _loadingPanel->Show();
  // Four steps, one for each call of Advance that is to follow.
  _loadingPanel->InitSteps(4);
  co_await PrepareStageAssets({});
}

void DungeonState_Building::Say(int32_t text_key) {
  if (text_key != 0) _loadingPanel->UpdateText(TableManager::GetString(text_key));
}

void DungeonState_Building::Advance(int32_t text_key) {
  Say(text_key);
  _loadingPanel->IncreaseProgress();
}

void DungeonState_Building::ShowFirstRoom() { Modes::ShowRoomOf(Me()); }
