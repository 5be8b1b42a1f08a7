// What the tables promise to a player, some rule must keep. These tests walk the content's own rows, so that a new one is
// tested as soon as it is written.
#include <filesystem>
#include <fstream>
#include <regex>

#include "data/lookups/Guild.h"
#include "data/tables/EnumMembers.h"
#include "data/tables/TableManager.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/items/ItemInfo.h"
#include "records/Guild.h"
#include "tables/Character.h"
#include "tables/Equipment.h"
#include "tables/Item.h"
#include "tables/Skill.h"
#include "tables/World.h"
#include "tests/game/buffs/BuffTest.h"

namespace {

// A buff that a row gives.
struct Promise {
  // Table, key and type of the row, for the message of a failing test.
  std::string row;
  EBufType type;
  BuffParameters parameters;
  // Says who bears the buff, not whose row it is. It selects the owner in ChangesAnything and the
  // sources that IsAskedFor searches.
  bool is_for_monster = false;
};

// Collects the buffs that the content gives, one promise for each pair of type and bearer. The
// order in which OfAllTables walks the tables decides which row a failure names and whose
// parameters are tried; a later row with the same pair but other numbers adds nothing.
class Promises {
 public:
  static std::vector<Promise> OfAllTables() {
    Promises all;
    for (const auto* row : Table_Character_Skin::_list) {
      // The row keeps its four parameter lists in separate fields; the array lines them up with
      // the indices of _buff.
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
    // A skill without a base row counts as a hero's.
    return row && row->_characterType == ECharacterType::Monster;
  }
  void AddSkill(const Table_Skill_Active::Values& row) {
    const bool is_of_monster = IsOfMonster(row._key);
    const std::array on_target{&row._hit0_p, &row._hit1_p, &row._hit2_p};
    const std::array on_caster{&row._self0_p, &row._self1_p, &row._self2_p};
    for (size_t i = 0; i < on_target.size(); ++i) {
      // What a hit gives is borne by the other side, so a hero's skill promises it to a monster
      // and a monster's skill to the hero. What the skill gives its caster goes the opposite way.
      Add("Skill_Active", row, row._hit_buf[i], *on_target[i], !is_of_monster);
      Add("Skill_Active", row, row._self_buf[i], *on_caster[i], is_of_monster);
    }
  }
  // Of the rows that give the same to the same, the first stands for all.
  void Add(const char* table, const auto& row, EBufType type, const BuffParameters& parameters,
           bool is_for_monster = false) {
    // None marks an unused slot. The insertion is itself the test for a duplicate: emplace reports
    // false when the pair is already known.
    if (type == EBufType::None || !_seen.emplace(type, is_for_monster).second) return;
    _promises.push_back(
        {table + (" " + std::to_string(row._key)) + ": " + EnumName(type), type, parameters, is_for_monster});
  }

  std::vector<Promise> _promises;
  std::set<std::pair<EBufType, bool>> _seen;
};

// A file that cannot be opened yields an empty text and no error. Paths are relative, so the tests
// depend on the working directory.
std::string ReadSource(const std::filesystem::path& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

bool Contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

bool HasWord(const std::string& text, const std::string& word) {
  // Looks at the character after the match and not at the one before, so callers put a prefix such
  // as "EBufType::" in front. "EBufType::Stun" is not found in "EBufType::StunMore". At the very
  // end of the text, the index gives the terminating null character, which also ends a word.
  for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1))
    if (const char next = text[at + word.size()]; !std::isalnum(next) && next != '_') return true;
  return false;
}

// The sources below `folder` whose path `is_wanted`.
std::string ReadSources(const std::function<bool(const std::string& path)>& is_wanted,
                        const char* folder = "src/game") {
  std::string sources;
  // Throws if the folder does not exist, so a wrong working directory fails loudly here.
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
    if (file.path().extension() == ".cpp" && is_wanted(file.path().generic_string()))
      sources += ReadSource(file.path());
  return sources;
}

// Judges a promise in two ways: by searching the source text of the rules for the buff's name, and
// by playing a short fight and comparing snapshots from before and after. The constructor prepares
// a hero on whom small effects show. GoogleTest makes a new fixture for each test, so the sources
// are read again every time.
struct PromisesTest : BuffTest {
  // All that may read a number of a fighter's status. The refresh only writes.
  const std::string readers =
      ReadSources([](const std::string& path) { return !Contains(path, "HeroStatus_Refresh"); });
  // All that may ask whether a monster, or a hero, has a buff.
  const std::string rules_of_monsters = ReadSources(
      [](const std::string& path) { return !Contains(path, "game/buffs/") || Contains(path, "BuffResistance"); });
  // The code of the buffs themselves is left out, apart from BuffResistance, because a buff's
  // class that names its own type would prove nothing. Rules for monsters, field_pvp and party do
  // not count for a hero.
  const std::string rules_of_heroes = ReadSources([](const std::string& path) {
    return !Contains(path, "game/monsters/") && !Contains(path, "game/field_pvp/") && !Contains(path, "game/party/") &&
           (!Contains(path, "game/buffs/") || Contains(path, "BuffResistance"));
  });
  const std::shared_ptr<SkillInfo> waiting_skill = std::make_shared<SkillInfo>(2071);

