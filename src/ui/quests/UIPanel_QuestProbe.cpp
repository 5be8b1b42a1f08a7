#include "ui/quests/UIPanel_QuestProbe.h"

#include "core/time/TimeScaler.h"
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

void UIPanel_QuestProbe::Show() {
  UIPanel_Base::Show();
  if (TimeScaler* time = TimeScaler::Instance()) time->Pause(TimeScaler::EPauseOwnerType::QuestProbe);
}

void UIPanel_QuestProbe::Hide() {
  UIPanel_Base::Hide();
  if (TimeScaler* time = TimeScaler::Instance()) time->Resume(TimeScaler::EPauseOwnerType::QuestProbe);
}

void UIPanel_QuestProbe::OnBtnClose(bool with_sound) {
  if (with_sound) PlayButtonSound();
  Hide();
}
