/*
 * Fills the writing sheet, checks what was typed and sends it. Both ways of opening end in the
 * overload with three texts; the one for answers also stores what to run after a successful
 * sending. A failed sending leaves the sheet and its texts alone, while a successful one closes it
 * once the player has dismissed the message.
 */
#include "data/lookups/Mail.h"
#include "game/commands/social/MailCommands.h"
#include "records/Mail.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/mail/MailViews.h"

using namespace Social;

REGISTER_COMPONENT(UIWriteMail);
OPERATIONS(UIWriteMail, OnClick_Send, OnClick_Close);

// The pieces are views into the text, which must outlive them. There is always at least one: "a,"
// gives "a" and an empty piece, and an empty text gives one empty piece.
static std::vector<std::string_view> SplitAt(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.push_back(text.substr(0, end));
  pieces.push_back(text);
  return pieces;
}

// It leaves room for the answer.
static std::string QuoteOf(const DBGame_tb_mail& mail) {
  constexpr size_t kLongestQuote = kLongestLetter / 2;
  std::string lines, quoted = Cut(mail.message, kLongestQuote);
  if (quoted != mail.message) quoted += "…";
  // Marks each line as quoted, so "Hi" and "there" on two lines become "// Hi" and "// there".
  for (const std::string_view line : SplitAt(quoted, '\n')) lines.append("// ").append(line).append("\n");
  return Utils::ReplaceCursedText(Utils::PlainSigns(TableManager::GetString(
      1056 /* title, sender, day and lines */, mail.title, mail.sender_name, DayText(mail.date_send), lines)));
}

static std::string TrimReceivers(const std::string& typed) {
  const size_t first = typed.find_first_not_of(" ,");
  // Strips only the ends: " ,ab, " has its first letter at 2 and its last at 3, so 3 + 1 - 2 = 2
  // characters are kept. Commas between names remain.
  return first == typed.npos ? "" : typed.substr(first, typed.find_last_not_of(" ,") + 1 - first);
}

void UIWriteMail::ShowWriteMail(std::string receiver, std::string title, std::string contents) {
  EnableButtons();
  _message->limit = kLongestLetter;
  _receiver->SetText(std::move(receiver));
  _title->SetText(std::move(title));
  _message->SetText(std::move(contents));
  CallLater("EnableButtons", 3, [this] { EnableButtons(); });
}

void UIWriteMail::ShowWriteMail(const DBGame_tb_mail* received_mail, std::function<void()> onSended) {
  _onSended = std::move(onSended);
  ShowWriteMail(received_mail ? received_mail->sender_name : "", "", received_mail ? QuoteOf(*received_mail) : "");
}

void UIWriteMail::EnableButtons() { engine::SetButtonsInteractable(object(), true); }

void UIWriteMail::OnClick_Send() {
  constexpr size_t kLongestReceiver = 16, kLongestTitle = 32;
  PlayButtonSound();
  const std::string receivers = TrimReceivers(_receiver->GetText());
  const auto is_too_long = [](std::string_view name) {
    // Each name is trimmed again, since the space after a comma is still part of its piece and
    // must not count.
    return engine::TextLength(engine::Trim(name)) > kLongestReceiver;
  };
  if (std::ranges::any_of(SplitAt(receivers, ','), is_too_long)) {
    Tell(1057 /* A name has 16 characters at most */);
    return FlashReceivers();
  }
  if (engine::TextLength(_title->GetText()) > kLongestTitle) return Tell(1058 /* A title has 32 at most */);
  if (engine::TextLength(_message->GetText()) > kLongestLetter) return Tell(1059 /* That letter is too long */);
  WebClientController::SendMail(receivers, Utils::CleanWords(_title->GetText()), Utils::CleanWords(_message->GetText()),
                                Bind(this, &UIWriteMail::TellOutcome));
}

void UIWriteMail::FlashReceivers() {
  Text& names = *_receiver->label;
  // Finishes a fade still under way, so that the exchange below reads the usual colour. Otherwise
  // a second press would take the warning colour for the usual one and leave the names in it.
  engine::CompleteTweens(names);
  const Color usual = std::exchange(names.color, Color::Hex(0xE8475B));
  engine::ColorTo(names, usual, 0.1f).Delay(1).RealTime();
}

void UIWriteMail::TellOutcome(bool is_sent, const std::string& why_not) {
  if (!is_sent) return TellInBox(why_not);
  const auto close = [this](bool) {
    // Runs before closing, because closing may hide the whole mailbox through eventClosed.
    if (_onSended) _onSended();
    OnClick_Close();
  };
  UIManager::PopupMessageBox(TableManager::GetString(1060 /* Your letter is on its way */), EMessageBoxType::OK,
                             Bind(this, close));
}

void UIWriteMail::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  // Called for a letter given up as well as for one sent.
  if (eventClosed) eventClosed();
  object().SetActive(false);
}
