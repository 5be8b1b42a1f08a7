/*
 * Runs the talk with the witch, who sells simple books, leads to the cash shop, asks for a rating
 * and teaches from the books in the bags. A lesson goes from the list in ShowSkillBooks to
 * OpenBook, which checks the hero and asks about the price, then to Teach and CelebrateLesson.
 * Between these steps a book is known by its slot id and looked up again, as the bags can change
 * while she talks. _isShowSkillBooks is set when the list is opened and cleared by Show and
 * ShowMainMenu.
 */
#include "ui/npc/people/UIPanel_Witchcraft.h"

#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Skills.h"
#include "data/tables/TableManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "game/combat/skills/SkillManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "tables/Skill.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/shop/UIPanel_CashShop.h"

REGISTER_COMPONENT(UIPanel_Witchcraft);
OPERATIONS(UIPanel_Witchcraft, OnClick_LearnSkill, OnClick_BuySkillBook, OnClick_Review, OnClick_CashShop,
           OnClick_DeleteSkill);

static constexpr char kHasReviewed[] = "_WRITE_REVIEW";
static constexpr int32_t kBooksBiteBeginners = 869;

static Task<> CoOpenAtBooks(Ref<UIManager> ui) {
  const auto witch = co_await ui->GetPanel<UIPanel_Witchcraft>(EUIPanelType::Panel_Witchcraft);
  if (!witch) co_return;
  // Show has to come first, as it resets the panel to its start and clears the flag that the list
  // sets.
  witch->Show();
  witch->OnClick_LearnSkill();
}

void UIPanel_Witchcraft::OpenAtBooks() { Detach(CoOpenAtBooks(UIManager::Instance())); }

void UIPanel_Witchcraft::Show() {
  constexpr int32_t kLevelToJudge = 5;
  // The button shows from level 5 on, until OnClick_Review has stored 1 under kHasReviewed.
  _btn_write_review->SetActive(TheHero().stat->level >= kLevelToJudge &&
                               engine().Get<engine::Preferences>().GetInt(kHasReviewed) == 0);
  _isShowSkillBooks = false;
  UIPanel_StoreNpc::Show();
}

void UIPanel_Witchcraft::ShowMainMenu() {
  UIPanel_StoreNpc::ShowMainMenu();
  _isShowSkillBooks = false;
}

void UIPanel_Witchcraft::OnClick_BuySkillBook() {
  // Buying starts at level 3, one level later than reading in OnClick_LearnSkill, though both
  // refusals use the same line.
  if (TheHero().stat->level < 3) return NpcTalk(kBooksBiteBeginners, ThenMainMenu());
  OpenStock({"basic_skillbook", EStoreType::BasicSkillBook, 896 /* No books right now */});
}

void UIPanel_Witchcraft::OnClick_CashShop() {
  NpcSounds::Touch();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](UIPanel_CashShop& shop) { shop.GoToSoul(); });
}

void UIPanel_Witchcraft::OnClick_Review() {
  NpcSounds::Touch();
  Ask(TableManager::GetString(870 /* Would you tell the world a kind word? */), [this](bool yes) {
    if (!yes) return NpcTalk(872 /* Then I'll tell the frogs */, ThenMainMenu());
    engine().Get<engine::Device>().AskForRating("Hello~ Hero !", "Please leave a comment & rate for us.",
                                                {"Rate Now", "Later", "No, Thanks"}, "");
    auto& preferences = engine().Get<engine::Preferences>();
    preferences.SetInt(kHasReviewed, 1);
    preferences.Save();
    _btn_write_review->SetActive(false);
    WebClientController::Write_GameReview();
    NpcTalk(871 /* Bless you! */, ThenMainMenu());
  });
}

// ---- The list of books ----

void UIPanel_Witchcraft::OnClick_LearnSkill() {
  NpcSounds::Touch();
  ClearTalkQueue();
  if (TheHero().stat->level < 2) return NpcTalk(kBooksBiteBeginners, ThenMainMenu());
  HideMainMenu();
  // Requests still under way may change the bags, so the list is built only once they are done.
  WebClient::Instance().WaitForTaskAllDone(Bind(this, [this] { ShowSkillBooks(false); }));
}

// One slot for each title.
static std::vector<std::shared_ptr<Slot_Inven>> BooksInBags() {
  std::vector<std::shared_ptr<Slot_Inven>> books;
  // Keeps the first slot of each item key: three copies of one book give one answer, and choosing
  // it opens the first copy.
  for (const auto& slot : Inventory::Instance().GetInvenSkillBookSlots())
    if (!std::ranges::count(books, slot->ItemKey(), &Slot_Inven::ItemKey)) books.push_back(slot);
  return books;
}

void UIPanel_Witchcraft::ShowSkillBooks(bool change_books_only) {
  constexpr size_t kBooksOnAPage = 6;
  _isShowSkillBooks = true;
  const auto books = BooksInBags();
  if (books.empty()) {
    Tell(3172 /* You have no skill book that you can read. */);
    return NpcTalk(895 /* Not one book for you in that bag? */, ThenMainMenu());
  }
  // The offset outlives a visit and can point past the end, after the last page or when books have
  // gone. With 8 books the pages start at 0 and 6; the next step sets 8, which wraps to 0.
  if (_book_offset >= books.size()) _book_offset = 0;
  const size_t end = std::min(_book_offset + kBooksOnAPage, books.size());

  std::vector<Choice> answers;
  for (size_t i = _book_offset; i < end; ++i)
    answers.push_back({TableManager::GetItemName(books[i]->ItemKey()), [this, id = books[i]->_id] { OpenBook(id); }});
  if (books.size() > kBooksOnAPage)
    answers.push_back(
        {TableManager::GetString(891 /* Next page */), [this, end] { _book_offset = end, ShowSkillBooks(true); }});
  answers.push_back(
      {TableManager::GetString(892 /* Leave */), [this] { NpcTalk(893 /* Shut the door */, ThenMainMenu()); }});
  ShowAnswers(answers);
  if (!change_books_only) NpcTalk(894 /* Which book shall we open? */);
}

