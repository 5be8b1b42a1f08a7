/*
 * Switches props between a full and a spent look and hands out their loot once. A loaded look
 * starts spent; setting the items fills it, and taking them spends it again. The shared steps are
 * in LootProp, which leaves the drawing to each kind's ShowFull. The kinds without loot keep a
 * flag of their own and show the matching part.
 */
#include "game/map/objects/Props.h"

#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "engine/core/Engine.h"

using namespace engine;

// ---- LootProp ----

void LootProp::OnLookLoaded() {
  AvailableInterativeMapObject::OnLookLoaded();
  StopFlash();
  _isOpen = true;
  ShowFull(false);
}

void LootProp::OnSettingItems() {
  // An empty list leaves the prop spent, except for kinds that look full regardless.
  if (_items->empty() && !FillsWhenEmpty()) return;
  _isOpen = isUsed = false;
  ShowFull(true);
}

void LootProp::Take() {
  // Marks it open and tests the old value in one step, so the loot drops once however often this
  // is called.
  if (std::exchange(_isOpen, true)) return;
  ShowFull(false);
  SpawnItems();
  UseItem();
  PlayOpening(BurstPart());
}

// ---- Things with a lid ----

void LiddedProp::ShowFull(bool full) {
  ShowPart("Open", !full);
  ShowPart("Close", full);
}

void TreasureBox_Gold::Take() {
  // The base Take does not tell whether it opened anything, so this check keeps a second call from
  // broadcasting again.
  if (pIsOpen()) return;
  LiddedProp::Take();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnOpenedGoldTreasureBox(this));
}

void TreasureBox_Cursed::OnLookLoaded() {
  // Must come before the base call, which runs ShowFull, and that reads this flag.
  _isRelease = false;
  LiddedProp::OnLookLoaded();
}

void TreasureBox_Cursed::ShowFull(bool full) {
  ShowPart("Open", !full && !_isRelease);
  ShowPart("Close", full && !_isRelease);
  ShowPart("Open_Release", !full && _isRelease);
  ShowPart("Close_Release", full && _isRelease);
}

void TreasureBox_Cursed::Release() {
  if (pIsOpen()) return;
  _isRelease = true;
  ShowFull(true);
}

// ---- Things to rummage in ----

void SparklingProp::OnLookLoaded() {
  if (!Part("Points")) EditorDebug::LogError("no _effectsParent");
  LootProp::OnLookLoaded();
}

void SparklingProp::ShowFull(bool full) { full ? LightSparkles(_items->size()) : ShowPart("Points", false); }

void SparklingProp::LightSparkles(size_t count) {
  SceneObject* points = Part("Points");
  if (!points) return;
  points->SetActive(true);
  std::vector<SceneObject*> sparkles;
  for (const auto& child : points->Children()) sparkles.push_back(child.get());
  engine().effect_random.Shuffle(sparkles);
  // With 5 children and 2 items, two random ones light up; with 7 items all five do.
  for (size_t i = 0; i < sparkles.size(); ++i) sparkles[i]->SetActive(i < count);
}

void BookShelf::SetQuestProbeKey(int32_t questProbeKey) {
  SparklingProp::SetQuestProbeKey(questProbeKey);
  SceneObject* points = Part("Points");
  if (!points) return;
  // Leaves sparkles that already show items alone, and lights a single one otherwise.
  if (questProbeKey != 0 && !points->IsActive()) LightSparkles(1);
  // Once the quest is over, the sparkle goes out only if no list of contents was set.
  if (questProbeKey == 0 && !_items) points->SetActive(false);
}

// ---- Others ----

void GemProp::ShowFull(bool full) {
  ShowPart("Stuck", full);
  ShowPart("Taken", !full);
}

void Lantern_Oil::OnLookLoaded() {
  if (!Part("Effect")) EditorDebug::LogError("no Effect");
  LootProp::OnLookLoaded();
}

void ElderBook::OnLookLoaded() {
  AvailableInterativeMapObject::OnLookLoaded();
  SetOpen(true);
}

void ElderBook::SetOpen(bool open) {
  _isOpen = open;
  ShowPart("Open", open);
  ShowPart("Close", !open);
}

void FallenAngel::OnLookLoaded() {
  AvailableInterativeMapObject::OnLookLoaded();
  SetReleased(false);
}

void FallenAngel::Release() {
  SetReleased(true);
  UseItem();
}

void FallenAngel::SetReleased(bool released) {
  _isRelease = released;
  ShowPart("Cursed", !released);
  ShowPart("Released", released);
}

void DevilStatue::OnLookLoaded() {
  AvailableInterativeMapObject::OnLookLoaded();
  ShowPart("Cursed", false);
  _isRelease = true;
}

void RewardGoldBox::Init(int32_t roomID, Vec3 position) {
  PlaceFreely(roomID, position);
  StopFlash();
  SetOpen(true);
}

void RewardGoldBox::Take() {
  if (_isOpen) return;
  SetOpen(true);
  PlayOpening("Open");
}

void RewardGoldBox::SetOpen(bool open) {
  _isOpen = open;
  ShowPart("Open", open);
  ShowPart("Close", !open);
}
