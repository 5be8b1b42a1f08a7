/*
 * Hangs a name plate and a quest mark over a map object in the HUD. Both are made when first
 * needed, reused after that, and handed back to ResourceManager when their owner is despawned.
 * They follow the skeleton figure if the object has one, or else the object itself.
 */
#include "game/map/objects/MapObjectSigns.h"

#include "app/assets/PrefabLoader.h"
#include "data/GlobalColors.h"
#include "data/tables/TableManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/map/objects/MapObject.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPlayerName.h"
#include "ui/hud/UIQuestMark.h"

using namespace engine;

// How far signs stand above a figure's head, and above the foot of anything else, in units of the UI.
static constexpr float kNameAboveFigure = 20, kMarkAboveFigure = 100, kSignAboveThing = 200;

// Null also while the owner has no look yet, so signs set up that early are tied to the object
// itself.
static SkeletonRenderer* FigureOf(const MapObject& owner) {
  return owner.pGbjResource() ? owner.pGbjResource()->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
}

// ---- MapObject_Name ----

Task<> MapObject_Name::Init(Ref<MapObject> owner) {
  constexpr int32_t kPlates = 30;
  // A plate that exists is kept, so a repeated Init only ties it anew and sets its text again.
  if (!_nameUI && UIManager::HUDRoot())
    _nameUI =
        co_await ResourceManager::Instance().SpawnAddressable(prefab::UIPlayerName, UIManager::HUDRoot(), kPlates);
  auto* plate = _nameUI ? _nameUI->GetComponentInChildren<UIPlayerName>(true) : nullptr;
  // Checked after the wait, in which the owner or the plate may have gone.
  if (!plate || !owner) co_return;

  const std::string& name = TableManager::GetString(owner->pTableInfo()->_name);
  if (SkeletonRenderer* figure = FigureOf(*owner)) {
    plate->Init(figure, name, {0, kNameAboveFigure});
  } else {
    plate->Init(&owner->object(), name, {0, kSignAboveThing});
  }
  plate->SetColor(GlobalColors::NpcName);
}

// A plate that is switched off would count as free in its pool.
void MapObject_Name::Show(bool show) {
  if (auto* plate = _nameUI ? _nameUI->GetComponentInChildren<UIPlayerName>(true) : nullptr) plate->Show(show);
}

// The field is emptied in the same step, so a later Show finds no plate and does not touch one
// that has been given back.
void MapObject_Name::OnOwnerDespawned() {
  ResourceManager::Instance().DespawnGbj(std::exchange(_nameUI, nullptr).get());
}

// ---- MapObject_QuestIcon ----

void MapObject_QuestIcon::SetQuestMark(const MapObject& owner, Color color) {
  if (!UIManager::HUDRoot()) return;  // the scene is being left
  // Made with the first mark; later calls change only its colour and what it follows.
  if (!_questUI) {
    if (const SceneObject* source = PrefabLoader::GetUI("UIQuestMark"))
      _questUI = ResourceManager::Instance().SpawnGbj(*source, UIManager::HUDRoot()).GetComponent<UIQuestMark>();
  }
  if (!_questUI) return EditorDebug::LogError("QUEST UI IS NULL, fail to SpawnAddressable");
  _questUI->SetColor(color);
  if (SkeletonRenderer* figure = FigureOf(owner)) {
    _questUI->Init(figure, {0, kMarkAboveFigure});
  } else {
    _questUI->Init(&owner.object(), {0, kSignAboveThing});
  }
}

void MapObject_QuestIcon::Show(bool show) {
  if (_questUI) _questUI->Show(show);
}

void MapObject_QuestIcon::OnOwnerDespawned() {
  UIQuestMark* mark = std::exchange(_questUI, nullptr).get();
  if (!mark) return;
  // Reset comes before the return, while the mark still belongs to this object.
  mark->Reset();
  ResourceManager::Instance().DespawnGbj(&mark->object());
}
