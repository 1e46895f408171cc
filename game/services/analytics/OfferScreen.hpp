#pragma once

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <string>

// What analytics tell of an offer.
struct ShownOffer {
  std::string shopId;
  bool triggered = false;  // by the game, not by the player
  Quennet::Base::GUIPANEL fromPanel{};
  GeneralConfigsAsset::IAPPlacement placement{};
};

// A second base of the screens that show an offer: their opening is reported.
class OfferScreen {
public:
  virtual ShownOffer shownOffer() const = 0;

protected:
  ~OfferScreen() = default;
};
