#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// The keywords that change the program. A material may have others, which have no effect here.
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
  Untextured,  // this one and Matt leave out work for what a material does not have
  Matt,
  SharpShadow,  // looks once into the shadow map, not four times
  Count
};
constexpr std::uint32_t bit(Keyword keyword) { return 1u << static_cast<int>(keyword); }

// Returns 0 for an unknown keyword.
std::uint32_t keywordBit(std::string_view name);

// A value that materials and global values can set.
struct ShaderProperty {
  enum class Kind : std::uint8_t { Float, Vector, Texture };
  std::string_view name;
  std::int32_t id;
  Kind kind;
  Vector4 missing;  // the value if nobody sets it
};
std::span<const ShaderProperty> shaderProperties();
const ShaderProperty* findShaderProperty(std::int32_t id);

std::string vertexShaderSource(std::uint32_t keywords);
std::string fragmentShaderSource(std::uint32_t keywords);

// The values that are the same for everything that one camera draws: the block `World` of the programs.
struct WorldBlock {
  Matrix4 viewProjection;
  Vector4 eye;
  Vector4 toLight;
  Vector4 lightColor;
  Vector4 ambient;
  Vector4 bendOrigin;
  Vector4 bend;        // x: sideways, y: up; metres for each square metre of distance
  Vector4 windows[4];  // start, length, strength; two curves sideways, then two hills
  Vector4 fogColor;
  Vector4 fog;  // x: offset, y: density
  Vector4 fogParams;
  Vector4 time;          // x: seconds that animate materials
  Matrix4 shadowMatrix;  // from the world without its bend to the shadow map, 0 to 1
  Vector4 shadow;        // x: strength, y: size of one dot of the map in metres, z: the same as a share of the map
};

// How far the programs move a point to bend the world.
Vector3 bendOffset(const WorldBlock& world, const Vector3& point);

}  // namespace engine
