#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// The keywords that change the program; a material may carry others, which mean nothing here.
enum class Keyword : std::uint8_t {
  Lit,
  Fog,
  Bend,
  Skinned,
  Cutout,
  Ui,
  SoftDisc,
  Additive,
  TintMask,

  AnimatedObject,
  Flipbook,
  RadialFill,
  SecondUv,
  PortalTheme,
  ImageBasedFog,
  FlatWorld,
  Shadowed,
  ShadowCaster,
  Glow,
  Dissolve,
  Dithered,    // dissolves in whole pixels
  Untextured,  // these two spare the work for what a material doesn't have
  Matt,
  Count
};
constexpr std::uint32_t bit(Keyword keyword) { return 1u << static_cast<int>(keyword); }

// 0 for an unknown one.
std::uint32_t keywordBit(std::string_view name);

// A value that materials and global values may give.
struct ShaderProperty {
  enum class Kind : std::uint8_t { Float, Vector, Texture };
  std::string_view name;
  std::int32_t id;
  Kind kind;
  Vector4 missing;  // its value when nobody gives one
};
std::span<const ShaderProperty> shaderProperties();
const ShaderProperty* findShaderProperty(std::int32_t id);

std::string vertexShaderSource(std::uint32_t keywords);
std::string fragmentShaderSource(std::uint32_t keywords);

// What is the same for everything that one camera draws; the block `World` of the programs.
struct WorldBlock {
  Matrix4 viewProjection;
  Vector4 eye;
  Vector4 toLight;
  Vector4 lightColor;
  Vector4 ambient;
  Vector4 bendOrigin;
  Vector4 bend;        // x: sideways, y: up, both a square metre
  Vector4 windows[4];  // start, length, strength: two sideways, two up
  Vector4 fogColor;
  Vector4 fog;  // x: offset, y: density
  Vector4 fogParams;
  Vector4 time;          // x: the clock that animates
  Matrix4 shadowMatrix;  // from the flat world into the shadow map, 0 to 1
  Vector4 shadow;        // x: strength, y: metres of one dot of the map, z: its part of the map
};

// The bend of the world at a point, as the programs have it.
Vector3 bendOffset(const WorldBlock& world, const Vector3& point);

}  // namespace engine
