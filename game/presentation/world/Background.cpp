#include "game/presentation/world/Background.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/presentation/world/CurveController.hpp"

COMPONENT(Background, engine::Behaviour);
OPERATION(Background, UpdateBackground);

void Background::onEnable() {
  const std::string& named = RaceModule::Instance()->Race().levelBackground;
  startRoutine(load(named.empty() ? engine::nameOf(LevelBackground::Multiplayer) : named));
}

engine::Routine Background::load(std::string name) {
  backgroundLoaded = false;
  const AsyncLoadPtr request = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
      std::string(ResLoadBase::TemplatesFolder) + "Backgrounds/" + name, ResLoadBase::TemplateExtension);
  co_await loaded(request);
  if (const auto source = request->transform()) {
    if (loadedBackground) engine::destroy(&loadedBackground->object());
    loadedBackground = engine::instantiate(source->object(), cityBackgroundHolder)->transform();
  }
  backgroundLoaded = true;
}

void Background::UpdateBackground() {
  const float bend = CurveController::Instance ? CurveController::Instance->GetXDeviation() : 0;
  const float pace = bend > 0 ? -10.0f : bend < 0 ? 10.0f : 1.0f;
  for (const auto& city : cityBackgrounds) drift(*city, pace * citySpeedBase, cityExtentsX);
  for (const auto& cloud : clouds) {
    if (!drift(*cloud, pace * cloudSpeedBase, cloudExtentsX)) continue;
    engine::Vector3 position = cloud->localPosition();
    position.y = engine::Random::range(cloudsMinHeight, cloudsMaxHeight);
    cloud->setLocalPosition(position);
  }
}

// True when it has left on the right and comes in again on the left.
bool Background::drift(engine::Transform& piece, float speed, float extents) const {
  engine::Vector3 position = piece.localPosition();
  position.x += speed * MainBase::deltaTime;
  const bool left = position.x - extents >= screenWidth;
  if (left) position.x = -2 * extents;
  piece.setLocalPosition(position);
  return left;
}
