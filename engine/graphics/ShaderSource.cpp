/*
 * Builds the GLSL text of the shader programs and repeats their world bend for the CPU. Keyword
 * bits become `#define` lines at the head of a source, which switch blocks of the shared vertex
 * and fragment bodies on or off. Both stages get the same header, so the block `World` and the
 * uniforms agree between them. The bend exists twice, in `vertexBody` and as `bendOffset`; both
 * must stay the same formula, or positions worked out on the CPU no longer match the picture.
 */
#include "engine/graphics/ShaderSource.hpp"

#include "engine/base/Hash.hpp"

namespace engine {

namespace {

// Ties a keyword's bit to the name that `#ifdef` tests in the shader bodies. If a name changes
// here but not there, its block stays off without an error.
struct KeywordName {
  Keyword keyword;
  std::string_view name;
};
constexpr KeywordName keywordNames[] = {
    {Keyword::Lit, "LIT"},
    {Keyword::Fog, "FOG"},
    {Keyword::Bend, "BEND"},
    {Keyword::Skinned, "SKINNED"},
    {Keyword::Cutout, "CUTOUT"},
    {Keyword::Ui, "UI"},
    {Keyword::SoftDisc, "SOFT_DISC"},
    {Keyword::Additive, "ADDITIVE"},
    {Keyword::TintMask, "TINT_MASK"},
    {Keyword::AnimatedObject, "ANIMATED_OBJECT"},
    {Keyword::Flipbook, "FLIPBOOK"},
    {Keyword::RadialFill, "RADIAL_FILL"},
    {Keyword::SecondUv, "SECOND_UV"},
    {Keyword::PortalTheme, "PORTAL_THEME"},
    {Keyword::ImageBasedFog, "IMAGE_BASED_FOG_ON"},
    {Keyword::FlatWorld, "EDITOR_EDIT_MODE"},
    {Keyword::Shadowed, "SHADOWED"},
    {Keyword::ShadowCaster, "SHADOW_CASTER"},
    {Keyword::Glow, "GLOW"},
    {Keyword::Dissolve, "DISSOLVE"},
    {Keyword::Dithered, "DITHERED"},
    {Keyword::Untextured, "UNTEXTURED"},
    {Keyword::Matt, "MATT"},
    {Keyword::SharpShadow, "SHARP_SHADOW"},
};
// Catches a keyword that was added to the enum but has no name here. Only the counts are compared.
// Each keyword takes one bit of a 32-bit mask, so `Count`, now 24, may not exceed 32.
static_assert(std::size(keywordNames) == static_cast<std::size_t>(Keyword::Count));

using Kind = ShaderProperty::Kind;
constexpr ShaderProperty property(std::string_view name, Kind kind, const Vector4& missing = {}) {
  return {name, hash(name), kind, missing};
}
// Each entry becomes a uniform of both stages, so its name must match the shader bodies. The 4, 4,
// 15 of `_FlipbookSize` play 16 pictures in 16 / 15, about 1.07 seconds.
constexpr ShaderProperty properties[] = {
    property("_MainTex", Kind::Texture),
    property("_PortalThemeTex", Kind::Texture),
    property("_FogTex", Kind::Texture),
    property("_Color", Kind::Vector, {1, 1, 1, 1}),
    property("_Emission", Kind::Vector, {0, 0, 0, 1}),
    property("_Color1", Kind::Vector, {1, 1, 1, 1}),
    property("_Color2", Kind::Vector, {1, 1, 1, 1}),
    property("_Color3", Kind::Vector, {1, 1, 1, 1}),
    property("_Cutoff", Kind::Float, {0.5f, 0, 0, 0}),
    property("_Gloss", Kind::Float, {0.1f, 0, 0, 0}),
    property("_ColorEffect", Kind::Float),
    property("_fillAmount", Kind::Float, {1, 0, 0, 0}),
    property("_AnimationElapsed", Kind::Float),
    property("_FlipbookSize", Kind::Vector, {4, 4, 15, 0}),
    property("_ShakeStrength", Kind::Vector),
    property("_ShakeFrequency", Kind::Vector, {1, 1, 1, 0}),
    property("_AnimatedLights", Kind::Vector),
    property("_Opacity", Kind::Float, {1, 0, 0, 0}),
    property("_NearFade", Kind::Float),
    property("_StencilComp", Kind::Float, {3, 0, 0, 0}),
};

// Writes what both stages share. Example: `keywords` 3 has bits 0 and 1, `Lit` and `Fog`, and
// gives `#define LIT` and `#define FOG`, after the `#version` line that GLSL wants first.
std::string header(std::uint32_t keywords) {
  std::string source = "#version 330 core\n";
  for (const KeywordName& entry : keywordNames)
    if (keywords & bit(entry.keyword)) source.append("#define ").append(entry.name).append("\n");
  // The members must keep the order and types of `WorldBlock`. With only vec4 and mat4, std140
  // leaves no gaps between them; a lone float or vec3 could shift what follows. `fogRange` is
  // called `fog` there.
  source += R"(
layout(std140) uniform World {
  mat4 viewProjection;
  vec4 eye;
  vec4 toLight;
  vec4 lightColor;
  vec4 ambient;
  vec4 bendOrigin;
  vec4 bendStrength;
  vec4 bendWindows[4];
  vec4 fogColor;
  vec4 fogRange;
  vec4 fogParams;
  vec4 time;
  mat4 shadowMatrix;
  vec4 shadow;
};
)";
  // Indexed by `ShaderProperty::Kind`, so the order must be that of the enum: Float, Vector,
  // Texture.
  constexpr std::string_view types[] = {"float", "vec4", "sampler2D"};
  for (const ShaderProperty& entry : properties)
    source.append("uniform ").append(types[static_cast<int>(entry.kind)]).append(" ").append(entry.name).append(";\n");
  source += "uniform vec4 mainTextureArea;\n";
  return source;
}

// The world is straight and level around the player, and bends away before and behind him. So lengths are measured from
// his place along the track.
constexpr std::string_view vertexBody = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;
layout(location = 4) in vec2 uv2;
layout(location = 5) in uvec4 boneIndexes;
layout(location = 6) in vec4 boneWeights;
layout(location = 7) in vec4 placement0;
layout(location = 8) in vec4 placement1;
layout(location = 9) in vec4 placement2;

uniform samplerBuffer boneRows;
uniform int firstBone;

out vec4 vertexColor;
out vec2 vertexUv;
out vec2 vertexUv2;
out vec3 worldPosition;
out vec3 worldNormal;

// Where a curve has got at z and how steep it is there. Sideways it turns one way in the first half of its window and
// back in the second; upward the window holds one hill, half as high as it is strong.
vec2 sideways(vec4 window, float z) {
  float u = clamp(z - window.x, 0.0, window.y), h = window.y * 0.5;
  return u < h ? window.z * vec2(u * u, 2.0 * u)
               : window.z * vec2(h * h + 2.0 * h * (u - h) - (u - h) * (u - h), 2.0 * (window.y - u));
}
vec2 upward(vec4 window, float z) {
  float u = clamp((z - window.x) / max(window.y, 0.001), 0.0, 1.0) * 6.2831853;
  return window.z * 0.25 * vec2(1.0 - cos(u), sin(u) * 6.2831853 / max(window.y, 0.001));
}

vec3 bend(vec3 p) {
  float from = bendOrigin.z, way = p.z - from;
  vec2 offset = bendStrength.xy * way * way;
  for (int i = 0; i < 2; ++i) {
    vec2 here = sideways(bendWindows[i], from);
    offset.x += sideways(bendWindows[i], p.z).x - here.x - here.y * way;
    here = upward(bendWindows[i + 2], from);
    offset.y += upward(bendWindows[i + 2], p.z).x - here.x - here.y * way;
  }
  return p + vec3(offset, 0.0);
}

void main() {
  vec4 p = vec4(position, 1.0);
  vec3 n = normal;
#ifdef SKINNED
  vec4 row0 = vec4(0.0), row1 = vec4(0.0), row2 = vec4(0.0);
  for (int i = 0; i < 4; ++i) {
    int at = (firstBone + int(boneIndexes[i])) * 3;
    row0 += boneWeights[i] * texelFetch(boneRows, at);
    row1 += boneWeights[i] * texelFetch(boneRows, at + 1);
    row2 += boneWeights[i] * texelFetch(boneRows, at + 2);
  }
#else
  vec4 row0 = placement0, row1 = placement1, row2 = placement2;
#endif
  vec3 world = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
  // Normals stay upright under uneven and mirroring scale.
  vec3 c0 = cross(row1.xyz, row2.xyz), c1 = cross(row2.xyz, row0.xyz), c2 = cross(row0.xyz, row1.xyz);
  worldNormal = vec3(dot(c0, n), dot(c1, n), dot(c2, n)) * sign(dot(row0.xyz, c0));
  vertexColor = color;
  vertexUv = uv * mainTextureArea.xy + mainTextureArea.zw;
  vertexUv2 = uv2;
#ifdef FLIPBOOK
  float frame = floor(mod(_AnimationElapsed * _FlipbookSize.z, _FlipbookSize.x * _FlipbookSize.y));
  vertexUv = (uv + vec2(mod(frame, _FlipbookSize.x), _FlipbookSize.y - 1.0 - floor(frame / _FlipbookSize.x))) /
             _FlipbookSize.xy;
#endif
#ifdef ANIMATED_OBJECT
  world += _ShakeStrength.xyz * sin(time.x * _ShakeFrequency.xyz * 6.2831853 + world.z);
#endif
  worldPosition = world;
#ifdef BEND
  world = bend(world);
#endif
  gl_Position = viewProjection * vec4(world, 1.0);
}
)";

