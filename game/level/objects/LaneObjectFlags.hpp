#pragma once

#include "engine/base/Enum.hpp"

// clang-format off
// The flags of a template. The game reads only `MultiplayerAnimationNotCycleBased`, `IgnoreCollisionHeightCheck` and
// `DisableBatching`; the others are notes of the author.
ENUM(LaneObjectFlags, std::int32_t,
     None, MultipleShadows = 2, AllowDefaultSizeCollider = 4, AllowSmallCollider = 8,
     AllowColliderVsMeshVolumeDifference = 16, NoCollider = 32, IgnoreWrongWidth = 64, IgnoreWrongHeight = 128,
     AllowDisabledCollider = 256, NoAutomaticShadow = 512, IgnoreColliderBottomMismatch = 1024,
     AllowMultipleRampColliders = 2048, IgnoreBadRampColliderPivot = 4096,
     AllowedRotatedColliderUnderMyColliderHolder = 8192, CheckMovingSideCollision = 16384,
     IgnoreColliderNotCentered = 32768, MultiplayerAnimationNotCycleBased = 65536, IgnoreCollisionHeightCheck = 131072,
     AllowVeryShallowRamp = 262144, DisableBatching = 524288, Dummy = 1073741824)

// The flags of one placement.
ENUM(ObstaclePropertFlags, std::int32_t,
     None, RandomizeLane = 2, DisableShadow = 4, CustomPosition = 8, CannotCollide = 16, MimicLanePart = 32,
     CanSink = 64, RandomizedObject = 128, Any = -1)
// clang-format on
