/*
 * Sends the player's mail requests to the server and keeps three local lists of letters in step
 * with the replies: the account's, the hero's and the sent ones. Small static helpers do the work
 * for any box, and the public functions pick the path and the box. Taking a letter's contents goes
 * through TakeAttachments to GetMailProcess, which credits the attachments to the local records
 * one by one. Tidying instead gets new totals from the server, loads both received boxes again and
 * only then reports. Local letters are marked or removed only after the server has answered.
 */
#include "game/commands/social/MailCommands.h"

#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "data/PlayedHero.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Items.h"
#include "data/lookups/Mail.h"
#include "data/lookups/Pets.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/hero/Player.h"
#include "game/hero/pets/NewPet.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/hero/UIPanel_PlayerProperty.h"

using ObserverSystem::Handler;
using namespace ObserverSystem::Msg;

namespace WebClientController {

// ---- The boxes ----

using MailBox = Records<DBGame_tb_mail>& (*)();
// A box is handed around as a function, not as a reference, so a reply handler looks up the list
// when the reply is there and not when the request goes out.
static Records<DBGame_tb_mail>& AccountMailBox() { return TheAccount().mails; }
static Records<DBGame_tb_mail>& HeroMailBox() { return TheHero().mails; }
static Records<DBGame_tb_mail>& SentMailBox() { return TheHero().sended_mails; }

// Gives null when the letter is not in the list. The shared pointer keeps a found letter alive
// even if its box is loaded again meanwhile.
static std::shared_ptr<DBGame_tb_mail> FindMail(MailBox box, int32_t row_id) {
  const auto found = std::ranges::find(box(), row_id, &DBGame_tb_mail::id);
  return found == box().end() ? nullptr : *found;
}

static void LoadMailBox(const char* path, MailBox box, Callback<bool> callback) {
  Send({path, Params(), kQuietWithBar}, Answer(callback, false), [box](const Reply& reply, auto& answer) {
    // A reply that has neither letters nor a result nor an error still counts as a success, so the
    // callback gets true although no letters came with it.
    const bool says_nothing = reply && !reply.Has("mails") && !reply.Has("result") && !reply.Has("error");
    answer(reply.Update("mails", box()) || says_nothing);
  });
}

void GetAccountMail(Callback<bool> callback) { LoadMailBox("/mail/account", AccountMailBox, callback); }
void GetPlayerMail(Callback<bool> callback) { LoadMailBox("/mail/player", HeroMailBox, callback); }
void GetPlayerSendedMail(Callback<bool> callback) { LoadMailBox("/sendedmail/player", SentMailBox, callback); }

static void TellOfNew(bool only_words) {
  // The ids are noted before the request, since loading replaces the list. With 5 and 6 known and
  // 6 and 7 in the box afterwards, only 7 is new. The outcome of the loading is ignored: if the
  // list stays as it was, nothing in it is new.
  std::set<int32_t> known;
  for (const auto& mail : HeroMailBox()) known.insert(mail->id);
  GetPlayerMail([=](bool) {
    const auto is_new = [&](const auto& mail) {
      // A sender_id of 0 means that no player wrote the letter, so it doesn't count when only
      // words are asked for.
      return !known.contains(mail->id) && !(only_words && mail->sender_id == 0);
    };
    if (std::ranges::any_of(HeroMailBox(), is_new)) UIOneLineNotice::Noti_Received_Mailitem();
  });
}

void TellOfNewLetters() { TellOfNew(false); }
void TellOfNewWords() { TellOfNew(true); }

static Request MailRequest(const char* path, int32_t row_id, Wait wait = kQuietWithBar) {
  return {path, Params{{"mail_id", Dec(row_id)}}, wait};
}

// Marks the letter, and calls back.
static void ReadMail(const char* path, MailBox box, int32_t row_id, Callback<bool> callback) {
  Send(MailRequest(path, row_id), Answer(callback, false), [box, row_id](const Reply& reply, auto& answer) {
    // The callback reports what the server said, not whether the letter was found here. A letter
    // that has left the list in the meantime is simply not marked.
    const auto mail = reply.IsSuccess() ? FindMail(box, row_id) : nullptr;
    if (mail) mail->read = true;
    answer(reply.IsSuccess());
  });
}
void ReadAccountMail(int32_t row_id, Callback<bool> callback) {
  ReadMail("/mail/account/read", AccountMailBox, row_id, callback);
}
void ReadPlayerMail(int32_t row_id, Callback<bool> callback) {
  ReadMail("/mail/player/read", HeroMailBox, row_id, callback);
}

// Takes the letter out of its box, and calls back.
static void DeleteMail(const char* path, MailBox box, int32_t row_id, Callback<bool> callback) {
  Send(MailRequest(path, row_id), Answer(callback, false), [box, row_id](const Reply& reply, auto& answer) {
    // Removal goes by id in the list as it is now, so it does no harm if the letter is already
    // gone from there.
    if (reply.IsSuccess()) std::erase_if(box(), [row_id](const auto& mail) { return mail->id == row_id; });
    answer(reply.IsSuccess());
  });
}
void DeleteAccountMail(int32_t row_id, Callback<bool> callback) {
  DeleteMail("/mail/account/delete", AccountMailBox, row_id, callback);
}
void DeletePlayerMail(int32_t row_id, Callback<bool> callback) {
  DeleteMail("/mail/player/delete", HeroMailBox, row_id, callback);
}
void DeletePlayerSendedMail(int32_t row_id, Callback<bool> callback) {
  DeleteMail("/sendedmail/player/delete", SentMailBox, row_id, callback);
}

void SendMail(const std::string& receivers, const std::string& title, const std::string& message,
              Callback<bool, const std::string&> callback) {
  // Serves both as the text handed to Answer along with false and as the text for codes that have
  // none of their own.
  const std::string came_back = TableManager::GetString(1061 /* Your letter came back */);
  Send({"/mail/send", Params{{"receivers", receivers}, {"title", title}, {"message", message}}},
       Answer(callback, false, came_back), [came_back](const Reply& reply, auto& answer) {
         const std::string receiver = Shown(reply.Text("receiver"));
         // Codes -1 and -2 concern one receiver and name him, while -3 tells how many letters are
         // left for today. Any other code succeeds only above 0. The text goes along with a
         // success too, so callers should heed it only when they get false.
         switch (reply.Code()) {
           case -1: return answer(false, TableManager::GetString(245915 /* There is no {0} */, receiver));
           case -2: return answer(false, TableManager::GetString(245916 /* The mailbox of {0} is full */, receiver));
           case -3: return answer(false, TableManager::GetString(245917 /* Left for today: {0} */, reply.Int("left")));
           default: return answer(reply.Code() > 0, came_back);
         }
       });
}

// ---- Crediting what a letter holds ----

namespace {

// Adds up what a whole letter brings, so that several attachments of one kind make one message and
// one effect: 100 and 250 gold are told as 350.
struct MailGains {
  int64_t exp = 0, soul = 0, gold = 0;
  bool has_items = false;
  bool lacked_room = false;  // the server found room for what the mirror did not
};

void PlayMailSound() { GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_GetItem); }

void ReceiveSkin(const Attachment& skin) {
  Tell(TableManager::GetString(358 /* You received {0} */, TableManager::GetItemName(skin.item_id), skin.count));
  DBGame_tb_player& hero = TheHero();
  // A skin the hero already owns is still announced, but it adds no second record and makes no
  // sound.
  if (std::ranges::count(hero.skins, skin.item_id, &DBGame_tb_player_skin::skin_id) > 0) return;
  hero.skins.push_back(std::make_shared<DBGame_tb_player_skin>());
  hero.skins.back()->player_id = hero.id;
  hero.skins.back()->skin_id = skin.item_id;
  PlayMailSound();
}

void ReceiveItem(const Attachment& item, bool vested, MailGains& gains) {
  const auto* row = RowOf<Table_Item_Base>(item.item_id);
  // An item without a table row is passed over silently, with no message and no entry in the bags.
  if (!row) return;
  // Text 358 has no place for a number, so a single item is told by name alone, and only from two
  // on does the count appear.
  const int32_t text = item.count > 1 ? 359 /* You received {0} x {1} */ : 358 /* You received {0} */;
  Tell(TableManager::GetString(text, TableManager::GetItemName(item.item_id), item.count));
  PlayMailSound();
  Inventory& inventory = Inventory::Instance();
  // A failed insert is only noted here. The rest goes on as usual, and GetMailProcess sets the
  // bags right at the end.
  if (!inventory.InsertAllItemToInventory(ItemTool::CreateItem(item.item_id, item.options), item.count, vested))
    gains.lacked_room = true;
  inventory.AlertCollection(item.item_id, item.count, row->_item_type);
  gains.has_items = true;
}

// Gold, experience and soul stones are only summed here and credited later by CreditMailGains.
// Tickets, skins, pets and items take effect at once. An id that fits no branch is ignored, and
// tickets are skipped if the hero has no record for them.
void Receive(const Attachment& attachment, bool vested, MailGains& gains) {
  const int32_t id = attachment.item_id, count = attachment.count;
  if (id == ItemId::kGold) {
    engine::Increase(gains.gold, count);
  } else if (id == ItemId::kExperience) {
    PlayMailSound();
    engine::Increase(gains.exp, count);
  } else if (id == ItemId::kSoulStone) {
    engine::Increase(gains.soul, count);
  } else if (id == ItemId::kEntryTicket) {
    if (const auto& tickets = TheHero().stages_extra_enter_ticket) engine::Increase(tickets->stage_limit_ticket, count);
  } else if (id == ItemId::kMopUpTicket) {
    if (const auto& tickets = TheHero().stages_mopping_ticket) engine::Increase(tickets->stage_mopping_ticket, count);
  } else if (IsSkinItem(id)) {
    ReceiveSkin(attachment);
  } else if (IsPetItem(id)) {
    WelcomePet(id);
  } else if (TakesSlot(id)) {
    ReceiveItem(attachment, vested, gains);
  }
}

void ReceiveExperience(int64_t exp) {
  // The experience goes in first, so that the stats are worked out from the new value and
  // listeners to the broadcast already find both up to date.
  TheHero().AddExp(exp);
  TheHero().UpdatePlayerStat();
  Handler::Broadcast(OnChangedPlayerExp());
  const Player* player = Player::Instance();
  // The new status is passed on only in the village, and only while both the hero and the
  // connection exist.
  if (IsInVillage() && player && QvClient::Instance())
    QvClient::Instance()->PlayerEvent_ChangeStatus(*player->pHeroStatus());
}

void CreditMailGains(const MailGains& gains) {
  const int64_t soul = gains.soul;
  // The change is shown once for all three kinds, ahead of the crediting below. A letter that
  // holds items alone skips this whole function.
  if (gains.exp > 0 || soul > 0 || gains.gold > 0) {
    ShowChange({gains.exp, soul, gains.gold});
    UIPanel_PlayerProperty::ShowCollectingEffect(gains.exp, soul, gains.gold);
    PlayMailSound();
  }
  if (gains.exp > 0) ReceiveExperience(gains.exp);
  if (gains.gold > 0) {
    Tell(TableManager::GetString(354 /* You received {0} gold */, gains.gold));
    TheHero().AddGold(gains.gold);
  }
  if (soul > 0) {
    Tell(TableManager::GetString(357 /* You received {0} soul stones */, soul));
    // Soul stones go to the account's bonus cash, whereas gold and experience belong to the hero.
    engine::Increase(TheAccount().user_cash_bonus, soul);
  }
}

}  // namespace

