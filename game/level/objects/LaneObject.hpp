#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/Tween.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/objects/CollisionAnimType.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/level/objects/LaneObjectFlags.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/objects/MovementDirection.hpp"
#include "game/level/objects/PowerupSpawnGroup.hpp"
#include "game/level/track/Lane.hpp"
#include "game/presentation/audio/AudioClips.hpp"

#include <memory>
#include <string>
#include <vector>

class Block;
class MovementController;
class MoveTowardsTarget;
class ShaderValuesSetter;
struct LaneObjectPlacement;
namespace engine {
class Animator;
class Renderer;
}  // namespace engine

// The first two can be destroyed.
ENUM(LaneObjectDestroyType, std::int8_t, Default, FlyOff, Disappear, Indestructible, Fall)
ENUM(LaneObjectHeight, std::uint8_t, Ignore, OneLayer, TwoLayers)
// The gap below an obstacle.
ENUM(HOLESIZE, std::uint8_t, NoHole, HalfLayer, OneLayer)

// How a lane object reacts when the player comes near; the last one: when a runner hits it.
// clang-format off
ENUM(EffectType, std::uint8_t,
     None, ParticleEffect, Animation, ParticleEffectAndAnimation, AnimationAndParticleEffect,
     AnimationParticleAnimation, AnimationIdle, AnimationIdleAndReact, AnimationIdleAndParticleEffect,
     AnimationAndInteractAnimation, InteractAnimation, BreakMarkedSceneObject)
// clang-format on

// On every obstacle, collectable, ramp and prop of a block: hits find it from their collider upwards. It has no frame
// callback; its block steps it if it moves or reacts. Parts that it lacks are skipped everywhere.
class LaneObject : public engine::Behaviour {
public:
  // --- authored on the template

  std::string AssetName;
  LaneObjectType ObjectType{};
  LaneObjectGroupType GroupType{};
  LaneObjectDestroyType destroyType{};
  std::vector<CollisionAnimType> collisionAnimTypes;  // what a runner may play who hits it
  ResourceNames::EffectTemplates HitEffect{};         // when a hit breaks it
  AudioEffectClips SoundEffect{};
  AudioEffectClips SoundEffectOnReact{};
  LaneObjectFlags flags{};

  engine::Ref<engine::Transform> LaneObjectGraphics;  // what is seen, and moves
  engine::Ref<engine::Transform> HidableGraphics;     // what a hit breaks
  engine::Ref<engine::Collider> MyCollider;
  engine::Ref<engine::Transform> MyColliderHolder;  // follows the graphics
  engine::Ref<engine::Transform> RampCollider;
  engine::Ref<engine::Transform> Shadow;

  ::LaneObjectHeight LaneObjectHeight{};
  std::uint8_t LaneObjectWidth = 1;  // lanes
  HOLESIZE HoleSize{};
  bool CustomShape = false;  // else the three above give the collider its width and height

  engine::Ref<ShaderValuesSetter> MyShaderValueSetter;
  engine::Ref<engine::Renderer> RandomizeColorRenderer;
  bool SpawnCoinsOnDestroy = false;
  std::int32_t ExtraCoinsOnDestroy = 0;
  POWERUPSPAWNGROUP spawnGroup{};

  EffectType ObstacleEffectType{};
  ResourceNames::EffectTemplates ParticleEffect{};
  engine::Ref<engine::Animator> EffectAnimator;
  bool EffectTriggeredByCol = false;  // distance does not start the reaction
  bool TriggeredOnce = false;
  float MinimumReactDist = 0;
  float ReactionSpeed = 0.2f;        // seconds between two looks at the player
  float DistanceBetweenEffects = 0;  // of a chain
  float InteractDistance = 5;
  float maxAngle = 0;  // of a swing

  bool isHitKnockdown = false;
  bool isIgnoreOnAirKnockdown = false;

  // --- from its placement

