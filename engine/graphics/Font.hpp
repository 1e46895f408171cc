#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

#include <memory>
#include <vector>

namespace engine {

class Texture;

// One drawn character at one size, in pixels relative to the pen on the base line, y up.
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

// A typeface with others to fall back on. Characters are drawn when they are first asked for.
class Font : public AssetObject {
public:
  std::vector<Asset<Font>> fallbacks;

  // From this font or the first fallback that has it; none when nobody has.
  const Glyph* glyph(char32_t character, int pixelSize) const;
  bool hasCharacter(char32_t character) const;
  float kerning(char32_t left, char32_t right, int pixelSize) const;
  FontMetrics metrics(int pixelSize) const;

  // The bytes of a font file; none when they are damaged.
  static Asset<Font> fromBytes(std::vector<std::uint8_t> bytes);
  // The look of the first, with the others to fall back on.
  static Asset<Font> fromFaces(std::vector<Asset<Font>> faces);
  ~Font() override;

private:
  Font();
  struct Face;
  std::unique_ptr<Face> face_;
};

}  // namespace engine
