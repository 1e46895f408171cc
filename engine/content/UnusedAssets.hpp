#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

enum class Unloading : std::uint8_t {
  Stale,  // spares assets that were loaded since the last unloading, because they will probably be needed again
  All,
};

// Frees the assets of all open archives that are not in use, and returns their number. The next load creates them
// again, without the changes made in memory. In use are assets that an Asset<T> holds, and templates to which a listed
// field of a scene or of an asset in use refers. Any other Ref into a template does not count: keep the Asset<Template>
// beside it.
std::size_t unloadUnusedAssets(Unloading which);

}  // namespace engine
