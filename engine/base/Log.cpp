#include "engine/base/Log.hpp"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <cstdio>
#include <cstdlib>
#include <cstring>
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

// Removes tags such as <color=red>, which a terminal would print literally.
void removeColorTags(std::string& line) {
  for (const std::string_view tag : {"<color=", "</color"}) {
    for (std::size_t at = line.find(tag); at != line.npos; at = line.find(tag, at)) {
      const std::size_t end = line.find_first_of("> \n", at);
      if (end != line.npos && line[end] == '>')
        line.erase(at, end + 1 - at);
      else
        ++at;
    }
  }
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

// The return addresses of the functions that are running.
struct Callers {
  static constexpr int most = 64;
  void* addresses[most];
  int count = 0;

  void take() { count = backtrace(addresses, most); }
  std::string text(int skip) const;
};

// The call stack of this thread's latest throw. Only addresses are kept: looking up names would cost too much for
// exceptions that are caught.
thread_local Callers lastThrow;
thread_local const void* lastThrown = nullptr;

// A function without an exported name shows as "game+0x1f30", which addr2line can look up.
std::string functionAt(void* address) {
  Dl_info info;
  if (!dladdr(address, &info)) return "?";
  if (!info.dli_sname) {
    const std::string_view file = info.dli_fname;
    char offset[24];
    std::snprintf(offset, sizeof offset, "+%#tx", static_cast<char*>(address) - static_cast<char*>(info.dli_fbase));
    return std::string(file.substr(file.rfind('/') + 1)) + offset;
  }
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
  return status == 0 ? name.get() : info.dli_sname;
}

std::string Callers::text(int skip) const {
  std::string lines;
  for (int i = skip; i < count; ++i) {
    const std::string name = functionAt(addresses[i]);
    lines.append(name).append("\n");
    if (name == "main") break;
  }
  return lines;
}

}  // namespace

void log(LogType type, std::string_view text, std::string_view stack) {
  std::string line;
  line.append(prefixOf(type)).append(text).append("\n");
  removeColorTags(line);
  if (!stack.empty()) line.append(stack);
  if (line.back() != '\n') line += '\n';
  std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that threads do not mix their lines
  tellHook(type, text, stack);
}

void logCurrentException(std::string_view where) {
  const std::string prefix = where.empty() ? std::string() : std::string(where) + ": ";
  const std::string stack = currentExceptionStack();
  try {
    throw;
  } catch (const std::exception& error) {
    log(LogType::Exception, prefix + error.what(), stack);
  } catch (...) {
    log(LogType::Exception, prefix + "unknown exception", stack);
  }
}

void setLogHook(LogHook receiver) {
  const std::lock_guard lock(hookMutex);
  hook = receiver ? std::make_shared<const LogHook>(std::move(receiver)) : nullptr;
}

std::string callStack(int skip) {
  Callers callers;
  callers.take();
  return callers.text(1 + skip);
}

std::string currentExceptionStack() {
  const std::exception_ptr current = std::current_exception();
  // An exception_ptr holds nothing but the address of the thrown object.
  static_assert(sizeof current == sizeof(void*));
  const void* thrown = nullptr;
  std::memcpy(&thrown, static_cast<const void*>(&current), sizeof thrown);
  return thrown && thrown == lastThrown ? lastThrow.text(1) : std::string();
}

}  // namespace engine

// Replaces the C++ runtime's function that throws: it records the call stack, then calls the runtime's function. It has
// a name of its own here, because g++ and clang expect different types in a declaration of `__cxa_throw`.
extern "C" [[noreturn]] __attribute__((visibility("default"))) void recordAndThrow(
    void* thrown, void* type, void (*destroy)(void*)) asm("__cxa_throw");
void recordAndThrow(void* thrown, void* type, void (*destroy)(void*)) {
  using Throw = void (*)(void*, void*, void (*)(void*));
  static const auto runtimeThrow = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  engine::lastThrow.take();
  engine::lastThrown = thrown;
  runtimeThrow(thrown, type, destroy);
  __builtin_unreachable();
}
