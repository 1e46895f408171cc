#pragma once

#include "game/framework/config/SettingsFile.hpp"

#include <charconv>
#include <stdexcept>
#include <string>

// What the caller did wrong, in one line.
struct BadArguments : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class Number> Number parseNumber(const std::string& text, Number least, const std::string& what) {
  Number value{};
  const char* const end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value);
  if (result.ec != std::errc() || result.ptr != end || !(value >= least))
    throw BadArguments(what + " must be a number from " + std::to_string(least) + " on, not \"" + text + "\"");
  return value;
}

inline void readSettings(const std::filesystem::path& file) {
  try {
    SettingsFile::read(file);
  } catch (const std::runtime_error& error) {
    throw BadArguments(error.what());
  }
}
