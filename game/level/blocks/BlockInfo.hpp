#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "game/level/blocks/BlockType.hpp"
#include "game/level/blocks/PropType.hpp"
#include "game/level/objects/GroupCurve.hpp"
#include "game/level/objects/LaneObjectFlags.hpp"
#include "game/level/objects/LaneObjectType.hpp"
#include "game/level/objects/ObstacleMotion.hpp"
#include "game/level/track/Lane.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The floor of one lane over one piece (6 m).
struct LanePart {
  std::int32_t AssetIndex = 0;  // its lowest byte, signed, is the index of the site's template; negative: no floor
  float LayerMultiplier = 0;    // height in layers
  FIELDS(AssetIndex, LayerMultiplier)
};

struct LanePiece {
  std::vector<LanePart> LaneParts;  // from left to right
  FIELDS(LaneParts)
};

// The box of a hole, in the coordinates of the block.
struct LaneTrigger {
  engine::Vector3 center;
  engine::Vector3 size;
  FIELDS(center, size)
};

// The placement of a prop in a block.
struct PropPlacement {
  LaneObjectType ObstacleType{};
  ::PropType PropType{};
  bool DisableShadow = false;
  engine::Vector3 LocalPosition;
  engine::Vector3 LocalRotation;
  engine::Vector3 LocalScale = engine::Vector3::one;
  FIELDS(ObstacleType, PropType, DisableShadow, LocalPosition, LocalRotation, LocalScale)
};

// The placement of a lane object in a block, and its behaviour there.
struct LaneObjectPlacement : ObstacleMotion {
  std::string AssetName;  // file name of an obstacle's template
  LaneObjectGroupType GroupType{};
  LaneObjectType ObjectType{};
  bool UsesSharedAsset = false;  // the template is in the folder of the theme, not of the site
  // Templates are cached by type and by the lowest byte of this index, so two templates of one type need different
  // indexes.
  std::int32_t ObjectAssetIndex = 0;
  bool RandomizedObject = false;  // `ObjectAssetIndex` is drawn from `randomizedIndexes`
  bool RandomizeLane = false;
  bool DisableShadow = false;

  LANE Lane{};
  LAYER Layer{};
  std::uint8_t Width = 1;
  bool CustomPosition = false;  // uses the next three members; otherwise lane, layer and Position.z give the place
  engine::Vector3 Position;
  engine::Vector3 Rotation;
  engine::Vector3 Scale = engine::Vector3::one;

  float ReactToPlayedDist = 0;
  bool CannotCollide = false;
  ::MovementDirection MovementDirection{};
  float MovementSpeed = 0;
  float AnimOffset = 0;
  std::uint8_t AnimSpeed = 1;

  LaneObjectType ChildObjectType{};
  bool ChildUsesSharedAsset = false;
  std::int32_t ChildObjectAssetIndex = 0;
  std::int32_t ChildObjectCount = 0;
  float ChildObjectExtraOffset = 0;  // metres between two children
  ::GroupCurve GroupCurve{};
  float ParentZBounds = 0;    // length of the parent in metres
  float ChildrenZBounds = 0;  // length of one child in metres

  std::int32_t ZiplineIndex = 0;  // pairs the two ends of a zipline within the block
  std::vector<std::int32_t> randomizedIndexes;

  ObstaclePropertFlags flags{};

  // clang-format off
  FIELDS_AFTER(ObstacleMotion, AssetName, GroupType, ObjectType, UsesSharedAsset, ObjectAssetIndex, RandomizedObject,
               RandomizeLane, DisableShadow, Lane, Layer, Width, CustomPosition, Position, Rotation, Scale,
               ReactToPlayedDist, CannotCollide, MovementDirection, MovementSpeed, AnimOffset, AnimSpeed,
               ChildObjectType, ChildUsesSharedAsset, ChildObjectAssetIndex, ChildObjectCount, ChildObjectExtraOffset,
               GroupCurve, ParentZBounds, ChildrenZBounds, ZiplineIndex, randomizedIndexes, flags)
  // clang-format on

  // Returns the custom position, or the middle of the lane at the layer's height above the current ground.
  engine::Vector3 GetPosition() const;
  bool IsRandomized() const { return RandomizeLane; }
  // Returns true if every bit of `flag` is set.
  bool CheckObstaclePropertFlag(ObstaclePropertFlags flag) const;
  void SetObstaclePropertFlag(ObstaclePropertFlags flag, bool enable);
  void EnableObstaclePropertFlag(ObstaclePropertFlags flag) { SetObstaclePropertFlag(flag, true); }
  void ClearObstaclePropertFlag(ObstaclePropertFlags flag) { SetObstaclePropertFlag(flag, false); }
};

// One authored block. Everything built from it refers to this one record, so changes made during a run affect all of
// it.
struct BlockTemplate {
  bool UsedInGame = false;  // the block may be chosen for the track
  bool Editor_UsedLock = false;
  ::Site Site{};
  ::BlockIdentifier BlockIdentifier{};
  std::string IdentifierName = "None";  // the name used by races and in the log
  ::BlockType BlockType{};
  ::Site TargetSite{};   // the site that a transition leads to
  ::Site TargetSite2{};  // the site on the other side of a two-way junction
  ::BlockDifficulty BlockDifficulty{};
  std::uint8_t MinSpeed = 0;  // the lowest and the highest speed step at which the block may be chosen
  std::uint8_t MaxSpeed = 0;
  BlockFlags objectFlags{};
  std::int32_t BlockLength = 0;  // in pieces of 6 m
  std::uint8_t LaneCount = 0;
  // One for each piece; if empty, lane n uses floor template n throughout.
  std::vector<LanePiece> LanePieces;
  std::vector<std::int32_t> TerrainAssetIndexes;  // one for each piece, with the meaning of `LanePart::AssetIndex`
  std::vector<PropPlacement> Props;
  std::vector<LaneObjectPlacement> LaneObjects;
  std::vector<LaneTrigger> LevelTriggers;

  // clang-format off
  FIELDS(UsedInGame, Editor_UsedLock, Site, BlockIdentifier, IdentifierName, BlockType, TargetSite, TargetSite2,
         BlockDifficulty, MinSpeed, MaxSpeed, objectFlags, BlockLength, LaneCount, LanePieces, TerrainAssetIndexes,
         Props, LaneObjects, LevelTriggers)
  // clang-format on

  // --- written during the run

  bool DontPool = false;  // reserved for a special role: never repeated in place of a missing block
  bool TransitionBlock = false;
  bool Mirrored = false;  // its latest use is mirrored
  // The position within the site: an index of the level blocks, or ~index (negative) of the transition blocks.
  std::int32_t MyIndex = 0;

  bool IsJunction() const;
  // Returns the metres by which the track behind this block lies higher than before it.
  float GetHeightChange() const;
  void SetFlag(BlockFlags flag, bool value);
  // Returns true if every bit of `flag` is set.
  bool GetFlag(BlockFlags flag) const;
  bool CanBeMirrored() const;
};

// A list of authored blocks from which the level is built.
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
