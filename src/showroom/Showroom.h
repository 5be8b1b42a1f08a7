#pragma once
#include "engine/ui/LayoutFiles.h"

namespace engine {
class Text;
}

// What the engine can do, a page for each ability. The pages are layouts: content/showroom.
class Showroom final : public engine::Component {
 public:
  // Its fields, filled by Showroom.xml.
  std::vector<engine::LayoutRef> pages;
  engine::Ref<engine::Text> title, number;

  void Show(int32_t page);
  void Next() { Show(_shown + 1); }
  void Previous() { Show(_shown - 1); }
  // Shows each page for a while, saves a picture of it, and quits.
  engine::Task<> SavePictures(std::string folder);

  void OnStarted() override;
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  int32_t _shown = 0;
  engine::Ref<engine::SceneObject> _page;
};

// Opens it in a running engine. With a folder it turns the pages by itself, saves a picture of each there, and
// quits.
void OpenShowroom(engine::Engine& engine, const std::string& picture_folder = {});
