// What the page of an item tells.
#include "ui/items/information/UIPanel_ItemInformation.h"

#include "data/GlobalColors.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Items.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Skills.h"
#include "engine/text/Markup.h"
#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "ui/crafting/smithy/UIEquipUpgrade_Detail.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/information/ItemLines.h"
#include "ui/items/information/UIInfo_SetItemIcon.h"
#include "ui/npc/people/UIPanel_Witchcraft.h"

using namespace ItemScreens;
using engine::Format;
using ItemLines::kNotApplied;

REGISTER_COMPONENT(UIPanel_ItemInformation);

namespace {

using Lines = std::vector<std::string>;

constexpr int32_t kNeverBinds = 2105, kToWear = 1082, kNeededLevel = 1084, kPrice = 1227;  // texts

template <class... Arguments>
std::string Words(int32_t key, const Arguments&... arguments) {
  return TableManager::GetString(key, arguments...);
}

// A bad condition can also lower a value.
std::string Signed(int32_t change) { return (change < 0 ? "" : "+") + std::to_string(change); }

// All weapons of a kind are made with the same attack; the smith's steps also change the rolled one.
void AddAttack(Lines& lines, int32_t name, int32_t min, int32_t max, int32_t first_min, int32_t first_max) {
  // A piece without this kind of attack gets no line for it.
  if (min == 0 && max == 0) return;
  // A sword made with 10 - 15 that now has 12 - 18 reads "12 - 18 (+2)": the bracket gives the
  // change of the minimum.
  const bool is_raised = min != first_min || max != first_max;
  lines.push_back(Format(is_raised ? "{3} <color=#D58CFF>{0} - {1} ({2})</color>" : "{3} {0} - {1}", min, max,
                         Signed(min - first_min), Words(name)));
}

void AddStat(Lines& lines, int32_t name, const char* color, int32_t value, int32_t first) {
  // A stat of 0 is left out. One that began at 45 shows (+5) at 50 and (-5) at 40; unchanged, it
  // has no bracket.
  if (value == 0) return;
  lines.push_back(Format(value != first ? "{2} <color={3}>{0} ({1})</color>" : "{2} <color={3}>{0}</color>", value,
                         Signed(value - first), Words(name), color));
}

Lines OptionLines(const std::vector<EquipOption>& options) {
  Lines lines;
  // Walks backwards, so the option stored last is told first.
  for (auto option = options.rbegin(); option != options.rend(); ++option)
    lines.push_back(
        ItemTool::GetOptionString(option->_option, option->_value, option->_value, option->_valueWhenStarted));
  return lines;
}

std::string FillIn(std::string text, std::string_view mark, const std::string& value) {
  // The search goes on behind the inserted value, so a value that contained the mark could not
  // keep the loop running forever.
  for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + value.size()))
    text.replace(at, mark.size(), value);
  return text;
}

std::string ActiveSkillText(const Table_Skill_Base::Values& skill, const Table_Skill_Active::Values& active) {
  std::string effect = TableManager::GetSkillDesc_1(skill._key) + TableManager::GetSkillDesc_2(skill._key);
  // The numbers depend on the played hero. Without one the marks stay in the text as they are.
  if (const HeroStatus* status = PlayedStatus()) {
    int32_t min = 0, max = 0;
    SkillInfo::CalculateDamage(status, &active, min, max);
    effect = FillIn(effect, "#TOTAL", Format("{0}-{1}", min, max));
    effect = FillIn(effect, "#SHIELD", std::to_string(SkillInfo::CalculateShield(status, &active)));
    effect = FillIn(effect, "#REFLEX", std::to_string(SkillInfo::CalculateReflex(status, &active)));
  }
  return Format("{0}\t{4}: {1}, {5}: {2:F1}\n{3}", Words(skill._name), active._need_mana, active._cooltime, effect,
                Words(986 /* Mana */), Words(987 /* Cooldown */));
}

