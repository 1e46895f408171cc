#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

#include <string>
#include <string_view>

// Helpers that load the tables and save containers of the progress modules.
namespace MetaContent {

// Loads the asset `name` from the folder "XFiles/". If it is missing, this is logged and `asset` becomes an empty one.
template <class T> void load(engine::Asset<T>& asset, std::string_view name) {
  asset = ResLoadBase::LoadBundleAsset<T>(
      std::string(ResLoadBase::ConfigsFolder).append(name), ResLoadBase::AssetExtension);
  if (!asset) asset = engine::createAsset<T>();
}

// Loads the asset, and then what the player has saved in it.
template <class T> void loadSaved(engine::Asset<T>& container, std::string_view name) {
  load(container, name);
  container->Load();
}

}  // namespace MetaContent
