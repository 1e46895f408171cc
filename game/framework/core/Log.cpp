/*
 * Writes lines to the console and sends a limited number of error reports to a server. WriteError
 * goes through report(), which takes the ErrorLock and calls deliver() at once on the main thread;
 * another thread queues a call that runs deliver() there. deliver() prints the message, refreshes
 * the metadata and sends the report as long as ExceptionsToLog is above 0. HandleLog is the second
 * way in, for what the engine logs by itself, and shares the lock and the budget. Without a
 * Reporter, nothing is sent.
 */
#include "game/framework/core/Log.hpp"

#include "game/framework/core/CrashCapture.hpp"
#include "game/util/Tools.hpp"

#include <chrono>
#include <mutex>
#include <thread>

using engine::LogType;

namespace {

// Not owned. The functions here load it once into a local, so that a concurrent setReporter cannot
// change it between the null test and the call.
std::atomic<const Log::Reporter*> reporter = nullptr;

// Decides what counts as the main thread while no reporter is set. It is the thread that runs the
// static initialisation.
const std::thread::id firstThread = std::this_thread::get_id();

bool isMainThread() {
  const Log::Reporter* const main = reporter;
  return main ? main->isMainThread() : std::this_thread::get_id() == firstThread;
}

void print(LogType type, std::string_view message) { engine::log(type, message); }

// Counts one error report. Returns false if no more reports are allowed.
bool takeReport() {
  // The test and the decrement are separate atomic steps. The callers hold the error lock, so that
  // two reports cannot both use the last unit.
  if (Log::ExceptionsToLog <= 0) return false;
  --Log::ExceptionsToLog;
  return true;
}

}  // namespace

// Serialises all error reports. A thread that does not get the lock within 2 seconds drops its report, so that logging
// never blocks a thread for longer.
class ErrorLock {
public:
  ErrorLock() : held(GetLockTimeout(2000)) {
    // The count changes only while the mutex is held. It is 1 for the first lock of a thread and 2
    // for a lock taken within that report.
    if (held) lockCount = ++Log::errorLockCount;
  }
  ~ErrorLock() {
    if (held) ReleaseLock();
  }
  ErrorLock(const ErrorLock&) = delete;

