/*
 * Turns a text of planned failures into a list and picks, for a request's path, the one that
 * applies. The constructor sets the two flags or adds entries in the order written; Take goes
 * through them in that order, and the first that fits wins and counts down.
 */
#include "server/Troubles.h"

#include "core/ScriptExtensions.h"
#include "engine/core/Log.h"
#include "engine/value/Unicode.h"

namespace server {

Troubles::Troubles(std::string_view text) {
  static const std::map<std::string_view, Kind> kKinds{
      {"stall", Kind::Stall}, {"rubbish", Kind::Rubbish}, {"drop", Kind::Drop}, {"lose", Kind::Lose}};
  while (!text.empty()) {
    const std::string_view entry = engine::Trim(text.substr(0, text.find(',')));
    // Without a comma the npos is cut down to the length, which empties the text and ends the
    // loop.
    text.remove_prefix(std::min(text.find(',') + (text.find(',') == text.npos ? 0 : 1), text.size()));
    if (entry.empty()) continue;

    Trouble trouble{};
    const size_t star = std::min(entry.find('*'), entry.size());
    // In "drop:/players*1" the colon is at 4 and the star at 13: the path is the 8 characters from
    // 5.
    const size_t colon = std::min(entry.find(':'), star);
    const std::string_view kind = entry.substr(0, colon);
    if (colon < star) trouble.path = entry.substr(colon + 1, star - colon - 1);
    if (star < entry.size()) trouble.times = ScriptExtensions::AsInt(entry.substr(star + 1));
    trouble.status = ScriptExtensions::AsInt(kind);

    if (kind == "maintenance" || kind == "version") {
      (kind == "version" ? version : maintenance) = true;
      continue;
    }
    if (trouble.status >= 100 && trouble.status <= 999) {
      trouble.kind = Kind::Status;
    } else if (const auto known = kKinds.find(kind); known != kKinds.end()) {
      trouble.kind = known->second;
    } else {
      engine::LogError("server", "nobody knows the trouble \"" + std::string(entry) + "\"");
      continue;
    }
    _troubles.push_back(std::move(trouble));
  }
}

std::optional<Troubles::Trouble> Troubles::Take(std::string_view path) {
  for (Trouble& trouble : _troubles) {
    if (trouble.times == 0 || (!trouble.path.empty() && trouble.path != path)) continue;
    if (trouble.kind == Kind::Lose) {
      // A path whose reply was lost gets through once, without counting; later entries may still
      // apply.
      if (_lost.erase(std::string(path)) > 0) continue;
      _lost.emplace(path);
    }
    if (trouble.times > 0) --trouble.times;
    return trouble;
  }
  return std::nullopt;
}

}  // namespace server
