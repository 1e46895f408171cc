// Set-up, shape and hits. LaneObjectMotion.cpp contains movement and reactions.

#include "game/level/objects/LaneObject.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/physics/Collider.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/objects/movers/MoveTowardsTarget.hpp"
#include "game/level/track/ShaderValuesSetter.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <utility>

COMPONENT(LaneObject, engine::Behaviour);

namespace {

// Returns null if the collider has another shape.
template <class Shape> Shape* colliderAs(engine::Ref<engine::Collider> collider) {
  return collider && collider->isA<Shape>() ? static_cast<Shape*>(collider.get()) : nullptr;
}

void setObjectActive(engine::Ref<engine::Transform> part, bool active) {
  if (part) part->object().setActive(active);
}

}  // namespace

// --- set-up

void LaneObject::onCreate() {
  MyTransform = transform();
  // The first distance check waits for one full interval.
  m_ReactionSpeed = ReactionSpeed;
}

// Setup must have run by now, since the update check and the swing depend on the block and the
// motion that it stores.
void LaneObject::onStart() {
  if (!CustomShape) CalculateAndSetColliderSize(MyCollider, LaneObjectWidth, LaneObjectHeight, HoleSize);
  CheckIfNeedToUpdate();
  if (motion.rotationDirection == RotationDirection::PingPong) RotateObstacleTween();
}

void LaneObject::Setup(engine::Ref<Block> block,
    std::int32_t index,
    const LaneObjectPlacement& placement,
    bool child,
    engine::Ref<LaneObject> parent) {
  MyTransform = transform();
  MyBlock = block;
  MyParentObject = parent;
  MySiblingIndex = index;
  isChild = child;

  // With ConvertSpeedToLanes the placement's speed is a blend value for the animator, so the
  // template's own direction and speed stay in force.
  if (placement.MovementDirection != ::MovementDirection::ConvertSpeedToLanes) {
    MovementDirection = placement.MovementDirection;
    MovementSpeed = placement.MovementSpeed;
  }
  propertyFlags = placement.flags;
  ReactToPlayerDist = placement.ReactToPlayedDist;
  groupCurve = placement.GroupCurve;
  motion = placement;
  // Zero means that the placement sets no angle. A template angle of 45 is then used, while a
  // placement angle of 30 would win over it.
  if (motion.maxAngle == 0) motion.maxAngle = maxAngle;

  if (placement.CannotCollide) setObjectActive(MyColliderHolder, false);
  ShadowDisabled = placement.DisableShadow;
  if (ShadowDisabled) DisableShadow();
  if (EffectAnimator) setUpAnimator(placement);
  if (!child) {
    GroupParent = true;
    // Creates empty slots that SetChild fills later. A negative count is treated as zero.
    MyChildObjects.assign(std::max(placement.ChildObjectCount, 0), {});
  }
  setUpMaterials();
}

void LaneObject::setUpAnimator(const LaneObjectPlacement& placement) {
  EffectAnimator->setSpeed(placement.AnimSpeed);
  EffectAnimator->setFloat("Offset", placement.AnimOffset);
  if (placement.MovementDirection == ::MovementDirection::ConvertSpeedToLanes)
    EffectAnimator->setFloat("Blend", placement.MovementSpeed);
  if (MyBlock && Settings::instance && Settings::instance->features()->manualUpdateLaneObjectAnimators) {
    // Keeping the state has to be set before the animator is disabled, or the parameters set above
    // could be lost. From here on the block advances the animator through its list.
    EffectAnimator->setKeepStateOnDisable(true);
    EffectAnimator->setEnabled(false);
    MyBlock->updateAnimators.push_back(EffectAnimator);
  }
  syncInRace();
}

void LaneObject::setUpMaterials() {
  if (RandomizeColorRenderer) RandomizeColor(RandomizeColorRenderer);
  const auto renderer = MyShaderValueSetter ? MyShaderValueSetter->getComponent<engine::Renderer>() : nullptr;
  if (!renderer) return;
  // The shake and light values belong to this object, so they go to an instance and not to the
  // material shared with other renderers.
  const auto material = ResLoadBase::InstantiateMaterial(renderer->sharedMaterial());
  material->enableKeyword("ANIMATED_OBJECT");
  material->setVector(engine::Graphics::propertyId("_ShakeStrength"), MyShaderValueSetter->ShakeStrength);
  material->setVector(engine::Graphics::propertyId("_ShakeFrequency"), MyShaderValueSetter->ShakeFrequency);
  material->setVector(engine::Graphics::propertyId("_AnimatedLights"), MyShaderValueSetter->AnimatedLights);
  renderer->setSharedMaterial(material);
}