// ---- A lesson ----

UIPanel_Witchcraft::Lesson UIPanel_Witchcraft::LessonOf(int32_t book_id) {
  // The highest skill the hero has in the group of the book's skill decides the lesson. Levels lie
  // on consecutive keys, so a hero who knows key 501, below the top level, is taught 502. At
  // kSkillLevels the lesson stays on the known skill. With none of the group known, the book's own
  // skill is taught.
  const int32_t first = Table_Item_SkillBook::GetItem(book_id)->_skill_key;
  const auto* skill = RowOf<Table_Skill_Base>(first);
  const Player* hero = Player::Instance();
  const auto slot = hero && skill ? hero->_skillmanager->GetHighestSkillInSkillGroup(skill->_base) : nullptr;
  const auto* known = slot ? slot->_skillInfo->_baseInfo : nullptr;
  const bool is_mastered = known && known->_level >= kSkillLevels;
  if (known) skill = is_mastered ? known : RowOf<Table_Skill_Base>(known->_key + 1);
  // A key without a row gives a lesson with an empty name and no price.
  if (!skill) return {first, ""};
  // The cost comes from Table_Skill_Active, so a skill without a row there is as free as a
  // mastered one.
  const auto* active = is_mastered ? nullptr : Table_Skill_Active::GetItem(skill->_key);
  return {skill->_key, TableManager::GetString(skill->_name), active ? active->_need_cost : 0};
}

void UIPanel_Witchcraft::OpenBook(int32_t slot_id) {
  const auto slot = Inventory::Instance().GetInvenSlot(slot_id);
  const int32_t verdict = Player::Instance()->_skillmanager->CheckReadSkill(slot.get());
  if (verdict != 0) {
    // A refusal of 0 leaves her nothing to say, so the main menu returns at once. After any other
    // line the list comes back for another choice.
    const int32_t refusal = WebClientController::TextOfRefusal(verdict, {{-1, 883 /* Squeezed dry */},
                                                                         {-2, 883},
                                                                         {-3, 884 /* Level */},
                                                                         {-4, 885 /* Not strong enough */},
                                                                         {-5, 886 /* A sharper mind */},
                                                                         {-6, 887 /* Too slow */},
                                                                         {-7, 888 /* It would knock you flat */},
                                                                         {-8, 889 /* You aren't wise enough */},
                                                                         {-9, 890 /* Luck */}});
    return refusal == 0 ? ShowMainMenu() : NpcTalk(refusal, [this] { ShowSkillBooks(false); });
  }
  const Lesson lesson = LessonOf(slot->ItemKey());
  const int32_t question = lesson.gold > 0 ? 873 /* It costs {0} gold. Ready? */ : 243071 /* For nothing */;
  // The lesson is copied into the callback, so that the price she named is also the one checked
  // and paid.
  Ask(TableManager::GetString(question, lesson.gold), [this, slot_id, lesson](bool yes) {
    if (!yes) return NpcTalk(881 /* Then the book stays shut */, ThenMainMenu());
    if (TheHero().gold < lesson.gold) return NpcTalk(880 /* No gold, no magic */, ThenMainMenu());
    Teach(slot_id, lesson);
  });
}

// Gold is taken only in the callback, once the book has been read, so a failed lesson costs none.
// A nonzero result from ReadSkillBook leads straight back to the main menu.
void UIPanel_Witchcraft::Teach(int32_t slot_id, const Lesson& lesson) {
  const auto read = Bind(this, [this, lesson](bool is_learned) {
    if (!is_learned) return NpcTalk(420 /* That didn't work */), ShowMainMenu();
    if (lesson.gold > 0) {
      WebClientController::ShowChange({.gold = -lesson.gold});
      TheHero().AddGold(-lesson.gold);
      Tell(874 /* You paid {0} gold. */, lesson.gold);
    }
    CelebrateLesson(lesson);
  });
  Player* hero = Player::Instance();
  if (hero->_skillmanager->ReadSkillBook(hero, Inventory::Instance().GetInvenSlot(slot_id), read) != 0) ShowMainMenu();
}

void UIPanel_Witchcraft::CelebrateLesson(const Lesson& lesson) {
  // The end of the chain is made first, and each pass of the loop wraps a copy of it in one
  // earlier line. The loop runs 878, 877, 876, so she says 875, 876, 877, 878, and then this step
  // tells the result.
  Step next = [this, lesson] {
    ShowMainMenu();
    PlayUISound(sound::Quest_Complete);
    Tell(TableManager::GetString(879 /* You have learned {0}! */, lesson.skill_name));
  };
  // From the last line back to the second.
  for (const int32_t line : {878 /* You've always known it */, 877 /* Now it will sting */, 876 /* This will tickle */})
    next = [this, line, next] { NpcTalk(line, next); };
  NpcTalk(TableManager::GetString(875 /* {0}... give me your hand */, lesson.skill_name), next);
}
