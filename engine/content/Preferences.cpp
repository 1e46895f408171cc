#include "engine/content/Preferences.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Json.hpp"
#include "engine/base/Log.hpp"

#include <map>
#include <utility>
#include <variant>

namespace engine {

namespace {

using Value = std::variant<std::int32_t, float, std::string>;

// What the file holds: one list for each kind, so that 10.0 comes back as a float.
template <class T> struct StoredValue {
  std::string key;
  T value{};
  FIELDS(key, value)
};
struct StoredPreferences {
  std::vector<StoredValue<std::int32_t>> ints;
  std::vector<StoredValue<float>> floats;
  std::vector<StoredValue<std::string>> texts;
  FIELDS(ints, floats, texts)
};

class Store {
public:
  Store() {
    isOpen = true;
    if (System::persistentFolder().empty()) return;  // in memory only
    file_ = System::persistentFolder() / "preferences.json";
    std::error_code ignored;
    if (std::filesystem::symlink_status(file_, ignored).type() == std::filesystem::file_type::not_found) return;
    try {
      load();
    } catch (const std::exception& error) {
      setAside(error.what());
    }
  }

  static inline bool isOpen = false;
  std::map<std::string, Value, std::less<>> values;
  bool changed = false;
  bool changedInFrame = false;
  bool failed = false;

  void markChanged() { changed = changedInFrame = true; }

  void save() {
    StoredPreferences stored;
    for (const auto& [key, value] : values) {
      if (const auto* integer = std::get_if<std::int32_t>(&value))
        stored.ints.push_back({key, *integer});
      else if (const auto* number = std::get_if<float>(&value))
        stored.floats.push_back({key, *number});
      else
        stored.texts.push_back({key, std::get<std::string>(value)});
    }
    if (!file_.empty()) replaceFile(file_, toJson(stored));
    changed = failed = false;
  }

private:
  void load() {
    const auto bytes = readFile(file_);
    if (!bytes) throw std::runtime_error("it cannot be read");
    StoredPreferences stored;
    fromJson({reinterpret_cast<const char*>(bytes->data()), bytes->size()}, stored);
    for (auto& [key, value] : stored.ints) values[key] = value;
    for (auto& [key, value] : stored.floats) values[key] = value;
    for (auto& [key, value] : stored.texts) values[key] = std::move(value);
  }

  // The next save must not destroy what somebody might still repair.
  void setAside(const char* reason) {
    std::filesystem::path aside = file_;
    aside += ".damaged";
    std::error_code ignored;
    std::filesystem::rename(file_, aside, ignored);
    logError("The preferences are damaged and start empty; the old ones are in " + aside.string() + ": " + reason);
  }

  std::filesystem::path file_;
};

Store& store() {
  static Store store;
  return store;
}

template <class T, class Missing> T get(std::string_view key, Missing missing) {
  const auto& values = store().values;
  const auto found = values.find(key);
  const T* const value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : T(missing);
}

template <class T> void set(std::string_view key, T value) {
  auto& values = store().values;
  const auto found = values.find(key);
  if (found == values.end())
    values.emplace(key, std::move(value));
  else if (found->second == Value(value))
    return;
  else
    found->second = std::move(value);
  store().markChanged();
}

}  // namespace

std::int32_t Preferences::getInt(std::string_view key, std::int32_t missing) { return get<std::int32_t>(key, missing); }
void Preferences::setInt(std::string_view key, std::int32_t value) { set(key, value); }
float Preferences::getFloat(std::string_view key, float missing) { return get<float>(key, missing); }
void Preferences::setFloat(std::string_view key, float value) { set(key, value); }
std::string Preferences::getText(std::string_view key, std::string_view missing) {
  return get<std::string>(key, missing);
}
void Preferences::setText(std::string_view key, std::string_view value) { set(key, std::string(value)); }

bool Preferences::has(std::string_view key) { return store().values.contains(key); }

void Preferences::remove(std::string_view key) {
  auto& values = store().values;
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  store().markChanged();
}

void Preferences::clear() {
  if (!store().values.empty()) store().markChanged();
  store().values.clear();
}

bool Preferences::flush() {
  if (!Store::isOpen || !store().changed) return true;
  try {
    store().save();
    return true;
  } catch (const std::runtime_error& error) {
    logError(error.what());
    store().failed = true;
    return false;
  }
}

bool Preferences::writingFailed() { return Store::isOpen && store().failed; }

void Preferences::endFrame() {
  if (Store::isOpen && std::exchange(store().changedInFrame, false)) flush();
}

}  // namespace engine