void LaneObject::RandomizeColor(engine::Ref<engine::Renderer> renderer) {
  auto& palette = ResLoadBase::_instance->GeneralConfigs->ObjectRandomizeColorPalette;
  // An empty palette leaves the authored colour.
  if (!palette.empty()) renderer->material()->setColor(engine::Material::mainColor, ListExtensions::GetRandom(palette));
}

// Also accepts a child for a group that was authored without children.
void LaneObject::SetChild(std::int32_t childIndex, engine::Ref<LaneObject> child) {
  if (!GroupParent || childIndex < 0) return;
  // Index 3 in an empty group creates four slots, of which the first three are null. Readers of
  // the children must therefore expect null entries.
  if (childIndex >= std::ssize(MyChildObjects)) MyChildObjects.resize(childIndex + 1);
  MyChildObjects[childIndex] = child;
  if (child && ShadowDisabled) child->DisableShadow();
}

// Each call on a living, enabled object appends it to the block's list without looking for an
// earlier entry, so a repeated call would have it updated twice per frame. Once disabled here, the
// object ignores further calls until something enables it.
void LaneObject::CheckIfNeedToUpdate() {
  if (!enabled()) return;
  const bool lives = ObstacleEffectType != EffectType::None || approaches() ||
                     motion.MovementLoop != MovementLoop::None || motion.rotationDirection != RotationDirection::None;
  if (!lives)
    setEnabled(false);
  else if (MyBlock)
    MyBlock->updateLaneObjects.push_back(this);
}

std::string LaneObject::GetBlockDebugString() const { return MyBlock ? MyBlock->name() : "null"; }

// --- shape

float LaneObject::GetHeight(::LaneObjectHeight obstacleHeight) {
  // The enum value is the number of layers, so Ignore gives a height of zero.
  return LevelController::LayerHeight * static_cast<float>(engine::toInt(obstacleHeight));
}

void LaneObject::CalculateColliderSize(const engine::Vector3& authoredSize,
    const engine::Vector3& authoredCenter,
    std::uint8_t obstacleWidth,
    ::LaneObjectHeight obstacleHeight,
    HOLESIZE holeSize,
    engine::Vector3& size,
    engine::Vector3& center) {
  const float top = GetHeight(obstacleHeight);
  // The hole size counts half layers. With a layer height of 2, a two-layer obstacle with a
  // HalfLayer hole has a top of 4 and a gap of 1; the box is then 3 high with its centre at 2.5,
  // and so reaches from 1 to 4.
  const float gap = LevelController::LayerHeight * static_cast<float>(engine::toInt(holeSize)) / 2;
  size = {LevelController::LaneWidth * obstacleWidth * 0.9f, top - gap, authoredSize.z};
  center = {0, (top + gap) / 2, authoredCenter.z};
}

void LaneObject::CalculateAndSetColliderSize(engine::Ref<engine::Collider> collider,
    std::uint8_t obstacleWidth,
    ::LaneObjectHeight obstacleHeight,
    HOLESIZE holeSize) {
  auto* const box = colliderAs<engine::BoxCollider>(collider);
  if (!box) return;
  engine::Vector3 size, center;
  // Only the depth and the z of the centre are read from the box, and both are written back
  // unchanged, so repeating the call gives the same result.
  CalculateColliderSize(box->size(), box->center(), obstacleWidth, obstacleHeight, holeSize, size, center);
  box->setSize(size);
  box->setCenter(center);
}

engine::Vector3 LaneObject::ObstacleCenter() const {
  const auto* const box = colliderAs<engine::BoxCollider>(MyCollider);
  // Adds the local centre without transforming it, so the result differs from GetCenterPosition
  // once the object is rotated or scaled.
  return box ? box->transform().position() + box->center() : engine::Vector3();
}

engine::Vector3 LaneObject::ObstacleSize() const {
  const auto* const box = colliderAs<engine::BoxCollider>(MyCollider);
  return box ? box->size() : engine::Vector3();
}

engine::Vector3 LaneObject::GetCenterPosition() const {
  if (!MyCollider) return transform().position();
  if (const auto* const box = colliderAs<engine::BoxCollider>(MyCollider))
    return transform().transformPoint(box->center());
  if (const auto* const sphere = colliderAs<engine::SphereCollider>(MyCollider))
    return transform().transformPoint(sphere->center());
  // Other shapes offer no centre here, so the collider's own position stands in. This is exact if
  // the collider is a direct child of the object.
  return transform().transformPoint(MyCollider->transform().localPosition());
}

