/*
 * Aids for debugging, each a component that works without the others. ScreenLog collects lines
 * through ShowLog and rebuilds its label every frame, while ShowSystemInfo gathers its figures
 * itself, from system calls and /proc, once a second. BoneNameExporter and CustomTest write to the
 * log once, when they start.
 */
#include "core/spare/DebugTexts.h"

#include <fstream>
#include <sys/utsname.h>
#include <unistd.h>

#include "core/EditorDebug.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/ui/Text.h"
#include "engine/value/TextFormat.h"

using engine::Format;
using engine::Text;

REGISTER_COMPONENT(ScreenLog);
REGISTER_COMPONENT(ShowSystemInfo);
REGISTER_COMPONENT(BoneNameExporter);
REGISTER_COMPONENT(Test);
REGISTER_COMPONENT(CustomTest);

void ScreenLog::ListFields(engine::FieldList& fields) { fields.Add("label", logGUI); }
void ScreenLog::ShowLog(std::string _log) { logList.push_back({std::move(_log)}); }

void ScreenLog::OnFrame() {
  std::string shown;
  for (LogString& line : logList) {
    line.remainTime -= engine().clock.frame_time;
    // Added before the expired lines are sorted out, so a line is still shown in the frame in
    // which its time runs out.
    shown += line.log + "\n";
  }
  // The partition keeps the order of arrival on both sides. Unlike std::remove_if it also leaves
  // the expired lines whole, and they are still needed for the move to `logBackUp`.
  const auto over =
      std::stable_partition(logList.begin(), logList.end(), [](const LogString& line) { return line.remainTime >= 0; });
  std::move(over, logList.end(), std::back_inserter(logBackUp));
  logList.erase(over, logList.end());
  if (logGUI) logGUI->SetText(std::move(shown));
}

// What follows `name` in a file of the system.
static std::string SystemValue(const char* path, std::string_view name) {
  std::ifstream file(path);
  // The first line that starts with `name` counts, without the blanks, tabs and colons that
  // follow: "model name : X" gives "X". If nothing follows, the limit turns the failed search into
  // the line's length, and the result is empty.
  for (std::string line; std::getline(file, line);)
    if (line.starts_with(name)) return line.substr(std::min(line.find_first_not_of(" \t:", name.size()), line.size()));
  return "";
}

void ShowSystemInfo::OnEnabled() {
  // Ends the repetition of an earlier activation before a new one starts.
  StopRoutines();
  Show();
  CallLater(
      "show", 1, [this] { Show(); }, 1);
}

void ShowSystemInfo::Show() {
  utsname system{};
  uname(&system);
  const int64_t memory = int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE);
  int64_t used = 0;
  // The second number is the resident memory in pages; the first one is read into the same
  // variable and overwritten.
  std::ifstream("/proc/self/statm") >> used >> used;
  used *= sysconf(_SC_PAGESIZE);
  Text* text = GetComponent<Text>();
  // Only the first call has to add the text; later ones find it on the object.
  if (!text) text = &object().AddComponent<Text>();
  // Shifting by 20 bits turns bytes into whole mebibytes: 3145728 becomes 3.
  text->SetText(
      Format("OS: {0} {1}\nGfx: {2}\nCPU: {3}\nsystemMemorySize: {4}\n"
             "<color=#B34D4D>{5} byte ({6:0.0} m)</color>",
             system.sysname, system.release, engine().Get<engine::Screen>().painter() ? "OpenGL ES 3.0" : "none",
             SystemValue("/proc/cpuinfo", "model name"), memory >> 20, used, used >> 20));
}

void BoneNameExporter::ListFields(engine::FieldList& fields) { fields.Add("parent", currentConfiguration_); }
void BoneNameExporter::OnStarted() {
  if (!currentConfiguration_) return;
  for (const auto& child : currentConfiguration_->Children()) {
    const auto* figure = child->GetComponent<engine::SkeletonRenderer>();
    // Only direct children are looked at, and those without a skeleton are passed over.
    if (!figure) continue;
    const auto& bones = figure->skeleton().Data().bones;
    engine::LogInfo("bones", Format("Element Name : {0}, Bones Count : {1}", child->name, bones.size()));
    for (const auto& bone : bones) engine::LogInfo("bones", " bone name = " + bone.name);
    engine::LogInfo("bones", " ================================= ");
  }
}

void CustomTest::OnStarted() {
  std::vector<int32_t> numbers = {1, 12, 7, 6, 4, 5, 0};
  std::ranges::sort(numbers);
  // The smallest number comes first after sorting, so this logs 0, and the loop then logs 0, 1, 4,
  // 5, 6, 7, 12.
  EditorDebug::Log("first = " + std::to_string(numbers.front()));
  for (const int32_t number : numbers) EditorDebug::Log("item = " + std::to_string(number));
}
