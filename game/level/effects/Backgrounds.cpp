// The site's fog and the images behind the track.

#include "engine/graphics/Renderer.hpp"
#include "engine/graphics/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/movers/TransformLerp.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/world/Background.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/GameUtil.hpp"

namespace {

// The background of this site is used for all sites that have none of their own.
constexpr std::int16_t defaultBackgroundSite = engine::toInt(Site::Brinmoville_Streets);

// The picture is the first child of `runBackground`. The child and its renderer must both exist,
// as neither is checked.
engine::Renderer& runBackgroundRenderer() {
  return *CameraController::instance->runBackground->transform().child(0)->getComponent<engine::Renderer>();
}

}  // namespace

// Gives the run background its own copy of the material, so that the texture and colours that
// `CheckBackground` sets do not change the original. The original texture is stored under the
// default site, where `CheckBackground` looks it up, so this has to come first.
void LevelController::keepDefaultBackground() {
  const engine::Asset<engine::Material> original = CameraController::instance->mainCamOriginalBgMat;
  runBackgroundRenderer().setSharedMaterial(original->copy());
  const engine::Asset<engine::Texture> texture = original->getTexture(engine::Material::mainTexture);
  if (texture && !SiteBackgroundTextures.Contains(defaultBackgroundSite))
    SiteBackgroundTextures.Add(defaultBackgroundSite, texture);
}

// A null template, or the one that was set last, changes nothing. The first template fills both
// fog fields; later ones replace only `NextSiteTemplateForFog`.
void LevelController::ChangeFogSiteTemplate(const engine::Asset<SiteTemplate>& siteTemplate, Site) {
  if (!siteTemplate || siteTemplate == NextSiteTemplateForFog) return;
  if (!SiteTemplateForFog) SiteTemplateForFog = siteTemplate;
  NextSiteTemplateForFog = siteTemplate;
  SiteCustomColorEffect = 0;
  CheckBackground(siteTemplate);
}

// Shows either the plain background, tinted with the fog colour, or the level background with its
// images. One flag switches both objects in opposite directions, so exactly one of them is active
// afterwards. The template must not be null.
void LevelController::CheckBackground(const engine::Asset<SiteTemplate>& siteTemplate) {
  using engine::Graphics;
  const SiteTemplate& site = *siteTemplate;
  const bool plain = site.FogColorIsBackgroundColor;
  levelBackground->object().setActive(!plain);
  CameraController::instance->runBackground->setActive(plain);
  // In multiplayer the level background is still shown, but keeps the images it has.
  if (!plain && Main::instance->RuntimeStatisticsValues->PlayMode() != PLAYMODE::multiplayer)
    levelBackground->ChangeTo(engine::nameOf(site.site));

  engine::Material& material = *runBackgroundRenderer().sharedMaterial();
  // Only the storm drain is looked up under its own number; any other site gets the texture of the
  // default site.
  const std::int16_t key = site.site == Site::Brinmoville_StormDrain ? engine::toInt(site.site) : defaultBackgroundSite;
  material.setTexture(engine::Material::mainTexture, SiteBackgroundTextures.Get(key));
  material.setColor(engine::Material::mainColor, plain ? site.FogColor : engine::Color::white);
  material.setFloat(Graphics::propertyId("_ColorEffect"), plain ? 1 : 0);

  if (site.fogTexture) {
    Graphics::setGlobalTexture(Graphics::propertyId("_FogTex"), site.fogTexture);
    Graphics::setGlobalVector(Graphics::propertyId("_FogParams"), site.fogParameters);
  }
  // Set on every call, so a site without a fog texture turns image-based fog off. The global
  // texture and parameters of the site before stay set meanwhile.
  Graphics::setGlobalKeyword("IMAGE_BASED_FOG_ON", static_cast<bool>(site.fogTexture));
}

void LevelController::BackgroundFollow() {
  if (!MainCharacterController_) return;
  Background& background = *levelBackground;
  // Only z follows the player. With the player at z 100 and a `backgroundZPos` of 50, the
  // background is at z 150.
  background.transform().setLocalPosition(
      {0, background.backgroundYPos, playerPosition().z + background.backgroundZPos});
}

// A null material clears `terrainMaterial`, but the default texture keeps its last value.
void LevelController::rememberTerrain(const engine::Asset<engine::Material>& material) {
  terrainMaterial = material;
  if (material) defaultTerrainTexture = material->getTexture(engine::Material::mainTexture);
}

void LevelController::ChangeToSpaceBackground() {
  const CameraController& cameras = *CameraController::instance;
  cameras.runBackground->setActive(false);
  cameras.spaceBackground->setActive(true);
  levelBackground->object().setActive(false);
  if (const TransformRef picture = cameras.spaceBackground->transform().child(1)) {
    TransformLerp& lerp = *picture->getComponent<TransformLerp>();
    // Equal start and end scales keep the lerp from changing the size that fits the picture to the
    // camera view.
    lerp.StartScale = lerp.EndScale =
        GameUtil::ResizeSpriteToCameraView(picture->getComponent<engine::SpriteRenderer>(), false);
  }
  MainCharacterController_->BasicRunner->CheckStartingBlockSpeedup();
}

// `ChangeToSpaceBackground` has switched both other backgrounds off, and `CheckBackground` turns
// the right one on again. `CurrentSiteTemplate` must be set.
void LevelController::ChangeToRunBackground() {
  CameraController::instance->spaceBackground->setActive(false);
  CheckBackground(CurrentSiteTemplate);
  // The starting height counts layers, so a value of 2 puts the ground at twice `LayerHeight`.
  CurrentGroundY = CurrentSiteTemplate->startingHeight * LayerHeight;
}
