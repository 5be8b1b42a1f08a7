/*
 * Gives each TaskOwner a slot with a generation number, which references compare to learn whether
 * it still lives, and ends the tasks tied to it. Slots are reused, but the generation in a slot
 * only rises. Destruction first ends the tasks, then empties the references, then hands routines
 * that are still listed to the engine.
 */
#include "engine/core/Ref.h"

#include <cxxabi.h>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/OwnedTasks.h"

namespace engine {

uint32_t* Handles::_generations = nullptr;

namespace {
uint32_t handle_count = 0;
uint32_t handle_capacity = 0;
std::vector<uint32_t>& FreeHandles() {
  static auto* free = new std::vector<uint32_t>;
  return *free;
}
}  // namespace

uint32_t Handles::Take() {
  std::vector<uint32_t>& free = FreeHandles();
  if (!free.empty()) {
    const uint32_t slot = free.back();
    free.pop_back();
    return slot;
  }
  if (handle_count == handle_capacity) {
    handle_capacity = std::max(4096u, handle_capacity * 2);
    _generations = static_cast<uint32_t*>(std::realloc(_generations, handle_capacity * sizeof(uint32_t)));
    if (!_generations) throw std::bad_alloc();
  }
  // From 1, so no Id() is 0.
  _generations[handle_count] = 1;
  return handle_count++;
}

void Handles::Release(uint32_t slot) {
  // A slot that has used up its generations is left alone: no handle ever comes back.
  if (++_generations[slot] != UINT32_MAX) FreeHandles().push_back(slot);
}

TaskOwner::TaskOwner() : _slot(Handles::Take()) {}

TaskOwner::~TaskOwner() {
  EndTasks();
  Retire();
  if (!_tasks) return;
  // What runs right now ends only when it next waits: until then it belongs to the engine.
  for (const auto& routine : std::exchange(_tasks->routines, {})) {
    TaskOwner& engine = *routine->_engine;
    if (!engine._tasks) engine._tasks = std::make_unique<OwnedTasks>();
    routine->_rules.starter = &engine;
    routine->_place = engine._tasks->routines.size();
    engine._tasks->routines.push_back(routine);
  }
}

// Takes effect once, though the destructor calls it again: a second release would put the slot on
// the free list twice, and two objects would share it.
void TaskOwner::Retire() {
  if (std::exchange(_retired, true)) return;
  Handles::Release(_slot);
}

void TaskOwner::EndTasks() {
  if (!_tasks) return;
  StopRoutinesIf([](const Routine&) { return true; });
  // Frames of this object can also stand in routines that were started elsewhere, so they are cut
  // out one by one.
  while (TaskFrame* frame = _tasks->frames) {
    frame->Unlink();
    if (frame->routine)
      frame->routine->Abandon(*frame);
    else
      frame->abandoned = true;
  }
}

void TaskOwner::StopRoutinesIf(const std::function<bool(const Routine&)>& ends) {
  if (!_tasks) return;
  // Goes over a copy, which keeps the routines alive and the loop valid if stopping one changes
  // the list.
  for (const auto& routine : std::vector(_tasks->routines))
    if (ends(*routine)) routine->Stop();
}

void TaskOwner::EndSpawn() {
  // Counted first, and even without tasks, as Spawned and Bind compare this number.
  ++_spawn;
  if (!_tasks) return;
  StopRoutinesIf([](const Routine& routine) { return routine.rules().ends_with_spawn; });
}

static std::string NameOf(const std::type_info& type) {
  int status = 0;
  std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                   std::free);
  return name ? name.get() : type.name();
}

void ThrowEmptyRef(const std::type_info& type) {
  throw std::logic_error("an empty reference to " + NameOf(type) + " was used");
}

void LogException(std::string_view where) {
  try {
    // Rethrows what the caller is handling, to sort it by type; with no exception in hand this
    // would end the program.
    throw;
  } catch (const std::exception& error) {
    LogError(where, error.what());
  } catch (...) {
    LogError(where, "something unknown was thrown");
  }
}

}  // namespace engine
