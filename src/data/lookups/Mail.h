#pragma once
#include "records/Mail.h"

// What a letter carries.

inline constexpr int32_t kLongestLetter = 2000;  // in UTF-16 units; the server would cut off what is over

// One of its five places for items: the fields of the record that belong together.
struct MailPocket {
  int32_t DBGame_tb_mail::*item_id;
  int32_t DBGame_tb_mail::*count;
  std::shared_ptr<DBGame_tb_item_option> DBGame_tb_mail::*options;
};
inline constexpr MailPocket kMailPockets[] = {
    {&DBGame_tb_mail::item_id, &DBGame_tb_mail::item_count, &DBGame_tb_mail::item_options},
    {&DBGame_tb_mail::item_id_1, &DBGame_tb_mail::item_count_1, &DBGame_tb_mail::item_options_1},
    {&DBGame_tb_mail::item_id_2, &DBGame_tb_mail::item_count_2, &DBGame_tb_mail::item_options_2},
    {&DBGame_tb_mail::item_id_3, &DBGame_tb_mail::item_count_3, &DBGame_tb_mail::item_options_3},
    {&DBGame_tb_mail::item_id_4, &DBGame_tb_mail::item_count_4, &DBGame_tb_mail::item_options_4}};

struct Attachment {
  int32_t item_id, count;
  std::shared_ptr<DBGame_tb_item_option> options;
};
// What is in the five pockets; an empty one has the item 0.
inline std::vector<Attachment> AttachmentsOf(const DBGame_tb_mail& mail) {
  std::vector<Attachment> attachments;
  for (const MailPocket& pocket : kMailPockets)
    attachments.push_back({mail.*pocket.item_id, mail.*pocket.count, mail.*pocket.options});
  return attachments;
}
// Tells whether a letter still has something to take out.
inline bool HoldsGoods(const DBGame_tb_mail& mail) {
  return mail.date_get_item == 0 &&
         std::ranges::any_of(kMailPockets, [&](auto& pocket) { return mail.*pocket.item_id != 0; });
}
