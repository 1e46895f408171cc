#pragma once

#include "engine/base/Log.hpp"

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

// Debug and warning lines for the console, and error reports that also leave the device: at most ExceptionsToLog of
// them, each with a few texts on the state of the game. Everything may be called from any thread.
//
// An error is reported with a fixed English text and the offending values behind it; then the caller goes on.
class Log {
public:
  // What detailed debug output is about, as bits.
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
  // Only while every bit of the level is switched on.
  static void WriteDebugDetailed(std::string_view type, std::string_view message, std::int32_t detailedDebugLevel);
  static bool ShowDebugDetailed(std::int32_t detailedDebugLevel);
  static void WriteWarning(std::string_view message);
  static void WriteWarning(std::string_view type, std::string_view message);

  // The report carries the stack of the call.
  static void WriteError(std::string_view message);
  static void WriteError(std::string_view message, std::string_view stacktrace);
  // As from another thread, also on the main one: it is reported with the calls that wait for the next frame.
  static void WriteErrorThreaded(std::string_view message);
  // To be called where the exception is handled: the report carries the stack of its throw.
  static void WriteException(const std::exception& exception);

  // The message behind the local time and the frame number, as far as they are switched on.
  static std::string ModifyMessage(std::string_view message);
  // Brings the texts on the state of the game up to date; does nothing on other threads than the main one.
  static void SetCustomMetaData();
  // Those texts, one "key: value" a line. Main thread.
  static std::string GetErrorReportingMetaDatasString();
  // The functions now running, one a line, without those of the logger.
  static std::string GetStackTraceString();
  // Past the console and the limit of reports; without a stack it takes that of the call. Main thread.
  static void SendErrorMessageToServer(std::string_view message, std::string_view stackTraceString);
  // Some thread is reporting an error.
  static bool IsLockHeld() { return errorLockCount != 0; }

  // Receives what the engine logs by itself (engine::setLogHook) and reports its errors and exceptions.
  static void HandleLog(std::string_view text, std::string_view stack, engine::LogType type);

  // How many more errors may be reported. A new session sets it back to maxReports.
  static constexpr std::int32_t maxReports = 10;
  static inline std::atomic<std::int32_t> ExceptionsToLog = maxReports;
  static inline std::atomic<std::int32_t> FrameCount = 0;

  // Switches of the settings, which set them when they are created; everything is on until then.
  static inline std::atomic<bool> ShowTimestamp = true;
  static inline std::atomic<bool> ShowFrameNumber = true;
  static inline std::atomic<std::int32_t> detailedDebugLevels = -1;
  // Reports of the game, and those of the engine, also go to the crash diagnostics as exceptions.
  static inline std::atomic<bool> SendToCloudDiagnostics = true;
  static inline std::atomic<bool> SendEngineErrorsToCloudDiagnostics = true;

  // What the main behaviour lends the logger. Without it errors are only printed.
  struct Reporter {
    bool (*isMainThread)();
    void (*callOnMainThread)(std::function<void()> call);
    // Main thread only, as the next ones.
    void (*CallbackSetCustomMetadata)();
    std::string (*metadataText)();
    void (*send)(std::string_view message, std::string_view stack);
  };
  // None takes it away again. It must outlive every thread that logs.
  static void setReporter(const Reporter* reporter);

private:
  friend class ErrorLock;
  // An error that the engine has logged: it stands on the console already. False when it is not reported.
  static bool HandleLog_SendToServer(std::string_view text, std::string_view stack, engine::LogType type);

  static inline std::atomic<std::int32_t> errorLockCount = 0;
};
