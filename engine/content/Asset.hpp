#pragma once

#include "engine/scene/Object.hpp"

#include <atomic>
#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {

// The base of what content archives hold and scenes share: templates, meshes, materials, textures, sounds, clips,
// configuration records.
class AssetObject : public Object {
public:
  // For an asset from an archive this is the file name without folder and extension.
  const std::string& name() const { return name_; }
  void setName(std::string_view name) { name_ = name; }
  // The path in its archive; empty for an asset that was made at run time.
  const std::string& path() const { return path_; }
  void setPath(std::string_view path) { path_ = path; }
  // The number of Asset<T> that refer to this asset.
  int owners() const { return owners_.load(std::memory_order_relaxed); }

protected:
  AssetObject() = default;

private:
  template <class T> friend class Asset;
  std::string name_;
  std::string path_;
  std::atomic<int> owners_ = 0;
};

// The base of configuration records. Derive from it, list the fields, and register the class with ASSET(Class, Base).
class ConfigAsset : public AssetObject {};

// A pointer that shares an asset: the asset is deleted with its last owner. A declaration of T is enough to hold and
// pass it.
template <class T> class Asset {
public:
  Asset() = default;
  Asset(std::nullptr_t) {}
  Asset(T* asset) : asset_(asset) { retain(); }
  Asset(const Asset& other) : asset_(other.asset_) { retain(); }
  Asset(Asset&& other) noexcept : asset_(std::exchange(other.asset_, nullptr)) {}
  template <class U>
  requires(!std::is_same_v<T, U> && std::is_convertible_v<U*, T*>) Asset(const Asset<U>& other)
      : Asset(static_cast<T*>(other.get())) {}
  Asset& operator=(Asset other) noexcept {
    std::swap(asset_, other.asset_);
    return *this;
  }
  ~Asset() { release(); }

  T* get() const { return static_cast<T*>(asset_); }
  T* operator->() const {
    if (!asset_) [[unlikely]]
      throwMissingAsset();
    return get();
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return asset_ != nullptr; }
  template <class U> bool operator==(const Asset<U>& other) const { return untyped() == other.untyped(); }
  bool operator==(std::nullptr_t) const { return asset_ == nullptr; }

  Object* untyped() const { return asset_; }
  void setUntyped(Object* target) { *this = Asset(static_cast<T*>(target)); }

private:
  static void throwMissingAsset();
  void retain() {
    if (asset_) asset_->owners_.fetch_add(1, std::memory_order_relaxed);
  }
  void release() {
    if (asset_ && asset_->owners_.fetch_sub(1, std::memory_order_acq_rel) == 1) delete asset_;
  }

  AssetObject* asset_ = nullptr;
};

[[noreturn]] void throwMissingReference();
template <class T> void Asset<T>::throwMissingAsset() { throwMissingReference(); }

// Returns the asset as an Asset<T>, or null if it is no T.
template <class T, class U> Asset<T> assetCast(const Asset<U>& asset) {
  return asset && asset->template isA<T>() ? Asset<T>(static_cast<T*>(asset.get())) : Asset<T>();
}

// Creates an asset with the values that its constructor sets.
template <class T> Asset<T> createAsset() { return Asset<T>(new T()); }
Asset<AssetObject> createAsset(const ClassInfo& type);
// Copies all listed fields. The copy shares no list or record with the original, but refers to the same other assets.
Asset<AssetObject> cloneAsset(const AssetObject& asset);
template <class T> Asset<T> clone(const Asset<T>& asset) { return Asset<T>(static_cast<T*>(cloneAsset(*asset).get())); }

}  // namespace engine
