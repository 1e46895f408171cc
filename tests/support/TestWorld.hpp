#pragma once

#include "engine/app/Application.hpp"
#include "tests/support/TestFolder.hpp"

#include <filesystem>

// An application without a display, with an empty scene and a new data folder. A frame lasts a tenth of a second.
class TestWorld {
public:
  static constexpr float frameTime = 0.1f;

  explicit TestWorld(engine::ApplicationSettings settings = {}) : application(prepared(std::move(settings))) {}

  void frames(int count = 1) {
    for (int i = 0; i < count; ++i) application.step();
  }

private:
  engine::ApplicationSettings prepared(engine::ApplicationSettings settings) {
    settings.dataFolder = folder;
    settings.bootScene.clear();
    if (!settings.fixedFrameTime) settings.fixedFrameTime = frameTime;
    if (!settings.randomSeed) settings.randomSeed = 1;
    return settings;
  }

  TestFolder ownFolder;  // outlives the application

public:
  const std::filesystem::path folder = ownFolder.path;
  engine::Application application;
};
