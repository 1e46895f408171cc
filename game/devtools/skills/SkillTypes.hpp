#pragma once

#include "engine/base/Enum.hpp"

#include <bitset>
#include <optional>

namespace Quennet::Base {

// clang-format off
// The event that starts a group of skills.
ENUM(ITEMACTION, std::uint8_t, None, OnAttack, OnActivate, OnDamageTaken, OnDeath, OnUiPanelActivated)

ENUM(STATTYPE, std::uint8_t,
     None, Damage, Defence, Health, SkillActivationCount, Speed, SodaRequirement, Duration, Knockback, COUNT)

ENUM(SKILLTYPE, std::uint8_t,
     None, DoubleCoins, Magnet, FirstPerson, SuperHero, Pogostick, SuperPowers, AlwaysActive, DocumentationSkill, MAX)

// The group under which an authoring tool lists a skill.
ENUM(SKILLGROUP, std::uint8_t,
     None, Timing, Automation, FlowControl, Gameplay, Instance, SkillData, Stats, Visuals, Misc, COUNT)
// clang-format on

}  // namespace Quennet::Base

using Quennet::Base::ITEMACTION;
using Quennet::Base::SKILLGROUP;
using Quennet::Base::SKILLTYPE;
using Quennet::Base::STATTYPE;

namespace Quennet::Skills {

// clang-format off
// The data that a skill provides to later skills of its group, or needs from earlier ones. The values may be combined.
ENUM(SkillData, std::int32_t,
     None, Source, ActivationPosition, TargetInstance = 4, TargetInstanceList = 8, TargetPosition = 16,
     TargetPositionList = 32, Parent = 64, Routine = 128, Instance = 256, Instance_Projectile = 512,
     Instance_ParticleSystem = 1024)
// clang-format on

constexpr SkillData operator|(SkillData a, SkillData b) {
  return static_cast<SkillData>(engine::toInt(a) | engine::toInt(b));
}

ENUM(StatAction, std::int32_t, Increment, Set, Multiply, Divide)

// Whether a skill, a group or an item is still running.
ENUM(SkillStatus, std::uint8_t, CallAgain, YieldFrame, Done, Terminate, AtEnd)

constexpr bool isRunning(SkillStatus status) { return status < SkillStatus::Done; }

// Indexed by SKILLTYPE; nullopt: all skills are enabled.
using EnabledSkills = std::optional<std::bitset<engine::toInt(SKILLTYPE::MAX)>>;

}  // namespace Quennet::Skills
