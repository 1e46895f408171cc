/*
 * Small components that work on their own once they are in a scene. Two of them remove or
 * deactivate their object at creation, one shows a frame rate, and one lets a slider call an
 * operation that is given by name. That one looks up its target object once, at creation, but the
 * component and the operation at each change.
 */
#include "game/devtools/debug/DebugComponents.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/StringExtensions.hpp"
#include "game/util/text/ValueText.hpp"

#include <cmath>

COMPONENT(DebugOnly, engine::Behaviour);
COMPONENT(CheatController, engine::Behaviour);
COMPONENT(DebugWindow, engine::Behaviour);
COMPONENT(FPSDisplay, engine::Behaviour);
COMPONENT(SliderValueHandler, engine::Behaviour);

void DebugOnly::onCreate() {
  if (!SettingsBase::_instance->featuresAssetBase->debug_window) object().setActive(false);
}

void CheatController::onCreate() { engine::destroy(object()); }

void FPSDisplay::onFrame() {
  // Moves a tenth of the way to the latest frame time. From 0, with frames of 0.02 s, the first
  // value is 0.002, so the display starts near 500 and settles near 50.
  deltaTime = engine::lerp(deltaTime, engine::Time::frameTime(), 0.1f);
  if (deltaTime > 0) fpsText->setText(toText(std::ceil(1 / deltaTime)));
}

void SliderValueHandler::onCreate() {
  targetSceneObject = engine::Scenes::findByName(target);
  if (!targetSceneObject) Log::WriteError("Failed to find target! " + stringExtensions::ToStringQuoted(target));
  // Listens even without a target; each change then logs an error and calls nothing.
  slider->changed.listen(this, [this](float value) { valueChanged(value); });
}

void SliderValueHandler::valueChanged(float value) {
  const engine::ClassInfo* const type = engine::ClassInfo::find(componentName);
  // An unknown class name and a missing object both end in the message below.
  engine::Component* const component = type && targetSceneObject ? targetSceneObject->findComponent(*type) : nullptr;
  if (!component) return Log::WriteError("component " + componentName + " not found");
  const engine::Operation* const method = component->classInfo().findOperation(methodName);
  if (!method) return Log::WriteError("method is null. " + methodName + " path " + Tools::getFullPath(object()));

  engine::OperationArgument arguments[engine::Operation::maxParameters];
  for (int i = 0; i < method->parameterCount; ++i) {
    if (method->parameters[i] == engine::Operation::Parameter::Integer)
      arguments[i].integer = Tools::parseInt(arg).value_or(0);
    arguments[i].number = Tools::parseFloat(arg).value_or(0);
  }
  method->call(*component, arguments);
  // Stored only after the call. If `arg` is "1" and the slider moves to 2 and then 3, the calls
  // get 1 and 2, while the label shows 2 and 3. A failed look-up leaves `arg` as it was.
  arg = toText(value);
  if (sliderText) sliderText->setText(arg);
}
