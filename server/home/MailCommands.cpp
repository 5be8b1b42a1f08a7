// The mail boxes of an account and of its heroes.
#include "core/AtStart.h"
#include "data/lookups/Mail.h"
#include "engine/value/Unicode.h"
#include "records/Account.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"

using engine::ValueMap;

namespace server {
namespace {

// Answers the commands for three boxes: the account's, the hero's own, and the copies of what a
// hero has sent. The Box functions are template arguments, so one body each for listing, reading
// and deleting serves them, while TakeOut empties account and hero letters, both singly and when
// tidying. Writing checks every receiver before it delivers anything. AT_START binds the paths,
// and its loading hook adds the number of unread letters to a hero's data.
struct SentMail {
  Letters letters;
  BOOK("sent mail", letters)
};

// How many letters all heroes of an account have written on the last day on which one did.
struct LettersOfDay {
  // The two fields belong together: `written` counts only for `day`, and WriteToHeroes sets it
  // back to 0 when the clock shows another day.
  int32_t day = 0, written = 0;
  BOOK("letters of the day", day, written)
};

using Box = Letters& (*)(const Call&);
// A Box gives a reference to the stored letters, not a copy, so erasing or marking through it
// changes the record itself.
Letters& AccountBox(const Call& call) { return call.world.Book<AccountMail>(call.account).letters; }
// Needs a hero, as SentBox does; the commands that use either are all registered through ForHero.
Letters& HeroBox(const Call& call) { return call.hero->mails; }
Letters& SentBox(const Call& call) { return call.world.Book<SentMail>(*call.hero).letters; }

// Gives null when the box has no letter with that id. The pointer is only borrowed from the box,
// so don't keep it past an erase.
DBGame_tb_mail* FindLetter(const Call& call, const Letters& letters) {
  const auto found = std::ranges::find(letters, call.Int("mail_id"), &DBGame_tb_mail::id);
  return found == letters.end() ? nullptr : found->get();
}

// Whoever has been renamed since is answered by his new name.
template <Box box>
Answer ListLetters(const Call& call) {
  engine::ValueList mails;
  for (const auto& mail : box(call)) {
    ValueMap map = mail->ToMap();
    // The new name goes into the map alone; the stored letter is left as it is. When PeekHero
    // finds nobody, whatever ToMap gave stays.
    if (const HeroRecord* sender = call.world.PeekHero(mail->sender_id)) map["sender_name"] = sender->name;
    mails.push_back(std::move(map));
  }
  return ValueMap{{"mails", std::move(mails)}};
}

// The date is set only on the change from unread to read, so reading a letter again keeps the
// first date.
void MarkRead(const World& world, DBGame_tb_mail& mail) {
  if (!std::exchange(mail.read, true)) mail.date_read = world.clock.Now();
}

template <Box box>
Answer ReadLetter(const Call& call) {
  DBGame_tb_mail* mail = FindLetter(call, box(call));
  if (mail) MarkRead(call.world, *mail);
  return Result(mail ? 1 : 0);
}

// The result is the number of letters erased, so an unknown id gives 0.
template <Box box>
Answer DeleteLetter(const Call& call) {
  const int32_t id = call.Int("mail_id");
  return Result(std::erase_if(box(call), [id](const auto& mail) { return mail->id == id; }));
}

// ---- Taking ----

enum class Taking { Done, NoLetter, NothingInIt, NoRoom };

// Gives the hero all that a letter holds, or nothing.
Taking TakeOut(const Call& call, DBGame_tb_mail* mail) {
  // All refusals come before the first Give, so a refused letter leaves both hero and letter
  // unchanged.
  if (!mail) return Taking::NoLetter;
  const std::vector<Item> items = UntakenItemsOf(*mail);
  if (items.empty()) return Taking::NothingInIt;
  if (!HasRoom(*call.hero, items)) return Taking::NoRoom;
  for (const Item& item : items) Give(call.world, *call.hero, item);
  // A date other than 0 marks the letter as emptied; TidyBoxes decides by it which of its two
  // rules applies.
  mail->date_get_item = call.world.clock.Now();
  // A personal letter stays unread until ReadLetter marks it, so emptying one doesn't yet make it
  // fit for deletion in TidyBoxes.
  if (!IsPersonal(*mail)) MarkRead(call.world, *mail);
  return Taking::Done;
}

Answer TakeFromAccountLetter(const Call& call) {
  // The value of Taking is the index, so the order must match the enumerators: NothingInIt is 2
  // and gives -2. A new enumerator needs an entry here and in kErrors.
  constexpr int32_t kResults[] = {1, -1, -2, -3};  // by Taking
  return Result(kResults[static_cast<size_t>(TakeOut(call, FindLetter(call, AccountBox(call))))]);
}

Answer TakeFromHeroLetter(const Call& call) {
  // Refusals go out through Error here, not Result: NoLetter gives 16, NothingInIt 401, NoRoom 50.
  // The leading 0 only keeps the places aligned, as Done is answered before the lookup.
  constexpr int32_t kErrors[] = {0, 16, 401, 50};  // by Taking
  const Taking taking = TakeOut(call, FindLetter(call, HeroBox(call)));
  return taking == Taking::Done ? Result(1) : Error(kErrors[static_cast<size_t>(taking)]);
}

// Never deletes a letter that still holds something, one that nobody has read, or one that a player has written.
Answer TidyBoxes(const Call& call) {
  const auto can_go = [&](const std::shared_ptr<DBGame_tb_mail>& mail) {
    // An emptied letter is judged by "delete_got_item" alone and never reaches the rule for
    // notices.
    if (mail->date_get_item != 0) return call.Int("delete_got_item") == 1 && mail->read;
    // A letter with a sender fails this test even when it holds nothing, which is what keeps
    // players' plain letters.
    const bool is_notice = mail->sender_id == 0 && UntakenItemsOf(*mail).empty();
    return call.Int("delete_notice_event") == 1 && is_notice && mail->read;
  };
  size_t taken = 0, deleted = 0;
  // The account's box comes first, so its letters have first claim on the room in the bags.
  for (Letters* letters : {&AccountBox(call), &HeroBox(call)}) {
    // A letter that finds no room is skipped, and a later, smaller one may still fit.
    for (const auto& mail : *letters)
      if (call.Int("get_item") == 1 && TakeOut(call, mail.get()) == Taking::Done) ++taken;
    // Deleting follows taking within each box, so a letter emptied just now can go in the same
    // call, provided it is read.
    deleted += std::erase_if(*letters, can_go);
  }
  // The reply is built after both boxes are done, so it shows the hero and account as the taking
  // left them.
  const HeroRecord& hero = *call.hero;
  return ValueMap{{"result", 1},
                  {"item_count", taken},
                  {"delete_count", deleted},
                  {"gold", hero.gold},
                  {"level", hero.stat->level},
                  {"exp", hero.stat->exp},
                  {"user_cash", call.account.record->user_cash},
                  {"user_cash_bonus", call.account.record->user_cash_bonus},
                  {"stage_limit_ticket", hero.stages_extra_enter_ticket->stage_limit_ticket},
                  {"stage_mopping_ticket", hero.stages_mopping_ticket->stage_mopping_ticket}};
}

// ---- Writing ----

// The result is the number of heroes that the letter has reached: all that were named, or nobody. Then the reply tells
// who can't get it, or how many letters are left for today.
Answer WriteToHeroes(const Call& call) {
  constexpr int32_t kNobody = -1, kBoxIsFull = -2, kEnoughForToday = -3;
  constexpr size_t kLongestTitle = 32, kLongestName = 16;
  constexpr int32_t kLettersADay = 300;  // six to each of fifty friends
  LettersOfDay& day = call.world.Book<LettersOfDay>(call.account);
  // The exchange stores today and hands back the day stored before. On the first call of a new day
  // the two differ and the count starts again, even if this call is then refused.
  if (std::exchange(day.day, call.world.clock.Day()) != call.world.clock.Day()) day.written = 0;
  const int32_t left = kLettersADay - day.written;

  std::set<int32_t> receivers;
  // The limit allows each of 300 names its 16 characters and two more, as for a comma and a blank:
  // 300 * 18 = 5400.
  std::istringstream names(call.Words("receivers", kLettersADay * (kLongestName + 2)));
  for (std::string name; std::getline(names, name, ',');) {
    // The trimmed name is stored back, so a refusal below quotes it without blanks.
    const HeroRecord* hero = call.world.PeekHero(name = engine::Trim(name));
    if (!hero && !name.empty()) return ValueMap{{"result", kNobody}, {"receiver", name}};
    // Skips empty pieces, as after a trailing comma, and heroes already named; the set of ids
    // gives each receiver one letter.
    if (!hero || !receivers.insert(hero->id).second) continue;
    // Tested after the insert: with 2 left, the third different receiver is refused, and then
    // nobody gets the letter.
    if (std::ssize(receivers) > left) return ValueMap{{"result", kEnoughForToday}, {"left", left}};
    // An inhabitant is never put a letter into his box, so its room doesn't matter.
    if (!call.world.IsInhabitant(*hero) && !HasRoomFor(call.world, *hero, *call.hero))
      return ValueMap{{"result", kBoxIsFull}, {"receiver", hero->name}};
  }

  const std::string title = call.Words("title", kLongestTitle), message = call.Words("message", kLongestLetter);
  for (const int32_t id : receivers) {
    // Each id comes from a hero found in the loop above, hence no check for null.
    HeroRecord& receiver = *call.world.FindHero(id);
    if (!call.world.IsInhabitant(receiver))
      PutIntoBox(call.world, receiver, WriteNote(*call.hero, receiver, title, message));
    // The sender keeps a copy for every receiver, inhabitants included, made by its own call of
    // WriteNote.
    KeepCopy(call.world, SentBox(call), WriteNote(*call.hero, receiver, title, message));
  }
  // Counted only once all letters are out, so a refused call uses up nothing of the day's letters.
  // Inhabitants count like anyone else.
  day.written += static_cast<int32_t>(receivers.size());
  return Result(receivers.size());
}

// Listing, reading and deleting in the account's box need no hero. Taking from it does, since the
// items go to him.
AT_START {
  AddCommands({
      {"/mail/account", ListLetters<AccountBox>},
      {"/mail/player", ForHero(ListLetters<HeroBox>)},
      {"/sendedmail/player", ForHero(ListLetters<SentBox>)},
      {"/mail/account/read", ReadLetter<AccountBox>},
      {"/mail/player/read", ForHero(ReadLetter<HeroBox>)},
      {"/mail/account/delete", DeleteLetter<AccountBox>},
      {"/mail/player/delete", ForHero(DeleteLetter<HeroBox>)},
      {"/sendedmail/player/delete", ForHero(DeleteLetter<SentBox>)},
      {"/mail/account/item", ForHero(TakeFromAccountLetter)},
      {"/mail/player/item", ForHero(TakeFromHeroLetter)},
      {"/mail/clean", ForHero(TidyBoxes)},
      {"/mail/send", ForHero(WriteToHeroes)},
  });
  Whenever().loading.Add([](World&, HeroRecord& hero, ValueMap& map) {
    map["mail_new"] = std::ranges::count(hero.mails, false, &DBGame_tb_mail::read);
  });
}

}  // namespace
}  // namespace server
