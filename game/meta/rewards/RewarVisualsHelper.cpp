/*
 * Looks up a reward group and lets PictureOfReward choose its picture from the sprite tables,
 * which are cached in the members.
 */
#include "game/meta/rewards/RewarVisualsHelper.hpp"

#include "game/meta/progress/MetaContent.hpp"
#include "game/meta/rewards/PictureOfReward.hpp"
#include "game/meta/rewards/RewardGroupAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"

namespace {

// Loads the table on first use. Its file is named after its class.
template <class Table> const Table& keptTable(engine::Asset<Table>& table) {
  if (!table) MetaContent::load(table, "Meta/" + std::string(engine::classInfo<Table>().name));
  return *table;
}

}  // namespace

engine::Asset<engine::Sprite> RewarVisualsHelper::sprite(std::string_view groupID) {
  // All four tables are loaded by the first call, whatever the type of the reward, because the
  // arguments are evaluated before PictureOfReward runs.
  return PictureOfReward(keptTable(_rewardGroupAsset).Get(groupID),
      keptTable(_currencySpritesAsset),
      keptTable(_gachaSpriteAsset),
      keptTable(_gadgetSpritesAsset));
}
