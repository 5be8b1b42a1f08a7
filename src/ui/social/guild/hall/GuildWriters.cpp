/*
 * Edits the guild's introduction, its notice and the letter to all members on sheets that share
 * one base. Open shows the sheet, lets Refresh note the text it starts from, and keeps the
 * callback for a successful answer. Introduction and notice differ just in where their text is
 * kept and which request sends it. The letter has no text in the guild's record; its draft is
 * stored on the device instead.
 */
#include "ui/social/guild/hall/GuildWriters.h"

#include "engine/storage/Preferences.h"
#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/guild/GuildView.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildConfig_WriteGuildIntro);
REGISTER_COMPONENT(UIGuildConfig_WriteGuildNotice);
REGISTER_COMPONENT(UIGuildConfig_WriteGuildMail);
OPERATIONS(GuildWriter, OnSubmit, OnClick_Close);
OPERATIONS(GuildTextWriter, OnClick_Save);
OPERATIONS(UIGuildConfig_WriteGuildMail, OnClick_Send, OnClick_LoadLastContents, OnClick_ClearContents);

void GuildWriter::Open(std::function<void()> finish) {
  object().SetActive(true);
  Refresh();
  _eventFinish = std::move(finish);
}

// The field shows what the others will read.
void GuildWriter::OnSubmit() { _inputField->SetText(Utils::PlainSigns(Utils::CleanWords(_inputField->GetText()))); }

void GuildWriter::OnClick_Close() {
  PlayButtonSound();
  object().SetActive(false);
}

// ---- Introduction and notice ----

void GuildTextWriter::Refresh() {
  // The field and the text it is compared with get the same converted signs, so an untouched sheet
  // counts as unchanged.
  _last_text = Utils::PlainSigns(Kept());
  _inputField->SetText(_last_text);
}

void GuildTextWriter::OnClick_Save() {
  // The sheet closes first, whether or not there is anything to send. The field can still be read
  // afterwards.
  OnClick_Close();
  if (_inputField->GetText() == _last_text) return;
  _last_text = _inputField->GetText();
  // Words are cleaned here too, so what is sent does not depend on OnSubmit having run. The
  // callback runs on success alone, but the player is told either way.
  Send(Utils::CleanWords(_last_text), Bind(this, [this](bool is_saved) {
         if (is_saved) CallOnce(_eventFinish);
         Tell(is_saved ? 2316 /* Saved */ : kSomethingWentWrong);
       }));
}

// Both getters return a reference into the guild's record, so a sheet may be opened only while the
// hero has a guild.
const std::string& UIGuildConfig_WriteGuildIntro::Kept() const { return OwnGuild()->guild->guild_introduce; }
const std::string& UIGuildConfig_WriteGuildNotice::Kept() const { return OwnGuild()->guild->guild_notice; }

void UIGuildConfig_WriteGuildIntro::Send(const std::string& text, std::function<void(bool)> callback) {
  WebClientController::Guild_Set_Intro(text, std::move(callback));
}

void UIGuildConfig_WriteGuildNotice::Send(const std::string& text, std::function<void(bool)> callback) {
  WebClientController::Guild_Set_Notice(text, std::move(callback));
}

// ---- The letter to all ----

static constexpr char kLastGuildMail[] = "LastGuildMailContents";

void UIGuildConfig_WriteGuildMail::OnSubmit() {
  GuildWriter::OnSubmit();
  auto& preferences = engine().Get<engine::Preferences>();
  // The letter is stored when the field is submitted, not when it is sent, so a draft can be
  // brought back as well.
  preferences.SetString(kLastGuildMail, _inputField->GetText());
  preferences.Save();
}

void UIGuildConfig_WriteGuildMail::OnClick_Send() {
  const std::string text = _inputField->GetText();
  // This stands before the sound because OnClick_Close plays its own.
  if (text == _last_text) return OnClick_Close();
  PlayButtonSound();
  if (text.empty()) return;
  const auto finish = [this](bool is_sent) {
    // After a failure the sheet stays open with its text, ready for another try.
    if (!is_sent) return Tell(245914 /* Your letter came back */);
    _inputField->SetText("");
    CallOnce(_eventFinish);
    object().SetActive(false);
    Tell(2312 /* Your letter has been sent to the whole guild */);
  };
  WebClientController::Guild_SendMail(Utils::CleanWords(text), Bind(this, finish));
}

void UIGuildConfig_WriteGuildMail::LoadLastContents() {
  _inputField->SetText(engine().Get<engine::Preferences>().GetString(kLastGuildMail));
  Tell(2314 /* Your last letter is back */);
}

void UIGuildConfig_WriteGuildMail::OnClick_LoadLastContents() {
  PlayButtonSound();
  // An empty sheet has nothing to lose, so no question is asked.
  if (_inputField->GetText().empty()) return LoadLastContents();
  AskThen(TableManager::GetString(2313 /* Replace what you have written? */),
          Bind(this, &UIGuildConfig_WriteGuildMail::LoadLastContents));
}

void UIGuildConfig_WriteGuildMail::OnClick_ClearContents() {
  PlayButtonSound();
  AskThen(TableManager::GetString(2315 /* Clear the page? */), Bind(this, [this] { _inputField->SetText(""); }));
}
