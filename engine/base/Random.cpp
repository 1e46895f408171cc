/*
 * Supplies repeatable numbers from one shared generator and unpredictable bytes from the system.
 * The `Random` functions all advance the same unlocked state, so the order of calls decides what
 * each one gets; `secureRandom` and `newGuid` do not touch it.
 */
#include "engine/base/Random.hpp"

#include <sys/random.h>
#include <cerrno>
#include <stdexcept>

namespace engine {

namespace {

MersenneTwister& shared() {
  static MersenneTwister source;
  return source;
}

}  // namespace

int Random::range(int a, int b) {
  if (b <= a) return a;
  // The difference of two ints can overflow an int, hence 64 bits.
  const auto count = static_cast<std::uint64_t>(static_cast<std::int64_t>(b) - a);
  // Scales instead of taking a remainder: for 0 to 10, a draw of 0x80000000 gives 5.
  return static_cast<int>(a + static_cast<std::int64_t>(shared().next() * count >> 32));
}

float Random::range(float a, float b) {
  const float t = value();
  return a * (1 - t) + b * t;  // exact at both ends
}

float Random::value() { return static_cast<float>(shared().next() >> 8) * (1.0f / 0xffffff); }

Vector3 Random::insideUnitSphere() {
  // Draws again while the point lies outside the sphere, so the number of draws varies.
  for (;;) {
    const float x = range(-1.0f, 1.0f), y = range(-1.0f, 1.0f), z = range(-1.0f, 1.0f);
    if (const Vector3 point(x, y, z); point.lengthSquared() <= 1) return point;
  }
}

void Random::seed(std::uint32_t seed) { shared() = MersenneTwister(seed); }

MersenneTwister::MersenneTwister(std::uint32_t seed) {
  state_[0] = seed;
  for (std::uint32_t i = 1; i < state_.size(); ++i)
    state_[i] = 1812433253u * (state_[i - 1] ^ (state_[i - 1] >> 30)) + i;
}

std::uint32_t MersenneTwister::next() {
  const int size = static_cast<int>(state_.size());
  // The index starts at the end, so the first call already mixes the seeded state.
  if (index_ == size) {
    for (int i = 0; i < size; ++i) {
      const std::uint32_t y = (state_[i] & 0x80000000u) | (state_[(i + 1) % size] & 0x7fffffffu);
      state_[i] = state_[(i + 397) % size] ^ (y >> 1) ^ (y & 1 ? 0x9908b0dfu : 0u);
    }
    index_ = 0;
  }
  std::uint32_t y = state_[index_++];
  y ^= y >> 11;
  y ^= y << 7 & 0x9d2c5680u;
  y ^= y << 15 & 0xefc60000u;
  return y ^ y >> 18;
}

void secureRandom(void* bytes, std::size_t count) {
  auto* next = static_cast<std::uint8_t*>(bytes);
  while (count > 0) {
    // May deliver fewer bytes than asked, so the loop continues after them.
    const ssize_t got = getrandom(next, count, 0);
    if (got < 0) {
      if (errno == EINTR) continue;
      throw std::runtime_error("the system gives no random bytes");
    }
    next += got;
    count -= static_cast<std::size_t>(got);
  }
}

std::array<std::uint8_t, 16> newGuid() {
  std::array<std::uint8_t, 16> guid;
  secureRandom(guid.data(), guid.size());
  // Sets the version and variant bits: 0xff becomes 0x4f here and 0xbf below.
  guid[6] = (guid[6] & 0x0f) | 0x40;
  guid[8] = (guid[8] & 0x3f) | 0x80;
  return guid;
}

}  // namespace engine
