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

// Holds the configuration assets of those groups of global types that have been loaded.
class ConfigAssetHandler {
public:
  using ConfigAssetPtr = engine::Asset<engine::ConfigAsset>;
  using GlobalTypeDictionary = std::unordered_map<GLOBALTYPE, ConfigAssetPtr>;
  using Array = std::vector<ConfigAssetPtr>;
  using DConfigAsset = std::function<void(const ConfigAssetPtr&)>;

  // Loads all assets of a group into its dictionary, its array or both. If several assets have the same type, the
  // dictionary keeps the first. The array has the order of their paths.
  static void LinkConfigAssetsToHandler(GlobalTypeGroup globalTypeGroup, bool loadDictionary, bool loadArray);

  // Returns null if the type is unknown, or if its asset is not a T.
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
  // Return the assets whose type has all bits of the flag, or all assets of the given groups.
  static Array GetArray(GLOBALTYPE_FLAG globalTypeFlag, GlobalTypeGroup globalTypeGroup);
  static Array GetArray(GLOBALTYPE_FLAG globalTypeFlag);
  static Array GetArray(std::span<const GlobalTypeGroup> globalTypeGroups);
  // Moves the assets of the listed types to the front, in this order.
  static void SortArray(GlobalTypeGroup globalTypeGroup, std::span<const GLOBALTYPE> order);

  // Loads the asset of one type, and waits for it.
  static ConfigAssetPtr ResourceLoadConfigAsset(GLOBALTYPE globalType);

private:
  static ConfigAssetPtr find(GLOBALTYPE globalType);

  static constexpr std::size_t groups = static_cast<std::size_t>(GlobalTypeGroup::COUNT);
  static std::array<GlobalTypeDictionary, groups>& GlobalTypeDictionariesArray;
  static std::array<Array, groups>& GlobalTypeArraysArray;
};
