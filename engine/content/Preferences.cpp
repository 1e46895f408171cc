/*
 * Keeps named whole numbers, floats and texts in memory and saves them as a JSON file, with the
 * file before it as a reserve. The first use creates the Store, which loads the latest file or, if
 * that is not whole, the previous one. Setters only mark a change; endFrame() or flush() writes
 * it. readRecord() reads a text as a record and can fall back to the text of the previous file,
 * while giveUp() empties a key whose text is lost. When a damaged file cannot be kept, saving
 * stops until the program ends.
 */
#include "engine/content/Preferences.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/base/Log.hpp"

#include <map>
#include <utility>
#include <variant>

namespace engine {

namespace {

using Value = std::variant<std::int32_t, float, std::string>;

// The content of the file. It has one list for each type, so that 10.0 comes back as a float.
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

using Values = std::map<std::string, Value, std::less<>>;

// Otherwise a damaged name would look like a value that was never stored.
const JsonValue& member(const JsonValue& object, std::string_view name) {
  const JsonValue* const found = object.find(name);
  if (!found) object.fail("\"" + std::string(name) + "\" is missing");
  return *found;
}

Values parseValues(std::string_view text) {
  const JsonValue document = parseJson(text);
  for (const char* const list : {"ints", "floats", "texts"})
    for (const JsonValue& entry : member(document, list).items) {
      member(entry, "key");
      member(entry, "value");
    }
  auto stored = readJsonAs<StoredPreferences>(document);
  Values values;
  for (auto& [key, value] : stored.ints) values[key] = value;
  for (auto& [key, value] : stored.floats) values[key] = value;
  for (auto& [key, value] : stored.texts) values[key] = std::move(value);
  return values;
}

struct StoredFile {
  enum class State : std::uint8_t { Missing, Whole, Damaged, Unreadable } state;
  Values values;
  std::string problem;
};
using enum StoredFile::State;

StoredFile readStored(const std::filesystem::path& file) {
  std::error_code error;
  // The link itself is examined, not its target, so a link that leads nowhere does not count as a
  // missing file, which a save would be free to replace.
  if (std::filesystem::symlink_status(file, error).type() == std::filesystem::file_type::not_found) return {Missing};
  if (const auto bytes = readFile(file)) {
    try {
      return {Whole, parseValues({reinterpret_cast<const char*>(bytes->data()), bytes->size()})};
    } catch (const JsonError& damage) {
      return {Damaged, {}, damage.what()};
    }
  }
  // A failed read does not mean that the file is damaged. But a pipe, a folder or a link to itself can never be right.
  const auto status = std::filesystem::status(file, error);
  const bool isNoFile = error ? error == std::errc::too_many_symbolic_link_levels
                              : std::filesystem::exists(status) && !std::filesystem::is_regular_file(status);
  return {isNoFile ? Damaged : Unreadable, {}, isNoFile ? "it is no file" : "it cannot be read"};
}

class Store {
public:
  // flush() and endFrame() look at isOpen first, so that a program that uses no preferences does
  // not create the store, and read the files, just to find nothing to save.
  Store() {
    isOpen = true;
    if (System::persistentFolder().empty()) return;  // in memory only
    file_ = previousFile_ = System::persistentFolder() / "preferences.json";
    previousFile_ += ".previous";
    load();
  }

  static inline bool isOpen = false;
  Values values;
  // Stays set when a save fails, so that a later flush() tries again.
  bool changed = false;
  // Cleared at the end of the frame even if the save fails, so endFrame() tries again after the
  // next change and not in every frame.
  bool changedInFrame = false;
  bool failed = false;
  bool hasLoss = false;

  void markChanged() { changed = changedInFrame = true; }

  // After damage, the first save leaves the previous file alone and makes the latest one whole;
  // the second save moves that one to the previous place. If replaceFile() throws, the marks stay
  // as they were.
  void save() {
    if (mustNotWrite_) return;
    // A damaged file never takes the place of the previous one.
    if (!file_.empty()) replaceFile(file_, text(), isWhole_ ? previousFile_ : std::filesystem::path());
    isWhole_ = true;
    changed = failed = false;
  }

  const Value* previous(std::string_view key) const {
    const auto found = previous_.values.find(key);
    return found == previous_.values.end() ? nullptr : &found->second;
  }
  // The previous values are those from the start of the program, not from the last save. With
  // isWhole_ false, the next save does not put the file with the damaged text in the place of the
  // good one.
  void restore(std::string_view key) {
    const Value* const before = previous(key);
    if (!before) return;
    logError("Damaged preferences: \"" + std::string(key) + "\" is taken from the previous file");
    values.insert_or_assign(std::string(key), *before);
    isWhole_ = false;
    markChanged();
  }
  void giveUp(std::string_view key) {
    logError("Damaged preferences: \"" + std::string(key) + "\" begins anew");
    hasLoss = true;
    isWhole_ = false;
    // The copy must come before the key is overwritten, since keepCopy() writes the values in
    // memory. Only the first lost key makes a copy.
    if (!file_.empty() && !std::exchange(hasCopy_, true)) keepCopy();
    values.insert_or_assign(std::string(key), std::string());
    markChanged();
  }

private:
  void load() {
    StoredFile latest = readStored(file_);
    previous_ = readStored(previousFile_);
    isWhole_ = latest.state == Whole;
    // Copied, not moved, because restore() and readRecord() still need the previous values.
    values = isWhole_ ? std::move(latest.values) : previous_.values;
    if (isWhole_) return;
    for (const StoredFile* const file : {&latest, &previous_})
      if (file->state == Unreadable) return writeNothing(file->problem);
    // If only the latest file is missing, the program ended between the two renames of a save, and nothing is lost.
    if (latest.state == Damaged) setAside(file_, latest.problem);
    if (previous_.state == Damaged) setAside(previousFile_, previous_.problem);
    // Two missing files are a first start and no loss. A damaged latest file is a loss only if the
    // previous one is not whole; a missing latest file is one only if the previous one is damaged.
    hasLoss = previous_.state != Whole && (latest.state == Damaged || previous_.state == Damaged);
    if (previous_.state == Whole) markChanged();  // there shall be two good files again
  }

