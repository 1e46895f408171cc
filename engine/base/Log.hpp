#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogType : std::uint8_t { Info, Warning, Error, Exception };

// Any thread. Lines go to standard error, errors recognisable as such, and without their colour tags.
void log(LogType type, std::string_view text, std::string_view stack = {});
inline void logInfo(std::string_view text) { log(LogType::Info, text); }
inline void logWarning(std::string_view text) { log(LogType::Warning, text); }
inline void logError(std::string_view text) { log(LogType::Error, text); }
// The exception that is being handled, with its message and the stack of its throw.
void logCurrentException(std::string_view where);
// Where the exception that is being handled was thrown, as callStack shows it; empty when another was thrown since.
std::string currentExceptionStack();

// One receiver of every message, called on the logging thread; its own messages do not come back to it. An empty
// function removes it.
using LogHook = std::function<void(std::string_view text, std::string_view stack, LogType type)>;
void setLogHook(LogHook hook);

// The functions now running, innermost first, one a line.
std::string callStack(int skip = 0);

}  // namespace engine
