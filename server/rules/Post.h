#pragma once
#include "records/Mail.h"
#include "server/World.h"
#include "server/rules/Item.h"

// Letters, and the boxes in which they lie.
namespace server {

// What the server writes by itself. Each is the key of its title in Table_DB_Language; its text has the next key.
enum class Letter : int32_t {
  Welcome = 1,
  DailyQuest = 11,
  WeeklyQuest = 21,
  Attendance = 31,
  SeasonPass = 41,
  Purchase = 51,
  Sold = 61,
  Guild = 71,
  Arena = 81,
  Raid = 91,
  Catacomb = 101,
  Prayer = 111,
  BagsFull = 121,
  Apology = 131,
  Friend = 141,
  Coupon = 151,
  GuideMission = 161,
  Tournament = 171,
  Roulette = 181,
  Offline = 191,
  Achievement = 201,
  Snow = 211,
  TournamentWon = 221,
  TournamentLost = 231,
  SentAway = 241,
  Thanks = 1000  // from somebody whom the hero has helped: ten times the number of who writes is to be added
};

using Letters = std::vector<std::shared_ptr<DBGame_tb_mail>>;

// The box that all heroes of an account share. A hero's own is its `mails`.
struct AccountMail {
  Letters letters;
  BOOK("mail", letters)
};

// Writes to a hero: several letters if there are more than five items. Made-up inhabitants get no mail.
// `quest_text` is the key of what stands in the letter in place of its own text: a quest's words of thanks.
void SendLetter(World& world, int32_t hero_id, Letter letter, const std::vector<Item>& items, int32_t quest_text = 0,
                const std::string& sender = "Duskmere Post");
void SendLetter(World& world, const Account& account, Letter letter, const std::vector<Item>& items);

// Whether a hero has a skin, or finds it in a letter.
bool HasSkin(const HeroRecord& hero, int32_t item_id);
// Each skin comes once: puts into letters, in place of another like it, as many medals as the arena's exchange takes for
// one, and says so there. `SendLetter` does it by itself.
void TradeSecondSkins(HeroRecord& hero);

// A letter from one hero to another, yet to be put into a box.
std::shared_ptr<DBGame_tb_mail> WriteNote(const HeroRecord& sender, const HeroRecord& receiver, std::string title,
                                          std::string message);
// Whether a letter of `writer`'s finds room in a hero's box, of which the server's own take none. In a full one it may
// take the place of an old one (see Places.h), but never of one that a friend has written and nobody has read.
bool HasRoomFor(const World& world, const HeroRecord& reader, const HeroRecord& writer);
// Puts a letter into a hero's box, with a new id and today's date. The server's own also go into a full one.
void PutIntoBox(World& world, HeroRecord& reader, std::shared_ptr<DBGame_tb_mail> mail);
// Keeps a copy of what somebody has written, in place of the oldest once there are many.
void KeepCopy(World& world, Letters& copies, std::shared_ptr<DBGame_tb_mail> mail);
// Writes to a hero who gets the same thing again and again. What still waits of it in such a letter comes along in the new
// one: a letter that somebody may have open never changes.
void SendMore(World& world, HeroRecord& hero, Letter letter, Item item);
// What a letter still holds.
std::vector<Item> UntakenItemsOf(const DBGame_tb_mail& mail);
// Whether one of the villagers tells something in it, and not only what comes with it.
bool IsPersonal(const DBGame_tb_mail& mail);

}  // namespace server
