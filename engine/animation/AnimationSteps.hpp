#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

class SceneObject;
class Animator;
class ClipPlayer;
class TimelinePlayer;

// Everything that animates, stepped once a frame after the routines and before the late callbacks.
struct AnimationSteps {
  static void run();
  // Forgets what still goes on without an object.
  static void clear();

  static void add(Animator& animator);
  static void remove(Animator& animator);
  static void add(ClipPlayer& player);
  static void remove(ClipPlayer& player);
  static void add(TimelinePlayer& player);
  static void remove(TimelinePlayer& player);
};

// Calls `operation` on every component of the object that has one of this name, with the number as its first int,
// float or enumeration and the text as its first text. False when none has.
bool callOperation(SceneObject& object, std::string_view operation, std::int32_t number, std::string_view text = {});

}  // namespace engine
