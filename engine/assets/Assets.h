#pragma once
#include <condition_variable>
#include <thread>

#include "engine/core/Bytes.h"
#include "engine/core/Engine.h"

namespace engine {

// Where files come from: a folder, or what a test makes up. Read from several threads at once.
class AssetSource {
 public:
  virtual ~AssetSource() = default;
  // Paths of all files, with `/`, relative to the source.
  virtual std::vector<std::string> List() const = 0;
  virtual std::optional<Bytes> Read(const std::string& path) const = 0;
  virtual uint64_t SizeOf(const std::string& path) const = 0;
};

class FolderSource : public AssetSource {
 public:
  explicit FolderSource(std::string folder) : _folder(std::move(folder)) {}
  std::vector<std::string> List() const override;
  std::optional<Bytes> Read(const std::string& path) const override;
  uint64_t SizeOf(const std::string& path) const override;

 private:
  std::string _folder;
};

// A file on its way to becoming an asset.
struct AssetFile {
  const std::string& id;
  const std::string& path;
  ByteView bytes;
  const AssetSource& source;  // for companions: the pages of an atlas
};

// How files become assets of type T. Specialize it beside the type:
//   static std::shared_ptr<T> Decode(const AssetFile& file);   none when the file is broken; it logs why
//   static constexpr bool kOnGameThread = true;                when decoding makes scene objects
template <class T>
struct AssetTraits;

template <>
struct AssetTraits<Bytes> {
  static std::shared_ptr<Bytes> Decode(const AssetFile& file) {
    return std::make_shared<Bytes>(file.bytes.begin(), file.bytes.end());
  }
};

// One load, shared by all who asked for the same asset.
struct AssetLoadState {
  std::string id;
  std::shared_ptr<void> asset;
  uint64_t total_bytes = 0;
  std::atomic<uint64_t> loaded_bytes = 0;
  Job<> job;  // done when loaded or failed
};

// A hold on an asset that is loaded, or on its way. It lets go by itself; the asset stays while anybody uses it.
template <class T>
class AssetLoad {
 public:
  AssetLoad() = default;
  explicit AssetLoad(std::shared_ptr<AssetLoadState> state) : _state(std::move(state)) {}

  bool Done() const { return !_state || _state->job.Done(); }
  // None while it loads, and when it failed.
  std::shared_ptr<T> Result() const { return _state ? std::static_pointer_cast<T>(_state->asset) : nullptr; }
  uint64_t LoadedBytes() const { return _state ? _state->loaded_bytes.load() : 0; }
  uint64_t TotalBytes() const { return _state ? _state->total_bytes : 0; }
  float Progress() const;  // 0 to 1

  // `co_await load` gives the asset, or none; in the same call when it is there already.
  struct Awaiter : Job<>::Awaiter {
    std::shared_ptr<AssetLoadState> state;
    std::shared_ptr<T> await_resume() { return state ? std::static_pointer_cast<T>(state->asset) : nullptr; }
    bool await_ready() const { return !state || Job<>::Awaiter::await_ready(); }
  };
  Awaiter operator co_await() const { return {{(_state ? _state->job : Job<>()).operator co_await()}, _state}; }

 private:
  std::shared_ptr<AssetLoadState> _state;
};

// Everything that carries one label, as one load.
template <class T>
struct AssetGroup {
  std::vector<AssetLoad<T>> loads;

  bool Done() const {
    return std::all_of(loads.begin(), loads.end(), [](const auto& load) { return load.Done(); });
  }
  float Progress() const;
  uint64_t LoadedBytes() const { return Sum(&AssetLoad<T>::LoadedBytes); }
  uint64_t TotalBytes() const { return Sum(&AssetLoad<T>::TotalBytes); }

 private:
  uint64_t Sum(uint64_t (AssetLoad<T>::*part)() const) const {
    uint64_t sum = 0;
    for (const auto& load : loads) sum += (load.*part)();
    return sum;
  }
};

template <class T>
concept DecodedOnGameThread = requires {
  AssetTraits<T>::kOnGameThread;
};

// Finds, reads and decodes the game's assets on worker threads, each only once while somebody holds it.
//
// An asset's id is its file's path without the extension ("sounds/coin"). A failed or unknown load ends with
// none and may be tried again; nothing waits for ever.
class Assets {
 public:
  explicit Assets(std::unique_ptr<AssetSource> source = std::make_unique<FolderSource>("content"));
  ~Assets();