float LaneObject::halfDepth() const {
  if (!MyCollider) return 0;
  // The full ramp length is added to half the depth, and the front and back positions both use the
  // sum. A collider 4 deep with a ramp of 6 gives 8 in either direction.
  const float ramp = RampCollider ? GameUtil::GetBoxColliderLength(RampCollider->getComponent<engine::Collider>()) : 0;
  return MyCollider->bounds().size().z / 2 + ramp;
}

engine::Vector3 LaneObject::GetFrontPosition() const {
  return GetCenterPosition() - engine::Vector3(0, 0, halfDepth());
}
engine::Vector3 LaneObject::GetBackPosition() const { return GetCenterPosition() + engine::Vector3(0, 0, halfDepth()); }

engine::Vector3 LaneObject::GetTopPosition() const {
  // Without a collider the authored height stands in for the measured one.
  if (!MyCollider) return transform().position() + engine::Vector3(0, GetHeight(LaneObjectHeight), 0);
  const engine::Bounds bounds = MyCollider->bounds();
  return {bounds.center().x, bounds.max.y, bounds.center().z};
}

engine::Vector3 LaneObject::GetBottomPosition() const {
  return GetCenterPosition() - engine::Vector3(0, MyCollider ? MyCollider->bounds().size().y / 2 : 0, 0);
}

LAYER LaneObject::GetTopLayer() const {
  return LaneObjectHeight == ::LaneObjectHeight::OneLayer    ? LAYER::H1
         : LaneObjectHeight == ::LaneObjectHeight::TwoLayers ? LAYER::H2
                                                             : LAYER::Bottom;
}

// Without a box collider the centre is zero, so the result is the lane closest to x 0.
std::int32_t LaneObject::GetOccupiedLane() const { return LevelController::GetClosestLane(ObstacleCenter().x); }

void LaneObject::GetOccupiedLanes(std::vector<std::int32_t>& lanes) const {
  const float left = ObstacleCenter().x - (MyCollider ? MyCollider->bounds().size().x / 2 : 0);
  for (int i = 0; i < LaneObjectWidth; ++i) {
    // Samples the middle of each covered lane. The collider is slightly narrower than its lanes,
    // which shifts the samples a little: with lanes 3 wide, a one-lane obstacle at x 3 has its
    // left edge at 1.65 and is sampled at 3.15, still closest to the lane at 3.
    const std::int32_t lane =
        LevelController::GetClosestLane(left + LevelController::LaneWidth * (static_cast<float>(i) + 0.5f));
    if (std::ranges::find(lanes, lane) == lanes.end()) lanes.push_back(lane);
  }
}

engine::Vector3 LaneObject::GetCurvedChildOffset(std::int32_t childIndex, float speed) const {
  const auto curves = CurveController::Instance;
  if (!GroupParent || groupCurve == GroupCurve::None || !curves ||
      engine::toInt(groupCurve) >= curves->GroupCurves2.size())
    return {};
  const auto& row = curves->GroupCurves2[engine::toInt(groupCurve)];
  const GeneralConfigsAsset& tuning = *ResLoadBase::_instance->GeneralConfigs;
  const auto& runner = tuning.BasicRunnerSettings;
  float spacing = row.ChildSpacing * static_cast<float>(childIndex);
  // Here speed counts speed increases, not metres per second. With a base speed of 10, a maximum
  // of 20 and 5 steps, the spacing grows from 1 times at speed 0 to 2 times at speed 5.
  if (tuning.CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::CollectableCurvesScaleWithSpeed))
    spacing *= 1 + speed * (runner.MaxMovementSpeed / runner.MovementSpeed - 1) /
                       static_cast<float>(tuning.SpeedIncreaseSteps);
  // The curve is read by child index, not by distance, so scaling the spacing stretches the group
  // without changing how far each child bends.
  const float bend = row.curve.evaluate(static_cast<float>(childIndex));
  switch (groupCurve) {
    case GroupCurve::LeftOneLane:
    case GroupCurve::LeftTwoLanes: return {-bend * LevelController::LaneWidth, 0, spacing};
    case GroupCurve::RightOneLane:
    case GroupCurve::RightTwoLanes: return {bend * LevelController::LaneWidth, 0, spacing};
    // The remaining curves follow a jump, so their bend is a fraction of the jump height, where
    // the curves above count in lanes.
    default: return {0, bend * runner.JumpHeight, spacing};
  }
}

