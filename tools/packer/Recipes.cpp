#include "Recipes.hpp"

namespace {

struct RecipeKind {
  std::string_view extension;
  std::vector<std::uint8_t> (*make)(const engine::JsonValue& recipe);
};

constexpr RecipeKind kinds[] = {{".mesh", makeMesh},
    {".png", makePicture},
    {".wav", makeSound},
    {".clip", makeClip},
    {".blocks.asset", makeBlocks},
    {"BlockGroups.asset", checkBlockGroups}};

}  // namespace

bool hasRecipes(std::string_view path) {
  for (const auto& kind : kinds)
    if (path.ends_with(kind.extension)) return true;
  return false;
}

std::vector<std::uint8_t> makeFromRecipe(std::string_view path, const engine::JsonValue& recipe) {
  for (const auto& kind : kinds)
    if (path.ends_with(kind.extension)) return kind.make(recipe);
  recipe.fail("there are no recipes for such files");
}
