#pragma once
#include <any>
#include <typeindex>

#include "data/records/Record.h"
#include "engine/core/Random.h"
#include "server/Clock.h"
#include "server/Kept.h"
#include "server/Storage.h"

struct DBGame_tb_account;
struct DBGame_tb_player;

namespace server {

// A hero as the server keeps it. Only the fields that are sent are stored: what is `local` belongs into a book.
using HeroRecord = DBGame_tb_player;

struct Account {
  int32_t id = 0;
  std::string user;  // what the sign-in service calls him, or his device's id; empty for a made-up inhabitant
  std::shared_ptr<DBGame_tb_account> record;
  RecordMap<HeroRecord> heroes;  // to look at: World::FindHero gives one to change

  static constexpr bool kIsPartlyKept = true;  // the heroes have pages of their own
  KEEPS(id, user, record)
};

// Who somebody is: the user whom the sign-in service names, or else his device.
inline const std::string& UserOf(const std::string& signed_in, const std::string& device) {
  return signed_in.empty() ? device : signed_in;
}

// Everything that the local server remembers: accounts, heroes, and the books that families of commands keep.
//
// Whatever it hands out to be changed, it looks at again at the end of the transaction, and saves if it differs. What
// it hands out as const it does not look at, so those are the calls with which to go through all heroes.
//
// It belongs to the server's own thread. The records are plain data here: what else they can do in the game
// reaches for the game's services, which belong to the game's thread.
class World {
 public:
  // Without a file it forgets everything when it ends.
  explicit World(const std::string& file = {});
  ~World();

  // Runs `work`, and saves what it has changed. If it throws, or that cannot be saved, everything is as it was and the
  // answer is false. The tables must have been read before the first one. Without `may_change`, work that changes a page
  // fails as well.
  bool Transact(const std::function<void()>& work, bool may_change = true);
  // Forgets everything but who is logged in, and reads it again from its file, as the next start would.
  void ReadAgain();
  // What players must be told about the world's file; empty when all is well.
  const std::string& Mishap() const { return _storage.Mishap(); }
  // Takes back what it says of a full disk, if there is room by now.
  void LookForRoom() { _storage.LookForRoom(); }

  Clock clock;  // stands still during a transaction
  void SkipTime(int32_t seconds);
  engine::Random random;
  // A number that nothing in this world has had: for heroes, letters, listings, guilds.
  int32_t NextId();

  // ---- Accounts. None when there is no such account. ----
  Account* Find(const std::string& user);
  Account& AccountOf(const HeroRecord& hero);
  // The user's account, made if he has none. The empty user always gets a new one, into which nobody can log.
  Account& Register(const std::string& user);
  size_t CountAccounts() const { return _users.size(); }
  std::vector<const Account*> Accounts() const;  // the oldest first
  const Account* PeekAccount(int32_t id) const;
  // Its heroes go with it.
  void RemoveAccount(int32_t id);

  // ---- Logins: an account has one at a time, until the server ends, unless it keeps them. ----
  struct Secrets {
    std::string token, cookie;  // what the player shows from now on
  };
  // What is known of those are digests, so that nobody gets in by what `KeepLogins` writes into the file.
  struct Session {
    std::string token, cookie;
    std::string former_token;  // is still good for hearing the last answer again, as the new one may stand in it
    int64_t last_number = 0;   // of the last request that was carried out; 0 if the client numbers none
    std::string last_answer;   // to that request
    bool tells_token = false;  // that answer does, so it goes into no file
    std::string ended_token;   // of the login that this one has ended
    std::string seal;          // in the file: made with the terms
    BOOK("login", token, cookie, former_token, last_number, last_answer, tells_token, ended_token, seal)
  };
  // From now on logins outlast the end of the server, but not its being killed, nor a next start on other terms: what a
  // game must have to get in. The tables must have been read.
  void KeepLogins(const std::string& terms);
  Secrets Login(const Account& account);
  // Whether that is the token of the account's login.
  bool HasSession(const Account& account, std::string_view token) const;
  // Whether that token was good until its player came in again, as from another device.
  bool WasEndedByLogin(std::string_view token) const;
  // None unless both are the ones given out.
  Account* FindSession(std::string_view token, std::string_view cookie);
  // The same, also by the former token.
  Session* FindLine(std::string_view token, std::string_view cookie);
  // Gives the session a new token. The old one is good until then.
  std::string RenewToken(const Account& account);

