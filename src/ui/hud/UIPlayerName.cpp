/*
 * Keeps a name plate over its anchor by placing it anew in each late frame. Init sets the name and
 * resets the rest, and the setters may change it afterwards.
 */
#include "ui/hud/UIPlayerName.h"

#include "data/GlobalColors.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIPlayerName);
OPERATIONS(UIPlayerName, OnClick_Medal);

void UIPlayerName::Init(WorldAnchor anchor, std::string name, Vec2 shift) {
  _anchor = anchor;
  offset = shift;
  _is_shown = true;
  // The name has to be set before SetMedal, which gives no medal to an empty name.
  _text->SetText(std::move(name));
  SetColor(GlobalColors::White);
  SetGuildName({});
  SetMedal(0);
  OnLateFrame();
}

void UIPlayerName::SetMedal(int32_t rank) {
  const bool has_one = rank >= 1 && rank <= 3 && !_text->GetText().empty();
  _medal->object().SetActive(has_one);
  if (has_one) _medal->SetSprite(rank == 1 ? _medal_1 : rank == 2 ? _medal_2 : _medal_3);
}

void UIPlayerName::SetGuildName(std::string_view guildName) {
  _text_guild_name->object().SetActive(!guildName.empty());
  // Escaped so that the angle brackets appear as characters and are not read as a tag.
  _text_guild_name->SetText(engine::EscapeMarkup(engine::Format("<{0}>", guildName)));
}

void UIPlayerName::SetColor(Color color) { _text->color = color; }

void UIPlayerName::SetOutline(bool on) { _text->outline = on ? _text_guild_name->outline : 0; }

void UIPlayerName::OnClick_Medal() { TellInBox(668 /* what a medal is for */); }

void UIPlayerName::OnLateFrame() {
  // Only the plate is switched, so this object stays active and can bring it back later.
  _plate->object().SetActive(_is_shown && _anchor.Place(RectTransform::Need(object()), "top", offset));
}
