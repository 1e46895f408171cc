#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

enum class Unloading : std::uint8_t {
  Stale,  // spares what was asked for since the last unloading, for it will probably be asked for again
  All,
};

// Frees the assets of all open archives that are not in use, and tells how many; the next load makes them anew, without
// what was changed in memory. In use is what an Asset<T> holds, and a template that a listed field refers to from a
// scene or from an asset in use. Any other Ref into a template does not count: hold its Asset beside it.
std::size_t unloadUnusedAssets(Unloading which);

}  // namespace engine
