/*
 * Plays the real game by script and measures what its frames cost in thread time, draw calls and
 * heap allocations. MeasuredGame runs a journey, notes the time in the phases of a frame and turns
 * the notes into a FrameCost. On top of it FullFight keeps one room equally crowded and gives a
 * median frame, while other functions look for the slowest frame of a stage or of opening panels.
 * Several figures divide by the one full fight that the process measures; those that need a new
 * process call bench::Afresh before it.
 */
#include <SDL2/SDL.h>
#include <filesystem>
#include <malloc.h>

#include "app/assets/ReadAhead.h"
#include "app/scenes/SceneController.h"
#include "bench/Figure.h"
#include "core/GameOption.h"
#include "engine/assets/Assets.h"
#include "engine/graphics/Screen.h"
#include "engine/storage/Files.h"
#include "game/combat/CharacterStatus.h"
#include "game/combat/Text_Effect.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/village/RegionManager.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "journey/Sight.h"
#include "ui/framework/UIManager.h"

// Counted for each thread apart, so a frame's cost holds only what the thread that runs it
// allocates.
static thread_local int64_t g_allocations = 0;

// Replaces the global operator for the whole program. The default new[] calls it too, so arrays
// count, while over-aligned allocations go elsewhere.
[[gnu::noinline]] void* operator new(size_t size) {
  ++g_allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

// The processor's time for this thread: what else the machine does is not in it.
double ThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

struct FrameCost {
  double rules = 0, drawing = 0, whole = 0;  // seconds
  double draws = 0, allocations = 0;
};

enum class Painting { StandIn, Real };

// The real game with a seasoned knight in the village. Its frames are measured; they are only made ready for the
// graphics driver, or really painted.
class MeasuredGame {
 public:
  explicit MeasuredGame(Painting painting = Painting::StandIn) {
    if (painting == Painting::Real) {
      // Set before the first command below is run, as SDL reads its video driver when video
      // starts. The variables stay set for the rest of the process.
      setenv("SDL_VIDEODRIVER", "offscreen", 1);
      setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);  // the software renderer keeps its programs for the next start
      _journey.options.headless = false;
    }
    Do({"patience 600", "do village"});
    engine::Engine& engine = _journey.engine();
    using enum engine::Phase;
    for (const engine::Phase phase : {Deliver, Routines, Pose, LateFrame, Layout, Draw})
      engine.On(phase, [this, phase] { _end_of[phase] = ThreadSeconds(); });
    if (painting == Painting::StandIn)
      engine.Get<engine::Screen>().stand_in = [this](engine::DrawList& list) { _draws += list.Plan(8).draws.size(); };
  }

  void Do(std::initializer_list<std::string_view> lines) {
    for (const std::string_view line : lines) _journey.Do(line);
  }
  void Enter(int32_t stage) { Do({"enter " + std::to_string(stage), "run Game", "gone Panel_Loading"}); }
  // Loads the village once more, and draws the frames of its loading screen as a window would.
  void ArriveAgain() {
    // Without the wait for the old player to go, the second loop could find the old region still
    // in play and end at once.
    const engine::Ref<Player> before = Player::Instance();
    SceneController::LoadScene("WorldRegion");
    while (before) _journey.Frame();
    while (!RegionManager::Instance() || RegionManager::Instance()->GetState() != ERegionState::Play) Frame();
  }
  engine::Engine& engine() { return _journey.engine(); }

  // `deed` is what the player does in it.
  FrameCost Frame(const std::function<void()>& deed = {}) {
    using enum engine::Phase;
    if (_journey.game().IsAsking() || engine().Get<engine::Assets>().IsLoading())
      engine().inbox.Wait(std::chrono::milliseconds(16));
    engine().Get<engine::Screen>().draws_frames = true;
    _draws = 0;
    const int64_t allocations = g_allocations;
    const double start = ThreadSeconds();
    if (deed) deed();
    engine().Advance(1.0 / 60);
    if (!_journey.options.headless) SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
    // If the phases are noted at 1 ms for Deliver, 4 for Routines, 5 for Pose, 6 for LateFrame, 8
    // for Layout and 11 for Draw, the rules took 3 + 1 = 4 ms and drawing took 3. The whole also
    // holds the deed, the other phases and the swap of buffers.
    return {.rules = _end_of[Routines] - _end_of[Deliver] + _end_of[LateFrame] - _end_of[Pose],
            .drawing = _end_of[Draw] - _end_of[Layout],
            .whole = ThreadSeconds() - start,
            .draws = static_cast<double>(_draws),
            .allocations = static_cast<double>(g_allocations - allocations)};
  }

 private:
  struct PhaseTimes : std::array<double, static_cast<size_t>(engine::Phase::Count)> {
    double& operator[](engine::Phase phase) { return at(static_cast<size_t>(phase)); }
  } _end_of{};
  size_t _draws = 0;
  // Declared before the journey, so it is made first and outlives it.
  journey::FreshFolders _folders;
  journey::Journey _journey{"figure", {.headless = true, .settings = {"log_level=error"}}};
};

