/*
 * Searches the picture tables by id, key, rarity or stat. Each look-up hands a predicate to
 * `first`, some with a message for a failed search, and returns its result by value. The MetaAsset
 * look-ups pass on just the sprite of the row, so a miss there yields an empty sprite asset.
 */
#include "game/meta/tables/SpriteCatalogues.hpp"

#include "engine/base/LowerCase.hpp"
#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

using TableRows::first;
using TableRows::where;

ASSET(CurrencySpritesAsset, engine::ConfigAsset);
ASSET(GadgetSpritesAsset, engine::ConfigAsset);
ASSET(GachaSpriteAsset, engine::ConfigAsset);
ASSET(FrameSpriteAsset, engine::ConfigAsset);
ASSET(GiveThemeAsset, engine::ConfigAsset);
ASSET(StatSpriteAsset, engine::ConfigAsset);
ASSET(MetaAsset, engine::ConfigAsset);
ASSET(VictoryRoadTierSpritesAsset, engine::ConfigAsset);

// Shared by the currency and gadget look-ups. They build the text before searching, even when the
// search then succeeds.
static std::string noSpriteWithId(std::string_view id) {
  return id.empty() ? "id cannot be null" : "cannot find gadget sprite of id:" + std::string(id);
}

CurrencySprite CurrencySpritesAsset::Get(std::string_view id) const {
  // Both sides are lowered, so "Gold" finds a row named "GOLD". The wanted id is converted once,
  // the row ids during the search.
  const std::string wanted = engine::lowerCase(id);
  return first(
      sprites, [&](const CurrencySprite& row) { return engine::lowerCase(row.id) == wanted; }, noSpriteWithId(id));
}

// Unlike the currency look-up, this one needs the exact case.
GadgetSprite GadgetSpritesAsset::Get(std::string_view id) const {
  return first(sprites, where(&GadgetSprite::id, id), noSpriteWithId(id));
}

GachaSprite GachaSpriteAsset::Get(std::string_view key) const {
  return first(sprites, where(&GachaSprite::key, key), "key cannot be null");
}

RarityToSprite FrameSpriteAsset::Get(Rarity rarity) const {
  return first(sprites, where(&RarityToSprite::rarity, rarity), "no such rarity: " + engine::nameOf(rarity));
}

GiveThemeSprite GiveThemeAsset::Get(std::string_view key) const {
  return first(sprites, where(&GiveThemeSprite::key, key));
}

StatSprite StatSpriteAsset::Get(StatType type) const { return first(value, where(&StatSprite::type, type)); }

engine::Asset<engine::Sprite> MetaAsset::GetToken(Rarity rarity) const {
  return first(tokens, where(&Token::rarity, rarity)).sprite;
}

// Both values must match; a chest of the right rarity but another stat is passed over.
engine::Asset<engine::Sprite> MetaAsset::GetTimedChest(Rarity rarity, StatType type) const {
  return first(timedChest, [=](const TimedChest& row) { return row.rarity == rarity && row.type == type; }).sprite;
}

engine::Asset<engine::Sprite> MetaAsset::GetStat(StatType type) const {
  return first(stats, where(&StatSprite::type, type)).sprite;
}

engine::Asset<engine::Sprite> MetaAsset::GetSprite(std::string_view id) const {
  return first(indexedSprites, where(&SpriteWithId::id, id)).sprite;
}
