#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Asset.hpp"
#include "engine/content/Preferences.hpp"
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
  // What is damaged is taken from the previous file, and begins anew if it cannot be read there, either. No number
  // comes back below 0 or too large to count on, and a record with a `Mend` puts right there what else no game would
  // have written.
  void Load() {
    const std::string_view key = KEY();
    if (!engine::Preferences::has(key)) engine::Preferences::restore(key);  // nobody removes it: its name is damaged
    if (std::optional<T> stored = engine::Preferences::getRecord<T>(key)) {
      StoredCounts::limit(*stored, 0);
      if constexpr (requires { stored->Mend(); }) stored->Mend();
      value = std::move(*stored);
      return;
    }
    if (!engine::Preferences::getText(key).empty()) engine::Preferences::giveUp(key);
    value.Reset();
  }
};

// Loads every container once, to recover those that are damaged. It must run before the first save, which makes the
// file with the damage the previous one.
void recoverDamaged();

// The entry of this index in a list that grows on demand.
template <class T> T& grownTo(std::vector<T>& list, std::int32_t index) {
  const auto position = static_cast<std::size_t>(index);
  if (list.size() <= position) list.resize(position + 1);
  return list.at(position);
}

}  // namespace PlayerProgress
