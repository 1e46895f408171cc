#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResLoadBase.hpp"

#include <string>
#include <string_view>

// How the modules come by their tables and save containers.
namespace MetaContent {

// By its name below "XFiles/". One that is missing is logged, and an empty one stands in for it.
template <class T> void load(engine::Asset<T>& asset, std::string_view name) {
  asset = ResLoadBase::LoadBundleAsset<T>(
      std::string(ResLoadBase::ConfigsFolder).append(name), ResLoadBase::AssetExtension);
  if (!asset) asset = engine::createAsset<T>();
}

// With what the player has saved in it.
template <class T> void loadSaved(engine::Asset<T>& container, std::string_view name) {
  load(container, name);
  container->Load();
}

}  // namespace MetaContent
