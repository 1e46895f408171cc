/*
 * Packs textures into large render textures and remembers where each one went. A request can first
 * look for a place that the texture already has, then tries the newest atlas, and finally opens
 * another if the caller allows it. Within an atlas, two borders record how far the rows and
 * columns of the grid are filled: the search reads them, and each placement raises them. A place
 * refers to its atlas weakly and keeps the number the atlas had at the time, which is how it
 * notices that the atlas was discarded or destroyed.
 */
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Texture.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>
#include <string>
#include <utility>

COMPONENT(RuntimeTextureAtlaser, engine::Behaviour);

using Atlas = RuntimeTextureAtlaser::RuntimeTextureAtlas;

namespace {

constexpr int atlasMipLevels = 8;

template <class Draw> void drawInto(const engine::Asset<engine::RenderTexture>& target, Draw draw) {
  // The active target is global state, so it is put back for whatever is drawn next.
  const auto previous = engine::Graphics::activeTarget();
  engine::Graphics::setActiveTarget(target);
  draw();
  engine::Graphics::setActiveTarget(previous);
}

}  // namespace

// --- a place

bool RuntimeTextureAtlaser::AtlasedTexture::IsValid() const {
  const auto owner = atlas.lock();
  // A discarded atlas still exists but has a new number, so the pointer alone is not enough.
  return owner && owner->AtlasId() == atlasId;
}

void RuntimeTextureAtlaser::AtlasedTexture::ModifyUvs(std::span<engine::Vector2> uvs) const {
  const auto owner = atlas.lock();
  if (!owner) return;
  const auto share = [&owner](std::int32_t x, std::int32_t y) {
    return engine::Vector2(static_cast<float>(x) / static_cast<float>(owner->atlasWidth),
        static_cast<float>(y) / static_cast<float>(owner->atlasHeight));
  };
  // In an atlas 4096 wide, a texture 512 wide at x 1024 has corner 0.25 and size 0.125, so u 0.5
  // becomes 0.3125. The coordinates are changed in place; a second call would convert them twice.
  const engine::Vector2 corner = share(pixelOffsetX, pixelOffsetY), size = share(texture->width(), texture->height());
  for (engine::Vector2& uv : uvs) uv = corner + size * uv;
}

// --- an atlas

Atlas::RuntimeTextureAtlas(RuntimeTextureAtlaser& owner)
    : outputTexture(engine::RenderTexture::create(owner.atlasWidth, owner.atlasHeight, 0, atlasMipLevels)),
      atlasWidth(owner.atlasWidth),
      atlasHeight(owner.atlasHeight),
      textureAtlaser(owner) {
  // `right` has an entry for each row, holding its first free column; `top` has one for each
  // column, holding its first free row. The largest atlas has 32768 cells on a side, which fits
  // the 16 bits of an entry.
  right.border.resize(static_cast<std::size_t>(atlasHeight / pixelsPerUnit));
  top.border.resize(static_cast<std::size_t>(atlasWidth / pixelsPerUnit));
  if (!outputTexture) Log::WriteError("Could not create RenderTexture");
}

RuntimeTextureAtlaser::Placement Atlas::AddTexture(const engine::Asset<engine::Texture>& texture, bool copyTexture) {
  // Rounds up to whole cells: 100 pixels take 13 cells, or 104 pixels.
  const Units size{
      (texture->width() + pixelsPerUnit - 1) / pixelsPerUnit, (texture->height() + pixelsPerUnit - 1) / pixelsPerUnit};
  const std::optional<Units> at = atlasedTextures.empty() ? Units() : findRoom(size);
  // The first texture goes to the corner without a search, so this is the only check that it fits.
  // `occupy` relies on it to stay within the borders.
  if (!at || at->x + size.x > std::ssize(top.border) || at->y + size.y > std::ssize(right.border))
    return AtlasedTexture::Invalid();
  occupy(*at, size);
  // `weak_from_this` gives a usable pointer only if a shared pointer owns the atlas, as in
  // `AddNewTextureAtlas`.
  const Placement placement = std::make_shared<AtlasedTexture>(
      AtlasedTexture{texture, weak_from_this(), at->x * pixelsPerUnit, at->y * pixelsPerUnit, atlasId});
  atlasedTextures.push_back(placement);
  if (copyTexture) CopyTextureToAtlas(*placement);
  return placement;
}

