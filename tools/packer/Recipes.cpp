/*
 * Chooses the function that builds a finished file by matching the end of its path against one
 * table.
 */
#include "Recipes.hpp"

#include <algorithm>

namespace {

struct RecipeKind {
  std::string_view extension;
  std::vector<std::uint8_t> (*make)(const engine::JsonValue& recipe);
};

// The first match wins and case counts, so a suffix ending in another entry's must stand before
// it.
constexpr RecipeKind kinds[] = {{".mesh", makeMesh},
    {".png", makePicture},
    {".wav", makeSound},
    {".clip", makeClip},
    {".blocks.asset", makeBlocks},
    {"BlockGroups.asset", checkBlockGroups}};

}  // namespace

// Filters its own copy, top level only, so callers can still read the removed members from theirs.
engine::JsonValue withoutMembers(engine::JsonValue json, std::initializer_list<std::string_view> names) {
  std::erase_if(
      json.items, [&](const engine::JsonValue& member) { return std::ranges::count(names, member.name) > 0; });
  return json;
}

std::vector<std::uint8_t> bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

bool hasRecipes(std::string_view path) {
  for (const auto& kind : kinds)
    if (path.ends_with(kind.extension)) return true;
  return false;
}

std::vector<std::uint8_t> makeFromRecipe(std::string_view path, const engine::JsonValue& recipe) {
  for (const auto& kind : kinds)
    if (path.ends_with(kind.extension)) return kind.make(recipe);
  // Reached exactly when hasRecipes returns false for the path.
  recipe.fail("there are no recipes for such files");
}
