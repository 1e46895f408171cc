/*
 * Forwards typed reads and writes to engine::Preferences under the name of the enumerator, so it
 * holds no state of its own. A value belongs to the name and not to the number: enumerators can be
 * reordered freely, but renaming one leaves its stored value behind under the old name.
 */
#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/Preferences.hpp"

#include <string>
#include <string_view>

namespace Quennet::Database {

// Access to the device's preferences, with the names of an enumeration as keys.
template <engine::NamedEnum Key> class PreferencesEnum {
public:
  void DeleteKey(Key key) const { engine::Preferences::remove(nameOf(key)); }
  void DeleteAll() const {
    // Removes only the names in this enumeration; preferences stored under other names stay.
    for (const auto& entry : engine::enumTable<Key>().entries()) engine::Preferences::remove(entry.name);
  }
  // Returns false if the file could not be written.
  bool Save() const { return engine::Preferences::flush(); }

  std::int32_t GetInt(Key key, std::int32_t missing = 0) const {
    return engine::Preferences::getInt(nameOf(key), missing);
  }
  void SetInt(Key key, std::int32_t value) const { engine::Preferences::setInt(nameOf(key), value); }
  // A bool is kept as an int: `missing` goes in as 0 or 1, and a stored number other than 0 reads
  // as true.
  bool GetBool(Key key, bool missing = false) const { return GetInt(key, missing) != 0; }
  void SetBool(Key key, bool value) const { SetInt(key, value); }
  float GetFloat(Key key, float missing = 0) const { return engine::Preferences::getFloat(nameOf(key), missing); }
  void SetFloat(Key key, float value) const { engine::Preferences::setFloat(nameOf(key), value); }
  std::string GetString(Key key, std::string_view missing = {}) const {
    return engine::Preferences::getText(nameOf(key), missing);
  }
  void SetString(Key key, std::string_view value) const { engine::Preferences::setText(nameOf(key), value); }

private:
  static std::string nameOf(Key key) { return engine::nameOf(key); }
};

}  // namespace Quennet::Database
