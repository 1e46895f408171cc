#pragma once

#include "engine/base/Math.hpp"

namespace engine {

class Screen {
public:
  static int width();
  static int height();
  // 0 if unknown.
  static float dotsPerInch();
  static void setResolution(int width, int height, bool fullScreen);
  // In pixels, origin at the bottom left.
  static Rect safeArea();
};

}  // namespace engine