// In one room the hero fights 60 monsters, under 200 shots and 40 numbers; or so many times that. Nobody dies.
class FullFight {
 public:
  // With times at 4, the aim is 240 monsters, 800 shots and 160 numbers.
  explicit FullFight(size_t times) : _times(times) {
    constexpr int32_t kPudding = 10001;
    _game.Enter(6001);
    GameOption::Instance()._isAutoBattle = true;
    for (size_t i = 0; i < 60 * times; ++i)
      MonsterManager::Instance()->Spawn(kPudding, 60, hero().pRoomID(), SomePlace(), 1, true, "");
  }

  // Each of its costs is the median of ten seconds, after the pools have filled.
  FrameCost SteadyFrame() {
    std::vector<FrameCost> frames;
    // The first 300 frames are thrown away; the 600 left are ten seconds at 60 a second. KeepUp
    // runs outside Frame, so the work of spawning is not in the cost.
    for (int frame = 0; frame < 900; ++frame) {
      KeepUp();
      if (const FrameCost cost = _game.Frame(); frame >= 300) frames.push_back(cost);
    }
    FrameCost median;
    for (const auto part :
         {&FrameCost::rules, &FrameCost::drawing, &FrameCost::whole, &FrameCost::draws, &FrameCost::allocations}) {
      // Each part is sorted by itself, so the result may mix values of different frames and
      // describes no single one.
      std::ranges::sort(frames, {}, part);
      median.*part = frames[frames.size() / 2].*part;
    }
    return median;
  }

 private:
  static Player& hero() { return *Player::Instance(); }
  static MapRoom& room() { return *Map::Instance()->GetRoom(hero().pRoomID()); }
  float SomePlace() { return _game.engine().random.Range(room().pLeft() + 0.3f, room().pRight() - 0.3f); }

  static void MakeTough(Character& fighter) { fighter.pStatus()._hp = fighter.pStatus()._hp_max = 100'000'000; }

  void KeepUp() {
    const std::vector<Monster*> monsters = MonsterManager::Instance()->GetMonsterInRoom(hero().pRoomID());
    MakeTough(hero());
    for (Monster* monster : monsters) MakeTough(*monster);
    // The shots fly over all heads: each is tested against every monster, and none ends early.
    ProjectileManager& shots = *ProjectileManager::Instance();
    // Only fills up what is missing: with 150 shots in flight and times at 1, i runs from 150 to
    // 199 and adds 50, in alternating directions.
    for (size_t i = shots.pProjectiles().size(); i < 200 * _times; ++i)
      shots.Spawn("", hero(), *Table_Skill_Active::_list.front(), *Table_Skill_HitProjectile::GetItem(1),
                  hero().pRoomID(), {SomePlace(), room().GetPos_Bottom() + 1.1f, 0}, i % 2 ? 1 : -1, true, false);
    // _numbers runs on across frames, so the numbers go round the monsters in turn. In an empty
    // room the loop ends before it could divide by zero.
    for (size_t i = _game.engine().FindAll<Text_Effect>().size(); i < 40 * _times && !monsters.empty(); ++i)
      monsters[_numbers++ % monsters.size()]->ShowText(ECharacTextType::MonsterDamage, std::to_string(1000 + i));
  }

