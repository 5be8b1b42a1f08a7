// Heroes as they are dressed, and what floats over them.
#include "app/assets/ResourceManager.h"
#include "app/camera/CameraManager.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/records/NewRecords.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Player.h"
#include "tools/shot/Sample.h"

using namespace engine;

namespace {

// The rows in ShowWardrobe fill these fields by position, so a new field belongs at the end, with
// a default, or those rows change their meaning.
struct Mannequin {
  EClass hero_class;
  int32_t first_item;  // the weapon; helm, armour, gloves and shoes of its kind follow in steps of ten
  // The skin is a key of Table_Character_Skin, and reinforce is the level put into the weapon's
  // options.
  int32_t skin = 1, reinforce = 0;
  bool is_keen = false, hides_helm = false;
};

// Dresses one figure in two passes: ChangeParts puts on the skin and the worn pieces, then
// SetWeaponEffect adds what depends on the weapon's own options. The changer sits on the stand,
// while the figure is its child.
void ShowMannequin(const Mannequin& one, SceneObject& stand) {
  auto* figure = ResourceManager::Instance().SpawnNow(prefab::Hero_Common, &stand)->GetComponent<SkeletonRenderer>();
  figure->material.lit = false;
  // Integer division drops the last two digits: 11210 becomes 11200, so the weapons 11200 and
  // 11210 share the pieces 11220, 11230, 11240 and 11250.
  const int32_t set = one.first_item / 100 * 100;
  std::vector<int32_t> worn{one.first_item};
  // A weapon from 16000 up is worn without a set. Below that, a piece missing from the table is
  // skipped, so a set may be incomplete.
  for (int32_t piece = 20; one.first_item < 16000 && piece <= 50; piece += 10)
    if (Table_Item_Base::GetItem(set + piece)) worn.push_back(set + piece);
  auto& changer = stand.AddComponent<HeroPartsChanger>();
  // The new hero is made just for the deco of its class, and lives until this call has ended.
  changer.ChangeParts(figure, Table_Character_Skin::GetItem(one.skin), MakeNewHero(1, "", one.hero_class)->GetDeco(),
                      worn, one.hides_helm);
  auto options = std::make_shared<DBGame_tb_item_option>();
  options->reinforce_level = one.reinforce;
  options->status = one.is_keen;
  Slot_Equip hand;
  hand._itemInfo = ItemTool::CreateItem(one.first_item, options);
  changer.SetWeaponEffect(figure, &hand);
}

void ShowWardrobe(UIManager& ui) {
  using enum EClass;
  // The first two rows of four go through reinforcement 0, 7, 12 and 15, for knights and then for
  // wizards. The rest show a weapon without a set, a hidden helm and the skins.
  const Mannequin all[] = {{Knight, 11000},
                           {Knight, 11200, 1, 7},
                           {Knight, 11400, 1, 12, true},
                           {Knight, 11800, 1, 15},
                           {Wizard, 11010},
                           {Wizard, 11210, 1, 7},
                           {Wizard, 11410, 1, 12},
                           {Wizard, 11810, 1, 15},
                           {Knight, 16240, 1, 0, true},
                           {Knight, 11600, 1, 0, false, true},
                           {Knight, 11300, 2001},
                           {Wizard, 11310, 2002},
                           {Wizard, 11510, 2003},
                           {Knight, 11500, 2004},
                           {Wizard, 11610, 2016},
                           {Knight, 11700, 4004, 15}};
  ui.engine().FindFirst<Camera>()->size = 1.9f;
  for (size_t i = 0; i < std::size(all); ++i) {
    SceneObject& stand = ui.engine().Create("Stand");
    // Four stand in a row, and i / 4 is divided as an integer before the cast. For i = 6 that is
    // column 2 of row 1, at x = 0.22 and y = 0.15.
    stand.SetPosition({-0.84f + 0.53f * static_cast<float>(i % 4), 1.05f - 0.9f * static_cast<float>(i / 4)});
    ShowMannequin(all[i], stand);
  }
}

// Builds what a running game would have ready, since these samples are drawn without one. The
// record is selected before the inventory and the player are set up, and the player is initialised
// from it. The player belongs to its scene object, so callers get a reference.
Player& ShowPlayer(Engine& engine) {
  engine.Create("CameraManager").AddComponent<CameraManager>();
  GlobalData::Instance()._selected_player = MakeNewHero(1, "Aldric", EClass::Knight);
  Inventory::Instance().Init();
  Player& player = engine.Create("Player").AddComponent<Player>();
  player.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
  return player;
}

void ShowOverhead(UIManager& ui) {
  Player& player = ShowPlayer(ui.engine());
  ResourceManager::Instance().SpawnNow(prefab::PlayerInfo, &player.object())->GetComponent<PlayerInfo>()->Init(&player);
  player.pStatus()._hp /= 2;
  player.pUIHelper().ShowEmoticon(static_cast<int32_t>(EEmoji::stars));
  player.pUIHelper().ShowChat("Has anybody seen a pudding? It was here a moment ago.");
  player.pUIHelper().ShowChatKeyboard();
}

void ShowThought(UIManager& ui) {
  // Auto battle is off before ShowPlayer makes the player, not switched off afterwards.
  GameOption::Instance()._isAutoBattle = false;
  ShowPlayer(ui.engine()).pUIHelper().ShowMonolog("Just dust.");
}

}  // namespace

// These three have no way, so DrawAlone draws them and its camera is the one that ShowWardrobe
// resizes.
static Sample wardrobe("Hero:wardrobe", ShowWardrobe);
static Sample overhead("Hero:overhead", ShowOverhead);
static Sample thought("Hero:thought", ShowThought);
