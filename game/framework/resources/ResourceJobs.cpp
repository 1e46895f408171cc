/*
 * Turns finished loads into instances, sprites, textures and pool items. A queue calls Update on a
 * job repeatedly: while the load is not done, Update returns AsyncLoad and changes nothing; a
 * later call uses the result and returns Done. Optional targets such as an image are tested only
 * then, because they may have been destroyed during the load. PopulateObjectPool alone spreads its
 * work over several calls after the load, and keeps its place in State and Index.
 */
#include "game/framework/resources/ResourceJobs.hpp"

#include "engine/graphics/Material.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/graphics/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

using engine::Ref;
using engine::SceneObject;
using engine::Transform;
using engine::Vector3;
using Status = JobQueue::JobBase::UPDATE_STATUS;

// --- InstantiateTemplate

std::shared_ptr<InstantiateTemplate> InstantiateTemplate::LoadAndInstantiate(AsyncLoadPtr asyncLoad,
    Ref<Transform> parent,
    const Vector3& position,
    const engine::Quaternion& rotation,
    const Vector3& scale,
    bool useTemplateScale,
    bool localPosition) {
  // The empty template is filled in by Update when the load ends. Creating the job does not queue
  // it; the caller has to do that.
  const auto job = Instantiate({}, parent, position, rotation, scale, useTemplateScale, localPosition);
  job->asyncLoad = std::move(asyncLoad);
  return job;
}

std::shared_ptr<InstantiateTemplate> InstantiateTemplate::Instantiate(Ref<Transform> loaded,
    Ref<Transform> parent,
    const Vector3& position,
    const engine::Quaternion& rotation,
    const Vector3& scale,
    bool useTemplateScale,
    bool localPosition) {
  const auto job = std::make_shared<InstantiateTemplate>();
  job->Template = loaded;
  job->parent = parent;
  job->position = position;
  job->rotation = rotation;
  job->scale = scale;
  job->useTemplateScale = useTemplateScale;
  job->localPosition = localPosition;
  return job;
}

Status InstantiateTemplate::Update(JobQueue*) {
  // A job from Instantiate has no load, so it goes straight to its template and ends in the first
  // call.
  if (asyncLoad) {
    if (!asyncLoad->isDone()) return Status::AsyncLoad;
    Template = asyncLoad->transform();
  }
  if (Template)
    makeInstance();
  else if (!ResLoadBase::ExpectResourceLoadFail())
    Log::WriteError("Template not found" + (asyncLoad ? " '" + asyncLoad->path + "'" : std::string()));
  // Runs after the instance is complete, so the callback can read or change it through the job,
  // but must test `instance` first.
  if (onDone) onDone(*this);
  return Status::Done;
}

void InstantiateTemplate::makeInstance() {
  if (useTemplateScale) scale = Template->localScale();
  if (localPosition) {
    instance = engine::instantiate(Template->object(), parent)->transform();
    instance->setLocalPosition(position);
    instance->setLocalRotation(rotation);
    instance->setLocalScale(scale);
  } else {
    instance = engine::instantiate(Template->object(), engine::Placement{position, rotation}, parent)->transform();
    // setLocalScale expects a value relative to the parent, so the wanted world scale is
    // converted: below an unrotated parent of scale 2, a scale of 1 becomes 0.5.
    instance->setLocalScale(parent ? parent->inverseTransformVector(scale) : scale);
  }
}

// --- SpriteLoad

SpriteLoad::SpriteLoad(AsyncLoadPtr asyncLoad,
    Ref<engine::Image> image,
    Ref<engine::SpriteRenderer> spriteRenderer,
    Ref<SceneObject> enableSceneObject)
    : asyncLoad(std::move(asyncLoad)),
      image(image),
      spriteRenderer(spriteRenderer),
      enableSceneObject(enableSceneObject) {}

Status SpriteLoad::Update(JobQueue*) {
  if (!asyncLoad->isDone()) return Status::AsyncLoad;
  const auto sprite = asyncLoad->get<engine::Sprite>();
  if (image) image->setSprite(sprite);
  if (spriteRenderer) spriteRenderer->setSprite(sprite);
  // Comes last, so that the object does not appear with its previous sprite.
  if (enableSceneObject) enableSceneObject->setActive(true);
  return Status::Done;
}

// --- LoadAndSetTexture

LoadAndSetTexture::LoadAndSetTexture(AsyncLoadPtr asyncLoad,
    engine::Asset<engine::Material> targetMaterial,
    std::int32_t textureNameId,
    Ref<SceneObject> enableSceneObject)
    : asyncLoad(std::move(asyncLoad)),
      targetMaterial(std::move(targetMaterial)),
      textureNameId(textureNameId),
      enableSceneObject(enableSceneObject) {}