// Why a piece's values are not those that it was made with; empty if its condition changes nothing.
std::string ConditionLine(const EquipInfo& equip) {
  // One number stands for both kinds of gear: the larger of the two conditions counts.
  const auto condition =
      std::max(static_cast<int32_t>(equip._weapon_status), static_cast<int32_t>(equip._armor_status));
  // A factor of 0.85 gives -15 and one of 1.1 gives 10. Rounding comes before the conversion, as
  // the product may lie a hair beside the whole number.
  const int32_t percent = engine::ToInt32(engine::RoundToEven((ConditionFactor(condition) - 1) * 100));
  if (percent == 0) return {};
  return percent < 0 ? Format("<color=#FF9A8F>{0}</color>", Words(244905 /* Damaged: {0}% weaker */, -percent))
                     : Format("<color=#C9EB8B>{0}</color>", Words(244906 /* Finely made: {0}% stronger */, percent));
}

// How far a piece is reinforced, and what the smith can do next.
void AddSmithLines(Lines& lines, const EquipInfo& equip) {
  if (equip._reinforce > 0) {
    const auto [grade, step] = GradeOfLevel(equip._reinforce);
    // Grade 0 is not worth a line; then only the step is told.
    if (grade > 0) lines.push_back(Words(3145 /* Grade {0} */, grade));
    lines.push_back(Words(1167 /* Reinforced +{0} */, step));
  }
  // For a cursed piece the way to lift the curse takes the place of any word about the next step.
  if (equip._cursed) {
    lines.push_back(equip._cursed == 2 ? Words(2133 /* Accursed */) : Words(1194 /* Cursed */));
    lines.push_back(Words(1195 /* It takes a curse breaker */));
  } else if (const ReinforceStep* next = NextReinforceStep(equip._reinforce)) {
    // Practice gear is sorted out first, whatever its next step would be. A piece with no next
    // step gets no line at all.
    lines.push_back(Words(IsPracticeGear(equip.Key()) ? 3144 /* Can't be reinforced */
                          : next->_merge              ? 3164 /* Ready for the next grade */
                                                      : 1196 /* Can be reinforced */));
  }
}

}  // namespace

void UIPanel_ItemInformation::Open(Hero* owner, SlotType slotType, SlotPointer slot, ItemButtonHandler onBtn) {
  // Everything is captured by value, so the slot and the handler stay alive until the panel is
  // there to take them.
  OpenPanel<UIPanel_ItemInformation>(EUIPanelType::Panel_ItemInformation,
                                     [=](auto& page) { page.Init(owner, slotType, slot, onBtn); });
}

// An item is worth the same to heroes of any level, so its owner makes no difference.
void UIPanel_ItemInformation::Init(Hero* /*owner*/, SlotType slotType, SlotPointer slot, ItemButtonHandler onBtn) {
  _slotType = slotType;
  _slot = std::move(slot);
  _onBtn = std::move(onBtn);
  _effect_ReleaseVested->SetActive(false);
  // The slot and its type must be set by now, since the whole page is drawn from them.
  Refresh();
  RefreshBottomMenuButtons();
}

void UIPanel_ItemInformation::Show() {
  UIPanel_Base::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
}

void UIPanel_ItemInformation::Hide() {
  // Listening ends before the slot is let go, and Show begins it again, so inventory events
  // concern the page only while it is open.
  ObserverSystem::Handler::RemoveListner(this);
  _slotType = SlotType::None;
  _slot = nullptr;
  _onBtn = nullptr;
  UIPanel_Base::Hide();
}

// After a refused move something else may lie there.
void UIPanel_ItemInformation::OnEvent(const ObserverSystem::Msg::Base&) {
  // _item is what the page was last drawn for. If the slot still holds it, an inventory event
  // changes nothing here.
  if (!_slot || _slot->_itemInfo == _item) return;
  // An emptied slot leaves nothing to tell, so the page closes.
  if (!RowIn(_slot)) return Hide();
  Refresh();
  RefreshBottomMenuButtons();
}

