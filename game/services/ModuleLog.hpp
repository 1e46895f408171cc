#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace YModules {

// The log of one of the publisher's modules. Every line begins with `HEADER`. The arguments replace "{0}", "{1}" and so
// on in the text.
struct ModuleLog {
  using Arguments = std::initializer_list<std::string_view>;

  std::string_view HEADER;

  // Writes only while `Log::DServices` is switched on, because every event causes several such lines.
  void Log(std::string_view text, Arguments arguments = {}) const;
  void LogWarning(std::string_view text, Arguments arguments = {}) const;
  void LogError(std::string_view text, Arguments arguments = {}) const;
  // Logs the exception that is being handled, without the header.
  static void LogException();
};

inline constexpr ModuleLog AnalyticsDebug{"<color=#00B6FF>[Analytics Module] </color>"};
inline constexpr ModuleLog AdsDebug{"<color=#03E271>[Ads Module] </color>"};
inline constexpr ModuleLog UserConsentDebug{"<color=#DB8C83>[User Consent] </color>"};

}  // namespace YModules