  PromisesTest() {
    engine.random.Script({0});  // whatever may happen does
    DBStat& own = *stats()._dbStat;
    own._str = own._int = 20;  // a young hero's: a part of so few must be a point, too
    own._dex = own._con = own._wis = own._luk = 7;
    // The derived numbers do not follow the saved stats by themselves, so they are rebuilt before
    // a test takes a snapshot.
    RebuildStats();
    LightLantern(300);
    waiting_skill->_coolTime = 1000;
    // Puts the waiting skill into the first quick slot, where buffs that shorten cool-downs can
    // find something to shorten.
    hero()._skillmanager->pQuicks()[0]->_linkedSlot = std::make_shared<SkillSlot>();
    hero()._skillmanager->pQuicks()[0]->_linkedSlot->_skillInfo = waiting_skill;
  }

  // Whether a number is more than filled in: whoever does that names the field as `&HeroStatus::_field`.
  bool IsRead(const std::string& number) const {
    // One mention without a colon before it suffices: `status._heal_rate` counts as reading,
    // `&HeroStatus::_heal_rate` does not.
    for (size_t at = readers.find(number); at != std::string::npos; at = readers.find(number, at + 1))
      if (readers[at - 1] != ':') return true;
    return false;
  }
  // Keeps the answers, since a snapshot asks about dozens of numbers and each new question
  // searches the whole source text. The cache is mutable so that const methods can fill it.
  bool IsKnownToBeRead(const std::string& number) const {
    const auto known = _read.find(number);
    return known != _read.end() ? known->second : _read.emplace(number, IsRead(number)).first->second;
  }

  // Everything about a fighter that a rule reads.
  Numbers Standing(const Character& fighter) const {
    Numbers numbers = NumbersOf(fighter);
    std::erase_if(numbers, [&](const auto& entry) {
      // Cuts a key back to the bare name: "pHpMax_Calculated()" becomes "pHpMax_Calculated" and
      // "_reflexInfos.size()" becomes "_reflexInfos". A key without either character stays whole.
      const std::string name = entry.first.substr(0, entry.first.find_first_of("(."));
      // Keys with a space are descriptions and not fields, so they go. Those that matter to a
      // rule, such as "is a chicken", are put back below.
      return Contains(name, " ") || !IsKnownToBeRead(name);
    });
    numbers["HP"] = fighter.pStatus()._hp;
    numbers["place"] = fighter.GetPosV2().x;
    numbers["is a chicken"] = fighter.pGbjPolymorph() != nullptr;
    numbers["is invincible"] = fighter.pBuffs().HasBuff(Bf_Invincibility);
    if (!fighter.IsHero()) return numbers;
    numbers["MP"] = fighter.pHeroStatus()->_mp;
    numbers["oil burnt"] = Lantern::Instance()->pConsumeRate();
    // The sum stays level while time merely passes: 1000 left at second 5 and 991 left at second
    // 14 both give 1005. A cool-down that a buff has shortened makes it drop. Rounding hides the
    // small drift of the fractions.
    numbers["waits until"] = std::round(waiting_skill->_remainTime + engine.clock.real_time);
    return numbers;
  }

