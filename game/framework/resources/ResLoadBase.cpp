/*
 * Loads assets from bundle archives by path, either at once or through a queue, and replaces
 * configuration assets with copies from the server. LoadBuiltinAssetBundles comes first: it
 * creates one queue for resources and one for scenes, then waits until the archives are open.
 * Later loads build a full path from an indexed root folder, a relative path and an extension.
 * Queued loads advance in the two per-frame steps, and jobs that instantiate templates run after
 * the loads in FirstUpdate. Template roots are handed out as loans, which all end together.
 */
#include "game/framework/resources/ResLoadBase.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Template.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/framework/resources/TemplateLoans.hpp"
#include "game/level/objects/GlobalTypeInfoAsset.hpp"
#include "game/util/text/Joined.hpp"

#include <algorithm>
#include <utility>

using engine::Asset;
using engine::AssetObject;
using engine::Ref;
using engine::Transform;

COMPONENT(ResLoadBase, engine::Behaviour);

// The static GetTemplatePath reads _instance, so it can be used only after this has run. The
// object has to outlive scene changes because it owns the queues.
void ResLoadBase::onCreate() {
  _instance = this;
  engine::keepAcrossScenes(&object());
}

void ResLoadBase::FirstUpdate() {
  // The queue does not exist until LoadBuiltinAssetBundles has started, while frames may already
  // be running. Loads are stepped before the jobs that depend on them.
  if (asyncLoadQueue) asyncLoadQueue->FrameStep();
  myJobQueue.Update(0.005f);
}

void ResLoadBase::EndOfFrameStep() {
  if (asyncLoadQueue) asyncLoadQueue->EndOfFrameStep();
}

void ResLoadBase::ClearCaches() {
  if (asyncLoadQueue) asyncLoadQueue->ClearCache();
}

void ResLoadBase::ForgetTemplates() { TemplateLoans::endAll(); }

bool ResLoadBase::ExpectResourceLoadFail() { return MainBase::instance && MainBase::instance->menuIsLoading; }

// --- the archives

engine::Routine ResLoadBase::LoadBuiltinAssetBundles() {
  TemplateLoans::endAll();  // templates from before a soft restart
  // The new queue is in place before the old one is deleted, so the member does not point to a
  // deleted queue. On the first start the old pointer is null and the delete does nothing.
  delete std::exchange(asyncLoadQueue, new AsyncLoadQueue("bundleresources"));
  delete std::exchange(bundledScenes, new AsyncLoadQueue("bundlescenes"));

  const std::filesystem::path folder = engine::System::packagedDataFolder();
  // The manifest is named after its own folder: for a folder "data/bundles" the file is
  // "data/bundles/bundles". The folder path must not end with a separator, or filename() would be
  // empty.
  const std::filesystem::path manifestFile = folder / folder.filename();
  const engine::ArchiveRequest request = engine::Archive::openAsync(manifestFile);
  while (!request.done()) co_await engine::nextFrame;
  const auto manifest = request.archive();
  if (!manifest) {
    Log::WriteError("Could not load asset bundle " + manifestFile.string());
    MainBase::instance->ShowStorageFailed();
    co_return;
  }

  std::vector<AsyncLoadQueue*> queues;
  for (const auto& listed : manifest->listed()) {
    // Only the beginning of the name has to match, so a listed name may carry a suffix after the
    // queue's name.
    AsyncLoadQueue* const queue = listed.name.starts_with(asyncLoadQueue->bundleName)  ? asyncLoadQueue
                                  : listed.name.starts_with(bundledScenes->bundleName) ? bundledScenes
                                                                                       : nullptr;
    if (!queue) {
      Log::WriteError("unhandled asset bundle " + listed.name);
      continue;
    }
    // Hash and cache state are set before the queue joins the list, so they are known when Startup
    // first runs.
    queue->bundleHash = listed.hash;
    queue->cached = engine::Archive::isCached(listed.name, listed.hash);
    queues.push_back(queue);
  }
  while (!AsyncLoadQueuesStartup(queues)) co_await engine::nextFrame;
}

// This is called once per frame until it returns true, so Startup runs repeatedly, even on a queue
// whose archive is already open. An empty list counts as finished.
bool ResLoadBase::AsyncLoadQueuesStartup(const std::vector<AsyncLoadQueue*>& queues) {
  for (AsyncLoadQueue* const queue : queues) queue->Startup();
  return std::all_of(
      queues.begin(), queues.end(), [](const AsyncLoadQueue* queue) { return queue->myBundle != nullptr; });
}

// --- paths

const std::string& ResLoadBase::GetBundleResourcesPath(std::int32_t index) {
  return SettingsBase::_instance->generalAssetsSettings->GetBundleResourcesPath(index);
}

