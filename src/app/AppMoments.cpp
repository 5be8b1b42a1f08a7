/*
 * Collects callbacks and runs them later, by moment or as preparations; both lists are made at
 * their first use, so static initialisers may register in whatever order they run.
 */
#include "app/AppMoments.h"

// Filled while the program starts, before any engine is there.
static auto& Parts() {
  static std::multimap<AppMoment, std::function<void()>> parts;
  return parts;
}
static auto& Preparations() {
  static std::vector<std::function<engine::Job<>()>> preparations;
  return preparations;
}

bool AtMoment(AppMoment moment, std::function<void()> part) {
  Parts().emplace(moment, std::move(part));
  return true;
}

void RunMoment(AppMoment moment) {
  // Parts of one moment run in the order they were added; without parts the range is empty.
  const auto [first, last] = Parts().equal_range(moment);
  for (auto part = first; part != last; ++part) part->second();
}

bool AtPreparation(std::function<engine::Job<>()> part) {
  Preparations().push_back(std::move(part));
  return true;
}

std::vector<engine::Job<>> StartPreparations() {
  std::vector<engine::Job<>> jobs;
  for (const auto& part : Preparations()) jobs.push_back(part());
  return jobs;
}
