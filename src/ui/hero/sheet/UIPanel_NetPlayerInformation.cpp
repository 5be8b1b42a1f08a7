/*
 * Fills a window about another player's hero and can pass that hero on to the full sheet. An
 * avatar of the scene is shown directly, while a record is first turned into a temporary hero
 * placed far out of view. Both ways meet in the Init that takes a hero, followed by Show. The
 * temporary hero's destruction travels as the hide callback, which runs when the window hides or
 * is refilled, unless the full sheet has taken it over.
 */
#include "ui/hero/sheet/UIPanel_NetPlayerInformation.h"

#include "app/scenes/Scenes.h"
#include "game/items/ItemTool.h"
#include "game/village/SCNetPlayer.h"
#include "records/Player.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UIPanel_NetPlayerInformation);
OPERATIONS(UIPanel_NetPlayerInformation, OnClick_Close, OnClick_More);

static void UseLookAtOther(std::function<void(UIPanel_NetPlayerInformation&)> use) {
  UsePanel<UIPanel_NetPlayerInformation>(EUIPanelType::Panel_NetPlayerInformation, std::move(use));
}

void UIPanel_NetPlayerInformation::Open(Hero& avatar) {
  UseLookAtOther([hero = engine::Spawned<Hero>(&avatar)](UIPanel_NetPlayerInformation& window) {
    // The window may be ready only after the avatar has left, so the handle is checked again here.
    if (!hero) return;
    EquipMap equips;
    // The keys are mere positions; SlotOfOther looks at the type of each item and ignores them.
    for (int32_t place = 0; const auto& equip : hero->GetEquipsForDouble()) equips[place++] = equip;
    window.Init(hero.get(), &equips);
    window.Show();
  });
}

void UIPanel_NetPlayerInformation::Open(std::shared_ptr<DBGame_tb_player> player) {
  UseLookAtOther([player](UIPanel_NetPlayerInformation& window) { Detach(window.CoShow(player)); });
}

Task<> UIPanel_NetPlayerInformation::CoShow(std::shared_ptr<DBGame_tb_player> player) {
  const bool is_filled = co_await Init(player);
  if (is_filled) Show();
}

Task<bool> UIPanel_NetPlayerInformation::Init(std::shared_ptr<DBGame_tb_player> player) {
  constexpr engine::Vec3 kOutOfSight{0, -1000};
  const Ref<SCNetPlayer> hero = &engine().Create("ViewHero").AddComponent<SCNetPlayer>();
  hero->object().SetPosition(kOutOfSight);
  const SCNetPlayer::Description description{.name = player->name,
                                             .stat = player->GetDBStat(),
                                             .customizing_keys = player->GetDeco(),
                                             .item_skin_key = player->skin_id,
                                             .guild_name = {},
                                             .has_pass = true,
                                             .onlyShowUIPanel = true};
  co_await hero->Init(description);
  // The hero can vanish during the wait. Returning false makes CoShow leave the window unshown.
  if (!hero) co_return false;
  hero->SetEquips(ItemTool::GetEquips(*player));
  if (!player->skill_quickslot.empty()) hero->SetSkills(player->skill_quickslot.front()->slots);
  // SetHero copies the equipment, so this pointer has to be valid only during the call.
  Init(hero.get(), &hero->pEquips(), [hero] {
    if (hero) hero->object().Destroy();
  });
  co_return true;
}

void UIPanel_NetPlayerInformation::Init(Hero* hero, const EquipMap* equips, std::function<void()> onHide) {
  // This has to precede SetHero, which overwrites _onHide and would lose the earlier hero's
  // cleanup.
  RunOnHide();  // the hero shown before is let go
  SetHero(hero, equips, std::move(onHide));
  if (!_hero) return;
  ShowHeader();
  _text_guild_name->SetText("");
  ShowEquipment();
  HideSkills();
  if (IsOwnHero()) return EditorDebug::LogError("");
  ShowSkills();
  ShowPortrait();
}

void UIPanel_NetPlayerInformation::Show() {
  UIPanel_Base::Show();
  // Hiding through Hide, and not just skipping the base call, runs the callback and so frees a
  // temporary hero.
  if (!IsInVillage()) Hide();
}

void UIPanel_NetPlayerInformation::Hide() {
  UIPanel_Base::Hide();
  _uiPortrait->Release();
  RunOnHide();
}

void UIPanel_NetPlayerInformation::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

// The sheet takes over what follows the look at this hero.
void UIPanel_NetPlayerInformation::OnClick_More() {
  PlayButtonSound();
  if (!RequireLessons()) return;
  if (!_hero)
    Tell(242090 /* This hero has just left */);
  else
    OpenPanel<UIPanel_HeroInformation>(
        EUIPanelType::Panel_HeroInfo,
        [hero = _hero, equips = _equipInfos, leave = std::exchange(_onHide, nullptr)](UIPanel_HeroInformation& sheet) {
          hero ? sheet.Init(hero.get(), &equips, leave) : sheet.Hide();
        });
  // On the way to the sheet _onHide has already been emptied by the exchange, so hiding doesn't
  // destroy the hero that the sheet is about to show. If the hero was gone, the callback is still
  // here and runs now.
  Hide();
}
