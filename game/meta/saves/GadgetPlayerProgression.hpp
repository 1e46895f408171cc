#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"

#include <vector>

struct GadgetProgress {
  std::string gadgetId;
  std::int32_t level = 0;   // 0: not owned
  std::int32_t points = 0;  // all shards ever received
  bool isNew = false;       // until the player has looked at it
  FIELDS(gadgetId, level, points, isNew)

  // Each function returns the new value.
  std::int32_t AddLevel(std::int32_t levels) { return level += levels; }
  std::int32_t SetLevel(std::int32_t to) { return level = to; }
  std::int32_t AddPoints(std::int32_t shards) { return points += shards; }
  std::int32_t SetPoints(std::int32_t to) { return points = to; }
  bool SetIsNew(bool to) { return isNew = to; }
};

namespace PlayerProgress {

// If a gadget is not in the list yet, every function with an `id` adds it at level 0, apart from `SetEquipped` and
// `GetIndex`. An empty id finds and changes nothing.
struct GadgetPlayerProgressionValue {
  std::string equipped;
  std::vector<GadgetProgress> own;
  FIELDS(equipped, own)

  void Reset() { *this = {}; }
  void Mend();

  // Returns an empty id if the player has no gadget.
  std::string EquippedOrFirstOwn() const;
  void SetEquipped(std::string_view id) { equipped = id; }

  GadgetProgress Get(std::string_view id);
  bool GetIsOwn(std::string_view id) { return Get(id).level != 0; }
  void AddLevel(std::string_view id, std::int32_t levels);
  void SetLevel(std::string_view id, std::int32_t level);
  void AddPoints(std::string_view id, std::int32_t points);
  void SetPoints(std::string_view id, std::int32_t points);
  void SetIsNew(std::string_view id, bool isNew);

  bool IsAnyNewAlerts() const;
  // True if the player owns a gadget that is below the last level.
  bool IsFirstOwnGadget() const;

  // Returns -1 if the gadget is not in the list, and does not add it.
  std::int32_t GetIndex(std::string_view id) const;
  // Adds a missing gadget to the list; returns -1 only for an empty id.
  std::int32_t TryGetIndex(std::string_view id);
};

class GadgetPlayerProgression : public JsonSaveObject<GadgetPlayerProgressionValue> {
public:
  std::string_view KEY() const override { return "Gadgets"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
