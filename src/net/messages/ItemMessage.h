#pragma once

struct DBGame_tb_item_option;
namespace PlayerEvent {
class ItemInfo;
}

// The options of an item that another player wears. Curse, repairs and rarity do not come with the message:
// they are 0.
std::shared_ptr<DBGame_tb_item_option> MakeItemOption(const PlayerEvent::ItemInfo& item);
