/*
 * Collects the events of a frame and runs their handlers late in that frame. EventReceivedTarget
 * queues an event unless input is blocked, onLateFrame takes the queue in order, and
 * DefaultBehaviour looks up the handler by id. Input is blocked by a delay that runs out or by a
 * list of blockers, each an object or a bare number.
 */
#include "game/ui/events/EventHandlerBase.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

using Quennet::Input::ID;

namespace Quennet::Base {

COMPONENT(EventHandlerBase, engine::Behaviour);
OPERATION(EventHandlerBase, eventReceivedTarget);
OPERATION(EventHandlerBase, eventReceived);

void EventHandlerBase::onCreate() {
  _instance = this;
  cachedEventsList.reserve(2);
}

// --- events

bool EventHandlerBase::DefaultBehaviour(ID id, const std::string& arg, engine::Ref<engine::SceneObject> instance) {
  // While one id is singled out, other events end here, without click sound or error.
  if (onlyAllowInputId != ID::None && onlyAllowInputId != id) return false;

  const auto listener = instance ? instance->getComponent<InputListener>() : nullptr;
  if (listener && !listener->muteClickAudio && AudioSystem::instance)
    AudioSystem::instance->playEffectClip(AudioEffectClips::Click, false);

  const auto index = static_cast<std::size_t>(id);
  // The index is checked only after the click sound, so a press is heard even if its id is out of
  // range.
  if (index >= handlers.size()) {
    Log::WriteError("Quennet.Input.ID oob " + std::to_string(engine::toInt(id)));
    return false;
  }
  bool hasRun = false;
  if (handlers[index]) {
    // Counted before the handler runs, and only for ids that have one. Calls of DefaultBehaviour
    // from elsewhere count towards the limit of the frame too.
    if (eventHandledThisFrame != 255) ++eventHandledThisFrame;
    hasRun = handlers[index](id, arg, instance);
    OnEventHandlerCalled.send(id, arg, instance);
  } else {
    Log::WriteError("handler is null " + engine::nameOf(id));
  }
  // Marks the input as used even if the id has no handler; a count already above 0 is kept.
  if (InputHandlerBase::instance && InputHandlerBase::instance->inputUsedForFrame <= 0)
    InputHandlerBase::instance->inputUsedForFrame = 1;
  return hasRun;
}

void EventHandlerBase::EventReceivedTarget(ID id, std::string arg, engine::Ref<engine::SceneObject> target) {
  // Blocking is checked on arrival only. An event already in the list still runs if a blocker is
  // added before its turn.
  if (!IsInputBlocked()) cachedEventsList.push_back({id, std::move(arg), target});
}

void EventHandlerBase::eventReceivedTarget(ID id, std::string arg, engine::Ref<engine::SceneObject> target) {
  EventReceivedTarget(id, std::move(arg), target);
}

void EventHandlerBase::eventReceived(ID id, std::string arg) { EventReceivedTarget(id, std::move(arg), {}); }

// Goes on falling below zero, which is harmless because only values above 0 block.
void EventHandlerBase::onFrame() { inputPressDelay -= MainBase::unscaledDeltaTime; }

void EventHandlerBase::onLateFrame() {
  // The size is read anew in each round, so events that a handler adds still run in this frame, up
  // to the limit.
  for (std::size_t i = 0; i < cachedEventsList.size() && eventHandledThisFrame < maxUserInputsPerFrame; ++i) {
    const CachedEvent event =
        std::move(cachedEventsList[i]);  // moved out of the list, because its handler may add events
    DefaultBehaviour(event.id, event.arg, event.instance);
  }
  // Drops what the limit left over; nothing is carried into the next frame.
  cachedEventsList.clear();
  eventHandledThisFrame = 0;
}

// --- blocking input

void EventHandlerBase::BlockInput(engine::Ref<engine::SceneObject> blocker) {
  // Blockers are not counted: an object that blocks twice is listed once, and a single
  // UnblockInput frees it.
  if (blocker && std::ranges::find(inputblockers, blocker, &InputBlocker::instance) == inputblockers.end())
    inputblockers.push_back({blocker, blocker->instanceId(), true});
}

void EventHandlerBase::BlockInput(std::int32_t id) {
  if (std::ranges::find(inputblockers, id, &InputBlocker::id) == inputblockers.end())
    inputblockers.push_back({{}, id, false});
}

void EventHandlerBase::UnblockInput(engine::Ref<engine::SceneObject> blocker) {
  if (blocker) std::erase_if(inputblockers, [&](const InputBlocker& other) { return other.instance == blocker; });
}

void EventHandlerBase::UnblockInput(std::int32_t id) {
  // Ids of objects are in the same list, so the instanceId of a blocking object finds its entry
  // here too.
  const auto blocker = std::ranges::find(inputblockers, id, &InputBlocker::id);
  if (blocker != inputblockers.end()) inputblockers.erase(blocker);
}

void EventHandlerBase::forgetLostBlockers() {
  // An object destroyed without UnblockInput would otherwise block input for good. `hasInstance`
  // protects the entries made from a number, whose reference is empty from the start.
  std::erase_if(inputblockers, [](const InputBlocker& blocker) { return blocker.hasInstance && !blocker.instance; });
}

bool EventHandlerBase::IsInputBlocked() {
  forgetLostBlockers();
  return inputPressDelay > 0 || !inputblockers.empty();
}

std::string EventHandlerBase::CheckForBlockInput() {
  if (!IsInputBlocked()) return {};
  if (inputPressDelay > 0) return "inputPressDelay > 0";
  std::string names;
  // IsInputBlocked has just removed the entries of lost objects, so each remaining `hasInstance`
  // entry has an object to name.
  for (const InputBlocker& blocker : inputblockers)
    names.append(names.empty() ? "" : ", ")
        .append(blocker.hasInstance ? blocker.instance->name() : std::to_string(blocker.id));
  return "inputBlockers (" + names + ")";
}

// --- the handlers

bool EventHandlerBase::HaveHandler(ID id) const {
  const auto index = static_cast<std::size_t>(id);
  if (index < handlers.size()) return static_cast<bool>(handlers[index]);
  Log::WriteError("Quennet.Input.ID oob " + std::to_string(engine::toInt(id)));
  return false;
}

void EventHandlerBase::SetHandlersBase() {
  const auto set = [this](ID id, DBehaviour handler) {
    DBehaviour& place = handlers[static_cast<std::size_t>(id)];
    // Only a report: the handler of the base class takes the place anyway.
    if (place) Log::WriteError("Quennet.Input.ID." + engine::nameOf(id) + " handler set from project");
    place = std::move(handler);
  };
  set(ID::None, [](ID, const std::string& arg, engine::Ref<engine::SceneObject> instance) {
    Log::WriteError("Input.ID.None. arg '" + arg + "' instance " + Tools::getFullPath(instance));
    return true;
  });
  set(ID::Button_Back, [](ID, const std::string&, engine::Ref<engine::SceneObject>) {
    if (MainBase::instance) MainBase::instance->HandleEscapeButton();
    return true;
  });
}

}  // namespace Quennet::Base
