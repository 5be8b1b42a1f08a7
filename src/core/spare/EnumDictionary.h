#pragma once

namespace Brask {

// A map with the values of an enumeration as keys: they are hashed as the numbers that they are.
template <class E, class Value>
using EnumDictionary = std::unordered_map<E, Value>;

// An enumeration's value and the 32-bit number with the same bits, named or not.
struct BitConvert {
  template <class E>
  static int32_t Enum32ToInt(E e) {
    return std::bit_cast<int32_t>(e);
  }
  template <class E>
  static E IntToEnum32(int32_t value) {
    return std::bit_cast<E>(value);
  }
};

// A number in another type; none where it does not fit.
template <class To>
struct ValueCastTo {
  template <class T>
  static std::optional<To> From(T from) {
    if constexpr (std::integral<T> && std::integral<To>) {
      if (!std::in_range<To>(from)) return {};
    }
    return static_cast<To>(from);
  }
};

}  // namespace Brask
