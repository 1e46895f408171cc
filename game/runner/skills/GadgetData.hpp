#pragma once

#include "engine/content/Asset.hpp"

#include <string>
#include <string_view>
#include <vector>

// How a gadget shows itself in a race.
struct GadgetItem {
  std::string GadgetName;  // its id
  FIELDS(GadgetName)
};

// The gadgets of the game.
class GadgetData : public engine::ConfigAsset {
public:
  std::vector<GadgetItem> gadgetItems;
  bool isAltType = false;
  FIELDS(gadgetItems, isAltType)

  // None when there is no such gadget.
  const GadgetItem* GetGadget(std::string_view id) const;
};
