// What the tables promise to a player, some rule must keep. These tests walk the content's own rows, so that a new one is
// tested as soon as it is written.
#include "core/EnumName.h"
#include "data/tables/TableManager.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "tables/Character.h"
#include "tables/Equipment.h"
#include "tables/Item.h"
#include "tables/Skill.h"
#include "tables/World.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

std::string NameOf(EBufType type) {
  static constexpr auto kNames =
      enum_name::Names<EBufType>(std::make_index_sequence<static_cast<size_t>(Skin_ReduceCastMp) + 1>());
  return std::string(kNames.at(static_cast<size_t>(type)));
}

// A buff that a row gives.
struct Promise {
  std::string row;
  EBufType type;
  BuffParameters parameters;
  bool is_for_monster = false;
};

class Promises {
 public:
  static std::vector<Promise> OfAllTables() {
    Promises all;
    for (const auto* row : Table_Character_Skin::_list) {
      const std::array lists{&row->_buff0_p, &row->_buff1_p, &row->_buff2_p, &row->_buff3_p};
      for (size_t i = 0; i < lists.size(); ++i) all.Add("Character_Skin", *row, row->_buff[i], *lists[i]);
    }
    for (const auto* row : Table_Perk::_list) all.Add("Perk", *row, row->_buf, row->_buf_p);
    for (const auto* row : Table_Item_LegendOption::_list) all.Add("LegendOption", *row, row->_buff, row->_buff_p_0);
    for (const auto* row : Table_Item_LegendOption_Set::_list)
      all.Add("LegendOption_Set", *row, row->_buff, row->_buff_p);
    for (const auto* row : Table_Item_Potion::_list) all.Add("Item_Potion", *row, row->_buf_id, row->_params);
    for (const auto* row : Table_MapObject_Buff::_list) all.Add("MapObject_Buff", *row, row->_buff, row->_params);
    for (const auto* row : Table_Item_Food::_list) {
      all.Add("Item_Food", *row, row->_buf_id[0], row->_params_1);
      all.Add("Item_Food", *row, row->_buf_id[1], row->_params_2);
    }
    for (const auto* row : Table_Skill_Passive::_list) {
      all.Add("Skill_Passive", *row, row->_buf[0], row->_buf0_p, IsOfMonster(row->_key));
      all.Add("Skill_Passive", *row, row->_buf[1], row->_buf1_p, IsOfMonster(row->_key));
    }
    for (const auto* row : Table_Skill_Active::_list) all.AddSkill(*row);
    return all._promises;
  }

 private:
  static bool IsOfMonster(int32_t skill) {
    const auto* row = Table_Skill_Base::GetItem(skill);
    return row && row->_characterType == ECharacterType::Monster;
  }
  void AddSkill(const Table_Skill_Active::Values& row) {
    const bool is_of_monster = IsOfMonster(row._key);
    const std::array on_target{&row._hit0_p, &row._hit1_p, &row._hit2_p};
    const std::array on_caster{&row._self0_p, &row._self1_p, &row._self2_p};
    for (size_t i = 0; i < on_target.size(); ++i) {
      Add("Skill_Active", row, row._hit_buf[i], *on_target[i], !is_of_monster);
      Add("Skill_Active", row, row._self_buf[i], *on_caster[i], is_of_monster);
    }
  }
  // Of the rows that give the same to the same, the first stands for all.
  void Add(const char* table, const auto& row, EBufType type, const BuffParameters& parameters,
           bool is_for_monster = false) {
    if (type == EBufType::None || !_seen.emplace(type, is_for_monster).second) return;
    _promises.push_back(
        {table + (" " + std::to_string(row._key)) + ": " + NameOf(type), type, parameters, is_for_monster});
  }

  std::vector<Promise> _promises;
  std::set<std::pair<EBufType, bool>> _seen;
};

