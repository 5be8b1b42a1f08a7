#include "ui/social/guild/Panel_Guild.h"

#include "core/ToCome.h"

void Panel_Guild::Show() { ToCome("the guild window"); }
void Panel_Guild::Hide() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildList() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildMake() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildInformation(int32_t) { ToCome("the guild window"); }
void Panel_Guild::GoToGuildMemberList() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildMemberInfo(int32_t) { ToCome("the guild window"); }
void Panel_Guild::GoToGuildConfig() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildSupplydepot() { ToCome("the guild window"); }
void Panel_Guild::GoToGuildBoard() { ToCome("the guild window"); }
void Panel_Guild::ForceLoadGuildList() { ToCome("the guild window"); }
void Panel_Guild::Refresh() { ToCome("the guild window"); }
void Panel_Guild::OnCreated() { ToCome("the guild window"); }
void Panel_Guild::OnEvent(const ObserverSystem::Msg::Base&) { ToCome("the guild window"); }
void Panel_Guild::ListFields(engine::FieldList&) { ToCome("the guild window"); }