// Light is added up in roughly linear space: squares and square roots stand for the exact curve. Fog and unlit colours
// are mixed as they are, so that fog blends into a background of the same colour.
constexpr std::string_view fragmentBody = R"(
in vec4 vertexColor;
in vec2 vertexUv;
in vec2 vertexUv2;
in vec3 worldPosition;
in vec3 worldNormal;
out vec4 result;

#ifdef SHADOWED
uniform sampler2DShadow shadowMap;

// How much of the sun arrives. The world is flat in the map, so the bend does not matter.
float sunAt(vec3 position, vec3 n, float facing) {
  vec3 p = (shadowMatrix * vec4(position + n * shadow.y * (2.5 - 1.5 * facing), 1.0)).xyz;
  vec2 border = abs(p.xy * 2.0 - 1.0);
  float inside = 1.0 - smoothstep(0.85, 1.0, max(border.x, border.y));
#ifdef SHARP_SHADOW
  float sun = texture(shadowMap, p);
#else
  vec2 step = vec2(0.75 * shadow.z);
  float sun = (texture(shadowMap, p + vec3(-step.x, -step.y, 0.0)) + texture(shadowMap, p + vec3(step.x, -step.y, 0.0)) +
               texture(shadowMap, p + vec3(-step.x, step.y, 0.0)) + texture(shadowMap, p + vec3(step.x, step.y, 0.0))) * 0.25;
#endif
  return p.z < 1.0 ? 1.0 - shadow.x * inside * (1.0 - sun) : 1.0;
}
#endif

