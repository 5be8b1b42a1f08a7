#pragma once
#include "data/tables/TableFolder.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioClip.h"

enum class EUIPanelType : int32_t;
enum class GameSound : int32_t;
enum class prefab : int32_t;
enum class sound : int32_t;

template <>
struct engine::AssetTraits<engine::AudioClip> {
  static std::shared_ptr<AudioClip> Decode(const AssetFile& file) { return AudioClip::Load(file.path, file.bytes); }
};

// What has nothing of its own takes its family's: the longest beginning of `name` that `exists`, or nothing.
template <class F>
std::string_view FindFamily(std::string_view name, F exists) {
  while (!name.empty() && !exists(name)) name.remove_suffix(1);
  return name;
}

// Object templates: the layouts of content/objects, by the names that Table_Resource_Prefab gives to the ids. In the
// layout of a family, {name} stands for the whole name, {size} for the number at its end, {look} for all before that, and
// {own} for the last part of {look}.
class AssetRefContainer_Prefab : public engine::TaskOwner {
 public:
  // Done at once for what was asked for before. None, and a line in the log, when there is no such template.
  engine::Job<const engine::SceneObject*> TryGetPrefab(prefab id);
  // The same within the call.
  const engine::SceneObject* Find(prefab id);
  // The same by the name itself, without the line.
  const engine::SceneObject* Find(const std::string& name);

  // Makes these ready, with their drawings and skeletons read on workers. Unknown ids are skipped.
  engine::Task<> ReadAhead(std::vector<prefab> ids);
  // Takes out those whose names `is_unwanted` picks; they end with the result, and may be read again.
  std::vector<engine::Template> TakeOut(const std::function<bool(const std::string& name)>& is_unwanted);

 private:
  // None for what is no template of the world.
  static std::optional<engine::Template> Read(const std::string& name);

  std::map<std::string, engine::Template> _templates;
};

// Panel templates: the layouts of content/ui/panels, by the names of their types. There is one for the engine,
// engine.Get<AssetRefContainer_UIPanel>(), so that a test can put its own in.
class AssetRefContainer_UIPanel {
 public:
  virtual ~AssetRefContainer_UIPanel() = default;
  // Done at once for what was read before. None, and a line in the log, when there is no such panel.
  virtual engine::Job<const engine::SceneObject*> TryGetPrefab(EUIPanelType type);
  // The same within the call.
  static const engine::SceneObject* GetPrefab(EUIPanelType panelType);
};

// Sound clips. The list content/sounds/names.txt says which file plays for which name; the names are those of
// GameSound, and those that Table_Resource_Sound gives to its ids.
class AssetRefContainer_Sound {
 public:
  // Awaiting it gives the clip, or none.
  engine::AssetLoad<engine::AudioClip> TryGetTableSound(sound id);
  engine::AssetLoad<engine::AudioClip> TryGetGameSound(GameSound key);

 private:
  engine::AssetLoad<engine::AudioClip> Load(std::string_view name);
  std::map<std::string, std::string, std::less<>> _files;  // by the beginnings of names
};

// The enciphered table files, which are loaded together.
class AssetRefContainer_Table final : public TableAssets {
 public:
  explicit AssetRefContainer_Table(const std::string& folder = TableFolder::BuildFolder());
  void LoadFiles() { _files = _assets.LoadLabel<engine::Bytes>("Table"); }
  const engine::AssetGroup<engine::Bytes>& Files() const { return _files; }
  const std::string& Folder() const { return _folder.Path(); }
  std::string Key() const { return _folder.Key(); }
  // The files that the game needs and the folder lacks.
  std::vector<std::string> MissingFiles() const;

  const std::vector<std::string>* Names(TableGroup group) const override;
  engine::Job<File> Load(const std::string& name) override;

 private:
  TableFolder _folder;
  engine::Assets _assets;
  engine::AssetGroup<engine::Bytes> _files;
};

// Where the game finds its assets by the ids of its code and tables. Start-up begins the loads, shows how far they are
// and waits for them. What cannot be loaded does not hold it up: it is logged, and missing when it is wanted.
class AssetRefContainer {
 public:
  AssetRefContainer_Prefab Prefab;
  AssetRefContainer_Sound Sound;
  std::shared_ptr<AssetRefContainer_Table> Table = std::make_shared<AssetRefContainer_Table>();

  void LoadAssetRef() { Table->LoadFiles(); }
  // After files that could not be read: somebody may have mended them.
  void LoadTablesAnew() {
    Table = std::make_shared<AssetRefContainer_Table>(Table->Folder());
    Table->LoadFiles();
  }
  bool IsDownloading() const { return !Table->Files().Done(); }
  float GetDownloadSize() const { return Table->Files().Progress(); }  // 0 to 1
  uint64_t GetDownloadedBytes() const { return Table->Files().LoadedBytes(); }
  uint64_t GetTotalBytes() const { return Table->Files().TotalBytes(); }
};
