// How letters are shown: their texts, their rows and their sheet.
#include "core/EditorDebug.h"
#include "core/ScriptExtensions.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/lookups/Mail.h"
#include "engine/value/Json.h"
#include "game/items/ItemTool.h"
#include "records/Mail.h"
#include "tables/Text.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/mail/MailViews.h"

using namespace Social;

REGISTER_COMPONENT(UIMailItem);
REGISTER_COMPONENT(UIReadMailReward);
REGISTER_COMPONENT(UIReadMail);
OPERATIONS(UIMailItem, OnClick);
OPERATIONS(UIReadMail, OnClick_Close, OnClick_Get_Reward, OnClick_Reply, OnClick_Delete);

namespace {

// Tells the game's letters from plain text. Text that parses as JSON but is not a map, such as a
// bare number, still counts as plain.
std::optional<MailData> ReadMailData(const std::string& text) {
  const auto json = engine::ReadJson(text);
  return json && json->Map() ? std::optional(MailData(json->Map())) : std::nullopt;
}

// Gives an empty string for an empty key, a number without a row, or a language not listed here,
// so callers need no check of their own.
std::string TextOfNumber(const std::string& key) {
  const auto* row = key.empty() ? nullptr : Table_DB_Language::GetItem(ScriptExtensions::AsInt(key));
  if (!row) return {};
  switch (TableManager::pLanguageType()) {
    case ELanguage::Korean: return row->_korean;
    case ELanguage::English: return row->_english;
    case ELanguage::Japanese: return row->_japanese;
    case ELanguage::Chinese_Simplified: return row->_chinese_simplified;
    case ELanguage::Chinese_Traditional: return row->_chinese_traditional;
    default: return {};
  }
}

}  // namespace

std::string MailTitle(const DBGame_tb_mail& mail) {
  constexpr size_t kLongestShownTitle = 48;
  if (const auto data = ReadMailData(mail.title)) return TextOfNumber(data->title);
  // Sender 0 means that no player wrote the letter. Its title should then be a map, so plain text
  // is logged, but it is still shown.
  const bool is_from_player = mail.sender_id != 0;
  if (!is_from_player) EditorDebug::LogWarning("MAIL TITLE NO JSON = str_title = " + mail.title);
  return Shown(mail.title, kLongestShownTitle);
}

std::string MailMessage(const DBGame_tb_mail& mail) {
  const auto data = ReadMailData(mail.message);
  if (!data) return ShownText(mail.message);
  // A quest's number goes before the message number; the latter is read only when there is no
  // quest.
  if (!data->quest_id.empty()) return TableManager::GetString(ScriptExtensions::AsInt(data->quest_id));
  return TextOfNumber(data->message);
}

// ---- The row ----

void UIMailItem::Refresh() {
  _title->SetText(MailTitle(*mail));
  _date->SetText(DayText(mail->date_send));
  // A letter from the hero names the person it went to, others the person who wrote. That lets one
  // kind of row serve both lists.
  _sender_receiver->SetText(Shown(mail->sender_id == TheHero().id ? mail->receiver_name : mail->sender_name));
  _title->color = _sender_receiver->color = _date->color = mail->read ? kFaded : kPlain;
  _unread->SetActive(!mail->read);
  ShowAttachments();
}

void UIMailItem::ShowAttachments() {
  const Color tint = mail->date_get_item != 0 ? GlobalColors::Dark_Gray : Color();
  // Walks the icons from the back, so the first attachment lands on the last icon: with three
  // icons, attachments 0, 1 and 2 go to icons 2, 1 and 0. There must be an icon for every entry
  // that AttachmentsOf yields, even an empty one, as the end is not checked.
  auto cell = _icons.rbegin();
  for (const Attachment& attachment : AttachmentsOf(*mail)) {
    UIBaseItemSlot& icon = **cell;
    // Empty entries are hidden explicitly, because the icon may still show what an earlier letter
    // left there.
    icon.object().SetActive(attachment.item_id != 0);
    if (attachment.item_id != 0) {
      // Only the main attachment is given its count.
      cell == _icons.rbegin() ? icon.SetItem(attachment.item_id, attachment.count) : icon.SetItem(attachment.item_id);
      ItemTool::SetItemIcon(icon.IconBack(), icon.Icon(),
                            ItemTool::CreateItem(attachment.item_id, attachment.options).get());
      icon.Icon()->color = tint;
      // An icon takes the click itself, so it is passed on to open the letter as the rest of the
      // row does.
      icon.eventOnClick = [this](UIBaseItemSlot&) { OnClick(); };
    }
    ++cell;
  }
  ShowPart(_icon_letter, mail->item_id == 0);
}

