#pragma once
#include "ui/framework/UIPanel_Base.h"

class ItemInfoEx;

// Opens a gift box: the box rattles until the server has said what is in it, and then shows that. Whoever shows it ends
// with DoProgress and the gifts, or with HideForce.
class UIPanel_UsingBox final : public UIPanel_Base {
 public:
  int32_t _box_item_key = 0;                        // set before Show
  std::vector<std::shared_ptr<ItemInfoEx>> _items;  // set with the reply

  void Show() override;
  // Lets the opening go on: the reply is there.
  void DoProgress() { _continue = true; }
  void ShowItems(std::vector<std::shared_ptr<ItemInfoEx>> gifts) { _items = std::move(gifts); }
  // Closes it, but only once all gifts are out.
  void Hide() override;
  void HideForce();
  Task<bool> HideByBackButton() override;
  void OnClick_Screen() { Hide(); }

  FIELDS(UIPanel_Base, _box_texture, _opened_chests, _wait_particle, _gifts, _gift, _hint)

 private:
  Task<> CoEffect();
  Task<> CoPopOut(Ref<SceneObject> gift, float delay);
  void ShowOpenBox();
  void LayOutGifts();

  Ref<Image> _box_texture;
  std::vector<Ref<Image>> _opened_chests;  // hidden; in the order of their keys
  Ref<SceneObject> _wait_particle, _gifts, _hint;
  Ref<SceneObject> _gift;  // a template
  bool _finish_effect = false, _continue = false, _auto_hide = false;
};
