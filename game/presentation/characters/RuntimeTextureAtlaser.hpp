#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {
class Material;
class RenderTexture;
class Texture;
}  // namespace engine

// Packs the textures of characters into large atlas textures, so that a character needs only one texture and one
// material.
class RuntimeTextureAtlaser : public engine::Behaviour {
public:
  static constexpr std::int32_t pixelsPerUnit = 8;  // textures are placed on a grid with cells of this size
  static constexpr std::int32_t maxAtlasWidth = 262144, maxAtlasHeight = 262144;

  class RuntimeTextureAtlas;

  // The place of a texture in an atlas.
  struct AtlasedTexture {
    engine::Asset<engine::Texture> texture;
    std::weak_ptr<RuntimeTextureAtlas> atlas;
    std::int32_t pixelOffsetX = 0, pixelOffsetY = 0;  // lower left corner
    std::int32_t atlasId = 0;
    bool textureCopiedToAtlas = false;

    // Returns a place that belongs to no atlas.
    static std::shared_ptr<AtlasedTexture> Invalid() { return std::make_shared<AtlasedTexture>(); }
    // True until the atlas is discarded or destroyed.
    bool IsValid() const;
    // Converts coordinates within the texture to coordinates within the atlas.
    void ModifyUvs(std::span<engine::Vector2> uvs) const;
  };
  using Placement = std::shared_ptr<AtlasedTexture>;  // never null

  class RuntimeTextureAtlas : public std::enable_shared_from_this<RuntimeTextureAtlas> {
  public:
    explicit RuntimeTextureAtlas(RuntimeTextureAtlaser& owner);

    engine::Asset<engine::RenderTexture> outputTexture;
    std::vector<Placement> atlasedTextures;
    std::vector<engine::Asset<engine::Material>> materials;  // materials that use this atlas
    const std::int32_t atlasWidth, atlasHeight;

    std::int32_t AtlasId() const { return atlasId; }
    // Returns an invalid place if there is no room.
    Placement AddTexture(const engine::Asset<engine::Texture>& texture, bool copyTexture);
    // Copies the texture to its place, unless this was done before.
    void CopyTextureToAtlas(AtlasedTexture& placement);
    // Frees all room, and makes all earlier places invalid.
    void DiscardContents(bool clearTexture);
    static std::int32_t GetBiggest(std::span<const std::uint16_t> border, std::int32_t start, std::int32_t size);

  private:
    // One of the two axes of the packing. All values are in cells of the grid.
    struct Side {
      std::vector<std::uint16_t> border;  // the first free cell of each line along this side
      std::int32_t extent = 0;            // size of the used area
      std::int32_t last = 0;              // position of the latest texture
    };
    struct Units {
      std::int32_t x = 0, y = 0;
    };
    std::optional<Units> findRoom(Units size);
    void occupy(Units at, Units size);

    static inline std::int32_t atlasIdCounter = 0;
    engine::Ref<RuntimeTextureAtlaser> textureAtlaser;
    std::int32_t atlasId = ++atlasIdCounter;
    Side right, top;
    bool canWarp = true;  // the search may skip to the latest texture
    bool expand = true;   // the next texture may enlarge the used area
  };

  std::int32_t atlasWidth = maxAtlasWidth, atlasHeight = maxAtlasHeight;
  engine::Asset<engine::Material> copyTextureMaterial;  // null: textures are copied unchanged
  FIELDS(atlasWidth, atlasHeight, copyTextureMaterial)

  std::vector<std::shared_ptr<RuntimeTextureAtlas>> runtimeTextureAtlases;  // the newest last

  // Adds the texture to the newest atlas. Returns an invalid place if there is no room, or if the texture is larger
  // than an atlas, which is logged.
  Placement AddTexture(const engine::Asset<engine::Texture>& texture,
      bool allowAddingNewAtlas,
      bool searchOnlyLatestAtlas,
      bool copyTexture,
      bool findTextureAllowed);
  Placement FindTexture(const engine::Asset<engine::Texture>& texture, bool searchOnlyLatestAtlas) const;
  RuntimeTextureAtlas& AddNewTextureAtlas();
  // Makes all places invalid. The memory of an atlas is freed with the last character that uses it.
  void DestroyAllAtlases() { runtimeTextureAtlases.clear(); }

  void onDestroy() override { DestroyAllAtlases(); }
};
