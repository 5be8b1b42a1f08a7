// The workbenches, their cards and their popups.
#include "game/items/inventory/Inventory.h"
#include "tools/shot/Sample.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/crafting/transform/UIPanel_EquipEngrave_Popup.h"

// These macros build a journey by joining neighbouring string literals, so their arguments must be
// literals too. Each piece ends its last line itself, so that the next step starts on a new one.
#define AT_BENCH(name) "do village\nbench " name "\n"
// LAY("1377", "_slot_boost_protect") first brings up the part of the bag that holds 1377, then
// drags Item_1377 from the inventory onto that slot.
#define LAY(item, place) "bag-of " item "\ndrag _inventory_slots/Item_" item " " place "\n"
// Proceed only opens the card, which is why the card samples stop there; Begin starts the work.
#define WORK "tap Proceed\ntap Begin\n"

#define REINFORCE \
  AT_BENCH("Panel_EquipUpgrade") "give 11600 1 {\"reinforce_level\": 4}\n" LAY("11600", "_slot_registed")
// Names must differ between all samples, since Sample::All keeps one for each and a later one
// would replace it.
static Sample reinforce("Panel_EquipUpgrade", REINFORCE LAY("1377", "_slot_boost_protect"));
static Sample reinforce_card("Panel_EquipUpgrade:card", REINFORCE "tap Proceed");
static Sample reinforcing("Panel_EquipUpgrade:progress", REINFORCE WORK);
// The dice are set before WORK, because the outcome must be fixed by the time Begin is tapped.
static Sample reinforced("Panel_EquipUpgrade:success", REINFORCE "dice good\n" WORK "tap Screen");
static Sample shattered("Panel_EquipUpgrade:failed", REINFORCE "dice bad\n" WORK "tap Screen");

// Widest case for the layout: a high level, a maker's name and a very large amount, which still
// fits a signed 32-bit number. The escaped quotes belong to the JSON that describes the item.
#define LONGEST_NAME                                                                                    \
  AT_BENCH("Panel_EquipUpgrade")                                                                        \
  "give 1 2000000000\ngive 1388 99\ngive 11830 1 {\"reinforce_level\": 14, \"status\": 10, \"maker\": " \
  "\"Wilhelmina12\"}\n" LAY("11830", "_slot_registed")
static Sample dearest_card("Panel_EquipUpgrade:longest-name", LONGEST_NAME "tap Proceed");
static Sample dearest_sheet("Panel_EquipUpgrade:longest-name-success", LONGEST_NAME "dice good\n" WORK "tap Screen");

#define GRADE_UP AT_BENCH("Panel_EquipGradeUp") "do twins\n"
static Sample grade_up("Panel_EquipGradeUp", GRADE_UP);
static Sample grade_up_card("Panel_EquipGradeUp:card", GRADE_UP "tap Proceed");

#define FIX AT_BENCH("Panel_EquipFix") "give 1504 20\n" LAY("11730", "_slot_registed")
static Sample fix("Panel_EquipFix", FIX);
static Sample fix_card("Panel_EquipFix:card", FIX "tap Proceed");
// Ends by looking for the words of the result, where the reinforcing samples tap the screen.
static Sample fixed("Panel_EquipFix:success", FIX "dice good\n" WORK "see Mended!");
static Sample not_fixed("Panel_EquipFix:failed", FIX "dice bad\n" WORK "see Still dented");

#define UNSEAL AT_BENCH("Panel_EquipUnseal") LAY("16010", "_slot_registed")
static Sample unseal("Panel_EquipUnseal", UNSEAL);
static Sample unseal_card("Panel_EquipUnseal:card", UNSEAL "tap Proceed");
static Sample unsealed("Panel_EquipUnseal:success", UNSEAL WORK);
// Opens the failure popup by hand instead of through the dice. The journey has to lay the item
// down first, because the popup is given the slot it lies in.
static Sample still_sealed("Panel_EquipUnseal:failed", UNSEAL "tap Proceed", [](UIManager& ui) {
  ui.object().GetComponentInChildren<UIPanel_EquipUnseal_Popup_Failed>(true)->Show(Inventory::Instance().pSlot_unseal(),
                                                                                   {});
});