void UIPanel_ItemInformation::Refresh() {
  // The details are built from nothing each time. Their blocks stand in the order in which the
  // calls below add them, so moving a call moves its block.
  DestroyChildren(*_details);
  _need_wrapper->SetActive(false);
  if (!RowIn(_slot)) return;
  // Remembered for OnEvent, which compares it with what the slot holds later.
  _item = _slot->_itemInfo;
  UpdateHeader();
  UpdateItemProperty();
  UpdateNeedAvailable();
  if (const auto equip = _slot->Equip()) {
    UpdateMainStat(*equip);
    UpdateOptions(*equip);
    UpdateLegendOption(*equip);
    UpdateLegendSet(*equip);
  }
  UpdateSkillInfo();
  UpdateItemInformationETC();
  UpdateCount();
  UpdatePrice();
  // Comes last, as it measures the lines that the calls above have added.
  FitDetails();
}

// The page grows with what it tells, until that has to be scrolled.
void UIPanel_ItemInformation::FitDetails() {
  constexpr float kMostHeight = 680;
  RectTransform& details = RectTransform::Need(*_details);
  // The layout has to be worked out now, or the preferred height below would not count the new
  // lines.
  details.LayoutNow();
  // Scrolls back to the top and leaves the sideways position alone.
  details.SetAnchoredPosition({details.AnchoredPosition().x, 0});
  // Details 400 high get a view of 400; with 900 the view stops at 680 and the rest is scrolled
  // to.
  _scroll->rect().SetSize({0, std::min(details.PreferredHeight(details.Width()), kMostHeight)});
}

void UIPanel_ItemInformation::AddLine(const Ref<Text>& kind, SceneObject& parent, std::string text) {
  // Empty text makes no line, so callers can pass on whatever they got without a check of their
  // own.
  if (!text.empty()) AddCopy(kind->object(), parent).GetComponent<Text>()->SetText(std::move(text));
}

SceneObject* UIPanel_ItemInformation::AddBlock(int32_t title, const Lines& lines) {
  // Also true for a list with no lines. Callers that use the block must know that there is
  // something to tell, as none is returned here.
  if (std::ranges::all_of(lines, &std::string::empty)) return nullptr;
  SceneObject& block = AddCopy(*_block, *_details);
  // A title of 0 makes a block without a heading.
  ShowLabel(block.Child(0)->GetComponent<Text>(), title ? Words(title) : "");
  for (const std::string& line : lines) AddLine(_line, block, line);
  return &block;
}

// ---- The head ----

void UIPanel_ItemInformation::UpdateHeader() {
  const ItemInfo* item = _slot->_itemInfo.get();
  const auto equip = _slot->Equip();
  ItemLines::ShowName(*_text_item_name, *item);
  ItemTool::SetItemIcon(_rawimage_item_icon_back.get(), _rawimage_item_icon.get(), item);
  ShowSealed(*_rawimage_item_icon, item);
  ShowClassMark(_icon_class, _icon_material, item);
  ShowRuneMark(_icon_rune, item);
  ShowGradeMarks(_grades, item->_baseInfo);
  // What cannot be worn counts as level 0, which hides the badge.
  const int32_t level = equip ? equip->_reinforce : 0;
  ShowPart(_img_upgrade, level > 0);
  _img_upgrade->color = ReinforceBadgeColor(level);
  // The badge shows the step within the grade, not the whole level; the grade has its own line
  // among the details.
  _upgradeNum->SetText(std::to_string(GradeOfLevel(level).step));
}

void UIPanel_ItemInformation::UpdateItemProperty() {
  const auto& row = *RowIn(_slot);
  _text_item_type->SetText(ItemTool::GetItemTypeString(row._item_type));
  _text_item_rarity->SetText(ItemTool::GetRarityString(row._rarity));
  _text_item_rarity->color = GlobalColors::OfRarity(row._rarity).value_or(GlobalColors::Rarity_Common);
  // The order decides: a rune that frees the item outweighs the bound mark, and only an unbound
  // item is asked whether it could be worn.
  _text_item_vested->SetText(Words(IsFreedByRune(_slot->_itemInfo.get()) ? kNeverBinds
                                   : _slot->_vested                      ? 1080 /* Bound to you */
                                   : ItemTool::IsAbleToEquip(row)        ? 1081 /* Binds when worn */
                                                                         : 260022 /* Not bound */));
}

