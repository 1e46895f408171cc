#pragma once

#include "engine/base/Log.hpp"
#include "game/framework/core/Log.hpp"

#include <string>
#include <utility>

// Collects the errors that are logged while it exists.
class TestErrors {
public:
  TestErrors() {
    Log::ShowTimestamp = Log::ShowFrameNumber = false;
    engine::setLogHook([this](std::string_view text, std::string_view, engine::LogType type) {
      if (type >= engine::LogType::Error) errors.append(text).append("\n");
    });
  }
  ~TestErrors() { engine::setLogHook({}); }

  // Those since the last call, each with a line break.
  std::string take() { return std::exchange(errors, {}); }

private:
  std::string errors;
};
