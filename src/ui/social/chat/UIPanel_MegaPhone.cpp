/*
 * Cleans what the player types, puts the cleaned line back into the field so that it can be seen,
 * and hands it to the callback if it is long enough and a megaphone is left.
 */
#include "ui/social/chat/UIPanel_MegaPhone.h"

#include "game/items/inventory/Slot.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

REGISTER_COMPONENT(UIPanel_MegaPhone);
OPERATIONS(UIPanel_MegaPhone, OnSubmit_InputText, OnClick_UseItem);

void UIPanel_MegaPhone::Show() {
  UIPanel_Base::Show();
  _text_remain->SetText(_item_slot ? TableManager::GetString(618 /* Megaphones left: {0} */, _item_slot->_item_count)
                                   : TableManager::GetString(619 /* No megaphone */));
}

void UIPanel_MegaPhone::CheckMsg() {
  _chat_msg = CleanSpeech(_input_msg->GetText());
  _input_msg->SetText(Utils::PlainSigns(_chat_msg));
}

void UIPanel_MegaPhone::OnClick_UseItem() {
  constexpr size_t kShortestShout = 3;
  PlayButtonSound();
  CheckMsg();
  if (engine::TextLength(_chat_msg) < kShortestShout) return Tell(620 /* Say a little more than that */);
  if (!_item_slot || _item_slot->_item_count <= 0) return;
  // The callback is forgotten with this call, so it has to be set again before another shout.
  CallOnce(_eventUseItem, _chat_msg);
  Hide();
}