  float ReactToPlayerDist = 0;  // metres; of a layer changer the layers that it raises the ground by
  ::MovementDirection MovementDirection{};
  float MovementSpeed = 0;
  float StoppingDistance = 0;  // below 0 it passes its rest point
  ObstaclePropertFlags propertyFlags{};
  MovementLoop movementLoop{};
  float loopDistance = 0;
  float movementLoopSpeed = 0;  // ways a second
  RotationDirection rotationDirection{};
  engine::Vector3 rotationVector;
  float rotationSpeed = 0;
  engine::Ease rotationTweenType = engine::Ease::Linear;
  float rotatingDuration = 0;
  GroupCurve groupCurve{};

  // --- where it belongs

  engine::Ref<engine::Transform> MyTransform;
  engine::Ref<Block> MyBlock;  // none while it flies off
  engine::Ref<LaneObject> MyParentObject;
  std::int32_t MySiblingIndex = -1;  // in its block or its parent
  bool isChild = false;
  bool GroupParent = false;
  std::vector<engine::Ref<LaneObject>> MyChildObjects;
  ObjectPool::ItemPtr MyPoolItem;
  std::uint8_t isExtraCollectable = 0;

  engine::Vector3 TargetWorldPosition;  // the rest point of its motion
  engine::Vector3 InitialLocalPosition;
  bool IsFirstInit = true;
  engine::RoutineHandle flyOffRoutineHandle;
  std::shared_ptr<MoveTowardsTarget> moveTowardsTarget;

  // Once, parents before their children. `child` is false only for the parent of a group.
  void Setup(engine::Ref<Block> block,
      std::int32_t index,
      const LaneObjectPlacement& placement,
      bool child,
      engine::Ref<LaneObject> parent);
  void SetMyBlock(engine::Ref<Block> block) { MyBlock = block; }
  void SetChild(std::int32_t childIndex, engine::Ref<LaneObject> child);
  const std::vector<engine::Ref<LaneObject>>& GetChildren() const { return MyChildObjects; }
  // Asks its block for steps if it moves or reacts; else it disables itself.
  void CheckIfNeedToUpdate();
  std::string GetBlockDebugString() const;

  // --- its shape, in the world

  // Of the box collider, without turn or scale; zero without one.
  engine::Vector3 ObstacleCenter() const;
  engine::Vector3 ObstacleSize() const;
  engine::Vector3 GetCenterPosition() const;
  // A ramp counts to its depth.
  engine::Vector3 GetFrontPosition() const;
  engine::Vector3 GetBackPosition() const;
  engine::Vector3 GetTopPosition() const;
  engine::Vector3 GetBottomPosition() const;
  LAYER GetTopLayer() const;
  std::int32_t GetOccupiedLane() const;
  // Appends those that the list lacks.
  void GetOccupiedLanes(std::vector<std::int32_t>& lanes) const;
  // Where a child of this group stands on its curve; zero without one.
  engine::Vector3 GetCurvedChildOffset(std::int32_t childIndex, float speed) const;

  static float GetHeight(::LaneObjectHeight obstacleHeight);
  // Nine tenths of its lanes, from the top of the gap up; depth and centre z stay as authored.
  static void CalculateColliderSize(const engine::Vector3& authoredSize,
      const engine::Vector3& authoredCenter,
      std::uint8_t obstacleWidth,
      ::LaneObjectHeight obstacleHeight,
      HOLESIZE holeSize,
      engine::Vector3& size,
      engine::Vector3& center);
  // Leaves anything but a box alone.
  static void CalculateAndSetColliderSize(engine::Ref<engine::Collider> collider,
      std::uint8_t obstacleWidth,
      ::LaneObjectHeight obstacleHeight,
      HOLESIZE holeSize);
  // One of the tuning asset's palette.
  static void RandomizeColor(engine::Ref<engine::Renderer> renderer);

  // --- what it is

  bool IsCollectable() const;
  bool CanBeDestroyed() const;
  bool MimickingLanePart() const;
  bool CanSink() const;
  bool IsSunken() const;
  bool IsMovingObject() const;
  // Every bit of `flag` is set.
  bool CheckFlag(LaneObjectFlags flag) const;

