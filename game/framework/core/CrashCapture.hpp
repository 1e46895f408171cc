#pragma once

#include <map>
#include <memory>
#include <string>

// The service for crash reports. It keeps what it is told and sends nothing. Main thread only.
class CrashCapture {
public:
  // Another may be put here.
  static inline std::shared_ptr<CrashCapture> instance = std::make_shared<CrashCapture>();
  virtual ~CrashCapture() = default;

  // On from the start of the game until its error reports are used up.
  virtual void setCapturesExceptions(bool on) { capturesExceptions = on; }
  // Goes with every report.
  virtual void setMetadata(const std::string& key, const std::string& value) { metadata[key] = value; }

  bool capturesExceptions = false;
  std::map<std::string, std::string> metadata;
};