// --- kind

bool LaneObject::IsCollectable() const {
  return object().layer() == Gval::layer_Collectable || Gval::IsCollectable(ObjectType);
}

bool LaneObject::CanBeDestroyed() const {
  // The comparison relies on the order of the enum: a value inserted before FlyOff would become
  // destructible too. Ramps, triggers and the superhero collectable are excluded whatever their
  // destroy type.
  return destroyType <= LaneObjectDestroyType::FlyOff && !RampCollider &&
         ObjectType != LaneObjectType::Obstacle_Trigger && ObjectType != LaneObjectType::Collectable_SuperHero;
}

bool LaneObject::MimickingLanePart() const {
  return Tools::flagContains(propertyFlags, ObstaclePropertFlags::MimicLanePart);
}

bool LaneObject::CanSink() const {
  // The sink flag has no effect on an object that does not mimic a lane part.
  return MimickingLanePart() && Tools::flagContains(propertyFlags, ObstaclePropertFlags::CanSink);
}

bool LaneObject::IsSunken() const {
  // Looks at the graphics, not at the object's own position. With the ground at 0, graphics at
  // -0.7 do not count as sunken, but at -0.9 they do.
  return CanSink() && LaneObjectGraphics && LaneObjectGraphics->position().y < LevelController::GetGroundYPos() - 0.8f;
}

bool LaneObject::IsMovingObject() const {
  // A child counts as moving if its parent has a movement direction; a loop or rotation of the
  // parent is not considered.
  return approaches() || (MyParentObject && MyParentObject->MovementDirection != ::MovementDirection::None) ||
         motion.MovementLoop != MovementLoop::None || motion.rotationDirection != RotationDirection::None;
}

bool LaneObject::CheckFlag(LaneObjectFlags flag) const { return Tools::flagCheck(flags, flag); }

CollisionAnimType LaneObject::GetRandomCollisionAnim() const {
  return collisionAnimTypes.empty() ? CollisionAnimType::Default : ListExtensions::GetRandom(collisionAnimTypes);
}

bool LaneObject::HasCollisionAnim(CollisionAnimType type) const {
  if (collisionAnimTypes.empty()) return type == CollisionAnimType::Default;
  return std::ranges::find(collisionAnimTypes, type) != collisionAnimTypes.end();
}

// --- hits

void LaneObject::ProcessHit(const MovementController& controller) {
  if (ObstacleEffectType != EffectType::BreakMarkedSceneObject || m_triggered) return;
  // Set before any early return below, so that a second runner cannot break the same part again.
  m_triggered = true;
  setObjectActive(HidableGraphics, false);
  if (!HidableGraphics || HitEffect == ResourceNames::EffectTemplates::None) return;

  LevelController& level = *LevelController::instance;
  if (const auto effect = level.PlayEffect(HitEffect, HidableGraphics->position(), nullptr, this, 0, true)) {
    effect->transform().setRotation(HidableGraphics->localRotation());
    effect->transform().setPosition(HidableGraphics->position());
  }
  // Any runner can break the part, but only the player's hit earns likes and plays the sound.
  if (!controller.IsPlayerController) return;
  if (LikesSystem::Instance) LikesSystem::Instance->ActionPerformed(LikesSystem::ActionType::BreakWindow);
  level.PlayWindowBreakSound(true);
}

void LaneObject::EnableColliders(bool enable) {
  // If the holder is the object itself, deactivating it would switch off the whole object and end
  // the flight loop, which runs only while the object is active. The collider is then disabled by
  // its component alone.
  if (MyColliderHolder != &transform()) setObjectActive(MyColliderHolder, enable);
  setObjectActive(RampCollider, enable);
  if (MyCollider) MyCollider->setEnabled(enable);
}

void LaneObject::DisableShadow() { setObjectActive(Shadow, false); }

void LaneObject::FlyOff(bool playDestroyEffect, bool /*warnIfDouble*/) {
  if (IsFlyingOff()) return;
  if (playDestroyEffect)
    LevelController::instance->PlayEffect(
        ResourceNames::EffectTemplates::Effect_Character_Power_Boom, GetFrontPosition());
  DisableShadow();
  flyOffRoutineHandle = engine::Scheduler::shared().start(flyOff());
}

