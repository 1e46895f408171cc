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

// The client side of TLS 1.2. It works in memory: its owner carries the bytes to and from the socket. One thread at a
// time.
class TlsClient {
public:
  // What is wrong with a server's certificate, as bits.
  enum PolicyErrors : std::uint8_t { NotAvailable = 1, NameMismatch = 2, ChainErrors = 4 };
  // Decides during `handshake` whether to accept the server. `presented` are the certificates that the server has sent,
  // its own first.
  using VerifyHook = std::function<bool(const std::vector<Certificate>& presented, int policyErrors)>;
  enum class Progress : std::uint8_t { WantsData, Done, Failed };

  // `host` is a name or a numeric address. Throws std::runtime_error if TLS is not available.
  TlsClient(std::string host, VerifyHook verify);
  ~TlsClient();

  void feed(std::span<const std::uint8_t> ciphertext);
  // Returns the bytes to be sent to the server. Every other call may add some.
  std::vector<std::uint8_t> takeOutput();

  Progress handshake();
  // Whether the handshake is done, with an accepted certificate and a cipher of at least 128 bits.
  bool isEncrypted() const;
  // Returns 0 if nothing has arrived, and nullopt if the stream has ended, by a notice of the server or by an error.
  std::optional<std::size_t> read(std::span<std::uint8_t> plaintext);
  // Returns false, and sends nothing, if the connection is not encrypted.
  bool write(std::span<const std::uint8_t> plaintext);
  // Tells the server that nothing more will come.
  void writeCloseNotice();

private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