void main() {
#ifdef SHADOW_CASTER
#ifdef CUTOUT
  if (texture(_MainTex, vertexUv).a * vertexColor.a * _Color.a < _Cutoff) discard;
#endif
  result = vec4(1.0);
  return;
#endif
#ifdef UNTEXTURED
  vec4 texel = vec4(1.0);
#else
  vec4 texel = texture(_MainTex, vertexUv);
#endif
#ifdef TINT_MASK
  texel.rgb = min(texel.r * _Color1.rgb + texel.g * _Color2.rgb + texel.b * _Color3.rgb, vec3(1.0));
#endif
#ifdef PORTAL_THEME
  texel.rgb = mix(texel.rgb, texture(_PortalThemeTex, vertexUv).rgb, texel.a);
  texel.a = 1.0;
#endif
  vec4 shade = texel * vertexColor;
  shade.a *= _Color.a;
  // A flat colour in place of the picture's own.
  shade.rgb = mix(shade.rgb * _Color.rgb, _Color.rgb, clamp(_ColorEffect, 0.0, 1.0));
#ifdef CUTOUT
  if (shade.a < _Cutoff) discard;
#endif
#ifdef RADIAL_FILL
#ifdef SECOND_UV
  vec2 turn = vertexUv2 - 0.5;
#else
  vec2 turn = vertexUv - 0.5;
#endif
  if (atan(-turn.x, -turn.y) / 6.2831853 + 0.5 > _fillAmount) discard;
#endif

#ifdef LIT
  vec3 n = normalize(worldNormal);
  float facing = dot(n, toLight.xyz);
  // Light creeps a little around edges, and more of it comes from the sky than from the ground.
  float direct = max(0.0, (facing + 0.15) / 1.15);
#ifdef SHADOWED
  direct *= sunAt(worldPosition, n, max(0.0, facing));
#endif
  vec3 around = ambient.rgb * mix(vec3(0.62, 0.6, 0.58), vec3(1.0), n.y * 0.5 + 0.5);
  vec3 albedo = shade.rgb * shade.rgb;
  vec3 light = albedo * (lightColor.rgb * direct + around);
#ifndef MATT
  vec3 toEye = normalize(eye.xyz - worldPosition);
  float shine = pow(max(0.0, dot(n, normalize(toLight.xyz + toEye))), 48.0) * step(0.0, facing);
  float rim = pow(1.0 - max(0.0, dot(n, toEye)), 4.0);
  light += _Gloss * (lightColor.rgb * shine + around * rim * 0.5);
#endif
  shade.rgb = sqrt(min(light, vec3(1.0)));
#endif
#ifdef GLOW
  shade.rgb = mix(texel.rgb, mix(texel.rgb * vertexColor.rgb, shade.rgb, vertexColor.a * _Color.a), texel.a);
  shade.a = 1.0;
#endif
#ifdef ANIMATED_OBJECT
  shade.rgb *= 1.0 + _AnimatedLights.x * sin(time.x * _AnimatedLights.y * 6.2831853);
#endif
  shade.rgb += _Emission.rgb;

#ifdef FOG
  float away = max(0.0, length(worldPosition - eye.xyz) - fogRange.x);
#ifdef IMAGE_BASED_FOG_ON
  // Across: how far away; up: how high. The picture's alpha is the fog's thickness.
  vec4 mist = texture(_FogTex, clamp(vec2(away / max(fogParams.x, 1.0), (worldPosition.y - fogParams.y) /
                                                                            max(fogParams.z, 1.0)), 0.002, 0.998));
#else
  float thick = away * fogRange.y;
  vec4 mist = vec4(fogColor.rgb, 1.0 - exp(-thick * thick));
#endif
#ifdef ADDITIVE
  shade.a *= 1.0 - mist.a;
#else
  shade.rgb = mix(shade.rgb, mist.rgb, mist.a);
#endif
#ifdef DISSOLVE
  shade.a = 1.0 - smoothstep(0.7, 0.97, mist.a);  // RenderWorld leaves out what lies beyond
  shade.a *= _Opacity * smoothstep(0.5, 1.0, length(worldPosition - eye.xyz) / max(_NearFade, 0.001));
#ifdef DITHERED
  // Of 16 neighbouring pixels as many stay as it is solid, spread evenly.
  const float order[16] = float[](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);
  ivec2 place = ivec2(gl_FragCoord.xy) & 3;
  if (shade.a * 16.0 < order[place.y * 4 + place.x] + 0.5) discard;
  shade.a = 1.0;
#endif
#endif
#endif
#ifdef SOFT_DISC
  shade.a *= smoothstep(0.5, 0.1, length(vertexUv - 0.5));
#endif
  result = shade;
}
)";

}  // namespace

