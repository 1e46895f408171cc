/*
 * Draws characters with FreeType into shared atlas pages and reports their spacing. Font::glyph
 * asks the font's own Face, which returns a stored glyph or draws a new one, and then tries the
 * fallbacks in order. A font made by fromFaces has no Face, so its glyphs come from the fallbacks,
 * and its metrics and kerning from the first of them.
 */
#include "engine/graphics/Font.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Texture.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace engine {

ASSET(Font, AssetObject);

namespace {

FT_Library library() {
  // The initializer runs once. If it throws, the next call tries again.
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("The typeface library does not start.");
    return made;
  }();
  return library;
}

constexpr int pageSize = 1024;
constexpr int gap = 2;  // keeps neighbours from showing at the edge when a character is drawn smaller

// Collects the characters of all fonts in rows on one texture, so that the texts of a screen need few textures.
struct Atlas {
  Asset<Texture> page;
  int x = 0, y = 0, rowHeight = 0;

  // Finds room for a picture of this size. Returns false if it is larger than a page.
  bool place(int width, int height, int& left, int& bottom) {
    // The gap counts too, so the largest picture is 1022 pixels on a side.
    if (width + gap > pageSize || height + gap > pageSize) return false;
    // The row is full, so the next one begins above its tallest picture.
    if (page && x + width + gap > pageSize) {
      y += rowHeight;
      x = rowHeight = 0;
    }
    if (!page || y + height + gap > pageSize) {
      // Earlier glyphs hold their old page through `texture`. The empty pixels are white with
      // alpha 0, so that filtering at the edge of a character doesn't darken it.
      page = Texture::create(
          pageSize, pageSize, false, std::vector<Color32>(pageSize * pageSize, Color32(255, 255, 255, 0)));
      page->wrap = Texture::Wrap::Clamp;
      page->setName("characters");
      x = y = rowHeight = 0;
    }
    left = x;
    bottom = y;
    x += width + gap;
    rowHeight = std::max(rowHeight, height + gap);
    return true;
  }
};
Atlas& atlas() {
  static Atlas atlas;
  return atlas;
}

// FreeType counts in 64ths of a pixel: 96 becomes 1.5.
constexpr float fromFixed(FT_Pos value) { return static_cast<float>(value) / 64.0f; }

}  // namespace

struct Font::Face {
  std::vector<std::uint8_t> bytes;  // the face reads them as long as it exists
  FT_Face face = nullptr;
  int size = 0;
  std::unordered_map<std::uint64_t, Glyph> glyphs;

  // This body runs before the members are destroyed, so `bytes` still exists while the face
  // closes.
  ~Face() { FT_Done_Face(face); }

