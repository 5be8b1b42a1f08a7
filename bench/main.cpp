/*
 * Collects the figures and runs them. Each Figure puts itself on one list when it is constructed,
 * before main begins, and main measures those whose name matches its argument. Within a
 * measurement, Ratio times two pieces of work in turn, while Afresh starts this program again for
 * one figure and reads the number it prints.
 */
#include <cstdio>
#include <filesystem>
#include <unistd.h>

#include "bench/Figure.h"

namespace bench {
namespace {

using Clock = std::chrono::steady_clock;

std::vector<const Figure*>& Figures() {
  // Made at the first call, so it is there for the figures of other files, whatever the order in
  // which their statics are constructed.
  static std::vector<const Figure*> figures;
  return figures;
}

double Seconds(const std::function<void()>& work, int times) {
  const Clock::time_point start = Clock::now();
  for (int i = 0; i < times; ++i) work();
  return std::chrono::duration<double>(Clock::now() - start).count();
}

// How often to repeat `work` for a sample that the clock measures well. Its first run fills caches, and tells nothing.
int TimesFor(const std::function<void()>& work) {
  work();
  int times = 1;
  while (Seconds(work, times) < 0.002) times *= 2;
  return times;
}

}  // namespace

Figure::Figure(const char* name, double limit, double (*measure)()) : name(name), limit(limit), measure(measure) {
  Figures().push_back(this);
}

double Ratio(const std::function<void()>& work, const std::function<void()>& known) {
  const int work_times = TimesFor(work), known_times = TimesFor(known);
  double work_best = HUGE_VAL, known_best = HUGE_VAL;
  for (int i = 0; i < 41; ++i) {
    work_best = std::min(work_best, Seconds(work, work_times) / work_times);
    known_best = std::min(known_best, Seconds(known, known_times) / known_times);
  }
  return work_best / known_best;
}

double Afresh(const std::string& figure, double (*measure)(), int times) {
  constexpr char kIsFresh[] = "FIGURE_IS_FRESH";
  if (std::getenv(kIsFresh)) {
    std::printf("%g\n", measure());
    std::fflush(stdout);
    _exit(0);
  }
  // Resolved here, as in the shell that popen starts the link would name the shell. The variable
  // both marks the new process and carries this path.
  const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  setenv(kIsFresh, program.c_str(), 1);
  double best = HUGE_VAL;
  for (int i = 0; i < times; ++i) {
    FILE* answer = popen(("\"$" + std::string(kIsFresh) + "\" " + figure).c_str(), "r");
    // A process that gives no number is left out. If none gives one, the best stays infinite.
    if (double value = 0; answer && std::fscanf(answer, "%lf", &value) == 1) best = std::min(best, value);
    if (answer) pclose(answer);
  }
  unsetenv(kIsFresh);
  return best;
}

}  // namespace bench

// Prints every figure whose name contains the argument, or all. Ends with 1 when one is over its limit.
int main(int count, char** arguments) {
  const std::string_view part = count > 1 ? arguments[1] : "";
  bool all_good = true;
  for (const bench::Figure* figure : bench::Figures()) {
    if (std::string_view(figure->name).find(part) == std::string_view::npos) continue;
    const double value = figure->measure();
    const bool good = value <= figure->limit;
    all_good &= good;
    std::printf("%-90s %8.3f  at most %-6g %s\n", figure->name, value, figure->limit, good ? "ok" : "over");
    std::fflush(stdout);
  }
  return all_good ? 0 : 1;
}
