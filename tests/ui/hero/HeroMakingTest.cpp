/*
 * Checks what becomes of a hero's typed name, at creation and at renaming, and that random looks
 * survive a walk through the hair colours. The name tests feed small tables to the static
 * functions of HeroNames, where creation and renaming follow different rules; the hair test
 * compares one CustomInfo with a copy taken before.
 */
#include "data/lookups/Looks.h"
#include "tests/game/Arena.h"
#include "ui/hero/making/CustomInfo.h"
#include "ui/hero/making/HeroNames.h"

namespace {

struct HeroMakingTest : Arena {};

TEST_F(HeroMakingTest, TypedNamesAreCleaned) {
  struct Case {
    const char *typed, *created, *renamed;
  };
  // Creation drops the inner space, cuts to eight letters and widens the comma, while renaming
  // keeps the inner space and drops the comma; both take "drop" out of "Raindrop".
  for (const auto& [typed, created, renamed] :
       {Case{" Old Pip ", "OldPip", "Old Pip"}, Case{"Pippopotamus", "Pippopot", "Pippopotamus"},
        Case{"Pi,p", "Pi，p", "Pip"}, Case{"Raindrop", "Rain", "Rain"}}) {
    EXPECT_EQ(HeroNames::CleanForCreation(typed), created);
    EXPECT_EQ(HeroNames::CleanForRenaming(typed), renamed);
  }
}

TEST_F(HeroMakingTest, NobodySpeaksForTheGame) {
  for (const char* refused : {"gm", "GM Pip", "ADMIN", "AdminBob", "duskmere", "바보"})
    EXPECT_FALSE(HeroNames::CheckForRenaming(refused, "Pip")) << refused;
  // "Sigma" contains "gm" and "Badminton" contains "admin", so a plain search inside the word
  // would refuse them.
  for (const char* innocent : {"Sigma", "Badminton", "Ecosystem"})
    EXPECT_TRUE(HeroNames::CheckForRenaming(innocent, "Pip")) << innocent;
}

TEST_F(HeroMakingTest, NamesHaveTheirLengths) {
  struct Case {
    size_t letters;
    bool creates, renames;
  };
  for (const auto [letters, creates, renames] : {Case{0, false, false}, Case{1, false, false}, Case{2, true, true},
                                                 Case{8, true, true}, Case{9, false, true}, Case{17, false, false}}) {
    EXPECT_EQ(HeroNames::CheckForCreation(std::string(letters, 'o')), creates) << letters;
    EXPECT_EQ(HeroNames::CheckForRenaming(std::string(letters, 'o'), "Pip"), renames) << letters;
  }
  EXPECT_FALSE(HeroNames::CheckForRenaming("Pip", "Pip"));
}

TEST_F(HeroMakingTest, HairKeepsItsStyleThroughAllColours) {
  CustomInfo looks;
  looks.WearRandom(engine.random);
  const CustomInfo first = looks;
  // One step for each colour is a full round, so the keys must end where they began.
  for (size_t step = 0; step < HairColors().size(); ++step) {
    looks.StepHairColor(1);
    EXPECT_EQ(looks._hair_front->_Group, first._hair_front->_Group);
  }
  EXPECT_EQ(looks.Keys(), first.Keys());
}

}  // namespace
