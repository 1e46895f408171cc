#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Asset.hpp"
#include "engine/content/Preferences.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/maths/StoredCounts.hpp"

#include <string>
#include <string_view>

namespace PlayerProgress {

// Lasting progress: one record, kept as JSON among the preferences. The asset gives the values that the record's Reset
// leaves alone. Whoever changes a record saves it; what is saved in one frame reaches the disk together, at its end.
template <class T> class JsonSaveObject : public engine::ConfigAsset {
public:
  T value;

  virtual std::string_view KEY() const = 0;
  virtual void Save() { engine::Preferences::setText(KEY(), engine::toJson(value)); }
  // What cannot be read counts as never saved. No number comes back below 0 or too large to count on, and a record with
  // a `Mend` puts right there what else no game would have written.
  void Load() {
    const std::string text = engine::Preferences::getText(KEY());
    if (text.empty()) return value.Reset();
    T loaded{};
    try {
      engine::fromJson(text, loaded);
      StoredCounts::limit(loaded, 0);
      if constexpr (requires { loaded.Mend(); }) loaded.Mend();
      value = std::move(loaded);
    } catch (const engine::JsonError& error) {
      Log::WriteError("Saved progress is damaged: " + std::string(KEY()) + " " + error.what());
      value.Reset();
    }
  }
};

// The entry of this index in a list that grows on demand.
template <class T> T& grownTo(std::vector<T>& list, std::int32_t index) {
  const auto position = static_cast<std::size_t>(index);
  if (list.size() <= position) list.resize(position + 1);
  return list.at(position);
}

}  // namespace PlayerProgress
