#pragma once

#include "engine/app/Application.hpp"

#include <cstdlib>
#include <filesystem>
#include <string>

// An application without a display, with an empty scene, a fresh data folder and frames of a tenth of a second.
class TestWorld {
public:
  static constexpr float frameTime = 0.1f;

  explicit TestWorld(engine::ApplicationSettings settings = {}) : application(prepared(std::move(settings))) {}
  ~TestWorld() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }

  void frames(int count = 1) {
    for (int i = 0; i < count; ++i) application.step();
  }

  std::filesystem::path folder;
  engine::Application application;

private:
  engine::ApplicationSettings prepared(engine::ApplicationSettings settings) {
    std::string pattern = (std::filesystem::temp_directory_path() / "engine-test-XXXXXX").string();
    folder = mkdtemp(pattern.data());
    settings.dataFolder = folder;
    settings.bootScene.clear();
    if (!settings.fixedFrameTime) settings.fixedFrameTime = frameTime;
    if (!settings.randomSeed) settings.randomSeed = 1;
    return settings;
  }
};
