#include "tests/support/RunWorld.hpp"

#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"

namespace {

constexpr engine::Vector2 fingerRest(270, 400);

const char* pictureFolder() { return std::getenv("PICTURES"); }

}  // namespace

RunWorld::RunWorld(const Adjust& adjust)
    : GameWorld([&](engine::ApplicationSettings& settings) {
        RaceDirector::skipTheIntroduction();
        if (pictureFolder()) settings.display = engine::ApplicationSettings::Display::Offscreen;
        if (adjust) adjust(settings);
      }) {}

bool RunWorld::startFreeRun(std::uint32_t seed, Site site) {
  if (site == Site::None) return director.startFreeRun(seed);
  if (!director.goHome()) return false;
  std::vector<ThemeInfoAsset::SiteInfo>& sites = ResLoad::instance->themeInfoAsset->SiteInfos;
  const std::vector<ThemeInfoAsset::SiteInfo> shipped = sites;
  for (ThemeInfoAsset::SiteInfo& one : sites)
    one.SiteGameModes = one.Site == site ? SiteGameModeFlags::BasicRun : SiteGameModeFlags::None;
  const bool started = director.startFreeRun(seed);
  sites = shipped;
  return started;
}

void RunWorld::swipe(SWIPETYPE direction) {
  constexpr float pixels = 80;
  const engine::Vector2 way(direction == SWIPETYPE::Right  ? pixels
                            : direction == SWIPETYPE::Left ? -pixels
                                                           : 0,
      direction == SWIPETYPE::Up     ? pixels
      : direction == SWIPETYPE::Down ? -pixels
                                     : 0);
  application.plantTouch({engine::TouchPhase::Began, fingerRest});
  frames();
  application.plantTouch({engine::TouchPhase::Moved, fingerRest + way});
  frames();
  application.plantTouch({engine::TouchPhase::Ended, fingerRest + way});
  frames();
}

void RunWorld::hold() {
  application.plantTouch({engine::TouchPhase::Began, fingerRest});
  frames();
}

void RunWorld::release() {
  application.plantTouch({engine::TouchPhase::Ended, fingerRest});
  frames();
}

void RunWorld::picture(std::string_view name) {
  if (pictureFolder()) application.writePicture(std::filesystem::path(pictureFolder()) / (std::string(name) + ".png"));
}
