/*
 * Shows one page at a time, made from its layout, and turns them by key or by a routine that
 * photographs each and then quits. All ways of turning go through Show, which replaces the page
 * and updates title and number. OpenShowroom defines the scene, loads it, and starts the routine
 * if a folder is given.
 */
#include "showroom/Showroom.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"
#include "engine/storage/Files.h"
#include "engine/ui/Event.h"
#include "engine/ui/Text.h"
#include "engine/window/Input.h"

using namespace engine;

REGISTER_COMPONENT(Showroom);
OPERATION(Showroom, Next);
OPERATION(Showroom, Previous);

void Showroom::ListFields(FieldList& fields) {
  fields.Add("pages", pages);
  fields.Add("title", title);
  fields.Add("number", number);
}

void Showroom::OnStarted() {
  // Show may have run already; its page is then kept.
  if (!_page) Show(0);
}

void Showroom::OnFrame() {
  const Input& input = engine().Get<Input>();
  if (input.IsPressed(Key::Right)) Next();
  if (input.IsPressed(Key::Left)) Previous();
  if (input.IsPressed(Key::Back)) engine().Quit();
}

void Showroom::Show(int32_t page) {
  const auto count = static_cast<int32_t>(pages.size());
  if (count == 0) return;
  // Wraps at both ends: of 5 pages, -1 gives 4 and 5 gives 0. Adding the count first keeps the
  // remainder from being negative.
  _shown = (page + count) % count;
  if (_page) _page->Destroy();
  _page = pages[static_cast<size_t>(_shown)].Make(nullptr);
  title->SetText(_page ? _page->name : "");
  number->SetText(std::to_string(_shown + 1) + " / " + std::to_string(count));
}

Task<> Showroom::SavePictures(std::string folder) {
  for (size_t i = 0; i < pages.size(); ++i) {
    Show(static_cast<int32_t>(i));
    co_await Seconds(2.4);
    co_await EndOfFrame();
    const std::string number = std::to_string(i + 1);
    // The leading zero keeps the files in page order when sorted by name: "01" to "09", then "10".
    const std::string path = folder + "/" + (i < 9 ? "0" : "") + number + "-" + pages[i].name + ".png";
    engine().Get<Screen>().DrawFrame();
    WriteFile(path, EncodePng(engine().Get<Screen>().Shot()));
  }
  engine().Quit();
}

void OpenShowroom(Engine& engine, const std::string& picture_folder) {
  engine.DefineScene("Showroom", [&engine, picture_folder] {
    SceneObject* room = engine.Get<LayoutFiles>().Make("Showroom");
    Showroom* showroom = room ? room->GetComponentInChildren<Showroom>() : nullptr;
    if (showroom && !picture_folder.empty()) showroom->StartRoutine(showroom->SavePictures(picture_folder));
  });
  engine.LoadScene("Showroom");
}
