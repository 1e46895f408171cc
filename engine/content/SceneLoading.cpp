/*
 * Changes scenes at the end of a frame. Requests wait in one shared list until `run` takes out
 * those that are ready and calls `change`, which loads the scene file, clears the old scene, then
 * builds and activates the new objects. `loadAsync` differs from `load` in that it starts reading
 * at once and can hold the change back, while `boot` passes by the list.
 */
#include "engine/content/SceneLoading.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Log.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/content/TextAsset.hpp"
#include "engine/content/TreeReader.hpp"
#include "engine/physics/Layers.hpp"
#include "engine/scene/Scenes.hpp"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

// The text of a scene. Its objects are created again at each load.
class SceneFile : public AssetObject {
public:
  std::shared_ptr<const JsonValue> document;
};

void loadSceneFile(const AssetFile& file, Asset<AssetObject>& made) {
  const Asset<SceneFile> scene = createAsset<SceneFile>();
  scene->document = file.document();
  made = scene;
  if (!ContentCheck::strict) return;
  // The packer creates the objects once, to check everything in the file.
  TreeReader reader(ContentReferences::homeOf(file), ObjectMaker::Place::Template);
  for (SceneObject* root : reader.readScene(*scene->document)) destroyNow(Ref<SceneObject>(root));
}

ASSET(SceneFile, AssetObject);
ASSET_LOADER(".scene", SceneFile, loadSceneFile);

}  // namespace

// One request, shared by the waiting list and the caller's handle, so it goes on if the handle is
// dropped. A path that is not found leaves `file` empty and is reported only when the change is
// due.
struct SceneLoad::State {
  std::string path;
  ContentFile file;
  AssetLoad load;  // empty: the file is read when the scene changes
  bool allowed = true;
  bool done = false;

  explicit State(std::string_view scene) : path(scene), file(ContentFile::find(scene, classInfo<SceneFile>())) {}

  bool isReady() const { return allowed && (!load || load.done()); }
  // Returns false if there is no such scene. The old one stays then.
  bool change() {
    // Set before the outcome is known, so a request for a scene that does not exist also counts as
    // done.
    done = true;
    const auto scene =
        file ? assetCast<SceneFile>(file.home->load(file.entry, classInfo<SceneFile>())) : Asset<SceneFile>();
    if (!scene) return false;
    // The old scene goes only after the new file has loaded. A JsonError from here on is reported,
    // but the result is still true because the old scene is gone.
    ObjectMaker::clearScene();
    try {
      TreeReader reader(file.home.get(), ObjectMaker::Place::Scene);
      ObjectMaker::activate(reader.readScene(*scene->document));
    } catch (const JsonError& error) {
      ContentCheck::problem(file.path(), error.what());
    }
    return true;
  }
};

namespace {

std::vector<std::shared_ptr<SceneLoad::State>>& waitingLoads() {
  // The list is never destroyed, so it can still be used while static objects are destroyed at
  // exit.
  static auto& loads = *new std::vector<std::shared_ptr<SceneLoad::State>>;
  return loads;
}

}  // namespace

void Scenes::load(std::string_view path) { waitingLoads().push_back(std::make_shared<SceneLoad::State>(path)); }

SceneLoad Scenes::loadAsync(std::string_view path, bool holdActivation) {
  SceneLoad load;
  load.state_ = std::make_shared<SceneLoad::State>(path);
  load.state_->load = Archive::Contents::startLoad(load.state_->file, classInfo<SceneFile>());
  load.state_->allowed = !holdActivation;
  waitingLoads().push_back(load.state_);
  return load;
}

// Reading counts for 0.9 of the whole: half read gives 0.45, and a held scene stays below 1 until
// the change is made.
float SceneLoad::progress() const { return done() ? 1.0f : 0.9f * state_->load.progress(); }
bool SceneLoad::done() const { return !state_ || state_->done; }
void SceneLoad::allowActivation() {
  if (state_) state_->allowed = true;
}

void SceneLoading::openBuiltin() {
  Archive::Contents::openBuiltin(System::packagedDataFolder() / "builtin");
  const auto names = Builtin::load<TextAsset>("layers");
  if (!names) return;
  // The member's name is the layer's name and its value the number: "Water": 4 names layer 4.
  for (const JsonValue& layer : parseJson(names->text).items) Layers::set(readJsonAs<int>(layer), layer.name);
}

void SceneLoading::boot(std::string_view scene) {
  if (!SceneLoad::State(scene).change())
    throw std::runtime_error("There is no scene \"" + std::string(scene) + "\" in the content.");
}

void SceneLoading::run() {
  // A new scene may ask for the next one. That change comes a frame later.
  std::vector<std::shared_ptr<SceneLoad::State>> ready;
  auto& waiting = waitingLoads();
  std::copy_if(waiting.begin(), waiting.end(), std::back_inserter(ready), [](auto& load) { return load->isReady(); });
  // Ready loads leave the list before any change runs, because new objects may add to it. If
  // several are ready, they run in the order of the requests and the last scene remains.
  std::erase_if(waiting, [&ready](auto& load) { return std::find(ready.begin(), ready.end(), load) != ready.end(); });
  for (const auto& load : ready)
    if (!load->change()) logError("There is no scene \"" + load->path + "\" in the content.");
}

}  // namespace engine
