#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

// Calculates the SHA-512 hash of all bytes that are added. One object can hash any number of messages, but each thread
// needs its own object.
class Sha512 {
public:
  using Digest = std::array<std::uint8_t, 64>;

  Sha512();
  ~Sha512();
  Sha512(Sha512&&) noexcept;
  Sha512& add(std::span<const std::uint8_t> bytes);
  // Returns the hash. The next call of `add` begins a new message.
  Digest finish();

private:
  struct Context;
  std::unique_ptr<Context> context_;
};
