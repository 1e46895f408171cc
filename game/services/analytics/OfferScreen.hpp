#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <string>

// What analytics reports about an offer.
struct ShownOffer {
  std::string shopId;
  bool triggered = false;  // opened by the game, not by the player
  Quennet::Base::GUIPANEL fromPanel{};
  GeneralConfigsAsset::IAPPlacement placement{};
};

// An additional base class for screens that show an offer. Analytics reports when they open.
class OfferScreen {
public:
  virtual ShownOffer shownOffer() const = 0;

protected:
  ~OfferScreen() = default;
};
