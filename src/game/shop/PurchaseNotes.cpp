/*
 * Keeps a list of purchase notes as text in the preferences, so that a store transaction can be
 * matched to the hero who ordered it. No list stays in memory: Write, Claim and Forget each read
 * the whole text through ReadNotes, change the list and put it back through KeepNotes. Nothing
 * locks the list between reading and writing, so these calls must not overlap. A note without a
 * transaction id counts as unpaid, and Claim turns it into a paid one by filling in the id.
 */
#include "game/shop/PurchaseNotes.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "engine/value/TextFormat.h"
#include "game/commands/Command.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"

// One line a note, the oldest first.
static constexpr char kNotesKey[] = "IAP_PURCHASES";

static std::vector<PurchaseNote> ReadNotes() {
  std::vector<PurchaseNote> notes;
  std::istringstream lines(engine::Engine::Current().Get<engine::Preferences>().GetString(kNotesKey));
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    PurchaseNote note;
    // The first five words must all be there and the numbers must parse, or the line is dropped,
    // and the next KeepNotes removes it from disk too.
    if (!(words >> note.request_id >> note.product_id >> note.server_group >> note.account_id >> note.hero_id))
      continue;
    // The sixth word may be missing: "7 gems 1 20 300 " is an unpaid note, and its transaction id
    // stays empty.
    words >> note.transaction_id;
    notes.push_back(std::move(note));
  }
  return notes;
}

// The words are parted by spaces alone, so neither id may contain white space. The transaction id
// comes last because it may be empty; anywhere else an empty word would shift those after it.
static void KeepNotes(const std::vector<PurchaseNote>& notes) {
  std::string lines;
  for (const PurchaseNote& note : notes)
    lines += engine::Format("{0} {1} {2} {3} {4} {5}\n", note.request_id, note.product_id, note.server_group,
                            note.account_id, note.hero_id, note.transaction_id);
  engine::Preferences& preferences = engine::Engine::Current().Get<engine::Preferences>();
  preferences.SetString(kNotesKey, lines);
  preferences.Save();
}

// Gives 0 while no channel or server group is selected, so a note written then matches only in
// that same state.
static int32_t PlayedServerGroup() {
  const auto& channel = GlobalData::Instance()._database->cmsDB;
  return channel && channel->_selected_server_group ? channel->_selected_server_group->server_group : 0;
}

PurchaseNote PurchaseNote::Write(int32_t request_id, const std::string& product_id, const std::string& transaction_id) {
  constexpr size_t kMostNotes = 200;
  std::vector<PurchaseNote> notes = ReadNotes();
  // Unpaid notes all share the empty id, so without this test a new order would wipe out every
  // other unpaid one.
  if (!transaction_id.empty())
    std::erase_if(notes, [&](const PurchaseNote& note) { return note.transaction_id == transaction_id; });
  // With 200 notes the oldest goes, paid or not, and the new one makes it 200 again.
  if (notes.size() >= kMostNotes) notes.erase(notes.begin());
  notes.push_back({request_id, product_id, PlayedServerGroup(), TheHero().account_id, TheHero().id, transaction_id});
  KeepNotes(notes);
  return notes.back();
}

std::optional<PurchaseNote> PurchaseNote::Claim(const engine::Store::Transaction& transaction) {
  std::vector<PurchaseNote> notes = ReadNotes();
  // A transaction told of again finds the note it was bound to before, so it cannot use up a
  // second one.
  if (const auto own = std::ranges::find(notes, transaction.id, &PurchaseNote::transaction_id); own != notes.end())
    return *own;
  // The search runs from the end. With requests 7 and 8 both unpaid for one product, the first
  // transaction takes 8 and the next takes 7.
  const auto unpaid = std::find_if(notes.rbegin(), notes.rend(), [&](const PurchaseNote& note) {
    return note.transaction_id.empty() && note.product_id == transaction.product_id;
  });
  if (unpaid == notes.rend()) return std::nullopt;
  // The reverse iterator points into the list itself, so the id set here is part of what is saved.
  unpaid->transaction_id = transaction.id;
  KeepNotes(notes);
  return *unpaid;
}

void PurchaseNote::Forget(int32_t request_id, const std::string& product_id) {
  std::vector<PurchaseNote> notes = ReadNotes();
  std::erase_if(
      notes, [&](const PurchaseNote& note) { return note.request_id == request_id && note.product_id == product_id; });
  KeepNotes(notes);
}

bool PurchaseNote::IsDueToPlayedHero() const {
  const GlobalData& data = GlobalData::Instance();
  if (!data._selected_player || server_group != PlayedServerGroup()) return false;
  if (account_id != data._selected_player->account_id) return false;
  // If hero 300 bought and hero 301 of the same account is played, the goods are due to 301 only
  // when the players no longer hold 300.
  return hero_id == data._selected_player->id || !data._database->players.Find(hero_id);
}
