/*
 * Builds the village scene behind a loading screen and then hands over to the next state. Enter
 * shows the prologue once per device and goes on to CoInit, which creates the managers, the map,
 * the hero and the large panels in that order, as each needs those before it. The hero's place
 * comes from what the device kept, corrected by the progress of the first quest and by the walls
 * of the room. At the end the state changes to ChangeDeco if a part of the looks is unset, and
 * otherwise to Play.
 */
#include "app/assets/ReadAhead.h"
#include "app/camera/CameraManager.h"
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "core/UtilsScene.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/commands/Command.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/field_pvp/AIPlayerManager.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayerManager.h"
#include "game/village/VillagePlace.h"
#include "game/village/WorldManager.h"
#include "game/village/states/RegionStates.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/social/chat/UIPanel_GlobalChat.h"

using namespace engine;

namespace {

constexpr char kHasSeenPrologue[] = "SHOWPROLOGUE";
// Three steps in CreateObjects and eight panels make 11; the loop at the end of CreateObjects
// fills up the remaining two. A step added or removed changes this sum.
constexpr float total_step = 13;  // of the loading bar

// These must exist before the rest of CreateObjects, which reaches several of them through
// Instance().
void CreateManagers(SceneObject& pool) {
  Utils::CreateGameObjWithComponent<ColliderEntityManager>("ColliderEntities", &pool);
  Utils::CreateGameObjWithComponent<RegionMonsterManager>("Monsters", &pool);
  Utils::CreateGameObjWithComponent<MapObjectManager>("MapObjects", &pool);
  Utils::CreateGameObjWithComponent<DropItemManager>("DropItems", &pool);
  Utils::CreateGameObjWithComponent<ProjectileManager>("Projectiles", &pool);
  Utils::CreateGameObjWithComponent<PetManager>("Pets", &pool);
  Utils::CreateGameObjWithComponent<Map>("Map", &pool);
  Utils::CreateGameObjWithComponent<AIPlayerManager>("AIPlayerManager", &pool);
  Utils::CreateGameObjWithComponent<ItemCoolTimeManager>("ItemCoolTimeManager", &pool);
  Utils::CreateGameObjWithComponent<HitManager>("HitManager", &pool);
}

struct StartingPlace {
  int32_t room;
  float x;
};

// Where a hero stands of whom the device knows nothing: not all on one spot, where their names would cover each other.
float FirstPlaceOf(const DBGame_tb_player& hero) {
  constexpr int32_t kPlaces = 3;  // below the gate, in front of nobody
  constexpr float kFirst = 0.8f, kWidthOfName = 0.4f;
  // The id picks one of three spots, at 0.8, 1.2 and 1.6. Hero 7 leaves a remainder of 1 and
  // stands at 1.2. The same hero gets the same spot each time.
  return kFirst + kWidthOfName * static_cast<float>(hero.id % kPlaces);
}

// A new hero wakes in the inn, and stays there until its first quest is done. All others stand where they last stood.
StartingPlace StartingPlaceOf(const DBGame_tb_player& hero, const Map& map) {
  constexpr int32_t kInn = 1, kCellOfWaking = 4;
  const auto quest = hero.GetNpcQuest(kFirstQuest);
  const bool has_begun = quest && quest->is_begin;
  const auto is_marked = [&](ETutorialMission mission) { return hero.GetTutorialStep(mission) != 0; };

  // Holds for a hero who has neither begun the first quest nor been marked for the step towards
  // it.
  StartingPlace place{kInn, 7};
  if (has_begun || is_marked(ETutorialMission::MoveToNpcForQuest1010_Step1))
    place = {VillagePlace::Room(), VillagePlace::X(FirstPlaceOf(hero))};
  // Outside the three villages the room kept is not used.
  if (!WorldManager::IsVillage(hero.region)) place.room = 0;
  // Comes after the test of the village, so a beginner is put in the inn whatever was chosen
  // above.
  if (hero.stat->level == 1 && !is_marked(ETutorialMission::Quest1010_Rewarded)) {
    if (!has_begun) place = {kInn, map.GetPos(kInn, kCellOfWaking).x};
    // Only the room is replaced. An x kept in the open village, say 12, stays for now and is
    // brought within the inn's walls below.
    if (has_begun && !quest->is_complete) place.room = kInn;
  }

  // What the device has kept may be of another room, or of an older village.
  if (!map.FindRoom(place.room)) place.room = 0;
  // Both start at x itself, so if the map sets no limits for the room, x stays as it is.
  float left = place.x, right = place.x;
  map.GetMinMaxXPos(place.room, left, right);
  place.x = std::max(left, std::min(place.x, right));
  return place;
}

}  // namespace

