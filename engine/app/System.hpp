#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// The phone around the game.
class System {
public:
  struct Locale {
    std::string language;  // "en", may be empty
    std::string country;   // "US", may be empty
  };
  static Locale locale();
  // English name: "English", "German".
  static std::string systemLanguage();
  static std::filesystem::path persistentFolder();
  static std::filesystem::path packagedDataFolder();
  static std::string deviceId();
  // Hands the address to the system as one argument, never through a shell.
  static void openUrl(std::string_view url);
};

}  // namespace engine
