#pragma once

#include <map>
#include <memory>
#include <string>

// The interface to a service for crash reports. This default stores what it gets, and sends nothing. Main thread only.
class CrashCapture {
public:
  // Can be replaced by another implementation.
  static inline std::shared_ptr<CrashCapture> instance = std::make_shared<CrashCapture>();
  virtual ~CrashCapture() = default;

  // Switched on when the game starts, and off when no more errors may be reported.
  virtual void setCapturesExceptions(bool on) { capturesExceptions = on; }
  // Added to every report.
  virtual void setMetadata(const std::string& key, const std::string& value) { metadata[key] = value; }

  bool capturesExceptions = false;
  std::map<std::string, std::string> metadata;
};
