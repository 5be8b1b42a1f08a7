#include "game/commands/account/SkillCommands.h"

#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Player.h"
#include "records/Quest.h"

namespace WebClientController {

void SetSkillToQuickslot(int32_t skill_id, int32_t quickslot_id, Callback<bool> callback) {
  const Params params{{"skill_id", Dec(skill_id)}, {"quickslot_id", Dec(quickslot_id)}};
  SendForSuccess({"/skill/set_quickslot", params, kQuietWithBar}, callback);
}

void SwapSkillToQuickslot(int32_t quickslot_id_from, int32_t quickslot_id_to, Callback<bool> callback) {
  const Params params{{"quickslot_id_from", Dec(quickslot_id_from)}, {"quickslot_id_to", Dec(quickslot_id_to)}};
  SendForSuccess({"/skill/swap_quickslot", params, kQuietWithBar}, callback);
}

static void ExplainUnreadBook(int32_t code) {
  if (code == -4)
    return EditorDebug::Log("스킬은 배웠으나 스킬 퀵슬롯 등록은 실패");  // the skill is learnt, but not in a quick slot
  TellRefusal(code,
              {{0, 420 /* That didn't work */},
               {-1, 429 /* You can't read this book */},
               {-2, 430 /* You know it already */},
               {-3, 431 /* Level too low for the book */},
               {-5, 432 /* The book's demands */},
               {-6, 200 /* Not enough gold */},
               {-7, 433 /* Level too low */},
               {-8, 3075 /* For another class */}},
              408 /* That didn't work */);
}

void ReadSkillBook(int32_t inven_uid, int32_t slot_no, Callback<int32_t> callback) {
  Send({"/skill/read_skillbook", Params{{"inven_uid", Dec(inven_uid)}, {"slot_no", Dec(slot_no)}}}, Answer(callback, 0),
       [](const Reply& reply, auto& answer) {
         if (reply.ExpectResult() && reply.Code() < 1) ExplainUnreadBook(reply.Code());
         if (reply.Code() > 0) NpcQuestChecker::NoteService(EQuestType::Skill_Learn);
         answer(reply.Code());
       });
}

void RemoveSkill_ByNPC(int32_t slot_no, Callback<bool> callback) {
  Send({"/skill/reset_skillquickslot", Params{{"slot_no", Dec(slot_no)}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         TellRefusal(reply.Code(), {{0, 408 /* That didn't work */}, {-1, 200 /* Not enough gold */}});
         answer(reply.IsSuccess());
       });
}

void RemoveAll_Skill_ByNPC(int32_t slot_no, Callback<bool> callback) {
  Send({"/skill/resetall_skillquickslot", Params{{"slot_no", Dec(slot_no)}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         TellRefusal(reply.Code(), {{-1, 200 /* Not enough gold */}});
         answer(reply.IsSuccess());
       });
}

void UsePerkPoint(int32_t perk_id, Callback<bool> callback) {
  Send({"/perk/use_perk_point", Params{{"perk_id", Dec(perk_id)}}}, Answer(callback, false),
       [perk_id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         DBGame_tb_player& hero = TheHero();
         reply.Update("remain_perk_point", hero.stat->remain_skill_point);
         if (const auto perk = hero.perks.Find(perk_id)) reply.Update("point", perk->point);
         if (reply.IsSuccess() && hero.guide_mission) engine::Increase(hero.guide_mission->mission_perk);
         TellRefusal(reply.Code(), {{0, 425 /* It can't be learned */},
                                    {-1, 426 /* Already mastered */},
                                    {-2, 427 /* Not enough points */},
                                    {-3, 428 /* Learn the one before it */}});
         answer(reply.IsSuccess());
       });
}

}  // namespace WebClientController
