/*
 * Gives tests the courier with its real materials and templates, read straight from the
 * bundleresources archive. The base class creates the application first, then the members open the
 * archive and create the atlaser, and only then does the constructor load the material. Tests call
 * `assemble` for a finished character or `place` for a bare template.
 */
#pragma once

#include "engine/animation/Animator.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/graphics/Material.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"
#include "tests/support/ProgramFolder.hpp"
#include "tests/support/TestWorld.hpp"

#include <string>

// The hero's shipped templates, loaded without starting the game.
class Couriers : public TestWorld {
public:
  explicit Couriers(engine::ApplicationSettings::Display display = {}) : TestWorld(settingsFor(display)) {
    atlaser->atlasWidth = atlaser->atlasHeight = 256;
    atlaser->copyTextureMaterial = load<engine::Material>("Characters/tint.material");
  }

  template <class T> engine::Asset<T> load(const std::string& path) {
    return archive->load<T>("Assets/Project_Assets/BundleResources/" + path);
  }
  // The path goes without its ending, unlike the one for `load`.
  engine::Ref<engine::SceneObject> place(const std::string& path) {
    return engine::instantiate(load<engine::Template>(path + ".template")->root());
  }
  engine::Ref<CharacterRenderer> assemble(Character character = Character::Mabbet) {
    const auto renderer = place("Characters/Courier")->getComponent<CharacterRenderer>();
    // Has to be set before Init. Mabbet, for example, gets MabbetRenderer.asset.
    renderer->rendererAsset = load<CharacterRendererAsset>(
        "XFiles/Characters/RendererAssets/" + std::string(engine::nameOf(character)) + "Renderer.asset");
    // Init leaves work in this local queue, so it is run to its end before the queue goes out of
    // scope.
    JobQueue jobs;
    renderer->Init(character, jobs, atlaser);
    while (!jobs.AllDone()) jobs.Update(1);
    return renderer;
  }

private:
  // Static, because it is called for the base class before any member exists.
  static engine::ApplicationSettings settingsFor(engine::ApplicationSettings::Display display) {
    engine::ApplicationSettings settings;
    settings.contentFolder = contentFolder();
    settings.fixedFrameTime = 1 / 60.0f;
    settings.display = display;
    return settings;
  }

  // Needs the application's settings, which the base class has ready by then.
  std::shared_ptr<engine::Archive> archive =
      engine::Archive::open(application.settings().contentFolder / "bundleresources");
  engine::Ref<RuntimeTextureAtlaser> atlaser =
      engine::SceneObject::create("Atlaser")->addComponent<RuntimeTextureAtlaser>();
};
