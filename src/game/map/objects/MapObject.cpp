/*
 * Gives the things that stand in a room their look, place, contents and signs. Spawned ones start
 * in Init_WithTable, which clears the last life, reads the row and loads the look; static ones
 * find their row by their kind and take over a figure that is already there. SetMapRoomID_CellID
 * then places them, using the cell size settled before. Both the row and the look can be missing,
 * so methods check for them. Messages about the hero's change of room show and hide the name and
 * quest mark.
 */
#include "game/map/objects/MapObject.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/CameraManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/sound/GameSoundManager.h"
#include "core/EnumName.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Moves.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/UIChatMessage.h"
#include "game/items/inventory/Slot.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/MapObjectSigns.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/parts/UIFollowTarget.h"

using namespace engine;
using ObserverSystem::Handler;

REGISTER_COMPONENT(MapObject);

// ---- Life ----

// Lets layouts write a kind by its name.
static bool FromText(std::string_view text, EMapObjectType& type) {
  // Only kinds numbered 0 to 255 can be found. On failure `type` is left at the last number tried.
  for (int32_t number = 0; number < 256; ++number) {
    type = static_cast<EMapObjectType>(number);
    if (EnumName(type) == text) return true;
  }
  return false;
}

void MapObject::ListFields(FieldList& fields) {
  Entity::ListFields(fields);
  // These strings are the keys in the layouts, so renaming one cuts off the values stored under
  // it.
  fields.Add("_static_object_type", _static_object_type);
  fields.Add("_static_cell_id", _static_cell_id);
  fields.Add("_static_connected_parent_mapobject_type", _static_connected_parent_mapobject_type);
}

void MapObject::OnCreated() {
  Entity::OnCreated();
  // Goes by the kind from the template, so the fields must have been filled in by now.
  if (IsStaticObject()) InitStaticObject();
}

void MapObject::InitStaticObject() {
  Init(static_cast<int32_t>(_static_object_type), EEntityType::MapObject);
  // Looked up by kind, not by key. Without a row the object stays, but pType gives None.
  _tableInfo = FindMapObject(_static_object_type);
  if (_tableInfo) return;
  EditorDebug::LogError(Format("{0} mapobject data is null. show Table_MapObject _static_object_id = {1}",
                               object().name, EnumName(_static_object_type)));
}

Task<> MapObject::Init_WithTable(int32_t key, int32_t cellSize) {
  Handler::RegListner(this, EType::OnChangeStartedPlayerMapRoom);
  Handler::RegListner(this, EType::OnChangeEndedPlayerMapRoom);
  // Cleared before the row is looked up, so that even an unknown key leaves nothing of the last
  // life.
  _items.reset();
  _buffs.clear();
  _questProbeKey = 0;
  _tableInfo = RowOf<Table_MapObject>(key);
  if (!_tableInfo) co_return;

  // With a range of 1 to 3, a `cellSize` of 0 gives 1, 2 or 3. SetSpan needs the result, so
  // placing comes later.
  _cellSize = cellSize > 0 ? cellSize : engine().random.RangeInclusive(_tableInfo->_cell_min, _tableInfo->_cell_max);
  _gbjResource = co_await ResourceManager::Instance().SpawnAddressable(_tableInfo->_resource, &object(), 1);
  RefreshBoxes(1, 1);
  for (const auto* row : BuffsOfMapObject(_tableInfo->_type))
    _buffs.push_back({row->_buff, {row->_params.begin(), row->_params.end()}});
  SetSortingLayerAndOrder(_tableInfo->_front_player ? SpriteOrderLayer::Front_MapObject : SpriteOrderLayer::MapObject,
                          0);
  SetAlpha(1);  // the look may have faded in its last life
  co_await CoDecorate();
  // Comes last, when the parts can be found and the general set-up can no longer undo what a
  // subclass does.
  OnLookLoaded();
}

Task<> MapObject::InitMapObjectWithoutSpawn(Ref<SkeletonRenderer> skeleton) {
  _gbjResource = &skeleton->object();
  if (_tableInfo) co_await CoDecorate();
}