void GetMailProcess(DBGame_tb_mail& maildata) {
  // Zero means that the letter has not been emptied, which is how PetInLetters reads it. The 1 is
  // just a mark and no real date.
  maildata.date_get_item = 1;
  MailGains gains;
  for (const Attachment& attachment : AttachmentsOf(maildata)) Receive(attachment, maildata.vested, gains);
  // Sent once after the loop, however many items the letter held.
  if (gains.has_items) Handler::Broadcast(OnChangedInven());
  CreditMailGains(gains);
  // The server has placed items that the local bags could not hold, so the bags are fetched anew
  // instead of being patched.
  if (gains.lacked_room) ReloadBelongings();
}

// ---- Taking ----

static bool TakeAttachments(const Reply& reply, MailBox box, int32_t row_id) {
  // Turns the reply into a message or into gains, and gives true only if the server has handed out
  // the contents. Full bags get a notice of their own, the other refusals a text by code.
  if (!reply.IsSuccess()) {
    constexpr int32_t kNoRoom = -3;
    if (reply.Code() == kNoRoom) return TellOfFullBags(352 /* Your bags are full */), false;
    TellRefusal(reply.Code(), {{-1, 350 /* No such letter */}, {-2, 351 /* Nothing is left */}},
                353 /* That didn't work */);
    return false;
  }
  // Has to come before anything is credited, so that the backup holds the stats from before the
  // gains.
  BackupPlayerStat();
  // The box may have been loaded anew while the request ran. If the letter is no longer in it, its
  // attachments are unknown here, so everything is fetched from the server, and the taking still
  // counts as a success.
  if (const auto mail = FindMail(box, row_id))
    GetMailProcess(*mail);
  else
    ReloadBelongings();
  return true;
}

