#pragma once

#include "engine/base/JsonDocument.hpp"

#include <cstdint>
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

// By the extension of the wanted file.
bool hasRecipes(std::string_view path);
std::vector<std::uint8_t> makeFromRecipe(std::string_view path, const engine::JsonValue& recipe);