void RegionState_Enter::Enter(const StateParameters&) {
  engine().clock.time_scale = 1;
  Preferences& preferences = engine().Get<Preferences>();
  if (preferences.GetInt(kHasSeenPrologue) != 0) return void(StartRoutine(CoInit()));
  // Noted and saved before the prologue is shown, so that quitting in the middle does not bring it
  // back at the next start.
  preferences.SetInt(kHasSeenPrologue, 1);
  preferences.Save();
  StartRoutine(COShowPrologue());
}

// If the panel cannot be had, the village is loaded at once; otherwise loading waits until the
// panel is closed.
Task<> RegionState_Enter::COShowPrologue() {
  const Ref<UIPanel_Base> prologue = co_await UIManager::Instance()->GetPanel(EUIPanelType::Panel_Prologue);
  if (prologue) {
    prologue->Show();
    co_await prologue->Closed();
  }
  co_await CoInit();
}

Task<> RegionState_Enter::CoEnterTutorial() {
  UIManager::Instance()->FadeOut(0.5f);
  // As long as the fade, so that the scene changes only when the screen is dark.
  co_await Seconds(0.5f);
  SceneController::LoadScene("Tutorial");
}

Task<> RegionState_Enter::CoInit() {
  DungeonSpawnInfo::Instance()._isFinished = false;
  UIManager::Instance()->HideAllPanel(false, false);
  _loadingPanel = co_await UIManager::Instance()->GetPanel<UIPanel_Loading>(EUIPanelType::Panel_Loading);
  if (!_loadingPanel->IsShow()) _loadingPanel->Show();
  Manager().ShowGate(false);
  // Gives the loading screen a frame to appear before the heavy work begins.
  co_await EndOfFrame();
  co_await CreateObjects();
  co_await ReadLargeScreens({});

  CameraManager& camera = *CameraManager::Instance();
  camera.SetOrthographicSize(2.13f);
  camera.pAddY(0);
  // Only possible now, as CreateObjects has made the hero to be followed.
  camera.FollowPlayer();
  _loadingPanel->Hide();
  co_await EndOfFrame();

  Manager().UpdateRegonBGM();
  Manager().PlayRegionMusic();
  // Runs in the name of the manager and not of this state, which is left a few lines further on
  // while the reading may still go on.
  engine().scheduler.Run(Segment::Frame, &Manager(), ReadScreensAhead({}));
  co_await ShowRequestedPanel();

  // A 0 among the hero's deco keys means a part not chosen yet. The login below is then not sent
  // from here.
  if (std::ranges::count(TheHero().GetDeco(), 0) > 0) co_return pFsm().ChangeState(ERegionState::ChangeDeco, true);
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_Login();
  pFsm().ChangeState(ERegionState::Play, true, true);
}

void RegionState_Enter::Progress(int32_t text) {
  // The step is counted up after the division, so the first call shows 0 and the thirteenth 12/13.
  _loadingPanel->UpdateProgress(_step++ / total_step, TableManager::GetString(text), false);
}

