#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

// SHA-512 of all that is added. One object hashes any number of messages; each thread uses its own.
class Sha512 {
public:
  using Digest = std::array<std::uint8_t, 64>;

  Sha512();
  ~Sha512();
  Sha512(Sha512&&) noexcept;
  Sha512& add(std::span<const std::uint8_t> bytes);
  // Afterwards a new message begins.
  Digest finish();

private:
  struct Context;
  std::unique_ptr<Context> context_;
};
