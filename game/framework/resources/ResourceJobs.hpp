#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/framework/resources/AsyncLoad.hpp"

#include <functional>

namespace engine {
class Image;
class Material;
class SpriteRenderer;
}  // namespace engine
namespace Quennet::Base {
class ObjectPool;
}

// Jobs that wait for a load and then use its result. ResLoadBase::myJobQueue runs them. If the load has failed, an
// error is logged, and the job still ends.

// Creates a copy of a template.
class InstantiateTemplate : public JobQueue::JobBase {
public:
  using OnDoneDelegate = std::function<void(InstantiateTemplate&)>;

  // With `localPosition`, position, rotation and scale are relative to the parent, otherwise to the world.
  // `useTemplateScale` replaces `scale` by the scale of the template.
  static std::shared_ptr<InstantiateTemplate> LoadAndInstantiate(AsyncLoadPtr asyncLoad,
      engine::Ref<engine::Transform> parent,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale = engine::Vector3::one,
      bool useTemplateScale = false,
      bool localPosition = false);
  static std::shared_ptr<InstantiateTemplate> Instantiate(engine::Ref<engine::Transform> loaded,
      engine::Ref<engine::Transform> parent,
      const engine::Vector3& position,
      const engine::Quaternion& rotation,
      const engine::Vector3& scale = engine::Vector3::one,
      bool useTemplateScale = false,
      bool localPosition = false);

  AsyncLoadPtr asyncLoad;
  engine::Ref<engine::Transform> Template;
  engine::Ref<engine::Transform> instance;  // the result; null if there was no template
  engine::Ref<engine::Transform> parent;
  engine::Vector3 position;
  engine::Vector3 scale = engine::Vector3::one;
  engine::Quaternion rotation;
  bool localPosition = false;
  bool useTemplateScale = false;
  OnDoneDelegate onDone;  // called even without an instance

  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  void makeInstance();
};

// Sets the sprite of an image or a renderer.
class SpriteLoad : public JobQueue::JobBase {
public:
  // Each target may be null. `enableSceneObject` is activated when the sprite is set.
  SpriteLoad(AsyncLoadPtr asyncLoad,
      engine::Ref<engine::Image> image,
      engine::Ref<engine::SpriteRenderer> spriteRenderer = {},
      engine::Ref<engine::SceneObject> enableSceneObject = {});
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  AsyncLoadPtr asyncLoad;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::SceneObject> enableSceneObject;
};

// Sets a texture of a material.
class LoadAndSetTexture : public JobQueue::JobBase {
public:
  LoadAndSetTexture(AsyncLoadPtr asyncLoad,
      engine::Asset<engine::Material> targetMaterial,
      std::int32_t textureNameId,
      engine::Ref<engine::SceneObject> enableSceneObject = {});
  ~LoadAndSetTexture() override;
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  AsyncLoadPtr asyncLoad;
  engine::Asset<engine::Material> targetMaterial;
  std::int32_t textureNameId;
  engine::Ref<engine::SceneObject> enableSceneObject;
};

// Creates a copy of a template below a parent, unless the parent was destroyed meanwhile.
class TemplateLoad : public JobQueue::JobBase {
public:
  using TargetParameterSetter = std::function<void(engine::Ref<engine::Transform>)>;

  TemplateLoad(AsyncLoadPtr asyncLoad,
      engine::Ref<engine::Transform> parentSceneObject,
      TargetParameterSetter targetParamaterSetter = {})
      : TemplateLoad(std::move(asyncLoad), parentSceneObject, engine::Vector3::one, std::move(targetParamaterSetter)) {}
  TemplateLoad(AsyncLoadPtr asyncLoad,
      engine::Ref<engine::Transform> parentSceneObject,
      const engine::Vector3& localScale,
      TargetParameterSetter targetParamaterSetter);
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  AsyncLoadPtr asyncLoad;
  engine::Ref<engine::Transform> parentSceneObject;
  engine::Vector3 localScale;
  TargetParameterSetter targetParamaterSetter;
  bool parentWasGiven;
};

// Adds items to a pool, one per step, until `ensureItemsAvailable` are free. The pool must outlive the job.
class PopulateObjectPool : public JobQueue::JobBase {
public:
  // If `loadTemplate` is null, the job loads `templatePath` itself. `id` selects the place where unused items are kept.
  PopulateObjectPool(std::string templatePath,
      AsyncLoadPtr loadTemplate,
      Quennet::Base::ObjectPool& pool,
      engine::Ref<engine::Transform> defaultParent,
      std::int16_t ensureItemsAvailable,
      std::int32_t id,
      std::uint8_t resourcesIndex = 0);
  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  enum Step : std::uint8_t { Begin, Load, Add, End };
  UPDATE_STATUS begin();
  UPDATE_STATUS takeTemplate();
  UPDATE_STATUS addItem();

  std::string templatePath;
  AsyncLoadPtr loadTemplate;
  Quennet::Base::ObjectPool& pool;
  engine::Ref<engine::Transform> defaultParent;
  std::int16_t ensureItemsAvailable;
  std::int16_t countToAdd = 0;
  std::int32_t id;
  std::uint8_t resourcesIndex;
};
