#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

#include <cstdint>
#include <vector>

namespace PlayerProgress {

struct ResourcesEntry {
  std::string id;  // upper case: "GOLD", "GEM", "LIKE"
  std::int32_t amount = 0;
  FIELDS(id, amount)
};

// The functions take ids in upper or lower case.
struct ResourcesValue {
  std::vector<ResourcesEntry> entries{{"GOLD", 100}};
  FIELDS(entries)

  void Reset() { *this = {}; }
  std::int32_t Get(std::string_view id) const;
  // Adds `amount`, which is negative for expenses.
  void Modify(std::string_view id, std::int32_t amount);
  void Set(std::string_view id, std::int32_t amount);
  std::int32_t Likes() const { return Get("LIKE"); }
  std::int32_t coins() const { return Get("GOLD"); }
  std::int32_t gems() const { return Get("GEM"); }
};

// The currencies.
class ResourcesPlayerProgress : public JsonSaveObject<ResourcesValue> {
public:
  std::string_view KEY() const override { return "Resources"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