  explicit operator bool() const { return held; }
  // False inside another report of the same thread.
  bool isOutermost() const { return lockCount == 1; }

private:
  // Never destroyed, because threads may log until the program ends.
  static std::recursive_mutex& errorLockMutex() {
    static auto* const mutex = new std::recursive_mutex;
    return *mutex;
  }
  // Polls the lock, because the thread sanitizer does not support the timed lock of the standard library.
  static bool GetLockTimeout(std::int32_t timeoutMillis) {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + std::chrono::milliseconds(timeoutMillis);
    while (!errorLockMutex().try_lock()) {
      if (Clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
  static void ReleaseLock() {
    // Must come before the unlock. Otherwise the next thread could count to 2 and take its own
    // report for a nested one.
    --Log::errorLockCount;
    errorLockMutex().unlock();
  }

  bool held;
  std::int32_t lockCount = 0;
};

namespace {

// An error report. `consoleStack` is added to its message on the console.
struct Report {
  // Views only: the strings behind them must live until deliver() returns.
  std::string_view message;
  std::string_view stack;  // sent to the server
  std::string consoleStack;
};

// Call this on the main thread, or within another report.
void deliver(const ErrorLock& lock, const Report& report) {
  const std::string decorated = Log::ModifyMessage(report.message);
  // A nested report is only printed. It touches neither the budget nor the metadata, so an error
  // logged by the metadata callback cannot start another round.
  if (!lock.isOutermost()) {
    print(LogType::Error, decorated + report.consoleStack);
    return;
  }
  Log::SetCustomMetaData();
  const std::string metadata = Log::GetErrorReportingMetaDatasString();
  if (!takeReport()) {
    print(LogType::Error, decorated + report.consoleStack + "\n" + metadata);
    return;
  }
  // The server gets the plain message; the time and the frame number appear only on the console.
  Log::SendErrorMessageToServer(report.message, report.stack);
  if (Log::SendToCloudDiagnostics)
    print(LogType::Exception, decorated);
  else
    print(LogType::Error, decorated + report.consoleStack);
  print(LogType::Info, "metadatas: " + metadata);
}

// The caller must hold the error lock.
void WriteErrorThreadedImpl(std::string_view text, std::string_view stacktrace) {
  std::string message = "Thread " + std::string(text);
  const Log::Reporter* const main = reporter;
  if (!main) {
    print(LogType::Error, Log::ModifyMessage(message));
    return;
  }
  // Taken here, because the queued call would see the stack of the main thread.
  std::string stack = stacktrace.empty() ? Log::GetStackTraceString() : std::string(stacktrace);
  // The call owns its strings, as the caller's views may be gone when it runs. It takes the lock
  // itself, because the present one may be released by then.
  main->callOnMainThread([message = std::move(message), stack = std::move(stack)] {
    if (const ErrorLock lock; lock) deliver(lock, {message, stack, "\nstack '" + stack + "'"});
  });
}

// On another thread, only an outermost report is queued. A nested one goes to deliver(), which
// prints it and returns before the steps that need the main thread.
void report(std::string_view message, std::string_view stack, std::string consoleStack) {
  const ErrorLock lock;
  if (!lock) return;
  if (lock.isOutermost() && !isMainThread())
    WriteErrorThreadedImpl(message, stack);
  else
    deliver(lock, {message, stack, std::move(consoleStack)});
}

}  // namespace

void Log::setReporter(const Reporter* newReporter) { reporter = newReporter; }

std::string Log::ModifyMessage(std::string_view message) {
  constexpr std::string_view gap = "       ";
  std::string text;
  if (ShowTimestamp) text = Tools::timeString();
  // With both switches on, frame 120 adds " f120" to the time; with the frame number alone, the
  // text is "120". With both off, the gap is left out too.
  if (ShowFrameNumber) text += (ShowTimestamp ? " f" : "") + std::to_string(FrameCount);
  if (!text.empty()) text += gap;
  return text.append(message);
}

void Log::WriteDebug(std::string_view message) { print(LogType::Info, ModifyMessage(message)); }

void Log::WriteDebugDetailed(std::string_view type, std::string_view message, std::int32_t detailedDebugLevel) {
  if (ShowDebugDetailed(detailedDebugLevel)) WriteDebug(std::string(type).append(": ").append(message));
}

bool Log::ShowDebugDetailed(std::int32_t detailedDebugLevel) {
  // With 48 switched on (DInputs and DMultiplayer), level 16 gives 16 and passes, while level 80
  // also gives 16 and fails. Level 0 passes with any setting.
  return (detailedDebugLevels & detailedDebugLevel) == detailedDebugLevel;
}

void Log::WriteWarning(std::string_view message) { print(LogType::Warning, ModifyMessage(message)); }

void Log::WriteWarning(std::string_view type, std::string_view message) {
  WriteWarning(std::string(type).append(": ").append(message));
}

void Log::WriteError(std::string_view message) { report(message, {}, {}); }

void Log::WriteError(std::string_view message, std::string_view stacktrace) {
  report(message, stacktrace, "\nstacktrace:" + (stacktrace.empty() ? " null" : std::string(stacktrace)));
}

void Log::WriteErrorThreaded(std::string_view message) {
  if (const ErrorLock lock; lock) WriteErrorThreadedImpl(message, {});
}

void Log::WriteException(const std::exception& exception) {
  WriteError(exception.what(), engine::currentExceptionStack());
}

void Log::SetCustomMetaData() {
  const Reporter* const main = reporter;
  if (!main || !isMainThread()) return;
  try {
    main->CallbackSetCustomMetadata();
  } catch (const std::exception& exception) {
    // Printed directly, as WriteError would begin a nested report. The exception ends here, and
    // the report continues with the texts as they stand.
    print(LogType::Error,
        std::string("Set custom metadata failed ") + exception.what() +
            "\nStackTrace: " + engine::currentExceptionStack());
  }
}

void Log::SendErrorMessageToServer(std::string_view message, std::string_view stackTraceString) {
  if (const Reporter* const main = reporter)
    main->send(message, stackTraceString.empty() ? GetStackTraceString() : std::string(stackTraceString));
}

std::string Log::GetStackTraceString() {
  // The newline in front lets a logger function on the first line match as well.
  const std::string stack = "\n" + engine::callStack();
  const std::size_t own = stack.rfind("\nLog::");
  // Continues after the last line that begins with "Log::". For "\nLog::A\nLog::B\nGame::Run",
  // `own` is 7, the next newline is at 14, and the text from 15 on is "Game::Run". Without a
  // match, only the added newline is cut off.
  return stack.substr(own == std::string::npos ? 1 : stack.find('\n', own + 1) + 1);
}

std::string Log::GetErrorReportingMetaDatasString() {
  const Reporter* const main = reporter;
  return main ? main->metadataText() : "main null";
}

bool Log::HandleLog_SendToServer(std::string_view text, std::string_view stack, LogType type) {
  const Reporter* const main = reporter;
  if (!main) return false;
  if (ExceptionsToLog <= 0) {
    if (isMainThread()) CrashCapture::instance->setCapturesExceptions(false);
    return false;
  }
  const std::string message = (type == LogType::Error ? "Error: " : "Exception: ") + std::string(text);
  const std::string sentStack = stack.empty() ? "null " + GetStackTraceString() : std::string(stack);
  const auto send = [](std::string_view message, std::string_view stack) {
    // Taken before the test below, so that the report that uses the last unit also switches the
    // capture off. A queued call may find the budget empty by the time it runs; then nothing is
    // sent.
    const bool taken = takeReport();
    if (ExceptionsToLog <= 0) CrashCapture::instance->setCapturesExceptions(false);
    if (!taken) return;
    SetCustomMetaData();
    SendErrorMessageToServer(message, stack);
  };
  if (isMainThread()) {
    send(message, sentStack);
  } else {
    main->callOnMainThread([send, message = "Thread " + message, sentStack] {
      if (const ErrorLock lock; lock) send(message, sentStack);
    });
  }
  // Also true for a queued report, although its budget is taken only when the call runs.
  return true;
}

void Log::HandleLog(std::string_view text, std::string_view stack, LogType type) {
  if (type != LogType::Error && type != LogType::Exception) return;
  // While a report is in progress, exceptions are its own output.
  if (type == LogType::Exception && IsLockHeld()) return;
  // Taken after the test above, which would otherwise see this very lock. A call from within a
  // report of the same thread gets the count 2 and is dropped.
  const ErrorLock lock;
  if (!lock || !lock.isOutermost()) return;
  if (HandleLog_SendToServer(text, stack, type) && type == LogType::Error && SendEngineErrorsToCloudDiagnostics)
    print(LogType::Exception, ModifyMessage(text));
}
