#pragma once

#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/Label.hpp"
#include "game/level/LevelController.hpp"
#include "game/ui/screens/GUIPanels.hpp"

#include <string>
#include <string_view>

// What the running game has at the moment. A base class of `GameWorld`, and of fixtures that have a `GameWorld` member.
struct GameState {
  static LevelController& level() { return *LevelController::instance; }
  static bool isOpen(GUIPANEL screen) { return GUIPanels::instance && GUIPanels::instance->isPanelActive(screen); }
  // True if there is an active object with this name.
  static bool isSeen(std::string_view name) { return static_cast<bool>(engine::Scenes::findByName(name)); }
  // The text of the label at `path` below the first active object with this name.
  static std::string text(std::string_view name, std::string_view path = "Text") {
    return engine::Scenes::findByName(name)->transform().find(path)->getComponent<engine::Label>()->text();
  }
};
