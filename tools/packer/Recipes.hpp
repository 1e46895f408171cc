#pragma once

#include "engine/base/JsonDocument.hpp"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace engine {
struct MeshData;
}

// Simple meshes, pictures and sounds are written as a few lines of JSON. These functions make the finished files. A
// mistake in a recipe throws engine::JsonError with its line.
std::vector<std::uint8_t> makeMesh(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makePicture(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makePortrait(const engine::JsonValue& recipe);  // a picture with "models"
std::vector<std::uint8_t> makeClip(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makeSound(const engine::JsonValue& recipe);
std::vector<std::uint8_t> makeBlocks(const engine::JsonValue& recipe);
// Checks that the obstacles of a blocks recipe have templates. `isMade` tells whether the path of a file, which is in
// lower case, ends in the given text.
void checkPieces(const engine::JsonValue& blocks, const std::function<bool(std::string_view)>& isMade);
// Returns a BlockGroupsAsset as it is written, after checking that each of its races ends with a finish.
std::vector<std::uint8_t> checkBlockGroups(const engine::JsonValue& recipe);

engine::MeshData buildMesh(const engine::JsonValue& recipe);

engine::JsonValue withoutMembers(engine::JsonValue json, std::initializer_list<std::string_view> names);

// Reads a recipe into `record`, which holds the defaults. An unknown member is an error, except for those in `beside`,
// which the caller reads.
template <class T>
T readRecipe(const engine::JsonValue& json, std::initializer_list<std::string_view> beside = {}, T record = {}) {
  engine::readJson(withoutMembers(json, beside), &record, engine::recordInfo<T>(), {nullptr, true});
  return record;
}

std::vector<std::uint8_t> bytesOf(std::string_view text);

// The extension of the finished file decides which recipe it has.
bool hasRecipes(std::string_view path);
std::vector<std::uint8_t> makeFromRecipe(std::string_view path, const engine::JsonValue& recipe);
