/*
 * Stages the mail, friends, rankings, chat, guild and party windows with overlong, marked-up and
 * foreign names. Most samples open a panel through a detached coroutine that runs a list of steps,
 * letting the web client fall idle before each. A step writes odd records into the shared data of
 * the hero or account, presses a control by its name, or calls the panel itself. Their order
 * counts, since records must be in place before the view that reads them is opened. The names are
 * also used by position: the first, of sixty letters, marks the rich letter, and the second the
 * closed party.
 */
#include "Sample.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "game/commands/social/GuildCommands.h"
#include "game/party/RoomMember.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Guild.h"
#include "records/Mail.h"
#include "records/Party.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/chat/ChatLines.h"
#include "ui/social/chat/UIPanel_GlobalChat.h"
#include "ui/social/chat/UIPanel_MegaPhone.h"
#include "ui/social/guild/GuildFinding.h"
#include "ui/social/guild/Panel_Guild.h"
#include "ui/social/mail/MailViews.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"
#include "ui/social/party/UIPanel_PartyJoin.h"
#include "ui/social/ranks/UIPanel_Rank.h"

namespace {
namespace social_samples {

// What others may call themselves, and write.
const std::string kNames[] = {std::string(60, 'W'), "<size=90>Big</size> {0}", "달빛의 기사\n夜の騎士団", "Pim"};
// Each part tries the text in its own way: markup that must not take effect, a placeholder for
// formatting, Hangul, ninety letters with nowhere to break, and a second line.
const std::string kRant =
    "<color=#ff0000>Not red</color> {0} 한글도 됩니다 " + std::string(90, 'm') + "\nand a second line";

// A step may be a function, a lambda or a pointer to a method without parameters, such as
// &GuildWindow::GoToGuildList, as std::function calls them all alike. A step for Component also
// fits any panel derived from it, which lets Press serve every window.
template <class Panel>
using Step = std::function<void(Panel&)>;

// Shows a panel, then takes the steps, each when the server has answered the one before.
template <class Panel>
Task<> CoWalk(Ref<UIManager> ui, EUIPanelType type, std::vector<Step<Panel>> steps) {
  const Ref<Panel> panel = co_await ui->GetPanel<Panel>(type);
  panel->Show();
  for (const Step<Panel>& step : steps) {
    // The frame comes first, so that requests started by Show or by the step before have a chance
    // to begin. Without it the client could still seem idle and the wait would end at once. The
    // short pause afterwards leaves time for the answer to be drawn.
    co_await engine::NextFrame();
    co_await engine::Until([] { return WebClient::Instance().IsIdle(); });
    co_await engine::RealSeconds(0.2);
    step(*panel);
  }
}
template <class Panel = UIPanel_Base>
Sample::Show Walk(EUIPanelType type, std::vector<Step<Panel>> steps = {}) {
  // The lambda keeps its own copy of the steps and passes a further one to the coroutine, so the
  // sample can be shown more than once. Without steps the panel is merely shown.
  return [=](UIManager& ui) { Detach(CoWalk<Panel>(&ui, type, steps)); };
}

// Presses the button or the tab of that name.
Step<Component> Press(std::string name) {
  return [name](Component& panel) {
    // Returning true goes on to the next control and false ends the search, so only the first
    // control of that name is pressed. If none has it, nothing happens, and the sample shows the
    // panel as it was.
    panel.object().Visit<engine::Control>(false, [&](engine::Control& control) {
      if (control.object().name != name) return true;
      control.OnPointerClick({});
      return false;
    });
  };
}

// ---- Mail ----

void AddOddLetters(UIPanel_PlayerMailbox& mailbox) {
  for (const std::string& name : kNames) {
    const auto letter = std::make_shared<DBGame_tb_mail>();
    letter->sender_id = -1;
    letter->title = letter->sender_name = letter->receiver_name = name;
    letter->message = kRant;
    letter->read = true;
    // Only the letter with the first name carries gifts: gold close to the signed 32-bit limit,
    // and four items of 9999 each. OpenRichLetter finds it again by its title.
    if (name == kNames[0]) {
      letter->item_id = 1 /* Gold */, letter->item_count = 2'000'000'000;
      letter->item_id_1 = 1003, letter->item_id_2 = 11730, letter->item_id_3 = 1337, letter->item_id_4 = 8019;
      letter->item_count_1 = letter->item_count_2 = letter->item_count_3 = letter->item_count_4 = 9999;
    }
    auto& letters = TheAccount().mails;
    // Each letter goes in at the front, so they end up in reverse: "Pim" on top, and the one with
    // the gifts fourth, before any that were there already.
    letters.insert(letters.begin(), letter);
  }
  // Goes to the received letters after the records are in, so that the list is built with them.
  mailbox.OnClick_ReceivedMails();
}

using Mailbox = UIPanel_PlayerMailbox;
Sample mailbox("Panel_PlayerMailbox", "do village", Walk<Mailbox>(EUIPanelType::Panel_PlayerMailbox, {AddOddLetters}));
void OpenRichLetter(Mailbox& mailbox) {
  // Rows without a letter are passed over. The search is by title because the letter with the
  // gifts is not at the top, where pressing the first UIMailItem would look for it.
  for (UIMailItem* row : mailbox.object().GetComponentsInChildren<UIMailItem>())
    if (row->mail && row->mail->title == kNames[0]) return row->OnClick();
}
Sample gift("Panel_PlayerMailbox:gift", "do village",
            Walk<Mailbox>(EUIPanelType::Panel_PlayerMailbox, {AddOddLetters, OpenRichLetter}));
Sample letter("Panel_PlayerMailbox:letter", "do village",
              Walk<Mailbox>(EUIPanelType::Panel_PlayerMailbox, {AddOddLetters, Press("UIMailItem")}));
Sample answer("Panel_PlayerMailbox:answer", "do village",
              Walk<Mailbox>(EUIPanelType::Panel_PlayerMailbox,
                            {AddOddLetters, Press("UIMailItem"), Press("_btn_reply")}));
// Needs no odd letters: it turns to the sent ones and then presses the button for taking all
// items.
Sample tidy("Panel_PlayerMailbox:tidy", "do village",
            Walk<Mailbox>(EUIPanelType::Panel_PlayerMailbox, {Press("_sended_mails"), Press("_go_get_all_items")}));

// ---- Friends ----

void AddOddFriends(Component& panel) {
  // The id is lowered before use, so the four friends get -11 to -14. Distinct ids matter, because
  // the records are set under them and an equal one would take the place of another.
  int32_t id = -10;
  for (const std::string& name : kNames) {
    const auto record = std::make_shared<DBGame_tb_player_friend>();
    record->friend_id = --id;
    record->friend_name = name;
    record->past_sec = 7200;
    // Even ids are online, so friends -12 and -14 are, and the other two are not. Both looks of a
    // row appear in one list.
    record->is_online = id % 2 == 0;
    record->region_id = 10000;
    TheHero().friends.Set(id, record);
  }
  // The panel was shown before these friends existed, so it is shown again. The cast throws if the
  // step is ever given something other than a UIPanel_Base.
  dynamic_cast<UIPanel_Base&>(panel).Show();
}

Sample friends("Panel_PlayerFriend", "do village", Walk(EUIPanelType::Panel_PlayerFriend, {AddOddFriends}));
Sample requests("Panel_PlayerFriend:requests", "do village",
                Walk(EUIPanelType::Panel_PlayerFriend, {Press("Requests"), Press("Add")}));
Sample no_codes("Panel_InvateFriend:none", "do village", Walk(EUIPanelType::Panel_InvateFriend));
Sample codes("Panel_InvateFriend", "do village",
             Walk(EUIPanelType::Panel_InvateFriend, {Press("_btn_generate_coupon")}));

// ---- Rankings ----

void RankOddHero(Component& panel) {
  // Takes the fourth row, and at() throws if the ranking has fewer. The row must exist by then, so
  // this step follows the press on ByGold.
  UIRankItem& row = *panel.object().GetComponentsInChildren<UIRankItem>().at(3);
  row._text_rank->SetText("1000001");
  row._text_levelname->SetText(std::string(16, 'W'));
  row._text_value->SetText("99,999,999,999");
  // The text of the rank was set by hand above, so the image is told the same rank separately, and
  // the two have to be kept in step.
  row.UpdateRankImage(1'000'001);
}

Sample ranks("Panel_Rank", "do village", Walk(EUIPanelType::Panel_Rank, {Press("ByGold"), RankOddHero}));

// ---- Chat ----

std::string LineOf(const std::string& name) { return "21:04 [Lv.60] " + Shown(name) + " : " + Shown(kRant, 128); }

void Chatter(UIPanel_GlobalChat& chat) {
  using Message = ObserverSystem::Msg::OnNetwork_ChatMessage;
  // Gives each of the four names a line with the long rant, and then adds a plain line and one for
  // the guild, so that ordinary talk can be compared with the odd.
  for (const std::string& name : kNames) chat.WriteChat(Message::Global, LineOf(name));
  chat.WriteChat(Message::Global, "21:05 [Lv.12] Wend : Has anybody seen the morning?");
  chat.WriteChat(Message::Guild, "Supper!");
}

Sample chat("Panel_GlobalChat", "do village", Walk<UIPanel_GlobalChat>(EUIPanelType::Panel_GlobalChat, {Chatter}));
Sample log("Panel_GlobalChat:log", "do village", [](UIManager& ui) {
  // Makes the list of lines straight from its layout under the root of the interface, with no
  // panel to await, so neither Walk nor a coroutine is needed.
  auto* lines = ui.engine().Get<engine::LayoutFiles>().Make("UIPanel_Chat", &ui.object())->GetComponent<UIPanel_Chat>();
  for (const std::string& name : kNames) lines->WriteChat(LineOf(name));
});
Sample faces("Panel_Emoji", "do village", Walk(EUIPanelType::Panel_Emoji));
Sample megaphone("Panel_MegaPhone", "do village", [](UIManager&) {
  UsePanel<UIPanel_MegaPhone>(EUIPanelType::Panel_MegaPhone, [](UIPanel_MegaPhone& panel) {
    // The slot is filled before Show, so that the panel opens with its item and the count of 9999.
    panel._item_slot = ItemScreens::MakePreviewSlot(1337 /* Megaphone */, 9999);
    panel.Show();
  });
});

// ---- Guilds ----

using GuildWindow = class Panel_Guild;

void GoToOddGuild(GuildWindow& window) {
  // The hero must belong to a guild here, so this step cannot follow ForgetGuild. The changes go
  // into the hero's own records, where later steps and pages find them.
  DBGame_GuildInfo& info = *TheHero().guild_info;
  info.guild->guild_name = info.guild->guild_master_name = info.grade.back()->guild_grade_name = kNames[0];
  info.guild->guild_notice = kRant;
  info.guild->guild_point = info.guild->guild_point_used = info.members.at(1)->guild_point = 2'000'000'000;
  // The names go to members 1 to 4, so member 0 keeps its own, and at() throws if the guild has
  // fewer than five. Member 1 gets the sixty letters as well as the large sum of points, and is
  // the one that OpenOddMember opens.
  for (size_t i = 0; i < std::size(kNames); ++i) info.members.at(i + 1)->player_name = kNames[i];
  window.GoToGuildInformation(info.guild->id);
}

void ListOddGuild(GuildWindow& window) {
  // Works on a copy, so the hero's guild keeps its name while the first row of the list shows the
  // odd one.
  const auto guild = std::make_shared<DBGame_tb_guild>(*TheHero().guild_info->guild);
  guild->guild_name = guild->guild_master_name = kNames[0];
  window.object().GetComponentInChildren<UIGuildListItem>()->Init(guild);
}

void OpenOddMember(GuildWindow& window) { window.GoToGuildMemberInfo(TheHero().guild_info->members[1]->player_id); }
// Makes the hero one without a guild, for the pages that such a hero sees. Steps that follow must
// not read guild_info, which is null from here on.
void ForgetGuild(GuildWindow&) { TheHero().guild_info = nullptr; }

Sample::Show InGuild(std::vector<Step<GuildWindow>> steps) {
  return Walk<GuildWindow>(EUIPanelType::Panel_Guild, steps);
}
constexpr char kWithMarks[] = "do village\ngive 5 40";

Sample guild("Panel_Guild", "do village", InGuild({GoToOddGuild}));
Sample list("Panel_Guild:list", "do village", InGuild({&GuildWindow::GoToGuildList, ListOddGuild}));
Sample outside("Panel_Guild:outside", "do village", InGuild({ForgetGuild, &GuildWindow::GoToGuildList}));
// The list is asked for in one step and Guild1 pressed in the next, because its row can only be
// found once the answer has come.
Sample other("Panel_Guild:other", "do village", InGuild({ForgetGuild, &GuildWindow::GoToGuildList, Press("Guild1")}));
Sample founding("Panel_Guild:founding", "do village", InGuild({ForgetGuild, &GuildWindow::GoToGuildMake}));
Sample members("Panel_Guild:members", "do village", InGuild({GoToOddGuild, Press("_btn_Member")}));
Sample member("Panel_Guild:member", "do village", InGuild({GoToOddGuild, OpenOddMember}));
// Each step relies on the page opened by the one before: the guild, then its member 1, then the
// button for changing the grade.
Sample rank("Panel_Guild:rank", "do village", InGuild({GoToOddGuild, OpenOddMember, Press("_btn_change_grade")}));
Sample board("Panel_Guild:board", "do village", InGuild({[](GuildWindow& window) {
               WebClientController::Guild_Write_Board_Contents(kRant);
               window.GoToGuildBoard();
             }}));
Sample hall("Panel_Guild:hall", "do village", InGuild({GoToOddGuild, Press("_btn_Config")}));
Sample grades("Panel_Guild:grades", "do village", InGuild({GoToOddGuild, Press("_btn_Config"), Press("Ranks")}));
Sample rights("Panel_Guild:rights", "do village", InGuild({&GuildWindow::GoToGuildConfig, Press("Rights")}));
Sample skills("Panel_Guild:skills", "do village", InGuild({&GuildWindow::GoToGuildConfig, Press("Blessings")}));
Sample skill("Panel_Guild:skill", "do village",
             InGuild({&GuildWindow::GoToGuildConfig, Press("Blessings"), Press("Skill2")}));
Sample marks("Panel_Guild:marks", kWithMarks,
             InGuild({&GuildWindow::GoToGuildConfig, Press("Blessings"), Press("GiveMarks")}));
Sample circular("Panel_Guild:letter", "do village", InGuild({&GuildWindow::GoToGuildConfig, Press("_btn_send_mail")}));
Sample depot("Panel_Guild:depot", "do village", InGuild({&GuildWindow::GoToGuildSupplydepot}));
Sample box("Panel_Guild:box", kWithMarks, InGuild({&GuildWindow::GoToGuildSupplydepot, Press("Box2")}));

// ---- Parties ----

void ListParties(UIPanel_PartyJoin& panel) {
  for (const std::string& name : kNames) {
    const auto leader = std::make_shared<PartyPlayer>();
    leader->name = name;
    leader->level = 42;
    leader->is_master = true;
    Party party;
    // The name doubles as the id of the room, which gives each of the four parties an id of its
    // own.
    party.room_id = party.room_name = name;
    party.max_players = 3;
    // Only the party with the second name is closed, so the list shows both kinds.
    party.is_open = name != kNames[1];
    party.players.Set(1, leader);
    panel.ListParty(party);
  }
}

Sample::Show InParty(bool leads) {
  return [leads](UIManager& ui) {
    // Fills in the shared room by hand, as though the hero had joined it, with no other player
    // taking part. The panel is shown last, when the members and the master are known.
    NetPlayerClient& room = NetPlayerClient::Instance();
    room._joined_room = true;
    room._channelType = EChannelType::Party;
    room._custom_room_title = "TheLastCandle42";
    for (int32_t index = 0; index < NetPlayerClient::MemberMax; ++index) {
      const auto& added = room._members.emplace_back(std::make_shared<NetPlayerClient::Member>());
      added->_index = index;
      added->_id = TheHero().id + index;
      // There are four names, so MemberMax must not be more than four, or this reads past their
      // end.
      added->_name = kNames[index];
      added->_dbStat = TheHero().GetDBStat();
    }
    // Member ids count up from the hero's own. With a hero of id 500, the master is 500 if the
    // hero leads, and otherwise 501, the second member.
    room._partyMasterId = TheHero().id + (leads ? 0 : 1);
    ui.ShowPanel(EUIPanelType::Panel_PartyJoin);
  };
}

Sample parties("Panel_PartyJoin", "do village", Walk<UIPanel_PartyJoin>(EUIPanelType::Panel_PartyJoin, {ListParties}));
// The password box belongs to the form that New opens, so it is pressed in a step of its own.
Sample gathering("Panel_PartyJoin:new", "do village",
                 Walk(EUIPanelType::Panel_PartyJoin, {Press("New"), Press("_use_password")}));
Sample leading("Panel_PartyJoin:leader", "do village", InParty(true));
Sample following("Panel_PartyJoin:member", "do village", InParty(false));

}  // namespace social_samples
}  // namespace
