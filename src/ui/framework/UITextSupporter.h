#pragma once
#include "ui/framework/Widgets.h"

// Keeps the text beside it in the player's language and its font. Every text that is authored in a layout has one;
// text="@189" stands there for the text of that key.
class UITextSupporter final : public Component {
 public:
  // Adds one to each text of a layout that has none.
  static void AddBelow(SceneObject& layout);

  int32_t Key() const { return _key; }
  void Refresh();
  // Only font, size and spacing.
  void UpdateTextSpec();

  void OnCreated() override;
  FIELDS(Component, _key, _item_id, _item_count, _size_ratio, _custom_font_size, _custom_line_spacing_kr,
         _disable_font_change, _written_size)

 private:
  Task<> CoRefreshOnceLoaded();

  int32_t _key = 0;         // of the text; 0: it stays as it was written
  int32_t _item_id = 0;     // shows the name of that item
  int32_t _item_count = 0;  // behind the name; below 1 the kind of item stands before it
  // In the languages that share a font:
  float _size_ratio = 1;
  int32_t _custom_font_size = 0;
  float _custom_line_spacing_kr = 0;
  bool _disable_font_change = false;
  float _written_size = 0;  // the text's own; 0: not yet known
};
