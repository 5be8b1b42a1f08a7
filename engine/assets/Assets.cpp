/*
 * Turns asset ids into loaded objects, with one shared load for each pair of id and type. A
 * request looks for a living load or asset, and otherwise begins a new load: within the call, held
 * back for a test, or as work for a thread. Workers touch only the queue, the source and the
 * load's own state; their result travels through the engine's inbox to the game thread, where the
 * tables of known assets are changed. Known assets are held weakly, so their users decide how long
 * they live.
 */
#include "engine/assets/Assets.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/storage/Files.h"

namespace engine {

namespace fs = std::filesystem;

// Sorted, because the file system promises no order and the order decides which of two files with
// one id is used. An error ends the walk and is logged; what was found until then is returned.
std::vector<std::string> FolderSource::List() const {
  std::vector<std::string> files;
  std::error_code error;
  for (auto at = fs::recursive_directory_iterator(_folder, error); !error && at != fs::recursive_directory_iterator();
       at.increment(error))
    if (at->is_regular_file()) files.push_back(at->path().lexically_relative(_folder).generic_string());
  if (error) LogError("assets", _folder + ": " + error.message());
  std::sort(files.begin(), files.end());
  return files;
}

std::optional<Bytes> FolderSource::Read(const std::string& path) const { return ReadFile(_folder + "/" + path); }

uint64_t FolderSource::SizeOf(const std::string& path) const {
  std::error_code error;
  const auto size = fs::file_size(_folder + "/" + path, error);
  return error ? 0 : size;
}

// "sounds/coin.ogg" gets the id "sounds/coin", and a path without a dot is its own id. When two
// files share an id, the first in the list stays, which is the one the warning names second.
Assets::Assets(std::unique_ptr<AssetSource> source) : _source(std::move(source)) {
  for (std::string& path : _source->List()) {
    const size_t dot = path.rfind('.');
    std::string id = path.substr(0, dot);
    if (!_paths.emplace(id, path).second)
      LogWarning("assets", path + " and " + _paths[id] + " have the same id; the second one is used");
  }
}

Assets::~Assets() {
  {
    std::lock_guard guard(_lock);
    // Set under the lock, so that no worker can miss it between its test and its wait. Queued work
    // is dropped, but work already begun is waited for.
    _ending = true;
    _work.clear();
  }
  _more.notify_all();
  for (std::thread& worker : _workers) worker.join();
}

std::vector<std::string> Assets::IdsBelow(std::string_view prefix) const {
  std::vector<std::string> ids;
  // The map is sorted, so ids with one prefix are neighbours and the first that differs ends the
  // search. An empty prefix gives all ids.
  for (auto at = _paths.lower_bound(std::string(prefix)); at != _paths.end() && at->first.starts_with(prefix); ++at)
    ids.push_back(at->first);
  return ids;
}

std::vector<std::string> Assets::IdsOf(const std::string& label) const {
  const auto found = _labels.find(label);
  if (found != _labels.end()) return IdsBelow(found->second);
  LogError("assets", "unknown label \"" + label + "\"");
  return {};
}

// An urgent request for a load still under way begins it again on the same state, so earlier
// askers are served too. If the load is gone but somebody still holds the asset, a new state is
// made that is done at once.
std::shared_ptr<AssetLoadState> Assets::Find(const std::string& id, const Kind& kind, bool now) {
  if (id.empty()) return nullptr;
  Known& known = _known[{id, kind.type}];
  auto state = known.load.lock();
  if (state && (state->job.Done() || !now)) return state;
  if (!state) {
    state = std::make_shared<AssetLoadState>();
    state->id = id;
    known.load = state;
    if ((state->asset = known.asset.lock())) {
      state->job.Finish();
      return state;
    }
  }
  Begin(state, kind, now);
  return state;
}

void Assets::Begin(std::shared_ptr<AssetLoadState> state, const Kind& kind, bool now) {
  const auto path = _paths.find(state->id);
  if (path == _paths.end()) {
    LogError("assets", "there is no \"" + state->id + "\"");
    return Finish(*state, kind, nullptr);
  }
  state->total_bytes = _source->SizeOf(path->second);
  if (now) {
    const auto bytes = _source->Read(path->second);
    state->loaded_bytes = state->total_bytes;
    return Finish(*state, kind, bytes ? Decode(*state, kind, *bytes) : nullptr);
  }
  if (_held) {
    // The address of the kind may be kept, as KindOf holds each one in a static.
    _waiting.emplace_back(std::move(state), &kind);
    return;
  }
  Inbox& inbox = Engine::Current().inbox;
  // Counted up here and down in the posted call, never on a worker, so it needs no lock.
  ++_loading;
  auto work = [this, state, &kind, &inbox, path = path->second]() mutable {
    auto bytes = _source->Read(path);
    state->loaded_bytes = state->total_bytes;
    auto asset = bytes && !kind.on_game_thread ? Decode(*state, kind, *bytes) : nullptr;
    // Nothing stays behind: what an asset holds must end on the game thread.
    inbox.Post([this, state = std::move(state), &kind, asset = std::move(asset),
                bytes = kind.on_game_thread ? std::move(bytes) : std::nullopt] {
      --_loading;
      Finish(*state, kind, bytes ? Decode(*state, kind, *bytes) : asset);
    });
  };
  const Assets* of_engine = Engine::Current().Peek<Assets>();  // what it is told holds for all
  // Even without workers the result goes through the inbox, so the load is not yet done when this
  // returns.
  if (!_has_workers || (of_engine && !of_engine->_has_workers)) return work();
  {
    std::lock_guard guard(_lock);
    _work.push_back(std::move(work));
  }
  // The threads start with the first work that needs them.
  if (_workers.empty())
    for (int i = 0; i < 3; ++i) _workers.emplace_back([this] { Work(); });
  _more.notify_one();
}

void Assets::Work() {
  for (;;) {
    std::function<void()> work;
    {
      std::unique_lock guard(_lock);
      _more.wait(guard, [&] { return _ending || !_work.empty(); });
      if (_ending) return;
      work = std::move(_work.front());
      _work.pop_front();
    }
    // Runs without the lock, so other workers can take work and new loads can be queued.
    work();
  }
}

// An exception becomes a failed load; let out of a worker thread, it would end the program.
std::shared_ptr<void> Assets::Decode(AssetLoadState& state, const Kind& kind, ByteView bytes) const {
  try {
    return kind.decode({state.id, _paths.at(state.id), bytes, *_source});
  } catch (...) {
    LogException(state.id);
    return nullptr;
  }
}

void Assets::Finish(AssetLoadState& state, const Kind& kind, std::shared_ptr<void> asset) {
  if (state.job.Done()) return;  // read at once meanwhile
  Known& known = _known[{state.id, kind.type}];
  known.asset = asset;
  if (!asset) known.load.reset();  // the next one may try again
  // The asset must be in place before the job finishes, since those who wait read it from the
  // state.
  state.asset = std::move(asset);
  state.job.Finish();
}

void Assets::Release(const std::string& id) {
  // Goes through a copy, because finishing a load may wake code that asks for further assets and
  // so changes the list. The load is read within this call, past the hold.
  for (auto& [state, kind] : std::vector(_waiting))
    if (state->id == id) Begin(state, *kind, true);
  std::erase_if(_waiting, [&](const auto& entry) { return entry.first->id == id; });
}

void Assets::Fail(const std::string& id) {
  for (auto& [state, kind] : std::vector(_waiting))
    if (state->id == id) Finish(*state, *kind, nullptr);
  std::erase_if(_waiting, [&](const auto& entry) { return entry.first->id == id; });
}

}  // namespace engine
