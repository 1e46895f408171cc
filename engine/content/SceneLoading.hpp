#pragma once

#include <string_view>

namespace engine {

// What the application calls to open the content and to change scenes.
struct SceneLoading {
  // Opens the builtin archive and reads the names of the layers. Throws std::runtime_error with a message of one line
  // if there is no such archive.
  static void openBuiltin();
  // Loads the first scene at once. Throws std::runtime_error with a message of one line if there is no such scene.
  static void boot(std::string_view scene);
  // Called at the end of a frame: makes the scene changes that are ready.
  static void run();
};

}  // namespace engine
