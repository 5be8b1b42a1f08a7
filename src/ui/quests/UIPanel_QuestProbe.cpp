/*
 * Puts the message of one probe row into the panel's text; a key without a row leaves the text as
 * it was, and closing merely hides the panel.
 */
#include "ui/quests/UIPanel_QuestProbe.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "tables/NpcQuest.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_QuestProbe);
OPERATIONS(UIPanel_QuestProbe, OnBtnClose);

void UIPanel_QuestProbe::Init(int32_t questProbeKey) {
  if (const auto* probe = RowOf<Table_NpcQuest_Probe>(questProbeKey))
    _desc->SetText(TableManager::GetString(probe->_probe_message));
}

void UIPanel_QuestProbe::OnBtnClose(bool with_sound) {
  if (with_sound) PlayButtonSound();
  Hide();
}
