/*
 * Delivers pointer and selection events to the behaviours of scene objects, and finds what lies
 * under the pointer. One system at a time is current, and only this one lets its InputModule run
 * in a frame. Callbacks go through execute(), which calls the enabled behaviours of one object
 * that override the callback; handlerOf() first searches upwards for an object that has one.
 * Selection and hover also send callbacks in pairs, for the object that is left and the one that
 * is reached.
 */
#include "engine/ui/EventSystem.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/CanvasContents.hpp"

namespace engine {
namespace {

Ref<EventSystem> currentSystem;

void call(Behaviour& behaviour, PointerEvent& event, Callback kind) {
  switch (kind) {
    case Callback::onPointerDown: return behaviour.onPointerDown(event);
    case Callback::onPointerUp: return behaviour.onPointerUp(event);
    case Callback::onPointerClick: return behaviour.onPointerClick(event);
    case Callback::onPointerEnter: return behaviour.onPointerEnter(event);
    case Callback::onPointerExit: return behaviour.onPointerExit(event);
    case Callback::onInitializePotentialDrag: return behaviour.onInitializePotentialDrag(event);
    case Callback::onBeginDrag: return behaviour.onBeginDrag(event);
    case Callback::onDrag: return behaviour.onDrag(event);
    case Callback::onEndDrag: return behaviour.onEndDrag(event);
    case Callback::onDrop: return behaviour.onDrop(event);
    case Callback::onSelect: return behaviour.onSelect(event);
    case Callback::onDeselect: return behaviour.onDeselect(event);
    case Callback::onUpdateSelected: return behaviour.onUpdateSelected(event);
    default: break;  // no pointer callback
  }
}

Behaviour* asHandler(Component* component, Callback kind) {
  if (!component->isA<Behaviour>()) return nullptr;
  auto* const behaviour = static_cast<Behaviour*>(component);
  // Only overridden callbacks count. Otherwise the empty ones of Behaviour would make any object a
  // handler, and the search upwards would end too early.
  return behaviour->overrides(kind) && behaviour->enabled() ? behaviour : nullptr;
}

bool handles(const SceneObject& object, Callback kind) {
  if (!object.activeInHierarchy()) return false;
  for (Component* const component : object.components())
    if (asHandler(component, kind)) return true;
  return false;
}

Ref<SceneObject> above(const Ref<SceneObject>& object) {
  if (!object) return {};
  const Ref<Transform> parent = object->transform().parent();
  return parent ? Ref<SceneObject>(parent->object()) : Ref<SceneObject>();
}

// If `raycaster` is null, adds what lies below any raycaster.
void addHits(const GraphicRaycaster* raycaster, const PointerEvent& event, std::vector<PointerHit>& hits) {
  const std::vector<Canvas*>& shown = CanvasContents::shown();
  // The canvases are stored back to front, so going through them in reverse puts the hits of the
  // front canvas first.
  for (auto canvas = shown.rbegin(); canvas != shown.rend(); ++canvas)
    CanvasContents::of(**canvas).hit(**canvas, event.position, raycaster, hits);
}

}  // namespace

Ref<EventSystem> EventSystem::current() { return currentSystem; }
void EventSystem::setCurrent(Ref<EventSystem> system) { currentSystem = system; }
void EventSystem::onEnable() {
  if (!currentSystem) currentSystem = this;
}
void EventSystem::onDisable() {
  if (currentSystem == this) currentSystem = nullptr;
}

void EventSystem::onFrame() {
  if (currentSystem != this) return;
  const Ref<InputModule> module = getComponent<InputModule>();
  if (module && module->isSupported() && module->shouldActivate()) module->process();
}

void EventSystem::setSelected(Ref<SceneObject> object) {
  if (selecting_ || selected_ == object) return;
  selecting_ = true;  // the callbacks may not select another object meanwhile
  PointerEvent event;
  const Ref<SceneObject> before = selected_;
  // Set before the callbacks, so both see the new selection. A call to setSelected() from inside
  // them is ignored, also one from an `endEdit` handler that runs during onDeselect().
  selected_ = object;
  execute(before, event, Callback::onDeselect);
  execute(object, event, Callback::onSelect);
  selecting_ = false;
}

void EventSystem::raycastAll(const PointerEvent& event, std::vector<PointerHit>& hits) {
  hits.clear();
  addHits(nullptr, event, hits);
}

// Unlike raycastAll(), this keeps what `hits` already contains and appends to it, so several
// raycasters can share one list.
void EventSystem::raycast(const GraphicRaycaster& raycaster, const PointerEvent& event, std::vector<PointerHit>& hits) {
  addHits(&raycaster, event, hits);
}

bool EventSystem::execute(Ref<SceneObject> object, PointerEvent& event, Callback kind) {
  if (!object || !object->activeInHierarchy()) return false;
  bool handled = false;
  // Callbacks may add and remove components, and destroy the object itself.
  for (std::size_t i = 0; object && i < object->components().size(); ++i) {
    Behaviour* const behaviour = asHandler(object->components()[i], kind);
    if (!behaviour) continue;
    // A callback that throws still counts as handled. The exception is logged and the remaining
    // behaviours get their call.
    handled = true;
    try {
      call(*behaviour, event, kind);
    } catch (...) {
      logCurrentException(object ? object->name() : "pointer event");
    }
  }
  return handled;
}

Ref<SceneObject> EventSystem::executeUp(Ref<SceneObject> object, PointerEvent& event, Callback kind) {
  const Ref<SceneObject> handler = handlerOf(object, kind);
  execute(handler, event, kind);
  return handler;
}

// Begins with the object itself, so a click on a child without a click handler reaches the Button
// above it. An inactive object or a disabled behaviour is passed over.
Ref<SceneObject> EventSystem::handlerOf(Ref<SceneObject> object, Callback kind) {
  for (; object; object = above(object))
    if (handles(*object, kind)) return object;
  return {};
}

// Objects that contain both the old and the new target get no callback. Going from A/B/C to A/D, C
// and B are exited, then D is entered, and A is left alone. Without an old target, everything from
// the new one up to the root is entered, the innermost first.
void EventSystem::exitAndEnter(PointerEvent& event, Ref<SceneObject> target) {
  const Ref<SceneObject> before = event.entered;
  if (before == target) return;
  const auto contains = [](const Ref<SceneObject>& outer, Ref<SceneObject> inner) {
    for (; inner; inner = above(inner))
      if (inner == outer) return true;
    return false;
  };
  // Stored before the callbacks run, so they already find the new target in the event.
  event.entered = target;
  for (Ref<SceneObject> at = before; at && !contains(at, target);) {
    // Read before the callback, which may destroy the object or move it in the tree.
    const Ref<SceneObject> next = above(at);
    execute(at, event, Callback::onPointerExit);
    at = next;
  }
  for (Ref<SceneObject> at = target; at && !contains(at, before);) {
    const Ref<SceneObject> next = above(at);
    execute(at, event, Callback::onPointerEnter);
    at = next;
  }
}

void InputModule::process() {
  const Ref<EventSystem> system = EventSystem::current();
  if (!system || !system->selected()) return;
  // The event is reused from frame to frame, so it is reset before each delivery. It goes to the
  // selected object alone and not to those above it; an InputField takes its typed text in this
  // call.
  baseEvent_.reset();
  EventSystem::execute(system->selected(), baseEvent_, Callback::onUpdateSelected);
}

COMPONENT(EventSystem, Behaviour);
COMPONENT(InputModule, Behaviour);

}  // namespace engine
