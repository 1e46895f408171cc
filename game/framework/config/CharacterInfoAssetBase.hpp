#pragma once

#include "game/devtools/skills/ItemAsset.hpp"
#include "game/framework/config/ConfigAssetHandler.hpp"

// The part of the character catalogue that the framework knows: the item with the base stats, which also gives the
// characters their global type.
class CharacterInfoAssetBase : public engine::ConfigAsset, public IGlobalTypeConfigAsset {
public:
  engine::Asset<Quennet::Skills::ItemAsset> myBaseStats;
  FIELDS(myBaseStats)

  GLOBALTYPE MyGlobalType() const override { return myBaseStats ? myBaseStats->globalType : GLOBALTYPE::None; }
};