// Searches for a gap within the used area, upwards along its right border or sideways along its top border. If there is
// none, the area grows, and stays roughly square.
std::optional<Atlas::Units> Atlas::findRoom(Units size) {
  struct Walk {
    const Side& side;
    std::int32_t along, across;  // the texture's size
    std::int32_t position = 0;
    bool wrapped = false;

    bool atEnd() const { return position + along > std::ssize(side.border); }
  };
  Walk upward{right, size.y, size.x}, rightward{top, size.x, size.y};
  // Starts along the right border if the used area is taller than wide, otherwise along the top.
  bool fromRight = top.extent > right.extent;

  // The limit ends the search even if the walks keep switching sides; the texture then counts as
  // having no room.
  for (auto steps = 2 * (std::ssize(top.border) + std::ssize(right.border)) + 9; steps > 0; --steps) {
    if (upward.wrapped && rightward.wrapped && upward.atEnd() && rightward.atEnd()) return std::nullopt;
    Walk& walk = fromRight ? upward : rightward;
    Walk& other = fromRight ? rightward : upward;
    const auto changeSides = [&] {
      fromRight = !fromRight;
      other.position = 0;
      canWarp = false;
      expand = true;
    };
    // At its first end a walk starts again from 0 and may now enlarge the area; at its second it
    // hands over to the other side.
    if (walk.atEnd()) {
      if (walk.wrapped) {
        changeSides();
        continue;
      }
      walk.position = 0;
      walk.wrapped = expand = true;
    }
    // No gap was left beside the used area, so the other side is tried from 0 with permission to
    // grow.
    if (walk.position + walk.along > other.side.extent && !expand) {
      changeSides();
      other.wrapped = true;
      continue;
    }
    // The texture must clear the fullest of the lines it covers. With 4 x 4 cells used and a 2 x 2
    // texture above them at (0, 4), rows 4 and 5 are free from column 2. Another 2 x 2 texture
    // ends there at column 4, within the used width, and is placed at (2, 4).
    const std::int32_t free = GetBiggest(walk.side.border, walk.position, walk.along), end = free + walk.across;
    const bool inUsedArea = fromRight ? end <= right.extent : end < top.extent;
    // Past the edge of the atlas, even permission to grow does not help, so the walk moves on.
    if (end > std::ssize(other.side.border)) {
      ++walk.position;
    } else if (inUsedArea || expand) {
      // Permission to grow is used up by one placement; the next texture has to look for a gap
      // first.
      expand = false;
      return fromRight ? Units{free, walk.position} : Units{walk.position, free};
    } else {
      walk.position = std::exchange(canWarp, false) ? other.side.last : walk.position + 1;
    }
  }
  Log::WriteError("RuntimeTextureAtlaser AddTexture endless loop");
  return std::nullopt;
}

void Atlas::occupy(Units at, Units size) {
  const auto raise = [](Side& side, std::int32_t from, std::int32_t to, std::int32_t firstLine, std::int32_t lines) {
    side.last = from;
    side.extent = std::max(side.extent, to);
    for (std::uint16_t& free : std::span(side.border).subspan(firstLine, lines))
      free = std::max(free, static_cast<std::uint16_t>(to));
  };
  // A texture of 2 x 2 cells at (0, 4) sets rows 4 and 5 to column 2, and columns 0 and 1 to row
  // 6. Free cells behind a raised border are not found again.
  raise(right, at.x, at.x + size.x, at.y, size.y);
  raise(top, at.y, at.y + size.y, at.x, size.x);
}

std::int32_t Atlas::GetBiggest(std::span<const std::uint16_t> border, std::int32_t start, std::int32_t size) {
  // Lines beyond the border are ignored, and an empty range gives 0.
  const auto end = std::min<std::ptrdiff_t>(start + size, std::ssize(border));
  return end <= start ? 0 : *std::max_element(border.begin() + start, border.begin() + end);
}

