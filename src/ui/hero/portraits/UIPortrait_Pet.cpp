/*
 * Puts a pet's live figure on a stage among widgets. A key leads through the pet table to a
 * prefab, which a job spawns and Release hands back.
 */
#include "ui/hero/portraits/UIPortrait_Pet.h"

#include "app/assets/ResourceManager.h"
#include "tables/Item.h"
#include "ui/hero/portraits/Figures.h"

REGISTER_COMPONENT(UIPortrait_Pet);

void UIPortrait_Pet::Init(int32_t petKey) {
  if (const auto* pet = Table_Item_Pet::GetItem(petKey)) Init(pet->_resource);
}

void UIPortrait_Pet::Init(prefab id) {
  Release();
  _showing = Start(CoShow(id));
}

Task<> UIPortrait_Pet::CoShow(prefab id) { _resource = co_await Figures::Spawn(_stage, id); }

void UIPortrait_Pet::Release() {
  // Stopped first, so that a spawn still under way cannot fill _resource after it was emptied.
  _showing.Stop();
  ResourceManager::Instance().DespawnGbj(std::exchange(_resource, nullptr).get());
}