  // At once when it is loaded, else one shared load. An empty id gives none.
  template <class T>
  AssetLoad<T> Load(const std::string& id) {
    return AssetLoad<T>(Find(id, KindOf<T>()));
  }
  // Reads within the call: for the few things that must be there first.
  template <class T>
  std::shared_ptr<T> LoadNow(const std::string& id) {
    auto state = Find(id, KindOf<T>(), true);
    return state ? std::static_pointer_cast<T>(state->asset) : nullptr;
  }
  // A label stands for all assets whose id begins with `prefix`.
  void DefineLabel(std::string label, std::string prefix) { _labels[std::move(label)] = std::move(prefix); }
  template <class T>
  AssetGroup<T> LoadLabel(const std::string& label) {
    AssetGroup<T> group;
    for (const std::string& id : IdsOf(label)) group.loads.push_back(Load<T>(id));
    return group;
  }
  bool IsLoading() const { return _loading > 0; }  // on a worker
  bool Has(const std::string& id) const { return _paths.count(id) > 0; }
  std::vector<std::string> IdsBelow(std::string_view prefix) const;
  const AssetSource& source() const { return *_source; }

  // For tests: does the work within the call, so that every load ends with the next frame, in the order of asking.
  void DoWithoutWorkers() { _has_workers = false; }
  // For tests: loads wait until they are let go, or end with none.
  void Hold() { _held = true; }
  void Release(const std::string& id);
  void Fail(const std::string& id);

 private:
  struct Kind {
    const std::type_info* type;
    std::shared_ptr<void> (*decode)(const AssetFile& file);
    bool on_game_thread;
  };
  template <class T>
  static const Kind& KindOf() {
    static const Kind kind{&typeid(T),
                           [](const AssetFile& file) -> std::shared_ptr<void> { return AssetTraits<T>::Decode(file); },
                           DecodedOnGameThread<T>};
    return kind;
  }
  using Key = std::pair<std::string, const std::type_info*>;
  struct Known {
    std::weak_ptr<AssetLoadState> load;
    std::weak_ptr<void> asset;
  };

  std::vector<std::string> IdsOf(const std::string& label) const;
  std::shared_ptr<AssetLoadState> Find(const std::string& id, const Kind& kind, bool now = false);
  void Begin(std::shared_ptr<AssetLoadState> state, const Kind& kind, bool now);
  std::shared_ptr<void> Decode(AssetLoadState& state, const Kind& kind, ByteView bytes) const;
  void Finish(AssetLoadState& state, const Kind& kind, std::shared_ptr<void> asset);
  void Work();

  std::unique_ptr<AssetSource> _source;
  std::map<std::string, std::string> _paths;  // by id
  std::map<std::string, std::string> _labels;
  std::map<Key, Known> _known;
  bool _held = false, _has_workers = true;
  int _loading = 0;
  std::vector<std::pair<std::shared_ptr<AssetLoadState>, const Kind*>> _waiting;

  std::mutex _lock;
  std::condition_variable _more;
  std::deque<std::function<void()>> _work;
  bool _ending = false;
  std::vector<std::thread> _workers;
};

// An authored reference to an asset: an id, which may be empty.
template <class T>
struct AssetRef {
  std::string id;
  AssetLoad<T> Load() const { return Engine::Current().Get<Assets>().template Load<T>(id); }
};
template <class T>
struct FieldTraits<AssetRef<T>> {
  static bool Parse(AssetRef<T>& field, std::string_view text, const FieldSource&) {
    field.id = text;
    return true;
  }
};

template <class T>
float AssetLoad<T>::Progress() const {
  if (Done()) return 1;
  return _state->total_bytes
             ? static_cast<float>(_state->loaded_bytes) / static_cast<float>(_state->total_bytes) * 0.99f
             : 0;
}

template <class T>
float AssetGroup<T>::Progress() const {
  if (loads.empty()) return 1;
  float sum = 0;
  for (const auto& load : loads) sum += load.Progress();
  return Done() ? 1 : sum / static_cast<float>(loads.size());
}

}  // namespace engine