// The path has no extension; the loading methods add it. Group and type names are part of the
// path, so template files and their folders must be named to match.
std::string ResLoadBase::GetTemplatePath(GLOBALTYPE globalType) {
  const GlobalTypeGroup group = _instance->globalTypeInfoAsset->getGlobalTypeGroup(globalType);
  return joined(TemplatesFolder, engine::nameOf(group), "/", engine::nameOf(globalType));
}

std::string ResLoadBase::GetScenePath(std::string_view name) {
  return joined("Assets/Project_Assets/BundleScenes/", name, ".scene");
}

// Call this only once the queue's archive is open. Folder and extension are put in lower case
// because the comparison is case-sensitive and expects lower-case names in the archive.
std::vector<std::string> ResLoadBase::GatherAssetPaths(
    const AsyncLoadQueue& queue, std::string_view folder, std::string_view onlyWithExtension) {
  std::string beginning = engine::lowerCase(folder);
  // Without the closing slash, "maps/city" would also match "maps/cityhall/a.png".
  if (!beginning.ends_with('/')) beginning += '/';
  const std::string ending = engine::lowerCase(onlyWithExtension);
  std::vector<std::string> paths;
  // Paths in subfolders count too. The last part of a path must contain a dot, so with an empty
  // extension filter every file that has some extension is returned.
  for (const std::string& path : queue.myBundle->names())
    if (path.starts_with(beginning) && path.ends_with(ending) && path.find('.', path.rfind('/')) != std::string::npos)
      paths.push_back(path);
  return paths;
}

std::vector<std::string> ResLoadBase::pathsBelow(
    std::string_view folder, std::string_view onlyWithExtension, std::int32_t resourcesIndex) {
  return GatherAssetPaths(*asyncLoadQueue, joined(GetBundleResourcesPath(resourcesIndex), folder), onlyWithExtension);
}

// --- loads

Asset<AssetObject> ResLoadBase::loadFull(const std::string& path, const engine::ClassInfo& type) {
  const bool open = asyncLoadQueue && asyncLoadQueue->myBundle;  // false until start-up has opened the archive
  const auto asset = open ? asyncLoadQueue->myBundle->load(path, type) : nullptr;
  // An archive that is not open yet and a path it does not contain end the same way: one logged
  // error and a null result.
  if (!asset) Log::WriteError("asset not found " + path);
  return asset;
}

Asset<AssetObject> ResLoadBase::LoadBundleAsset(
    std::string_view path, std::string_view extension, std::int32_t resourcesIndex, const engine::ClassInfo& type) {
  return loadFull(joined(GetBundleResourcesPath(resourcesIndex), path, extension), type);
}

const engine::ClassInfo& ResLoadBase::templateClass() { return engine::classInfo<engine::Template>(); }

// The root is only lent. ForgetTemplates and a new run of LoadBuiltinAssetBundles end all loans,
// so don't keep the reference beyond either.
Ref<Transform> ResLoadBase::loadTemplate(
    std::string_view path, std::string_view extension, std::int32_t resourcesIndex) {
  return TemplateLoans::lendRoot(LoadBundleAsset<engine::Template>(path, extension, resourcesIndex));
}

AsyncLoadPtr ResLoadBase::queueFull(const std::string& path, std::uint8_t cost, const engine::ClassInfo* type) {
  // The queue must exist by now; unlike loadFull, this has no fallback to null. Without a type,
  // the load keeps the one it already has.
  const AsyncLoadPtr load = asyncLoadQueue->GetAsyncLoad(path, cost, true);
  if (type) load->typeOverride = type;
  return load;
}

AsyncLoadPtr ResLoadBase::LoadBundleAssetAsync(std::string_view path,
    std::string_view extension,
    std::int32_t resourcesIndex,
    std::uint8_t cost,
    const engine::ClassInfo* type) {
  return queueFull(joined(GetBundleResourcesPath(resourcesIndex), path, extension), cost, type);
}

AsyncLoadPtr ResLoadBase::GetSpriteAsync(
    std::string_view imagePath, std::string_view extension, std::int32_t resourcesIndex) {
  return LoadBundleAssetAsync<engine::Sprite>(imagePath, extension, resourcesIndex, 1);
}

std::shared_ptr<InstantiateTemplate> ResLoadBase::LoadAndInstantiateTemplateToWorldPosAsync(std::string_view path,
    Ref<Transform> parent,
    const engine::Vector3& position,
    const engine::Quaternion& rotation,
    JobQueue* jobQueue,
    std::int32_t resourcesIndex,
    std::uint8_t cost) {
  // The job holds the queued load and is returned at once, before anything is instantiated.
  // Callers that pass their own job queue must update it themselves, since FirstUpdate advances
  // only myJobQueue.
  const auto job = InstantiateTemplate::LoadAndInstantiate(
      LoadBundleAssetAsync<Transform>(path, TemplateExtension, resourcesIndex, cost), parent, position, rotation);
  (jobQueue ? *jobQueue : myJobQueue).AddToQueue(job);
  return job;
}

