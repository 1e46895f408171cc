#pragma once

#include "engine/base/Log.hpp"
#include "game/util/Tools.hpp"

#include <initializer_list>
#include <string>
#include <string_view>

namespace YModules {

// The log of one of the publisher's modules: every line begins with its header. Arguments replace "{0}", "{1}" …
struct ModuleLog {
  using Arguments = std::initializer_list<std::string_view>;

  std::string_view header;

  void Log(std::string_view text, Arguments arguments = {}) const { engine::logInfo(line(text, arguments)); }
  void LogWarning(std::string_view text, Arguments arguments = {}) const { engine::logWarning(line(text, arguments)); }
  void LogError(std::string_view text, Arguments arguments = {}) const { engine::logError(line(text, arguments)); }

  std::string line(std::string_view text, Arguments arguments) const {
    return std::string(header) + Tools::StringFormat(text, arguments);
  }
};

inline constexpr ModuleLog AnalyticsDebug{"<color=#00B6FF>[Analytics Module] </color>"};
inline constexpr ModuleLog AdsDebug{"<color=#03E271>[Ads Module] </color>"};
inline constexpr ModuleLog UserConsentDebug{"<color=#DB8C83>[User Consent] </color>"};

}  // namespace YModules
