// The steps of a talk about a quest.
#include "game/hero/Player.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/tutorial/missions/Missions.h"

Task<> Guide::Visit(Ref<UIPanel_NpcMenu> menu) {
  if (menu->IsShow()) co_return;
  const auto is_there = [&] { return _panel_hud->CurrentMapObjecType() == menu->_mapObjectType; };
  co_await ClearScreen();
  if (is_there()) {
    menu->Show();
    co_return co_await ExpectShown(menu);
  }
  co_await COPlayerMoveToNpcForce(menu->_mapObjectType, false);
  co_await Expect(is_there);
  co_await Greet(menu);
}

Task<> Guide::Greet(Ref<UIPanel_NpcMenu> menu, Hint hint) {
  _panel_hud->CancelPadEvent();
  if (menu->IsRunning()) co_return;
  Player::Instance()->ChangeStateIdle(true);
  co_await ClearScreen();
  co_await Point(GetObjectInHud("Button_Action"), hint);
  menu->Show();
  co_await ExpectShown(menu);
}

// Leaves a line in peace until it has been said and read.
Task<> Guide::Listen(Ref<UIPanel_NpcMenu> menu) {
  constexpr double kReadingSeconds = 1;
  const Lock buttons([menu](bool locked) {
    if (menu) menu->pCanvasGroup().interactable = !locked;
  });
  const Ref<Text> line = menu->GetCommentTrans().GetComponent<Text>();
  co_await Until([&] { return !line || line->visible_letters >= static_cast<int32_t>(line->LetterCount()); });
  co_await engine::RealSeconds(kReadingSeconds);
}

Task<> Guide::ChooseQuest(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint) {
  co_await Settle();
  co_await Expect([&] { return menu->FindQuestButton(quest_id) != nullptr; });
  co_await Listen(menu);
  const Ref<UINpcQuestAnswer> entry = menu->FindQuestButton(quest_id);
  co_await Point(entry, hint);
  entry->OnClick_Item();
}

Task<> Guide::SayYes(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint) {
  co_await Expect([&] { return menu->IsShowYesNoMenu(); });
  co_await Point(menu->GetYesNoTrans().Find("Button_Yes"), hint);
  menu->OnClick_Quest_Yes();
  co_await Expect([&] { return HasBegun(quest_id); });
}

// Somebody who has only this quest to talk about pays without being asked.
Task<> Guide::Report(Ref<UIPanel_NpcMenu> menu, int32_t quest_id, Hint hint) {
  const auto is_paid = [&] { return WasPaid(quest_id); };
  const bool came_unasked = co_await Comes(is_paid, 0.2f);
  if (came_unasked) co_return;
  co_await ChooseQuest(menu, quest_id, hint);
  co_await Expect(is_paid);
}

// The finger leads through what is still said after the payment, and to the reward.
Task<> Guide::SeeReward(Ref<UIPanel_NpcMenu> menu) {
  co_await Settle();
  co_await Comes([&] { return !menu->IsShow() || (menu->IsShowMainMenu() && !WaitingButton()); });
}
