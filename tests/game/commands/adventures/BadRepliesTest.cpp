/*
 * Sends the game's server commands through the fixture's bad replies, grouped by subject. A row
 * holds a command's text and a function that sends it, and Try runs that function once for every
 * reply. Afterwards it checks the number of callbacks, the spinner, the reported success and the
 * player and account records. If the records have changed, they are put back before the next
 * reply, so rows don't build on what earlier ones did to them.
 */
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/commands/adventures/MineCommands.h"
#include "game/commands/adventures/PvpCommands.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/commands/adventures/RaidCommands.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "game/commands/rewards/EventCommands.h"
#include "game/commands/social/FriendCommands.h"
#include "game/commands/social/GuildCommands.h"
#include "game/spare/SupportCommands.h"
#include "records/Guild.h"
#include "records/Mine.h"
#include "tests/game/commands/BadReplies.h"

using namespace WebClientController;

// Fills the first two fields of a Command: the call's own text, which names it in failure
// messages, and the function that makes it. The arguments are evaluated at each sending and not
// when the list is built. That matters for rows that read hero(), because the player may have been
// replaced by a restored copy in between. The parameter must be called `heard`, since the rows use
// that name.
#define COMMAND(call) #call, [=]([[maybe_unused]] Heard heard) { call; }
// For commands that take no callback. It calls `heard` itself straight after sending, so the count
// of one is met without a reply, and no success is noted. What such a row really tests is that the
// records stay as they were and no spinner is left. Nothing is captured, so the arguments can't
// use a test's local variables.
#define UNANSWERED(call) #call, [](Heard heard) { call, heard(); }

TEST_F(BadReplies, OfStagesTowersAndTheMine) {
  // These rows leave both flags false, the strictest setting. Refusals, errors, wrong types and
  // failed transfers must all end without success and without a change to the records. After a
  // bare success the result is left open, but the callback must still come exactly once and the
  // spinner must be gone.
  Try({
      {COMMAND(EnterStage(6000, 1, {}, heard))},
      {COMMAND(MopupStage(6000, 1, 1, heard))},
      {COMMAND(ClearStage({"1"}, {}, {}, heard))},
      {COMMAND(DeadInStage(heard))},
      {COMMAND(GiveUpStage(heard))},
      {COMMAND(PickUpItemInStage("1", 1, heard))},
      {COMMAND(PickUpGoldInStage(6000, 1, "1", true, heard))},
      {COMMAND(Party_EnterStage(6001, heard))},
      {COMMAND(Party_ClearStage({"1"}, {}, {}, heard))},
      {COMMAND(Party_DeadInStage(heard))},
      {COMMAND(Party_GiveUpStage(heard))},
      {COMMAND(EnterBossRushStage(heard))},
      {COMMAND(ClearBossRushStage(heard))},
      {COMMAND(DeadInBossRushStage(heard))},
      {COMMAND(GiveUpBossRushStage(heard))},
      {COMMAND(Infinite_EnterStage(1, heard))},
      {COMMAND(Infinite_ClearStage(1, heard))},
      {COMMAND(Infinite_Fail(1, 1, heard))},
      {COMMAND(GetTombRader(0, 10, heard))},
      {COMMAND(Infinite_GetClimbsLeft_Weekly(heard))},
      {COMMAND(Infinite_EnterStage_Weekly(1, heard))},
      {COMMAND(Infinite_ClearStage_Weekly(1, heard))},
      {COMMAND(Infinite_Fail_Weekly(1, 1, heard))},
      {COMMAND(GetTombRader_Weekly(0, 10, heard))},
      {COMMAND(Mine_Get_Chests(heard))},
      {COMMAND(Mine_Unlock_Chests({}, heard))},
      {COMMAND(Mine_Claim_Chests({}, heard))},
      {COMMAND(Mine_Get_Upgrade_State(heard))},
      {COMMAND(Mine_Upgrade_Stage(std::make_shared<DBGame_tb_player_mine_upgrade>(), heard))},
  });
}

