/*
 * Checks how MakeItemOption turns an ItemInfo message into item options: mp, seal, option values
 * and runes are carried over, while a set curse arrives as 0.
 */
#include "data/records/ItemOptions.h"
#include "net/messages/ItemMessage.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Item.h"

TEST(ItemMessage, BecomesOptions) {
  PlayerEvent::ItemInfo item;
  item.set_mp(15);
  item.set_sealed(true);
  item.set_cursed(1);
  item.add_options()->set_value(3);
  item.add_runes()->set_rune(7011);
  const auto options = MakeItemOption(item);
  EXPECT_EQ(options->mp, 15);
  EXPECT_TRUE(options->is_sealed);
  EXPECT_EQ(options->cursed, 0) << "others don't see it";
  EXPECT_EQ(options->options->options.at(0)->_value, 3);
  EXPECT_EQ(options->runes->Cost(), 3);
}
