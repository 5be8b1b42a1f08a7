#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"

class UICollectionDetail;
struct CollectionBonus;
struct DBGame_tb_player_collection_item;
struct DBGame_tb_player_collection_stat;
enum class EItemType : int32_t;

// The collection book: a tab for each kind of item, marked where something waits, and the sum of all its bonuses.
class UIPanel_CollectItem final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  std::function<void()> eventRefreshNoti;  // what waits in it has changed

  // Asks the server for the book, and opens it if that comes.
  void Show() override;
  void Hide() override;
  void Refresh();
  void OnToggleItemType(EItemType type);
  void OnBtnClose();

  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }
  void ListFields(engine::FieldList& fields) override;

 private:
  void OpenBook(bool is_loaded);
  // Highlights the tab of the kind that is shown.
  void SelectActiveTaggle();
  // Both mark the tab of their record's kind if something can be claimed there.
  void CollectStatLevelUp(const DBGame_tb_player_collection_stat& stat);
  void CollectitemGradeUp(const DBGame_tb_player_collection_item& entry);
  void RefreshCollactionToggleMark(EItemType type);
  void RefreshStat();
  void ShowStat(const CollectionBonus& bonus);

  std::vector<Ref<SceneObject>> itemCollectionToggle;
  Ref<SceneObject> parentShowStat, textShowStat;  // the list of bonuses, and the template of its lines
  Ref<UICollectionDetail> viewCollectionItem;
};
