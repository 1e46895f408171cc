#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct x509_st;

namespace engine {

// An X.509 certificate. Copies share it; any thread.
class Certificate {
public:
  // All that the text holds; none when one of them is damaged.
  static std::vector<Certificate> fromPem(std::string_view text);
  // Shares the library's own.
  explicit Certificate(x509_st* native);

  std::string subject() const;
  std::string issuer() const;
  std::string serial() const;  // hexadecimal
  std::string expiry() const;
  std::span<const std::uint8_t> publicKeyBytes() const;
  // A host name, or an address among those that it lists.
  bool isFor(const std::string& host) const;

  x509_st* native() const { return native_.get(); }

private:
  std::shared_ptr<x509_st> native_;
};

// From a server's certificate up to its root, with signatures, dates and the rights of authorities checked. Nobody is
// asked whether one was revoked.
struct CertificateChain {
  std::vector<Certificate> elements;  // the server's first
  std::vector<std::string> errors;    // also when it does not end at a self-signed one

  // Out of `candidates` alone, the earlier ones first. Whether its root deserves trust is the caller's question.
  static CertificateChain build(const Certificate& server, std::span<const Certificate> candidates);
  // There is a faultless chain to a root that the system trusts.
  static bool isTrustedBySystem(const Certificate& server, std::span<const Certificate> candidates);
};

}  // namespace engine