  // The size is a state of the FreeType face, shared by glyph, kerning and metrics. Each must call
  // this before it reads anything that depends on the size.
  void setSize(int pixels) {
    if (pixels == size) return;
    FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(pixels));
    size = pixels;
  }

  const Glyph* glyph(char32_t character, int pixels) {
    // The character fills the upper half and the size the lower, so each size of a character has
    // its own entry.
    const std::uint64_t key = static_cast<std::uint64_t>(character) << 32 | static_cast<std::uint32_t>(pixels);
    if (const auto known = glyphs.find(key); known != glyphs.end()) return &known->second;
    const FT_UInt index = FT_Get_Char_Index(face, character);
    // Index 0 means that the face lacks the character. Null lets Font::glyph go on to the
    // fallbacks.
    if (index == 0) return nullptr;
    setSize(pixels);
    if (FT_Load_Glyph(face, index, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return nullptr;
    // The next load overwrites the slot, so draw copies what it needs. Pointers to map entries
    // stay valid when the map grows.
    return &glyphs.emplace(key, draw(*face->glyph)).first->second;
  }

private:
  static Glyph draw(const FT_GlyphSlotRec_& slot) {
    Glyph glyph;
    glyph.advance = fromFixed(slot.advance.x);
    const int width = static_cast<int>(slot.bitmap.width), height = static_cast<int>(slot.bitmap.rows);
    int left = 0, bottom = 0;
    // A space has no picture but still moves the pen, so the glyph returns with its advance and no
    // texture. The same happens to a picture too large for a page.
    if (width == 0 || height == 0 || !atlas().place(width, height, left, bottom)) return glyph;
    std::vector<Color32> pixels(static_cast<std::size_t>(width) * height);
    // The bitmap begins with its top row, the atlas with its lowest: at a height of 10, row 0
    // reads bitmap row 9. Bitmap rows lie `pitch` bytes apart, which may be more than the width.
    for (int row = 0; row < height; ++row)
      for (int column = 0; column < width; ++column)
        pixels[static_cast<std::size_t>(row * width + column)] =
            Color32(255, 255, 255, slot.bitmap.buffer[(height - 1 - row) * slot.bitmap.pitch + column]);
    glyph.texture = atlas().page;
    glyph.texture->setPixels(left, bottom, width, height, pixels.data());
    constexpr float unit = 1.0f / pageSize;
    glyph.uv = {static_cast<float>(left) * unit,
        static_cast<float>(bottom) * unit,
        static_cast<float>(width) * unit,
        static_cast<float>(height) * unit};
    // `bitmap_top` is the height of the upper edge above the base line. With 12 and a height of
    // 15, the lower edge lies at -3, below the line.
    glyph.offset = {static_cast<float>(slot.bitmap_left), static_cast<float>(slot.bitmap_top - height)};
    glyph.size = {static_cast<float>(width), static_cast<float>(height)};
    return glyph;
  }
};

Font::Font() = default;
Font::~Font() = default;

Asset<Font> Font::fromBytes(std::vector<std::uint8_t> bytes) {
  auto face = std::make_unique<Face>();
  face->bytes = std::move(bytes);
  // FreeType doesn't copy the bytes, so they are moved into the Face first. Faces with only fixed
  // sizes are refused, because callers may ask for any pixel size.
  if (FT_New_Memory_Face(library(), face->bytes.data(), static_cast<FT_Long>(face->bytes.size()), 0, &face->face) !=
          0 ||
      !FT_IS_SCALABLE(face->face))
    return nullptr;
  Asset<Font> font(new Font());
  font->face_ = std::move(face);
  return font;
}

Asset<Font> Font::fromFaces(std::vector<Asset<Font>> faces) {
  Asset<Font> font(new Font());
  font->fallbacks = std::move(faces);
  return font;
}

const Glyph* Font::glyph(char32_t character, int pixelSize) const {
  if (face_ && pixelSize > 0)
    if (const Glyph* own = face_->glyph(character, pixelSize)) return own;
  // Fallbacks search their own fallbacks too, so fonts must not refer to each other in a circle.
  for (const Asset<Font>& fallback : fallbacks)
    if (const Glyph* other = fallback ? fallback->glyph(character, pixelSize) : nullptr) return other;
  return nullptr;
}

bool Font::hasCharacter(char32_t character) const {
  return (face_ && FT_Get_Char_Index(face_->face, character) != 0) ||
         std::ranges::any_of(fallbacks, [&](const Asset<Font>& font) { return font && font->hasCharacter(character); });
}

float Font::kerning(char32_t left, char32_t right, int pixelSize) const {
  if (!face_) return fallbacks.empty() || !fallbacks[0] ? 0 : fallbacks[0]->kerning(left, right, pixelSize);
  if (!FT_HAS_KERNING(face_->face)) return 0;
  const FT_UInt a = FT_Get_Char_Index(face_->face, left), b = FT_Get_Char_Index(face_->face, right);
  // Pairs are known only within one face; a character from a fallback gets no kerning.
  if (a == 0 || b == 0) return 0;
  face_->setSize(pixelSize);
  FT_Vector way{};
  FT_Get_Kerning(face_->face, a, b, FT_KERNING_DEFAULT, &way);
  return fromFixed(way.x);
}

FontMetrics Font::metrics(int pixelSize) const {
  if (pixelSize <= 0) return {};
  if (!face_) return fallbacks.empty() || !fallbacks[0] ? FontMetrics() : fallbacks[0]->metrics(pixelSize);
  face_->setSize(pixelSize);
  const FT_Size_Metrics& m = face_->face->size->metrics;
  // FreeType gives the descender as negative below the base line, so -256 becomes a descent of 4.
  return {fromFixed(m.ascender), -fromFixed(m.descender), fromFixed(m.height)};
}

}  // namespace engine