// Reads the row unchecked, so callers must make sure that there is one.
Task<> MapObject::CoDecorate() {
  SetEnvSound();
  // Mark and name may be left from before; the name comes back only if the row wants it.
  if (_questIcon) _questIcon->OnOwnerDespawned();
  if (_name) _name->Show(false);
  if (_tableInfo->_show_name) co_await CoShowName(-1);
}

void MapObject::Despawn() {
  if (_name) _name->OnOwnerDespawned();
  if (_questIcon) _questIcon->OnOwnerDespawned();
  HideChat();
  // A static object stays with its template, so it loses only its signs and its bubble and keeps
  // its figure.
  if (IsStaticObject()) return;
  Handler::RemoveListner(this);
  // Otherwise a reused object would bring its old ambience into the next life.
  if (auto* ambience = GetComponent<AudioSource>()) SceneObject::DestroyComponent(*ambience, true);
  ResourceManager::Instance().DespawnGbj(std::exchange(_gbjResource, nullptr));
  Entity::Despawn();
}

// ---- Place ----

static bool HasCompletedQuest(int32_t quest_id) {
  auto* hero = HeroOrNull();
  // No hero, or a quest that the hero does not have, counts as not completed.
  const auto quest = hero ? hero->GetNpcQuest(quest_id) : nullptr;
  return quest && quest->is_complete;
}

void MapObject::SetMapRoomID_CellID(int32_t roomID, int32_t cellID) {
  if (IsStaticObject()) InitStaticObject();
  SetMapRoom(roomID);
  _cellID = cellID;
  if (pMap()) SetPos(pMap()->GetPos(roomID, cellID, _cellSize));
  // After SetPos, because the span is measured from the position.
  SetSpan(0);
  if (!_tableInfo) return;

  const MapRoom* room = pMap() ? pMap()->FindRoom(roomID) : nullptr;
  if (_tableInfo->_top_spawn && _gbjResource && room) {
    // Only the look is lifted to the height of the room; the object itself, and with it GetBody,
    // stays on its cells.
    const Vec3 place = _gbjResource->LocalPosition();
    _gbjResource->SetLocalPosition({place.x, room->pHeight(), place.z});
  }
  object().SetActive(IsMapObjectShown(*_tableInfo, HasCompletedQuest));
}

void MapObject::PlaceFreely(int32_t roomID, Vec3 position) {
  SetMapRoom(roomID);
  SetPos(position.xy());
  SetSpan(0.1f);
}

void MapObject::SetSpan(float margin) {
  // If a half cell were 0.5 wide, a size of 2 at x = 5 with a margin of 0.1 would reach from 3.9
  // to 6.1. The limits are stored, so a later move needs a new call.
  const float half = MapRoom::CELL_HALF_WIDTH * static_cast<float>(_cellSize) + margin;
  _left = GetPosV2().x - half;
  _right = GetPosV2().x + half;
}

Box MapObject::GetBody() const { return {_left, GetPosV2().y, _right, GetPosV2().y + 1}; }

// ---- Contents ----

static MapObjItemInfo ContentsOf(const Slot& slot) { return {"", slot._itemInfo, slot._item_count, slot._vested}; }

void MapObject::SetItems(std::vector<MapObjItemInfo> items) {
  _items = std::move(items);
  OnSettingItems();
}

void MapObject::SetItems(const std::vector<std::shared_ptr<Slot>>& slots) {
  std::vector<MapObjItemInfo> items;
  // The slots are read unchecked, so none of the pointers may be null.
  for (const auto& slot : slots) items.push_back(ContentsOf(*slot));
  SetItems(std::move(items));
}

void MapObject::SetItem(const Slot& slot) { SetItems(std::vector{ContentsOf(slot)}); }

void MapObject::AddItem(MapObjItemInfo item) {
  if (!_items) _items.emplace();
  _items->push_back(std::move(item));
  OnSettingItems();
}

