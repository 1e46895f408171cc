/*
 * Enabling picks a template name and passes it to ChangeTo, which starts the load routine. That
 * routine loads the template, fades the old background into the fog, swaps the objects and fades
 * the new one in. Independently of this, UpdateBackground drifts the city and cloud pieces, with
 * speed and direction taken from the bend that CurveController reports.
 */
#include "game/presentation/world/Background.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/presentation/world/CurveController.hpp"

COMPONENT(Background, engine::Behaviour);
OPERATION(Background, UpdateBackground);

void Background::onEnable() {
  const RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
  const std::string named = run.PlayMode() == PLAYMODE::multiplayer ? RaceModule::Instance()->Race().levelBackground
                                                                    : engine::nameOf(run.levelStartingSite);
  // With the name forgotten, ChangeTo loads again even if the same template was chosen before.
  currentBackground.clear();
  ChangeTo(named.empty() ? engine::nameOf(LevelBackground::Multiplayer) : named);
}

void Background::ChangeTo(std::string name) {
  if (name == currentBackground) return;
  currentBackground = name;
  // A load that is still running must end first, or two routines would both replace
  // `loadedBackground`.
  loading.kill();
  loading = startRoutine(load(std::move(name)));
}

engine::Routine Background::load(std::string name) {
  backgroundLoaded = false;
  const AsyncLoadPtr request = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
      std::string(ResLoadBase::TemplatesFolder) + "Backgrounds/" + name, ResLoadBase::TemplateExtension);
  co_await loaded(request);
  // Without a result the old background stays, but the flag below is still set, so code that waits
  // for it can go on.
  if (const auto source = request->transform()) {
    const bool replaces = static_cast<bool>(loadedBackground);
    // The first template appears without a fade. Later, `fade` runs once on the old object and
    // once on the new one, since it looks up the material of `loadedBackground` when it starts.
    if (replaces) {
      co_await fade(0, 1);
      engine::destroy(&loadedBackground->object());
    }
    loadedBackground = engine::instantiate(source->object(), cityBackgroundHolder)->transform();
    if (replaces) co_await fade(1, 0);
  }
  backgroundLoaded = true;
}

// Blends the background into the colour of the fog: at 0 it is fully visible, at 1 only fog is left.
engine::Routine Background::fade(float from, float to) {
  using engine::Graphics;
  constexpr float seconds = 0.5f;
  const auto sky = loadedBackground->object().getComponentInChildren<engine::Renderer>();
  const engine::Asset<engine::Material> material = sky ? sky->material() : nullptr;
  // The exit test follows the writes, so the end of the blend is reached: with frames of 0.2 s,
  // the values are set at 0, 0.2, 0.4 and 0.6 s. Without a material the loop is skipped.
  for (float time = 0; material; time += MainBase::unscaledDeltaTime) {
    const float hidden = engine::lerp(from, to, time / seconds);
    const engine::Vector4 fog = Graphics::globalVector(Graphics::propertyId("_FogColor"));
    material->setColor(engine::Material::mainColor, engine::lerp(engine::Color::white, {fog.x, fog.y, fog.z}, hidden));
    material->setFloat(Graphics::propertyId("_ColorEffect"), hidden);
    if (time >= seconds) break;
    co_await engine::nextFrame;
  }
}

void Background::UpdateBackground() {
  const float bend = CurveController::Instance ? CurveController::Instance->GetXDeviation() : 0;
  // A bend makes the pieces ten times faster than a straight track does. With a base speed of 0.1,
  // they move at -1 for a positive bend, 1 for a negative one and 0.1 on the straight.
  const float pace = bend > 0 ? -10.0f : bend < 0 ? 10.0f : 1.0f;
  for (const auto& city : cityBackgrounds) drift(*city, pace * citySpeedBase, cityExtentsX);
  for (const auto& cloud : clouds) {
    // A cloud gets a new random height only when it has wrapped around, so its height doesn't jump
    // on the way.
    if (!drift(*cloud, pace * cloudSpeedBase, cloudExtentsX)) continue;
    engine::Vector3 position = cloud->localPosition();
    position.y = engine::Random::range(cloudsMinHeight, cloudsMaxHeight);
    cloud->setLocalPosition(position);
  }
}

// Returns true if the piece has left the screen on the right, and was moved to the left side.
bool Background::drift(engine::Transform& piece, float speed, float extents) const {
  engine::Vector3 position = piece.localPosition();
  position.x += speed * MainBase::deltaTime;
  // With extents of 10 and a screen width of 50, a piece wraps at x = 60 and goes on from -20.
  const bool left = position.x - extents >= screenWidth;
  if (left) position.x = -2 * extents;
  piece.setLocalPosition(position);
  return left;
}
