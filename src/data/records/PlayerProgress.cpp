/*
 * Moves the hero forward: gold, experience, levels, attributes, looks and stage clears. Experience
 * goes through the stat record, which raises levels by the level table, and the player then
 * reports each level gained to the achievements. UpdatePlayerStat hands a snapshot to the hero on
 * the scene through LocalHero and has to be called separately, since AddExp does not do it. Stage
 * progress is measured against the stage table.
 */
#include "core/Analytics.h"
#include "core/GPGSAchievement.h"
#include "data/lookups/Stages.h"
#include "data/records/LocalHero.h"
#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "tables/Character.h"

void DBGame_tb_player::AddGold(int64_t amount) {
  engine::Increase(gold, amount);
  // The sign picks the event, and the value keeps it: -50 is logged as spending with the value
  // -50. An amount of 0 counts as spending too.
  Analytics::LogEvent(amount < 1 ? "spend_virtual_currency" : "earn_virtual_currency",
                      {{"value", amount}, {"virtual_currency_name", "gold"}});
}

void DBGame_tb_player_stat::AddExp(int64_t exp_add) {
  const auto* row = Table_Character_LevelExp::GetItem(level);
  // Without a row the experience is still added, but no level is gained and exp_max stays as it
  // was.
  if (!row) EditorDebug::LogError("there is no level " + std::to_string(level));

  if (exp_add > 0) engine::Increase(exp, exp_add);
  // One gain can pass several levels. With needs of 100 and 150, 90 exp plus 200 makes 290: level
  // 1 takes 100, level 2 takes 150, and 40 remain at level 3.
  while (exp_add > 0 && row && exp >= row->_need_exp) {
    const auto* next = Table_Character_LevelExp::GetItem(level + 1);
    if (!next) break;  // the last level keeps what is too much
    exp -= row->_need_exp;
    // What is left over becomes the amount still to spend, so the loop ends when a level uses up
    // everything.
    exp_add = exp;
    ++level;
    engine::Increase(remain_stat);
    // The level has already gone up here, so the skill point comes on reaching 10, 20 and so on.
    if (level % 10 == 0) engine::Increase(remain_skill_point);
    row = next;
  }
  // Also runs when nothing was gained, which brings exp_max in line with the table. On the last
  // level exp may exceed it.
  if (row) exp_max = row->_need_exp;
}

void DBGame_tb_player::AddExp(int64_t exp_add) {
  if (!stat) return;
  // The old level is kept so that none is skipped in the reports: going from 4 to 7 reports 5, 6
  // and 7.
  int32_t level = stat->level;
  stat->AddExp(exp_add);
  while (level < stat->level) GPGSAchievement::LevelUp(++level);
}

static std::shared_ptr<DBStat> StatOf(const DBGame_tb_player& player) {
  auto block = std::make_shared<DBStat>();
  // Without a stat the block carries only the class, and the rest keeps its defaults.
  if (const DBGame_tb_player_stat* stat = player.stat.get()) {
    block->remain_stat = stat->remain_stat;
    block->_level = stat->level;
    block->_exp = stat->exp;
    block->_expMax = stat->exp_max;
    block->_str = stat->strength;
    block->_int = stat->intelligence;
    block->_dex = stat->dexterity;
    block->_con = stat->constitution;
    block->_wis = stat->wisdom;
    block->_luk = stat->luck;
  }
  block->_class = player.player_class;
  return block;
}

void DBGame_tb_player::UpdatePlayerStat() const {
  if (!stat) return;
  const auto& refresh = engine::Engine::Current().Get<LocalHero>().refresh;
  // Nobody may have set the callback yet, and calling an empty std::function throws.
  if (refresh) refresh(StatOf(*this), stat->remain_skill_point);
  GPGSAchievement::LevelUp(stat->level);
}

std::shared_ptr<DBStat> DBGame_tb_player::GetDBStat() const {
  auto block = StatOf(*this);
  // The introduction is only in this block, not in the one that UpdatePlayerStat sends.
  block->_introduction = introduction;
  return block;
}

std::vector<int32_t> DBGame_tb_player::GetDeco() const {
  // Seven zeros, so that callers can count on seven parts even without a deco.
  if (!deco) return std::vector<int32_t>(7);
  return {deco->deco1, deco->deco2, deco->deco3, deco->deco4, deco->deco5, deco->deco6, deco->deco7};
}

