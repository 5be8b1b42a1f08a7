/*
 * Checks what is dropped with a hero and what with an account, and the colours of rarities.
 * ClearPlayer removes the chosen hero and the loaded guilds but keeps the database's players;
 * Clear removes those as well, while the push token survives both.
 */
#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "enums/Item.h"
#include "records/Database.h"
#include "records/Guild.h"
#include "records/Player.h"

namespace {

TEST(GlobalData, ClearsWhatBelongsToAHeroOrToAnAccount) {
  engine::Engine engine;
  GlobalData& data = GlobalData::Instance();
  data._push_token = "token";
  data._database->players.Set(1, std::make_shared<DBGame_tb_player>());
  // Run before each clearing, since the first one already takes the hero and the guild away.
  const auto choose_hero = [&] {
    data._selected_player = std::make_shared<DBGame_tb_player>();
    data._dic_loaded_guilds.Set(5, std::make_shared<DBGame_tb_guild>());
  };

  choose_hero();
  data.ClearPlayer();
  EXPECT_EQ(data._selected_player, nullptr);
  EXPECT_TRUE(data._dic_loaded_guilds.empty());
  EXPECT_EQ(data._database->players.size(), 1u);

  choose_hero();
  data.Clear();
  EXPECT_EQ(data._selected_player, nullptr);
  EXPECT_TRUE(data._database->players.empty());
  EXPECT_EQ(data._push_token, "token");
}

TEST(GlobalColors, KnowRarities) {
  EXPECT_EQ(GlobalColors::GetColorStringByRarity(EEquipRarity::Rare), "CEB817");
  // A value outside the known rarities gives an empty string.
  EXPECT_EQ(GlobalColors::GetColorStringByRarity(EEquipRarity{99}), "");
}

}  // namespace
