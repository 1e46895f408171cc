#include "engine/base/Log.hpp"

#include "engine/scene/Object.hpp"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <mutex>

namespace engine {

namespace {

std::mutex hookMutex;
std::shared_ptr<const LogHook> hook;
thread_local bool insideHook = false;

constexpr std::string_view prefixOf(LogType type) {
  switch (type) {
    case LogType::Info: return "";
    case LogType::Warning: return "warning: ";
    case LogType::Error: return "error: ";
    case LogType::Exception: return "exception: ";
  }
  return "";
}

void tellHook(LogType type, std::string_view text, std::string_view stack) {
  if (insideHook) return;
  std::shared_ptr<const LogHook> receiver;
  {
    const std::lock_guard lock(hookMutex);
    receiver = hook;
  }
  if (!receiver) return;
  insideHook = true;
  try {
    (*receiver)(text, stack, type);
  } catch (...) {
    logCurrentException("log hook");
  }
  insideHook = false;
}

std::string functionAt(void* address) {
  Dl_info info;
  if (!dladdr(address, &info) || !info.dli_sname) return {};
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
  return status == 0 ? name.get() : info.dli_sname;
}

}  // namespace

void log(LogType type, std::string_view text, std::string_view stack) {
  std::string line;
  line.append(prefixOf(type)).append(text).append("\n");
  if (!stack.empty()) line.append(stack);
  if (line.back() != '\n') line += '\n';
  std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that threads do not mix their lines
  tellHook(type, text, stack);
}

void logCurrentException(std::string_view where) {
  const std::string prefix = where.empty() ? std::string() : std::string(where) + ": ";
  try {
    throw;
  } catch (const MissingReference& error) {
    log(LogType::Exception, prefix + error.what(), error.stack);
  } catch (const std::exception& error) {
    log(LogType::Exception, prefix + error.what());
  } catch (...) {
    log(LogType::Exception, prefix + "unknown exception");
  }
}

void setLogHook(LogHook receiver) {
  const std::lock_guard lock(hookMutex);
  hook = receiver ? std::make_shared<const LogHook>(std::move(receiver)) : nullptr;
}

std::string callStack(int skip) {
  void* addresses[64];
  const int count = backtrace(addresses, 64);
  std::string text;
  for (int i = 1 + skip; i < count; ++i) {
    const std::string name = functionAt(addresses[i]);
    if (name.empty()) continue;
    text.append(name).append("\n");
    if (name == "main") break;
  }
  return text;
}

}  // namespace engine
