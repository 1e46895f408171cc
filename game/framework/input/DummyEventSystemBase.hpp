#pragma once

#include "engine/ui/EventSystem.hpp"

// Reads no device, because InputHandler sends the pointer events.
class DummyInputModuleBase : public engine::InputModule {
public:
  bool shouldActivate() const override { return true; }
};

// The event system of the game.
class DummyEventSystemBase : public engine::EventSystem {
public:
  // Creates the system on an object of its own, which is kept when scenes change, and makes it the current one.
  static engine::Ref<DummyEventSystemBase> create();
};
