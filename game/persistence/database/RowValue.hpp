#pragma once

#include <mutex>
#include <utility>

namespace Quennet::Database {

// Held while a job binds the values of its row. Also hold it while you change several fields that belong together. A
// job that runs meanwhile then writes either the whole change or nothing: const std::scoped_lock lock(rowMutex);
inline std::recursive_mutex rowMutex;

// A field of a row that the main thread may change while the database thread writes the row. Converts to its value.
template <class T> class RowValue {
public:
  RowValue() = default;
  RowValue(T initial) : value(std::move(initial)) {}
  RowValue(const RowValue& other) : value(other.get()) {}
  RowValue& operator=(T changed) {
    const std::scoped_lock lock(rowMutex);
    value = std::move(changed);
    return *this;
  }
  RowValue& operator=(const RowValue& other) { return *this = other.get(); }

  T get() const {
    const std::scoped_lock lock(rowMutex);
    return value;
  }
  operator T() const { return get(); }
  template <class Other> bool operator==(const Other& other) const {
    const std::scoped_lock lock(rowMutex);
    return value == other;
  }

private:
  T value{};
};

}  // namespace Quennet::Database
