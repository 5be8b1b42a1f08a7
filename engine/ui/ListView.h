#pragma once
#include "engine/ui/ScrollView.h"

namespace engine {

// A list of any length that makes only the rows in view, and uses them again for others. Its content holds
// the row templates: children that are hidden, and copied under their names. Rows may differ in height.
class ListView final : public ScrollView {
 public:
  // Fills the row of an index: takes one with NewRow. None: there is no such row.
  using Provider = std::function<SceneObject*(ListView& list, int32_t index)>;
  static constexpr int32_t kOpen = -1;  // as many rows as the provider gives

  enum class Direction { Down, Up, Right, Left };  // from the first row to the last
  Direction direction = Direction::Down;
  float spacing = 0;
  // Comes to rest with a row at its beginning. It takes over when the list is slower than `snap_speed`, in
  // units a second, and takes about `snap_time` seconds.
  bool snaps = false;
  float snap_time = 0.2f, snap_speed = 100;

  void Init(int32_t count, Provider provider);
  bool IsInitialized() const { return _provider != nullptr; }
  int32_t Count() const { return _count; }
  // `to_start` goes back to the first row; else what is in view stays. All shown rows are filled again.
  void SetCount(int32_t count, bool to_start = true);
  void Refresh() { SetCount(_count, false); }
  // The row then stands at the beginning of the view, `offset` units further on, as far as the list's end
  // allows.
  void MoveTo(int32_t index, float offset = 0);
  // The row in which the view begins.
  int32_t FirstShown() const;

  // From the template of that name; the first one if it is empty.
  SceneObject* NewRow(std::string_view name = {});
  // The row shown for an index; none if it is out of view.
  SceneObject* ShownRow(int32_t index) const;

  void OnCreated() override { Prepare(); }
  void OnLateFrame() override;
  void ListFields(FieldList& fields) override;

 protected:
  std::optional<Rest> FindRest(Vec2 offset) const override;

 private:
  struct Row {
    int32_t index;
    Ref<SceneObject> object;  // none where the provider gave none
  };
  bool IsUpright() const { return direction == Direction::Down || direction == Direction::Up; }
  // Whether the beginning is at the upper or right end, from where offsets count downwards.
  bool BeginsHigh() const { return direction == Direction::Down || direction == Direction::Left; }
  float Along(Vec2 size) const { return IsUpright() ? size.y : size.x; }
  float ViewLength() const { return Along(rect().Size()); }

  // How far the beginning of the view is from that of the first row.
  float Scrolled() const;
  void ScrollTo(float place);
  float LastPlace() const { return std::max(0.0f, Starts().back() - spacing - ViewLength()); }
  // Where each row begins, and the end of the last one.
  const std::vector<float>& Starts() const;
  int32_t RowAt(float place) const;

  void Prepare();
  void Fill();
  bool FillNext();
  void Show(int32_t index);
  void NoteLength(const Row& row);
  void Recycle(const Row& row);
  void PlaceRows();

  Provider _provider;
  int32_t _count = 0;
  bool _may_grow = false;  // an open list whose end has not been seen
  bool _is_open = false;
  bool _is_prepared = false;
  bool _is_filling = false;
  std::vector<Ref<SceneObject>> _templates;
  std::vector<Row> _rows;  // in view, by index
  std::map<std::string, std::vector<Ref<SceneObject>>, std::less<>> _spare;
  std::vector<float> _lengths;         // below 0: not yet known
  mutable std::vector<float> _starts;  // empty: to be counted again
  float _usual_length = 100;
};

bool FromText(std::string_view text, ListView::Direction& direction);

}  // namespace engine
