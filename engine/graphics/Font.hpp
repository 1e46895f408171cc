#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <memory>
#include <vector>

namespace engine {

class Texture;

// One character at one size. Distances are in pixels from the pen on the base line, with y upwards.
struct Glyph {
  Asset<Texture> texture;  // the atlas page; its alpha is the shape
  Rect uv;
  Vector2 offset;  // from the pen to the lower left corner
  Vector2 size;
  float advance = 0;
};

struct FontMetrics {
  float ascent = 0;
  float descent = 0;  // below the base line, positive
  float lineHeight = 0;
};

// A typeface, with others for characters that it lacks. Characters are drawn into a texture when they are first needed.
class Font : public AssetObject {
public:
  std::vector<Asset<Font>> fallbacks;

  // Returns the glyph from this font or the first fallback that has the character, or null.
  const Glyph* glyph(char32_t character, int pixelSize) const;
  bool hasCharacter(char32_t character) const;
  float kerning(char32_t left, char32_t right, int pixelSize) const;
  FontMetrics metrics(int pixelSize) const;

  // Reads a font file. Returns null if the bytes are damaged.
  static Asset<Font> fromBytes(std::vector<std::uint8_t> bytes);
  // Makes a font that looks like the first face and takes missing characters from the others.
  static Asset<Font> fromFaces(std::vector<Asset<Font>> faces);
  ~Font() override;

private:
  Font();
  struct Face;
  std::unique_ptr<Face> face_;
};

}  // namespace engine
