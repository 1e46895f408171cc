#pragma once

#include "engine/net/Certificate.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// The client's side of TLS 1.2, over memory: its owner carries the bytes from and to the socket. One thread at a time.
class TlsClient {
public:
  // What the system has against a server's certificate, as bits.
  enum PolicyErrors : std::uint8_t { NotAvailable = 1, NameMismatch = 2, ChainErrors = 4 };
  // Has the last word, inside `handshake`. The certificates are those that the server has sent, its own first.
  using VerifyHook = std::function<bool(const std::vector<Certificate>& presented, int policyErrors)>;
  enum class Progress : std::uint8_t { WantsData, Done, Failed };

  // The host is a name or an address. Throws std::runtime_error.
  TlsClient(std::string host, VerifyHook verify);
  ~TlsClient();

  void feed(std::span<const std::uint8_t> ciphertext);
  // What is to be sent; every other call may add to it.
  std::vector<std::uint8_t> takeOutput();

  Progress handshake();
  // The handshake is done, with an accepted certificate and a cipher of at least 128 bits.
  bool isEncrypted() const;
  // 0: nothing has arrived; none: the stream has ended, by a notice or an error.
  std::optional<std::size_t> read(std::span<std::uint8_t> plaintext);
  // False, and nothing leaves, unless it is encrypted.
  bool write(std::span<const std::uint8_t> plaintext);
  // Tells the server that nothing more comes.
  void writeCloseNotice();

private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
