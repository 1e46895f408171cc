/*
 * Stores the player's chosen name and replaces a blank one when it is read.
 */
#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

namespace PlayerProgress {

struct GameSettingValues {
  std::string displayName;
  FIELDS(displayName)

  void Reset() { displayName = "PLAYER"; }
  std::string DisplayName() const {
    // A name that is empty or consists of spaces gives `npos`. The stored text itself is left
    // unchanged.
    return displayName.find_first_not_of(' ') == displayName.npos ? "PLAYER" : displayName;
  }
  void SetDisplayName(std::string name) { displayName = std::move(name); }
};

// The name that the player has chosen.
class PlayerCustomization : public JsonSaveObject<GameSettingValues> {
public:
  std::string_view KEY() const override { return "Game Settings"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
