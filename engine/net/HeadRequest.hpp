#pragma once

#include <memory>
#include <optional>
#include <string_view>

namespace engine {

// Asks an unencrypted web address for nothing but its status, in the background. Destroying it breaks the request off.
class HeadRequest {
public:
  // "http://host[:port][/path]"
  HeadRequest(std::string_view url, int timeoutMilliseconds);
  ~HeadRequest();
  HeadRequest(const HeadRequest&) = delete;

  // None while it runs; 0 for a bad address, no connection, no answer in time or one that is not HTTP.
  std::optional<int> status() const;

private:
  struct Work;
  std::shared_ptr<Work> work_;
};

}  // namespace engine
