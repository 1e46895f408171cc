#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"
#include "game/ui/events/InputId.hpp"

#include <array>
#include <functional>
#include <string>
#include <vector>

namespace Quennet::Base {

// The switchboard between the controls of the screens and the game: one handler for each event. What players press
// waits for the end of the frame, where at most one event runs, and none when the screens have changed in this frame.
class EventHandlerBase : public engine::Behaviour {
public:
  // The event, its argument, and who sent it, or none.
  using DBehaviour =
      std::function<void(Quennet::Input::ID id, const std::string& arg, engine::Ref<engine::SceneObject> instance)>;

  static inline engine::Ref<EventHandlerBase> _instance;

  // For game code: the event runs now.
  void DefaultBehaviour(
      Quennet::Input::ID id, const std::string& arg = {}, engine::Ref<engine::SceneObject> instance = {});
  // For controls: late in this frame or, when something keeps input back, not at all.
  virtual void EventReceivedTarget(Quennet::Input::ID id, std::string arg, engine::Ref<engine::SceneObject> target);
  void eventReceivedTarget(Quennet::Input::ID id, std::string arg, engine::Ref<engine::SceneObject> target);
  void eventReceived(Quennet::Input::ID id, std::string arg);

  // No more events of players in this frame.
  void BlockFrameEvents() { eventHandledThisFrame = 255; }
  // Until the same object or number is unblocked, or the object is gone.
  void BlockInput(engine::Ref<engine::SceneObject> blocker);
  void BlockInput(std::int32_t id);
  void UnblockInput(engine::Ref<engine::SceneObject> blocker);
  void UnblockInput(std::int32_t id);
  bool IsInputBlocked();
  // Why, or empty.
  std::string CheckForBlockInput();
  // All other events are ignored; `LAST` ignores all.
  void SetOnlyAllowInputId(Quennet::Input::ID id) { onlyAllowInputId = id; }
  void ClearOnlyAllowInputId() { onlyAllowInputId = Quennet::Input::ID::None; }

  bool HaveHandler(Quennet::Input::ID id) const;
  // For a switchboard whose events wait for something, or come from triggers: ours do neither.
  virtual bool CheckWaitAction() { return false; }
  virtual bool CheckForNewTriggers() { return false; }
  // After every event that ran.
  engine::Signal<Quennet::Input::ID, const std::string&, engine::Ref<engine::SceneObject>> OnEventHandlerCalled;

  std::uint8_t maxUserInputsPerFrame = 1;
  float inputPressDelay = 0.75f;           // seconds for which presses are refused
  std::uint8_t eventHandledThisFrame = 0;  // how many; 255 keeps all further ones of this frame back
  Quennet::Input::ID onlyAllowInputId{};

  void onCreate() override;
  void onFrame() override;
  void onLateFrame() override;

protected:
  // The events of the framework; after those of the game.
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
