/*
 * Sends a HEAD request from a detached thread and keeps only the status code of the answer. The
 * object and the thread share a Work, which lives until both have let go of it. The constructor
 * fills it in before the thread starts; after that, only the stop flag and the atomic status pass
 * between them. One deadline, counted from construction, covers the look-up, connecting, sending
 * and receiving.
 */
#include "engine/net/HeadRequest.hpp"

#include "engine/net/Deadline.hpp"
#include "engine/net/Resolver.hpp"
#include "engine/net/Socket.hpp"
#include "engine/net/WakeFlag.hpp"

#include <algorithm>
#include <charconv>
#include <system_error>
#include <thread>

namespace engine {

struct HeadRequest::Work {
  explicit Work(int timeoutMilliseconds) : deadline(timeoutMilliseconds) {}

  const Deadline deadline;
  std::string host, request;
  std::uint16_t port = 80;
  WakeFlag stop;
  // -1 while the request runs, then 0 or the code.
  std::atomic<int> status = -1;

  bool aimAt(std::string_view url) {
    constexpr std::string_view scheme = "http://";
    // A space or line break in the URL would break up the lines of the request.
    if (!url.starts_with(scheme) || std::ranges::any_of(url, [](unsigned char c) { return c <= ' '; })) return false;
    url.remove_prefix(scheme.size());
    const std::string authority(url.substr(0, url.find('/')));
    const std::string path(url.size() > authority.size() ? url.substr(authority.size()) : "/");
    host = authority.substr(0, authority.find(':'));
    request = "HEAD " + path + " HTTP/1.1\r\nHost: " + authority + "\r\nConnection: close\r\n\r\n";
    // Without a colon the port stays 80. A port that is empty or above 65535 makes the URL bad.
    return host == authority ||
           std::from_chars(&authority[host.size() + 1], authority.data() + authority.size(), port).ec == std::errc();
  }

  int ask(const IpAddress& address) const {
    Socket socket(Socket::Kind::Tcp, address, port);
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(request.data()), request.size());
    if (!socket.connect(deadline.millisecondsLeft(), stop) || !socket.send(bytes, deadline.millisecondsLeft(), stop))
      return 0;
    std::uint8_t start[12];  // "HTTP/1.1 200"
    // TCP may deliver the 12 bytes in pieces, for example 5 and then 7. A timeout, a stop and an
    // early end all count as 0 bytes.
    for (std::span<std::uint8_t> rest = start; !rest.empty();) {
      const std::size_t count = socket.receive(rest, deadline.millisecondsLeft(), stop).value_or(0);
      if (count == 0) return 0;
      rest = rest.subspan(count);
    }
    const std::string_view line(reinterpret_cast<const char*>(start), sizeof start);
    std::uint16_t code = 0;
    // "HTTP/1.1" and the space take up the indices 0 to 8, so the code starts at 9. If no number
    // is there, it stays 0.
    if (line.starts_with("HTTP/1.")) std::from_chars(&line[9], line.data() + line.size(), code);
    return code;
  }

  int run() const {
    for (const IpAddress& address : Resolver::resolve(host).addresses) {
      try {
        // Only an exception, such as a refused connection, leads to the next address. A returned 0
        // is final.
        return ask(address);
      } catch (const std::system_error&) {
        // The next address of the host may be reachable.
      }
    }
    return 0;
  }
};

HeadRequest::HeadRequest(std::string_view url, int timeoutMilliseconds)
    : work_(std::make_shared<Work>(timeoutMilliseconds)) {
  if (work_->aimAt(url))
    std::thread([work = work_] { work->status = work->run(); }).detach();
  else
    work_->status = 0;
}

// Does not wait for the thread. A running look-up goes on, and the first wait after it then ends
// at once.
HeadRequest::~HeadRequest() { work_->stop.set(); }

std::optional<int> HeadRequest::status() const {
  if (const int status = work_->status; status >= 0) return status;
  if (work_->deadline.millisecondsLeft() <= 0)
    return 0;  // the look-up of the host name may take longer than the deadline
  return std::nullopt;
}

}  // namespace engine
