#pragma once
#include "data/lookups/Reinforce.h"

struct DBGame_tb_item_option;
struct ItemRandomOption;

namespace ItemTool {

// Does to a piece of that type what one more step of the smith does: the server when it succeeds, the client to tell what it
// would bring.
void TakeStep(EItemType type, DBGame_tb_item_option& piece);
// The scrolls that keep a piece whole if its next step fails; none where it can't shatter: in the first steps, and with
// the rune that holds it together.
ItemCount ProtectionOf(const DBGame_tb_item_option& piece);
// The values of drawn options include the bonus of the piece's level. This gives one as it is at another level.
std::shared_ptr<ItemRandomOption> AtLevel(ItemRandomOption option, int32_t from, int32_t to);

}  // namespace ItemTool
