#include "game/util/bytes/Md5.hpp"

#include <openssl/evp.h>

#include <stdexcept>

std::array<std::uint8_t, 16> md5(std::span<const std::uint8_t> bytes) {
  std::array<std::uint8_t, 16> digest;
  if (EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr) != 1)
    throw std::runtime_error("MD5 is not available");
  return digest;
}