void GetItem_InAccountMail(int32_t row_id, Callback<bool> callback) {
  Send(MailRequest("/mail/account/item", row_id), Answer(callback, false), [row_id](const Reply& reply, auto& answer) {
    if (!reply.Has("result")) return Tell(202 /* That didn't work */);
    answer(TakeAttachments(reply, AccountMailBox, row_id));
  });
}

void GetItem_InPlayerMail(int32_t row_id, Callback<bool> callback) {
  Send(MailRequest("/mail/player/item", row_id, kWaitWithBar), Answer(callback, false),
       [row_id](const Reply& reply, auto& answer) {
         // These codes arrive under "error" and are a different set from the negative ones under
         // "result" that TakeAttachments reads: full bags are 50 here and -3 there.
         constexpr int32_t kAlreadyTaken = 401, kNoRoom = 50;
         if (reply.Has("result")) return answer(TakeAttachments(reply, HeroMailBox, row_id));
         const auto mail = FindMail(HeroMailBox, row_id);
         // The letter was emptied before, so the local copy only catches up with the mark. Nothing
         // is credited.
         if (mail && reply.Int("error") == kAlreadyTaken) mail->date_get_item = 1;
         if (reply.Int("error") == kNoRoom) return TellOfFullBags(362 /* Your bags are full */);
         TellRefusalInBox(reply.Int("error"), {{kAlreadyTaken, 361}, {16, 360 /* Can't be claimed */}},
                          202 /* That didn't work */);
       });
}

