#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"
#include "game/ui/events/InputId.hpp"

#include <array>
#include <functional>
#include <string>
#include <vector>

namespace Quennet::Base {

// Connects the controls of the screens with the game: each event has one handler. Events from the player wait until the
// end of the frame. Then at most one of them runs, or none if screens were opened or closed in this frame.
class EventHandlerBase : public engine::Behaviour {
public:
  // `instance` is the object that sent the event, or null. Returns false if the screen for the event is not open.
  using DBehaviour =
      std::function<bool(Quennet::Input::ID id, const std::string& arg, engine::Ref<engine::SceneObject> instance)>;

  static inline engine::Ref<EventHandlerBase> _instance;

  // For game code: runs the event at once. Returns false if it did not run, because `onlyAllowInputId` allows only
  // another event, there is no handler, or the screen for the event is not open.
  bool DefaultBehaviour(
      Quennet::Input::ID id, const std::string& arg = {}, engine::Ref<engine::SceneObject> instance = {});
  // For controls: runs the event late in this frame. If input is blocked, the event is dropped.
  virtual void EventReceivedTarget(Quennet::Input::ID id, std::string arg, engine::Ref<engine::SceneObject> target);
  void eventReceivedTarget(Quennet::Input::ID id, std::string arg, engine::Ref<engine::SceneObject> target);
  void eventReceived(Quennet::Input::ID id, std::string arg);

  // Drops all further events from the player in this frame.
  void BlockFrameEvents() { eventHandledThisFrame = 255; }
  // Blocks input until UnblockInput is called with the same object or number, or until the object is destroyed.
  void BlockInput(engine::Ref<engine::SceneObject> blocker);
  void BlockInput(std::int32_t id);
  void UnblockInput(engine::Ref<engine::SceneObject> blocker);
  void UnblockInput(std::int32_t id);
  bool IsInputBlocked();
  // Returns why input is blocked, or an empty text if it is not.
  std::string CheckForBlockInput();
  // Ignores all events except `id`. With `LAST`, all events are ignored.
  void SetOnlyAllowInputId(Quennet::Input::ID id) { onlyAllowInputId = id; }
  void ClearOnlyAllowInputId() { onlyAllowInputId = Quennet::Input::ID::None; }

  bool HaveHandler(Quennet::Input::ID id) const;
  // For derived classes whose events wait for something, or come from triggers. This game has none.
  virtual bool CheckWaitAction() { return false; }
  virtual bool CheckForNewTriggers() { return false; }
  // Sent after every event that ran.
  engine::Signal<Quennet::Input::ID, const std::string&, engine::Ref<engine::SceneObject>> OnEventHandlerCalled;

  std::uint8_t maxUserInputsPerFrame = 1;
  float inputPressDelay = 0.75f;           // seconds during which input is still blocked
  std::uint8_t eventHandledThisFrame = 0;  // number of events; 255 drops all further events in this frame
  Quennet::Input::ID onlyAllowInputId{};

  void onCreate() override;
  void onFrame() override;
  void onLateFrame() override;

protected:
  // Sets the handlers of the framework's own events. Call it after setting those of the game.
  void SetHandlersBase();

  std::array<DBehaviour, engine::toInt(Quennet::Input::ID::LAST)> handlers;

private:
  struct CachedEvent {
    Quennet::Input::ID id{};
    std::string arg;
    engine::Ref<engine::SceneObject> instance;
  };
  struct InputBlocker {
    engine::Ref<engine::SceneObject> instance;
    std::int32_t id = 0;
    bool hasInstance = false;
  };

  void forgetLostBlockers();

  std::vector<InputBlocker> inputblockers;
  std::vector<CachedEvent> cachedEventsList;
};

}  // namespace Quennet::Base

using Quennet::Base::EventHandlerBase;
