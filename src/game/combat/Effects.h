#pragma once
#include "engine/core/SceneObject.h"

// Puts every renderer from `root` down on the layer, at `order` plus the order that it was authored with. Doing so
// again never adds up.
void PutOnLayer(const engine::SceneObject& root, int32_t layer, int32_t order);
// Puts an effect in front of all figures, and of all effects before it.
void SortAsEffect(const engine::SceneObject& effect);
// Switches the parts of a pooled effect on again that have burnt out in an earlier use.
void Rekindle(const engine::SceneObject& effect);
// Sorts an effect, and plays all its particles.
void PlayEffect(const engine::SceneObject& effect);
// Lets its particles die out.
void StopEffect(const engine::SceneObject& effect);