// ---- Tidying ----

static void TakeTotalsAfterTidying(const Reply& reply) {
  DBGame_tb_player& hero = TheHero();
  DBGame_tb_account& account = TheAccount();
  // The reply carries totals and not gains. Starting from the present values makes any total that
  // the reply leaves alone come out as a change of 0.
  int64_t gold = hero.gold, exp = hero.stat->exp;
  int64_t cash = account.user_cash, bonus = account.user_cash_bonus;
  reply.Update("gold", gold);
  reply.Update("exp", exp);
  reply.Update("user_cash", cash);
  reply.Update("user_cash_bonus", bonus);
  BackupPlayerStat();
  // Must run before the records are changed below, as the differences are taken against the old
  // values. With 500 gold here and 800 in the reply, 300 is shown and then added.
  ShowChange({exp - hero.stat->exp, cash + bonus - account.Cash(), gold - hero.gold});

  hero.AddGold(gold - hero.gold);
  // Going through the levels gives their points, too.
  for (int32_t level = hero.stat->level; level < std::min(reply.Int("level"), HighestHeroLevel()); ++level)
    hero.AddExp(hero.stat->exp_max - hero.stat->exp);
  // The loop above runs once for each level gained, so twice from 4 to 6. Afterwards the server's
  // level and experience overwrite whatever the steps have left behind.
  reply.Update("level", hero.stat->level);
  hero.stat->exp = exp;
  if (const auto& tickets = hero.stages_extra_enter_ticket)
    reply.Update("stage_limit_ticket", tickets->stage_limit_ticket);
  if (const auto& tickets = hero.stages_mopping_ticket)
    reply.Update("stage_mopping_ticket", tickets->stage_mopping_ticket);
  account.user_cash = cash;
  account.user_cash_bonus = bonus;
  // Comes last, when level and experience are final.
  hero.UpdatePlayerStat();
}

