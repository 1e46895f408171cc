/*
 * Swaps the background picture of a reward screen to match a rarity.
 */
#include "game/meta/screens/rewards/AnimatedBackground.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"

#include <algorithm>

COMPONENT(AnimatedBackground, engine::Behaviour);

void AnimatedBackground::ChangeColor(Rarity rarity) {
  if (!instance) return;
  const std::vector<RarityToSprite>& rows = instance->asset->sprites;
  const auto row = std::ranges::find(rows, rarity, &RarityToSprite::rarity);
  // A rarity without a row leaves the previous picture in place.
  if (row == rows.end()) return Log::WriteWarning("no sprite for " + engine::nameOf(rarity));
  instance->image->setSprite(row->background);
}
