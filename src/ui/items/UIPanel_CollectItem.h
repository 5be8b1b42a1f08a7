#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"

class UICollectionDetail;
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
  void RefreshMarks();
  void RefreshStat();

  std::vector<Ref<SceneObject>> _tabs;
  Ref<SceneObject> parentShowStat, textShowStat;  // the list of bonuses, and the template of its lines
  Ref<UICollectionDetail> viewCollectionItem;
};
