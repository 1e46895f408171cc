#pragma once

#include "game/devtools/skills/ItemAsset.hpp"
#include "game/framework/config/ConfigAssetHandler.hpp"

// What the framework knows of characters: the item with their base stats, which gives them their global type.
class CharacterInfoAssetBase : public engine::ConfigAsset, public IGlobalTypeConfigAsset {
public:
  engine::Asset<Quennet::Skills::ItemAsset> myBaseStats;
  FIELDS(myBaseStats)

  GLOBALTYPE MyGlobalType() const override { return myBaseStats ? myBaseStats->globalType : GLOBALTYPE::None; }
};
