#pragma once

#include "engine/base/JsonDocument.hpp"

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace engine {
struct MeshData;
}

// Plain meshes, pictures and sounds are written as a few lines of JSON; these make the finished files. What is wrong in
// a recipe throws engine::JsonError with its line.
std::vector<std::uint8_t> makeMesh(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makePicture(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makePortrait(const engine::JsonValue& recipe);  // a picture with "models"
std::vector<std::uint8_t> makeClip(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makeSound(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makeBlocks(const engine::JsonValue& recipe);
// A BlockGroupsAsset as it is written, if each of its races ends with a finish.
std::vector<std::uint8_t> checkBlockGroups(const engine::JsonValue& recipe);

engine::MeshData buildMesh(const engine::JsonValue& recipe);

engine::JsonValue withoutMembers(engine::JsonValue json, std::initializer_list<std::string_view> names);

// An unknown member is an error, but for those named in `beside`, which the caller reads. `record` holds the defaults.
template <class T>
T readRecipe(const engine::JsonValue& json, std::initializer_list<std::string_view> beside = {}, T record = {}) {
  engine::readJson(withoutMembers(json, beside), &record, engine::recordInfo<T>(), {nullptr, true});
  return record;
}

std::vector<std::uint8_t> bytesOf(std::string_view text);

// By the extension of the wanted file.
bool hasRecipes(std::string_view path);
std::vector<std::uint8_t> makeFromRecipe(std::string_view path, const engine::JsonValue& recipe);
