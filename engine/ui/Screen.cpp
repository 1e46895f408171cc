/*
 * Keeps the screen's size, density and safe area as state of the whole process, which the device
 * functions write and `Screen` reads. A request for a new resolution goes to the handler if one is
 * set; the stored size then stays as it is until `device::setScreen` is called.
 */
#include "engine/ui/Screen.hpp"

#include "engine/ui/DeviceInput.hpp"

#include <algorithm>
#include <optional>

namespace engine {
namespace {

int screenWidth = 540;
int screenHeight = 960;
float screenDotsPerInch = 200;
std::optional<Rect> screenSafeArea;
void (*resolutionHandler)(int, int, bool) = nullptr;

}  // namespace

int Screen::width() { return screenWidth; }
int Screen::height() { return screenHeight; }
float Screen::dotsPerInch() { return screenDotsPerInch; }
Rect Screen::safeArea() {
  // Without a safe area of its own the whole screen counts, at its current size.
  return screenSafeArea.value_or(Rect(0, 0, static_cast<float>(screenWidth), static_cast<float>(screenHeight)));
}

void Screen::setResolution(int width, int height, bool fullScreen) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  if (resolutionHandler) return resolutionHandler(width, height, fullScreen);
  device::setScreen(width, height, screenDotsPerInch);
}

namespace device {

void setScreen(int width, int height, float dotsPerInch) {
  // At least one pixel, so the size can be a divisor.
  screenWidth = std::max(width, 1);
  screenHeight = std::max(height, 1);
  screenDotsPerInch = dotsPerInch;
}
void setSafeArea(std::optional<Rect> pixels) { screenSafeArea = pixels; }
void setResolutionHandler(void (*handler)(int, int, bool)) { resolutionHandler = handler; }

}  // namespace device
}  // namespace engine
