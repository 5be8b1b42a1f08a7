#include "server/rules/Post.h"

#include "engine/value/Json.h"
#include "records/Player.h"

namespace server {
namespace {

using Mail = DBGame_tb_mail;

constexpr size_t kLettersInBox = 100;

struct Pocket {
  int32_t Mail::*id;
  int32_t Mail::*count;
  std::shared_ptr<DBGame_tb_item_option> Mail::*options;
};
constexpr Pocket kPockets[] = {{&Mail::item_id, &Mail::item_count, &Mail::item_options},
                               {&Mail::item_id_1, &Mail::item_count_1, &Mail::item_options_1},
                               {&Mail::item_id_2, &Mail::item_count_2, &Mail::item_options_2},
                               {&Mail::item_id_3, &Mail::item_count_3, &Mail::item_options_3},
                               {&Mail::item_id_4, &Mail::item_count_4, &Mail::item_options_4}};

std::shared_ptr<Mail> WriteLetter(Letter letter, int32_t quest_text) {
  const auto title = static_cast<int32_t>(letter);
  engine::ValueMap texts{{"title", std::to_string(title)}, {"message", std::to_string(title + 1)}};
  if (quest_text != 0) texts["quest_id"] = std::to_string(quest_text);
  auto mail = std::make_shared<Mail>();
  mail->title = mail->message = engine::WriteJson(texts);
  mail->sender_name = "Duskmere Post";
  return mail;
}

// All that one letter holds is bound, or none of it.
Letters WriteLetters(Letter letter, const std::vector<Item>& items, int32_t quest_text) {
  Letters letters{WriteLetter(letter, quest_text)};
  size_t used = 0;
  for (const Item& item : items) {
    if (item.id == 0 || item.count < 1) continue;
    if (used == std::size(kPockets) || (used > 0 && letters.back()->vested != item.vested)) {
      letters.push_back(WriteLetter(letter, quest_text));
      used = 0;
    }
    Mail& mail = *letters.back();
    const Pocket& pocket = kPockets[used++];
    mail.*pocket.id = item.id;
    mail.*pocket.count = item.count;
    mail.*pocket.options = item.options ? item.options : MakePlainItem(item.id).options;
    mail.vested = item.vested;
  }
  return letters;
}

}  // namespace

void SendLetter(World& world, int32_t hero_id, Letter letter, const std::vector<Item>& items, int32_t quest_text) {
  const auto hero = world.FindHero(hero_id);
  if (!hero || world.IsInhabitant(*hero)) return;
  for (const auto& mail : WriteLetters(letter, items, quest_text)) {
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

void PutIntoBox(World& world, Letters& box, std::shared_ptr<DBGame_tb_mail> mail) {
  if (box.size() >= kLettersInBox) {
    const auto oldest = std::ranges::find_if(box, [](const auto& each) { return AttachmentsOf(*each).empty(); });
    if (oldest != box.end()) box.erase(oldest);
  }
  mail->id = world.NextId();
  mail->date_send = world.clock.Now();
  box.push_back(std::move(mail));
}

std::vector<Item> AttachmentsOf(const DBGame_tb_mail& mail) {
  std::vector<Item> items;
  for (const Pocket& pocket : kPockets)
    if (mail.date_get_item == 0 && mail.*pocket.id != 0)
      items.push_back({mail.*pocket.id, mail.*pocket.count, mail.*pocket.options, mail.vested});
  return items;
}

}  // namespace server