  MeasuredGame _game;
  size_t _times, _numbers = 0;
};

const FrameCost& FrameOfFullFight() {
  // Fought once in a process, at the first call. The temporary fight and its game are gone again
  // before the cost is handed out.
  static const FrameCost cost = FullFight(1).SteadyFrame();
  return cost;
}

// Keeps the slowest of the frames that it is shown. With SHOW_SLOW_FRAMES set it tells of all slow ones, and of when
// they ended, by the clock that `perf record -k CLOCK_MONOTONIC` uses.
struct SlowestFrame {
  void Note(const FrameCost& frame, const std::string& when) {
    const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
    if (frame.whole > 0.003 && std::getenv("SHOW_SLOW_FRAMES"))
      std::fprintf(stderr, "%6.1f ms at %.4f: %s\n", frame.whole * 1000, now.count(), when.c_str());
    seconds = std::max(seconds, frame.whole);
  }
  double seconds = 0;
};

double SlowestFrameOfBossStage() {
  // Must come before the game starts. It is done in each process that Afresh runs, so none finds
  // the drawings of the one before.
  std::filesystem::remove_all(engine::ProgramFolder() + "/drawn");
  MeasuredGame game;
  game.Do({"enter 6004"});
  // These frames too are drawn, as they are in a window.
  while (!UIManager::Instance() || !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_HUD)) game.Frame();
  GameOption::Instance()._isAutoBattle = true;
  SlowestFrame slowest;
  // of_result counts the frames with the result panel on screen. The run goes on for 300 of them,
  // five seconds, so the opening of that panel is measured too.
  for (int frame = 0, of_result = 0; of_result < 300; ++frame) {
    // Ten minutes of play, 36,000 frames. The exception ends the process without an answer, and
    // Afresh leaves that run out.
    if (frame > 60 * 600) throw std::runtime_error("the boss was not beaten");
    slowest.Note(game.Frame(), "frame " + std::to_string(frame));
    of_result += UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_DungeonClear);
  }
  return slowest.seconds;
}

// The game is painted from its start on, as in a window, and finds nothing that an earlier run has left to the driver.
double SlowestPaintedFrameOfFirstStage() {
  MeasuredGame game(Painting::Real);
  game.Do({"enter 6001"});
  while (!UIManager::Instance() || !UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_HUD)) game.Frame();
  GameOption::Instance()._isAutoBattle = true;
  SlowestFrame slowest;
  std::vector<double> frames;
  for (int of_result = 0; of_result < 300;) {
    if (frames.size() > 60 * 300) throw std::runtime_error("the first stage was not beaten");
    const FrameCost cost = game.Frame();
    slowest.Note(cost, "frame " + std::to_string(frames.size()));
    frames.push_back(cost.whole);
    of_result += UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_DungeonClear);
  }
  std::ranges::sort(frames);
  return slowest.seconds / frames[frames.size() / 2];
}

