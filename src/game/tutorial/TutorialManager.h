#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"

class Door;
class ItemCoolTimeManager;
class MapObject;
class MapRoom;
class Monster;
class Player;
class UIPanel_HUD;
class UIPanel_Tutorial;
enum class EMapObjectType : int32_t;

// Runs the scripted first cellar, the scene "Tutorial": four rooms in which the hero finds its own things again, fells
// one monster and walks up to the village. The server hears only of its end.
//
// The script is a chain of scenes, each numbered like its lines in Table_Tutorial_Talk. Its sources are one a topic:
// TutorialManager_Map, _Floors and _Finds.
class TutorialManager final : public Singleton<TutorialManager>, public ObserverSystem::Listener {
 public:
  static std::vector<std::string> GetTalks(int32_t scene);

  // Does what the action button means here.
  void Interaction();
  void OnUseItem(int32_t itemKey);
  // Bars the doors of a room for as long as its monsters live.
  void OnChangeEndedPlayerMapRoom(int32_t roomID);
  // Gives the hero back what the server knows it has, and leaves for the village.
  void Exit();

  // ---- The way through the rooms. Each scene starts the next. ----
  engine::Task<> CoUpdate_Scene_Floor01_100();
  engine::Task<> CoUpdate_Scene_Floor01_300_Move();
  engine::Task<> CoUpdate_Scene_Floor01_400_Shelf();
  engine::Task<> CoUpdate_Scene_Floor01_500_Shelf();
  engine::Task<> CoUpdate_Scene_Floor02_700_TreasureBox();
  engine::Task<> CoUpdate_Scene_Floor06_1400_Monster();
  engine::Task<> CoUpdate_Scene_Last();

  // ---- Beside it, a word about the first find of each kind ----
  engine::Task<> CoUpdate_Scene_800_GetItem_Weapon();
  engine::Task<> CoUpdate_Scene_900_GetItem_Map();
  engine::Task<> CoUpdate_Scene_1000_GetItem_Shovel();
  engine::Task<> CoUpdate_Scene_1200_GetItem_SkillBook();
  engine::Task<> CoUpdate_Scene_1300_GetItem_Potion();

  // ---- Scenes that are not in the script at present ----
  engine::Task<> CoUpdate_Scene_Floor01_200_Lantern();
  engine::Task<> CoUpdate_Scene_Floor04_1100_Obstacle();
  engine::Task<> CoUpdate_Scene_600_GetItem_LanternOil();

  void OnStarted() override { StartRoutine(CoSetUp()); }
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(engine::Component, _playerLight)

 private:
  static constexpr int32_t kMonsterRoom = 2, kLastRoom = 3;

  engine::Task<> CoSetUp();
  engine::Task<> MakeMap();
  // Moves all that the hero has into the shelf, the chest and the bookshelf.
  void RedistributeItems();
  engine::Task<> MakeHero();
  engine::Task<> MakeMonster();
  engine::Task<> ShowPanels();
  static MapObject* FindMapObject(EMapObjectType type);
  static void StopScrollers(const MapRoom& room, bool stop);

  // What the hero stands at; none if nothing.
  MapObject* Touched() const;
  // Tells whether a rule of the doors has dealt with the action.
  bool MeetDoor(const MapRoom& room, const Door& door);
  engine::Task<> CoPassInTheDark();
  engine::Task<> CoCheckRelease(engine::Ref<MapRoom> room);
  void DrinkPotion(int32_t itemKey);
  void PourOil();
  void Consume(int32_t itemKey);

  // Stops the game for the lines of a scene; done when they have been read.
  engine::Job<> Talk(int32_t scene);
  // Takes the next action from the hero; done when it comes.
  engine::Job<> NextAction();
  // Lets the hero use all else as usual, until the action comes at that kind of thing. False if it leaves the room first.
  engine::Task<bool> AwaitActionAt(EMapObjectType type);
  engine::Task<> AwaitRoom(int32_t roomID);
  engine::Task<> AwaitEquipping();
  // Takes the controls away, and gives the speed at which the hero now walks by itself.
  float BeginLastWalk();
  engine::Task<> CoWalk(float speed, float seconds);

  engine::Ref<ItemCoolTimeManager> _itemCoolTimeManager;
  engine::Ref<engine::SceneObject> _container;  // of the managers, far out of sight
  engine::Ref<engine::SceneObject> _playerLight;
  engine::Ref<UIPanel_Tutorial> _uiTutorial;
  engine::Ref<UIPanel_HUD> _panel_hud;
  engine::Ref<Player> _me;
  engine::Spawned<Monster> _monster;
  int32_t _usedItemKey = 0;
  std::function<void()> _onAction;  // runs once, in place of what the action button would do
  bool _is_passing = false;         // the last door has been taken
};