void UIPanel_ItemInformation::UpdateNeedAvailable() {
  const auto& row = *RowIn(_slot);
  const bool is_equipment = ItemTool::IsAbleToEquip(row);
  const HeroStatus* status = PlayedStatus();
  // Hidden first and shown again only for missing stats, or those of the last item would stay.
  _need_item_stat_wrapper->SetActive(false);
  // Only gear and skill books have something to ask of the hero.
  if (!is_equipment && row._item_type != EItemType::SkillBook) return;
  const auto show = [&](std::string what) {
    _need_wrapper->SetActive(true);
    _need_title->SetText(Words(is_equipment ? kToWear : 1083 /* Locked */));
    _need_value->SetText(std::move(what));
  };
  // Only the first thing that is missing is told: the level, then the class, then the stats.
  if (!ItemTool::CanIWearingThis_Level(row)) return show(Words(kNeededLevel, row._equip_level));
  if (!is_equipment) {
    const auto* book = Table_Item_SkillBook::GetItem(row._key);
    // A book can ask for a level in its own table besides that of the item row.
    if (book && PlayedLevel() < book->_need_level) show(Words(kNeededLevel, book->_need_level));
  } else if (status && !IsForClass(row._key, status->_class)) {
    show(Words(3073 /* Not for your class */));
  } else if (status && !ItemTool::CanIWearingThis_Stat(*status, *_slot)) {
    // The value stays empty, as the stats below tell what is missing. A played hero is certain
    // here, which UpdateNeededStats relies on.
    show({});
    UpdateNeededStats(row);
  }
}

void UIPanel_ItemInformation::UpdateNeededStats(const Table_Item_Base::Values& row) {
  const auto stats = ItemLines::NeededStats(row, *PlayedStatus());
  _need_item_stat_wrapper->SetActive(true);
  // Stops at the shorter of the two lists, so a layout with fewer labels is not overrun.
  for (int32_t i = 0; i < std::min(std::ssize(stats), std::ssize(_need_item_stats)); ++i) {
    const auto [name, need, have] = stats[i];
    std::string text = Format("<size=20>{1}</size>\n{0}", need, Words(name));
    // With 30 needed and 24 there, the label reads 30 and then "6 missing".
    if (have < need) text += Format(" / <color=#ffcc00>{0} {1}</color>", need - have, Words(1226 /* missing */));
    // A stat that the item does not ask for gets an empty label and keeps its place in the row.
    ShowLabel(_need_item_stats[i], need >= 1 ? text : "");
    _need_item_stats[i]->color = have < need ? GlobalColors::Disabled : GlobalColors::Enabled;
  }
}

// ---- The details ----

void UIPanel_ItemInformation::UpdateMainStat(const EquipInfo& equip) {
  Lines lines;
  AddStat(lines, 1090 /* MP */, "#8FD3F5", equip._mp, equip._mp_WhenStarted);
  AddStat(lines, 1089 /* HP */, "#ff5555", equip._hp, equip._hp_WhenStarted);
  AddStat(lines, 1087 /* Physical Defence */, "#FFC857", equip._def_phy, equip._def_phy_WhenStarted);
  AddStat(lines, 1088 /* Magic Defence */, "#FFC857", equip._def_mag, equip._def_mag_WhenStarted);
  // Attacks are measured against the table row, the stats above against the piece's own starting
  // values. Without a row there are no attack lines.
  if (const Item_EquipmentRow* kind = equip._tableInfo) {
    AddAttack(lines, 1086 /* Magic Attack */, equip._att_min_mag, equip._att_max_mag, kind->_mag_att_min,
              kind->_mag_att_max);
    AddAttack(lines, 1085 /* Physical Attack */, equip._att_min_phy, equip._att_max_phy, kind->_phy_att_min,
              kind->_phy_att_max);
  }
  // Empty when the condition changes nothing, and then AddBlock passes over it.
  lines.push_back(ConditionLine(equip));
  AddBlock(3004 /* Stats */, lines);
}

void UIPanel_ItemInformation::UpdateOptions(const EquipInfo& equip) {
  AddBlock(3006 /* Options */, OptionLines(equip._options));
  AddBlock(3208 /* Made with */, OptionLines(equip._produce_options));
  if (equip.IsRuned()) UpdateRunes(equip);
  // Only for these two kinds of slot; elsewhere the options above are all there is to tell.
  if (_slotType == SlotType::MaterialIndex || _slotType == SlotType::CollectionItem) UpdateBonusHint(*equip._baseInfo);
}