engine::Routine LaneObject::flyOff() {
  const auto level = LevelController::instance;
  const auto player = level->MainCharacterController_;
  const float playerStep = player && player->ActiveController ? player->ActiveController->Movement.z : 0;
  const float speed = engine::Time::maximumFrameTime() + 20 + 10 * playerStep;
  const auto& model =
      ResLoad::instance->GetCharacterInfo(DataHandler::instance->SelectedCharacter()).characterModelAsset;
  // Draws a random share of the speed. At a speed of 24 the object drifts up to 12 to either side,
  // rises by 36 to 48 and moves ahead by 18 to 24 per second, the last scaled by the character
  // model. No gravity is applied, so the velocity stays constant.
  const auto draw = [speed](float from, float to) { return engine::Random::range(from * speed, to * speed); };
  const engine::Vector3 velocity{draw(-0.5f, 0.5f), draw(1.5f, 2), (model ? model->hitZModifier : 1) * draw(0.75f, 1)};
  engine::Vector3 spin{draw(-1, 1) / 2, draw(-1, 1), draw(-1, 1)};
  spin *= engine::Random::range(2.0f, 10.0f);

  // Detaches the object from its block for the flight; FlyOffEnd restores the link.
  originalBlock = std::exchange(MyBlock, nullptr);
  EnableColliders(false);
  if (std::ranges::find(level->laneObjectsFlyingOff, engine::Ref(this)) == level->laneObjectsFlyingOff.end())
    level->laneObjectsFlyingOff.push_back(this);

  // Deactivating the object ends the flight early, and the clean-up below still runs.
  for (float timeLeft = 2; timeLeft > 0 && object().activeInHierarchy();) {
    transform().rotate(spin * MainBase::deltaTime);
    transform().setPosition(transform().position() + velocity * MainBase::deltaTime);
    timeLeft -= MainBase::deltaTime;
    co_await engine::nextFrame;
  }
  FlyOffEnd();
}

void LaneObject::FlyOffEnd() {
  // The routine calls this function at its end, and AboutToReturnToPool calls it in mid-flight,
  // where the kill stops the movement.
  flyOffRoutineHandle.kill();
  if (const auto level = LevelController::instance) {
    engine::Vector3 position = transform().position();
    // The object is moved far behind the player before its colliders come back on, so that it
    // cannot be hit where the flight ended.
    if (level->MainCharacterController_) position.z = level->MainCharacterController_->transform().position().z - 100;
    transform().setPosition(position);
    // Also removes the null references left by objects that were destroyed with their block while they flew.
    std::erase_if(level->laneObjectsFlyingOff, [this](engine::Ref<LaneObject> one) { return !one || one == this; });
  }
  EnableColliders(true);
  // Without a stored block the current link is kept, so a call outside a flight does not detach
  // the object.
  if (originalBlock) MyBlock = std::exchange(originalBlock, nullptr);
}

void LaneObject::PlayDestroyEffect() {
  const MainCharacterController& player = *LevelController::instance->MainCharacterController_;
  LevelController::instance->PlayEffect(ResourceNames::EffectTemplates::Effect_Character_Obstacle_Collision_01,
      transform().position(),
      player.CharacterWeapon ? player.CharacterWeapon : player.RightHand);
}

void LaneObject::ClearMoveTowards() {
  // The member is emptied first, so a nested call, for example from onDisable, finds nothing to
  // do. The local pointer keeps the mover alive until its handler returns.
  const std::shared_ptr<MoveTowardsTarget> mover = std::move(moveTowardsTarget);
  if (!mover) return;
  mover->cleaned = false;
  mover->HandleDestroyComponent();
}

void LaneObject::AboutToReturnToPool() {
  ClearMoveTowards();
  // Must come before the block is taken below, because the flight hides the block in another
  // member and this call puts it back.
  if (IsFlyingOff()) FlyOffEnd();
  const engine::Ref<Block> block = std::exchange(MyBlock, nullptr);
  // The order matters, since each exchange runs only if the test before it was false. An extra
  // collectable clears its mark and leaves with IsFirstInit untouched. For others, IsFirstInit is
  // reset for the next use, and an object that was still waiting for its first initialisation
  // leaves its slot as it is.
  if (std::exchange(isExtraCollectable, 0) || std::exchange(IsFirstInit, true) || !block) return;
  // The sibling index counts within the parent if there is one, otherwise within the block. The
  // slot is set to null and not erased, so that the indices of the other objects stay valid.
  if (const engine::Ref<LaneObject> parent = std::exchange(MyParentObject, nullptr))
    parent->SetChild(MySiblingIndex, nullptr);
  else if (MySiblingIndex >= 0 && MySiblingIndex < std::ssize(block->MyLaneObjects))
    block->MyLaneObjects[MySiblingIndex] = nullptr;
}
