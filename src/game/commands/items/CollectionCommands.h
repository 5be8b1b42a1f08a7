#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

enum class EItemType : int32_t;

// The collection book. A reply replaces the hero's lists, so whoever shows one reads it anew.
namespace WebClientController {

void GetCollectionItem(Callback<bool /*is_loaded*/> callback, bool show_loading = true);
// The same after a gain that the client has not counted; lights the badge of what can be claimed.
void ReloadCollection(bool show_loading = false);
// Both hand over the reply, whose "result" is 1 on success; none when the server has not answered.
void CollectionItemGradeup(int32_t item_id, Callback<const engine::ValueMap* /*reply*/> callback);
void CollectionStatLevelUp(EItemType group, Callback<const engine::ValueMap* /*reply*/> callback);

}  // namespace WebClientController
