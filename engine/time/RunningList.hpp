#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

// Running entries in the order in which they were started. A Name of index and generation finds an entry again. Ended
// entries leave gaps, so that positions stay valid during the steps of a frame; compact() closes the gaps.
template <class T> class RunningList {
public:
  static constexpr std::size_t none = ~std::size_t{0};
  struct Name {
    std::uint32_t index = 0;
    std::uint32_t generation = 0;
  };

  Name add(T value) {
    if (freeNames_.empty()) {
      freeNames_.push_back(static_cast<std::uint32_t>(names_.size()));
      names_.push_back({});
    }
    const std::uint32_t index = freeNames_.back();
    freeNames_.pop_back();
    names_[index].position = static_cast<std::uint32_t>(entries_.size());
    entries_.push_back({std::move(value), index});
    return {index, names_[index].generation};
  }

  // Returns the position of an entry, or `none` if it has ended.
  std::size_t find(Name name) const {
    const bool runs = name.generation != 0 && names_[name.index].generation == name.generation;
    return runs ? names_[name.index].position : none;
  }
  bool runs(std::size_t position) const { return entries_[position].name != ended; }
  // From now on the entry's name finds nothing. Its value stays until compact().
  void end(std::size_t position) {
    const std::uint32_t index = std::exchange(entries_[position].name, ended);
    if (index == ended) return;
    if (++names_[index].generation == 0) names_[index].generation = 1;
    freeNames_.push_back(index);
    hasGaps_ = true;
  }
  void compact() {
    if (!std::exchange(hasGaps_, false)) return;
    std::size_t kept = 0;
    for (std::size_t position = 0; position < entries_.size(); ++position) {
      if (!runs(position)) continue;
      names_[entries_[position].name].position = static_cast<std::uint32_t>(kept);
      if (kept != position) entries_[kept] = std::move(entries_[position]);
      ++kept;
    }
    entries_.erase(entries_.begin() + static_cast<std::ptrdiff_t>(kept), entries_.end());
  }

  std::size_t size() const { return entries_.size(); }
  T& operator[](std::size_t position) { return entries_[position].value; }

private:
  static constexpr std::uint32_t ended = ~std::uint32_t{0};
  struct NameEntry {
    std::uint32_t generation = 1;
    std::uint32_t position = 0;
  };
  struct Entry {
    T value;
    std::uint32_t name;
  };

  std::vector<Entry> entries_;
  std::vector<NameEntry> names_;
  std::vector<std::uint32_t> freeNames_;
  bool hasGaps_ = false;
};

}  // namespace engine
