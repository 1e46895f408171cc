#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/objects/CollisionAnimType.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/level/objects/LaneObjectFlags.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/objects/ObstacleMotion.hpp"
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

// Only objects of the first two types can be destroyed.
ENUM(LaneObjectDestroyType, std::int8_t, Default, FlyOff, Disappear, Indestructible, Fall)
ENUM(LaneObjectHeight, std::uint8_t, Ignore, OneLayer, TwoLayers)
// The gap below an obstacle.
ENUM(HOLESIZE, std::uint8_t, NoHole, HalfLayer, OneLayer)

// How a lane object reacts when the player comes near. The last value is a reaction to a hit by a runner.
// clang-format off
ENUM(EffectType, std::uint8_t,
     None, ParticleEffect, Animation, ParticleEffectAndAnimation, AnimationAndParticleEffect,
     AnimationParticleAnimation, AnimationIdle, AnimationIdleAndReact, AnimationIdleAndParticleEffect,
     AnimationAndInteractAnimation, InteractAnimation, BreakMarkedSceneObject)
// clang-format on

// Part of every obstacle, collectable, ramp and prop of a block. A hit finds it by searching upwards from the collider.
// It has no frame callback: its block calls `UpdateManual` if it moves or reacts. All functions skip parts that the
// object does not have.
class LaneObject : public engine::Behaviour {
public:
  // --- authored on the template

  std::string AssetName;  // unused; the file name of the template stands in the placement
  LaneObjectType ObjectType{};
  LaneObjectGroupType GroupType{};
  LaneObjectDestroyType destroyType{};
  std::vector<CollisionAnimType> collisionAnimTypes;  // the animations that a runner who hits it may play
  ResourceNames::EffectTemplates HitEffect{};         // played when a hit breaks it
  AudioEffectClips SoundEffect{};
  AudioEffectClips SoundEffectOnReact{};
  LaneObjectFlags flags{};

  engine::Ref<engine::Transform> LaneObjectGraphics;  // the visible part, which moves
  engine::Ref<engine::Transform> HidableGraphics;     // the part that a hit breaks off
  engine::Ref<engine::Collider> MyCollider;
  engine::Ref<engine::Transform> MyColliderHolder;  // follows the graphics
  engine::Ref<engine::Transform> RampCollider;
  engine::Ref<engine::Transform> Shadow;

  ::LaneObjectHeight LaneObjectHeight{};
  std::uint8_t LaneObjectWidth = 1;  // lanes
  HOLESIZE HoleSize{};
  bool CustomShape = false;  // if false, height, width and `HoleSize` give the collider its size

  engine::Ref<ShaderValuesSetter> MyShaderValueSetter;
  engine::Ref<engine::Renderer> RandomizeColorRenderer;
  bool SpawnCoinsOnDestroy = false;
  std::int32_t ExtraCoinsOnDestroy = 0;
  POWERUPSPAWNGROUP spawnGroup{};

  EffectType ObstacleEffectType{};
  ResourceNames::EffectTemplates ParticleEffect{};
  engine::Ref<engine::Animator> EffectAnimator;
  bool EffectTriggeredByCol = false;  // the distance to the player does not start the reaction
  bool TriggeredOnce = false;
  float MinimumReactDist = 0;
  float ReactionSpeed = 0.2f;        // seconds between two checks of the distance to the player
  float DistanceBetweenEffects = 0;  // metres between two effects of a chain
  float InteractDistance = 5;
  float maxAngle = 0;  // of a swing, unless its placement has one

  bool isHitKnockdown = false;
  bool isIgnoreOnAirKnockdown = false;

  // --- copied from the placement

  // Metres; for an object that changes the layer: the number of layers by which it raises the ground.
  float ReactToPlayerDist = 0;
  ::MovementDirection MovementDirection{};
  float MovementSpeed = 0;
  ObstaclePropertFlags propertyFlags{};
  ObstacleMotion motion;
  GroupCurve groupCurve{};

  // --- links to other objects

  engine::Ref<engine::Transform> MyTransform;
  engine::Ref<Block> MyBlock;  // null while it flies off
  engine::Ref<LaneObject> MyParentObject;
  std::int32_t MySiblingIndex = -1;  // index in its block or its parent
  bool isChild = false;
  bool GroupParent = false;
  std::vector<engine::Ref<LaneObject>> MyChildObjects;
  ObjectPool::ItemPtr MyPoolItem;
  std::uint8_t isExtraCollectable = 0;

  engine::Vector3 TargetWorldPosition;  // the rest point of its movement
  engine::Vector3 InitialLocalPosition;
  bool IsFirstInit = true;
  engine::RoutineHandle flyOffRoutineHandle;
  std::shared_ptr<MoveTowardsTarget> moveTowardsTarget;

