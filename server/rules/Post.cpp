#include "server/rules/Post.h"

#include "data/lookups/Mail.h"
#include "engine/value/Json.h"
#include "records/Player.h"

namespace server {
namespace {

using Mail = DBGame_tb_mail;

constexpr size_t kLettersInBox = 100;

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
  Letters letters{WriteLetter(letter, quest_text)};
  size_t used = 0;
  for (const Item& item : items) {
    if (item.id == 0 || item.count < 1) continue;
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

// An object would pass a player's words off as one of the server's own texts.
std::string AsPlainText(std::string words) {
  if (const auto json = engine::ReadJson(words); json && json->Map()) words[words.find('{')] = '(';
  return words;
}

}  // namespace

void SendLetter(World& world, int32_t hero_id, Letter letter, const std::vector<Item>& items, int32_t quest_text,
                const std::string& sender) {
  const auto hero = world.FindHero(hero_id);
  if (!hero || world.IsInhabitant(*hero)) return;
  std::vector<Item> contents = items;
  if (IsPresent(letter))
    for (Item& item : contents) item.id = ForSmithOf(item.id, MeasureOf(*hero));
  for (const auto& mail : WriteLetters(letter, contents, quest_text)) {
    mail->sender_name = sender;
    mail->receiver_id = hero->id;
    mail->receiver_name = hero->name;
    PutIntoBox(world, hero->mails, mail);
  }
}

void SendLetter(World& world, const Account& account, Letter letter, const std::vector<Item>& items) {
  for (const auto& mail : WriteLetters(letter, items, 0)) {
    mail->is_account_mail = true;
    mail->receiver_id = account.id;
    PutIntoBox(world, world.Book<AccountMail>(account).letters, mail);
  }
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

// Takes out the oldest letter that holds nothing: one of the same sender, or else of whoever has written most of them. Of
// several it is the newest hero, as a stranger may have made many.
static void MakeRoom(Letters& box, int32_t sender_id) {
  const auto is_empty = [](const auto& mail) { return UntakenItemsOf(*mail).empty(); };
  std::map<int32_t, int32_t> counts;  // by sender
  for (const auto& mail : box)
    if (is_empty(mail)) ++counts[mail->sender_id];
  if (counts.empty()) return;
  if (!counts.contains(sender_id))
    sender_id =
        std::ranges::max_element(counts | std::views::reverse, {}, &std::pair<const int32_t, int32_t>::second)->first;
  box.erase(
      std::ranges::find_if(box, [&](const auto& mail) { return mail->sender_id == sender_id && is_empty(mail); }));
}

void PutIntoBox(World& world, Letters& box, std::shared_ptr<DBGame_tb_mail> mail) {
  if (box.size() >= kLettersInBox) MakeRoom(box, mail->sender_id);
  mail->id = world.NextId();
  mail->date_send = world.clock.Now();
  box.push_back(std::move(mail));
}

std::vector<Item> UntakenItemsOf(const DBGame_tb_mail& mail) {
  std::vector<Item> items;
  for (const auto& [item_id, count, options] : AttachmentsOf(mail))
    if (mail.date_get_item == 0 && item_id != 0) items.push_back({item_id, count, options, mail.vested});
  return items;
}

}  // namespace server
