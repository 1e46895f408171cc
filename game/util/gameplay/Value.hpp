#pragma once

#include "engine/base/Fields.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <cstdint>

namespace Structs {

// An amount of something: a price, a reward, or the content of a chest.
struct Value {
  GLOBALTYPE Type{};
  std::int32_t Amount = 0;
  FIELDS(Type, Amount)

  Value() = default;
  Value(GLOBALTYPE type, std::int32_t amount) : Type(type), Amount(amount) {}
  bool operator==(const Value&) const = default;
};

}  // namespace Structs

using Structs::Value;
