/*
 * Handles the buttons of a talk: each holds an id and hands it at a tap to the callback its owner
 * has set. A quest button also shows a mark for its state.
 */
#include "ui/npc/UINpcAnswer.h"

#include "core/EnumName.h"
#include "ui/npc/NpcSounds.h"

REGISTER_COMPONENT(UINpcAnswer);
REGISTER_COMPONENT(UINpcQuestAnswer);
REGISTER_COMPONENT(UINpcCommand);
OPERATIONS(UINpcAnswer, OnClick_Item);

bool FromText(std::string_view text, EQuestType& type) {
  // Steps through the values one by one, so they must be consecutive. On failure `type` is left
  // one past Market_Register.
  for (type = EQuestType::None; type <= EQuestType::Market_Register; type = static_cast<EQuestType>(1 + int(type)))
    if (EnumName(type) == text) return true;
  return false;
}

void UINpcAnswer::Init(int32_t answer_id, std::string text) {
  id = answer_id;
  _text->SetText(std::move(text));
}

void UINpcAnswer::Empty() {
  eventClickAnswer = nullptr;
  object().SetActive(false);
}

void UINpcAnswer::OnClick_Item() {
  NpcSounds::Touch();
  if (const auto answer = eventClickAnswer) answer(id);  // it may fill this button anew
}

void UINpcQuestAnswer::Init(int32_t quest_id, std::string text, State state) {
  constexpr int32_t kFirstQuestId = 1001;
  Init(quest_id, std::move(text));
  Icon->SetSprite(questMark.at(static_cast<size_t>(state)));
  // Ids from 1001 on switch the button on; a lower id leaves it as it was.
  if (quest_id >= kFirstQuestId) GetComponent<Button>()->interactable = true;
}