// A reward written into the player or account record before its reply has been checked would show
// up here as a changed record, even if the callback reported no success.
TEST_F(BadReplies, OfQuestsAndRewards) {
  // GetGuideMissionSectionReward is listed twice because it has two overloads, with and without a
  // number, and both have to cope with bad replies.
  Try({
      {COMMAND(UpdateRelationshipWithObjects(1, 1, 1, heard))},
      {COMMAND(NpcQuest_Begin(4160, heard))},
      {COMMAND(NpcQuest_Complete(4160, heard))},
      {COMMAND(NpcQuest_GetReward(4160, heard))},
      {COMMAND(NpcQuest_KillMonster(4050, 1, heard))},
      {COMMAND(DailyQeust(1, 1, heard))},
      {COMMAND(RequestReward_TodayQuest(1, heard))},
      {COMMAND(RequestReward_WeeklyQuest(1, heard))},
      {COMMAND(RequestReward_WeeklyHardQuest(1, heard))},
      {COMMAND(GetGuideMission(heard))},
      {COMMAND(GetGuideMissionReward(1, heard))},
      {COMMAND(GetGuideMissionSectionReward(1, heard))},
      {COMMAND(GetGuideMissionSectionReward(heard))},
      {COMMAND(GetOfflineInfo(heard))},
      {COMMAND(GetOfflineRewards(heard))},
      {COMMAND(GetAttendanceReward(heard))},
      {COMMAND(UpdateAttendanceReward(heard))},
      {COMMAND(GetAttendanceEvent(heard))},
      {COMMAND(UpdateAttendanceEvent(heard))},
      {COMMAND(InitailzingAttendanceRewardLoop(heard))},
      {COMMAND(GetAttendanceLoopReward(heard))},
      {COMMAND(UpdateAttendanceLoopReward(heard))},
      {COMMAND(GetAttendanceRewardLoop(heard))},
      {COMMAND(CheckRewardVideo("GoldBox", heard))},
      {COMMAND(RewardVideo("GoldBox", 1, heard))},
      {COMMAND(FreeItemWithAd_Get(heard))},
      {COMMAND(FreeItemWithAd_Check(0, heard))},
      {COMMAND(FreeItemWithAd_Claim(0, heard))},
      {COMMAND(PassStageClear_Get(heard))},
      {COMMAND(PassStageClear_Claim(1, 0, heard))},
      {COMMAND(CashShop_Buy_Soul(1, heard))},
      {COMMAND(Save_Tutorial(heard))},
      {COMMAND(TutorialLoadReward(1, heard))},
      {COMMAND(TutorialGetReward(1, 1, heard))},
      {COMMAND(Tutorial_LoadFreeCash(heard))},
      {COMMAND(Tutorial_ClaimFreeCash(heard))},
  });
}

TEST_F(BadReplies, OfServices) {
  // SetNotification and Check_Inventory offer no callback and so use UNANSWERED. The other rows
  // pass `heard` along, which fits whatever arguments a command hands to its callback.
  Try({
      {COMMAND(Reset_PlayerStat(true, 0, 0, 0, 0, 0, heard))},
      {COMMAND(Reset_PlayerPerk(true, heard))},
      {COMMAND(Roll_PlayerStat(0, 0, 0, 0, 0, heard))},
      {COMMAND(UpgradePlayerBuy(1, 0, heard))},
      {COMMAND(LoadStatistics_Pvp(heard))},
      {COMMAND(LoadStatistics_Market(0, heard))},
      {COMMAND(LoadStatistics_Famous(heard))},
      {COMMAND(GetPrays(heard))},
      {COMMAND(WritePray("Let there be light", heard))},
      {COMMAND(Request_PrayGift(heard))},
      {COMMAND(CheckCoupon("X", heard))},
      {COMMAND(Item_ChangeVested(1, heard))},
      {COMMAND(UpgradeSkin(4004, heard))},
      {COMMAND(RefundSkin(4004, heard))},
      {COMMAND(GetNotification(heard))},
      {UNANSWERED(SetNotification("mail", false))},
      {UNANSWERED(Check_Inventory())},
      {COMMAND(SaveExtraID("X", heard))},
  });
}