// Gives the first pet that still waits in a letter, or 0.
static int32_t PetInLetters() {
  // Looks through the account's box first, then the hero's, and passes over letters that are
  // already emptied.
  for (const MailBox box : {AccountMailBox, HeroMailBox})
    for (const auto& mail : box())
      for (const Attachment& attachment : AttachmentsOf(*mail))
        if (mail->date_get_item == 0 && IsPetItem(attachment.item_id)) return attachment.item_id;
  return 0;
}

static void ReloadAfterTidying(bool took_items, Callback<> then) {
  // The pet is looked up now, while the boxes still hold the letters from before the tidying. The
  // body runs only after both have been loaded again. Without items taken, `then` follows at once,
  // otherwise it waits for the belongings.
  const auto reload_belongings = [took_items, then, pet = PetInLetters()](bool) {
    if (!took_items) return then();
    ReloadBelongings([then](bool) {
      Handler::Broadcast(OnHUDNotice(OnHUDNotice::Inventory));
      then();
    });
    ReloadCollection(true);
    // If the first waiting pet is no longer the same, it has come out of its letter and is
    // welcomed. Say 7 waited before: 0 or 9 now means that 7 has arrived, while 7 again leads only
    // to loading the list of pets.
    pet != 0 && pet != PetInLetters() ? WelcomePet(pet) : GetPlayerPets({});
  };
  // One after the other, so that both boxes are fresh when the pet is compared and the leftovers
  // are checked. A failed load doesn't stop the chain.
  GetAccountMail([reload_belongings](bool) { GetPlayerMail(reload_belongings); });
}

// What had no room stays in its letter.
static void TellAfterTidying(bool wanted_items, bool has_changed) {
  // Needs the boxes as they are after loading. Leftover goods take precedence over the message of
  // success, and if nothing was left over or changed, nothing is said.
  const auto holds_goods = [](const auto& mail) { return HoldsGoods(*mail); };
  if (wanted_items &&
      (std::ranges::any_of(AccountMailBox(), holds_goods) || std::ranges::any_of(HeroMailBox(), holds_goods)))
    TellOfFullBags(352 /* Your bags are full */);
  else if (has_changed)
    Tell(1038 /* All done */);
}

void ClearMailBox(bool get_item, bool delete_got_item, bool delete_notice_event, Callback<bool> callback) {
  const Params params{{"get_item", Flag(get_item)},
                      {"delete_got_item", Flag(delete_got_item)},
                      {"delete_notice_event", Flag(delete_notice_event)}};
  Send({"/mail/clean", params}, Answer(callback, false), [get_item](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return;
    TakeTotalsAfterTidying(reply);
    const bool took_items = reply.Int("item_count") > 0;
    const bool has_changed = took_items || reply.Int("delete_count") > 0;
    // The answer is put off until the boxes, and the belongings if items were taken, have been
    // loaded. So the caller's callback already sees the new lists, and the closing message comes
    // after it.
    ReloadAfterTidying(took_items, [get_item, has_changed, callback = answer.Postpone()] {
      callback(has_changed);
      TellAfterTidying(get_item, has_changed);
    });
  });
}

}  // namespace WebClientController
