/*
 * Records the last few pictures of the running game and reports short flashes among them. A camera
 * that comes last triggers `onAfterRender`, which shows the frame and calls `take`; that reads the
 * screen, reduces it to blocks and lets `areStray` judge the frames that have two successors by
 * now. Finds go to `strays` and, if wanted, into a picture file.
 */
#include "tests/support/Film.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Png.hpp"
#include "engine/graphics/RenderWorld.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <utility>

COMPONENT(Film, engine::Behaviour);

namespace {

constexpr int columns = 36, rows = 64, blockSize = 5;
// 36 and 64 blocks of 5 pixels make a picture of 180 by 320.
constexpr int width = columns * blockSize, height = rows * blockSize;
constexpr std::size_t mostStrays = 3;  // in a row

// Returns the blocks row by row. The pixels must have the size set by `prepare`, as they are
// indexed with its width.
std::vector<engine::Color32> averages(const std::vector<engine::Color32>& pixels) {
  std::vector<engine::Color32> blocks;
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column) {
      int r = 0, g = 0, b = 0;
      for (int y = row * blockSize; y < (row + 1) * blockSize; ++y)
        for (int x = column * blockSize; x < (column + 1) * blockSize; ++x) {
          const engine::Color32 pixel = pixels[static_cast<std::size_t>(y * width + x)];
          r += pixel.r, g += pixel.g, b += pixel.b;
        }
      const auto average = [](int sum) { return static_cast<std::uint8_t>(sum / (blockSize * blockSize)); };
      blocks.emplace_back(average(r), average(g), average(b));
    }
  return blocks;
}

int difference(engine::Color32 a, engine::Color32 b) {
  // The channel that changes most decides; alpha does not count.
  return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
}

}  // namespace

void Film::prepare(engine::ApplicationSettings& settings) {
  settings.display = engine::ApplicationSettings::Display::Offscreen;
  // Has to come before the new width is set, as it divides by the old one. From 540 pixels to 180,
  // the density falls to a third.
  settings.dotsPerInch *= static_cast<float>(width) / static_cast<float>(settings.screenWidth);
  settings.screenWidth = width;
  settings.screenHeight = height;
  settings.samples = 1;
}

engine::Ref<Film> Film::start() {
  const auto object = engine::SceneObject::create("Film");
  engine::keepAcrossScenes(object);
  const auto camera = object->addComponent<engine::Camera>();  // the last one, which draws nothing itself
  camera->depth = 1000;
  camera->cullingMask = 0;
  // Clearing would wipe out what the other cameras have drawn.
  camera->clearFlags = engine::Camera::Clear::Nothing;
  return object->addComponent<Film>();
}

// Takes the picture when a window would show it: scenes change only after that.
void Film::onAfterRender(engine::Camera&) {
  // Returns at once if it is called again while a picture is being taken.
  if (std::exchange(taking, true)) return;
  engine::RenderWorld::showFrame();
  take();
  taking = false;
}

void Film::take() {
  std::vector<engine::Color32> pixels = engine::GpuDevice::readScreen();
  std::vector<engine::Color32> blocks = averages(pixels);
  frames.push_back({std::move(pixels), std::move(blocks)});
  // A run of `count` frames needs two frames before it and two after it. With seven frames and a
  // count of 3, the run is 2 to 4, between 0, 1 and 5, 6.
  for (std::size_t count = 1; count <= mostStrays && frames.size() >= count + 4; ++count) {
    if (!areStray(frames.size() - 2 - count, count)) continue;
    // The newest picture has the current frame number. At frame 100 with a count of 2, the strays
    // are 97 and 98, so 97 is noted.
    strays.push_back(engine::Time::frameCount() - 1 - static_cast<std::int32_t>(count));
    save("stray-" + std::to_string(strays.back()));
  }
  // Six stay, so the next picture makes the seven that the longest run needs.
  if (frames.size() > mostStrays + 3) frames.pop_front();
}

bool Film::areStray(std::size_t first, std::size_t count) const {
  constexpr int visible = 30;  // of 255
  const std::size_t before = first - 1, after = first + count;
  int strayBlocks = 0;
  for (std::size_t block = 0; block < columns * rows; ++block) {
    const auto change = [&](std::size_t a, std::size_t b) {
      return difference(frames[a].blocks[block], frames[b].blocks[block]);
    };
    // The movement just before and just after the run raises the limit, so that parts which change
    // all the time are not taken for strays.
    const int usual = std::max(change(before - 1, before), change(after, after + 1));
    int least = 255;
    // Every frame of the run must differ from both sides. After a lasting change, such as a cut,
    // the run resembles what follows, and this stays small.
    for (std::size_t i = first; i < after; ++i) least = std::min({least, change(before, i), change(i, after)});
    // A still block has to change by more than 30, one that usually changes by 10 by more than 60.
    strayBlocks += least > visible + 3 * usual;
  }
  // Of 2304 blocks, at least 139 must stand out.
  return strayBlocks > columns * rows * 6 / 100;
}

void Film::save(const std::string& name) const {
  const char* const folder = std::getenv("PICTURES");
  if (!folder) return;
  const int count = static_cast<int>(frames.size());
  engine::Picture strip{count * width, height, {}};
  // Puts the frames side by side with the oldest on the left, so each line of the strip takes one
  // line from every frame in turn.
  for (int y = 0; y < height; ++y)
    for (const Frame& frame : frames)
      strip.pixels.insert(strip.pixels.end(), frame.pixels.begin() + y * width, frame.pixels.begin() + (y + 1) * width);
  // The alpha read from the screen would otherwise make parts of the file transparent.
  for (engine::Color32& pixel : strip.pixels) pixel.a = 255;
  const std::vector<std::uint8_t> png = engine::encodePng(strip);
  std::ofstream out(std::filesystem::path(folder) / (name + ".png"), std::ios::binary);
  out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
}
