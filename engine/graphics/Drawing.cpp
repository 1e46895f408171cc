/*
 * Opens the display that the settings ask for and brings each frame to it. `window` is set only
 * for Display::Window, and the other functions test it to choose their path. open comes first, and
 * close takes everything down again.
 */
#include "engine/graphics/Drawing.hpp"

#include "engine/app/Window.hpp"
#include "engine/graphics/GlobalValues.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Png.hpp"
#include "engine/graphics/RenderWorld.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Screen.hpp"

#include <fstream>
#include <memory>

namespace engine {

namespace {
std::unique_ptr<Window> window;
}

void Drawing::open(const ApplicationSettings& settings) {
  using enum ApplicationSettings::Display;
  if (settings.display == Offscreen)
    GpuDevice::openOffscreen(settings.screenWidth, settings.screenHeight, settings.samples);
  if (settings.display == Window) {
    window = std::make_unique<engine::Window>(settings.productName, settings.screenWidth, settings.screenHeight);
    GpuDevice::openInWindow(settings.screenWidth, settings.screenHeight, settings.samples);
    device::setResolutionHandler([](int width, int height, bool fullScreen) {
      window->resize(width, height, fullScreen);
      device::setScreen(width, height, Screen::dotsPerInch());
    });
  }
}

void Drawing::close() {
  // The handler uses `window`, so it is removed before the window is destroyed.
  if (window) device::setResolutionHandler(nullptr);
  GlobalValues::clear();
  GpuDevice::close();
  // The window goes last, after the device that was opened in it has closed.
  window.reset();
}

void Drawing::takeEvents() {
  if (window) window->takeEvents();
}

void Drawing::drawFrame() {
  // Runs with or without a window, so the world moves on even when nothing is shown.
  RenderWorld::stepFrame();
  if (!window) return RenderWorld::lookFrame();
  RenderWorld::showFrame();
  GpuDevice::showInWindow(window->screenArea());
  window->show();
}

bool Drawing::writePicture(const std::filesystem::path& file) {
  if (!GpuDevice::isOpen()) return false;
  RenderWorld::showFrame();
  Picture picture{GpuDevice::screenWidth(), GpuDevice::screenHeight(), GpuDevice::readScreen()};
  // Camera backgrounds may have an alpha of 0, which would leave the saved picture transparent
  // there.
  for (Color32& pixel : picture.pixels) pixel.a = 255;
  const std::vector<std::uint8_t> png = encodePng(picture);
  std::ofstream out(file, std::ios::binary);
  out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
  // Flushing first makes late write errors count. A file that could not be opened also ends in
  // false here.
  return !png.empty() && out.flush().good();
}

}  // namespace engine
