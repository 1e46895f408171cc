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

// Access to the content archives: loads everything by path, either synchronously or in the background. A path consists
// of a prefix, which an index in GeneralAssetsSettings selects, the given path, and an extension. If something is
// missing, an error is logged and the result is null. Main thread only.
class ResLoadBase : public engine::Behaviour {
public:
  static constexpr std::string_view AssetExtension = ".asset";
  static constexpr std::string_view TemplateExtension = ".template";
  static constexpr std::string_view ImageExtension = ".png";
  static constexpr std::string_view SoundExtension = ".wav";
  static constexpr std::string_view ConfigsFolder = "XFiles/";
  static constexpr std::string_view TemplatesFolder = "Templates/";

  static inline engine::Ref<ResLoadBase> _instance;

  // --- the archives; never closed, because some of their assets are in use until the program ends

  static inline AsyncLoadQueue* asyncLoadQueue = nullptr;  // for the resources
  static inline AsyncLoadQueue* bundledScenes = nullptr;
  // Ends when both archives are open. Without the manifest, shows the dialog that ends the game and opens no archive.
  static engine::Routine LoadBuiltinAssetBundles();
  // Does one step of opening the archives. Returns true when all are open.
  static bool AsyncLoadQueuesStartup(const std::vector<AsyncLoadQueue*>& queues);

  // --- synchronous loads

  static engine::Asset<engine::AssetObject> LoadBundleAsset(std::string_view path,
      std::string_view extension,
      std::int32_t resourcesIndex = 0,
      const engine::ClassInfo& type = engine::classInfo<engine::AssetObject>());
  // Returns an Asset<T>; if T is engine::Transform, the root of a template.
  template <class T>
  static auto LoadBundleAsset(std::string_view path, std::string_view extension, std::int32_t resourcesIndex = 0) {
    if constexpr (std::is_same_v<T, engine::Transform>)
      return loadTemplate(path, extension, resourcesIndex);
    else
      return engine::assetCast<T>(LoadBundleAsset(path, extension, resourcesIndex, engine::classInfo<T>()));
  }
  // Loads all files in a folder and its sub-folders. An empty extension stands for every extension.
  template <class T>
  static std::vector<engine::Asset<T>> LoadBundleAssetAll(
      std::string_view folder, std::string_view onlyWithExtension, std::int32_t resourcesIndex = 0) {
    std::vector<engine::Asset<T>> assets;
    for (const std::string& path : pathsBelow(folder, onlyWithExtension, resourcesIndex))
      assets.push_back(engine::assetCast<T>(loadFull(path, engine::classInfo<T>())));
    return assets;
  }

  // --- loads in the background, through a queue; `cost` counts towards the limits of the queue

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
  // Creates a copy of a template at this position in the world. A job in `jobQueue` does this, or in `myJobQueue` if
  // that is null.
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
  // Returns the path without its extension.
  static std::string GetTemplatePath(GLOBALTYPE globalType);
  // Returns the full paths of all files in a folder of an archive, and in its sub-folders.
  static std::vector<std::string> GatherAssetPaths(
      const AsyncLoadQueue& queue, std::string_view folder, std::string_view onlyWithExtension);

  // --- scenes of the archive, by name

  static std::string GetScenePath(std::string_view name);
  static void LoadBundledScene(std::string_view name) { engine::Scenes::load(GetScenePath(name)); }
  // The scene is not activated when it has loaded.
  static engine::SceneLoad LoadBundledSceneAsync(std::string_view name) {
    return engine::Scenes::loadAsync(GetScenePath(name));
  }

  // --- materials

  static engine::Asset<engine::Material> InstantiateMaterial(const engine::Asset<engine::Material>& material);
  static engine::Asset<engine::Material> InstantiateMaterial(const engine::Asset<engine::Shader>& shader);
  static void ChangeMaterialShaderKeepRenderQueue(
      engine::Material& material, const engine::Asset<engine::Shader>& shader);

  // True while the menu is loading. Missing assets are not logged as errors then.
  static bool ExpectResourceLoadFail();

  // Afterwards a request for a path starts a new load.
  void ClearCaches();
  // Allows templates to be unloaded whose roots were handed out. Call it between two scenes, when no code uses such a
  // root.
  virtual void ForgetTemplates();

  // Replaces the configuration asset in the field `assetName` by the server's copy, if its revision is greater than
  // that of the shipped asset. Without bytes, restores the shipped asset.
  void OverrideAsset(const std::string& assetName, std::int32_t version, const Bytes& bytes);

  void FirstUpdate();     // call it early in every frame
  void EndOfFrameStep();  // call it late in every frame

  // Selects the player's group in the A/B tests, and applies its values to the tuning asset.
  virtual void ApplyAbTests() {}

  // --- set in the scene

  engine::Asset<GlobalTypeInfoAsset> globalTypeInfoAsset;
  engine::Asset<GeneralConfigsAsset> GeneralConfigs;          // the values in use
  engine::Asset<GeneralConfigsAsset> GeneralConfigsOriginal;  // source of the copies for A/B tests
  ::ShaderWarmup ShaderWarmup;

  // The shipped assets that copies from the server have replaced, by the name of the field.
  std::map<std::string, engine::Asset<engine::AssetObject>> OriginalAssetsDict;
  // Runs small jobs that create instances, sprites and pools from loaded assets.
  JobQueue myJobQueue;

  void onCreate() override;

  FIELDS(globalTypeInfoAsset, GeneralConfigs, GeneralConfigsOriginal, ShaderWarmup)

protected:
  // Called after a replacement; `result` is "new version" or "reset".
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
