#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Scenes.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/framework/resources/AsyncLoadQueue.hpp"
#include "game/presentation/world/ShaderWarmup.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class GeneralConfigsAsset;
class GlobalTypeInfoAsset;
class InstantiateTemplate;
namespace engine {
class Material;
class Shader;
}  // namespace engine

// The door to the content archives: everything is loaded through it by path, at once or in the background. A path has
// three parts: a prefix, chosen by an index of the asset-paths settings, what the caller names, and an extension. What
// is missing is logged and is none. Main thread only.
class ResLoadBase : public engine::Behaviour {
public:
  static constexpr std::string_view AssetExtension = ".asset";
  static constexpr std::string_view TemplateExtension = ".template";
  static constexpr std::string_view ImageExtension = ".png";
  static constexpr std::string_view SoundExtension = ".wav";
  static constexpr std::string_view ConfigsFolder = "XFiles/";
  static constexpr std::string_view TemplatesFolder = "Templates/";

  static inline engine::Ref<ResLoadBase> _instance;

  // --- the archives: open from the start to the very end, for what they hold may have owners that live as long

  static inline AsyncLoadQueue* asyncLoadQueue = nullptr;  // of the resources
  static inline AsyncLoadQueue* bundledScenes = nullptr;
  // Ends when both are open. Without the manifest it shows the dialog that ends the game, and the archives stay closed.
  static engine::Routine LoadBuiltinAssetBundles();
  // One step of opening them; true once all are open.
  static bool AsyncLoadQueuesStartup(const std::vector<AsyncLoadQueue*>& queues);

  // --- loads at once

  static engine::Asset<engine::AssetObject> LoadBundleAsset(std::string_view path,
      std::string_view extension,
      std::int32_t resourcesIndex = 0,
      const engine::ClassInfo& type = engine::classInfo<engine::AssetObject>());
  // An Asset<T>; for engine::Transform the root of a template.
  template <class T>
  static auto LoadBundleAsset(std::string_view path, std::string_view extension, std::int32_t resourcesIndex = 0) {
    if constexpr (std::is_same_v<T, engine::Transform>)
      return loadTemplate(path, extension, resourcesIndex);
    else
      return engine::assetCast<T>(LoadBundleAsset(path, extension, resourcesIndex, engine::classInfo<T>()));
  }
  // Everything below a folder, sub-folders included; an empty extension takes all files.
  template <class T>
  static std::vector<engine::Asset<T>> LoadBundleAssetAll(
      std::string_view folder, std::string_view onlyWithExtension, std::int32_t resourcesIndex = 0) {
    std::vector<engine::Asset<T>> assets;
    for (const std::string& path : pathsBelow(folder, onlyWithExtension, resourcesIndex))
      assets.push_back(engine::assetCast<T>(loadFull(path, engine::classInfo<T>())));
    return assets;
  }

  // --- loads in the background, through the queue; `cost` is a share of its limits

  static AsyncLoadPtr LoadBundleAssetAsync(std::string_view path,
      std::string_view extension,
      std::int32_t resourcesIndex = 0,
      std::uint8_t cost = 1,
      const engine::ClassInfo* type = nullptr);
  template <class T>
  static AsyncLoadPtr LoadBundleAssetAsync(
      std::string_view path, std::string_view extension, std::int32_t resourcesIndex = 0, std::uint8_t cost = 1) {
    return LoadBundleAssetAsync(path, extension, resourcesIndex, cost, typeToLoad<T>());
  }
  static AsyncLoadPtr GetSpriteAsync(
      std::string_view imagePath, std::string_view extension, std::int32_t resourcesIndex = 0);
  template <class T>
  static std::vector<AsyncLoadPtr> LoadBundleAssetAllAsync(
      std::string_view folder, std::string_view onlyWithExtension, std::int32_t resourcesIndex = 0) {
    std::vector<AsyncLoadPtr> loads;
    for (const std::string& path : pathsBelow(folder, onlyWithExtension, resourcesIndex))
      loads.push_back(queueFull(path, 0, typeToLoad<T>()));
    return loads;
  }
  // A copy at this place of the world, made by a job in `jobQueue` or in the resource job queue.
  std::shared_ptr<InstantiateTemplate> LoadAndInstantiateTemplateToWorldPosAsync(std::string_view path,
      engine::Ref<engine::Transform> parent,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      JobQueue* jobQueue = nullptr,
      std::int32_t resourcesIndex = 0,
      std::uint8_t cost = 1);
  std::shared_ptr<InstantiateTemplate> LoadAndInstantiateTemplateToWorldPosAsync(GLOBALTYPE globalType,
      engine::Ref<engine::Transform> parent,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      JobQueue* jobQueue = nullptr,
      std::int32_t resourcesIndex = 0,
      std::uint8_t cost = 1);

