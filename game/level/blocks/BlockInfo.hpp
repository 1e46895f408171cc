#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/time/Tween.hpp"
#include "game/level/blocks/BlockType.hpp"
#include "game/level/blocks/PropType.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/level/objects/LaneObjectFlags.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/objects/MovementDirection.hpp"
#include "game/level/track/Lane.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The floor of one lane for 6 m.
struct LanePart {
  std::int32_t AssetIndex = 0;  // its lowest byte, with sign: the site's template; below 0 there is no floor
  float LayerMultiplier = 0;    // its height in layers
  FIELDS(AssetIndex, LayerMultiplier)
};

struct LanePiece {
  std::vector<LanePart> LaneParts;  // the leftmost first
  FIELDS(LaneParts)
};

// The box of a hole, in the block's space.
struct LaneTrigger {
  engine::Vector3 center;
  engine::Vector3 size;
  FIELDS(center, size)
};

// Where a block has a prop.
struct PropPlacement {
  LaneObjectType ObstacleType{};
  ::PropType PropType{};
  bool DisableShadow = false;
  engine::Vector3 LocalPosition;
  engine::Vector3 LocalRotation;
  engine::Vector3 LocalScale = engine::Vector3::one;
  FIELDS(ObstacleType, PropType, DisableShadow, LocalPosition, LocalRotation, LocalScale)
};

// Where a block has a lane object, and how it behaves there.
struct LaneObjectPlacement {
  std::string AssetName;  // the file of an obstacle's template
  LaneObjectGroupType GroupType{};
  LaneObjectType ObjectType{};
  bool UsesSharedAsset = false;  // from the folder of the theme, not of the site
  // Templates are remembered by type and this byte: two names of one type need two indexes.
  std::int32_t ObjectAssetIndex = 0;
  bool RandomizedObject = false;  // the index is drawn from randomizedIndexes
  bool RandomizeLane = false;
  bool DisableShadow = false;

  LANE Lane{};
  LAYER Layer{};
  std::uint8_t Width = 1;
  bool CustomPosition = false;  // by the next three; else by lane, layer and Position.z
  engine::Vector3 Position;
  engine::Vector3 Rotation;
  engine::Vector3 Scale = engine::Vector3::one;

  float ReactToPlayedDist = 0;
  bool CannotCollide = false;
  ::MovementDirection MovementDirection{};
  float MovementSpeed = 0;
  float StoppingDistance = 0;
  float AnimOffset = 0;
  std::uint8_t AnimSpeed = 1;

  LaneObjectType ChildObjectType{};
  bool ChildUsesSharedAsset = false;
  std::int32_t ChildObjectAssetIndex = 0;
  std::int32_t ChildObjectCount = 0;
  float ChildObjectExtraOffset = 0;  // between two children
  ::GroupCurve GroupCurve{};
  float ParentZBounds = 0;    // the parent's length
  float ChildrenZBounds = 0;  // that of one child

  std::int32_t ZiplineIndex = 0;  // pairs the two ends of a rope within the block
  std::vector<std::int32_t> randomizedIndexes;

  ::MovementLoop MovementLoop{};
  float MovementLoopDistance = 0;
  float MovementLoopSpeed = 0;
  RotationDirection rotationDirection{};
  engine::Vector3 rotationVector;
  float rotationSpeed = 0;
  float maxAngle = 0;
  engine::Ease rotationEaseType = engine::Ease::Linear;
  float rotatingDuration = 0;
  ObstaclePropertFlags flags{};

