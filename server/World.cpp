/*
 * Holds the world in memory as numbered pages in named books and writes what changed through
 * Storage. Work runs inside Transact: pages in use are noted in _touched, Commit compares them
 * with their last saved bytes and writes the differences together, and RollBack restores those
 * bytes when the work throws or the write fails. The maps of users, names and each account's
 * heroes are derived from the pages and brought up to date after either outcome. Sessions live
 * outside the pages, with their own list for undoing, and the destructor writes them.
 */
#include "server/World.h"

#include "core/text/UtilsText.h"
#include "data/records/NewRecords.h"
#include "engine/core/Log.h"
#include "engine/crypto/Digest.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/value/MessagePack.h"
#include "engine/value/Unicode.h"
#include "records/Account.h"
#include "records/Player.h"

namespace server {
namespace {

using KeptHero = std::shared_ptr<HeroRecord>;
const std::string kAccounts = "accounts", kHeroes = "heroes";

struct Counters {
  // NextId counts up before it returns, so the first id of a new world is 1001.
  int32_t last_id = 1000;
  int32_t skipped_seconds = 0;
  BOOK("counters", last_id, skipped_seconds)
};

struct LastDays {
  std::map<std::string, int32_t> days;  // on which each thing was last done
  BOOK("last days", days)
};

// The keys by which a hero's name is found: in any letter case, and by all names that look like it.
std::string KeyInAnyCase(std::string_view name) { return "=" + engine::LowerCase(name); }
// The first character keeps the two kinds of key apart in _named, which holds both.
std::string KeyByLooks(std::string_view name) { return "~" + Utils::Skeleton(name); }

// Letters and digits only: FindLine cuts a cookie at the first ';', so a secret must not contain
// one.
std::string NewSecret() {
  return engine::SecureRandomText(40, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789");
}

// The same secret gives the same digest, which can therefore be the key in _tokens while the
// secret itself isn't kept.
std::string DigestOf(std::string_view secret) { return engine::HexText(engine::Sha256(engine::AsBytes(secret))); }

}  // namespace

World::World(const std::string& file) : _storage(file) { TakeRows(_storage.TakeRows()); }

// Logins are written only if KeepLogins has set terms that aren't empty. Each is sealed with them,
// and the next KeepLogins takes back only those whose seal still fits.
World::~World() {
  if (_terms.empty()) return;
  std::vector<Storage::Row> logins;
  for (auto& [account_id, session] : _sessions) {
    if (session.tells_token) session.former_token = session.last_answer = "";
    session.seal = SealOf(session);
    logins.push_back({BookName<Session>(kOfAccount), account_id, engine::WriteMessagePack(Pack(session))});
  }
  _storage.Write(logins);
}

void World::TakeRows(std::vector<Storage::Row> rows) {
  _books.clear();
  for (Storage::Row& row : rows) _books[row.book][row.id].saved = std::move(row.data);
}

// With a file the pages are replaced, without one they fall back to their last saved bytes. Either
// way the next Transact has to index them again.
void World::ReadAgain() {
  if (auto rows = _storage.ReadAgain())
    TakeRows(std::move(*rows));
  else
    for (auto& [book, pages] : _books)
      for (auto& [number, page] : pages) page.content = nullptr;
  _is_indexed = false;
  _named.clear();
  _names.clear();
  _findings.clear();
}

// ---- Transactions ----

bool World::Transact(const std::function<void()>& work, bool may_change) {
  if (!std::exchange(_is_indexed, true)) IndexAccounts();
  const Counters* counters = Peek<Counters>();
  // Set anew each time, so seconds skipped by work that was rolled back don't stay in the clock.
  clock = Clock(counters ? counters->skipped_seconds : 0);
  try {
    work();
    if (Commit(may_change)) return true;
  } catch (const std::exception& error) {
    engine::LogError("server", error.what());
  }
  RollBack();
  return false;
}

// With may_change false, a single page that differs from its saved bytes makes the whole
// transaction fail.
bool World::Commit(bool may_change) {
  std::vector<Storage::Row> changes;
  for (const auto& [book, number] : _touched) {
    const Page& page = _books[book][number];
    engine::Bytes data = page.is_removed ? engine::Bytes() : engine::WriteMessagePack(page.content->Write());
    // Touched pages with unchanged bytes aren't written, so methods may touch a page just to read
    // it.
    if (page.is_removed || data != page.saved) changes.push_back({book, number, std::move(data)});
  }
  if (!changes.empty()) std::ranges::copy(WithoutLogins(), std::back_inserter(changes));
  // Memory follows only after the write has succeeded; until then RollBack needs the old saved
  // bytes.
  if (may_change ? !_storage.Write(changes) : !changes.empty()) return false;
  for (Storage::Row& row : changes) {
    if (row.book == kHeroes || row.book.starts_with(kOfHero)) _changed.push_back(row.id);
    if (row.data.empty())
      _books[row.book].erase(row.id);
    else
      _books[row.book][row.id].saved = std::move(row.data);
  }
  // TouchedHeroes reads _touched, so this must come before it is cleared.
  for (const int32_t hero_id : TouchedHeroes()) IndexName(hero_id);
  _touched.clear();
  _former_sessions.clear();
  constexpr size_t kChangesRemembered = 10'000;
  // Of 10,003 entries the oldest 3 go and _forgotten_changes grows by 3. The sum stays the same,
  // which keeps the marks of ChangedSince valid.
  for (; _changed.size() > kChangesRemembered; ++_forgotten_changes) _changed.pop_front();
  return true;
}

void World::RollBack() {
  std::ranges::copy(TouchedHeroes(), std::back_inserter(_changed));  // what was found out about them is wrong
  for (const auto& [book, number] : std::exchange(_touched, {})) {
    Page& page = _books[book][number];
    page.is_removed = false;
    // No saved bytes means that this transaction made the page.
    if (page.saved.empty())
      _books[book].erase(number);
    else if (page.content)
      page.content->Restore(page.saved);
  }
  // The list is taken out first because SetSession adds to it again. An account that had no
  // session gets an empty one back, which SetSession erases.
  for (auto& [account_id, session] : std::exchange(_former_sessions, {})) SetSession(account_id, std::move(session));
  _former_sessions.clear();
  IndexAccounts();
}

// ---- Pages ----

engine::Value World::Decode(const engine::Bytes& saved) {
  return engine::ReadMessagePack(saved).value_or(engine::Value());
}

int32_t World::IdOf(const HeroRecord& hero) { return hero.id; }

const std::map<int32_t, World::Page>& World::PagesOf(const std::string& book) const {
  static const std::map<int32_t, Page> kNone;
  const auto found = _books.find(book);
  return found == _books.end() ? kNone : found->second;
}

// A page marked as removed counts as missing at once, though it stays in its book until Commit.
const World::Page* World::FindPage(const std::string& book, int32_t number) const {
  const auto& pages = PagesOf(book);
  const auto found = pages.find(number);
  return found == pages.end() || found->second.is_removed ? nullptr : &found->second;
}

// Makes the page if there is none. Commit compares and RollBack undoes only what is noted here.
World::Page& World::Touch(const std::string& book, int32_t number) {
  _touched.emplace(book, number);
  return _books[book][number];
}

void World::Remove(const std::string& book, int32_t number) {
  if (FindPage(book, number)) Touch(book, number).is_removed = true;
}

std::map<std::string_view, World::MakeContent>& World::Books() {
  static std::map<std::string_view, MakeContent> books;
  return books;
}

void World::Proofread(
    const std::function<void(const std::string&, const engine::Value&, const engine::Value&)>& compare) const {
  for (const auto& [book, pages] : _books) {
    // The part after the first '/' names the kind; without a '/', npos + 1 is 0 and the whole name
    // is looked up.
    const auto known = Books().find(std::string_view(book).substr(book.find('/') + 1));
    for (const auto& [number, page] : pages) {
      std::unique_ptr<Content> content;
      if (book == kAccounts)
        content = std::make_unique<ContentOf<Account>>();
      else if (book == kHeroes)
        content = std::make_unique<ContentOf<KeptHero>>();
      else if (known != Books().end())
        content = known->second();
      if (content) content->Restore(page.saved);
      compare(book + " " + std::to_string(number), Decode(page.saved), content ? content->Write() : engine::Value());
    }
  }
}

void World::SkipTime(int32_t seconds) { clock = Clock(Book<Counters>().skipped_seconds += seconds); }

int32_t World::NextId() { return ++Book<Counters>().last_id; }

// Asking also marks the day: with 7 stored, the first call on day 8 gives true and stores 8, the
// second gives false.
bool World::IsFirstToday(int32_t hero, const std::string& what) {
  int32_t& day = Change<LastDays>(BookName<LastDays>(kOfHero), hero).days[what];
  return std::exchange(day, clock.Day()) != clock.Day();
}

// ---- Accounts ----

std::vector<const Account*> World::Accounts() const { return ReadAll<Account>(kAccounts); }

const Account* World::PeekAccount(int32_t id) const { return Read<Account>(kAccounts, id); }

void World::RemoveAccount(int32_t id) {
  const Account& account = ChangeAccount(id);
  // RemoveHero takes entries out of account.heroes, so the ids are copied before the loop that
  // calls it.
  std::vector<int32_t> heroes;
  for (const auto& [hero_id, hero] : account.heroes) heroes.push_back(hero_id);
  for (const int32_t hero_id : heroes) RemoveHero(hero_id);
  _users.erase(account.user);
  SetSession(id, {});
  for (const auto& [book, pages] : _books)
    if (book == kAccounts || book.starts_with(kOfAccount)) Remove(book, id);
}

// Finds out which account each user has, and which heroes each account.
void World::IndexAccounts() {
  _users.clear();
  for (const auto& [id, page] : PagesOf(kAccounts)) {
    Account& account = FieldsOf<Account>(page);
    account.heroes.Clear();
    if (!account.user.empty()) _users[account.user] = id;
  }
  for (const KeptHero* hero : ReadAll<KeptHero>(kHeroes)) {
    // A hero whose account is missing gets into no list, but its name is still indexed.
    if (const Page* page = FindPage(kAccounts, (*hero)->account_id))
      FieldsOf<Account>(*page).heroes.Set((*hero)->id, *hero);
    IndexName((*hero)->id);
  }
}

Account& World::ChangeAccount(int32_t id) {
  // Change would make a missing page, as Register wants it to; the throw prevents that and lets
  // Transact roll back.
  if (!FindPage(kAccounts, id)) throw std::logic_error("there is no account " + std::to_string(id));
  return Change<Account>(kAccounts, id);
}

Account* World::Find(const std::string& user) {
  const auto found = _users.find(user);
  return found == _users.end() ? nullptr : &ChangeAccount(found->second);
}

Account& World::AccountOf(const HeroRecord& hero) { return ChangeAccount(hero.account_id); }

Account& World::Register(const std::string& user) {
  // An empty user is never indexed, so each such call makes another account, and IsInhabitant
  // knows it by the empty user.
  if (Account* known = Find(user)) return *known;
  const int32_t id = NextId();
  Account& account = Change<Account>(kAccounts, id);
  account.id = id;
  account.user = user;
  account.record = MakeNewAccount("D" + std::to_string(100000 + id));
  if (!user.empty()) _users[user] = id;
  return account;
}

// ---- Logins ----

void World::SetSession(int32_t account_id, Session session) {
  Session& last = _sessions[account_id];
  // Old tokens go before new ones enter: after RenewToken the old token is also the new
  // former_token, and the other order would erase it.
  _tokens.erase(last.token);
  _tokens.erase(last.former_token);
  _ended_tokens.erase(last.ended_token);
  for (const std::string& token : {session.token, session.former_token})
    if (!token.empty()) _tokens[token] = account_id;
  if (!session.ended_token.empty()) _ended_tokens.insert(session.ended_token);
  const bool has_ended = session.token.empty();
  // emplace keeps the first session a transaction replaced, the one to go back to; the exchange
  // puts in the new one even when an entry exists.
  _former_sessions.emplace(account_id, std::exchange(last, std::move(session)));
  if (has_ended) _sessions.erase(account_id);
}

// Those of the last end are good for one start, so they leave the file before anybody uses them.
void World::KeepLogins(const std::string& terms) {
  _terms = terms;
  if (!_storage.Write(WithoutLogins())) return;  // the disk is full: the first change for which there is room does it
  const std::string book = BookName<Session>(kOfAccount);
  for (const auto& [account_id, page] : PagesOf(book))
    if (const auto& session = FieldsOf<Session>(page); session.seal == SealOf(session)) SetSession(account_id, session);
  _books.erase(book);
  // The commit also empties _former_sessions; otherwise the next RollBack would end the logins
  // just taken over.
  Transact([] {});  // friends find each other in the village before anybody asks for something
}

std::string World::SealOf(const Session& session) const { return DigestOf(_terms + session.token); }

// Rows with empty data, which make Storage delete the logins left from the last end.
std::vector<Storage::Row> World::WithoutLogins() const {
  std::vector<Storage::Row> rows;
  const std::string book = BookName<Session>(kOfAccount);
  for (const auto& [account_id, page] : PagesOf(book)) rows.push_back({book, account_id, {}});
  return rows;
}

// The former token doesn't count here, although FindLine still accepts it.
bool World::HasSession(const Account& account, std::string_view token) const {
  const auto session = _sessions.find(account.id);
  return session != _sessions.end() && session->second.token == DigestOf(token);
}

bool World::WasEndedByLogin(std::string_view token) const { return _ended_tokens.contains(DigestOf(token)); }

// The secrets are handed out once and only their digests kept. After logins A, B and C,
// WasEndedByLogin knows B alone, since SetSession drops the ended token before it.
World::Secrets World::Login(const Account& account) {
  Secrets secrets{NewSecret(), "session=" + NewSecret()};
  SetSession(account.id, {.token = DigestOf(secrets.token),
                          .cookie = DigestOf(secrets.cookie),
                          .ended_token = _sessions[account.id].token});
  return secrets;
}

World::Session* World::FindLine(std::string_view token, std::string_view cookie) {
  const auto found = _tokens.find(DigestOf(token));
  if (found == _tokens.end()) return nullptr;
  Session& session = _sessions[found->second];
  // "session=abc; x=1" is cut to "session=abc", name included, as Login digested it. The session
  // must therefore be the first cookie in the text.
  return DigestOf(cookie.substr(0, cookie.find(';'))) == session.cookie ? &session : nullptr;
}

Account* World::FindSession(std::string_view token, std::string_view cookie) {
  const Session* session = FindLine(token, cookie);
  return session && session->token == DigestOf(token) ? &ChangeAccount(_tokens.find(session->token)->second) : nullptr;
}

std::string World::RenewToken(const Account& account) {
  std::string token = NewSecret();
  Session session = _sessions.at(account.id);
  // If B is current and A former, renewing to C makes B the former token and A finds nothing any
  // more. The cookie stays.
  session.former_token = std::exchange(session.token, DigestOf(token));
  SetSession(account.id, std::move(session));
  return token;
}

// ---- Heroes ----

std::shared_ptr<HeroRecord> World::FindHero(int32_t id) {
  return FindPage(kHeroes, id) ? Change<KeptHero>(kHeroes, id) : nullptr;
}

const HeroRecord* World::PeekHero(int32_t id) const {
  const KeptHero* hero = Read<KeptHero>(kHeroes, id);
  return hero ? hero->get() : nullptr;
}

// _names holds the name a hero was indexed under, because after a renaming the old keys can't be
// had from the record. A removed hero only loses its keys.
void World::IndexName(int32_t hero_id) {
  const HeroRecord* hero = PeekHero(hero_id);
  const auto known = _names.find(hero_id);
  if (known != _names.end()) {
    if (hero && hero->name == known->second) return;
    for (const auto& key : {KeyInAnyCase(known->second), KeyByLooks(known->second)}) _named.erase({key, hero_id});
    _names.erase(known);
  }
  if (!hero) return;
  _names[hero_id] = hero->name;
  for (const auto& key : {KeyInAnyCase(hero->name), KeyByLooks(hero->name)}) _named.emplace(key, hero_id);
}

// Names that this transaction gives or takes are not in the index yet.
const HeroRecord* World::FindNamed(const std::string& key) const {
  // Every candidate is checked against its present name below, which drops heroes still indexed
  // under an old one. If several fit, the lowest id wins.
  std::set<int32_t> candidates = TouchedHeroes();
  // Pairs are sorted by key and then id, so the lowest possible id leads to the first hero with
  // this key.
  for (auto found = _named.lower_bound({key, INT32_MIN}); found != _named.end() && found->first == key; ++found)
    candidates.insert(found->second);
  for (const int32_t id : candidates)
    if (const HeroRecord* hero = PeekHero(id);
        hero && (KeyInAnyCase(hero->name) == key || KeyByLooks(hero->name) == key))
      return hero;
  return nullptr;
}

const HeroRecord* World::PeekHero(std::string_view name) const { return FindNamed(KeyInAnyCase(name)); }

bool World::IsNameTaken(std::string_view name) const { return FindNamed(KeyByLooks(name)) != nullptr; }

// In books that start with kOfHero the page number is the hero's id.
std::set<int32_t> World::TouchedHeroes() const {
  std::set<int32_t> heroes;
  for (const auto& [book, number] : _touched)
    if (book == kHeroes || book.starts_with(kOfHero)) heroes.insert(number);
  return heroes;
}

// A mark counts changes from the start, forgotten ones included. With 3 forgotten and 10,000 kept,
// a mark of 10,001 skips 9,998 entries, yields the last two and becomes 10,003. Heroes touched
// right now are added. Without a value too much was forgotten, and any hero may have changed.
std::optional<std::set<int32_t>> World::ChangedSince(size_t& mark) const {
  const size_t since = std::exchange(mark, _forgotten_changes + _changed.size());
  if (since < _forgotten_changes) return std::nullopt;
  std::set<int32_t> heroes = TouchedHeroes();
  heroes.insert(_changed.begin() + static_cast<std::ptrdiff_t>(since - _forgotten_changes), _changed.end());
  return heroes;
}

std::vector<const HeroRecord*> World::Heroes() const {
  std::vector<const HeroRecord*> heroes;
  for (const KeptHero* hero : ReadAll<KeptHero>(kHeroes)) heroes.push_back(hero->get());
  return heroes;
}

bool World::IsInhabitant(const HeroRecord& hero) const {
  const Account* account = PeekAccount(hero.account_id);
  return account && account->user.empty();
}

// The account's list and the page get the same shared_ptr. account_id must be set, since
// IndexAccounts rebuilds the list from it.
void World::AddHero(Account& account, std::shared_ptr<HeroRecord> hero) {
  hero->account_id = account.id;
  account.heroes.Set(hero->id, hero);
  Change<KeptHero>(kHeroes, hero->id) = hero;
}

// Pages are only marked here; Commit erases them and takes the name out of the index.
void World::RemoveHero(int32_t id) {
  const HeroRecord* hero = PeekHero(id);
  if (!hero) return;
  AccountOf(*hero).heroes.Remove(id);
  for (const auto& [book, pages] : _books)
    if (book == kHeroes || book.starts_with(kOfHero)) Remove(book, id);
}

}  // namespace server