void DBGame_tb_player::SetDeco(const std::vector<int32_t>& parts) {
  auto part = parts.begin();
  // A shorter list changes only the first places, and parts beyond the seventh are ignored. The
  // deco must exist.
  for (int32_t* place : deco->Places())
    if (part != parts.end()) *place = *part++;
}

std::array<int32_t*, 7> DBGame_tb_player_deco::Places() {
  // Keep the order the same as in GetDeco, so that its result can be handed back to SetDeco.
  return {&deco1, &deco2, &deco3, &deco4, &deco5, &deco6, &deco7};
}

std::map<int32_t, int32_t> DBGame_tb_player::GetPerks() const {
  std::map<int32_t, int32_t> points;
  for (const auto& [perk_id, perk] : perks) points[perk_id] = perk->point;
  return points;
}

std::vector<int32_t> DBGame_tb_player::GetSkills() const {
  std::vector<int32_t> keys;
  for (const auto& skill : skills) keys.push_back(skill->skill_id);
  return keys;
}

// ---- Stages ----

static std::shared_ptr<DBGame_tb_player_stage_clear> FindClear(const DBGame_tb_player& player, int32_t dungeon_id,
                                                               int32_t stage_no) {
  for (const auto& clear : player.stage_clears) {
    if (clear->dungeon_id == dungeon_id && clear->stage_no == stage_no) return clear;
  }
  return nullptr;
}

// The record of clears, made if it is missing. None without a row in the stage table.
static std::shared_ptr<DBGame_tb_player_stage_clear> NeedClear(DBGame_tb_player& player, int32_t dungeon_id,
                                                               int32_t stage_no) {
  const auto* stage = FindStage(dungeon_id, stage_no);
  if (!stage) {
    EditorDebug::LogError("dungeon " + std::to_string(dungeon_id) + " has no stage " + std::to_string(stage_no));
    return nullptr;
  }
  auto clear = FindClear(player, dungeon_id, stage_no);
  if (clear) return clear;
  clear = std::make_shared<DBGame_tb_player_stage_clear>();
  clear->player_id = player.id;
  clear->dungeon_id = dungeon_id;
  clear->stage_no = stage_no;
  clear->stage_clear_round = stage->_stage_clear_round;
  player.stage_clears.push_back(clear);
  return clear;
}

bool DBGame_tb_player::IsStageCleared(int32_t dungeon_id, int32_t stage_no) const {
  const auto clear = FindClear(*this, dungeon_id, stage_no);
  const auto* stage = FindStage(dungeon_id, stage_no);
  // Compares with the table and not with the round count stored in the record, which may be older.
  return clear && stage && clear->clear_count >= stage->_stage_clear_round;
}

float DBGame_tb_player::GetStageClearCount(int32_t dungeon_id, int32_t stage_no) const {
  const auto clear = FindClear(*this, dungeon_id, stage_no);
  return clear ? static_cast<float>(clear->clear_count) : 0;
}

float DBGame_tb_player::GetStageClearedRatio(int32_t dungeon_id, int32_t stage_no) const {
  const auto* stage = FindStage(dungeon_id, stage_no);
  // Guards the division. The ratio is not capped: 6 clears where 4 are needed give 1.5.
  if (!stage || stage->_stage_clear_round == 0) return 0;
  return GetStageClearCount(dungeon_id, stage_no) / static_cast<float>(stage->_stage_clear_round);
}

void DBGame_tb_player::SetClearStage(int32_t dungeon_id, int32_t stage_no, int32_t remain_seconds) {
  const auto clear = NeedClear(*this, dungeon_id, stage_no);
  if (!clear) return;
  engine::Increase(clear->clear_count);
  // An existing record may carry an older round count, so it is renewed. The row is there, or
  // NeedClear would have returned null.
  clear->stage_clear_round = FindStage(dungeon_id, stage_no)->_stage_clear_round;
  clear->remain_seconds = remain_seconds;
}

std::shared_ptr<DBGame_tb_player_stage_clear> DBGame_tb_player::GetCurrentStageClearedStageData() {
  if (!current_stage) return nullptr;
  const auto clear = FindClear(*this, current_stage->dungeon_id, current_stage->stage_no);
  // Looking first returns an existing record even if the stage has no row in the table; NeedClear
  // alone would give null for it.
  return clear ? clear : NeedClear(*this, current_stage->dungeon_id, current_stage->stage_no);
}