  // clang-format off
  FIELDS(AssetName, GroupType, ObjectType, UsesSharedAsset, ObjectAssetIndex, RandomizedObject, RandomizeLane,
         DisableShadow, Lane, Layer, Width, CustomPosition, Position, Rotation, Scale, ReactToPlayedDist, CannotCollide,
         MovementDirection, MovementSpeed, StoppingDistance, AnimOffset, AnimSpeed, ChildObjectType,
         ChildUsesSharedAsset, ChildObjectAssetIndex, ChildObjectCount, ChildObjectExtraOffset, GroupCurve,
         ParentZBounds, ChildrenZBounds, ZiplineIndex, randomizedIndexes, MovementLoop, MovementLoopDistance,
         MovementLoopSpeed, rotationDirection, rotationVector, rotationSpeed, maxAngle, rotationEaseType,
         rotatingDuration, flags)
  // clang-format on

  // The custom position, or the middle of its lane at its layer above the present ground.
  engine::Vector3 GetPosition() const;
  bool IsRandomized() const { return RandomizeLane; }
  // Every bit of `flag` is set.
  bool CheckObstaclePropertFlag(ObstaclePropertFlags flag) const;
  void SetObstaclePropertFlag(ObstaclePropertFlags flag, bool enable);
  void EnableObstaclePropertFlag(ObstaclePropertFlags flag) { SetObstaclePropertFlag(flag, true); }
  void ClearObstaclePropertFlag(ObstaclePropertFlags flag) { SetObstaclePropertFlag(flag, false); }
};

// One authored block. All that is built from it refers to this one record, and sees what a run writes into it.
struct BlockTemplate {
  bool UsedInGame = false;  // takes part in the choice of blocks
  bool Editor_UsedLock = false;
  ::Site Site{};
  ::BlockIdentifier BlockIdentifier{};
  std::string IdentifierName = "None";  // by which races list it and logs name it
  ::BlockType BlockType{};
  ::Site TargetSite{};   // where a transition leads
  ::Site TargetSite2{};  // the other side of a two-way junction
  ::BlockDifficulty BlockDifficulty{};
  std::uint8_t MinSpeed = 0;  // the speed steps at which it may be chosen
  std::uint8_t MaxSpeed = 0;
  BlockFlags objectFlags{};
  std::int32_t BlockLength = 0;  // in pieces of 6 m
  std::uint8_t LaneCount = 0;
  std::vector<LanePiece> LanePieces;              // one for each piece; without any, lane n has part n throughout
  std::vector<std::int32_t> TerrainAssetIndexes;  // one for each piece, read as LanePart::AssetIndex
  std::vector<PropPlacement> Props;
  std::vector<LaneObjectPlacement> LaneObjects;
  std::vector<LaneTrigger> LevelTriggers;

  // clang-format off
  FIELDS(UsedInGame, Editor_UsedLock, Site, BlockIdentifier, IdentifierName, BlockType, TargetSite, TargetSite2,
         BlockDifficulty, MinSpeed, MaxSpeed, objectFlags, BlockLength, LaneCount, LanePieces, TerrainAssetIndexes,
         Props, LaneObjects, LevelTriggers)
  // clang-format on

  // --- written while the game runs

  bool DontPool = false;  // held for a special role: never the fallback for a missing block
  bool TransitionBlock = false;
  bool Mirrored = false;  // its latest use is
  // Where it stands in its site: an index of the level blocks, or ~index of the transition blocks.
  std::int32_t MyIndex = 0;

  bool IsJunction() const;
  // Metres by which the road behind it lies higher.
  float GetHeightChange() const;
  void SetFlag(BlockFlags flag, bool value);
  // Every bit of `flag` is set.
  bool GetFlag(BlockFlags flag) const;
  bool CanBeMirrored() const;
};

// A list of authored blocks, of which the level is built.
class BlockInfo : public engine::ConfigAsset {
public:
  using BlockTemplate = ::BlockTemplate;
  using LanePiece = ::LanePiece;
  using LanePart = ::LanePart;
  using LaneTrigger = ::LaneTrigger;
  using Prop = PropPlacement;
  using LaneObject = LaneObjectPlacement;

  std::vector<BlockTemplate> Blocks;
  FIELDS(Blocks)
};