  // --- paths

  static const std::string& GetBundleResourcesPath(std::int32_t index);
  // Without extension.
  static std::string GetTemplatePath(GLOBALTYPE globalType);
  // The full paths below a folder of an archive.
  static std::vector<std::string> GatherAssetPaths(
      const AsyncLoadQueue& queue, std::string_view folder, std::string_view onlyWithExtension);

  // --- scenes of the archive, by name

  static std::string GetScenePath(std::string_view name);
  static void LoadBundledScene(std::string_view name) { engine::Scenes::load(GetScenePath(name)); }
  // Its activation is held.
  static engine::SceneLoad LoadBundledSceneAsync(std::string_view name) {
    return engine::Scenes::loadAsync(GetScenePath(name));
  }

  // --- materials

  static engine::Asset<engine::Material> InstantiateMaterial(const engine::Asset<engine::Material>& material);
  static engine::Asset<engine::Material> InstantiateMaterial(const engine::Asset<engine::Shader>& shader);
  static void ChangeMaterialShaderKeepRenderQueue(
      engine::Material& material, const engine::Asset<engine::Shader>& shader);

  // The menu loads: what is missing now is not worth an error.
  static bool ExpectResourceLoadFail();

  // Loads of the same path after this start anew.
  void ClearCaches();
  // Between two scenes, when nobody keeps the root of a template any more: from now on those may be unloaded.
  virtual void ForgetTemplates();

  // Puts the server's copy of a configuration asset into the field of this name, if its revision is greater than that
  // of the asset that the game brings along. Without bytes that one comes back.
  void OverrideAsset(const std::string& assetName, std::int32_t version, const Bytes& bytes);

  void FirstUpdate();     // early in every frame
  void EndOfFrameStep();  // late in every frame

  // Chooses the player's group for experiments and applies its values to the tuning asset.
  virtual void ApplyAbTests() {}

  // --- set in the scene

  engine::Asset<GlobalTypeInfoAsset> globalTypeInfoAsset;
  engine::Asset<GeneralConfigsAsset> GeneralConfigs;          // in use
  engine::Asset<GeneralConfigsAsset> GeneralConfigsOriginal;  // what the copies for experiments are made from
  ::ShaderWarmup ShaderWarmup;

  // By field: what stood there before the server's first copy.
  std::map<std::string, engine::Asset<engine::AssetObject>> OriginalAssetsDict;
  // Small jobs that make instances, sprites and pools from what was loaded.
  JobQueue myJobQueue;

  void onCreate() override;

  FIELDS(globalTypeInfoAsset, GeneralConfigs, GeneralConfigsOriginal, ShaderWarmup)

protected:
  // After a replacement: "new version" or "reset".
  virtual void OverrideAssetNotification(std::string_view /*assetName*/, std::string_view /*result*/) {}

private:
  template <class T> static const engine::ClassInfo* typeToLoad();
  static std::vector<std::string> pathsBelow(
      std::string_view folder, std::string_view onlyWithExtension, std::int32_t resourcesIndex);
  static engine::Asset<engine::AssetObject> loadFull(const std::string& path, const engine::ClassInfo& type);
  static AsyncLoadPtr queueFull(const std::string& path, std::uint8_t cost, const engine::ClassInfo* type);
  static engine::Ref<engine::Transform> loadTemplate(
      std::string_view path, std::string_view extension, std::int32_t resourcesIndex);
  static const engine::ClassInfo& templateClass();
};

template <class T> const engine::ClassInfo* ResLoadBase::typeToLoad() {
  if constexpr (std::is_same_v<T, engine::Transform>)
    return &templateClass();
  else
    return &engine::classInfo<T>();
}
