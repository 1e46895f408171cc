/*
 * Declares the tables that map ids and enum values to pictures, each a list of small records in a
 * config asset. Most tables pair their list with a `Get` that searches it, so the order of records
 * matters only between duplicates. MetaAsset gathers four lists with a getter for each, and the
 * league shields are a bare list read by position.
 */
#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/StatType.hpp"

#include <string>
#include <string_view>
#include <vector>

// The pictures of the meta screens. The look-ups return the first record that matches, or an empty one.

struct SpriteWithId {
  // Compared with case ignored in CurrencySpritesAsset, but exactly in GadgetSpritesAsset and
  // MetaAsset.
  std::string id;
  engine::Asset<engine::Sprite> sprite;
  FIELDS(id, sprite)
};
using CurrencySprite = SpriteWithId;
using GadgetSprite = SpriteWithId;

class CurrencySpritesAsset : public engine::ConfigAsset {
public:
  std::vector<CurrencySprite> sprites;
  FIELDS(sprites)

  // `id` may be in upper or lower case.
  CurrencySprite Get(std::string_view id) const;
};

class GadgetSpritesAsset : public engine::ConfigAsset {
public:
  std::vector<GadgetSprite> sprites;
  FIELDS(sprites)

  GadgetSprite Get(std::string_view id) const;
};

struct GachaSprite {
  std::string key;  // the id of a chest
  engine::Asset<engine::Sprite> sprite;
  Rarity rarity{};
  FIELDS(key, sprite, rarity)
};

class GachaSpriteAsset : public engine::ConfigAsset {
public:
  std::vector<GachaSprite> sprites;
  FIELDS(sprites)

  GachaSprite Get(std::string_view key) const;
};

struct RarityToSprite {
  Rarity rarity{};
  // Stays transparent in the empty record that a failed look-up returns, so code that tints with
  // it would draw nothing visible.
  engine::Color color = engine::Color::clear;
  engine::Asset<engine::Sprite> sprite;  // the frame of a card with this rarity
  engine::Asset<engine::Sprite> tokenFrame;
  engine::Asset<engine::Sprite> background;  // the background of a reward screen
  FIELDS(rarity, color, sprite, tokenFrame, background)
};

class FrameSpriteAsset : public engine::ConfigAsset {
public:
  std::vector<RarityToSprite> sprites;
  FIELDS(sprites)

  RarityToSprite Get(Rarity rarity) const;
};

struct GiveThemeSprite {
  std::string key;
  std::string display;
  engine::Asset<engine::Sprite> sprite;
  FIELDS(key, display, sprite)
};

class GiveThemeAsset : public engine::ConfigAsset {
public:
  std::vector<GiveThemeSprite> sprites;
  FIELDS(sprites)

  GiveThemeSprite Get(std::string_view key) const;
};

// Record type of two separate tables, StatSpriteAsset::value and MetaAsset::stats; a change in one
// does not reach the other.
struct StatSprite {
  StatType type{};
  engine::Asset<engine::Sprite> sprite;
  FIELDS(type, sprite)
};

class StatSpriteAsset : public engine::ConfigAsset {
public:
  std::vector<StatSprite> value;
  FIELDS(value)

  StatSprite Get(StatType type) const;
};

class MetaAsset : public engine::ConfigAsset {
public:
  struct Token {
    Rarity rarity{};
    engine::Asset<engine::Sprite> sprite;
    FIELDS(rarity, sprite)
  };
  // Rarity and stat form the key together, so either may repeat across records.
  struct TimedChest {
    Rarity rarity{};
    StatType type{};
    engine::Asset<engine::Sprite> sprite;
    FIELDS(rarity, type, sprite)
  };

  std::vector<Token> tokens;
  std::vector<TimedChest> timedChest;
  std::vector<StatSprite> stats;
  // Reached through GetSprite by id, not by position.
  std::vector<SpriteWithId> indexedSprites;
  FIELDS(tokens, timedChest, stats, indexedSprites)

  engine::Asset<engine::Sprite> GetToken(Rarity rarity) const;
  engine::Asset<engine::Sprite> GetTimedChest(Rarity rarity, StatType type) const;
  engine::Asset<engine::Sprite> GetStat(StatType type) const;
  engine::Asset<engine::Sprite> GetSprite(std::string_view id) const;
};

class VictoryRoadTierSpritesAsset : public engine::ConfigAsset {
public:
  // The position is the key, so the order must follow the enum: inserting a league there without a
  // sprite at the same place shifts the later shields. Check the size before indexing, as no
  // look-up here does it.
  std::vector<engine::Asset<engine::Sprite>> tiers;  // by VictoryRoadTier
  FIELDS(tiers)
};
