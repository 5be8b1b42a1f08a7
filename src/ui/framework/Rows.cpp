/*
 * Copies layout patterns and clears the copies away; ShowRows reuses what it made before, while
 * ClearRows removes it.
 */
#include "ui/framework/Rows.h"

SceneObject& AddCopy(const SceneObject& pattern, SceneObject& parent) {
  SceneObject& copy = engine::Instantiate(pattern, &parent);
  copy.SetActive(true);
  return copy;
}

void DestroyChildren(SceneObject& parent) {
  while (SceneObject* child = parent.Child(0)) child->Destroy();
}

void ClearRows(const SceneObject& pattern) {
  const SceneObject& list = *pattern.Parent();
  // Backwards, so that a destroyed child does not shift those still to be visited.
  for (size_t i = list.ChildCount(); i-- > 0;)
    if (list.Child(i) != &pattern) list.Child(i)->Destroy();
}

std::vector<SceneObject*> ShowRows(const SceneObject& pattern, size_t count) {
  SceneObject& list = *pattern.Parent();
  // With the pattern at 0 and a count of 3, the rows take places 1 to 3.
  const size_t first = pattern.SiblingIndex() + 1;
  while (list.ChildCount() < first + count) AddCopy(pattern, list);
  std::vector<SceneObject*> rows;
  for (size_t i = first; i < list.ChildCount(); ++i) {
    list.Child(i)->SetActive(i < first + count);
    if (i < first + count) rows.push_back(list.Child(i));
  }
  return rows;
}
