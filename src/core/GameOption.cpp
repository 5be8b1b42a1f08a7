/*
 * Moves the player's settings between the fields of GameOption and the engine's preferences. Init
 * loads them once and only then lets Save write, so that defaults cannot replace what a device has
 * stored. The on-off settings in the table are handled by one loop in Load and one in Save; the
 * others are read and written one by one, so a new one of those needs a line in both.
 */
#include "core/GameOption.h"

#include "core/EditorDebug.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/storage/Preferences.h"
#include "engine/value/TextFormat.h"

namespace {

struct Flag {
  const char* key;
  bool GameOption::*field;
  bool missing = false;  // what it is on a new device
};
// Two keys say the opposite of what they hold: players' devices have them so.
constexpr Flag kFlags[] = {{"MUTE_SFX", &GameOption::_mute_sfx},
                           {"MUTE_MUSIC", &GameOption::_mute_music},
                           {"SHOW_HELM", &GameOption::_hide_helm},
                           {"SHOW_SKIN", &GameOption::_hide_skin},
                           {"MOVE_ATTACK", &GameOption::_isMoveAttack},
                           {"DISASSEMBLE_AUTO_ALL_TAKE", &GameOption::_isAutoAllTake},
                           {"WAREHOUSE_PUT_ASK_COUNT", &GameOption::_isWareHouse_Put_AskCount, true},
                           {"WAREHOUSE_GET_ASK_COUNT", &GameOption::_isWareHouse_Get_AskCount, true},
                           {"AUTO_DISASSEMBLE", &GameOption::_auto_disassemble},
                           {"SHAKE_CAMERA", &GameOption::_shake_camera, true}};

engine::Preferences& Store() { return engine::Engine::Current().Get<engine::Preferences>(); }

// Takes -1 as the sign of a missing key, so a stored -1 gives the default as well. Other values
// are clamped: 150 becomes 100, and -5 becomes 0.
int32_t Volume(const char* key, int32_t missing) {
  const int32_t stored = Store().GetInt(key, -1);
  return stored == -1 ? missing : std::clamp(stored, 0, 100);
}

void LogMutes(const char* verb, const GameOption& option) {
  EditorDebug::Log(engine::Format("{0} _mute_sfx = {1}", verb, option._mute_sfx));
  EditorDebug::Log(engine::Format("{0} _mute_music = {1}", verb, option._mute_music));
}

}  // namespace

void GameOption::Init() {
  if (_isInit) return;
  Load();
  // Has to follow Load, which sets this field to true. Save does not write this key.
  _isAutoBattle = Store().GetInt("FIGHT_BY_HAND") == 0;
  _isInit = true;
}

void GameOption::Load() {
  engine::Preferences& store = Store();
  store.SetInt("no_ask_2130", 0);  // the question about cursed items comes back in every run
  _musicVolume = Volume("MUSIC_VOLUMN", _init_musicVolume);
  _sfxVolume = Volume("SFX_VOLUMN", _init_sfxVolume);
  // Only a stored 1 counts as true; a missing key takes the table's default, passed as 0 or 1.
  for (const Flag& flag : kFlags) this->*flag.field = store.GetInt(flag.key, flag.missing) == 1;
  LogMutes("Load", *this);
  _isAutoBattle = true;
  _ambientLight = store.GetFloat("RENDERSETTING_AMBIENTLIGHT", 0.3f);
  // Clamped before the cast, so that a stored 9 gives Fantastic and not a value outside the
  // enumeration.
  _quality = static_cast<GraphicQuality>(std::clamp(store.GetInt("GRAPHICS_QUALITY", 4), 0, 4));
  _targetFrameRate = store.GetInt("TARGET_FRAME_RATE", 60);
  _font_kr = store.GetInt("FONT_KR", 0);
}

void GameOption::Save() {
  if (!_isInit) return;
  engine::Preferences& store = Store();
  store.SetInt("MUSIC_VOLUMN", _musicVolume);
  store.SetInt("SFX_VOLUMN", _sfxVolume);
  for (const Flag& flag : kFlags) store.SetInt(flag.key, this->*flag.field);
  LogMutes("Save", *this);
  store.SetInt("AUTO_BATTLE", 1);
  store.SetFloat("RENDERSETTING_AMBIENTLIGHT", _ambientLight);
  store.SetInt("GRAPHICS_QUALITY", static_cast<int32_t>(_quality));
  store.SetInt("TARGET_FRAME_RATE", _targetFrameRate);
  store.SetInt("FONT_KR", _font_kr);
  store.Save();
  EditorDebug::Log("Saved");
}

int32_t GameOption::GetLoginToken() {
  // Random bytes fill the whole integer, so negative numbers and 0 can come out. Each call
  // replaces the token that IsSameLoginToken compares with.
  const engine::Bytes bytes = engine::SecureRandomBytes(sizeof(_login_token));
  std::memcpy(&_login_token, bytes.data(), sizeof(_login_token));
  return _login_token;
}
