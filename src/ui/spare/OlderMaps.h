#pragma once
#include "game/commands/Callbacks.h"
#include "ui/stages/StageWidgets.h"
#include "ui/stages/lobby/LobbyPages.h"

struct DBGame_tb_player_dungeon;

// From the days when each hero had maps of its own, which the server drew up. Today's map of the world uses none of this.

// An entrance that tells how many such maps lead from it.
class UIDungeonEnterancePoint : public Component {
 public:
  WebClientController::Records<DBGame_tb_player_dungeon> _dungeon_maps;
  std::function<void(UIDungeonEnterancePoint&)> eventClick;

  void Init();
  int32_t DungeonID() const { return dungeon_id; }
  void OnClick_ShowDungeonMapList();

  FIELDS(Component, _text_enterance_name, _text_desc, dungeon_id)

 private:
  Ref<Text> _text_enterance_name, _text_desc;
  int32_t dungeon_id = 0;
};

// The one whose maps UIDungeonMapList shows.
class UIDungeonEnterancePointOld final : public UIDungeonEnterancePoint {};

// One map: its name, how hard it is, and what it gives.
class MyDungeonItem final : public Component {
 public:
  std::shared_ptr<DBGame_tb_player_dungeon> _dungeon_map;  // set it before the first frame
  std::function<void(MyDungeonItem&)> eventClick;

  void OnClick_Item();

  void OnStarted() override;
  FIELDS(Component, _text_map_name, _boss_icon, _text_map_level, _image_stars, _text_boss_name, _grid_rewards_parent)

 private:
  void ShowDifficulty(EDungeonDifficulty difficulty);

  Ref<Text> _text_map_name, _text_map_level, _text_boss_name;
  Ref<SceneObject> _boss_icon;
  std::vector<Ref<Image>> _image_stars;
  Ref<UIRewardCells> _grid_rewards_parent;
};

// The maps of an entrance.
class UIDungeonMapList final : public UILobbyPage {
 public:
  std::function<void(std::shared_ptr<DBGame_tb_player_dungeon>)> eventClickDungeon;

  void Init(const UIDungeonEnterancePointOld& entrance);

  FIELDS(UILobbyPage, _list, _item)

 private:
  Ref<ScrollView> _list;
  Ref<MyDungeonItem> _item;  // the hidden one that is copied
};
