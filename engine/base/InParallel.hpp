#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <future>
#include <thread>
#include <vector>

namespace engine {

// Calls work(0) … work(count - 1) on all processors and returns when they are done. Rethrows an exception of `work`.
template <class Work> void inParallel(std::size_t count, Work work) {
  std::atomic<std::size_t> next = 0;
  const auto help = [&] {
    for (std::size_t i; (i = next++) < count;) work(i);
  };
  std::vector<std::future<void>> helpers;
  const std::size_t processors = std::max(1u, std::thread::hardware_concurrency());
  for (std::size_t i = 1; i < std::min(processors, count); ++i) helpers.push_back(std::async(std::launch::async, help));
  help();
  for (auto& helper : helpers) helper.get();
}

}  // namespace engine