void MapObject::SpawnItems() {
  DropItemManager* drops = DropItemManager::Instance();
  if (!_items || !drops) return EditorDebug::Log("empty");
  // Taken out before the first drop appears, so that a second call finds nothing and no item is
  // dropped twice.
  const std::vector<MapObjItemInfo> items = *std::exchange(_items, {});
  // The delay grows by 0.1 seconds per item: the first leaves at once, the third after 0.2.
  for (size_t i = 0; i < items.size(); ++i) {
    drops->Spawn({.uid = items[i]._itemUID,
                  .item = items[i]._itemInfo,
                  .count = items[i]._count,
                  .vested = items[i]._vasted,
                  .roomID = _roomID,
                  .x = GetPosV2().x,
                  .delay = 0.1f * static_cast<float>(i)});
  }
}

// ---- Its look ----

SceneObject* MapObject::Part(std::string_view name) const { return _gbjResource ? _gbjResource->Find(name) : nullptr; }

void MapObject::ShowPart(std::string_view name, bool show) const {
  // A look without that part is skipped quietly, so callers need not ask.
  if (SceneObject* part = Part(name)) part->SetActive(show);
}

SpritePointer MapObject::GetResourceSprite() const {
  if (!_gbjResource) return nullptr;
  const auto* renderer = _gbjResource->GetComponentInChildren<SpriteRenderer>(true);
  if (renderer && renderer->sprite) return renderer->sprite;
  // Without a row there is no name to report, so the warning is left out.
  if (_tableInfo)
    EditorDebug::LogWarning(
        Format("NO Texture : {0}/{1}", TableManager::GetString(_tableInfo->_name), _tableInfo->_key));
  return nullptr;
}

std::shared_ptr<Texture> MapObject::GetResourceTexture() const {
  const SpritePointer sprite = GetResourceSprite();
  return sprite ? sprite->texture : nullptr;
}

void MapObject::SetAlpha(float a) {
  if (!_gbjResource) return;
  // Sprites and skeletons are faded; other renderers, such as particles, keep their alpha.
  for (auto* sprite : _gbjResource->GetComponentsInChildren<SpriteRenderer>(true)) sprite->color.a = a;
  for (auto* figure : _gbjResource->GetComponentsInChildren<SkeletonRenderer>(true)) figure->skeleton().color.a = a;
}

static void PutOnLayers(const SceneObject& look, int32_t layer) {
  // Particles get a layer of their own, whatever layer was asked for.
  for (Renderer* renderer : look.GetComponentsInChildren<Renderer>(true))
    renderer->sorting_layer = dynamic_cast<ParticleSystem*>(renderer) ? SpriteOrderLayer::Particle_In_MapObject : layer;
}

void MapObject::ResetSetSortingLayerAndOrder() {
  if (!_gbjResource) return;
  // The layers are set after the sorting, so that they have the last word.
  SortRenderers(*_gbjResource);
  PutOnLayers(*_gbjResource, _sorting_layer);
}

void MapObjBackground::ResetSetSortingLayerAndOrder() {
  if (_gbjResource) PutOnLayers(*_gbjResource, _sorting_layer);
}

// ---- Effects and sounds ----

void MapObject::ShowHitEffect(Vec3 position) {
  ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::MonsterExplosion_Red, position);
}

void MapObject::SetEnvSound() {
  if (!_tableInfo || _tableInfo->_sound_pass == sound::None) return;
  GameSoundManager::Instance().AttachSound(object(), _tableInfo->_sound_pass, _tableInfo->_sound_pass_max_dist);
}

void MapObject::PlayOpening(std::string_view burst_part) {
  if (_tableInfo && _tableInfo->_sound_interaction_done != sound::None)
    GameSoundManager::Instance().PlaySFXWithTableNoTask(_tableInfo->_sound_interaction_done);
  const SceneObject* part = Part(burst_part);
  // Bursts at the object itself if the look has no such part.
  ShowHitEffect((part ? *part : object()).Position());

  SceneObject* white = Part("SpriteWhite");
  if (!white) return;
  white->SetActive(true);
  if (auto* sprite = white->GetComponent<SpriteRenderer>())
    FadeTo(*sprite, 0, 0.5f).From(1).With(Ease::InCubic).OnEnd([white] { white->SetActive(false); });
}