LoadAndSetTexture::~LoadAndSetTexture() = default;

Status LoadAndSetTexture::Update(JobQueue*) {
  if (!asyncLoad->isDone()) return Status::AsyncLoad;
  // A missing texture is no error while the menu loads. Either way the job goes on and activates
  // the object.
  if (!asyncLoad->asset && !ResLoadBase::ExpectResourceLoadFail())
    Log::WriteError("Texture not found " + asyncLoad->path);
  if (targetMaterial) targetMaterial->setTexture(textureNameId, asyncLoad->get<engine::Texture>());
  if (enableSceneObject) enableSceneObject->setActive(true);
  return Status::Done;
}

// --- TemplateLoad

TemplateLoad::TemplateLoad(AsyncLoadPtr asyncLoad,
    Ref<Transform> parentSceneObject,
    const Vector3& localScale,
    TargetParameterSetter targetParamaterSetter)
    : asyncLoad(std::move(asyncLoad)),
      parentSceneObject(parentSceneObject),
      localScale(localScale),
      targetParamaterSetter(std::move(targetParamaterSetter)),
      parentWasGiven(parentSceneObject) {}

Status TemplateLoad::Update(JobQueue*) {
  if (!asyncLoad->isDone()) return Status::AsyncLoad;
  const auto loaded = asyncLoad->transform();
  if (!loaded) {
    Log::WriteError("Template not found " + asyncLoad->path);
    return Status::Done;
  }
  // A reference to a destroyed parent reads as null, like one that was never given.
  // `parentWasGiven`, recorded in the constructor, tells them apart; otherwise the copy would be
  // created without a parent.
  if (parentWasGiven && !parentSceneObject) return Status::Done;
  const Ref<Transform> instance = engine::instantiate(loaded->object(), parentSceneObject)->transform();
  instance->setLocalScale(localScale);
  if (targetParamaterSetter) targetParamaterSetter(instance);
  return Status::Done;
}

// --- PopulateObjectPool

PopulateObjectPool::PopulateObjectPool(std::string templatePath,
    AsyncLoadPtr loadTemplate,
    ObjectPool& pool,
    Ref<Transform> defaultParent,
    std::int16_t ensureItemsAvailable,
    std::int32_t id,
    std::uint8_t resourcesIndex)
    : templatePath(std::move(templatePath)),
      loadTemplate(std::move(loadTemplate)),
      pool(pool),
      defaultParent(defaultParent),
      ensureItemsAvailable(ensureItemsAvailable),
      id(id),
      resourcesIndex(resourcesIndex) {}

// The steps run from Begin through Load and Add to End; Begin skips Load if the pool already has a
// template.
Status PopulateObjectPool::Update(JobQueue*) {
  switch (State) {
    case Begin: return begin();
    case Load: return takeTemplate();
    case Add: return addItem();
    default: return Status::Done;
  }
}

Status PopulateObjectPool::begin() {
  if (pool.TemplateSet) {
    // Only the shortfall is added: with 10 wanted and 7 available, 3. Zero or less leaves nothing
    // to do.
    countToAdd = static_cast<std::int16_t>(ensureItemsAvailable - pool.CountAvailable());
    if (countToAdd <= 0) return Status::Done;
    State = Add;
    return addItem();
  }
  countToAdd = ensureItemsAvailable;
  // A load supplied by the caller also supplies the path, which from here on serves only the error
  // message.
  if (loadTemplate)
    templatePath = loadTemplate->path;
  else
    loadTemplate =
        ResLoadBase::LoadBundleAssetAsync<Transform>(templatePath, ResLoadBase::TemplateExtension, resourcesIndex, 1);
  State = Load;
  return Status::CallAgain;
}

Status PopulateObjectPool::takeTemplate() {
  if (!loadTemplate->isDone()) return Status::AsyncLoad;
  const auto loaded = loadTemplate->transform();
  if (!loaded) {
    Log::WriteError("Template not found " + templatePath);
    return Status::Done;
  }
  pool.SetTemplate(loaded);
  pool.DefaultParent = defaultParent;
  // Each id gets its own place along z, 10 apart: id 0 lies at -10, id 2 at -30.
  pool.DefaultPosition = {-60, 0, -10 - 10 * static_cast<float>(id)};
  pool.DefaultPositionOffsetPerItem = {0, 2, 0};
  State = Add;
  return Index < countToAdd ? Status::CallAgain : Status::Done;
}

Status PopulateObjectPool::addItem() {
  pool.AddItemToPool(true);
  // One item per call spreads the cost of creating them. With 3 to add, the first two calls return
  // CallAgain and the third returns Done.
  if (++Index < countToAdd) return Status::CallAgain;
  State = End;
  return Status::Done;
}