  bool IsAskedFor(const Promise& promise) const {
    const std::string name = EnumName(promise.type),
                      &rules = promise.is_for_monster ? rules_of_monsters : rules_of_heroes;
    // Rules may name the enumerator or the buff's class, whose name lacks the prefix "Bf_": for
    // Bf_AutoFood the search is for "Buff_AutoFood".
    return HasWord(rules, "EBufType::" + name) ||
           HasWord(rules, "Buff_" + (name.starts_with("Bf_") ? name.substr(3) : name)) ||
           HasWord(readers, "hero->pBuffs().GetBuff<Buff_" + name);  // a monster may ask the hero that it sees
  }

  // Whether the buff, or a buff or thing that comes of it, changes anything in a short fight, as the light fades.
  bool ChangesAnything(const Promise& promise) {
    Monster& monster = MonsterAhead(0.8f);
    // Equal bounds take the spread out of the monster's attack.
    monster.pStatus()._att_min_phy = monster.pStatus()._att_max_phy = 100;
    Character& owner = promise.is_for_monster ? static_cast<Character&>(monster) : hero();
    Character& enemy = promise.is_for_monster ? static_cast<Character&>(hero()) : monster;
    // Health starts at half, and so does mana below, so that a gain can show as well as a loss.
    owner.pStatus()._hp = owner.pStatus().pHpMax_Calculated() / 2;
    stats()._mp = stats().pMpMax_Calculated() / 2;
    // Brings the oil back to 300 after an earlier fight has burnt some: with 50 left, the amount
    // to subtract is -250.
    Lantern::Instance()->SubOil(Lantern::Instance()->pOil() - 300, true);
    waiting_skill->_remainTime = 1000;

    // Taken before the buff is given, so that what it changes at once counts too. Neither is
    // const, because the last step corrects one of them.
    Numbers before = Standing(owner), enemy_before = Standing(enemy);
    const auto has_changed = [&] {
      // A buff on the enemy or an area on the field is proof enough, even while the numbers are
      // still the same. This needs a field without leftovers, which CleanUp provides.
      return Standing(owner) != before || Standing(enemy) != enemy_before || !enemy.pBuffs().pBuffs().empty() ||
             !ColliderEntityManager::Instance()->pEntities().empty();
    };
    if (promise.type != EBufType::None) Give(owner, promise.type, promise.parameters);
    // A legend with a cool-down may begin by resting, which could outlast the fight, so it is made
    // ready at once.
    if (auto* resting = owner.pBuffs().GetBuff<Buff_LegendWithCoolDown>(promise.type)) resting->_remainTime = 0;
    // The steps build on one another and share one fight. Comparing after each of them catches a
    // change that a later step would undo, and the repeated rounds reach buffs that need more than
    // one event.
    const std::function<void()> steps[] = {
        [&] { Pass(0.25f); },
        [&] { Tell(Msg::OnPlayerSkill(&blow)); },
        [&] { Tell(Msg::OnDamaged(&owner, &enemy, 10)); },
        [&] { SetOff(owner, enemy), Pass(0.25f); },
        [&] { SetOff(owner, enemy), Pass(0.25f); },
        [&] { SetOff(owner, enemy), SetOff(owner, enemy); },
        [&] { Lantern::Instance()->SubOil(250, true), Pass(0.25f); },
        [&] {
          monster.SetPos(6.5f, room().GetPos_Bottom());
          (promise.is_for_monster ? before : enemy_before)["place"] = monster.GetPosV2().x;
          Pass(9);
        },
    };
    // The comma runs the step and then yields the comparison. any_of stops at the first change, so
    // the remaining steps are skipped.
    const bool does_it = std::ranges::any_of(steps, [&](const auto& step) { return step(), has_changed(); });
    CleanUp();
    return does_it;
  }

