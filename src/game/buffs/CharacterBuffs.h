#pragma once
#include "game/buffs/Buff.h"
#include "tables/Character.h"

struct DBGame_tb_player_buff;

// What a complete set of items adds.
struct SetBuff {
  EBufType _type = EBufType::None;
  BuffParameters _parameters;
};

// The buffs that act on one fighter, in the order of their icons. Buffs may add and remove others, and themselves,
// from inside any of its operations. What a look-up gives is good within the call: keep an `engine::Ref` beyond it.
class CharacterBuffs {
 public:
  explicit CharacterBuffs(Character& owner) : _owner(owner) {}
  CharacterBuffs(const CharacterBuffs&) = delete;
  CharacterBuffs& operator=(const CharacterBuffs&) = delete;

  Character* pOwner() const { return &_owner; }
  const std::vector<std::shared_ptr<Buff>>& pBuffs() const { return _buffs; }

  // ---- Adding. Who adds a hostile effect asks `Buff_Creator::CheckCreatable` first. ----

  // Makes a buff and puts it in its place by its row's order. Gives it, also when it has already done its work and
  // left; none when no new buff came of it.
  std::shared_ptr<Buff> Add(const std::string& uniqueKey, EBufType type, const BuffParameters& parameters,
                            Character* caster);
  // These append: a boost that the server has saved, the effects of item sets, those of a skin (which may be none).
  void Add(Character* caster, const DBGame_tb_player_buff& saved);
  void Add(const std::vector<SetBuff>& setBuffs);
  void Add(const Table_Character_Skin::Values* skin);

  // ---- Removing, from the last to the first. What is not there is no fault. ----

  void Remove(int32_t index);
  void Remove(const Buff* buff);
  void Clear();
  // Removes those that end with their owner's life.
  void OnOwnerDied();
  void Remove_ItemBuffs();
  void Remove_SkinBuffs();
  // Removes the last one with this key; nothing for the empty key.
  void Remove_WithUniqueKey(std::string_view uniqueKey);
  void Remove_WithKey(int32_t rowKey);
  // Removes all of a type, and gives their unique keys.
  std::vector<std::string> Remove_WithType(EBufType type);
  void Remove_Dot();
  void Remove_HeroPassive();
  // These spare the debuffs that come from items.
  void Remove_Debuffs();
  void Remove_DebuffInRandom();

  // ---- Running ----

  // Lets a frame pass and removes what has expired. The buffs of a dead owner stand still.
  void Tick();
  // Has all buffs put their shares into the status, after it was rebuilt.
  void Reapply();
  // Does that for the first buff of a type, if there is one.
  void Reapply(EBufType type);

  // ---- Questions. Of several, the first is given; none when there is none. ----

  bool HasBuff(EBufType type) const { return GetBuff(type) != nullptr; }
  // Whether there is a debuff that a cleanse would take.
  bool HasDebuff() const;
  // Whether the owner has lost control: stunned, horrified, frozen, shocked, transformed or fascinated.
  bool HasControlCC() const;
  Buff* GetBuff(EBufType type) const;
  Buff* GetBuff(std::string_view uniqueKey) const;
  // Finds the buff of a class that has one type: `GetBuff<Buff_ManaShield>()`.
  template <class T>
  T* GetBuff() const {
    return static_cast<T*>(GetBuff(T::kType));
  }
  // Finds it for a class that serves several: `GetBuff<Buff_StatPotion>(EBufType::Bf_Str_Potion)`.
  template <class T>
  T* GetBuff(EBufType type) const {
    return dynamic_cast<T*>(GetBuff(type));
  }
  template <class T>
  std::vector<T*> GetBuffs() const {
    std::vector<T*> all;
    for (const auto& buff : _buffs)
      if (T* found = dynamic_cast<T*>(buff.get())) all.push_back(found);
    return all;
  }
  // Draws one of the debuffs, those from items included.
  Buff* GetDeBuffInRandom() const;
  int32_t GetDotBuffCount() const;

  // ---- Cool-downs that outlast a status refresh, which removes the item buffs and makes them anew in one frame ----

  void LeaveCoolDown(EBufType type, float seconds);
  // Gives what a buff of this type has left in this very frame, once.
  std::optional<float> TakeCoolDown(EBufType type);

 private:
  struct LeftCoolDown {
    uint64_t frame;
    float seconds;
  };
  void Append(const std::shared_ptr<Buff>& buff);
  template <class Test>
  void RemoveIf(Test test);
  template <class Test>
  Buff* DrawOneOf(Test test) const;

  Character& _owner;
  std::vector<std::shared_ptr<Buff>> _buffs;
  std::map<EBufType, LeftCoolDown> _leftCoolDowns;
};
