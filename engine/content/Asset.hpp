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
  // For an asset of an archive its file name without folder and extension.
  const std::string& name() const { return name_; }
  void setName(std::string_view name) { name_ = name; }
  // Where it lies in its archive; empty for one made at run time.
  const std::string& path() const { return path_; }
  void setPath(std::string_view path) { path_ = path; }
  // How many Asset<T> hold it.
  int owners() const { return owners_.load(std::memory_order_relaxed); }

protected:
  AssetObject() = default;

private:
  template <class T> friend class Asset;
  std::string name_;
  std::string path_;
  std::atomic<int> owners_ = 0;
};

// A configuration record of its own: derive, list the fields, register with ASSET(Class, Base).
class ConfigAsset : public AssetObject {};

// A shared asset: counted, deleted with its last owner. To hold and pass one, a declaration of T is enough.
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

// The asset as a T when it is one, else none.
template <class T, class U> Asset<T> assetCast(const Asset<U>& asset) {
  return asset && asset->template isA<T>() ? Asset<T>(static_cast<T*>(asset.get())) : Asset<T>();
}

// With the constructor's values.
template <class T> Asset<T> createAsset() { return Asset<T>(new T()); }
Asset<AssetObject> createAsset(const ClassInfo& type);
// A deep copy of the listed fields that shares no list or record with the original; references to other assets stay.
Asset<AssetObject> cloneAsset(const AssetObject& asset);
template <class T> Asset<T> clone(const Asset<T>& asset) { return Asset<T>(static_cast<T*>(cloneAsset(*asset).get())); }

}  // namespace engine
