#pragma once
#include "game/buffs/Buff.h"

struct DBGame_tb_player_buff;

// Decides whether a hostile effect lands, and makes every buff. Each family of buffs registers its classes here from its
// own source file.
class Buff_Creator {
 public:
  // ---- Resistance. With `showCharText` a refusal shows "Immune" or "Resist" over the target. ----

  // Rolls the chance in the first parameter, and the target's immunities and resistances. What is not hostile passes.
  static bool CheckCreatable(const CharacterBuffs& target, EBufType type, const BuffParameters& parameters,
                             bool showCharText = true);
  static bool IsDotCheck(EBufType type, const CharacterBuffs& target, float chance, bool showCharText);
  static bool IsCCCheck(EBufType type, const CharacterBuffs& target, float chance, bool showCharText);
  static bool IsDebuffCheck(const CharacterBuffs& target, float chance, bool showCharText);
  // The buff that makes immune to an effect; `None` when there is no such thing.
  static EBufType ImmunityAgainst(EBufType effect);

  // ---- Making. Only CharacterBuffs calls these: everybody else adds to the list. ----

  // Makes a buff. None for a type that has no class or no row, for a key that is neither empty nor a number, and for
  // a further point of a perk that its owner's buff takes in.
  static std::shared_ptr<Buff> Create(const std::string& uniqueKey, CharacterBuffs& owner, Character* caster,
                                      bool isItem, bool isSkin, EBufType type, const BuffParameters& parameters);
  // Restores a boost that the server has saved, in place of the same one; none when it has run out.
  static std::shared_ptr<Buff> Create(CharacterBuffs& owner, Character* caster, const DBGame_tb_player_buff& saved);
  // Makes the class that is registered for a type, without the rules above; none if there is none.
  static std::shared_ptr<Buff> Construct(const BuffOrigin& origin);

  // ---- Registering, in an AT_START block ----

  // Has a type made as `T(origin, arguments...)`.
  template <class T, class... Arguments>
  static void Register(EBufType type, Arguments... arguments) {
    AddMaker(type, [=](const BuffOrigin& origin) { return std::shared_ptr<Buff>(new T(origin, arguments...)); });
  }
  // Registers one class for all types from `first` to `last`.
  template <class T>
  static void RegisterRange(EBufType first, EBufType last) {
    for (auto type = static_cast<int32_t>(first); type <= static_cast<int32_t>(last); ++type)
      Register<T>(static_cast<EBufType>(type));
  }
  // Registers classes that know their one type.
  template <class... T>
  static void RegisterEach() {
    (Register<T>(T::kType), ...);
  }

 private:
  static void AddMaker(EBufType type, std::function<std::shared_ptr<Buff>(const BuffOrigin&)> make);
};
