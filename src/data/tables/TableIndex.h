#pragma once

// Finds the position of a row by its key. Keys that follow one another lie side by side, so that filling it
// from a file in key order and looking up neighbours both stay within the processor's cache.
class TableIndex {
 public:
  static constexpr uint32_t kNone = UINT32_MAX;

  uint32_t Find(int32_t key) const {
    if (_slots.empty()) return kNone;
    for (Probe probe(key, _mask);; probe.Next(_mask)) {
      const Slot& slot = _slots[probe.place];
      if (slot.position == kNone || slot.key == key) return slot.position;
    }
  }

  // False when the key is there already; it then keeps its position.
  bool Add(int32_t key, uint32_t position) {
    if (_slots.size() < 2 * (_count + 1)) Reserve(2 * (_count + 1));
    for (Probe probe(key, _mask);; probe.Next(_mask)) {
      Slot& slot = _slots[probe.place];
      if (slot.position == kNone) {
        slot = {key, position};
        ++_count;
        return true;
      }
      if (slot.key == key) return false;
    }
  }

  void Reserve(size_t count);
  void Clear();

 private:
  struct Slot {
    int32_t key = 0;
    uint32_t position = kNone;
  };

  // The places where a key may lie: first its own lowest bits, then, to part keys that share these, its
  // others.
  struct Probe {
    Probe(int32_t key, uint32_t mask) : rest(static_cast<uint32_t>(key)), place(rest & mask) {}
    void Next(uint32_t mask) {
      place = (place * 5 + rest + 1) & mask;
      rest >>= 5;
    }
    uint32_t rest, place;
  };

  std::vector<Slot> _slots;  // a power of two, at most half of them taken
  uint32_t _mask = 0;
  size_t _count = 0;
};