void UIPanel_ItemInformation::UpdateRunes(const EquipInfo& equip) {
  Lines lines;
  for (const RuneOption& rune : equip._rune_options) lines.push_back(ItemLines::Rune(rune));
  // Added even when the list of runes is empty, so the check for a runed piece has to be made by
  // the caller.
  lines.push_back(ItemLines::RuneSpace(equip));
  AddBlock(3010 /* Runes */, lines);
}

// What a piece that the hero does not have yet may come with.
void UIPanel_ItemInformation::UpdateBonusHint(const Table_Item_Base::Values& row) {
  const int32_t most = MostBonusOptions(row._rarity);
  // A rarity without bonus options gets no hint at all.
  if (most == 0) return;
  AddBlock(0, {Words(1129 /* Up to {0} bonus options */, most),
               row._rarity == EEquipRarity::Legend ? Words(1130 /* One legendary option */) : ""});
}

void UIPanel_ItemInformation::UpdateLegendOption(const EquipInfo& equip) {
  if (equip._baseInfo->_rarity != EEquipRarity::Legend) return;
  Lines lines = {ItemTool::GetLegendOptionString(equip.Key(), equip._is_sealed, equip._reinforce, equip._reinforce,
                                                 GlobalColors::_legendOpt, kNotApplied,
                                                 GlobalColors::_legendOpt_addValue)};
  // A sealed piece still tells its power and adds how the seal is broken.
  if (equip._is_sealed) lines.push_back(Words(244907 /* Morwen Ash breaks the seal, for red soul stones. */));
  AddBlock(3007 /* Legendary power */, lines);
}

void UIPanel_ItemInformation::UpdateLegendSet(const EquipInfo& equip) {
  const int32_t key = equip.GetSetKey();
  const auto* set = key ? Table_Item_LegendOption_Set::GetItem(key) : nullptr;
  const std::vector<int32_t> pieces = set ? ItemTool::GetSetItems(key) : std::vector<int32_t>();
  // Covers a piece without a set, a set that the table does not know and one without pieces.
  if (pieces.empty()) return;
  // The block is there for certain: the set was found above, so its title is not empty.
  SceneObject& block = *AddBlock(3008 /* Set */, {ItemLines::SetTitle(key)});
  SceneObject& strip = AddCopy(*_set_icons, block);
  // Each icon looks up for itself whether the hero wears its piece.
  for (const int32_t piece : pieces) AddCopy(*_set_icon, strip).GetComponent<UIInfo_SetItemIcon>()->Init(piece);
  AddLine(_line, block, ItemTool::GetLegendSetOptionString(key, GlobalColors::_legendSet, kNotApplied));
}

void UIPanel_ItemInformation::UpdateSkillInfo() {
  const auto* book = _slot->_itemInfo->As<SkillBookInfo>();
  if (!book || !book->_skillBookInfo) return;
  const auto lesson = UIPanel_Witchcraft::LessonOf(book->Key());
  AddSkill(lesson.skill_key);
  // A lesson without a price in gold is not mentioned.
  if (lesson.gold > 0) AddBlock(0, {Words(244908 /* Granny Nettle teaches it for {0} gold */, lesson.gold)});
  const int32_t needed = book->_skillBookInfo->_need_item_key;
  // The skill of the book that must come first is shown too, provided that book has a row.
  if (needed && RowOf<Table_Item_SkillBook>(needed)) AddSkill(UIPanel_Witchcraft::LessonOf(needed).skill_key);
}

void UIPanel_ItemInformation::AddSkill(int32_t skillKey) {
  const SkillRows skill = FindSkill(skillKey);
  // Each kind of row that is found gets its own block; a skill with neither adds nothing.
  if (skill.passive) AddBlock(0, {Words(skill.base->_name) + "\n" + TableManager::GetPassiveDesc(skillKey)});
  if (skill.active) AddBlock(0, {ActiveSkillText(*skill.base, *skill.active)});
}

