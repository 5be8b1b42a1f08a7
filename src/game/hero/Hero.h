#pragma once
#include "game/combat/Character.h"
#include "tables/Character.h"

class EquipInfo;
class HeroPartsChanger;
class Pet;
class Slot_Equip;
struct DBStat;

// A fighter that looks like a person: the local player, other players' avatars, the copy of a rival. It adds a skin,
// a face and hair, and a pet to what every character has.
class Hero : public Character {
 public:
  using Skin = Table_Character_Skin::Values;

  std::vector<int32_t> _customizingKeys;  // hair, eyes, mouth and body; later ones cover earlier ones
  const Skin* _skinInfo = nullptr;        // none before the first ChangeSkin
  engine::Ref<Pet> _pet;                  // once its body is there
  bool _hideSkin = false;                 // looks as without its skin, and keeps the skin's buffs
  bool _hideHelm = false;
  int32_t _memberIndex = 0;  // among the members of a party

  const Skin* pSkinInfo() const { return _skinInfo; }
  Pet* pPet() const { return _pet.get(); }
  bool pHideSkin() const { return _hideSkin; }
  bool pHideHelm() const { return _hideHelm; }
  int32_t pMemberIndex() const { return _memberIndex; }

  // Works out the status anew; without `dbStat` from the points that it has.
  virtual void RefreshStatus(std::shared_ptr<DBStat> /*dbStat*/ = {}) {}

  // ---- Looks. What returns a Job runs by itself; await one change of skin before the next. ----

  // Takes the body and the buffs of a row of Table_Character_Skin. `isSameCheck`: nothing if it wears that one already.
  virtual engine::Job<> ChangeSkin(int32_t skinKey, bool isSameCheck, bool isChangeStateToIdle);
  // Takes the skin of those who have none, and its boxes.
  virtual engine::Job<> ChangeDefaultSkin(bool isSameCheck, bool isChangeStateToIdle);
  // Both are for a hero that enters a scene: they take a skin by its key or its item, or the default one if there is no
  // such row, and the common body's boxes.
  engine::Job<> WearSkin(int32_t skinKey);
  engine::Job<> WearSkinItem(int32_t item_id);
  // Takes the boxes of the common body, whatever skin follows.
  engine::Job<> RefreshBoxesWithDefaultSkin();
  // Dresses the present body.
  virtual void RefreshParts() {}
  HeroPartsChanger& GetHeroPartsChanger();
  // What the avatar of another player wears, for its double to wear as well.
  virtual std::vector<std::shared_ptr<EquipInfo>> GetEquipsForDouble() const { return {}; }

  // Lets the item rise over its head.
  void ShowUseItemEffect(int32_t itemKey, bool animUnscaledTime);

  void Despawn() override;

 protected:
  // Does all that RefreshParts has to, given what is worn and the slot of the weapon, if there is one.
  void Dress(const std::vector<std::shared_ptr<EquipInfo>>& equips, const Slot_Equip* weapon_slot);
  // The same by the keys of the items and those of their item skins.
  void Dress(std::vector<int32_t> equipKeys, const std::vector<int32_t>& skinKeys, const Slot_Equip* weapon_slot);

 private:
  void TakeBody(engine::SceneObject& body);
  engine::Task<> CoChangeSkin(int32_t skinKey, bool isSameCheck);
  engine::Task<> CoChangeDefaultSkin(bool isSameCheck);
  engine::Task<> CoRefreshBoxesWithDefaultSkin();
  engine::Task<> CoShowUseItemEffect(int32_t itemKey, bool animUnscaledTime);

  uint64_t _itemUseFrame = 0;  // items used in the same frame show above each other
  float _itemEffectAddY = 0;
};