// The sources of the rules by which a hero, or a monster, lives: all that may ask a buff or a number of its status. What
// makes the buffs and rebuilds the status only writes.
std::string ReadRules(bool of_monster) {
  const auto is_left_out = [=](const std::string& path) {
    const auto has = [&](const char* part) { return path.find(part) != std::string::npos; };
    return has("game/buffs/") || has("HeroStatus_Refresh") ||
           (!of_monster && (has("game/monsters/") || has("game/field_pvp/") || has("game/party/")));
  };
  std::string rules;
  for (const auto& file : std::filesystem::recursive_directory_iterator("src/game"))
    if (file.path().extension() == ".cpp" && !is_left_out(file.path().generic_string()))
      rules += (std::ostringstream() << std::ifstream(file.path()).rdbuf()).str();
  return rules;
}

struct PromisesTest : BuffTest {
  const std::string rules_of_hero = ReadRules(false), rules_of_monster = ReadRules(true);

  PromisesTest() {
    engine.random.Script({0});  // whatever may happen does
    for (int32_t DBStat::*points :
         {&DBStat::_str, &DBStat::_int, &DBStat::_dex, &DBStat::_con, &DBStat::_wis, &DBStat::_luk})
      (*stats()._dbStat).*points = 50;
  }

  // Everything about a fighter that a rule reads.
  Numbers Standing(const Character& fighter) const {
    Numbers numbers = NumbersOf(fighter);
    std::erase_if(numbers, [&](const auto& entry) {
      const std::string name = entry.first.substr(0, entry.first.find_first_of("(."));
      return name.find(' ') != std::string::npos ||
             (fighter.IsHero() ? rules_of_hero : rules_of_monster).find(name) == std::string::npos;
    });
    numbers["HP"] = fighter.pStatus()._hp;
    numbers["MP"] = fighter.IsHero() ? fighter.pHeroStatus()->_mp : 0;
    numbers["place"] = fighter.GetPosV2().x;
    numbers["is a chicken"] = fighter.pGbjPolymorph() != nullptr;
    return numbers;
  }

  bool IsAskedFor(const Promise& promise) const {
    const std::string name = NameOf(promise.type);
    const std::string& rules = promise.is_for_monster ? rules_of_monster : rules_of_hero;
    const std::string short_name = name.starts_with("Bf_") ? name.substr(3) : name;
    return std::regex_search(rules, std::regex("(EBufType::" + name + "|Buff_" + short_name + ")\\b"));
  }

  // Whether the buff, or a buff or thing that comes of it, changes anything in a short fight.
  bool ChangesAnything(const Promise& promise) {
    Monster& monster = MonsterAhead(1);
    Character& owner = promise.is_for_monster ? static_cast<Character&>(monster) : hero();
    Character& enemy = promise.is_for_monster ? static_cast<Character&>(hero()) : monster;
    owner.pStatus()._hp = owner.pStatus().pHpMax_Calculated() / 2;
    stats()._mp = stats().pMpMax_Calculated() / 2;
    const Numbers before = Standing(owner), enemy_before = Standing(enemy);
    if (promise.type != EBufType::None) Give(owner, promise.type, promise.parameters);
    bool has_changed = false;
    for (int round = 0; round < 5 && !has_changed; ++round) {
      SetOff(owner, enemy);
      Pass(0.25f);
      has_changed = Standing(owner) != before || Standing(enemy) != enemy_before || !enemy.pBuffs().pBuffs().empty() ||
                    !ColliderEntityManager::Instance()->pEntities().empty();
    }
    owner.pBuffs().Clear();
    enemy.pBuffs().Clear();
    ColliderEntityManager::Instance()->DespawnAll();
    MonsterManager::Instance()->DespawnAll();
    hero().ChangeStateWaiting();
    hero().SetPos(2, room().GetPos_Bottom());
    RebuildStats();
    return has_changed;
  }
};

TEST_F(PromisesTest, EveryBuffThatARowGivesDoesSomething) {
  ASSERT_FALSE(ChangesAnything({"nothing", EBufType::None, {}}));
  for (const Promise& promise : Promises::OfAllTables())
    EXPECT_TRUE(IsAskedFor(promise) || ChangesAnything(promise)) << promise.row;
}

