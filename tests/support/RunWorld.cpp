/*
 * Turns the calls of a test into planted touches and starts of runs. `swipe`, `hold` and `release`
 * are built from `press` and `lift`, and run a frame after each touch they plant. A free run at a
 * chosen site works by changing the game's list of sites for the duration of the start.
 */
#include "tests/support/RunWorld.hpp"

#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"

namespace {

constexpr engine::Vector2 fingerRest(270, 400);

engine::Vector2 fingerAfter(SWIPETYPE swipe) {
  // Indexed by the number of the SWIPETYPE: entry 1 puts the finger at (190, 400), 80 left of its
  // rest.
  constexpr engine::Vector2 ways[] = {{0, 0}, {-80, 0}, {80, 0}, {0, 80}, {0, -80}, {0, 0}};
  return fingerRest + ways[engine::toInt(swipe)];
}

const char* pictureFolder() { return std::getenv("PICTURES"); }

}  // namespace

RunWorld::RunWorld(const Adjust& adjust)
    : GameWorld([&](engine::ApplicationSettings& settings) {
        RaceDirector::skipTheIntroduction();
        if (pictureFolder()) settings.display = engine::ApplicationSettings::Display::Offscreen;
        // Runs last, so a test can override the display chosen above.
        if (adjust) adjust(settings);
      }) {}

bool RunWorld::startFreeRun(std::uint32_t seed, Site site) {
  if (site == Site::None) return director.startFreeRun(seed);
  if (!director.goHome()) return false;
  std::vector<ThemeInfoAsset::SiteInfo>& sites = ResLoad::instance->themeInfoAsset->SiteInfos;
  // `sites` refers to the list in the loaded asset itself, so this copy is put back even if the
  // start fails.
  const std::vector<ThemeInfoAsset::SiteInfo> shipped = sites;
  for (ThemeInfoAsset::SiteInfo& one : sites)
    one.SiteGameModes = one.Site == site ? SiteGameModeFlags::BasicRun : SiteGameModeFlags::None;
  const bool started = director.startFreeRun(seed);
  sites = shipped;
  return started;
}

void RunWorld::swipe(SWIPETYPE direction) {
  hold();
  application.plantTouch({engine::TouchPhase::Moved, fingerAfter(direction)});
  frames();
  // Ends at the point of the Moved touch, so the finger does not jump back as it leaves.
  lift(direction);
  frames();
}

void RunWorld::hold() {
  press();
  frames();
}

void RunWorld::release() {
  lift(SWIPETYPE::None);
  frames();
}

void RunWorld::press() { application.plantTouch({engine::TouchPhase::Began, fingerRest}); }

void RunWorld::lift(SWIPETYPE flick) { application.plantTouch({engine::TouchPhase::Ended, fingerAfter(flick)}); }

void RunWorld::picture(std::string_view name) {
  if (pictureFolder()) application.writePicture(std::filesystem::path(pictureFolder()) / (std::string(name) + ".png"));
}
