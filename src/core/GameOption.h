#pragma once
#include "core/Singleton.h"
#include "engine/graphics/Material.h"

enum class EUIPanelType : int32_t;

// The player's settings on this device, and a few choices that last only while the game runs.
class GameOption : public GenericSingleton<GameOption> {
 public:
  enum class GraphicQuality : int32_t { Fastest, Simple, Good, Beautiful, Fantastic };
  enum class EWorldMapItems : int32_t { None, Field, Dungeon, Boss, Raid, Mine, BlackCastle };

  // Reads the settings, once. Before that nothing is saved.
  void Init();
  void Load();
  // Whoever changes a setting calls it.
  void Save();

  // Whether lights are drawn.
  bool IsLight() const { return _quality > GraphicQuality::Simple; }

  // A new token for a login to the realtime server: tells this game's own login from one made elsewhere.
  int32_t GetLoginToken();
  bool IsSameLoginToken(int32_t token) const { return token == _login_token; }

  // ---- Stored ----
  static constexpr int32_t _init_musicVolume = 100, _init_sfxVolume = 100;
  int32_t _musicVolume = _init_musicVolume;  // 0 to 100
  int32_t _sfxVolume = _init_sfxVolume;
  bool _mute_sfx = false;
  bool _mute_music = false;
  bool _hide_helm = false;
  bool _hide_skin = false;
  bool _isAutoBattle = true;  // always true after loading
  bool _isMoveAttack = false;
  float _ambientLight = 0.3f;
  bool _isAutoAllTake = false;             // all that disassembling gives
  bool _isWareHouse_Put_AskCount = false;  // whether to ask how many are put into the warehouse
  bool _isWareHouse_Get_AskCount = false;  // or taken out
  GraphicQuality _quality = GraphicQuality::Beautiful;
  int32_t _targetFrameRate = 60;
  bool _auto_disassemble = false;
  int32_t _font_kr = 0;
  bool _shake_camera = true;

  // ---- Only while the game runs ----
  float _sleep_time = 0;  // real time of the last sleep in an inn or house; 0: none
  bool _touch_bed_inn = false;
  bool _allow_bed_inn = false;
  std::array<bool, 5> last_dungeon_boost{};
  EUIPanelType _show_force_panel_on_regionstate_play{};  // the village opens it once when play starts
  EWorldMapItems _show_worldmap_item = EWorldMapItems::None;
  int32_t _login_token = 0;

  // How skeletons and sprites are drawn.
  engine::Material _spine_default, _spine_lit{.lit = true};
  engine::Material _sprites_default, _sprites_outline{.outline = 0.03f};

 private:
  bool _isInit = false;
};