  // ---- Heroes, anybody's. None when there is no such hero. ----
  std::shared_ptr<HeroRecord> FindHero(int32_t id);
  const HeroRecord* PeekHero(int32_t id) const;
  const HeroRecord* PeekHero(std::string_view name) const;  // in any letter case
  bool IsNameTaken(std::string_view name) const;            // or one that looks like it
  // The oldest first. No command may go through them all each time that it is asked: see Ranking.h.
  std::vector<const HeroRecord*> Heroes() const;
  // Those of whom something may have changed since `mark`, which then stands for now. None if that is too long ago.
  std::optional<std::set<int32_t>> ChangedSince(size_t& mark) const;
  // Whether it is one of the made-up heroes, whom nobody plays.
  bool IsInhabitant(const HeroRecord& hero) const;
  void AddHero(Account& account, std::shared_ptr<HeroRecord> hero);
  // Takes its pages out of all books, too.
  void RemoveHero(int32_t id);
  // True once a day, for things that are.
  bool IsFirstToday(int32_t hero, const std::string& what);

  // ---- Books. A page is a struct with BOOK (see Kept.h), and is made when it is first asked for:
  //
  //   struct Wishes {
  //     int32_t coins = 0;
  //     std::vector<std::string> granted;
  //     BOOK("wishes", coins, granted)
  //   };
  //   ++world.Book<Wishes>(hero).coins;
  template <class T>
  T& Book(const HeroRecord& hero) {
    return Change<T>(BookName<T>(kOfHero), IdOf(hero));
  }
  template <class T>
  T& Book(const Account& account) {
    return Change<T>(BookName<T>(kOfAccount), account.id);
  }
  // The world's own page, or one of several that are numbered, such as a guild's.
  template <class T>
  T& Book(int32_t number = 0) {
    return Change<T>(BookName<T>(kOfWorld), number);
  }
  // Only to read; none when the page has not been made.
  template <class T>
  const T* Peek(const HeroRecord& hero) const {
    return Read<T>(BookName<T>(kOfHero), IdOf(hero));
  }
  template <class T>
  const T* Peek(const Account& account) const {
    return Read<T>(BookName<T>(kOfAccount), account.id);
  }
  template <class T>
  const T* Peek(int32_t number = 0) const {
    return Read<T>(BookName<T>(kOfWorld), number);
  }
  // All numbered pages, to read, in the order of their numbers.
  template <class T>
  std::vector<const T*> Pages() const {
    return ReadAll<T>(BookName<T>(kOfWorld));
  }
  // What a family of commands has worked out from the pages, and need not work out again; lost whenever the world is read.
  template <class T>
  T& Findings() const {
    std::any& findings = _findings[typeid(T)];
    if (!findings.has_value()) findings = T();
    return std::any_cast<T&>(findings);
  }
  // Calls `compare` with what each page says in the file, and with what this program would write in its place. What only
  // the first has is lost to its players: the name of a field has changed, or what it is.
  void Proofread(
      const std::function<void(const std::string& place, const engine::Value&, const engine::Value&)>& compare) const;
  // The page can still be read through references until the transaction ends.
  template <class T>
  void TearOut(int32_t number) {
    Remove(BookName<T>(kOfWorld), number);
  }

  std::string payload_key, payload_vector;  // of enciphered parameters, as in the client's settings
  bool seasons_heroes = false;              // a new account comes with two heroes of level 60
  // Guilds and their heroes whom this transaction has deleted: the realtime server tells it, as their games can't.
  std::vector<std::pair<int32_t, int32_t>> deleted_members;

 private:
  static constexpr std::string_view kOfHero = "hero/", kOfAccount = "account/", kOfWorld = "world/";

