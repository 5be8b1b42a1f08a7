/*
 * Writes letters, puts them into boxes and decides what leaves a full box. SendLetter spreads
 * items over letters with WriteLetters, and Put gives each its id and date, erasing an old one if
 * FindOldLetter names one. Put never refuses a letter, so HasRoomFor has to be asked beforehand
 * where a player's letter may be turned away. A letter's items count as waiting while its
 * date_get_item is 0, and such a letter is not displaced. Boxes are kept from oldest to newest, on
 * which the choice of what makes way relies.
 */
#include "server/rules/Post.h"

#include "core/ScriptExtensions.h"
#include "data/lookups/Mail.h"
#include "engine/value/Json.h"
#include "records/Player.h"
#include "server/rules/Places.h"
#include "server/social/Friends.h"
#include "tables/Reward.h"

namespace server {
namespace {

using Mail = DBGame_tb_mail;

constexpr std::ptrdiff_t kLettersInBox = 100;

// The texts are stored as keys in a JSON object: Letter::Sold gives title 61 and message 62. Title
// and message both hold the whole object.
std::shared_ptr<Mail> WriteLetter(Letter letter, int32_t quest_text) {
  const auto title = static_cast<int32_t>(letter);
  engine::ValueMap texts{{"title", std::to_string(title)}, {"message", std::to_string(title + 1)}};
  if (quest_text != 0) texts["quest_id"] = std::to_string(quest_text);
  auto mail = std::make_shared<Mail>();
  mail->title = mail->message = engine::WriteJson(texts);
  mail->sender_name = "Duskmere Post";
  return mail;
}

// What is sent after a hero was his already, or he has paid for it.
bool IsPresent(Letter letter) { return letter != Letter::Purchase && letter != Letter::BagsFull; }

// All that one letter holds is bound, or none of it.
Letters WriteLetters(Letter letter, const std::vector<Item>& items, int32_t quest_text) {
  // There is one letter from the start, so a call without items still sends its words.
  Letters letters{WriteLetter(letter, quest_text)};
  size_t used = 0;
  for (const Item& item : items) {
    if (item.id == 0 || item.count < 1) continue;
    // A new letter begins when the pockets are used up or the binding changes: items that are
    // bound, unbound and bound again make three letters. An empty letter takes either kind, hence
    // the check on `used`.
    if (used == std::size(kMailPockets) || (used > 0 && letters.back()->vested != item.vested)) {
      letters.push_back(WriteLetter(letter, quest_text));
      used = 0;
    }
    Mail& mail = *letters.back();
    const MailPocket& pocket = kMailPockets[used++];
    mail.*pocket.item_id = item.id;
    mail.*pocket.count = item.count;
    mail.*pocket.options = item.options ? item.options : MakePlainItem(item.id).options;
    mail.vested = item.vested;
  }
  return letters;
}

// Whose letter it is; all heroes who have been deleted since are one.
int32_t AccountOf(const World& world, int32_t writer_id) {
  // Deleted writers share one number, so that their letters are counted together when
  // FindWhoMakesWay looks for whoever has most.
  constexpr int32_t kServer = 0, kGone = -1;
  const HeroRecord* writer = world.PeekHero(writer_id);
  return writer ? writer->account_id : writer_id == 0 ? kServer : kGone;
}

// Whether a letter takes room from those of that hero, or with 0 of the server: players and the server have a box each.
bool SharesRoom(const Mail& mail, int32_t writer_id) { return (mail.sender_id == 0) == (writer_id == 0); }

// Only letters of the writer's own kind count: 100 from the server leave a player's share of the
// box untouched.
bool IsFull(const Letters& box, int32_t writer_id) {
  return std::ranges::count_if(box, [=](const auto& mail) { return SharesRoom(*mail, writer_id); }) >= kLettersInBox;
}

// What makes way in a full box for one more letter of that hero, or with 0 of the server: first what has been read, and
// of the rest what strangers have written. Those take half of the box at most from friends.
std::optional<size_t> FindOldLetter(const World& world, const Letters& box, const std::set<int32_t>& friends,
                                    int32_t writer_id) {
  // Every letter goes into the list, as all of them count towards what an account has; can_go only
  // limits which may be removed.
  const auto find = [&](int32_t lead, auto can_go) {
    std::vector<Place> places;
    for (const auto& mail : box)
      places.push_back({AccountOf(world, mail->sender_id),
                        SharesRoom(*mail, writer_id) && UntakenItemsOf(*mail).empty() && can_go(*mail)});
    return FindWhoMakesWay(places, AccountOf(world, writer_id), lead);
  };
  const auto is_servers = [](const Mail& mail) { return mail.sender_id == 0; };
  const auto is_notice = [&](const Mail& mail) { return is_servers(mail) && UntakenItemsOf(mail).empty(); };
  const auto is_strangers = [&](const Mail& mail) { return !is_servers(mail) && !friends.contains(mail.sender_id); };
  const auto count = [&](auto what) {
    return std::ranges::count_if(box, [&](const auto& mail) { return what(*mail); });
  };
  const bool is_friend = friends.contains(writer_id);
  // Once 50 letters are from strangers, another stranger can no longer displace what a friend has
  // written, even if it has been read.
  const bool spares_friends = writer_id != 0 && !is_friend && count(is_strangers) >= kLettersInBox / 2;
  // A lead this low is met by any account with a letter: if the newcomer wrote all 100, the
  // threshold is 100 - 100 = 0, and one letter is enough.
  const int32_t in_any_case = -static_cast<int32_t>(box.size());
  // This finds something only for the server's own letters, because those of a player do not share
  // room with them.
  auto old = find(in_any_case, [&](const Mail& mail) { return mail.read && is_servers(mail); });
  if (!old) old = find(0, [&](const Mail& mail) { return mail.read && (is_strangers(mail) || !spares_friends); });
  if (old) return old;
  // Nothing that has been read could go, so an unread letter of a stranger is next. A friend gets
  // its place in any case, another stranger only if its writer has at least two more in the box
  // than he has.
  if (writer_id != 0) return find(is_friend ? in_any_case : 2, is_strangers);
  // Unread letters of the server go only when 100 of them hold nothing more to take. Until then
  // the box grows beyond its limit.
  return count(is_notice) >= kLettersInBox ? find(0, is_servers) : std::nullopt;
}

void Put(World& world, Letters& box, const std::set<int32_t>& friends, std::shared_ptr<Mail> mail) {
  if (IsFull(box, mail->sender_id))
    if (const auto old = FindOldLetter(world, box, friends, mail->sender_id))
      box.erase(box.begin() + static_cast<std::ptrdiff_t>(*old));
  mail->id = world.NextId();
  mail->date_send = world.clock.Now();
  box.push_back(std::move(mail));
}

// An object would pass a player's words off as one of the server's own texts.
std::string AsPlainText(std::string words) {
  // The server's texts are recognised as JSON objects. With its first brace replaced,
  // {"title":"1"} becomes ("title":"1"} and is no longer read as one; other words stay as they
  // are.
  if (const auto json = engine::ReadJson(words); json && json->Map()) words[words.find('{')] = '(';
  return words;
}

}  // namespace

void SendLetter(World& world, int32_t hero_id, Letter letter, const std::vector<Item>& items, int32_t quest_text,
                const std::string& sender) {
  const auto hero = world.FindHero(hero_id);
  if (!hero || world.IsInhabitant(*hero)) return;
  std::vector<Item> contents = items;
  // What he has paid for or already owned must arrive as it was, so only presents are fitted to
  // his gear.
  if (IsPresent(letter))
    for (Item& item : contents) item.id = ForSmithOf(item.id, MeasureOf(*hero));
  // One that will be traded in comes by itself, as its letter says so in place of the words that belong to the rest.
  const auto second = std::ranges::find_if(contents, [&](const Item& item) { return HasSkin(*hero, item.id); });
  // The inner call has a single item and so does not come here again. It puts its letter into the
  // box before the rest.
  if (second != contents.end() && contents.size() > 1) {
    SendLetter(world, hero_id, letter, {*second}, quest_text, sender);
    contents.erase(second);
  }
  for (const auto& mail : WriteLetters(letter, contents, quest_text)) {
    mail->sender_name = sender;
    mail->receiver_id = hero->id;
    mail->receiver_name = hero->name;
    PutIntoBox(world, *hero, mail);
  }
  // This reads the hero's box, so it has to come after the new letters are in it.
  TradeSecondSkins(*hero);
}

// The shared box belongs to no single hero: nothing is fitted to gear, no second skin is traded
// in, and no writer counts as a friend.
void SendLetter(World& world, const Account& account, Letter letter, const std::vector<Item>& items) {
  for (const auto& mail : WriteLetters(letter, items, 0)) {
    mail->is_account_mail = true;
    mail->receiver_id = account.id;
    Put(world, world.Book<AccountMail>(account).letters, {}, mail);
  }
}

void TradeSecondSkins(HeroRecord& hero) {
  constexpr int32_t kTradedIn = 260180 /* There was a skin in here */;
  // The first row of the exchange that offers a skin sets the price for all of them. Without one,
  // the letters stay as they are.
  const auto price =
      std::ranges::find_if(Table_Item_PvpNormalReward::_list, IsSkinItem, &ExchangeRewardRow::_reward_item_id);
  if (price == Table_Item_PvpNormalReward::_list.end()) return;
  std::set<int32_t> skins;
  for (const auto& skin : hero.skins) skins.insert(skin->skin_id);
  for (const auto& mail : hero.mails)
    for (const MailPocket& pocket : kMailPockets) {
      int32_t& item_id = (*mail).*pocket.item_id;
      // The insertion comes last, so that only skins still waiting enter the set. If he owns A and
      // letters hold A, B and B, then A and the second B are traded in, while the first B stays.
      if (mail->date_get_item != 0 || !IsSkinItem(item_id) || skins.insert(item_id).second) continue;
      item_id = (*price)->_need_item_id;
      (*mail).*pocket.count = (*price)->_need_item_count;
      mail->message = engine::WriteJson(engine::ValueMap{{"quest_id", std::to_string(kTradedIn)}});
    }
}

bool HasSkin(const HeroRecord& hero, int32_t item_id) {
  const auto holds_it = [=](const auto& mail) {
    return std::ranges::count(UntakenItemsOf(*mail), item_id, &Item::id) > 0;
  };
  return IsSkinItem(item_id) && (std::ranges::count(hero.skins, item_id, &DBGame_tb_player_skin::skin_id) > 0 ||
                                 std::ranges::any_of(hero.mails, holds_it));
}

std::shared_ptr<DBGame_tb_mail> WriteNote(const HeroRecord& sender, const HeroRecord& receiver, std::string title,
                                          std::string message) {
  auto note = std::make_shared<Mail>();
  note->sender_id = sender.id;
  note->sender_name = sender.name;
  note->receiver_id = receiver.id;
  note->receiver_name = receiver.name;
  note->title = AsPlainText(std::move(title));
  note->message = AsPlainText(std::move(message));
  return note;
}

// Asks the same questions as Put but erases nothing, so the answer holds only as long as the box
// does not change.
bool HasRoomFor(const World& world, const HeroRecord& reader, const HeroRecord& writer) {
  return !IsFull(reader.mails, writer.id) || FindOldLetter(world, reader.mails, FriendsOf(world, reader), writer.id);
}

void PutIntoBox(World& world, HeroRecord& reader, std::shared_ptr<DBGame_tb_mail> mail) {
  Put(world, reader.mails, FriendsOf(world, reader), std::move(mail));
}

void KeepCopy(World& world, Letters& copies, std::shared_ptr<DBGame_tb_mail> mail) {
  // With 100 copies this leaves 99. Put then finds room and does not choose by writer or by what
  // has been read, so copies go strictly by age.
  if (std::ssize(copies) >= kLettersInBox) copies.erase(copies.begin());
  Put(world, copies, {}, std::move(mail));
}

void SendMore(World& world, HeroRecord& hero, Letter letter, Item item) {
  const std::string title = WriteLetter(letter, 0)->title;
  // Only a letter of the server with the same title and nothing else waiting is folded in: if 3
  // wait and 2 are new, the old letter goes and one with 5 comes.
  std::erase_if(hero.mails, [&](const auto& mail) {
    const std::vector<Item> waiting = UntakenItemsOf(*mail);
    const bool is_same =
        mail->sender_id == 0 && mail->title == title && waiting.size() == 1 && waiting.front().id == item.id;
    if (is_same) item.count += waiting.front().count;
    return is_same;
  });
  SendLetter(world, hero.id, letter, {item});
}

std::vector<Item> UntakenItemsOf(const DBGame_tb_mail& mail) {
  std::vector<Item> items;
  for (const auto& [item_id, count, options] : AttachmentsOf(mail))
    if (mail.date_get_item == 0 && item_id != 0) items.push_back({item_id, count, options, mail.vested});
  return items;
}

bool IsPersonal(const DBGame_tb_mail& mail) {
  const auto words = engine::ReadJson(mail.title);
  // A title that is no JSON object gives 0, which is not personal. Thanks has no upper end,
  // because a number is added to it: writer 7 has the title 1070.
  const int32_t title = words && words->Map() ? ScriptExtensions::AsInt(MailData(words->Map()).title) : 0;
  return title == static_cast<int32_t>(Letter::Welcome) || title >= static_cast<int32_t>(Letter::Thanks);
}

}  // namespace server
