#pragma once

#include <memory>
#include <optional>
#include <string_view>

namespace engine {

// Asks an unencrypted web address for its HTTP status, in the background. Destroying the object cancels the request.
class HeadRequest {
public:
  // `url` has the form "http://host[:port][/path]".
  HeadRequest(std::string_view url, int timeoutMilliseconds);
  ~HeadRequest();
  HeadRequest(const HeadRequest&) = delete;

  // Returns nullopt while the request runs. Returns 0 for a bad address, if there is no connection or no answer in
  // time, or if the answer is not HTTP.
  std::optional<int> status() const;

private:
  struct Work;
  std::shared_ptr<Work> work_;
};

}  // namespace engine