  // What a page says, as its struct.
  struct Content {
    virtual ~Content() = default;
    virtual engine::Value Write() const = 0;
    virtual void Restore(const engine::Bytes& saved) = 0;
  };
  template <class T>
  struct ContentOf final : Content {
    engine::Value Write() const override { return Pack(fields); }
    void Restore(const engine::Bytes& saved) override { Unpack(Decode(saved), fields = T()); }
    T fields{};
  };
  using MakeContent = std::unique_ptr<Content> (*)();
  // How to read the pages of each book, by its name.
  static std::map<std::string_view, MakeContent>& Books();
  template <class T>
  static inline const bool kIsListed =
      Books().emplace(T::kBook, []() -> std::unique_ptr<Content> { return std::make_unique<ContentOf<T>>(); }).second;
  struct Page {
    engine::Bytes saved;                       // as it stands in the file; empty for a new page
    mutable std::unique_ptr<Content> content;  // read when first wanted
    bool is_removed = false;                   // in this transaction
  };
  using Place = std::pair<std::string, int32_t>;  // book and number

  template <class T>
  static T& FieldsOf(const Page& page) {
    if (!page.content) {
      page.content = std::make_unique<ContentOf<T>>();
      if (!page.saved.empty()) page.content->Restore(page.saved);
    }
    return dynamic_cast<ContentOf<T>&>(*page.content).fields;
  }
  template <class T>
  T& Change(const std::string& book, int32_t number) {
    Page& page = Touch(book, number);
    T& fields = FieldsOf<T>(page);
    if (std::exchange(page.is_removed, false)) fields = T();
    return fields;
  }
  template <class T>
  const T* Read(const std::string& book, int32_t number) const {
    const Page* page = FindPage(book, number);
    return page ? &FieldsOf<T>(*page) : nullptr;
  }
  template <class T>
  std::vector<const T*> ReadAll(const std::string& book) const {
    std::vector<const T*> pages;
    for (const auto& [number, page] : PagesOf(book))
      if (!page.is_removed) pages.push_back(&FieldsOf<T>(page));
    return pages;
  }

  template <class T>
  static std::string BookName(std::string_view owner) {
    static_cast<void>(&kIsListed<T>);
    return std::string(owner) += T::kBook;
  }
  static int32_t IdOf(const HeroRecord& hero);
  static engine::Value Decode(const engine::Bytes& saved);
  const std::map<int32_t, Page>& PagesOf(const std::string& book) const;
  const Page* FindPage(const std::string& book, int32_t number) const;
  Page& Touch(const std::string& book, int32_t number);
  void Remove(const std::string& book, int32_t number);
  void TakeRows(std::vector<Storage::Row> rows);
  bool Commit(bool may_change);
  void RollBack();
  void IndexAccounts();
  // Brings the names by which heroes are found up to date.
  void IndexName(int32_t hero_id);
  const HeroRecord* FindNamed(const std::string& key) const;
  std::set<int32_t> TouchedHeroes() const;
  Account& ChangeAccount(int32_t id);
  // Puts a login in place of the account's last. An empty one ends it.
  void SetSession(int32_t account_id, Session session);
  std::string SealOf(const Session& session) const;
  // What takes the logins that are in the file out of it.
  std::vector<Storage::Row> WithoutLogins() const;

  Storage _storage;
  std::map<std::string, std::map<int32_t, Page>> _books;
  std::set<Place> _touched;
  bool _is_indexed = false;
  std::set<std::pair<std::string, int32_t>> _named;  // heroes by the keys of their names
  std::unordered_map<int32_t, std::string> _names;   // as they stand there
  std::deque<int32_t> _changed;                      // heroes, in the order of their changes
  size_t _forgotten_changes = 0;                     // that came before those
  mutable std::map<std::type_index, std::any> _findings;
  std::unordered_map<std::string, int32_t> _users;      // their accounts
  std::unordered_map<int32_t, Session> _sessions;       // by account
  std::map<std::string, int32_t, std::less<>> _tokens;  // their accounts
  std::set<std::string, std::less<>> _ended_tokens;     // the last of each account
  std::map<int32_t, Session> _former_sessions;          // as they were before this transaction, by account
  std::string _terms;                                   // on which logins are kept; empty if they aren't
};

}  // namespace server