// An unknown name gives no bit, so the results for several names can be joined with `|` without a
// check.
std::uint32_t keywordBit(std::string_view name) {
  for (const KeywordName& entry : keywordNames)
    if (entry.name == name) return bit(entry.keyword);
  return 0;
}

std::span<const ShaderProperty> shaderProperties() { return properties; }

// Ids are compared from front to back. The pointer leads into constant data, so it stays valid and
// nobody has to free it.
const ShaderProperty* findShaderProperty(std::int32_t id) {
  for (const ShaderProperty& entry : properties)
    if (entry.id == id) return &entry;
  return nullptr;
}

// The vertex body places a point by its bones or by `placement0` to `placement2`, shakes it, hands
// it on as `worldPosition` and only then bends it. So light, fog and shadow are worked out in the
// flat world, as `shadowMatrix` needs. A bone takes three texels: with `firstBone` 10, bone index
// 5 reads texels 45 to 47. In a flipbook of 4 by 4, frame 5 is column 1, row 4 - 1 - 1 = 2, both
// counted from 0 at the lower left.
std::string vertexShaderSource(std::uint32_t keywords) { return header(keywords).append(vertexBody); }
// In the fragment body a shadow caster returns before light and fog. Emission is added after the
// light but before the fog, so fog acts on it too. `DISSOLVE` reads `mist` and therefore works
// only together with `FOG`, and `DITHERED` only together with both. With dithering, an alpha of
// 0.5 gives 8, which discards the orders 8 to 15 and keeps 8 of 16 pixels.
std::string fragmentShaderSource(std::uint32_t keywords) { return header(keywords).append(fragmentBody); }