double SlowestFrameOfFirstShowings() {
  MeasuredGame game;
  game.ArriveAgain();
  // given counts equipment alone, so the third, sixth, ninth and so on go into the bags.
  for (int32_t given = 0; const auto* item : Table_Item_Base::_list)
    if (ItemTool::IsEquipItem(item->_key) && ++given % 3 == 0)
      Inventory::Instance().InsertAllItemToInventory(ItemTool::CreateItem(item->_key), 1, false);
  const engine::LogCapture complaints;  // many are shown without what their opener would tell them
  SlowestFrame slowest;
  using enum EUIPanelType;
  const std::set of_a_run{Panel_DungeonClear, Panel_InfiniteDungeonClear, Panel_InfiniteDungeonResult};
  const std::set without_opener{Panel_MopupClear};  // these are drawn as their layouts have them
  const auto show = [&](EUIPanelType type) {
    UIManager& ui = *UIManager::Instance();
    if (ui.IsShowingPanel(type) || !game.engine().Get<engine::LayoutFiles>().Has(EnumName(type))) return;
    // Opened inside the frame as its deed, so that the work of ShowPanel itself is in the time.
    slowest.Note(game.Frame([&] { ui.ShowPanel(type, !without_opener.contains(type)); }), EnumName(type));
    for (int frame = 0; frame < 20; ++frame) slowest.Note(game.Frame(), "after " + EnumName(type));
    ui.HidePanel(type, false);
  };
  game.Frame();
  while (!AreScreensRead()) slowest.Note(game.Frame(), "reading ahead");
  for (const EUIPanelType type : journey::AllPanels())
    if (!of_a_run.contains(type)) show(type);
  game.Enter(6001);
  game.Frame();
  for (const EUIPanelType type : of_a_run) show(type);
  return slowest.seconds;
}

// On average over ten seconds, once the screens have been read ahead.
double AllocationsOfIdleFrame() {
  constexpr int kFrames = 600;
  MeasuredGame game;
  do game.Frame();
  while (!AreScreensRead());
  double allocations = 0;
  for (int frame = 0; frame < kFrames; ++frame) allocations += game.Frame().allocations;
  return allocations / kFrames;
}

double MemoryInUse() {
  // uordblks is what malloc has handed out from its arenas, and hblkhd is the large blocks that it
  // mapped on their own. Freed memory that malloc holds back is in neither.
  const struct mallinfo2 heap = mallinfo2();
  return static_cast<double>(heap.uordblks + heap.hblkhd);
}

}  // namespace

FIGURE("fight-logic: the rules of one frame of the full fight, against building its draw list", 1) {
  return FrameOfFullFight().rules / FrameOfFullFight().drawing;
}

FIGURE("fight-growth: a frame with four times the monsters, shots and numbers, against the full fight", 6) {
  // Fetched first: the temporary FullFight(4) lives to the end of its statement, and at a first
  // call the other fight's game could otherwise be built beside it.
  const double once = FrameOfFullFight().whole;
  return FullFight(4).SteadyFrame().whole / once;
}

FIGURE("fight-draws: draw calls of the full fight", 20) { return FrameOfFullFight().draws; }

FIGURE("fight-allocations: heap allocations in a steady frame of the full fight", 60) {
  return FrameOfFullFight().allocations;
}

FIGURE("village-idle: heap allocations in a frame of a village that stands still", 3) {
  return AllocationsOfIdleFrame();
}

FIGURE("stage-hitch: the slowest frame of a boss stage with no drawing cached, against the full fight", 5) {
  // Afresh comes first: in the new process it measures and exits here, so the full fight is fought
  // only in the process that divides.
  const double slowest = bench::Afresh("stage-hitch", SlowestFrameOfBossStage);
  return slowest / FrameOfFullFight().whole;
}

FIGURE("stage-painted: the slowest painted frame of the first stage from a cold start, against the median one", 10) {
  return bench::Afresh("stage-painted", SlowestPaintedFrameOfFirstStage);
}

FIGURE("panel-first: the slowest frame while any panel first shows, against the full fight", 12) {
  const double slowest = bench::Afresh("panel-first", SlowestFrameOfFirstShowings);
  return slowest / FrameOfFullFight().whole;
}

FIGURE("stage-memory: memory in use after the twentieth way to a stage and back, against the second", 1.05) {
  MeasuredGame game;
  double second = 0;
  for (int way = 1; way <= 20; ++way) {
    game.Enter(6001);
    GameOption::Instance()._isAutoBattle = true;
    game.Do({"wait 6"});
    SceneController::LoadScene("WorldRegion");
    game.Do({"scene WorldRegion", "gone Panel_Loading", "wait 1"});
    // Taken at the same point in the village as the last value. The first way is passed over,
    // since it may also load what stays for good. With 100 MB here, the twentieth may reach 105.
    if (way == 2) second = MemoryInUse();
  }
  return MemoryInUse() / second;
}