std::shared_ptr<InstantiateTemplate> ResLoadBase::LoadAndInstantiateTemplateToWorldPosAsync(GLOBALTYPE globalType,
    Ref<Transform> parent,
    const engine::Vector3& position,
    const engine::Quaternion& rotation,
    JobQueue* jobQueue,
    std::int32_t resourcesIndex,
    std::uint8_t cost) {
  return LoadAndInstantiateTemplateToWorldPosAsync(
      GetTemplatePath(globalType), parent, position, rotation, jobQueue, resourcesIndex, cost);
}

// --- materials

Asset<engine::Material> ResLoadBase::InstantiateMaterial(const Asset<engine::Material>& material) {
  return material->copy();
}

Asset<engine::Material> ResLoadBase::InstantiateMaterial(const Asset<engine::Shader>& shader) {
  const auto material = engine::Material::create(shader);
  material->setName(material->name() + "(Manual Instance)");
  return material;
}

void ResLoadBase::ChangeMaterialShaderKeepRenderQueue(engine::Material& material, const Asset<engine::Shader>& shader) {
  // The render queue is read before the change and written back after it, because setting a shader
  // may replace it. A material at 3100 stays at 3100.
  const int queue = material.renderQueue();
  material.setShader(shader);
  material.setRenderQueue(queue);
}

// --- copies from the server

void ResLoadBase::OverrideAsset(const std::string& assetName, std::int32_t version, const Bytes& bytes) {
  // Only configuration assets can be replaced.
  const auto findField = [this](const std::string& name) -> const engine::FieldInfo* {
    // The search uses the registered record of the class, so a field that is not registered there
    // cannot be replaced.
    const engine::FieldInfo* const field = classInfo().record().find(name);
    const bool isConfig = field && field->value->kind == engine::ValueKind::Asset &&
                          field->value->target().derivesFrom(engine::classInfo<engine::ConfigAsset>());
    if (!isConfig) Log::WriteError("property not found " + name);
    return isConfig ? field : nullptr;
  };
  const auto valueOf = [this](const engine::FieldInfo& field) {
    // The offset counts from the engine::Object part, so the cast to that base must come before
    // the cast to bytes.
    return reinterpret_cast<char*>(static_cast<engine::Object*>(this)) + field.offset;
  };

  const engine::FieldInfo* const field = findField(assetName);
  if (!field) return;
  // The field's asset is remembered only on the first call for a name. Later the field may hold an
  // override, which must not pass for the shipped asset.
  const auto [known, isNew] = OriginalAssetsDict.try_emplace(assetName);
  const Asset<AssetObject>& shipped = known->second;
  if (isNew) known->second = static_cast<AssetObject*>(field->value->getTarget(valueOf(*field)));

  // Missing or empty bytes, or a type that cannot be deserialized, leave this choice in place and
  // so restore the shipped asset.
  Asset<AssetObject> chosen = shipped;
  std::string_view result = "reset";
  const engine::ClassInfo& type = field->value->target();
  if (bytes && !bytes->empty() && type.derivesFrom(engine::classInfo<SerializedConfigAsset>())) {
    const auto copy = engine::assetCast<SerializedConfigAsset>(engine::createAsset(type));
    // If reading fails, the field keeps what it holds, including an earlier override.
    if (!copy->Deserialize(version, bytes)) return;
    const auto original = engine::assetCast<SerializedConfigAsset>(shipped);
    copy->setName("override " + (original ? original->name() : assetName));
    // The comparison is with the shipped asset, not with the current override. If the shipped one
    // has Changed 20, copies with 19 or 20 are ignored and 21 goes on to the next check.
    if (original && copy->Changed <= original->Changed) return;
    // The copy is stored and used at every start, so a bad one would make the game unusable.
    if (const std::string_view field = original ? copy->MissingField(*original) : ""; !field.empty())
      return Log::WriteError(joined(copy->name(), " has no usable ", field));
    chosen = copy;
    result = "new version";
  }
  // This happens on a reset when the field was empty at the first call; the field is then left
  // alone.
  if (!chosen) return Log::WriteError("no original asset found " + assetName);
  // The notification comes before the assignment, so while it runs the field still holds the
  // previous asset.
  OverrideAssetNotification(assetName, result);
  field->value->setTarget(valueOf(*field), chosen.get());
  if (const engine::FieldInfo* const base = findField(assetName + "Original"))
    base->value->setTarget(valueOf(*base), chosen.get());
}