#define ENGRAVE AT_BENCH("Panel_EquipEngraveRunes") "drag Item_11700 _slot_registed\n" LAY("7003", "_slotRune")
static Sample engrave("Panel_EquipEngraveRunes", ENGRAVE "tap Proceed");
// Waits for the message that the rune is engraved, then shows the popup itself; 7003 must be the
// same rune that ENGRAVE lays down.
static Sample engraved("Panel_EquipEngraveRunes:popup", ENGRAVE "tap Proceed\nsee has been engraved",
                       [](UIManager& ui) {
                         auto* popup = ui.object().GetComponentInChildren<UIPanel_EquipEngrave_Popup>(true);
                         popup->Show(Inventory::Instance().pSlot_engraveRegisted(), {}, 7003);
                       });

#define REFORM AT_BENCH("Panel_Reform") "drag Item_11700 _slot_registed\ntap Option1\n"
static Sample reform("Panel_Reform", REFORM);
static Sample reform_card("Panel_Reform:card", REFORM "tap Proceed");

// Both items go to the same place, one after the other, so the anvil holds two.
#define DISASSEMBLE AT_BENCH("Panel_Disassemble") LAY("11530", "_anvil") LAY("11540", "_anvil")
static Sample disassemble("Panel_Disassemble", DISASSEMBLE);
static Sample disassemble_auto("Panel_Disassemble:auto", DISASSEMBLE "tap Auto");
static Sample pieces("Panel_Disassemble:result", DISASSEMBLE "tap Proceed");

#define ALCHEMY AT_BENCH("Panel_EquipAlchemy") LAY("16010", "_anvil") LAY("16020", "_anvil") LAY("16110", "_anvil")
static Sample alchemy("Panel_EquipAlchemy", ALCHEMY);
static Sample new_legend("Panel_EquipAlchemy:result", ALCHEMY "tap Proceed\nwait 1");
static Sample combine("Panel_EquipCombine",
                      AT_BENCH("Panel_EquipCombine") LAY("11530", "_anvil") LAY("11540", "_anvil"));
static Sample red_soul("Panel_MakeRedSoul", AT_BENCH("Panel_MakeRedSoul") LAY("1801", "_slot_registed"));

#define WEAPONS AT_BENCH("Panel_ItemProduct") "tap Tab3\n"
// The path picks the Make button of one recipe, as each recipe may have its own. MakeThese then
// accepts the number asked for, so the count sample stops before it.
#define MAKE_ONE "tap Recipe_11100/Make\ntap MakeThese\n"
static Sample recipes("Panel_ItemProduct", WEAPONS);
static Sample recipe_card("Panel_ItemProduct:card", WEAPONS "tap Recipe_11100/_name");
static Sample how_many("Panel_ItemProduct:count", WEAPONS "tap Recipe_11100/Make");
static Sample making("Panel_ItemProduct:progress", WEAPONS MAKE_ONE);
// As at the smithy, the dice come before the steps that start the work.
static Sample made("Panel_ItemProduct:success", WEAPONS "dice good\n" MAKE_ONE "tap Screen");
static Sample spoilt("Panel_ItemProduct:failed", WEAPONS "dice bad\n" MAKE_ONE "tap Screen");
// The number goes through AT_BENCH as part of the name and reaches the bench command as a second
// word.
static Sample potions("Panel_PotionProduct", AT_BENCH("Panel_PotionProduct 2"));
static Sample exchange("Panel_ProductExchange", AT_BENCH("Panel_ProductExchange 4"));
static Sample herbs("Panel_ProductAlchemy", AT_BENCH("Panel_ProductAlchemy 5"));
