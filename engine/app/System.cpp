/*
 * Answers questions about the device: language and country, folders and a lasting id; it also
 * opens addresses. The application's settings come before the environment, which lets a test fix
 * the locale. As `settings` asks the running Application, the public calls throw std::logic_error
 * if there is none.
 */
#include "engine/app/System.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Hex.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Random.hpp"

#include <spawn.h>
#include <sys/wait.h>
#include <cstdlib>
#include <thread>

extern char** environ;

namespace engine {

namespace {

const ApplicationSettings& settings() { return Application::instance().settings(); }

// "de_AT.UTF-8" gives "de" and "AT"; "C" and "POSIX" name no language.
System::Locale systemLocale() {
  std::string text;
  // The first variable that is set and not empty wins, so LC_ALL beats LANG.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(variable); value && text.empty()) text = value;
  // Cuts the encoding and the modifier. This has to come before the comparison, so that "C.UTF-8"
  // counts as "C".
  text = text.substr(0, text.find_first_of(".@"));
  if (text == "C" || text == "POSIX") return {};
  const auto gap = text.find('_');
  return {text.substr(0, gap), gap == std::string::npos ? "" : text.substr(gap + 1)};
}

constexpr std::pair<std::string_view, std::string_view> languageNames[] = {
    {"ar", "Arabic"},
    {"cs", "Czech"},
    {"da", "Danish"},
    {"de", "German"},
    {"el", "Greek"},
    {"en", "English"},
    {"es", "Spanish"},
    {"fi", "Finnish"},
    {"fr", "French"},
    {"he", "Hebrew"},
    {"hi", "Hindi"},
    {"hu", "Hungarian"},
    {"id", "Indonesian"},
    {"it", "Italian"},
    {"ja", "Japanese"},
    {"ko", "Korean"},
    {"nb", "Norwegian"},
    {"nl", "Dutch"},
    {"no", "Norwegian"},
    {"pl", "Polish"},
    {"pt", "Portuguese"},
    {"ro", "Romanian"},
    {"ru", "Russian"},
    {"sv", "Swedish"},
    {"th", "Thai"},
    {"tr", "Turkish"},
    {"uk", "Ukrainian"},
    {"vi", "Vietnamese"},
};

}  // namespace

System::Locale System::locale() {
  Locale locale = systemLocale();
  if (settings().language) locale.language = *settings().language;
  if (settings().country) locale.country = *settings().country;
  return locale;
}

std::string System::systemLanguage() {
  const Locale current = locale();
  // Chinese is not in the table, because its name depends on the country: "zh" with "TW" gives
  // ChineseTraditional, with "SG" or no country ChineseSimplified.
  if (current.language == "zh")
    return current.country == "TW" || current.country == "HK" ? "ChineseTraditional" : "ChineseSimplified";
  for (const auto& [code, name] : languageNames)
    if (code == current.language) return std::string(name);
  return "English";
}

std::filesystem::path System::persistentFolder() { return settings().dataFolder; }
std::filesystem::path System::packagedDataFolder() { return settings().contentFolder; }

// The id is created when it is first asked for, and stored in the data folder.
std::string System::deviceId() {
  const auto file = persistentFolder() / "device-id";
  constexpr std::size_t digits = 32;
  const auto stored = readFile(file);
  // A file that is too short counts as having no id and is written anew; the line break after the
  // digits is left out.
  if (stored && stored->size() >= digits) return {stored->begin(), stored->begin() + digits};
  std::string id;
  for (const std::uint8_t byte : newGuid()) appendHex(id, byte);
  std::error_code ignored;
  if (!stored && std::filesystem::exists(file, ignored)) return id;  // it cannot be read just now, and stays
  // If storing fails, the caller still gets an id, and the failure is only logged.
  try {
    replaceFile(file, id + '\n');
  } catch (const std::runtime_error& error) {
    logWarning(error.what());
  }
  return id;
}

void System::openUrl(std::string_view url) {
  if (settings().display != ApplicationSettings::Display::Window) return logInfo("open " + std::string(url));
  // Copies, because posix_spawnp takes pointers to writable, terminated strings, which a
  // string_view does not offer.
  std::string program = "xdg-open", address(url);
  char* const arguments[] = {program.data(), address.data(), nullptr};
  pid_t process;
  if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0)
    return logWarning("cannot open " + address);
  // A child that has ended stays as a zombie until its parent waits for it. `waitpid` blocks, so a
  // thread of its own does that.
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
}

}  // namespace engine