  // Called once, for parents before their children. `child` is false only for the parent of a group.
  void Setup(engine::Ref<Block> block,
      std::int32_t index,
      const LaneObjectPlacement& placement,
      bool child,
      engine::Ref<LaneObject> parent);
  void SetMyBlock(engine::Ref<Block> block) { MyBlock = block; }
  void SetChild(std::int32_t childIndex, engine::Ref<LaneObject> child);
  const std::vector<engine::Ref<LaneObject>>& GetChildren() const { return MyChildObjects; }
  // Registers the object with its block for updates if it moves or reacts; otherwise disables it.
  void CheckIfNeedToUpdate();
  std::string GetBlockDebugString() const;

  // --- shape, in world coordinates

  // The centre and the size of the box collider, without rotation and scale. Zero if there is no box collider.
  engine::Vector3 ObstacleCenter() const;
  engine::Vector3 ObstacleSize() const;
  engine::Vector3 GetCenterPosition() const;
  // The length of a ramp counts as part of the object's depth.
  engine::Vector3 GetFrontPosition() const;
  engine::Vector3 GetBackPosition() const;
  engine::Vector3 GetTopPosition() const;
  engine::Vector3 GetBottomPosition() const;
  LAYER GetTopLayer() const;
  std::int32_t GetOccupiedLane() const;
  // Appends the occupied lanes that `lanes` does not contain yet.
  void GetOccupiedLanes(std::vector<std::int32_t>& lanes) const;
  // Returns the offset of a child on the curve of this group. Zero if the group has no curve.
  engine::Vector3 GetCurvedChildOffset(std::int32_t childIndex, float speed) const;

  static float GetHeight(::LaneObjectHeight obstacleHeight);
  // Calculates a collider that is nine tenths of its lanes wide and begins above the gap. Its depth and the z of its
  // centre stay as authored.
  static void CalculateColliderSize(const engine::Vector3& authoredSize,
      const engine::Vector3& authoredCenter,
      std::uint8_t obstacleWidth,
      ::LaneObjectHeight obstacleHeight,
      HOLESIZE holeSize,
      engine::Vector3& size,
      engine::Vector3& center);
  // Ignores a collider that is not a box.
  static void CalculateAndSetColliderSize(engine::Ref<engine::Collider> collider,
      std::uint8_t obstacleWidth,
      ::LaneObjectHeight obstacleHeight,
      HOLESIZE holeSize);
  // Applies a random colour of the tuning asset's palette.
  static void RandomizeColor(engine::Ref<engine::Renderer> renderer);

  // --- kind

  bool IsCollectable() const;
  bool CanBeDestroyed() const;
  bool MimickingLanePart() const;
  bool CanSink() const;
  bool IsSunken() const;
  bool IsMovingObject() const;
  // Returns true if every bit of `flag` is set.
  bool CheckFlag(LaneObjectFlags flag) const;

  // An object without collision animations uses `CollisionAnimType::Default`.
  void SetCollisionAnim(CollisionAnimType type) { collisionAnimTypes.assign(1, type); }
  CollisionAnimType GetRandomCollisionAnim() const;
  bool HasCollisionAnim(CollisionAnimType type) const;

  // --- hits

  // The first hit breaks the part that is marked as breakable. The runner is not notified.
  void ProcessHit(const MovementController& controller);
  void EnableColliders(bool enable);
  void DisableShadow();
  // Lets the object tumble away for two seconds; it ends far behind the player. Ignored while it is already flying.
  void FlyOff(bool playDestroyEffect, bool warnIfDouble = false);
  void FlyOffEnd();
  bool IsFlyingOff() const { return flyOffRoutineHandle.isRunning(); }
  void PlayDestroyEffect();
  // Ends the flight of a thrown object.
  void ClearMoveTowards();
  // Removes the object from its block and group.
  void AboutToReturnToPool();

  // --- motion and reactions

  // Called when the block becomes active. On a side route `canMove` is false, and the function is called again when
  // that route has become the main route.
  void Init(bool canMove);
  void UpdateManual(float deltaTime);
  // Runs one step of a reaction.
  void TriggerEffect(EffectType effectType, bool fastforwrdEffect);
  // Returns a distance that grows with the speed of the run, so that the reaction keeps its timing.
  static float GetAdjustedReactToPlayerDist(float distance);
  void LoopingObstacleUpdate(float deltaTime);
  void RotatingObstacleUpdate(float deltaTime);
  // Starts the next swing.
  void RotateObstacleTween();
  // Shortens the ramp to `scale` of its length and keeps its height.
  void RotateRampToScale(float scale);
  static void GetScaledRampRotation(float scale,
      engine::Vector3& rampPosition,
      const engine::Vector3& frontPosition,
      engine::Vector3& rampAngles,
      engine::Vector3& rampSize);
  // Sets the "Loop" animation to the phase that the run clock gives, so that every racer meets the same phase.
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
  float holderOffsetZ = 0;  // z offset of the collider holder at rest
  float elapsedTime = 0;    // progress of the loop, from 0 to 1
  bool waitsOnSideRoute = false;
  bool isEndReached = false;
  bool isRotationEndReached = false;
  float m_ReactionSpeed = 0;  // seconds until the next check
  bool m_triggered = false;
  EffectType m_nextEffectType{};
  bool ShadowDisabled = false;
};