// Each step ends with a wait, so that the loading screen keeps moving.
Task<> RegionState_Enter::CreateObjects() {
  // Starts over, as the state may be entered again.
  _step = 0;
  CreateManagers(Utils::CreateGameObj("ObjectPool", &object()));
  const Ref<SceneObject> objects = &Utils::CreateGameObj("Objects", &object());
  // Booty and gold of an earlier dungeon must not be counted again.
  Inventory::Instance().pBooties().clear();
  Inventory::Instance().getGoldInDungeon = 0;
  Progress(289 /* Lighting the lanterns */);
  co_await EndOfFrame();

  Utils::CreateGameObjWithComponent<SCNetPlayerManager>("NetPlayers", objects.get());
  // The rooms must stand before CreateHero, which asks the map for them.
  co_await Map::Instance()->CreateRegion(TheHero().region);
  Progress(290 /* Sweeping the streets */);
  co_await EndOfFrame();

  co_await CreateHero(objects);
  Progress(291 /* Waking your hero */);
  co_await EndOfFrame();

  Map::Instance()->RefreshMapRect();
  const auto villagers = MapObjectManager::Instance()->pRegionObjects();
  // Names are shown for the hero's room, so this has to follow CreateHero. Each villager is
  // tested, as one may disappear during the waits.
  for (const Ref<MapObject>& villager : villagers)
    if (villager) co_await villager->ShowMapObjectName(Player::Instance()->pRoomID());
  co_await LoadPanels();
  while (_step < total_step) Progress(292 /* Opening the shutters */);
}

Task<> RegionState_Enter::CreateHero(Ref<SceneObject> parent) {
  Map& map = *Map::Instance();
  auto& me = Utils::CreateGameObjWithComponent<Player>("Player", parent.get());
  me.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
  PlayerUIHelper::Of(me.object());

  const StartingPlace place = StartingPlaceOf(TheHero(), map);
  me.SetRegion(TheHero().region);
  me.SetMapRoom(place.room);
  // Only x is kept between visits; the height comes from the room.
  me.SetPos(place.x, map.GetPos_CenterBottom(place.room).y);
  PetManager::Instance()->Spawn(&me, TheHero().pet_id);
  map.Show(place.room, 2);
  // Waits until the hero has entered, so the steps that follow find it ready.
  co_await me.Entered();
}

// Shows the HUD, and loads the large panels, so that none of them stutters when it is first opened.
Task<> RegionState_Enter::LoadPanels() {
  using enum EUIPanelType;
  static constexpr EUIPanelType kLargePanels[] = {
      Panel_Inventory_WithEquipment, Panel_CashShop,   Panel_HeroInfo,   Panel_SkillManage,
      Panel_MyDungeonList,           Panel_Collection, Panel_GlobalChat, Panel_GuideMission};
  UIManager& ui = *UIManager::Instance();
  if (const auto hud = co_await ui.GetPanel<UIPanel_HUD>(Panel_HUD)) {
    hud->Show();
    hud->ShowEventsWrapper(false);
  }
  for (const EUIPanelType type : kLargePanels) {
    // Shown a frame ahead of the load, so that the bar moves before a large panel holds up the
    // screen.
    Progress(292 /* Opening the shutters */);
    co_await NextFrame();
    // The panel is loaded but not shown.
    co_await ui.GetPanel(type);
  }
  // Does nothing unless the chat is open already, as the cast of a null pointer is null.
  if (auto* chat = dynamic_cast<UIPanel_GlobalChat*>(ui.GetShowingPanel(Panel_GlobalChat))) chat->ClearChat();
}

// Another mode may have asked to come back to where it was chosen.
Task<> RegionState_Enter::ShowRequestedPanel() {
  using enum EUIPanelType;
  // Reading the request also clears it, so it works once and not at each return to the village.
  const EUIPanelType type = std::exchange(GameOption::Instance()._show_force_panel_on_regionstate_play, None);
  if (type == None) co_return;
  if (type == Panel_MyDungeonList) {
    co_await Manager().SelectDungeon();
    co_await Seconds(1);
  } else if (const Ref<UIPanel_Base> panel = co_await UIManager::Instance()->GetPanel(type)) {
    panel->pTweenFade(false);
    panel->Show();
    // These lobbies are reached from the dungeon list, which is therefore brought up as well.
    if (type == Panel_PVPLobby || type == Panel_RaidLobby) co_await Manager().ShowMyDungeonListPanelAsync();
  }
  co_await EndOfFrame();
}
