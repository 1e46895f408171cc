/*
 * Puts the module's header before the formatted text and hands the line to the engine's log.
 * Warnings and errors do not depend on the debug switch.
 */
#include "game/services/ModuleLog.hpp"

#include "engine/base/Log.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

namespace YModules {

void ModuleLog::Log(std::string_view text, Arguments arguments) const {
  // Tested first, so a disabled log formats no text. The `::` is needed because the method `Log`
  // hides the global name.
  if (::Log::ShowDebugDetailed(::Log::DServices))
    engine::logInfo(std::string(HEADER) + Tools::StringFormat(text, arguments));
}

void ModuleLog::LogWarning(std::string_view text, Arguments arguments) const {
  engine::logWarning(std::string(HEADER) + Tools::StringFormat(text, arguments));
}

void ModuleLog::LogError(std::string_view text, Arguments arguments) const {
  engine::logError(std::string(HEADER) + Tools::StringFormat(text, arguments));
}

void ModuleLog::LogException() { engine::logCurrentException(""); }

}  // namespace YModules
