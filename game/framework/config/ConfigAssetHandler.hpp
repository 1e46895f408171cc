#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <array>
#include <functional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

// A configuration asset that describes one global type.
class IGlobalTypeConfigAsset {
public:
  virtual GLOBALTYPE MyGlobalType() const = 0;

protected:
  ~IGlobalTypeConfigAsset() = default;
};

// Keeps the configuration assets of each group of global types, as far as they were asked for.
class ConfigAssetHandler {
public:
  using ConfigAssetPtr = engine::Asset<engine::ConfigAsset>;
  using GlobalTypeDictionary = std::unordered_map<GLOBALTYPE, ConfigAssetPtr>;
  using Array = std::vector<ConfigAssetPtr>;
  using DConfigAsset = std::function<void(const ConfigAssetPtr&)>;

  // Loads all assets of a group: by type, where the first one counts, and in the order of their paths.
  static void LinkConfigAssetsToHandler(GlobalTypeGroup globalTypeGroup, bool loadDictionary, bool loadArray);

  // None when it is not known or no T.
  template <class T> static engine::Asset<T> GetConfigAsset(GLOBALTYPE globalType) {
    return engine::assetCast<T>(find(globalType));
  }
  static void IterateGTGDictionary(GlobalTypeGroup globalTypeGroup, const DConfigAsset& callback);

  static const Array& GetArray(GlobalTypeGroup globalTypeGroup) {
    return GlobalTypeArraysArray.at(engine::toInt(globalTypeGroup));
  }
  static void UpdateArray(GlobalTypeGroup globalTypeGroup, Array newArray) {
    GlobalTypeArraysArray.at(engine::toInt(globalTypeGroup)) = std::move(newArray);
  }
  // Those whose type has every bit of the flag, of one group or of all.
  static Array GetArray(GLOBALTYPE_FLAG globalTypeFlag, GlobalTypeGroup globalTypeGroup);
  static Array GetArray(GLOBALTYPE_FLAG globalTypeFlag);
  static Array GetArray(std::span<const GlobalTypeGroup> globalTypeGroups);
  // The listed types first, in this order.
  static void SortArray(GlobalTypeGroup globalTypeGroup, std::span<const GLOBALTYPE> order);

  // Loads the one asset of a type at once.
  static ConfigAssetPtr ResourceLoadConfigAsset(GLOBALTYPE globalType);

private:
  static ConfigAssetPtr find(GLOBALTYPE globalType);

  static constexpr std::size_t groups = static_cast<std::size_t>(GlobalTypeGroup::COUNT);
  static std::array<GlobalTypeDictionary, groups>& GlobalTypeDictionariesArray;
  static std::array<Array, groups>& GlobalTypeArraysArray;
};
