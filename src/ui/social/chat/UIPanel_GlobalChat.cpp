#include "ui/social/chat/UIPanel_GlobalChat.h"

#include "core/ToCome.h"

void UIPanel_GlobalChat::ClearChat() { ToCome("the lists of the chat are emptied"); }
