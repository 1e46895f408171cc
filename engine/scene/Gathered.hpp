#pragma once

#include <cstddef>
#include <vector>

namespace engine {

class Behaviour;

// The behaviours whose callbacks one operation is about to run. Such operations nest inside callbacks, so their lists
// share one stack, which allocates nothing once it has grown.
class Gathered {
public:
  Gathered() : start_(stack().size()) {}
  ~Gathered() { stack().resize(start_); }
  Gathered(const Gathered&) = delete;

  void add(Behaviour& behaviour) { stack().push_back(&behaviour); }
  // Valid only while no later Gathered exists.
  std::size_t size() const { return stack().size() - start_; }
  Behaviour& operator[](std::size_t i) const { return *stack()[start_ + i]; }

private:
  static std::vector<Behaviour*>& stack() {
    static auto& behaviours = *new std::vector<Behaviour*>;
    return behaviours;
  }
  std::size_t start_;
};

}  // namespace engine