  // Renames a damaged file, so that the next save does not destroy what could still be repaired.
  void setAside(const std::filesystem::path& file, const std::string& problem) {
    const std::filesystem::path kept = nameForKeptCopy(file_);
    std::error_code error;
    std::filesystem::rename(file, kept, error);
    if (error) return writeNothing("it is damaged and cannot be renamed: " + error.message());
    logError("Damaged preferences are kept as " + kept.string() + ": " + problem);
  }

  void keepCopy() {
    if (previous_.state == Unreadable) return writeNothing("the previous file cannot be read");
    const std::filesystem::path kept = nameForKeptCopy(file_);
    try {
      replaceFile(kept, text());
      logError("Damaged preferences are kept as " + kept.string());
    } catch (const std::runtime_error& error) {
      writeNothing(error.what());
    }
  }

  void writeNothing(const std::string& problem) {
    logError("The preferences in " + file_.string() + " are left as they are, and nothing is saved: " + problem);
    // save() returns early from now on and so never clears `failed`.
    mustNotWrite_ = failed = true;
  }

  std::string text() const {
    StoredPreferences stored;
    for (const auto& [key, value] : values) {
      if (const auto* integer = std::get_if<std::int32_t>(&value))
        stored.ints.push_back({key, *integer});
      else if (const auto* number = std::get_if<float>(&value))
        stored.floats.push_back({key, *number});
      else
        stored.texts.push_back({key, std::get<std::string>(value)});
    }
    return toJson(stored);
  }

  std::filesystem::path file_, previousFile_;
  StoredFile previous_{};      // as it was at the start
  bool isWhole_ = false;       // whether the latest file is undamaged, as far as it is known
  bool hasCopy_ = false;       // a copy of the damaged file has been kept
  bool mustNotWrite_ = false;  // until the program ends
};

// The files are read on the first call, so System::persistentFolder() must give the right folder
// by then.
Store& store() {
  static Store store;
  return store;
}

// There is no conversion: if 10 was stored with setInt(), getFloat() returns `missing`.
template <class T, class Missing> T get(std::string_view key, Missing missing) {
  const auto& values = store().values;
  const auto found = values.find(key);
  const T* const value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : T(missing);
}

// Type and value must both be equal to count as no change: a float 1.0 replaces a stored integer
// 1. A NaN equals nothing, so setting it again marks a change each time.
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
bool Preferences::isEmpty() { return store().values.empty(); }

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
    // save() also returns normally when writing is turned off, and then only `failed` tells.
    return !store().failed;
  } catch (const std::runtime_error& error) {
    logError(error.what());
    store().failed = true;
    return false;
  }
}

// Tries up to four readings: the current text strictly, the previous one strictly, then both again
// less strictly. So a good previous text wins over a current one with an unknown member, but if
// both have one, the current text is used. Each try asks for a fresh object, so that nothing of a
// failed one remains. False can mean an empty text or damage.
bool Preferences::readRecord(std::string_view key, const RecordInfo& info, const std::function<void*()>& fresh) {
  const std::string text = getText(key);
  const Value* const previous = store().previous(key);
  const std::string* const before = previous ? std::get_if<std::string>(previous) : nullptr;
  const auto reads = [&](const std::string& stored, bool strict) {
    try {
      readJson(parseJson(stored), fresh(), info, JsonReading{nullptr, strict});
      return true;
    } catch (const JsonError&) {
      return false;
    }
  };
  if (text.empty()) return false;
  // An unknown member may have a damaged name, or come from a newer version. So strict reading is tried first.
  for (const bool strict : {true, false}) {
    if (reads(text, strict)) return true;
    if (!before || !reads(*before, strict)) continue;
    restore(key);
    return true;
  }
  return false;
}

void Preferences::restore(std::string_view key) { store().restore(key); }
void Preferences::giveUp(std::string_view key) { store().giveUp(key); }
// The notice is used up even if a failed save makes the result false.
bool Preferences::takeLossNotice() { return std::exchange(store().hasLoss, false) && !store().failed; }

bool Preferences::writingFailed() { return Store::isOpen && store().failed; }

void Preferences::endFrame() {
  if (Store::isOpen && std::exchange(store().changedInFrame, false)) flush();
}

}  // namespace engine
