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

// Packs the small textures of characters into large ones, so that a character needs one texture and one material.
class RuntimeTextureAtlaser : public engine::Behaviour {
public:
  static constexpr std::int32_t pixelsPerUnit = 8;  // the grid of all places
  static constexpr std::int32_t maxAtlasWidth = 262144, maxAtlasHeight = 262144;

  class RuntimeTextureAtlas;

  // The place of a texture in an atlas.
  struct AtlasedTexture {
    engine::Asset<engine::Texture> texture;
    std::weak_ptr<RuntimeTextureAtlas> atlas;
    std::int32_t pixelOffsetX = 0, pixelOffsetY = 0;  // its lower left corner
    std::int32_t atlasId = 0;
    bool textureCopiedToAtlas = false;

    // The place of what has none.
    static std::shared_ptr<AtlasedTexture> Invalid() { return std::make_shared<AtlasedTexture>(); }
    // Until the atlas is discarded or destroyed.
    bool IsValid() const;
    // From the texture's coordinates to those of the atlas.
    void ModifyUvs(std::span<engine::Vector2> uvs) const;
  };
  using Placement = std::shared_ptr<AtlasedTexture>;  // never none

  class RuntimeTextureAtlas : public std::enable_shared_from_this<RuntimeTextureAtlas> {
  public:
    explicit RuntimeTextureAtlas(RuntimeTextureAtlaser& owner);

    engine::Asset<engine::RenderTexture> outputTexture;
    std::vector<Placement> atlasedTextures;
    std::vector<engine::Asset<engine::Material>> materials;  // that show it
    const std::int32_t atlasWidth, atlasHeight;

    std::int32_t AtlasId() const { return atlasId; }
    // Invalid when there is no room.
    Placement AddTexture(const engine::Asset<engine::Texture>& texture, bool copyTexture);
    // Once for each place, with the atlaser's copy material.
    void CopyTextureToAtlas(AtlasedTexture& placement);
    // All room is free again, and all earlier places are invalid.
    void DiscardContents(bool clearTexture);
    static std::int32_t GetBiggest(std::span<const std::uint16_t> border, std::int32_t start, std::int32_t size);

  private:
    // Packing is the same along both axes; all in units of the grid.
    struct Side {
      std::vector<std::uint16_t> border;  // for each line along it: the first free unit
      std::int32_t extent = 0;            // of the used area
      std::int32_t last = 0;              // where the latest texture went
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
    bool canWarp = true;  // a scan may skip to the latest place
    bool expand = true;   // the next texture may enlarge the used area
  };

  std::int32_t atlasWidth = maxAtlasWidth, atlasHeight = maxAtlasHeight;
  engine::Asset<engine::Material> copyTextureMaterial;  // none: textures are copied as they are
  FIELDS(atlasWidth, atlasHeight, copyTextureMaterial)

  std::vector<std::shared_ptr<RuntimeTextureAtlas>> runtimeTextureAtlases;  // the newest last

  // Into the newest atlas. Invalid when there is no room, or when the texture is larger than an atlas, which is logged.
  Placement AddTexture(const engine::Asset<engine::Texture>& texture,
      bool allowAddingNewAtlas,
      bool searchOnlyLatestAtlas,
      bool copyTexture,
      bool findTextureAllowed);
  Placement FindTexture(const engine::Asset<engine::Texture>& texture, bool searchOnlyLatestAtlas) const;
  RuntimeTextureAtlas& AddNewTextureAtlas();
  // All places become invalid. A picture is given back with the last character that shows it.
  void DestroyAllAtlases() { runtimeTextureAtlases.clear(); }

  void onDestroy() override { DestroyAllAtlases(); }
};
