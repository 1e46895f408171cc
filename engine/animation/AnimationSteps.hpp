#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

class SceneObject;
class Animator;
class ClipPlayer;
class TimelinePlayer;

// Steps everything that animates, once a frame after the routines and before `onLateFrame`.
struct AnimationSteps {
  static void run();
  // Shows the first pose of what has been switched on since then. Called before the frame is drawn.
  static void showNew();
  // Ends the camera impulses, which belong to no object.
  static void clear();

  static void add(Animator& animator);
  static void remove(Animator& animator);
  static void add(ClipPlayer& player);
  static void remove(ClipPlayer& player);
  static void add(TimelinePlayer& player);
  static void remove(TimelinePlayer& player);
};

// Calls `operation` on every component of the object that has an operation with this name. Each int, float or
// enumeration parameter gets `number`, and each text parameter gets `text`. Returns false if no component has the
// operation.
bool callOperation(SceneObject& object, std::string_view operation, std::int32_t number, std::string_view text = {});

}  // namespace engine
