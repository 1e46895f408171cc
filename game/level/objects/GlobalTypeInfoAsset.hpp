#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/ui/text/LocId.hpp"

#include <cstdint>
#include <vector>

// The properties of every global type. The look-ups throw for a type without a row.
class GlobalTypeInfoAsset : public engine::ConfigAsset {
public:
  struct GlobalTypeInfo {
    GLOBALTYPE myGlobalType{};
    LocId myLocalizationID{};
    ResourceNames::Images image{};
    std::uint64_t flags = 0;  // `GLOBALTYPE_FLAG` bits in the lower 32 bits
    GlobalTypeGroup globalTypeGroup{};
    FIELDS(myGlobalType, myLocalizationID, image, flags, globalTypeGroup)
  };

  // The index of a row is the value of its type.
  std::vector<GlobalTypeInfo> infos;
  FIELDS(infos)

  const GlobalTypeInfo& info(GLOBALTYPE globalType) const {
    return infos.at(static_cast<std::size_t>(engine::toInt(globalType)));
  }
  LocId getLocalizationID(GLOBALTYPE globalType) const { return info(globalType).myLocalizationID; }
  // Returns true if every bit of `flag` is set.
  bool checkFlag(GLOBALTYPE globalType, GLOBALTYPE_FLAG flag) const {
    const std::uint32_t bits = engine::toInt(flag);
    return (info(globalType).flags & bits) == bits;
  }
  GlobalTypeGroup getGlobalTypeGroup(GLOBALTYPE globalType) const { return info(globalType).globalTypeGroup; }
};
