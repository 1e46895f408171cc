#pragma once

#include <string_view>

namespace engine {

// The archives' share of the program's start and of its frames.
struct SceneLoading {
  // Opens the builtin archive and names the layers. Throws std::runtime_error with one line when there is none.
  static void openBuiltin();
  // The first scene, at once. Throws std::runtime_error with one line when there is no such scene.
  static void boot(std::string_view scene);
  // At the end of a frame: the changes that were asked for.
  static void run();
};

}  // namespace engine
