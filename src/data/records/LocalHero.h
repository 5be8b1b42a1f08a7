#pragma once

struct DBStat;

// The hero on the scene, as the records see it: app/Connections.cpp fills this in.
// One for the running game: engine::Engine::Current().Get<LocalHero>().
struct LocalHero {
  std::function<void(std::shared_ptr<DBStat> stat, int32_t remain_perk_points)> refresh;
};