// The two flags after a guild setting let it believe values of the wrong type, but a refusal, an
// error or a failed transfer must still leave everything unchanged. The rows that name a friend or
// a member need a hero with at least one friend and a guild with a second member. They look these
// up at each sending, so they use the restored player after a change.
TEST_F(BadReplies, OfFriendsAndGuilds) {
  // Replies to changes of settings have no fixed shape.
  Try({
      {COMMAND(Friend_GetList(heard))},
      {COMMAND(Friend_GetRequestList(heard))},
      {UNANSWERED(Friend_Request("Maren"))},
      {COMMAND(Friend_Request_Cancel(1, heard))},
      {COMMAND(Friend_Accept(1, "Maren", heard))},
      {COMMAND(Friend_Reject(1, heard))},
      {COMMAND(Friend_Remove(hero().friends.begin()->first, heard))},
      {COMMAND(FriendsCoupon_Get(heard))},
      {COMMAND(FriendsCoupon_Generate(heard))},
      {COMMAND(FriendsCoupon_Use("X", heard))},
      {UNANSWERED(FacebookInvate("X", "Y"))},
      {UNANSWERED(FirebaseInvate("X"))},
      {UNANSWERED(FirebaseInvateReceived("X"))},
      {COMMAND(Guild_Get(1, heard))},
      {COMMAND(GuildInfo_Get(1, heard))},
      {COMMAND(Guild_GetAll(0, "", "", SQLOrderDirection::TRUE, heard))},
      {COMMAND(Guild_Register("Moths", "Hello", 0, 0, 0, true, true, heard))},
      {COMMAND(Guild_Leave(hero().guild_info->guild, heard))},
      {COMMAND(Guild_Set_Intro("X", heard)), true, true},
      {COMMAND(Guild_Set_Notice("X", heard)), true, true},
      {COMMAND(Guild_SetAutoJoin(true, heard)), true, true},
      {COMMAND(Guild_SetOpenGuild(false, heard)), true, true},
      {COMMAND(Guild_SendMail("X", heard)), true, true},
      {UNANSWERED(Guild_SetGradeName(1, 1, "X"))},
      {UNANSWERED(Guild_SetCofigManageGrade())},
      {COMMAND(GuildInfo_ChangeMemberGrade(hero().guild_info->members[1], 5, heard))},
      {COMMAND(Guild_Kick(hero().guild_info->members[1], heard))},
      {COMMAND(Guild_JoinApply(hero().guild_info->members.back(), heard))},
      {COMMAND(Guild_JoinReject(hero().guild_info->members.back(), heard))},
      {COMMAND(Guild_Exploit(1, heard))},
      {COMMAND(Guild_Exploit_ToSupplyDepot(121, 1, heard))},
      {COMMAND(Guild_ActivateSkill(*Table_Guild_GuildSkill::GetItem(1), heard))},
      {COMMAND(Guild_LevelUpSkill(*Table_Guild_GuildSkill::GetItem(2), heard))},
      {COMMAND(Guild_Get_Board_Contents(0, 0, heard))},
      {UNANSWERED(Guild_Write_Board_Contents("X"))},
      {COMMAND(Guild_Supply_Depot_Info(heard))},
      {COMMAND(Guild_Supply_Depot_Get_Item(120, heard))},
  });
}

TEST_F(BadReplies, OfAHeroWhoAsksToJoinAGuild) {
  // The guild is taken out of the hero's guild_info, which leaves the hero without one, as someone
  // asking to join must be. The local copy keeps the guild at hand for both rows.
  const auto guild = std::exchange(hero().guild_info, nullptr)->guild;
  // The request is made before Try, so it is part of the records that a failed command must leave
  // alone. Without it, the row for Guild_CancelJoin would have nothing to cancel.
  hero().SetRequestJoinAGuild(*guild);
  // Guild_RequestJoin gets a fresh copy of the guild at each sending, so a change made to that
  // object can't reach the next reply or the other row.
  Try({
      {COMMAND(Guild_RequestJoin(std::make_shared<DBGame_tb_guild>(*guild), heard))},
      {COMMAND(Guild_CancelJoin(guild, heard))},
  });
}

TEST_F(BadReplies, OfContests) {
  // PVPNormal_BeginChallenge is the one contest command with flags: it may go ahead on values of
  // the wrong type, but not on a refusal or an error. GiveEventSnow takes its callback first,
  // which makes no difference to COMMAND, as the macro only needs the name `heard` somewhere in
  // the call.
  Try({
      {COMMAND(Raid_GetInfo(15000, 1, heard))},
      {COMMAND(Raid_GetRank(heard))},
      {COMMAND(Raid_Clear(1, heard))},
      {COMMAND(RaidStore_GetPrevWeekReward(heard))},
      {COMMAND(RaidStore_GetItems(heard))},
      {COMMAND(RaidStore_Buy(1, heard))},
      {COMMAND(RaidStore_Refresh(heard))},
      {COMMAND(PVPNormal_GetInfo(heard))},
      {COMMAND(PVPNormal_RefreshChallengers(heard))},
      {COMMAND(PVPNormal_ResetTryCount(heard))},
      {COMMAND(PVPNormal_GetPrevWeekReward(heard))},
      {COMMAND(PVPNormal_GetRank(heard))},
      {COMMAND(PVPNormal_GetChallenger(1, heard))},
      {COMMAND(PVPNormal_BeginChallenge(1, heard)), true, true},
      {COMMAND(PVPNormal_FinishChallenge(1, true, heard))},
      {COMMAND(PVPNormal_Store_GetItems(heard))},
      {COMMAND(PVPNormal_Store_Buy(1, heard))},
      {COMMAND(PVPNormal_Store_Refresh(heard))},
      {COMMAND(GetRanks("level", heard))},
      {COMMAND(GetEventSnow(heard))},
      {COMMAND(GiveEventSnow(heard, 1))},
      {COMMAND(ArenaNvsNGetRules(0, heard))},
      {COMMAND(ArenaNvsNRegister(heard))},
      {COMMAND(ArenaNvsNCanJoin(heard))},
      {COMMAND(ArenaNvsNGetReward(heard))},
      {COMMAND(ArenaNvsNGetRank(heard))},
      {COMMAND(ArenaNvsNGetHistory(heard))},
  });
}