  // Without any of its own it has Default.
  void SetCollisionAnim(CollisionAnimType type) { collisionAnimTypes.assign(1, type); }
  CollisionAnimType GetRandomCollisionAnim() const;
  bool HasCollisionAnim(CollisionAnimType type) const;

  // --- hits

  // The first one breaks what is marked for it; the runner is told nothing.
  void ProcessHit(const MovementController& controller);
  void EnableColliders(bool enable);
  void DisableShadow();
  // Tumbles away for two seconds and ends far behind the player. Ignored while it does.
  void FlyOff(bool playDestroyEffect, bool warnIfDouble = false);
  void FlyOffEnd();
  bool IsFlyingOff() const { return flyOffRoutineHandle.isRunning(); }
  void PlayDestroyEffect();
  // Ends the flight of a thrown object.
  void ClearMoveTowards();
  // Takes it out of its block and group.
  void AboutToReturnToPool();

  // --- motion and reactions

  // When its block becomes active; without `canMove` on a side route, and again once that is the road.
  void Init(bool canMove);
  void UpdateManual(float deltaTime);
  // One step of a reaction.
  void TriggerEffect(EffectType effectType, bool fastforwrdEffect);
  // Grows with the speed of the run, so that a reaction keeps its timing.
  static float GetAdjustedReactToPlayerDist(float distance);
  void LoopingObstacleUpdate(float deltaTime);
  void RotatingObstacleUpdate(float deltaTime);
  // Starts the next swing.
  void RotateObstacleTween();
  // The same height over a run that is shorter by `scale`.
  void RotateRampToScale(float scale);
  static void GetScaledRampRotation(float scale,
      engine::Vector3& rampPosition,
      const engine::Vector3& frontPosition,
      engine::Vector3& rampAngles,
      engine::Vector3& rampSize);
  // Puts its "Loop" animation where the run clock says, so that every racer meets it in the same phase.
  void SyncObstacleWithTimestamp();

  void onCreate() override;
  void onStart() override;
  void onDisable() override { ClearMoveTowards(); }
  void onDestroy() override { ClearMoveTowards(); }

  // clang-format off
  FIELDS(AssetName, ObjectType, GroupType, destroyType, collisionAnimTypes, HitEffect, SoundEffect, SoundEffectOnReact,
         flags, LaneObjectGraphics, HidableGraphics, MyCollider, MyColliderHolder, RampCollider, Shadow,
         LaneObjectHeight, LaneObjectWidth, HoleSize, CustomShape, MyShaderValueSetter, RandomizeColorRenderer,
         SpawnCoinsOnDestroy, ExtraCoinsOnDestroy, spawnGroup, ObstacleEffectType, ParticleEffect, EffectAnimator,
         EffectTriggeredByCol, TriggeredOnce, MinimumReactDist, ReactionSpeed, DistanceBetweenEffects, InteractDistance,
         maxAngle, isHitKnockdown, isIgnoreOnAirKnockdown, MovementDirection, MovementSpeed)
  // clang-format on

private:
  void setUpAnimator(const LaneObjectPlacement& placement);
  void setUpMaterials();
  float halfDepth() const;
  engine::Routine flyOff();

  bool approaches() const;
  void arm(bool canMove);
  void takeOrigin();
  void armAnimator();
  void syncInRace();
  void SyncObstacleWithTimestampImpl();
  void takeRestPoint();
  void squeezeForPassing();
  void approach(float deltaTime);
  void pollReaction(float deltaTime);
  float distanceToPlayer() const;
  void playParticles(bool follow);
  void playAnimation(std::int32_t trigger, bool fastForward);
  void turnTo(const engine::Quaternion& rotation);

  engine::Ref<Block> originalBlock;  // while it flies off
  engine::Vector3 originPos;
  engine::Quaternion originRotation;
  float holderOffsetZ = 0;  // of the collider holder at rest
  float elapsedTime = 0;    // of the loop, from 0 to 1
  bool waitsOnSideRoute = false;
  bool isEndReached = false;
  bool isRotationEndReached = false;
  float m_ReactionSpeed = 0;  // seconds to the next look
  bool m_triggered = false;
  EffectType m_nextEffectType{};
  bool ShadowDisabled = false;
};
