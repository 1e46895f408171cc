#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// What the game can ask the device and its operating system.
class System {
public:
  struct Locale {
    std::string language;  // "en", may be empty
    std::string country;   // "US", may be empty
  };
  static Locale locale();
  // The English name of the system's language, such as "German"; "English" if the language is unknown.
  static std::string systemLanguage();
  static std::filesystem::path persistentFolder();
  static std::filesystem::path packagedDataFolder();
  static std::string deviceId();
  // Opens `url` in the user's browser; without a window it is only logged. The address is passed as one argument, never
  // through a shell.
  static void openUrl(std::string_view url);
};

}  // namespace engine
