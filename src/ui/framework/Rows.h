#pragma once
#include "ui/framework/Widgets.h"

// Copies of a part of the layout: the rows of a list, the cells of a grid. The part itself, the pattern, is hidden.

// Adds a visible copy as the last child of `parent`.
SceneObject& AddCopy(const SceneObject& pattern, SceneObject& parent);
void DestroyChildren(SceneObject& parent);

// Adds a row after the others, which stand beside their pattern.
template <class Row>
Row& AddRow(Row& pattern) {
  return *AddCopy(pattern.object(), *pattern.object().Parent()).template GetComponent<Row>();
}
// Destroys all that stands beside a pattern.
void ClearRows(const SceneObject& pattern);
// Shows so many rows after their pattern and gives them. They are made once, and those left over are hidden.
std::vector<SceneObject*> ShowRows(const SceneObject& pattern, size_t count);
