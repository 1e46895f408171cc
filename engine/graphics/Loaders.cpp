#include "engine/content/AssetLoaders.hpp"
#include "engine/graphics/Font.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Png.hpp"
#include "engine/graphics/Sprite.hpp"

#include <stdexcept>

// How files of the archives become assets of this folder.
namespace engine {

ASSET_LOADER(".mesh", Mesh);
ASSET_LOADER(".material", Material);
ASSET_LOADER(".shader", Shader);
ASSET_LOADER("", Shader, [](const AssetFile& file, Asset<AssetObject>& made) { made = Shader::find(file.path); });

ASSET_LOADER(
    ".png",
    Texture,
    [](const AssetFile& file, Asset<AssetObject>& made) {
      if (!file.decoded) throw std::runtime_error("this is no picture, or a damaged one");
      Picture& picture = *static_cast<Picture*>(file.decoded.get());
      made = Texture::create(picture.width, picture.height, true, std::move(picture.pixels));
    },
    AssetLoader::Preferred,
    [](std::span<const std::uint8_t> bytes) -> std::shared_ptr<void> {
      auto picture = decodePng(bytes);
      return picture ? std::make_shared<Picture>(std::move(*picture)) : nullptr;
    });

// A whole picture can be used as a sprite. A ".sprite" file describes a part of a picture, and how it stretches.
ASSET_LOADER(".sprite", Sprite);
static const AssetLoader wholePicture(
    ".png",
    classInfo<Sprite>(),
    [](const AssetFile& file, Asset<AssetObject>& made) {
      const Asset<Sprite> sprite = createAsset<Sprite>();
      made = sprite;
      sprite->texture.setUntyped(file.references.resolve(file.path, valueInfo<Asset<Texture>>()));
    },
    AssetLoader::OnlyWhenAsked);

static void loadFont(const AssetFile& file, Asset<AssetObject>& made) {
  made = Font::fromBytes({file.bytes.begin(), file.bytes.end()});
  if (!made) throw std::runtime_error("this is no typeface, or a damaged one");
}
ASSET_LOADER(".ttf", Font, loadFont);
ASSET_LOADER(".otf", Font, loadFont);

// {"faces": ["Round.otf", "Wide.ttf"]} is a font that looks like the first face and takes missing characters from the
// others.
struct FontFaces {
  std::vector<Asset<Font>> faces;
  FIELDS(faces)
};
ASSET_LOADER(".font", Font, [](const AssetFile& file, Asset<AssetObject>& made) {
  FontFaces font;
  readJson(file.text(), &font, recordInfo<FontFaces>(), &file.references);
  made = Font::fromFaces(std::move(font.faces));
});

}  // namespace engine
