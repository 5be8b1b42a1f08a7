// The hero's name plate, and what it says when it is afraid.
#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;

PlayerUIHelper& Player::pUIHelper() { return PlayerUIHelper::Of(object()); }

// ---- The name plate ----

void Player::AddNameText() {
  if (Scene_Base::Is<Scene_PVPNormal>() || !UIManager::HUDRoot()) return;
  // A plate that is already there is used again, so calling this twice makes no second one.
  if (!_player_name) {
    SceneObject* plate = ResourceManager::Instance().SpawnNow(prefab::UIPlayerName, UIManager::HUDRoot());
    if (plate) _player_name = plate->GetComponentInChildren<UIPlayerName>(true);
  }
  RefreshNameText();
  ShowNameText(true);
}

void Player::RefreshNameText() {
  auto* record = HeroOrNull();
  if (!_player_name || !record) return;
  // Escaped before it is put between the colour tags, so that signs in a name are shown as text
  // and cannot break them.
  const std::string name = EscapeMarkup(record->name);
  if (record->is_gm)
    _player_name->Init(this, Format("<color=#33ff99>GM {0}</color>", name), {0, 7});
  else
    _player_name->Init(this, Format("<color=#d8b514>Lv{0}</color> {1}", record->stat->level, name));
  _player_name->SetMedal(record->tombraid_weekly_rank);
  _player_name->SetGuildName(record->HasMyGuild() ? record->guild_info->guild->guild_name : "");
  // Without a pass record, or with no paid stages remaining, the name is white.
  const bool has_pass = record->pass_right && record->pass_right->paid_pass_stageclear_remains > 0;
  _player_name->SetColor(has_pass ? GlobalColors::Gold : GlobalColors::White);
}

void Player::ShowNameText(bool show) {
  if (_player_name) _player_name->Show(show);
}

void Player::RemoveNameText() {
  if (_player_name) ResourceManager::Instance().DespawnGbj(&_player_name->object());
}

// ---- Fear ----

void Player::TickHorror() {
  // Each call takes 1 from all three waits, but only Other speaks from here. The other two types
  // just become ready for whoever calls Monologue_Horror with them.
  if (!_isEnterHighLevel || DungeonInfo::Instance().IsTower()) return;
  _remainTime_HorrorMonologue_EnemyDodge -= 1;
  _remainTime_HorrorMonologue_Attacked -= 1;
  _remainTime_HorrorMonologue_Other -= 1;
  Monologue_Horror(EHorrorMonologueType::Other);
}

void Player::Monologue_Horror(EHorrorMonologueType type) {
  constexpr int32_t kFirstLine = 497, kLinesEach = 3;  // of each type, in the order of the types
  // A reference, so that the new wait set at the end goes to this type alone and the other two run
  // on.
  float& wait = type == EHorrorMonologueType::EnemyDodge ? _remainTime_HorrorMonologue_EnemyDodge
                : type == EHorrorMonologueType::Attacked ? _remainTime_HorrorMonologue_Attacked
                                                         : _remainTime_HorrorMonologue_Other;
  // A wait of exactly 0 is still silent: after 15 is set, the 15th tick brings it to 0 and the
  // 16th to -1, when a line may come.
  if (!_isEnterHighLevel || wait >= 0 || !Scene_Base::Is<Scene_Dungeon>()) return;
  // Type number 1 with a draw of 2 gives 497 + 3 + 2 = 502. A type added to the enum needs its
  // three lines at the matching place in the table.
  const int32_t line = kFirstLine + kLinesEach * static_cast<int32_t>(type) + engine().random.Range(0, kLinesEach);
  UIPanel_Log::Monologue(TableManager::GetString(line));
  wait = static_cast<float>(engine().random.RangeInclusive(15, 24));
}
