#include "game/util/bytes/Sha512.hpp"

#include <openssl/evp.h>

#include <stdexcept>

struct Sha512::Context {
  EVP_MD_CTX* context = EVP_MD_CTX_new();
  ~Context() { EVP_MD_CTX_free(context); }
};

namespace {

void check(int result) {
  if (result != 1) throw std::runtime_error("SHA-512 is not available");
}

}  // namespace

Sha512::Sha512() : context_(std::make_unique<Context>()) {
  check(EVP_DigestInit_ex(context_->context, EVP_sha512(), nullptr));
}
Sha512::~Sha512() = default;
Sha512::Sha512(Sha512&&) noexcept = default;

Sha512& Sha512::add(std::span<const std::uint8_t> bytes) {
  check(EVP_DigestUpdate(context_->context, bytes.data(), bytes.size()));
  return *this;
}

Sha512::Digest Sha512::finish() {
  Digest digest;
  check(EVP_DigestFinal_ex(context_->context, digest.data(), nullptr));
  check(EVP_DigestInit_ex(context_->context, nullptr, nullptr));  // begins the next message with the same algorithm
  return digest;
}
