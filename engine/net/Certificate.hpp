#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct x509_st;

namespace engine {

// An X.509 certificate. Copies share the same data; any thread.
class Certificate {
public:
  // Returns all certificates in `text`, or an empty list if one of them is damaged.
  static std::vector<Certificate> fromPem(std::string_view text);
  // Becomes another owner of a certificate of the TLS library.
  explicit Certificate(x509_st* native);

  std::string subject() const;
  std::string issuer() const;
  std::string serial() const;  // hexadecimal
  std::string expiry() const;
  std::span<const std::uint8_t> publicKeyBytes() const;
  // Whether the certificate is valid for a host name or a numeric address.
  bool isFor(const std::string& host) const;

  x509_st* native() const { return native_.get(); }

private:
  std::shared_ptr<x509_st> native_;
};

// The chain from a server's certificate up to its root. Signatures, dates and the rights of authorities are checked,
// but not whether a certificate was revoked.
struct CertificateChain {
  std::vector<Certificate> elements;  // the server's first
  std::vector<std::string> errors;    // has an entry, too, if the chain does not end at a self-signed certificate

  // Builds a chain from `candidates` only, and prefers the earlier ones. The caller decides whether to trust its root.
  static CertificateChain build(const Certificate& server, std::span<const Certificate> candidates);
  // Whether there is a chain without errors to a root that the system trusts.
  static bool isTrustedBySystem(const Certificate& server, std::span<const Certificate> candidates);
};

}  // namespace engine
