#pragma once
#include "game/commands/Callbacks.h"

// The hero's skill bar, skill books and perks.
namespace WebClientController {

// Skill 0 empties the slot.
void SetSkillToQuickslot(int32_t skill_id, int32_t quickslot_id, Callback<bool> callback);
void SwapSkillToQuickslot(int32_t quickslot_id_from, int32_t quickslot_id_to, Callback<bool> callback);
// The result is the id of the learnt skill's row when it is above 0. Skill, book and gold are the caller's to mirror.
void ReadSkillBook(int32_t inven_uid, int32_t slot_no, Callback<int32_t /*result*/> callback);
void RemoveSkill_ByNPC(int32_t slot_no, Callback<bool> callback);
void RemoveAll_Skill_ByNPC(int32_t slot_no, Callback<bool> callback);
// Stores the points that are left, and those of the perk if the hero has a record of it.
void UsePerkPoint(int32_t perk_id, Callback<bool> callback = {});

}  // namespace WebClientController