void UIMailItem::OnClick() {
  PlayButtonSound();
  if (eventClick) eventClick(*this);
}

// ---- The sheet ----

void UIReadMail::ShowReceivedMail(Mail mail, bool disable_reply) {
  _received_mail = std::move(mail);
  _disable_reply = disable_reply;
  Refresh();
  // Comes after Refresh, which lays out the new content. Refresh alone leaves the position as it
  // is, so taking attachments does not move the text under the reader.
  _scrollrect->SetPosition({0, 1});
}

void UIReadMail::Refresh() {
  const DBGame_tb_mail& mail = *_received_mail;
  const std::string title = MailTitle(mail);
  _title->SetText(title.empty() ? title : engine::Format("<color=#ffcc00>{0}</color>", title));
  const bool is_own = mail.sender_id == TheHero().id;
  const std::string& other = is_own ? mail.receiver_name : mail.sender_name;
  _sender->SetText(
      other.empty() ? "" : TableManager::GetString(is_own ? 1054 /* To {0} */ : 245909 /* From {0} */, Shown(other)));
  _message->SetText(MailMessage(mail));
  _date->SetText(DayText(mail.date_send));

  const bool has_attachments = ShowAttachments();
  // Taking and deleting exclude each other: while attachments wait, the delete button is hidden,
  // and once date_get_item is set it returns.
  const bool can_take = has_attachments && mail.date_get_item == 0;
  _btn_get_rewards->SetActive(can_take);
  _btn_delete->SetActive(!can_take);
  _btn_reply->SetActive(!has_attachments && mail.sender_id != 0 && !_disable_reply);
  // Last, because the texts and the attachment cells above change the height of the content.
  _scrollrect->content->LayoutNow();
}

bool UIReadMail::ShowAttachments() {
  for (const auto& cell : _rewards) ShowPart(cell, false);
  size_t count = 0;
  for (const Attachment& attachment : AttachmentsOf(*_received_mail)) {
    // The first empty entry ends the list, so whatever follows it is not shown.
    if (attachment.item_id == 0 || attachment.count < 1) break;
    // Counted before the item is made: an item that cannot be made leaves its cell hidden, yet the
    // letter still has attachments that can be taken. More entries than cells make at() throw.
    UIReadMailReward& cell = *_rewards.at(count++);
    const auto item = ItemTool::CreateItem(attachment.item_id, attachment.options);
    if (!item) continue;
    cell.object().SetActive(true);
    cell._text_item_name->SetText(TableManager::GetItemName(attachment.item_id));
    cell._text_count->SetText(engine::Format("x{0}", attachment.count));
    ItemTool::SetItemIcon(cell._img_icon_back.get(), cell._img_icon.get(), item.get());
    // Attachments already taken stay visible but grey.
    cell._img_icon->effects.grey = _received_mail->date_get_item != 0 ? 1 : 0;
  }
  _wrapper_rewards->SetActive(count > 0);
  return count > 0;
}

void UIReadMail::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
}

void UIReadMail::OnClick_Get_Reward() {
  PlayButtonSound();
  if (eventGetReward) eventGetReward(_received_mail);
}

void UIReadMail::OnClick_Reply() {
  PlayButtonSound();
  // Checked here as well as by the hidden button, so an account letter never reaches the reply
  // handler.
  if (eventReply && !_received_mail->is_account_mail) eventReply(_received_mail);
}

void UIReadMail::OnClick_Delete() {
  PlayButtonSound();
  if (eventDelete) eventDelete(_received_mail);
}
