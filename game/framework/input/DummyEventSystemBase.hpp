#pragma once

#include "engine/ui/EventSystem.hpp"

// Reads no device: the input handler sends the pointer events.
class DummyInputModuleBase : public engine::InputModule {
public:
  bool shouldActivate() const override { return true; }
};

// The event system of the whole run.
class DummyEventSystemBase : public engine::EventSystem {
public:
  // On an object of its own that outlives the scenes; makes it the current one and the main behaviour's.
  static engine::Ref<DummyEventSystemBase> create();
};
