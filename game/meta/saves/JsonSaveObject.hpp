#pragma once

#include "engine/base/Json.hpp"
#include "engine/content/Asset.hpp"
#include "engine/content/Preferences.hpp"
#include "game/util/maths/StoredCounts.hpp"

#include <string>
#include <string_view>

namespace PlayerProgress {

// A record of lasting progress, which is stored as JSON in the preferences. Fields that the record's `Reset` does not
// touch start with the values of the asset. Call `Save` after changing the record; everything saved in one frame is
// written to the disk together, at the end of the frame.
template <class T> class JsonSaveObject : public engine::ConfigAsset {
public:
  T value;

  virtual std::string_view KEY() const = 0;
  virtual void Save() { engine::Preferences::setText(KEY(), engine::toJson(value)); }
  // Reads the stored record. If it is damaged, the one in the previous preferences file is used; if that is unreadable,
  // too, the record is reset. Numbers below 0 or too large to calculate with are limited. If the record has a `Mend`
  // function, this corrects other values that the game would never have written.
  void Load() {
    const std::string_view key = KEY();
    // The game never removes a record. If the key is missing, its name may be damaged.
    if (!engine::Preferences::has(key)) engine::Preferences::restore(key);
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

// Loads every container once, to recover the damaged ones. Call it before the first save, which makes the damaged file
// the previous one.
void recoverDamaged();

// Returns the entry at `index`. The list grows if it is too short.
template <class T> T& grownTo(std::vector<T>& list, std::int32_t index) {
  const auto position = static_cast<std::size_t>(index);
  if (list.size() <= position) list.resize(position + 1);
  return list.at(position);
}

}  // namespace PlayerProgress
