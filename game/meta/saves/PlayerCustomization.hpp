#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

namespace PlayerProgress {

struct GameSettingValues {
  std::string displayName;
  FIELDS(displayName)

  void Reset() { displayName = "PLAYER"; }
  std::string DisplayName() const { return displayName.empty() ? "PLAYER" : displayName; }
  void SetDisplayName(std::string name) { displayName = std::move(name); }
};

// How the player wants to be called.
class PlayerCustomization : public JsonSaveObject<GameSettingValues> {
public:
  std::string_view KEY() const override { return "Game Settings"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
