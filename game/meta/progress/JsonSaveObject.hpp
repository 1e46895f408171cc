#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Asset.hpp"
#include "engine/content/Preferences.hpp"
#include "game/framework/core/Log.hpp"

#include <string>
#include <string_view>

namespace PlayerProgress {

// Lasting progress: one record, kept as JSON among the preferences. The asset gives the values that Reset leaves alone.
template <class T> class JsonSaveObject : public engine::ConfigAsset {
public:
  T value;

  virtual std::string_view KEY() const = 0;
  virtual void Save() { engine::Preferences::setText(KEY(), engine::toJson(value)); }
  // What cannot be read counts as never saved.
  void Load() {
    const std::string text = engine::Preferences::getText(KEY());
    if (text.empty()) return value.Reset();
    T loaded{};
    try {
      engine::fromJson(text, loaded);
      value = std::move(loaded);
    } catch (const engine::JsonError& error) {
      Log::WriteError("Saved progress is damaged: " + std::string(KEY()) + " " + error.what());
      value.Reset();
    }
  }
};

}  // namespace PlayerProgress
