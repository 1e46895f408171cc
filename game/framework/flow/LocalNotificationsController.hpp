#pragma once

#include "engine/scene/Behaviour.hpp"

// For notifications of the operating system. The game sends none, but the boot scene contains this component.
class LocalNotificationsControllerBase : public engine::Behaviour {};
class LocalNotificationsController : public LocalNotificationsControllerBase {};
