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

// Jobs that wait for a load and then make something of it; ResLoadBase::myJobQueue runs them. What could not be loaded
// is logged, and the job is done all the same.

// A copy of a template.
class InstantiateTemplate : public JobQueue::JobBase {
public:
  using OnDoneDelegate = std::function<void(InstantiateTemplate&)>;

  // Position and rotation are the parent's with `localPosition`, else the world's, as is the scale then.
  // useTemplateScale: the template's own in place of `scale`.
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
  engine::Ref<engine::Transform> instance;  // the result; none when there was no template
  engine::Ref<engine::Transform> parent;
  engine::Vector3 position;
  engine::Vector3 scale = engine::Vector3::one;
  engine::Quaternion rotation;
  bool localPosition = false;
  bool useTemplateScale = false;
  OnDoneDelegate onDone;  // also without an instance

  UPDATE_STATUS Update(JobQueue* queue) override;

private:
  void makeInstance();
};

// Shows a sprite.
class SpriteLoad : public JobQueue::JobBase {
public:
  // Each target may be none; the object is activated then.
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

// Gives a material a texture.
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

// A copy of a template below a parent, unless that is gone meanwhile.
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

// Fills a pool until it has so many free items, one in each step. The pool must outlive the job.
class PopulateObjectPool : public JobQueue::JobBase {
public:
  // Without a load it loads `templatePath` itself. The items stand in a column of their own for each `id`.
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