void Atlas::CopyTextureToAtlas(AtlasedTexture& placement) {
  // The order matters: an invalid place is not marked as copied, while a valid one is marked
  // before the copy, so later calls do nothing.
  if (!placement.IsValid() || std::exchange(placement.textureCopiedToAtlas, true) || !outputTexture) return;
  const engine::Texture& texture = *placement.texture;
  const auto& material = textureAtlaser->copyTextureMaterial;
  if (!material)
    return engine::Graphics::copyTexture(texture, *outputTexture, placement.pixelOffsetX, placement.pixelOffsetY);
  // Drawing counts y from the top, but places count from the bottom. In an atlas 1024 high, a
  // texture 128 high at offset 256 starts at 1024 - 256 - 128 = 640.
  const engine::Rect fromTopLeft(static_cast<float>(placement.pixelOffsetX),
      static_cast<float>(atlasHeight - placement.pixelOffsetY - texture.height()),
      static_cast<float>(texture.width()),
      static_cast<float>(texture.height()));
  drawInto(outputTexture, [&] { engine::Graphics::drawTexture(fromTopLeft, placement.texture, material); });
}

void Atlas::DiscardContents(bool clearTexture) {
  // The counter is shared by all atlases, so the new number matches no place handed out earlier.
  atlasId = ++atlasIdCounter;
  std::ranges::fill(right.border, 0);
  std::ranges::fill(top.border, 0);
  if (clearTexture && outputTexture) drawInto(outputTexture, [] { engine::Graphics::clear(true, false); });
}

// --- all atlases

RuntimeTextureAtlaser::Placement RuntimeTextureAtlaser::AddTexture(const engine::Asset<engine::Texture>& texture,
    bool allowAddingNewAtlas,
    bool searchOnlyLatestAtlas,
    bool copyTexture,
    bool findTextureAllowed) {
  using std::to_string;
  // Checked first, so that a texture too large for an atlas does not open a new one in vain.
  if (texture->width() > atlasWidth || texture->height() > atlasHeight) {
    Log::WriteError("Texture dimensions too large " + to_string(texture->width()) + ", " +
                    to_string(texture->height()) + " max " + to_string(atlasWidth) + ", " + to_string(atlasHeight));
    return AtlasedTexture::Invalid();
  }
  // The first atlas is created even if `allowAddingNewAtlas` is false.
  if (runtimeTextureAtlases.empty()) return AddNewTextureAtlas().AddTexture(texture, copyTexture);
  // A known place is returned as it is, without regard to `copyTexture`. One from a discarded
  // atlas fails `IsValid`, and the texture is placed anew.
  if (findTextureAllowed)
    if (Placement known = FindTexture(texture, searchOnlyLatestAtlas); known->IsValid()) return known;
  Placement placement = runtimeTextureAtlases.back()->AddTexture(texture, copyTexture);
  if (placement->IsValid() || !allowAddingNewAtlas) return placement;
  return AddNewTextureAtlas().AddTexture(texture, copyTexture);
}

RuntimeTextureAtlaser::Placement RuntimeTextureAtlaser::FindTexture(
    const engine::Asset<engine::Texture>& texture, bool searchOnlyLatestAtlas) const {
  // Newest first, so a texture present in several atlases yields its latest atlas. The place may
  // be invalid; the caller has to check.
  for (auto atlas = runtimeTextureAtlases.rbegin(); atlas != runtimeTextureAtlases.rend(); ++atlas) {
    for (const Placement& placement : (*atlas)->atlasedTextures)
      if (placement->texture == texture) return placement;
    if (searchOnlyLatestAtlas) break;
  }
  return AtlasedTexture::Invalid();
}

Atlas& RuntimeTextureAtlaser::AddNewTextureAtlas() {
  // Taken before the atlas is added, so the first is number 0.
  const std::string number = std::to_string(runtimeTextureAtlases.size());
  Atlas& atlas = *runtimeTextureAtlases.emplace_back(std::make_shared<Atlas>(*this));
  if (const auto& texture = atlas.outputTexture)
    texture->setName("RT_" + number + "_instanceID_" + std::to_string(texture->instanceId()) + "_atlasId_" +
                     std::to_string(atlas.AtlasId()));
  // The list holds pointers, so this reference survives its growth, but not `DestroyAllAtlases`
  // unless something else shares the atlas.
  return atlas;
}
