#pragma once
#include "ui/npc/people/UIPanel_StoreNpc.h"

// The witch teaches skills from the books in the hero's bags, and sells the simple ones.
class UIPanel_Witchcraft final : public UIPanel_StoreNpc {
 public:
  // Opens the talk at the list of books, from wherever the hero is.
  static void OpenAtBooks();

  void Show() override;
  void ShowMainMenu() override;
  bool pIsShowSkillBooks() const { return _isShowSkillBooks; }
  // Lists a page of the books; unless `change_books_only`, she says something to it.
  void ShowSkillBooks(bool change_books_only);

  void OnClick_LearnSkill();
  void OnClick_BuySkillBook();
  void OnClick_Review();
  void OnClick_CashShop();
  void OnClick_DeleteSkill() {}

  // What a book would teach the hero now: its skill, or the next level of it. Once there is none left, it is the last
  // one, for nothing.
  struct Lesson {
    int32_t skill_key;
    std::string skill_name;
    int32_t gold = 0;
  };
  static Lesson LessonOf(int32_t book_id);

  FIELDS(UIPanel_NpcMenu, _btn_write_review)

 private:
  void OpenBook(int32_t slot_id);
  void Teach(int32_t slot_id, const Lesson& lesson);
  void CelebrateLesson(const Lesson& lesson);

  Ref<SceneObject> _btn_write_review;
  size_t _book_offset = 0;  // the first on the page
  bool _isShowSkillBooks = false;
};
