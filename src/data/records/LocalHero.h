#pragma once

struct DBStat;

// The hero on the scene, as the records see it: whoever plays it fills this in, with `Bind`.
// One for the running game: engine::Engine::Current().Get<LocalHero>().
struct LocalHero {
  std::function<void(std::shared_ptr<DBStat> stat, int32_t remain_perk_points)> refresh;
};