void MapObject::StopFlash() {
  SceneObject* white = Part("SpriteWhite");
  if (!white) return;
  // The fade is stopped before the part is hidden, or it would run on into the next flash.
  KillTweensOn(*white);
  white->SetActive(false);
}

// ---- Bubble, name and quest mark ----

Job<> MapObject::ShowChat(std::string message) { return Start(CoShowChat(std::move(message))); }

// How many units of the UI a unit of the world covers.
static float UiUnitsPerUnit() {
  const CameraManager* cameras = CameraManager::Instance();
  const RectTransform* screen = UIManager::HUDRootRectTransform();
  // The camera's size is half the height it shows. A screen 1080 high and a size of 5 give 108.
  // The 0 for a missing camera or screen leaves the bubble at its fixed margin.
  return cameras && screen ? screen->Height() / (2 * cameras->pMainCamera().size) : 0;
}

Task<> MapObject::CoShowChat(std::string message) {
  // HideChat does not clear `_message`, so the same words are refused until others have been said.
  if (message == _message || !_gbjResource) co_return;
  _message = message;
  float height = 120, left = 0;
  if (const auto* figure = _gbjResource->GetComponentInChildren<SkeletonRenderer>(true)) {
    // A head 1.5 above the feet at 108 units each gives 40 + 162 = 202.
    height = 40 + (figure->BoneInWorld("head_top").y - GetPosV2().y) * UiUnitsPerUnit();
    left = 30;
  } else if (const SpritePointer sprite = GetResourceSprite()) {
    height = 20 + sprite->WorldSize().y * UiUnitsPerUnit();
  }
  HideChat();
  const Ref<UIChatMessage> bubble = co_await UIChatMessage::Say(&object(), prefab::UIChatMessage, message, height);
  if (!bubble) co_return;
  _chat_panel = &bubble->object();
  if (auto* follower = bubble->GetComponent<UIFollowTarget>()) follower->offset.x = -left;
}

void MapObject::HideChat() { ResourceManager::Instance().DespawnGbj(std::exchange(_chat_panel, nullptr).get()); }

Job<> MapObject::ShowMapObjectName(int32_t showRoomId) { return Start(CoShowName(showRoomId)); }

Task<> MapObject::CoShowName(int32_t showRoomId) {
  if (!_tableInfo || !_tableInfo->_show_name) co_return;
  // Added once and kept; later calls only set it up anew.
  if (!_name) _name = &object().AddComponent<MapObject_Name>();
  co_await _name->Init(this);
  _name->Show(showRoomId < 0 || showRoomId == _roomID);
}

Job<bool> MapObject::SetQuestMark(bool mark, Color color) {
  if (mark) {
    if (!_questIcon) _questIcon = &object().AddComponent<MapObject_QuestIcon>();
    _questIcon->SetQuestMark(*this, color);
    const Player* hero = Player::Instance();
    // Set at once, since the next message comes only when the hero changes rooms.
    _questIcon->Show(hero && hero->pRoomID() == _roomID);
  } else if (_questIcon) {
    _questIcon->OnOwnerDespawned();
  }
  // Nothing here has to be waited for, so the job is handed back already finished.
  Job<bool> done;
  done.Finish(true);
  return done;
}

void MapObject::OnEvent(const ObserverSystem::Msg::Base& msg) {
  // The type is checked before the cast. The message that a change has started therefore hides the
  // signs, and the one that it has ended shows them if the hero arrived here.
  const bool is_here = msg._type == EType::OnChangeEndedPlayerMapRoom &&
                       msg.As<ObserverSystem::Msg::OnChangeEndedPlayerMapRoom>()._roomID_2 == _roomID;
  if (_name) _name->Show(is_here);
  if (_questIcon) _questIcon->Show(is_here);
}
