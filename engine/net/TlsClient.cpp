/*
 * Runs a TLS 1.2 client on OpenSSL, with two memory buffers where a socket would be. Ciphertext
 * given to feed waits in one until handshake or read consumes it; what OpenSSL wants to send
 * gathers in the other until takeOutput fetches it. While handshake wants data it is called again
 * after the next feed, and on the way it runs checkServer, which asks the owner's hook. Only its
 * success sets encrypted, without which read and write refuse.
 */
#include "engine/net/TlsClient.hpp"

#include "engine/base/Log.hpp"
#include "engine/net/IpAddress.hpp"

#include <openssl/err.h>
#include <openssl/ssl.h>

#include <stdexcept>

namespace engine {

struct TlsClient::Parts {
  std::string host;
  VerifyHook verify;
  SSL_CTX* context = nullptr;
  SSL* stream = nullptr;
  bool accepted = false;
  bool encrypted = false;

  ~Parts() {
    SSL_free(stream);
    SSL_CTX_free(context);
  }

  // A certificate for another host with an untrusted chain gives the hook 2 | 4 = 6. Without a
  // certificate it gets an empty list and 1.
  bool accepts(X509_STORE_CTX* store) const {
    std::vector<Certificate> presented;
    X509* const own = X509_STORE_CTX_get0_cert(store);
    if (!own) return verify(presented, NotAvailable);
    presented.emplace_back(own);
    const STACK_OF(X509)* const sent = X509_STORE_CTX_get0_untrusted(store);
    for (int i = 0; i < sk_X509_num(sent); ++i)
      if (sk_X509_value(sent, i) != own) presented.emplace_back(sk_X509_value(sent, i));
    return verify(presented,
        (presented[0].isFor(host) ? 0 : NameMismatch) |
            (CertificateChain::isTrustedBySystem(presented[0], presented) ? 0 : ChainErrors));
  }

  // Takes the place of OpenSSL's own chain check. An exception must not travel through OpenSSL's C
  // code, so it ends here and leaves accepted false, which rejects the server.
  static int checkServer(X509_STORE_CTX* store, void* argument) {
    Parts& parts = *static_cast<Parts*>(argument);
    try {
      parts.accepted = parts.accepts(store);
    } catch (...) {
      logCurrentException("a certificate check");
    }
    if (!parts.accepted) X509_STORE_CTX_set_error(store, X509_V_ERR_CERT_REJECTED);
    return parts.accepted;
  }
};

TlsClient::TlsClient(std::string host, VerifyHook verify) : parts_(new Parts{std::move(host), std::move(verify)}) {
  Parts& parts = *parts_;
  parts.context = SSL_CTX_new(TLS_client_method());
  if (parts.context) {
    SSL_CTX_set_min_proto_version(parts.context, TLS1_2_VERSION);
    SSL_CTX_set_max_proto_version(parts.context, TLS1_2_VERSION);
    SSL_CTX_set_options(parts.context, SSL_OP_NO_RENEGOTIATION | SSL_OP_NO_TICKET);
    SSL_CTX_set_verify(parts.context, SSL_VERIFY_PEER, nullptr);
    SSL_CTX_set_cert_verify_callback(parts.context, Parts::checkServer, &parts);
    parts.stream = SSL_new(parts.context);
  }
  if (!parts.stream) throw std::runtime_error("TLS is not available");
  // The stream owns both buffers from here on. An empty one asks for a retry instead of reporting
  // an end, which handshake and read see as SSL_ERROR_WANT_READ.
  SSL_set_bio(parts.stream, BIO_new(BIO_s_mem()), BIO_new(BIO_s_mem()));
  if (!IpAddress::parse(parts.host)) SSL_set_tlsext_host_name(parts.stream, parts.host.c_str());
  SSL_set_connect_state(parts.stream);
}

TlsClient::~TlsClient() = default;

void TlsClient::feed(std::span<const std::uint8_t> ciphertext) {
  BIO_write(SSL_get_rbio(parts_->stream), ciphertext.data(), static_cast<int>(ciphertext.size()));
}

std::vector<std::uint8_t> TlsClient::takeOutput() {
  BIO* const output = SSL_get_wbio(parts_->stream);
  std::vector<std::uint8_t> bytes(BIO_ctrl_pending(output));
  if (!bytes.empty()) BIO_read(output, bytes.data(), static_cast<int>(bytes.size()));
  return bytes;
}

TlsClient::Progress TlsClient::handshake() {
  // SSL_get_error also looks at the thread's error queue, where an old entry would make a mere
  // lack of data look like a failure.
  ERR_clear_error();
  const int result = SSL_do_handshake(parts_->stream);
  if (result != 1)
    return SSL_get_error(parts_->stream, result) == SSL_ERROR_WANT_READ ? Progress::WantsData : Progress::Failed;
  parts_->encrypted = parts_->accepted && SSL_get_cipher_bits(parts_->stream, nullptr) >= 128;
  return parts_->encrypted ? Progress::Done : Progress::Failed;
}

bool TlsClient::isEncrypted() const { return parts_->encrypted; }

std::optional<std::size_t> TlsClient::read(std::span<std::uint8_t> plaintext) {
  if (!isEncrypted()) return std::nullopt;
  ERR_clear_error();
  std::size_t count = 0;
  if (SSL_read_ex(parts_->stream, plaintext.data(), plaintext.size(), &count) == 1) return count;
  if (SSL_get_error(parts_->stream, 0) == SSL_ERROR_WANT_READ) return 0;
  parts_->encrypted = false;
  return std::nullopt;
}

bool TlsClient::write(std::span<const std::uint8_t> plaintext) {
  ERR_clear_error();
  std::size_t count = 0;
  return isEncrypted() &&
         (plaintext.empty() || SSL_write_ex(parts_->stream, plaintext.data(), plaintext.size(), &count) == 1);
}

void TlsClient::writeCloseNotice() {
  // This only puts the notice into the output buffer; takeOutput must still fetch it for sending.
  if (isEncrypted()) SSL_shutdown(parts_->stream);
  parts_->encrypted = false;
}

}  // namespace engine
