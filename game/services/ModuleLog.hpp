#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace YModules {

// The log of one of the publisher's modules: every line begins with its header. Arguments replace "{0}", "{1}" …
struct ModuleLog {
  using Arguments = std::initializer_list<std::string_view>;

  std::string_view HEADER;

  // There are several for every event, so they are written only while Log::DServices is switched on.
  void Log(std::string_view text, Arguments arguments = {}) const;
  void LogWarning(std::string_view text, Arguments arguments = {}) const;
  void LogError(std::string_view text, Arguments arguments = {}) const;
  // The exception that is being handled, without the header.
  static void LogException();
};

inline constexpr ModuleLog AnalyticsDebug{"<color=#00B6FF>[Analytics Module] </color>"};
inline constexpr ModuleLog AdsDebug{"<color=#03E271>[Ads Module] </color>"};
inline constexpr ModuleLog UserConsentDebug{"<color=#DB8C83>[User Consent] </color>"};

}  // namespace YModules
