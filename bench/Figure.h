#pragma once

// A figure says how much a piece of work costs, as a ratio against a known piece of work in the same run, so
// that it means the same on every machine:
//
//   FIGURE("a copy of 1,000 numbers, against memcpy", 1.1) {
//     std::vector<int> from(1000), to(1000);
//     return bench::Ratio([&] { std::copy(from.begin(), from.end(), to.begin()); bench::Keep(to); },
//                         [&] { std::memcpy(to.data(), from.data(), 4000); bench::Keep(to); });
//   }
//
// A body may also return a plain count, such as draw calls. `tools/bench` prints them all.
namespace bench {

struct Figure {
  const char* name;
  double limit;  // the highest ratio or count that is still good
  double (*measure)();

  Figure(const char* name, double limit, double (*measure)());
};

// Runs both alternately and divides the best times: what else the machine does only adds to the others.
double Ratio(const std::function<void()>& work, const std::function<void()>& known);

// Runs `measure` in new processes, where nothing has been read yet, and gives the best. `figure` is the beginning of the
// name of the figure that calls it, which must do so before all else.
double Afresh(const std::string& figure, double (*measure)(), int times = 3);

// Makes the compiler believe that `result` is used.
template <class T>
void Keep(const T& result) {
  asm volatile("" : : "g"(&result) : "memory");
}

}  // namespace bench

#define FIGURE(name, limit) FIGURE_ON_LINE_(name, limit, __COUNTER__)
#define FIGURE_ON_LINE_(name, limit, line) FIGURE_AT_(name, limit, line)
#define FIGURE_AT_(name, limit, line) FIGURE_AS_(name, limit, Figure##line, Measure##line)
#define FIGURE_AS_(name, limit, figure, Measure)            \
  static double Measure();                                  \
  static const bench::Figure figure(name, limit, &Measure); \
  static double Measure()