TEST_F(PromisesTest, EveryOptionOfEquipmentDoesSomething) {
  const std::string pay = (std::ostringstream() << std::ifstream("server/stages/Earnings.cpp").rdbuf()).str();
  std::set<EEquipOption> options;
  for (const auto* row : Table_Item_Equipment_RandOption::_list) options.insert(row->_equip_option);
  const EquipInfo ring;
  for (const EEquipOption option : options) {
    const Numbers before = Standing(hero());
    stats().SetOption(ring, EquipOption(0, option, 10'000, 10'000));
    EXPECT_TRUE(Standing(hero()) != before || pay.find("EEquipOption::" + EnumName(option)) != std::string::npos)
        << EnumName(option);
  }
}

// ---- Texts ----

// The numbers in a text that its row's parameters do not have, neither as they are, nor in percent or minutes.
std::vector<std::string> Unfounded(const std::string& text, const std::vector<float>& parameters) {
  static const std::regex kNumber(R"(\d[\d,]*(\.\d+)?)");
  std::vector<std::string> unfounded;
  for (std::sregex_iterator found(text.begin(), text.end(), kNumber), end; found != end; ++found) {
    std::string digits = found->str();
    std::erase(digits, ',');
    const double number = std::stod(digits);
    const auto is_it = [number](double value) { return std::abs(value - number) < 0.051; };  // texts round to tenths
    if (std::ranges::none_of(parameters,
                             [&](double value) { return is_it(value) || is_it(value * 100) || is_it(value / 60); }))
      unfounded.push_back(digits);
  }
  return unfounded;
}

template <class... Lists>
std::vector<float> Together(const Lists&... lists) {
  std::vector<float> all;
  (all.insert(all.end(), lists.begin(), lists.end()), ...);
  return all;
}

TEST_F(PromisesTest, TheNumbersInTextsAreThoseThatAct) {
  const auto check = [](const char* table, const auto& row, const std::string& text,
                        const std::vector<float>& parameters) {
    EXPECT_EQ(Unfounded(text, parameters), std::vector<std::string>()) << table << " " << row._key << ": " << text;
  };
  const auto add_what_lanterns_do = [](EBufType type, std::vector<float> parameters) {
    if (type == Ps_Lantern) parameters.push_back(0.2f);
    if (type == Perk_09_Hermit_1_0 || type == Perk_09_Hermit_1_1) parameters.push_back(4 * parameters[0]);
    return parameters;
  };
  for (const auto* row : Table_Perk::_list)
    check("Perk", *row, TableManager::GetPerkDesc(row->_key), add_what_lanterns_do(row->_buf, Together(row->_buf_p)));
  for (const auto* row : Table_Skill_Passive::_list)
    check("Skill_Passive", *row, TableManager::GetPassiveDesc(row->_key),
          add_what_lanterns_do(row->_buf[0], Together(row->_buf0_p, row->_buf1_p)));
  for (const auto* row : Table_Skill_Active::_list)
    check("Skill_Active", *row, TableManager::GetSkillDesc_1(row->_key) + TableManager::GetSkillDesc_2(row->_key),
          Together(row->_hit0_p, row->_hit1_p, row->_hit2_p, row->_self0_p, row->_self1_p, row->_self2_p));
  for (const auto* row : Table_Character_Skin::_list)
    if (row->_bonus_desc != 0)
      check("Character_Skin", *row, TableManager::GetString(row->_bonus_desc),
            Together(row->_buff0_p, row->_buff1_p, row->_buff2_p, row->_buff3_p));
  for (const auto* row : Table_Item_LegendOption::_list)
    check("LegendOption", *row, engine::Format(TableManager::GetLegendOptionDesc(row->_key), ""),
          Together(row->_buff_p_0));
  for (const auto* row : Table_Item_Potion::_list)
    check("Item_Potion", *row, TableManager::GetItemDesc(row->_key), Together(row->_params));
  for (const auto* row : Table_Item_Food::_list)
    check("Item_Food", *row, TableManager::GetItemDesc(row->_key), Together(row->_params_1, row->_params_2));
}

}  // namespace
