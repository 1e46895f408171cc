/*
 * Builds the object tree of a template from its file and destroys it together with the asset.
 */
#include "engine/content/Template.hpp"

#include "engine/base/JsonDocument.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/content/TreeReader.hpp"

namespace engine {

Template::~Template() { destroyNow(root_); }

struct TemplateFile {
  static void load(const AssetFile& file, Asset<AssetObject>& made) {
    const Asset<Template> asset = createAsset<Template>();
    made = asset;
    const auto document = file.document();
    TreeReader(ContentReferences::homeOf(file), ObjectMaker::Place::Template)
        .readTemplate(*document, [&](SceneObject& root) { asset->root_ = &root; });
    // Set only after the whole tree was read. Until then `placeTemplate` refuses this template,
    // which stops a file that contains itself.
    asset->whole_ = true;
  }
};

ASSET(Template, AssetObject);
ASSET_LOADER(".template", Template, &TemplateFile::load);

}  // namespace engine
