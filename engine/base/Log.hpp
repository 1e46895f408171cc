#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogType : std::uint8_t { Info, Warning, Error, Exception };

// Writes a message to standard error, with a prefix that names its type and without colour tags, and passes it to the
// log hook. May be called on any thread.
void log(LogType type, std::string_view text, std::string_view stack = {});
inline void logInfo(std::string_view text) { log(LogType::Info, text); }
inline void logWarning(std::string_view text) { log(LogType::Warning, text); }
inline void logError(std::string_view text) { log(LogType::Error, text); }
// Logs the exception that is being handled, with its message and the call stack of its throw.
void logCurrentException(std::string_view where);
// The call stack at which the exception that is being handled was thrown, in the form of `callStack`. Empty if this
// thread has thrown another exception since.
std::string currentExceptionStack();

// One function that receives every message, on the thread that logs it. Messages that the hook logs itself are not
// passed to it. An empty function removes the hook.
using LogHook = std::function<void(std::string_view text, std::string_view stack, LogType type)>;
void setLogHook(LogHook hook);

// The functions that are running, the innermost first, one on each line.
std::string callStack(int skip = 0);

}  // namespace engine