  void CleanUp() {
    hero().pBuffs().Clear();
    ColliderEntityManager::Instance()->DespawnAll();
    MonsterManager::Instance()->DespawnAll();
    hero().ChangeStateWaiting();
    hero().SetPos(2, room().GetPos_Bottom());
    // Comes after the buffs are cleared, so the next fight starts from the hero's plain numbers.
    RebuildStats();
  }

 private:
  mutable std::map<std::string, bool> _read;
};

TEST_F(PromisesTest, EveryBuffThatARowGivesDoesSomething) {
  // The control: a fight without any buff must change nothing, or every promise below would seem
  // to be kept. ASSERT ends the test here if that fails.
  ASSERT_FALSE(ChangesAnything({"nothing", EBufType::None, {}}));
  for (const Promise& promise : Promises::OfAllTables()) {
    if (promise.type == Darkness) continue;  // only the dark knight can make it
    // The search in the text comes first, and the fight is played just for what it does not find.
    EXPECT_TRUE(IsAskedFor(promise) || ChangesAnything(promise)) << promise.row;
  }
}

TEST_F(PromisesTest, EveryOptionOfEquipmentDoesSomething) {
  const std::string pay = ReadSource("server/stages/Earnings.cpp");
  std::set<EEquipOption> options;
  for (const auto* row : Table_Item_Equipment_RandOption::_list) options.insert(row->_equip_option);
  const EquipInfo ring(11180);
  for (const EEquipOption option : options) {
    // Taken anew for each option, because the earlier ones stay on the hero and pile up.
    const Numbers before = Standing(hero());
    stats().SetOption(ring, EquipOption(0, option, 10'000, 10'000));
    // An option that moves no number of the hero may still count for the server's pay, where its
    // name must then appear.
    EXPECT_TRUE(Standing(hero()) != before || pay.find("EEquipOption::" + EnumName(option)) != std::string::npos)
        << EnumName(option);
  }
}

TEST_F(PromisesTest, EveryGuildSkillDoesSomething) {
  const std::string server = ReadSources([](const std::string&) { return true; }, "server");
  // The record and this variable share one object, so the changes made below reach the hero's
  // guild.
  const auto guild = record().guild_info = std::make_shared<DBGame_GuildInfo>();
  guild->guild->id = 1;
  guild->member_me = std::make_shared<DBGame_tb_guild_member>();
  guild->member_me->grade = 1;
  const auto skill = guild->skills.emplace_back(std::make_shared<DBGame_tb_guild_skill>());
  skill->skill_level = 10;
  for (const auto* row : Table_Guild_GuildSkill::_list) {
    skill->skill_id = row->_key;
    // With no time left the skill sleeps. The message has to follow here as well, or the snapshot
    // would still hold the effect of the previous row's skill.
    skill->remain_sec = 0;
    Tell(Msg::PlayerUpdateGuildBuff());
    const Numbers asleep = Standing(hero());
    skill->remain_sec = 3600;
    Tell(Msg::PlayerUpdateGuildBuff());
    EXPECT_TRUE(Standing(hero()) != asleep ||
                HasWord(server, "EGuildSkill::" + EnumName(static_cast<EGuildSkill>(row->_key))))
        << row->_name;
  }
}

TEST_F(PromisesTest, EveryBoostThatAnItemGivesIsThereAfterwards) {
  for (const auto* row : Table_Item_Buffs::_list) {
    DBGame_tb_player_buff saved;
    saved.buff_id = row->_buff_id;
    // The boost ends _value[0] seconds from now, so a row without a positive duration would have
    // run out already.
    saved.endTime = static_cast<float>(engine.clock.real_time) + row->_value[0];
    EXPECT_TRUE(Buff_Creator::Create(hero().pBuffs(), &hero(), saved)) << row->_key;
  }
}

// ---- Texts ----

// The numbers in a text that its row's parameters do not have, neither as they are, nor in percent or minutes.
std::vector<std::string> Unfounded(const std::string& text, const std::vector<float>& parameters) {
  // Takes "1,500.5" as one number, which becomes 1500.5 once the comma is gone. A comma that
  // merely follows a number, as in "3, 4", is caught too and erased in the same way.
  static const std::regex kNumber(R"(\d[\d,]*(\.\d+)?)");
  std::vector<std::string> unfounded;
  for (std::sregex_iterator found(text.begin(), text.end(), kNumber), end; found != end; ++found) {
    std::string digits = found->str();
    std::erase(digits, ',');
    const double number = std::stod(digits);
    // Half a tenth is the most that rounding can shift a number; the extra 0.001 absorbs the error
    // of floats. A value of 8.25 may thus appear as 8.3.
    const auto is_it = [number](double value) { return std::abs(value - number) < 0.051; };  // texts round to tenths
    // A parameter of 0.15 accounts for "15" and one of 1800 for "30". Without parameters, any
    // number in the text is unfounded.
    if (std::ranges::none_of(parameters,
                             [&](double value) { return is_it(value) || is_it(value * 100) || is_it(value / 60); }))
      unfounded.push_back(digits);
  }
  return unfounded;
}

float NumberIn(const std::string& name) {
  // Reads from the first digit on, and stof stops where the number ends: "Bf_GoldBoost_10Percents"
  // gives 10. A name without digits gives 0.
  const size_t begin = name.find_first_of("0123456789");
  return begin == std::string::npos ? 0 : std::stof(name.substr(begin));
}

template <class... Lists>
std::vector<float> Together(const Lists&... lists) {
  // The fold appends the lists one after another, so they may be containers of different types or
  // lengths.
  std::vector<float> all;
  (all.insert(all.end(), lists.begin(), lists.end()), ...);
  return all;
}

TEST_F(PromisesTest, TheNumbersInTextsAreThoseThatAct) {
  const auto check = [](const char* table, const auto& row, const std::string& text,
                        const std::vector<float>& parameters) {
    // Compares with an empty list instead of testing for emptiness, so that a failure prints the
    // offending numbers.
    EXPECT_EQ(Unfounded(text, parameters), std::vector<std::string>()) << table << " " << row._key << ": " << text;
  };
  const auto add_what_lanterns_do = [](EBufType type, std::vector<float> parameters) {
    // These buffs also act with numbers that are not among their parameters, so those are added
    // here: 0.2 accounts for "20" in a text. For the two Hermit perks it is four times the first
    // parameter, so 0.05 also admits "20".
    if (type == Ps_Lantern) parameters.push_back(0.2f);
    if (type == Perk_09_Hermit_1_0 || type == Perk_09_Hermit_1_1) parameters.push_back(4 * parameters[0]);
    return parameters;
  };
  for (const auto* row : Table_Perk::_list)
    check("Perk", *row, TableManager::GetPerkDesc(row->_key), add_what_lanterns_do(row->_buf, Together(row->_buf_p)));
  for (const auto* row : Table_Skill_Passive::_list)
    check("Skill_Passive", *row, TableManager::GetPassiveDesc(row->_key),
          add_what_lanterns_do(row->_buf[0], Together(row->_buf0_p, row->_buf1_p)));
  // Both descriptions are checked as one text against the parameters of all six buffs, so a number
  // may come from any of them.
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
  for (const auto* row : Table_Item_Buffs::_list)  // a boost's percents stand in its name
    check("Item_Buffs", *row, TableManager::GetItemDesc(row->_key),
          {NumberIn(EnumName(Table_Buff::GetItem(row->_buff_id)->_type))});
  for (const auto* row : Table_Item_Food::_list)
    check("Item_Food", *row, TableManager::GetItemDesc(row->_key), Together(row->_params_1, row->_params_2));
}

}  // namespace
