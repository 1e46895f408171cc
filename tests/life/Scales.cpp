/*
 * Measures the heap and counts the components at each weighing, and adds up the change only
 * between two weighings with the same number of things seen. The caller weighs as often as it
 * likes, then has the sum judged. A sum above the leeway throws.
 */
#include "tests/life/Scales.hpp"

#include "engine/scene/Scenes.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "tests/life/Books.hpp"

#include <malloc.h>
#include <utility>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
static std::size_t heapInUse() { return __sanitizer_get_current_allocated_bytes(); }
#else
// Blocks that malloc maps on their own are not part of uordblks, so hblkhd is added.
static std::size_t heapInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

std::string Scales::Weight::text() const {
  return std::to_string(kilobytes) + " kB and " + std::to_string(components) + " components";
}

std::string Scales::weigh(std::size_t thingsSeen, int rounds) {
  // Only the first weighing loads the assets, and before the heap is read, so their cost never
  // counts as growth.
  if (engine::Archive& resources = *ResLoadBase::asyncLoadQueue->myBundle; heldAssets.empty())
    for (const std::string& path : resources.names()) heldAssets.push_back(resources.load<engine::AssetObject>(path));
  const Weight now{
      static_cast<std::int64_t>(heapInUse() / 1000), std::ssize(engine::Scenes::findAll<engine::Component>()), rounds};
  // The exchange comes first, so lastSeen is renewed even when nothing is counted. Weighed at
  // rounds 4, 6 and 9, with something new only before round 6, growth gets 9 - 6 = 3 rounds.
  if (std::exchange(lastSeen, thingsSeen) == thingsSeen && last) {
    growth.kilobytes += now.kilobytes - last->kilobytes;
    growth.components += now.components - last->components;
    growth.rounds += now.rounds - last->rounds;
  }
  last = now;
  return "weighs " + now.text() + ", has seen " + std::to_string(thingsSeen);
}

std::string Scales::expectFlat() const {
  // Buffers keep the size that the largest track has needed, and the menu's scenery follows the race.
  constexpr Weight leeway{1500, 10};
  // Needs an earlier weighing, which sets last.
  const std::string figures = "Memory: " + last->text() + " at the end; grown by " + growth.text() + " in " +
                              std::to_string(growth.rounds) + " rounds with nothing new.";
  // The sum is judged, not each stretch: 900 kB and 700 kB make 1600 and throw, though neither
  // would alone.
  if (growth.kilobytes > leeway.kilobytes || growth.components > leeway.components) throw Mishap(figures);
  return figures;
}
