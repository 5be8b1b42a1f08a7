/*
 * Adds single parts to a holder on demand, keeping them in the order of the layout they are copied
 * from.
 */
#include "ui/items/cells/CellPart.h"

SceneObject& MakeCellPart(SceneObject& holder, std::string_view name) {
  const SceneObject& originals = *holder.engine().Get<engine::LayoutFiles>().Find("UIItemSlot_Parts");
  const auto rank = [&](std::string_view part) {
    const SceneObject* original = originals.Find(part);
    return original ? original->SiblingIndex() : 0;
  };
  // Counted before the copy joins the holder; a child unknown to the layout ranks 0, so the part
  // goes behind it.
  const size_t behind =
      std::ranges::count_if(holder.Children(), [&](const auto& part) { return rank(part->name) <= rank(name); });
  SceneObject& part = engine::Instantiate(*originals.Find(name), &holder);
  part.SetSiblingIndex(behind);
  return part;
}
