#pragma once

#include "engine/base/Log.hpp"

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

// Writes debug lines and warnings to the console. Errors are also reported to a server: at most `ExceptionsToLog` of
// them, each with some texts on the state of the game. All functions can be called from any thread, unless their
// comment says otherwise.
//
// The message of an error is a fixed English text, followed by the wrong values. After an error the caller continues.
class Log {
public:
  // The subjects of detailed debug output, as bits.
  enum DetailedDebugLevels : std::int32_t {
    DLevel1 = 1,
    DLevel2 = 2,
    DLevel3 = 4,
    DLevel4 = 8,
    DInputs = 16,
    DMultiplayer = 32,
    DNetwork = 64,
    DDatabase = 128,
    DAI = 256,
    DTransform = 512,
    DMultiplayerEngine = 1024,
    DServices = 2048,  // analytics, adverts and consent
  };

  static void WriteDebug(std::string_view message);
  // Writes nothing unless all bits of `detailedDebugLevel` are switched on.
  static void WriteDebugDetailed(std::string_view type, std::string_view message, std::int32_t detailedDebugLevel);
  static bool ShowDebugDetailed(std::int32_t detailedDebugLevel);
  static void WriteWarning(std::string_view message);
  static void WriteWarning(std::string_view type, std::string_view message);

  // The report contains the call stack.
  static void WriteError(std::string_view message);
  static void WriteError(std::string_view message, std::string_view stacktrace);
  // Treats the error as if it came from another thread, even on the main thread: it is reported with the calls that
  // wait for the next frame.
  static void WriteErrorThreaded(std::string_view message);
  // Call this where the exception is caught. The report contains the call stack of the throw.
  static void WriteException(const std::exception& exception);

  // Returns the message after the local time and the frame number, if these are switched on.
  static std::string ModifyMessage(std::string_view message);
  // Updates the texts on the state of the game. Does nothing on threads other than the main thread.
  static void SetCustomMetaData();
  // Returns these texts, one "key: value" per line. Main thread only.
  static std::string GetErrorReportingMetaDatasString();
  // Returns the functions on the call stack, one per line, without those of the logger.
  static std::string GetStackTraceString();
  // Sends a report without writing to the console and without counting it. If `stackTraceString` is empty, the present
  // call stack is used. Main thread only.
  static void SendErrorMessageToServer(std::string_view message, std::string_view stackTraceString);
  // True while any thread is reporting an error.
  static bool IsLockHeld() { return errorLockCount != 0; }

  // Receives what the engine logs by itself (see engine::setLogHook), and reports errors and exceptions.
  static void HandleLog(std::string_view text, std::string_view stack, engine::LogType type);

  // The number of errors that may still be reported. A new session resets it to `maxReports`.
  static constexpr std::int32_t maxReports = 10;
  static inline std::atomic<std::int32_t> ExceptionsToLog = maxReports;
  static inline std::atomic<std::int32_t> FrameCount = 0;

  // Set from the feature switches when the settings are created. Until then everything is switched on.
  static inline std::atomic<bool> ShowTimestamp = true;
  static inline std::atomic<bool> ShowFrameNumber = true;
  static inline std::atomic<std::int32_t> detailedDebugLevels = -1;
  // If set, errors of the game, or those of the engine, also go to the crash diagnostics as exceptions.
  static inline std::atomic<bool> SendToCloudDiagnostics = true;
  static inline std::atomic<bool> SendEngineErrorsToCloudDiagnostics = true;

  // The functions that MainBase provides for the logger. Without them, errors are only printed.
  struct Reporter {
    bool (*isMainThread)();
    void (*callOnMainThread)(std::function<void()> call);
    // Main thread only, like the next two.
    void (*CallbackSetCustomMetadata)();
    std::string (*metadataText)();
    void (*send)(std::string_view message, std::string_view stack);
  };
  // Null removes the reporter. The reporter must outlive every thread that logs.
  static void setReporter(const Reporter* reporter);

private:
  friend class ErrorLock;
  // Reports an error that the engine has already written to the console. Returns false if it is not reported.
  static bool HandleLog_SendToServer(std::string_view text, std::string_view stack, engine::LogType type);

  static inline std::atomic<std::int32_t> errorLockCount = 0;
};
