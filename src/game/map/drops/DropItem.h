#pragma once
#include "core/FSM.h"
#include "game/combat/Entity.h"

class ItemInfo;

enum class EDropItemState : int32_t { None, Nothing, Enter, Idle, Follow, Caught, CaughtCancel };

// An item that is to fall into a room.
struct ItemDrop {
  std::string uid;  // the server's name for it; empty for what only this client knows
  std::shared_ptr<ItemInfo> item;
  int32_t count = 1;
  bool vested = false;
  int32_t roomID = 0;
  float x = 0;      // where it is thrown from
  float delay = 0;  // seconds
  bool is_boss_item = false;
  // The first lets it be caught in the air, unless the second is set.
  bool force_auto_take = true, spawn_only = false;
};

// An item that lies in a room. It flies out of its source, hovers, is drawn to the hero and caught, or bounces back when
// there is no room for it. What the server has dropped vanishes after five minutes.
class DropItem final : public Entity {
 public:
  using Entity::Init;
  // Throws it into its room. Without an item it despawns at once.
  void Init(const ItemDrop& drop);

  const std::string& pItemUID() const { return _itemUID; }  // empty for what only this client knows
  const std::shared_ptr<ItemInfo>& pItemInfo() const { return _itemInfo; }
  int32_t pItemCount() const { return _itemCount; }
  void pItemCount(int32_t count) { _itemCount = count; }
  bool pVested() const { return _vested; }
  FSMSystem<EDropItemState>& pFsm() { return _fsm; }

  engine::SceneObject* pIcon() const { return _icon.get(); }
  void pIcon(engine::SceneObject* icon) { _icon = icon; }
  void ReleaseIcon();
  Box pBoxWorld_Collider() const { return GetBoxWorld("Collider"); }
  // Without a colour the outline takes that of the rarity.
  void UpdateIconOutlineColor(std::optional<engine::Color> fixedColor = {});

  // Whether the bags have room for all of it.
  bool Fits() const;
  bool IsDoorKey() const;
  // Hands it to the hero and despawns, or bounces back.
  void PickUp();

  void Despawn() override;
  void SetAlpha(float a) override;
  void OnCreated() override;

 private:
  void InitStates();
  engine::Task<> CoCheckTimeOut();
  engine::Task<> CoBlinking();
  bool IsFromServer() const;
  bool TakeDoorKey();
  bool TakeInTutorial();
  void EndPickUp(bool taken);

  FSMSystem<EDropItemState> _fsm;
  engine::Spawned<engine::SceneObject> _icon;
  std::string _itemUID;
  std::shared_ptr<ItemInfo> _itemInfo;
  int32_t _itemCount = 0;
  bool _vested = false;
};