void UIPanel_ItemInformation::UpdateItemInformationETC() {
  const auto& row = *RowIn(_slot);
  Lines lines;
  if (ItemTool::IsAbleToEquip(row) || row._item_type == EItemType::SkillBook)
    lines.push_back(Words(1116 /* Item level {0} */, row._equip_level));
  // Trimmed first, so a description of nothing but blanks counts as none. The space that a rune
  // needs is told only along with its description.
  if (const std::string story(engine::Trim(TableManager::GetItemDesc(row._key))); !story.empty()) {
    lines.push_back(Format("<color=#c0c0c0>{0}</color>", story));
    if (const auto* rune = Table_Item_Rune::GetItem(row._key))
      lines.push_back(Format("<color=#c0c0c0>{0} {1} </color>", Words(2144 /* Space needed */), rune->_cost));
  }
  // Uses in crafting are told only of what cannot be worn.
  if (!ItemTool::IsAbleToEquip(row)) std::ranges::move(ItemLines::Uses(row._key), std::back_inserter(lines));
  if (const auto equip = _slot->Equip()) {
    AddSmithLines(lines, *equip);
    // Class 0 adds no line, nor does a class without a name.
    if (row._class != 0 && !HeroClassName(row._class).empty())
      lines.push_back(Words(3074 /* Class: */) + " " + HeroClassName(row._class));
    // Binding is told here only for a piece that is worn or lies in the bags, not for one in a
    // store or on the market.
    if (_slot->As<Slot_Equip>() || _slot->As<Slot_Inven>())
      lines.push_back(Words(IsFreedByRune(equip.get()) ? kNeverBinds
                            : _slot->_vested           ? 1223 /* Bound to you */
                                                       : 1224 /* Binds to you when worn */));
  }
  AddBlock(3005 /* About */, lines);
}

void UIPanel_ItemInformation::UpdateCount() {
  const Slot& slot = *_slot;
  if (const auto* product = slot.As<Slot_Store>())
    AddLine(_price_line, *_details,
            Words(product->_remain >= 1 ? 1232 /* In stock */ : 1233 /* Sold out */, product->_remain));
  // In the other kinds of slot the count is not shown, whatever it says.
  const bool is_stack = slot.As<Slot_Inven>() || slot.As<Slot_Warehouse>() || slot.As<Slot_Market>() ||
                        slot.As<Slot_Reward>() || slot.As<Slot_DisassembleResult>();
  // A single item shows no number; a stack of 1500 reads 1,500.
  ShowLabel(_text_item_count, is_stack && slot._item_count >= 2 ? Format("{0:N0}", slot._item_count) : "");
}

void UIPanel_ItemInformation::UpdatePrice() {
  const auto add = [this](std::string line) { AddLine(_price_line, *_details, std::move(line)); };
  if (const auto* product = _slot->As<Slot_Store>()) {
    // A price in gold ends the matter. Without one the goods are called free only if they cost no
    // cash either.
    if (product->_item_buy_price_for_gold >= 1) return add(Words(kPrice, product->_item_buy_price_for_gold));
    if (product->_item_buy_price_for_cash == 0) add(Words(1228 /* Free */));
  } else if (const auto* offer = _slot->As<Slot_Market>()) {
    const int64_t price = offer->_item_price, count = offer->_item_count;
    // The price is for the whole stack: 3 items for 300 read as 100 each. The division drops the
    // remainder, so 3 for 100 read as 33 each.
    if (price > 0)
      add(count >= 2 ? Words(1229 /* {0} each, {1} in all */, price / count, price) : Words(kPrice, price));
    // An offer with a seller does not name its buyer. Both names are escaped, so that signs in
    // them do not act as markup.
    if (!offer->_seller.empty()) return add(Words(1230 /* Seller */, engine::EscapeMarkup(offer->_seller)));
    if (!offer->_buyer.empty()) add(Words(1231 /* Buyer */, engine::EscapeMarkup(offer->_buyer)));
  } else {
    // Any other slot tells what the item sells for; a price below 1 means that it cannot be sold.
    const int32_t price = RowIn(_slot)->_sell_price;
    add(price >= 1 ? Words(1092 /* Sells for {0} gold */, price) : Words(1093 /* Can't be sold */));
  }
}