namespace {

// A curve at one place: its offset in metres, and its slope in metres for each metre along the
// track.
struct Way {
  float offset, slope;
};

// Before the window offset and slope are 0; after it the offset stays and the slope is 0. Example
// with start 0, length 10, strength 0.01: at z = 5 both formulas give offset 0.25 and slope 0.1,
// so the halves join without a kink. At z = 10 the offset is (25 + 50 - 25) * 0.01 = 0.5.
Way sideways(const Vector4& window, float z) {
  const float u = clamp(z - window.x, 0, window.y), h = window.y * 0.5f;
  if (u < h) return {window.z * u * u, window.z * 2 * u};
  return {window.z * (h * h + 2 * h * (u - h) - (u - h) * (u - h)), window.z * 2 * (window.y - u)};
}

// One full cosine wave, so the hill begins and ends level at height 0. With start 0, length 20 and
// strength 4, its top at z = 10 is 4 * 0.25 * 2 = 2 metres.
Way upward(const Vector4& window, float z) {
  // The lower limit keeps a window of length 0 from causing a division by zero, here and in the
  // slope.
  const float length = std::max(window.y, 0.001f), u = clamp01((z - window.x) / length) * 2 * pi;
  return {window.z * 0.25f * (1 - std::cos(u)), window.z * 0.25f * std::sin(u) * 2 * pi / length};
}

}  // namespace

// Only the point's z counts, and z itself is not moved. Because `way` is squared, the steady bend
// goes the same way in front and behind: a `bend.x` of 0.001 gives 0.9 metres at 30 and at -30.
Vector3 bendOffset(const WorldBlock& world, const Vector3& point) {
  const float from = world.bendOrigin.z, way = point.z - from;
  Vector3 offset(world.bend.x * way * way, world.bend.y * way * way, 0);
  for (int i = 0; i < 2; ++i) {
    Way here = sideways(world.windows[i], from);
    // Taking away the offset and slope at `from` keeps the world straight there, even in the
    // middle of a curve. With the window 0, 10, 0.01, `from` 5 and a point at 10: 0.5 - 0.25 - 0.1
    // * 5 = -0.25.
    offset.x += sideways(world.windows[i], point.z).offset - here.offset - here.slope * way;
    here = upward(world.windows[i + 2], from);
    offset.y += upward(world.windows[i + 2], point.z).offset - here.offset - here.slope * way;
  }
  return offset;
}

}  // namespace engine
