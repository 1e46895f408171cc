/*
 * Loads the configuration assets of a group and finds them again by type, flag or group. The
 * shared state is two static arrays with one slot per group, a dictionary and a list, which
 * LinkConfigAssetsToHandler fills; a dictionary or list that was not filled is simply empty.
 * Looking up a type or flag also needs ResLoadBase::_instance, whose globalTypeInfoAsset knows the
 * groups and flags.
 */
#include "game/framework/config/ConfigAssetHandler.hpp"

#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/objects/GlobalTypeInfoAsset.hpp"

#include <algorithm>

using engine::toInt;

// Never destroyed: the assets stay loaded until the program ends.
std::array<ConfigAssetHandler::GlobalTypeDictionary, ConfigAssetHandler::groups>&
    ConfigAssetHandler::GlobalTypeDictionariesArray = *new std::array<GlobalTypeDictionary, groups>;
std::array<ConfigAssetHandler::Array, ConfigAssetHandler::groups>& ConfigAssetHandler::GlobalTypeArraysArray =
    *new std::array<Array, groups>;

namespace {

// An asset that does not implement the interface counts as None, as does a null pointer, because
// dynamic_cast then gives null.
GLOBALTYPE typeOf(const ConfigAssetHandler::ConfigAssetPtr& asset) {
  const auto* const typed = dynamic_cast<const IGlobalTypeConfigAsset*>(asset.get());
  return typed ? typed->MyGlobalType() : GLOBALTYPE::None;
}

const GlobalTypeInfoAsset& infos() { return *ResLoadBase::_instance->globalTypeInfoAsset; }

// The enumerator's name is the folder's name, so renaming one requires renaming the other.
std::string folderOf(GlobalTypeGroup group) { return std::string(ResLoadBase::ConfigsFolder) + engine::nameOf(group); }

}  // namespace

void ConfigAssetHandler::LinkConfigAssetsToHandler(
    GlobalTypeGroup globalTypeGroup, bool loadDictionary, bool loadArray) {
  Array assets = ResLoadBase::LoadBundleAssetAll<engine::ConfigAsset>(folderOf(globalTypeGroup), "");
  if (loadDictionary) {
    GlobalTypeDictionary& dictionary = GlobalTypeDictionariesArray.at(toInt(globalTypeGroup));
    // try_emplace does not replace an entry, so without this a second load would keep the old
    // assets.
    dictionary.clear();
    for (const ConfigAssetPtr& asset : assets)
      if (const GLOBALTYPE type = typeOf(asset); type != GLOBALTYPE::None) dictionary.try_emplace(type, asset);
  }
  // The list is moved away here, so this must come after the loop that reads it.
  if (loadArray) UpdateArray(globalTypeGroup, std::move(assets));
}

ConfigAssetHandler::ConfigAssetPtr ConfigAssetHandler::find(GLOBALTYPE globalType) {
  const GlobalTypeDictionary& dictionary =
      GlobalTypeDictionariesArray.at(toInt(infos().getGlobalTypeGroup(globalType)));
  const auto found = dictionary.find(globalType);
  return found == dictionary.end() ? nullptr : found->second;
}

// The order is unspecified. The callback must not link the same group again, since that would
// clear the dictionary during the loop.
void ConfigAssetHandler::IterateGTGDictionary(GlobalTypeGroup globalTypeGroup, const DConfigAsset& callback) {
  for (const auto& [type, asset] : GlobalTypeDictionariesArray.at(toInt(globalTypeGroup))) callback(asset);
}

ConfigAssetHandler::Array ConfigAssetHandler::GetArray(
    GLOBALTYPE_FLAG globalTypeFlag, GlobalTypeGroup globalTypeGroup) {
  Array matching;
  for (const ConfigAssetPtr& asset : GetArray(globalTypeGroup))
    if (infos().checkFlag(typeOf(asset), globalTypeFlag)) matching.push_back(asset);
  return matching;
}

// The result is ordered by group, and within a group as in its array.
ConfigAssetHandler::Array ConfigAssetHandler::GetArray(GLOBALTYPE_FLAG globalTypeFlag) {
  Array matching;
  for (std::size_t group = 0; group < groups; ++group)
    for (ConfigAssetPtr& asset : GetArray(globalTypeFlag, static_cast<GlobalTypeGroup>(group)))
      matching.push_back(std::move(asset));
  return matching;
}

ConfigAssetHandler::Array ConfigAssetHandler::GetArray(std::span<const GlobalTypeGroup> globalTypeGroups) {
  Array all;
  for (const GlobalTypeGroup group : globalTypeGroups) {
    const Array& assets = GetArray(group);
    all.insert(all.end(), assets.begin(), assets.end());
  }
  return all;
}

void ConfigAssetHandler::SortArray(GlobalTypeGroup globalTypeGroup, std::span<const GLOBALTYPE> order) {
  Array& assets = GlobalTypeArraysArray.at(toInt(globalTypeGroup));
  // Going backwards puts the first listed type in front at the end. With assets A B C D and the
  // order C, A, moving A changes nothing and moving C gives C A B D. The rotation keeps the other
  // assets in their order, and a type without an asset is skipped.
  for (auto type = order.rbegin(); type != order.rend(); ++type) {
    const auto found =
        std::find_if(assets.begin(), assets.end(), [type](const auto& asset) { return typeOf(asset) == *type; });
    if (found != assets.end()) std::rotate(assets.begin(), found, found + 1);
  }
}

// Reads the asset by its path, which ends in the type's name, and stores it in neither the
// dictionary nor the array.
ConfigAssetHandler::ConfigAssetPtr ConfigAssetHandler::ResourceLoadConfigAsset(GLOBALTYPE globalType) {
  return ResLoadBase::LoadBundleAsset<engine::ConfigAsset>(
      folderOf(infos().getGlobalTypeGroup(globalType)) + "/" + engine::nameOf(globalType), ResLoadBase::AssetExtension);
}
